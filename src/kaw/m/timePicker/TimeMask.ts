/**
 * Keeps the separators of a time pattern in place while the user types. Each field has a fixed number of
 * positions, and an empty one shows the placeholder symbol. The text in the input is the only state.
 */
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import { DateFormat } from '../../ui/core/format/DateFormat.ts';
import type { PatternPart } from '../../ui/core/format/DatePattern.ts';
import FormatUtils from '../../ui/core/format/FormatUtils.ts';
import timeParts from './timeParts.ts';

/** Numbers, names and what is between them. A name may have dots and blanks, as in "p. m." */
const PARTS = /\d+|\p{L}[\p{L}\p{M}.\s]*|[^\d\p{L}]+/gu;

export interface MaskState {
  text: string;
  /** The selection; both are the caret where there is none. */
  start: number;
  end: number;
}

interface Field {
  start: number;
  width: number;
  write(date: Date): string;
  /** Of a number: what it may be at most, and what stands before a single digit. */
  max?: number;
  padding?: string;
  /** Of a name: all that it may be. */
  names?: string[];
}

/** What stands in a field from now on; a number of one digit waits for its second. */
interface Filled {
  field: Field;
  content: string;
}

export class TimeMask {
  readonly formatter: DateFormat;
  readonly symbol: string;
  /** The text with nothing typed. */
  readonly blank: string = '';
  private readonly fields: Field[] = [];

  /** Whether all texts of a pattern have the same length. */
  static suits(pattern: string): boolean {
    return !/[hmsab]/i.test(pattern.replace(/hh|mm|ss/gi, '').replace(/a/i, ''));
  }

  constructor(formatter: DateFormat, symbol: string) {
    this.formatter = formatter;
    this.symbol = symbol;
    for (const part of formatter.aFormatArray) {
      if (part.type === 'text') {
        this.blank += part.value;
      } else {
        const field = this.createField(part, part.symbol.repeat(part.digits));
        this.fields.push(field);
        this.blank += symbol.repeat(field.width);
      }
    }
  }

  /** With the blanks that make each field fill its positions. */
  format(date: Date): string {
    return this.fields.reduce(
      (text, field) => put(text, field.start, field.write(date)),
      this.blank,
    );
  }

  /**
   * The state after a text was typed or pasted at the caret; none where the end of it has no place. Keys
   * that follow each other are given together, since a later one may tell what the first ones meant.
   * A zero at the beginning may be the mask's own.
   */
  type({ text, start, end }: MaskState, typed: string, hasOwnZero = false): MaskState | undefined {
    const present = this.fields.find((field) => start < field.start + field.width);
    // behind the last field nothing has a place but the half of the day
    let index = present ? this.fields.indexOf(present) : this.fields.length;
    const first = present?.start ?? start;
    const before = text.slice(first, Math.max(first, start)).replaceAll(this.symbol, '').trim();
    // who has typed "9" and goes on with "10" after Backspace means ten, though the zero of "09" is left
    const isZeroLeft = before === '0' && text[start] === this.symbol;
    const begun = isZeroLeft && (hasOwnZero || index > 0) ? '' : before;
    // "12:3o" is half past twelve, and "1o" ten: the letter is next to the zero. In Czech, "2odp" is the afternoon
    const told = `${begun}${FormatUtils.normalize(typed)}`
      .replace(/([:.]\d)o|^(\d|\d{3})o(?!\p{L})/iu, (slip) => `${slip.slice(0, -1)}0`)
      // a quarter to two is "1h45" in French and "1u45" in Dutch
      .replace(/^(\d\d?)\s*[hu](?!\p{L})/iu, '$1:');
    const parts = told.match(PARTS) ?? [];
    if (!parts.some(isTelling)) {
      return undefined;
    }
    let result = this.clear(text, start, end);
    let state: MaskState | undefined = { text: result, start, end: start };
    let half: number | undefined;

    for (const [position, part] of parts.entries()) {
      const contents = this.read(part, index, position < parts.length - 1);
      for (const { field, content } of contents) {
        result = put(result, field.start, content);
        const caret = this.nextEditable(field.start + content.length);
        state = { text: result, start: caret, end: caret };
        index = this.fields.indexOf(field) + Number(content.length === field.width);
      }
      if (!contents.length && isTelling(part)) {
        const named = this.findHalf(part);
        // many stop at "2:30p"
        const isTold = named?.isWhole || (named?.isOnly && position === parts.length - 1);
        half = isTold ? named?.half : half;
        state = named && state;
        if (!named && position === 0) {
          // "in the evening" may come first, and without it the rest would be another time
          return undefined;
        }
      }
    }
    return state && half !== undefined
      ? { ...state, text: this.moveToHalf(state.text, half) }
      : state;
  }

  /** The state after Backspace or Delete. */
  revert({ text, start, end }: MaskState, key: 'backspace' | 'delete'): MaskState {
    let [from, to] = [start, end];
    if (start === end) {
      const editable = [...text]
        .map((_, position) => position)
        .filter((each) => this.isEditable(each));
      const target =
        key === 'backspace'
          ? editable.findLast((position) => position < start)
          : editable.find((position) => position >= start && text[position] !== this.symbol);
      [from, to] = target === undefined ? [start, start] : [target, target + 1];
    }
    const caret = Math.max(this.nextEditable(0), key === 'backspace' ? from : start);
    return { text: this.clear(text, from, to), start: caret, end: caret };
  }

  /**
   * What a text in the mask's shape tells when the user leaves it: a digit that still waits for another
   * one is the whole number, and nothing behind the last number is missing, since seconds are seldom told.
   * But of "17:30", Backspace leaves "17:3", which nobody means as 17:03: the text is no time then.
   */
  finish(text: string, isCut = false): string {
    if (text.length !== this.blank.length) {
      return text;
    }
    const typedIn = ({ start, width }: Field) =>
      text.slice(start, start + width).replaceAll(this.symbol, '');
    const lastNumber = this.fields.findLast((field) => !field.names && typedIn(field));
    let told = text;
    let end = 0;
    for (const field of this.fields) {
      const { start, width, padding, names } = field;
      const typed = typedIn(field);
      if (typed) {
        end = start + width;
        const isWhole = /^\d$/.test(typed) && !(isCut && field !== this.fields[0]);
        told = isWhole ? put(told, start, `${padding}${typed}`) : told;
      } else if (!names && lastNumber && start > lastNumber.start) {
        // the half of the day may follow
        told = put(told, start, '00');
      }
    }
    return told.slice(0, end);
  }

  nextEditable(position: number): number {
    const field = this.fields.find(({ start, width }) => position < start + width);
    return field ? Math.max(field.start, position) : this.blank.length;
  }

  /** Whether a text has all that the mask keeps in place. */
  hasShape(text: string): boolean {
    const isKept = (sign: string, position: number) =>
      this.isEditable(position) || text[position] === sign;
    return text.length === this.blank.length && [...this.blank].every(isKept);
  }

  /** Whether no position waits for anything. */
  isFull({ text }: MaskState): boolean {
    return !text.includes(this.symbol);
  }

  /** What a part of a typed text makes of the fields from an index on; nothing where it doesn't fit. */
  private read(part: string, index: number, isEnded: boolean): Filled[] {
    const field = this.fields[index];
    if (/\d/.test(part)) {
      return spread(
        part,
        this.fields.slice(index).filter(({ names }) => !names),
        isEnded,
      );
    }
    const content =
      field?.names && isTelling(part) ? complete(field.names, part, field.width) : undefined;
    return content ? [{ field, content }] : [];
  }

  /**
   * The half of the day whose name begins so. People type "8:30 pm" into fields of 24 hours, too, and
   * put the half first or write it out, whatever the pattern.
   */
  private findHalf(typed: string): { half: number; isWhole: boolean; isOnly: boolean } | undefined {
    const { aDayPeriodsAbbrev, aDayPeriodsWide } = this.formatter;
    const hasOtherNames = this.fields.some(({ names }) => names && names.length !== 2);
    const lists = hasOtherNames ? [] : [aDayPeriodsAbbrev, aDayPeriodsWide, ['am', 'pm']];
    const letters = lettersOf(typed);
    const found = lists.flatMap((names) =>
      names.flatMap((name, half) =>
        letters && lettersOf(name).startsWith(letters)
          ? { half, isWhole: lettersOf(name) === letters }
          : [],
      ),
    );
    const best = found.find(({ isWhole }) => isWhole) ?? found[0];
    return best && { ...best, isOnly: found.every(({ half }) => half === best.half) };
  }

  private moveToHalf(text: string, half: number): string {
    const named = this.fields.find(({ names }) => names);
    if (named) {
      return put(text, named.start, named.names![half].padEnd(named.width));
    }
    const hours = this.fields.find(({ max }) => max === 24);
    const hour = hours ? Number.parseInt(text.slice(hours.start, hours.start + 2), 10) : 24;

    return hours && hour <= 12
      ? put(text, hours.start, String((hour % 12) + half * 12).padStart(2, hours.padding))
      : text;
  }

  private isEditable(position: number): boolean {
    return this.nextEditable(position) === position;
  }

  private clear(text: string, from: number, to: number): string {
    return put(text, from, this.blank.slice(from, to));
  }

  private createField(part: PatternPart, pattern: string): Field {
    const start = this.blank.length;
    const format = DateFormat.getTimeInstance({ pattern }, this.formatter.oLocale);
    const textOf = (date: Date) => String(format.format(date));
    const number = timeParts.describe(part);
    if (number) {
      const max = number.max === 23 ? 24 : number.max;
      const padding = number.prependZero ? '0' : ' ';
      return { start, width: 2, max, padding, write: (date) => textOf(date).padStart(2) };
    }
    const hours = Array.from({ length: 24 }, (_, hour) => ZT5Date.getInstance(2000, 0, 1, hour));
    const names = [...new Set(hours.map(textOf))];
    const width = Math.max(...names.map((name) => name.length));
    return { start, width, names, write: (date) => textOf(date).padEnd(width) };
  }
}

export default TimeMask;

/**
 * "905" is five past nine, since no hour begins with 9. But two digits before a separator are one number,
 * and so are all where single ones would not have room: a number may then be too large, and the text no
 * time, rather than another time than the user has typed.
 */
function spread(digits: string, fields: Field[], isEnded: boolean): Filled[] {
  const filled: Filled[] = [];
  let rest = digits;
  for (const field of fields) {
    const { max = 0, padding = '' } = field;
    const isAlone = Number(rest[0]) * 10 > max || (isEnded && rest.length === 1);
    if (rest) {
      filled.push({ field, content: isAlone ? padding + rest[0] : rest.slice(0, 2) });
      rest = rest.slice(isAlone ? 1 : 2);
    }
  }
  if (!rest && !(isEnded && digits.length === 2 && filled.length === 2)) {
    return filled;
  }
  const pairs = digits.match(/..?/g) ?? [];
  return pairs.length > fields.length
    ? []
    : pairs.map((content, position) => ({ field: fields[position], content }));
}

function isTelling(part: string): boolean {
  return /[\d\p{L}]/u.test(part);
}

/** People write "pm" for "p. m.", and keyboards have no narrow blanks. */
function lettersOf(name: string): string {
  return name.toLowerCase().replace(/[^\p{L}\p{M}]/gu, '');
}

/** The name that begins so, as soon as there is only one. */
function complete(names: string[], typed: string, width: number): string | undefined {
  const fitting = names.filter((name) => lettersOf(name).startsWith(lettersOf(typed)));
  return fitting.length === 1 ? fitting[0].padEnd(width) : fitting[0]?.slice(0, typed.length);
}

function put(text: string, position: number, content: string): string {
  return text.slice(0, position) + content + text.slice(position + content.length);
}
