/**
 * Keeps the separators of a time pattern in place while the user types. Each field has a fixed number of
 * positions, and an empty one shows the placeholder symbol. The text in the input is the only state.
 */
import { ZT5Date } from '../../ui/core/date/ZT5Date.ts';
import { DateFormat } from '../../ui/core/format/DateFormat.ts';
import type { PatternPart } from '../../ui/core/format/DatePattern.ts';
import timeParts from './timeParts.ts';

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

  /** The state after a character; none for one that doesn't belong at the caret. */
  type(state: MaskState, character: string): MaskState | undefined {
    const text = this.clear(state.text, state.start, state.end);
    const field = this.fields.find(({ start, width }) => state.start < start + width);
    if (!field) {
      return undefined;
    }
    const typed = text.slice(field.start, Math.max(field.start, state.start));
    const content = complete(field, typed, character);
    if (content === undefined) {
      return undefined;
    }
    const caret = this.nextEditable(field.start + content.length);
    return { text: put(text, field.start, content), start: caret, end: caret };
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

  nextEditable(position: number): number {
    const field = this.fields.find(({ start, width }) => position < start + width);
    return field ? Math.max(field.start, position) : this.blank.length;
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

/** What a field begins with once a character follows what it has. It is filled when nothing else can follow. */
function complete(field: Field, typed: string, character: string): string | undefined {
  const { names, max = 0, padding = '' } = field;
  const wanted = typed + character;
  if (names) {
    const fitting = names.filter((name) => name.toLowerCase().startsWith(wanted.toLowerCase()));
    return fitting.length === 1
      ? fitting[0].padEnd(field.width)
      : fitting[0]?.slice(0, wanted.length);
  }

  // a separator ends a number of one digit
  if (!/\d/.test(character)) {
    return /\d/.test(typed) && !/\p{L}/u.test(character) ? padding + typed : undefined;
  }
  if (!typed) {
    return Number(character) * 10 > max ? padding + character : character;
  }
  const both = /\d/.test(typed) ? wanted : padding + character;
  return Number(both) <= max ? both : undefined;
}

function put(text: string, position: number, content: string): string {
  return text.slice(0, position) + content + text.slice(position + content.length);
}
