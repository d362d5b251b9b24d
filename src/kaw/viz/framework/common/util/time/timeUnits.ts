import Constants from '../Constants.ts';
import FiscalUtil from '../FiscalUtil.ts';
import type { FiscalSettings } from '../fiscal/fiscalSettings.ts';
import { Clock } from './Clock.ts';
import chartDates, { type TimeValue } from './chartDates.ts';
import timeLevels, { type TimeUnit } from './timeLevels.ts';
import { type WeekConfig, Weeks } from './Weeks.ts';

/**
 * The unit of a level that holds a time: its start, its end, the units after it. At the fiscal
 * levels the values are fiscal quantities.
 */

type Level = string | null | undefined;
type OptionalTime = TimeValue | null | undefined;

const { FISCAL } = Constants;
const WEEK = 604_800_000;

const timeUnits = {
  /** The start of the unit; null for an invalid date or an unknown level. */
  truncate(
    value: OptionalTime,
    level: Level,
    utc?: boolean,
    settings?: FiscalSettings,
    weekConfig?: WeekConfig | null,
  ): number | null {
    if (level === FISCAL.PERIOD || level === FISCAL.YEAR) {
      return level === FISCAL.YEAR
        ? FiscalUtil.fiscalYearFloor(Number(value), settings)
        : Number(value);
    }

    const time = chartDates.toTime(value);
    const unit = timeLevels.unitOf(timeLevels.normalizeLevelName(level));
    return unit && !Number.isNaN(time)
      ? startOf(time, unit, new Clock(utc), weekConfig, settings)
      : null;
  },

  /**
   * The end of the unit: the last millisecond of an hour or a finer unit, the last second of a day
   * or a coarser one. Null as for `truncate`.
   */
  ceil(
    value: OptionalTime,
    level: Level,
    utc?: boolean,
    settings?: FiscalSettings,
    weekConfig?: WeekConfig | null,
  ): number | null {
    if (level === FISCAL.PERIOD || level === FISCAL.YEAR) {
      return level === FISCAL.YEAR
        ? FiscalUtil.fiscalYearCeil(Number(value), settings)
        : Number(value);
    }

    const start = timeUnits.truncate(value, level, utc, settings, weekConfig);
    const unit = timeLevels.unitOf(timeLevels.normalizeLevelName(level));
    if (start === null || !unit) {
      return null;
    }
    if (unit.kind === 'fixed') {
      return start + unit.size - 1;
    }

    // where the clocks skip midnight a unit starts at one o'clock, but the next one does not
    const clock = new Clock(utc);
    return clock.dayStart(clock.dayOf(add(start, unit, 1, clock))) - 1000;
  },

  /** The value one unit later; NaN for all but the canonical level names. */
  nextDateByLevel(
    value: TimeValue,
    level: Level,
    utc?: boolean,
    settings?: FiscalSettings,
  ): number {
    if (level === FISCAL.PERIOD || level === FISCAL.YEAR) {
      return level === FISCAL.YEAR
        ? FiscalUtil.nextFiscalStamp(Number(value), settings)
        : Number(value) + 1;
    }
    return timeUnits.getNperiodByTimeLevel(level, value, 1, utc) ?? Number.NaN;
  },

  /** The value some units later; a fiscal one stays as it is. Nothing for an unknown level. */
  getNperiodByTimeLevel(
    level: Level,
    value: TimeValue,
    count: number,
    utc?: boolean,
  ): number | undefined {
    if (level === FISCAL.PERIOD || level === FISCAL.YEAR) {
      return Number(value);
    }
    const unit = timeLevels.unitOf(level);
    return unit && add(chartDates.toTime(value), unit, count, new Clock(utc));
  },

  // the time 0 counts as missing in these tests

  isSameSecond: sameUnitTest('second'),
  isSameMinute: sameUnitTest('minute'),
  isSameHour: sameUnitTest('hour'),
  isSameDay: sameUnitTest('day'),
  isSameMonth: sameUnitTest('month'),
  isSameYear: sameUnitTest('year'),

  isSameWeek(
    a: OptionalTime,
    b: OptionalTime,
    utc?: boolean,
    weekConfig?: WeekConfig | null,
  ): boolean {
    if (!a || !b || Math.abs(chartDates.toTime(a) - chartDates.toTime(b)) > WEEK) {
      return false;
    }
    return chartDates.getWeek(a, utc, weekConfig) === chartDates.getWeek(b, utc, weekConfig);
  },
};

function startOf(
  time: number,
  { kind, size }: TimeUnit,
  clock: Clock,
  weekConfig: WeekConfig | null | undefined,
  settings: FiscalSettings,
): number {
  if (kind === 'fixed') {
    // going back by what the clocks show keeps the two hours apart that have one name in autumn
    const shown = clock.wallTime(time);
    return time - (shown - Math.floor(shown / size) * size);
  }
  if (kind === 'months') {
    return clock.monthStart(Math.floor(clock.monthOf(time) / size) * size);
  }

  const day = clock.dayOf(time);
  return clock.dayStart(size === 1 ? day : Weeks.inForce(weekConfig, settings).startOf(day));
}

function add(time: number, { kind, size }: TimeUnit, count: number, clock: Clock): number {
  if (kind === 'fixed') {
    return time + count * size;
  }
  return kind === 'days' ? clock.addDays(time, count * size) : clock.addMonths(time, count * size);
}

/** Tests whether the clocks show the same unit at two times. */
function sameUnitTest(level: string): (a: OptionalTime, b: OptionalTime, utc?: boolean) => boolean {
  return (a, b, utc) => {
    if (!a || !b) {
      return false;
    }
    const clock = new Clock(utc);
    const shownStart = (value: TimeValue) =>
      timeUnits.truncate(clock.wallTime(chartDates.toTime(value)), level, true);
    const start = shownStart(a);
    return start !== null && start === shownStart(b);
  };
}

export default timeUnits;
