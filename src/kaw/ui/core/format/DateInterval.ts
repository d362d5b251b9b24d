/*
 * Turns a pair of dates into one text and back, with patterns that hold the fields of both dates
 * in a row. Writing finds out in which fields the dates differ, picks a pattern for that, cuts its
 * parts where the second date begins and hands each side to the format with its own date. Reading
 * tries the format's interval patterns in turn, cuts them at the same place and lets the two sides
 * complete each other. Nothing is kept between calls; settings and patterns come from the format
 * passed in.
 */
import deepEqual from '../../../base/util/deepEqual.ts';
import { UniversalDate } from '../date/UniversalDate.ts';
import patternTokens from '../localeData/patternTokens.ts';
import type { Differences, FieldGroup } from '../localeData/skeleton.ts';
import type { DateFormat } from './DateFormat.ts';
import type { CompareField } from './DateFormatInfos.ts';
import DatePattern, { type PatternPart } from './DatePattern.ts';
import DateReader, { type ParsedDate } from './DateReader.ts';

/** Writes and reads two dates as one text. */

const groupOfField: Record<CompareField, FieldGroup> = {
  Era: 'Era',
  FullYear: 'Year',
  Quarter: 'Quarter',
  Month: 'Month',
  Week: 'Week',
  Date: 'Day',
  DayPeriod: 'DayPeriod',
  Hours: 'Hour',
  Minutes: 'Minute',
  Seconds: 'Second',
};

/** What one date of an interval leaves to the other, as in "5 – 7 May 2026". */
const SHARED_FIELDS = ['era', 'year', 'weekYear', 'quarter', 'month', 'week', 'day'] as const;

const DateInterval = {
  /** The patterns by which pairs are read, in the order in which they are tried. */
  getPatterns(format: DateFormat): string[] {
    const { oLocaleData: localeData, oFormatOptions: options } = format;
    const { pattern = '', format: skeleton, intervalDelimiter, calendarType } = options;
    // A set drops patterns that come out the same for several fields and keeps the order in which
    // they were added.
    const patterns = new Set<string>();

    if (intervalDelimiter) {
      // The delimiter goes in as a text token between two full copies of the pattern, so each date
      // is written whole. This has to be added first, because choosePattern takes it by index 0.
      const tokens = patternTokens.parse(pattern);
      patterns.add(patternTokens.toPattern([...tokens, { text: intervalDelimiter }, ...tokens]));
    }
    if (skeleton) {
      // Each field is asked for on its own, since a text doesn't tell beforehand in what its dates
      // differ.
      for (const field of format.aIntervalCompareFields) {
        const differences = { [groupOfField[field]]: true };
        patterns.add(localeData.getCustomIntervalPattern(skeleton, differences, calendarType));
      }
    }
    patterns.add(localeData.getCombinedIntervalPattern(pattern, calendarType));
    // The pattern of a single date lets a text with one date be read as a pair, see parsePair.
    patterns.add(pattern);
    return [...patterns];
  },

  /**
   * Writes two wall-clock dates; only one of them when they don't differ in what the format shows.
   */
  format(format: DateFormat, dates: [Date, Date], isUTC: boolean, timezone: string): string {
    const { calendarType } = format.oFormatOptions;
    const first = UniversalDate._wrap(dates[0], calendarType);
    const second = UniversalDate._wrap(dates[1], calendarType);
    const differences = format._getDiffFields([first, second]);
    // Without a difference the first date stands for both.
    if (!differences) {
      return format._format(dates[0], isUTC, timezone);
    }

    // With "d – d MMM y" and its second "d" marked as repeated, the cut is at index 2: the first
    // date writes "5 – " and the second "7 May 2026". The delimiter thus belongs to the first
    // slice.
    const parts = DatePattern.parse(choosePattern(format, differences));
    const repeat = findRepeat(parts);
    return (
      format._formatParts(parts.slice(0, repeat), first, isUTC, timezone) +
      format._formatParts(parts.slice(repeat), second, isUTC, timezone)
    );
  },

  getDifferences(
    [first, second]: readonly [UniversalDate, UniversalDate],
    fields: readonly CompareField[],
  ): Differences | null {
    // Comparing by content rather than identity also suits getters that return objects.
    const differing = fields.filter(
      (field) => !deepEqual(first[`getUTC${field}`](), second[`getUTC${field}`]()),
    );
    // Null rather than an empty object lets callers test for "no difference" directly. 5 and 7 May
    // 2026 in the same week give { Day: true } for the date fields.
    return differing.length > 0
      ? Object.fromEntries(differing.map((field) => [groupOfField[field], true]))
      : null;
  },

  // Without a skeleton, a delimiter that is set is used for any differences. With one, some field
  // of the skeleton must be in a differing group: for "yMMM", a difference in Day alone gives
  // false.
  usesDelimiter(
    { oFormatOptions: options, oLocaleData }: DateFormat,
    differences: Differences,
  ): boolean {
    if (!options.intervalDelimiter) {
      return false;
    }
    // dates that differ in nothing that is shown need no delimiter
    return (
      !options.format ||
      oLocaleData._parseSkeletonFormat(options.format).some(({ group }) => differences[group])
    );
  },

  /** What the first pattern that fits the whole text finds in it. */
  parse(
    format: DateFormat,
    text: string,
    isStrict: boolean,
    timezone: string,
  ): [ParsedDate, ParsedDate] | null {
    for (const pattern of format.intervalPatterns) {
      const dates = parsePair(format, text, DatePattern.parse(pattern), isStrict, timezone);
      if (dates) {
        return dates;
      }
    }
    return null;
  },
};

function choosePattern(format: DateFormat, differences: Differences): string {
  const { pattern = '', format: skeleton, calendarType } = format.oFormatOptions;
  if (format._useCustomIntervalDelimiter(differences)) {
    return format.intervalPatterns[0]!;
  }
  // Here all differences count at once, while a pattern without a skeleton is combined in the same
  // way whatever they are.
  return skeleton
    ? format.oLocaleData.getCustomIntervalPattern(skeleton, differences, calendarType)
    : format.oLocaleData.getCombinedIntervalPattern(pattern, calendarType);
}

/** Where the second date begins: past the end in the pattern of a single date. */
function findRepeat(parts: readonly PatternPart[]): number {
  const index = parts.findIndex((part) => part.type !== 'text' && part.repeat);
  // With no repeated field the first slice takes all parts and the second is empty.
  return index < 0 ? parts.length : index;
}

function parsePair(
  format: DateFormat,
  text: string,
  parts: readonly PatternPart[],
  isStrict: boolean,
  timezone: string,
): [ParsedDate, ParsedDate] | null {
  const repeat = findRepeat(parts);
  const firstParts = parts.slice(0, repeat);
  const first = DateReader.readParts(text, firstParts, isStrict, timezone, format);
  // A side that takes no characters counts as a failure, even if its parts put up with missing
  // fields.
  if (!first.valid || first.index === 0) {
    return null;
  }
  // Both places get the same object, so a change to one date would show in the other.
  if (repeat === parts.length) {
    const date = DateReader.complete(first, format);
    return first.index === text.length ? [date, date] : null;
  }

  const rest = text.slice(first.index);
  const secondParts = parts.slice(repeat);
  const second = DateReader.readParts(rest, secondParts, isStrict, timezone, format);
  // The index counts from the start of the rest, not of the text: in "5 – 7 May 2026" the first
  // side takes 4 characters and the second must take the remaining 10.
  if (!second.valid || second.index === 0 || second.index !== rest.length) {
    return null;
  }
  // Sharing has to come before completing, so that a lone "5" already has its month and year by
  // then.
  shareFields(first, firstParts, second, secondParts);
  return [DateReader.complete(first, format), DateReader.complete(second, format)];
}

/** Gives each date what the text says only beside the other one. */
function shareFields(
  first: ParsedDate,
  firstParts: readonly PatternPart[],
  second: ParsedDate,
  secondParts: readonly PatternPart[],
): void {
  for (const field of SHARED_FIELDS) {
    // Only absent values are filled, so month 0, January, stays. What both sides lack stays
    // absent.
    first[field] ??= second[field];
    second[field] ??= first[field];
  }

  // as in "10:00 – 11:30 PM"
  for (const type of ['dayPeriod', 'flexibleDayPeriod']) {
    const isIn = (parts: readonly PatternPart[]) => parts.some((part) => part.type === type);
    // The pattern decides, not the values read: when both sides or neither have the field, nothing
    // is copied.
    if (isIn(firstParts) !== isIn(secondParts)) {
      const [from, to] = isIn(firstParts) ? [first, second] : [second, first];
      to.pm = from.pm;
      to.flexDayPeriod = from.flexDayPeriod;
    }
  }

  // The zone goes only from the second date to the first, and its three values move together.
  if (!first.lastTimezonePatternSymbol) {
    const { tzDiff, timezone, lastTimezonePatternSymbol } = second;
    Object.assign(first, { tzDiff, timezone, lastTimezonePatternSymbol });
  }
}

export default DateInterval;
