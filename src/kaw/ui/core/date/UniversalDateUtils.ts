import CalendarUtils from './CalendarUtils.ts';
import { UniversalDate } from './UniversalDate.ts';

/**
 * Ranges of dates around today or another day, such as the next 3 days or this quarter, in the
 * configured calendar.
 */

export type DateRange = [start: UniversalDate, end: UniversalDate];

export type RangeUnit = 'MINUTE' | 'HOUR' | 'DAY' | 'WEEK' | 'MONTH' | 'QUARTER' | 'YEAR';

interface Unit {
  /** The beginning of the unit that holds a date. */
  toStart(date: UniversalDate): UniversalDate;
  move(date: UniversalDate, count: number): void;
}

const UniversalDateUtils = {
  /**
   * The current unit for 0, the next units for a positive count, the last ones for a negative
   * count; from the base date, which is today by default. Units of a day and longer are whole ones,
   * unless `normalize` is off: then they begin on the base date. Minutes and hours begin or end
   * now.
   */
  getRange(
    duration: number | string,
    unit: RangeUnit,
    baseDate?: UniversalDate | null,
    normalize = true,
  ): DateRange {
    const count = readCount(duration);
    if (!Object.hasOwn(units, unit)) {
      throw new TypeError(`invalid unit ${unit}`);
    }
    const { toStart, move } = units[unit];
    const isClockUnit = unit === 'MINUTE' || unit === 'HOUR';

    const start = UniversalDateUtils.resetStartTime(baseDate);
    const first = normalize ? toStart(start) : start;
    if (count > 0 && !isClockUnit) {
      move(first, 1);
    }
    const last = UniversalDate.getInstance(first);
    move(last, isClockUnit ? count : count || 1);

    const range: DateRange = last.getTime() < first.getTime() ? [last, first] : [first, last];
    if (isClockUnit) {
      return range;
    }
    range[1].setDate(range[1].getDate() - 1);
    return [UniversalDateUtils.resetStartTime(range[0]), UniversalDateUtils.resetEndTime(range[1])];
  },

  createNewUniversalDate(): UniversalDate {
    return UniversalDate.getInstance();
  },

  /** The first moment of the day, of today without a date. */
  resetStartTime(date?: UniversalDate | null): UniversalDate {
    const start = UniversalDate.getInstance(date);
    start.setHours(0, 0, 0, 0);
    return start;
  },

  /** The last millisecond of the day. */
  resetEndTime(date?: UniversalDate | null): UniversalDate {
    const end = UniversalDate.getInstance(date);
    end.setHours(23, 59, 59, 999);
    return end;
  },

  /** Weeks begin as the format settings or the format locale say. */
  getWeekStartDate(date?: UniversalDate | null): UniversalDate {
    const start = UniversalDateUtils.resetStartTime(date);
    const position = CalendarUtils.getPositionInWeek(start.getDay(), CalendarUtils.getWeekRules());
    start.setDate(start.getDate() - position);
    return start;
  },

  getMonthStartDate(date?: UniversalDate | null): UniversalDate {
    const start = UniversalDateUtils.resetStartTime(date);
    start.setDate(1);
    return start;
  },

  getQuarterStartDate(date?: UniversalDate | null): UniversalDate {
    const start = UniversalDateUtils.resetStartTime(date);
    start.setMonth(start.getQuarter() * 3, 1);
    return start;
  },

  getYearStartDate(date?: UniversalDate | null): UniversalDate {
    const start = UniversalDateUtils.resetStartTime(date);
    start.setMonth(0, 1);
    return start;
  },

  /** Ranges around today by their names. Those in the plural take the number of units. */
  ranges: {
    yesterday: () => UniversalDateUtils.getRange(-1, 'DAY'),
    today: () => UniversalDateUtils.getRange(0, 'DAY'),
    tomorrow: () => UniversalDateUtils.getRange(1, 'DAY'),
    lastWeek: () => UniversalDateUtils.getRange(-1, 'WEEK'),
    thisWeek: () => UniversalDateUtils.getRange(0, 'WEEK'),
    nextWeek: () => UniversalDateUtils.getRange(1, 'WEEK'),
    lastMonth: () => UniversalDateUtils.getRange(-1, 'MONTH'),
    thisMonth: () => UniversalDateUtils.getRange(0, 'MONTH'),
    nextMonth: () => UniversalDateUtils.getRange(1, 'MONTH'),
    lastQuarter: () => UniversalDateUtils.getRange(-1, 'QUARTER'),
    thisQuarter: () => UniversalDateUtils.getRange(0, 'QUARTER'),
    nextQuarter: () => UniversalDateUtils.getRange(1, 'QUARTER'),
    lastYear: () => UniversalDateUtils.getRange(-1, 'YEAR'),
    thisYear: () => UniversalDateUtils.getRange(0, 'YEAR'),
    nextYear: () => UniversalDateUtils.getRange(1, 'YEAR'),

    lastMinutes: (count) => UniversalDateUtils.getRange(-readCount(count), 'MINUTE'),
    lastHours: (count) => UniversalDateUtils.getRange(-readCount(count), 'HOUR'),
    lastDays: (count) => UniversalDateUtils.getRange(-readCount(count), 'DAY'),
    lastWeeks: (count) => UniversalDateUtils.getRange(-readCount(count), 'WEEK'),
    lastMonths: (count) => UniversalDateUtils.getRange(-readCount(count), 'MONTH'),
    lastQuarters: (count) => UniversalDateUtils.getRange(-readCount(count), 'QUARTER'),
    lastYears: (count) => UniversalDateUtils.getRange(-readCount(count), 'YEAR'),
    nextMinutes: (count) => UniversalDateUtils.getRange(count, 'MINUTE'),
    nextHours: (count) => UniversalDateUtils.getRange(count, 'HOUR'),
    nextDays: (count) => UniversalDateUtils.getRange(count, 'DAY'),
    nextWeeks: (count) => UniversalDateUtils.getRange(count, 'WEEK'),
    nextMonths: (count) => UniversalDateUtils.getRange(count, 'MONTH'),
    nextQuarters: (count) => UniversalDateUtils.getRange(count, 'QUARTER'),
    nextYears: (count) => UniversalDateUtils.getRange(count, 'YEAR'),
  } as Record<string, (count: number | string) => DateRange>,
};

function readCount(duration: number | string): number {
  const count = Math.trunc(Number.parseFloat(String(duration)));
  if (Number.isNaN(count)) {
    throw new TypeError(`duration is NaN, but is ${duration}`);
  }
  return count;
}

const units: Record<RangeUnit, Unit> = {
  MINUTE: {
    toStart: UniversalDateUtils.createNewUniversalDate,
    move: (date, count) => date.setTime(date.getTime() + count * 60_000),
  },
  HOUR: {
    toStart: UniversalDateUtils.createNewUniversalDate,
    move: (date, count) => date.setTime(date.getTime() + count * 3_600_000),
  },
  DAY: {
    toStart: UniversalDateUtils.resetStartTime,
    move: (date, count) => date.setDate(date.getDate() + count),
  },
  WEEK: {
    toStart: UniversalDateUtils.getWeekStartDate,
    move: (date, count) => date.setDate(date.getDate() + 7 * count),
  },
  MONTH: {
    toStart: UniversalDateUtils.getMonthStartDate,
    move: (date, count) => date.setMonth(date.getMonth() + count),
  },
  QUARTER: {
    toStart: UniversalDateUtils.getQuarterStartDate,
    move: (date, count) => date.setMonth(date.getMonth() + 3 * count),
  },
  YEAR: {
    toStart: UniversalDateUtils.getYearStartDate,
    move: (date, count) => date.setFullYear(date.getFullYear() + count),
  },
};

export default UniversalDateUtils;
