import { UniversalDate } from '../date/UniversalDate.ts';
import type { DateFormat } from './DateFormat.ts';
import DateNumbers from './DateNumbers.ts';
import DateParsing, { type ParsedPart, type ParseState } from './DateParsing.ts';
import type { FieldPart } from './DatePattern.ts';
import type { FieldSymbols } from './DateSymbols.ts';

/** The fields that name a year and its era. */

const DateYearSymbols: FieldSymbols<'G' | 'y' | 'Y'> = {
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
      return writeYear(format._getWeek(date).year, part, format);
    },

    parse(text, part, format, state) {
      return readYear(text, part, format, state, (year, digits) => ({
        year,
        weekYear: toFullYear(year, digits, format),
      }));
    },
  },
};

/** Years before the common era are counted backwards where the era stands beside them. */
function toShownYear(year: number, format: DateFormat): number {
  const { calendarType } = format.oFormatOptions;
  const isCountedBack =
    year <= 0 &&
    calendarType === 'Gregorian' &&
    format.aFormatArray.some(({ type }) => type === 'era');
  return isCountedBack ? 1 - year : year;
}

function writeYear(year: number, part: FieldPart, format: DateFormat): string {
  const { calendarType, keepsYear } = format.oFormatOptions;
  const isJapanese = calendarType === 'Japanese';
  const isLost = keepsYear && part.digits === 2 && toFullYear(year % 100, 2, format) !== year;
  const digits = isLost && !isJapanese ? 4 : part.digits;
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
  const isOpen = part.digits === 2 && format.oFormatOptions.keepsYear && !state.exactLength;
  const maxDigits = part.digits === 1 || isOpen ? 4 : part.digits;
  // "6-5-24" is no text for "yyyy-MM-dd", which is tried where the locale's own order doesn't fit
  const isWhole = format._isFallback && part.digits === 4 && state.index === 0;
  const exactLength = state.exactLength || isWhole;
  return DateNumbers.read(
    text,
    part,
    format,
    { ...state, exactLength },
    maxDigits,
    toValue,
    (_, digits) => isWholeYear(digits, state.index === 0, format),
  );
}

/** "3.12.2" and "3.12.202" lack digits: who means the year 202 types "0202", unless the era stands beside it. */
function isWholeYear(
  digits: number,
  isFirst: boolean,
  { oFormatOptions, aFormatArray }: DateFormat,
): boolean {
  return (
    (digits !== 3 && (digits > 1 || isFirst)) ||
    oFormatOptions.calendarType === 'Japanese' ||
    aFormatArray.some(({ type }) => type === 'era')
  );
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

export default DateYearSymbols;
