/*
 * Writes and reads the calendar letters of a date pattern: quarters, months, weeks, days of the
 * month and days of the week. Quarters and months share one builder that is fed with a description
 * of the field, and the days of the week have another. Formatting picks one name by the number of
 * letters and the context of the letter, while parsing accepts the names of all widths and
 * contexts. Parsed values go back with the length of text they used, and quarters, months and
 * weeks count from 0 there.
 */
import type { UniversalDate } from '../date/UniversalDate.ts';
import type { DateFormat } from './DateFormat.ts';
import DateNumbers from './DateNumbers.ts';
import DateParsing, { type Names, type ParsedPart } from './DateParsing.ts';
import type { FieldSymbols, PatternSymbol } from './DateSymbols.ts';

/** The fields that name a day of a year: quarters, months, weeks and days. */

const NUMBER_WIDTHS = 2;
const isShort = (digits: number): boolean => digits <= NUMBER_WIDTHS;

/** A field that counts from 1, while its values count from 0. */
interface CountedField {
  /**
   * Also the highest number that is in range when digits are read: 12 is December, 13 is no month.
   */
  count: number;
  getIndex(date: UniversalDate): number;
  /**
   * Takes the index from 0, whether it comes from a list of names or from a number less 1.
   */
  toValue(index: number): ParsedPart;
  /** The names of all widths and contexts. */
  getAllNames: NamesByWidth;
}

const months: CountedField = {
  count: 12,
  getIndex: (date) => date.getUTCMonth(),
  toValue: (month) => ({ month }),
  // Reading tries both contexts, so a month in the form that stands alone is also understood
  // within a full date.
  getAllNames: (format) => [
    format.aMonthsWide,
    format.aMonthsWideSt,
    format.aMonthsAbbrev,
    format.aMonthsAbbrevSt,
    format.aMonthsNarrow,
    format.aMonthsNarrowSt,
  ],
};

const quarters: CountedField = {
  count: 4,
  getIndex: (date) => date.getUTCQuarter(),
  toValue: (quarter) => ({ quarter }),
  getAllNames: (format) => [
    format.aQuartersWide,
    format.aQuartersWideSt,
    format.aQuartersAbbrev,
    format.aQuartersAbbrevSt,
    format.aQuartersNarrow,
    format.aQuartersNarrowSt,
  ],
};

/**
 * Each list of names below must keep the order abbreviated, wide, narrow and, for days, short,
 * because the name is picked by its position.
 */
const DateDaySymbols: FieldSymbols<'Q' | 'q' | 'M' | 'L' | 'w' | 'd' | 'E' | 'c'> = {
  Q: countedSymbol(quarters, (format) => [
    format.aQuartersAbbrev,
    format.aQuartersWide,
    format.aQuartersNarrow,
  ]),

  q: countedSymbol(quarters, (format) => [
    format.aQuartersAbbrevSt,
    format.aQuartersWideSt,
    format.aQuartersNarrowSt,
  ]),

  M: countedSymbol(months, (format) => [
    format.aMonthsAbbrev,
    format.aMonthsWide,
    format.aMonthsNarrow,
  ]),

  L: countedSymbol(months, (format) => [
    format.aMonthsAbbrevSt,
    format.aMonthsWideSt,
    format.aMonthsNarrowSt,
  ]),

  w: {
    isNumeric: isShort,

    format({ digits }, date, _isUTC, format) {
      // Weeks count from 0 inside, so the first week is written as 1, or "01" with two letters.
      // Reading takes the 1 off again.
      const week = format._getWeek(date).week + 1;
      return isShort(digits)
        ? DateNumbers.write(week, digits)
        : format.oLocaleData.getCalendarWeek(getWeekStyle(digits), DateNumbers.write(week, 2));
    },

    parse(text, part, format, state) {
      if (isShort(part.digits)) {
        return DateNumbers.read(text, part, format, state, 2, (week) => ({ week: week - 1 }));
      }
      // The phrase of the locale around the number becomes a pattern, and its first group holds
      // the week.
      const source = DateParsing.toPlaceholderSource(
        format.oLocaleData.getCalendarWeek(getWeekStyle(part.digits)),
      );
      const match = new RegExp(`^${source}`, 'i').exec(text);
      // The whole phrase counts as used, not just its number, so that the next field starts behind
      // the words.
      return match
        ? { week: Number(match[1]) - 1, length: match[0].length }
        : { valid: DateParsing.checkValid(part.type, true, format) };
    },
  },

  d: {
    isNumeric: () => true,

    format({ digits }, date) {
      return DateNumbers.write(date.getUTCDate(), digits);
    },

    parse(text, part, format, state) {
      // Even a single letter takes two digits, so "15" is not cut to 1. The range ends at 31 for
      // all months, as the month may not be known yet at this point.
      return DateNumbers.read(
        text,
        part,
        format,
        state,
        Math.max(part.digits, 2),
        (day) => ({ day }),
        (day) => day >= 1 && day <= 31,
      );
    },
  },

  E: dayOfWeekSymbol((format) => [
    format.aDaysAbbrev,
    format.aDaysWide,
    format.aDaysNarrow,
    format.aDaysShort,
  ]),

  c: dayOfWeekSymbol((format) => [
    format.aDaysAbbrevSt,
    format.aDaysWideSt,
    format.aDaysNarrowSt,
    format.aDaysShortSt,
  ]),
};

/** The names of a field in one context, for 3, 4, 5 and 6 letters. */
type NamesByWidth = (format: DateFormat) => Names[];

/** A field that is written as a number with one or two letters, and by its name with more. */
function countedSymbol(
  { count, getIndex, toValue, getAllNames }: CountedField,
  getNames: NamesByWidth,
): PatternSymbol {
  return {
    isNumeric: isShort,

    format({ digits }, date, _isUTC, format) {
      const index = getIndex(date);
      return isShort(digits)
        ? DateNumbers.write(index + 1, digits)
        : pickName(getNames(format), digits, index);
    },

    parse(text, part, format, state) {
      if (isShort(part.digits)) {
        // The range is checked on the number as typed, from 1, while the value handed on is one
        // less: "3" gives month 2, which is March.
        return DateNumbers.read(
          text,
          part,
          format,
          state,
          2,
          (value) => toValue(value - 1),
          (value) => value >= 1 && value <= count,
        );
      }
      // All widths are tried whatever the pattern asks for, so "MMM" also reads a month that is
      // written in full.
      const names = getAllNames(format);
      const named = DateParsing.findInLists(text, names, format);
      const shortened = DateParsing.findShortened(text, names);
      // A shortened name wins only if it covers more of the text than a full match does; on a tie
      // the exact name stays.
      const found = shortened && shortened.length > (named?.length ?? 0) ? shortened : named;
      return found
        ? { ...toValue(found.index), length: found.length }
        : { valid: DateParsing.checkValid(part.type, true, format) };
    },
  };
}

function dayOfWeekSymbol(getNames: NamesByWidth): PatternSymbol {
  return {
    format({ digits }, date, _isUTC, format) {
      return pickName(getNames(format), digits, date.getUTCDay());
    },

    // a date can do without it
    parse(text, _part, format) {
      const found = DateParsing.findInLists(
        text,
        [
          format.aDaysWide,
          format.aDaysWideSt,
          format.aDaysAbbrev,
          format.aDaysAbbrevSt,
          format.aDaysShort,
          format.aDaysShortSt,
          format.aDaysNarrow,
          format.aDaysNarrowSt,
        ],
        format,
      );
      // When no name fits, this answers nothing instead of a part marked as not valid, unlike the
      // other fields here.
      return found && { dayOfWeek: found.index, length: found.length };
    },
  };
}

function pickName(names: Names[], digits: number, index: number): string {
  const widest = names.length - 1;
  // Three letters take the first list, four the second, and so on. Fewer than three also take the
  // first, and too many take the last: six letters give index 3, which for the three lists of
  // months is cut to 2.
  const entry = names[Math.min(Math.max(digits - 3, 0), widest)]![index]!;
  // An entry may hold several spellings of one name; the first is the one that is written.
  return typeof entry === 'string' ? entry : entry[0]!;
}

function getWeekStyle(digits: number): 'narrow' | 'wide' {
  // Differs from the picking of names: three letters mean the narrow phrase here, and four or more
  // the wide one.
  return digits === 3 ? 'narrow' : 'wide';
}

export default DateDaySymbols;
