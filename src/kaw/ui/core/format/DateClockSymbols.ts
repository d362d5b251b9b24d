/*
 * Writes and reads the time-of-day letters of a date pattern. Each entry pairs a format, which
 * turns the UTC fields of the given date into text, with a parse, which looks at the start of the
 * remaining text and answers the values found and the length used, or marks the part as not valid.
 * The numeric hours, minutes and seconds share one builder and differ only in three small
 * functions. Day periods go through name lists, and milliseconds are treated as a decimal
 * fraction.
 */
import type { UniversalDate } from '../date/UniversalDate.ts';
import DateNumbers from './DateNumbers.ts';
import DateParsing, { type ParsedPart, type ParseState } from './DateParsing.ts';
import type { FieldSymbols, PatternSymbol } from './DateSymbols.ts';
import FormatUtils from './FormatUtils.ts';

/** The fields that name a time of day. */

/** "am" and "pm" as many languages write them beside names of their own: "a. m.", "PM". */
const LATIN_MARKER = /^[ap]\.?[ \u00a0]?m\.?/i;
/**
 * The order matters: index 1 means pm, here as in the lists of the locale.
 */
const LATIN_NAMES = ['am', 'pm'];
const SPACES_AND_DOTS = /[ \u00a0.]/g;

/**
 * Decides which names a day period takes, whether it can be read, and which fields may split
 * digits that are written together.
 */
const HOUR_TYPES = new Set<string>(['hour0_23', 'hour1_24', 'hour0_11', 'hour1_12']);

const DateClockSymbols: FieldSymbols<'a' | 'B' | 'H' | 'k' | 'K' | 'h' | 'm' | 's' | 'S'> = {
  a: {
    format({ digits }, date, _isUTC, format) {
      const names =
        digits <= 3
          ? format.aDayPeriodsAbbrev
          : digits === 4
            ? format.aDayPeriodsWide
            : format.aDayPeriodsNarrow;
      return names[date.getUTCDayPeriod()]!;
    },

    parse(text, _part, format) {
      const marker = LATIN_MARKER.exec(text)?.[0];
      // Text and names are reduced alike, so that "p. m.", "PM" and "p.m." all compare as "pm".
      // Without a Latin marker both keep their dots and spaces, which may belong to a name in
      // another script.
      const reduce = (value: string) => (marker ? value.replace(SPACES_AND_DOTS, '') : value);
      const { aDayPeriodsWide, aDayPeriodsAbbrev, aDayPeriodsNarrow } = format;
      const lists = [aDayPeriodsWide, aDayPeriodsAbbrev, aDayPeriodsNarrow, LATIN_NAMES];
      const found = DateParsing.findInLists(
        reduce(text),
        lists.map((names) => names.map((name) => reduce(FormatUtils.normalize(name)))),
        format,
      );
      // The length must count in the text as it was typed: "p. m." uses up 5 characters, though
      // only "pm" was compared.
      return found
        ? { pm: found.index === 1, length: marker?.length ?? found.length }
        : { valid: false };
    },
  },

  /** The times of day that languages have names for, as in "in the morning". */
  B: {
    format({ digits }, date, _isUTC, format) {
      // Beside an hour the names take the form used within a phrase, otherwise the form that
      // stands alone.
      const isWithHour = format.aFormatArray.some(({ type }) => HOUR_TYPES.has(type));
      const [abbreviated, wide, narrow] = isWithHour
        ? [
            format.oFlexibleDayPeriodsAbbrev,
            format.oFlexibleDayPeriodsWide,
            format.oFlexibleDayPeriodsNarrow,
          ]
        : [
            format.oFlexibleDayPeriodsAbbrevSt,
            format.oFlexibleDayPeriodsWideSt,
            format.oFlexibleDayPeriodsNarrowSt,
          ];
      const names = digits <= 3 ? abbreviated : digits === 4 ? wide : narrow;
      return names[
        format.oLocaleData.getFlexibleDayPeriodOfTime(date.getUTCHours(), date.getUTCMinutes())
      ]!;
    },

    parse(text, _part, format, { formatArray }) {
      // A day period only helps to place an hour, so without an hour field in the pattern nothing
      // is read.
      if (formatArray.some(({ type }) => HOUR_TYPES.has(type))) {
        for (const names of [
          format.oFlexibleDayPeriodsWide,
          format.oFlexibleDayPeriodsAbbrev,
          format.oFlexibleDayPeriodsNarrow,
        ]) {
          const found = DateParsing.findInLists(text, [Object.values(names)], format);
          if (found) {
            // Keys and values of one object come in the same order, so the index of the name also
            // finds its key.
            return { flexDayPeriod: Object.keys(names)[found.index], length: found.length };
          }
        }
      }
      return { valid: false };
    },
  },

  H: clockSymbol({
    write: (date) => date.getUTCHours(),
    read: (hour) => ({ hour }),
    isInRange: (hour) => hour <= 23,
  }),

  k: clockSymbol({
    // Midnight is 24 here and no hour is 0; reading turns 24 back into 0.
    write: (date) => date.getUTCHours() || 24,
    read: (hour) => ({ hour: hour === 24 ? 0 : hour }),
    isInRange: (hour) => hour <= 24,
  }),

  K: clockSymbol({
    write: (date) => date.getUTCHours() % 12,
    read: (hour) => ({ hour }),
    isInRange: (hour) => hour <= 11,
  }),

  h: clockSymbol({
    // Both 0 and 12 leave no remainder and are written as 12, while 15 becomes 3.
    write: (date) => date.getUTCHours() % 12 || 12,
    // a lone 12:30 is after noon
    read: (hour, { dateValue }) => (hour === 12 ? { hour: 0, pm: dateValue.pm ?? true } : { hour }),
    isInRange: (hour) => hour <= 12,
  }),

  m: clockSymbol({
    write: (date) => date.getUTCMinutes(),
    read: (minute) => ({ minute }),
    isInRange: (minute) => minute <= 59,
  }),

  s: clockSymbol({
    write: (date) => date.getUTCSeconds(),
    read: (second) => ({ second }),
    isInRange: (second) => second <= 59,
  }),

  S: {
    isNumeric: () => true,

    format({ digits }, date) {
      // The digits are a fraction of a second, cut and not rounded: 7 ms is "007", which gives
      // "00" for two letters and "00700" for five.
      return DateNumbers.write(date.getUTCMilliseconds(), 3).slice(0, digits).padEnd(digits, '0');
    },

    parse(text, part, format, { exactLength }) {
      const digits = DateParsing.findNumbers(text, part.digits);
      const isBad = exactLength && digits.length < part.digits;
      // Padding goes to the right, so "5" means 500 ms. Digits after the third don't change the
      // value but still count as used.
      return {
        millisecond: Number(digits.slice(0, 3).padEnd(3, '0')),
        length: digits.length,
        valid: DateParsing.checkValid(part.type, isBad, format),
      };
    },
  },
};

interface ClockField {
  write(date: UniversalDate): number;
  read(value: number, state: ParseState): ParsedPart;
  isInRange(value: number): boolean;
}

function clockSymbol({ write, read, isInRange }: ClockField): PatternSymbol {
  return {
    isNumeric: () => true,

    format({ digits }, date) {
      return DateNumbers.write(write(date), digits);
    },

    parse(text, part, format, state) {
      const isFree = HOUR_TYPES.has(part.type) && !state.exactLength;
      // A number above 0 fixes how many digits belong to the hour, and the rest is left for the
      // minutes. With 0 the field takes its usual width of at least two.
      const joined = isFree ? countHourDigits(text, isInRange) : 0;
      return DateNumbers.read(
        text,
        part,
        format,
        { ...state, exactLength: state.exactLength || joined > 0 },
        joined || Math.max(part.digits, 2),
        (value) => read(value, state),
        isInRange,
      );
    },
  };
}

/** Many people write the minutes right behind the hour: "1430", and "930" since no hour begins with 93. */
function countHourDigits(text: string, isInRange: (hour: number) => boolean): number {
  // Exactly four digits are split in the middle. Five or more match neither test and give 0.
  if (/^\d{4}(?!\d)/.test(text)) {
    return 2;
  }
  // The range of the field decides: "130" gives 0 with hours up to 23, as 13 is an hour, but 1
  // with hours up to 12. Three digits before a colon or dot are not split either.
  return /^\d{3}(?![\d:.])/.test(text) && !isInRange(Number(text.slice(0, 2))) ? 1 : 0;
}

export default DateClockSymbols;
