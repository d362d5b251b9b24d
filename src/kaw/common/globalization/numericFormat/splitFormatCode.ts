import type { Condition } from './Section.ts';

/** A section's code, taken apart as far as can be done without knowing its tokens. */
export interface SectionCode {
  kind: 'number' | 'date' | 'text';
  /** The code without its colour and its condition. */
  text: string;
  /** Position in the text → what begins there and is shown as it is: quoted or escaped text, spaces. */
  literals: Map<number, { text: string; length: number }>;
  color?: number;
  condition?: { test: Condition; number: number };
}

const MAX_SECTIONS = 4;

/**
 * A quotation, an escaped character, a character whose width is left free ("_)") or that fills the
 * cell ("* "), a pair of brackets, or any other character.
 */
const PIECES = /"([^"]*)("?)|\\(.?)|([_*]).|\[([^[\]]*)\]|./gsu;
/** A currency with the locale that it was picked for, as "[$€-407]", or just that locale. */
const CURRENCY = /^\$([^-]*)/;
/** Colours by their number in a workbook's palette, and the digits of a script. */
const UNKNOWN_LOOK = /^(?:color ?\d+|dbnum\d+)$/i;
/** A text has no cell to fill. */
const FILLERS: Record<string, string> = { _: ' ', '*': '' };
const CONDITION = /^\s*(<=|>=|<>|<|>|=)\s*([+-]?(?:\d+(?:[.,]\d*)?|[.,]\d+)(?:e[+-]?\d+)?)\s*$/i;

const COLORS = new Map([
  ['black', 0x000000],
  ['blue', 0x0000ff],
  ['cyan', 0x00ffff],
  ['green', 0x00ff00],
  ['magenta', 0xff00ff],
  ['red', 0xff0000],
  ['white', 0xffffff],
  ['yellow', 0xffff00],
]);

const COMPARISONS: Record<string, Condition> = {
  '<': (value, number) => Number(value) < number,
  '<=': (value, number) => Number(value) <= number,
  '>': (value, number) => Number(value) > number,
  '>=': (value, number) => Number(value) >= number,
  '=': (value, number) => Number(value) === number,
  '<>': (value, number) => Number(value) !== number,
};

/**
 * Splits a format code at its semicolons. A code with an open quotation, a backslash at its end or
 * too many sections is not well formed, but is read as far as it makes sense.
 */
function splitFormatCode(code: string): { sections: SectionCode[]; wellFormed: boolean } {
  const sections: SectionCode[] = [];
  let section: Omit<SectionCode, 'kind'> = { text: '', literals: new Map() };
  let unquoted = '';
  let wellFormed = true;

  const close = (): void => {
    sections.push({
      ...section,
      kind: sections.length === MAX_SECTIONS - 1 ? 'text' : kindOf(unquoted),
    });
    section = { text: '', literals: new Map() };
    unquoted = '';
  };

  for (const [piece, quoted, closingQuote, escaped, filler, bracketed] of code.matchAll(PIECES)) {
    const literal = quoted ?? escaped ?? (filler ? FILLERS[filler] : findCurrency(bracketed));
    if (piece === ';') {
      close();
    } else if (literal !== undefined) {
      wellFormed &&= closingQuote !== '' && escaped !== '';
      section.literals.set(section.text.length, { text: literal, length: piece.length });
      section.text += piece;
    } else if (bracketed === undefined || !takeAttribute(section, bracketed)) {
      section.text += piece;
      unquoted += piece;
    }
  }
  close();

  return {
    sections: sections.slice(0, MAX_SECTIONS),
    wellFormed: wellFormed && sections.length <= MAX_SECTIONS,
  };
}

/** The text that brackets stand for; none where they hold something else. */
function findCurrency(bracketed = ''): string | undefined {
  return UNKNOWN_LOOK.test(bracketed) ? '' : CURRENCY.exec(bracketed)?.[1];
}

/** Whether the brackets held a colour or a condition. */
function takeAttribute(section: Pick<SectionCode, 'color' | 'condition'>, text: string): boolean {
  const color = COLORS.get(text.toLowerCase());
  const [, operator, number] = CONDITION.exec(text) ?? [];
  if (color !== undefined) {
    section.color = color;
  } else if (operator) {
    section.condition = { test: COMPARISONS[operator], number: Number(number.replace(',', '.')) };
  }
  return color !== undefined || operator !== undefined;
}

/** Digit placeholders decide, so that "0 days" is a number; those of a second's decimals don't count. */
function kindOf(unquoted: string): SectionCode['kind'] {
  if (/[0#?]/.test(unquoted.replace(/s\.0+/gi, 's'))) {
    return 'number';
  }
  if (/@|general/i.test(unquoted)) {
    return 'text';
  }
  return /[ymdhs]|a\/p/i.test(unquoted) ? 'date' : 'number';
}

export default splitFormatCode;
