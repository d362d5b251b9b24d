import patternTokens from '../localeData/patternTokens.ts';

/**
 * Takes CLDR date patterns apart: runs of a letter stand for fields, all else and what is quoted is
 * text.
 */

/** The letters that have a meaning, with the names of their fields. */
const fieldNames = {
  G: 'era',
  y: 'year',
  Y: 'weekYear',
  Q: 'quarter',
  q: 'quarterStandalone',
  M: 'month',
  L: 'monthStandalone',
  w: 'week',
  d: 'day',
  E: 'dayOfWeek',
  c: 'dayOfWeekStandalone',
  a: 'dayPeriod',
  B: 'flexibleDayPeriod',
  H: 'hour0_23',
  k: 'hour1_24',
  K: 'hour0_11',
  h: 'hour1_12',
  m: 'minute',
  s: 'second',
  S: 'fractionalSecond',
  z: 'timezoneGeneral',
  Z: 'timezoneRFC822',
  X: 'timezoneISO8601',
  V: 'timezoneID',
} as const;

export type FieldLetter = keyof typeof fieldNames;
export type FieldName = (typeof fieldNames)[FieldLetter];

export interface TextPart {
  type: 'text';
  value: string;
}

export interface FieldPart {
  type: FieldName;
  symbol: FieldLetter;
  /** The length of the run of letters. */
  digits: number;
  /**
   * The first field that the pattern has a second time: the second date of an interval begins here.
   */
  repeat?: true;
}

export type PatternPart = TextPart | FieldPart;

/** Patterns can come from data: no honest one is as long, or one of so many. */
const MAX_LENGTH = 1000;
const MAX_PATTERNS = 1000;

const cache = new Map<string, readonly PatternPart[]>();

const DatePattern = {
  /** The parts of a pattern. All callers share one list. */
  parse(pattern: string): readonly PatternPart[] {
    if (pattern.length > MAX_LENGTH) {
      throw new RangeError(`A pattern of dates has at most ${MAX_LENGTH} characters`);
    }
    let parts = cache.get(pattern);
    if (!parts) {
      parts = readParts(pattern);
      if (cache.size >= MAX_PATTERNS) {
        cache.clear();
      }
      cache.set(pattern, parts);
    }
    return parts;
  },

  /** The date fields of a pattern with nothing between them, with a long and with a short year. */
  withoutDelimiters(pattern: string): string[] {
    const letters = patternTokens
      .parse(pattern)
      .map((token) => ('text' in token ? '' : token.letter.repeat(token.length)))
      .join('')
      .replace(/[^dMyGU]/g, '')
      .replace(/d+/g, 'dd')
      .replace(/M+/g, 'MM');
    return letters ? ['yyyy', 'yy'].map((year) => letters.replace(/[yU]+/g, year)) : [];
  },
};

function readParts(pattern: string): PatternPart[] {
  const parts: PatternPart[] = [];
  const seen = new Set<FieldName>();
  let hasRepeat = false;

  for (const token of patternTokens.parse(pattern)) {
    if ('text' in token) {
      addText(parts, token.text);
    } else if (Object.hasOwn(fieldNames, token.letter)) {
      const symbol = token.letter as FieldLetter;
      const part: FieldPart = { type: fieldNames[symbol], symbol, digits: token.length };
      if (!hasRepeat && seen.has(part.type)) {
        part.repeat = true;
        hasRepeat = true;
      }
      seen.add(part.type);
      parts.push(part);
    } else {
      addText(parts, token.letter.repeat(token.length));
    }
  }
  return parts;
}

function addText(parts: PatternPart[], text: string): void {
  const last = parts.at(-1);
  if (last?.type === 'text') {
    last.value += text;
  } else {
    parts.push({ type: 'text', value: text });
  }
}

export default DatePattern;
