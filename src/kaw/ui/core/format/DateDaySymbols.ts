import { UniversalDate } from '../date/UniversalDate.ts';
import type { DateFormat } from './DateFormat.ts';
import DateNumbers from './DateNumbers.ts';
import DateParsing, { type Names, type ParsedPart, type ParseState } from './DateParsing.ts';
import type { FieldPart } from './DatePattern.ts';
import type { FieldSymbols, PatternSymbol } from './DateSymbols.ts';

/** The fields that name a day: eras, years, quarters, months, weeks and days. */

const NUMBER_WIDTHS = 2;
const isShort = (digits: number): boolean => digits <= NUMBER_WIDTHS;

const DateDaySymbols: FieldSymbols = {
  G: {
    format({ digits }, date, _isUTC, format) {
      const names =
        digits <= 3 ? format.aErasAbbrev : digits === 4 ? format.aErasWide : format.aErasNarrow;
      return names[date.getUTCEra()] ?? '';
    },

    parse(text, part, format) {
      const { aErasWide, aErasAbbrev, aErasNarrow } = format;
      const found = DateParsing.findInLists(text, [aErasWide, aErasAbbrev, aErasNarrow], format);
      return found
        ? { era: found.index, length: found.length }
        : {
            era: aErasWide.length - 1,
            valid: DateParsing.checkValid(part.type, true, format),
          };
    },
  },

  y: {
    isNumeric: () => true,

    format(part, date, _isUTC, format) {
      return writeYear(toShownYear(date.getUTCFullYear(), format), part, format);
    },

    parse(text, part, format, state) {
      return readYear(text, part, format, state, (year, digits) => ({
        year: toFullYear(year, digits, format),
      }));
    },
  },

  /** The year that the week counts for. */
  Y: {
    isNumeric: () => true,

    format(part, date, _isUTC, format) {
      return writeYear(getWeek(date, format).year, part, format);
    },

    parse(text, part, format, state) {
      return readYear(text, part, format, state, (year, digits) => ({
        year,
        weekYear: toFullYear(year, digits, format),
      }));
    },
  },

  Q: quarterSymbol((format) => [
    format.aQuartersAbbrev,
    format.aQuartersWide,
    format.aQuartersNarrow,
  ]),

  q: quarterSymbol((format) => [
    format.aQuartersAbbrevSt,
    format.aQuartersWideSt,
    format.aQuartersNarrowSt,
  ]),

  M: monthSymbol((format) => [format.aMonthsAbbrev, format.aMonthsWide, format.aMonthsNarrow]),

  L: monthSymbol((format) => [
    format.aMonthsAbbrevSt,
    format.aMonthsWideSt,
    format.aMonthsNarrowSt,
  ]),

  w: {
    isNumeric: isShort,

    format({ digits }, date, _isUTC, format) {
      const week = getWeek(date, format).week + 1;
      return isShort(digits)
        ? DateNumbers.write(week, digits)
        : format.oLocaleData.getCalendarWeek(getWeekStyle(digits), DateNumbers.write(week, 2));
    },

    parse(text, part, format, state) {
      if (isShort(part.digits)) {
        return DateNumbers.read(text, part, format, state, 2, (week) => ({ week: week - 1 }));
      }
      const source = DateParsing.toPlaceholderSource(
        format.oLocaleData.getCalendarWeek(getWeekStyle(part.digits)),
      );
      const match = new RegExp(`^${source}`, 'i').exec(text);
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

function monthSymbol(getNames: NamesByWidth): PatternSymbol {
  return {
    isNumeric: isShort,

    format({ digits }, date, _isUTC, format) {
      const month = date.getUTCMonth();
      return isShort(digits)
        ? DateNumbers.write(month + 1, digits)
        : pickName(getNames(format), digits, month);
    },

    parse(text, part, format, state) {
      if (isShort(part.digits)) {
        return readCount(text, part, format, state, 12, (month) => ({ month }));
      }
      return readName(text, part, format, (month) => ({ month }), [
        format.aMonthsWide,
        format.aMonthsWideSt,
        format.aMonthsAbbrev,
        format.aMonthsAbbrevSt,
        format.aMonthsNarrow,
        format.aMonthsNarrowSt,
      ]);
    },
  };
}

function quarterSymbol(getNames: NamesByWidth): PatternSymbol {
  return {
    isNumeric: isShort,

    format({ digits }, date, _isUTC, format) {
      const quarter = date.getUTCQuarter();
      return isShort(digits)
        ? DateNumbers.write(quarter + 1, digits)
        : pickName(getNames(format), digits, quarter);
    },

    parse(text, part, format, state) {
      if (isShort(part.digits)) {
        return readCount(text, part, format, state, 4, (quarter) => ({ quarter }));
      }
      return readName(text, part, format, (quarter) => ({ quarter }), [
        format.aQuartersWide,
        format.aQuartersWideSt,
        format.aQuartersAbbrev,
        format.aQuartersAbbrevSt,
        format.aQuartersNarrow,
        format.aQuartersNarrowSt,
      ]);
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
      return found && { dayOfWeek: found.index, length: found.length };
    },
  };
}

function pickName(names: Names[], digits: number, index: number): string {
  const widest = names.length - 1;
  const entry = names[Math.min(Math.max(digits - 3, 0), widest)]![index]!;
  return typeof entry === 'string' ? entry : entry[0]!;
}

function readName(
  text: string,
  part: FieldPart,
  format: DateFormat,
  toValue: (index: number) => ParsedPart,
  lists: Names[],
): ParsedPart {
  const found = DateParsing.findInLists(text, lists, format);
  return found
    ? { ...toValue(found.index), length: found.length }
    : { valid: DateParsing.checkValid(part.type, true, format) };
}

/** Reads a number that counts from 1 as an index. */
function readCount(
  text: string,
  part: FieldPart,
  format: DateFormat,
  state: ParseState,
  count: number,
  toValue: (index: number) => ParsedPart,
): ParsedPart {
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

/** Years before the common era are counted backwards where the era stands beside them. */
function toShownYear(year: number, format: DateFormat): number {
  const { calendarType } = format.oFormatOptions;
  const isCountedBack =
    year <= 0 &&
    calendarType === 'Gregorian' &&
    format.aFormatArray.some(({ type }) => type === 'era');
  return isCountedBack ? 1 - year : year;
}

function writeYear(year: number, { digits }: FieldPart, format: DateFormat): string {
  const isJapanese = format.oFormatOptions.calendarType === 'Japanese';
  const shownYear = digits === 2 ? Math.abs(year) % 100 : Math.abs(year);
  // a year that is read with two digits would be one near to today
  const minDigits = digits === 1 && !isJapanese && shownYear < 100 ? 4 : digits;
  return (year < 0 && digits !== 2 ? '-' : '') + DateNumbers.write(shownYear, minDigits);
}

function readYear(
  text: string,
  part: FieldPart,
  format: DateFormat,
  state: ParseState,
  toValue: (year: number, digits: number) => ParsedPart,
): ParsedPart {
  const maxDigits = part.digits === 1 ? 4 : part.digits;
  return DateNumbers.read(text, part, format, state, maxDigits, toValue);
}

/** A year of at most two digits is one from 70 years ago to 29 years ahead. */
function toFullYear(year: number, digits: number, format: DateFormat): number {
  const { calendarType } = format.oFormatOptions;
  if (digits > 2 || calendarType === 'Japanese') {
    return year;
  }
  const currentYear = UniversalDate.getInstance(null, calendarType).getFullYear();
  const century = Math.floor(currentYear / 100) * 100;
  const distance = century + year - currentYear;
  if (distance < -70) {
    return century + 100 + year;
  }
  return distance < 30 ? century + year : century - 100 + year;
}

function getWeek(date: UniversalDate, format: DateFormat): { year: number; week: number } {
  return date.getUTCWeek(format.oLocale, format._getWeekNumbering());
}

function getWeekStyle(digits: number): 'narrow' | 'wide' {
  return digits === 3 ? 'narrow' : 'wide';
}

export default DateDaySymbols;
