import escapeRegExp from '../../../base/strings/escapeRegExp.ts';
import type { DateFormat } from './DateFormat.ts';
import type { FieldName, PatternPart } from './DatePattern.ts';
import FormatUtils from './FormatUtils.ts';

/** The steps that the fields of date patterns share when they read a text. */

/** What a field has read. Absent values say nothing about the date. */
export interface ParsedPart {
  /** How many characters it took. */
  length?: number;
  /** False ends the reading: the text doesn't fit the pattern. */
  valid?: boolean;

  era?: number;
  year?: number;
  /** The year of `week`, when it is told apart from the year of the date. */
  weekYear?: number;
  /** From 0, as are quarters and weeks. */
  month?: number;
  quarter?: number;
  week?: number;
  day?: number;
  /** 0 is Sunday. */
  dayOfWeek?: number;
  pm?: boolean;
  flexDayPeriod?: string;
  hour?: number;
  minute?: number;
  second?: number;
  millisecond?: number;
  /** The seconds to add to the wall-clock time to reach universal time. */
  tzDiff?: number;
  timezone?: string;
  /** Why the text can't be a date, though it fits. */
  error?: string;
}

/** Where the reading of a pattern stands. */
export interface ParseState {
  formatArray: readonly PatternPart[];
  dateValue: ParsedPart;
  strict: boolean;
  index: number;
  /** Numbers follow each other without a delimiter, so each must have its full width. */
  exactLength: boolean;
}

/** Names, or lists of names of which each may stand in the text. */
export type Names = readonly (string | readonly string[])[];

const DateParsing = {
  /** The digits at the start of a text, so many at most. */
  findNumbers(text: string, maxCount: number): string {
    let count = 0;
    while (count < maxCount && text[count]! >= '0' && text[count]! <= '9') {
      count++;
    }
    return text.slice(0, count);
  },

  /**
   * The longest name with which the text begins, whatever its case; -1 if there is none. People leave out the full
   * stop of "dec." A month that is named by its number isn't the beginning of another number.
   */
  findEntry(text: string, names: Names, localeId: string): { index: number; length: number } {
    const found = { index: -1, length: 0 };
    names.forEach((entry, index) => {
      const alternatives = typeof entry === 'string' ? [entry] : entry;
      for (const alternative of alternatives.flatMap((each) => [each, each.replace(/\.$/, '')])) {
        const name = FormatUtils.normalize(alternative);
        const { length } = name;
        const isPartOfNumber = /^\d+$/.test(name) && /^\d/.test(text.slice(length));
        if (
          length > found.length &&
          !isPartOfNumber &&
          FormatUtils.toLowerCase(text.slice(0, length), localeId) ===
            FormatUtils.toLowerCase(name, localeId)
        ) {
          found.index = index;
          found.length = length;
        }
      }
    });
    return found;
  },

  /** The longest match in any of the lists: "June" is to be found before "Jun". */
  findInLists(
    text: string,
    lists: readonly Names[],
    format: DateFormat,
  ): { index: number; length: number } | undefined {
    const found = { index: -1, length: 0 };
    for (const names of lists) {
      const entry = DateParsing.findEntry(text, names, format.oLocaleData.sCLDRLocaleId);
      if (entry.length > found.length) {
        Object.assign(found, entry);
      }
    }
    return found.index >= 0 ? found : undefined;
  },

  /**
   * The one month of which a text has no more than the beginning, or not the accents: "9 mar" is Swedish for
   * "9 mars", and "12 aout" is in August.
   */
  findShortened(
    text: string,
    lists: readonly Names[],
  ): { index: number; length: number } | undefined {
    const word = /^\p{L}{3,}/u.exec(text)?.[0];
    if (!word) {
      return undefined;
    }
    const beginning = toPlainLetters(word);
    const indexes = lists.flatMap((names) =>
      names.flatMap((entry, index) =>
        [entry].flat().some((name) => toPlainLetters(name).startsWith(beginning)) ? index : [],
      ),
    );
    return new Set(indexes).size === 1 ? { index: indexes[0]!, length: word.length } : undefined;
  },

  /** Whether the reading can go on after a part. Only fields that a date needs make it end. */
  checkValid(type: FieldName | 'text', isBad: boolean, format: DateFormat): boolean {
    return !isBad || (type !== 'text' && !format.oRequiredParts.has(type));
  },

  /** Reads "+01:00", "-0330", "+1" or "Z"; without any of them, nothing. */
  parseTZ(text: string, isColonAllowed: boolean): ParsedPart {
    if (/^z/i.test(text)) {
      return { length: 1, tzDiff: 0 };
    }
    const match = (isColonAllowed ? /^([+-])(\d\d?):?(\d\d)?/ : /^([+-])(\d\d?)(\d\d)?/).exec(text);
    if (!match) {
      return { length: 0 };
    }
    const [{ length }, sign, hours, minutes = '0'] = match;
    const seconds = Number(hours) * 3600 + Number(minutes) * 60;
    return { length, tzDiff: sign === '+' ? 0 - seconds : seconds };
  },

  /**
   * A text of the locale as the source of a regular expression, in which its first "{0}" stands for
   * digits and all else for itself.
   */
  toPlaceholderSource(text: string): string {
    return escapeRegExp(FormatUtils.normalize(text)).replace('\\{0\\}', '(\\d+)');
  },
};

function toPlainLetters(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
}

export default DateParsing;
