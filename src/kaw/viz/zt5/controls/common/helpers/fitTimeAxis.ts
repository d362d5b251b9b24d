/**
 * Fits the time axis of a chart to its data. The engine goes by days unless it is told otherwise: that
 * makes hairlines of monthly columns, and keeps only one of the hourly values of a day.
 */

import TimeUtil from '../../../../framework/common/util/TimeUtil.ts';
import type { PropertyTree } from '../../../../framework/core/options.ts';

const WITH_POINTS = /timeseries_(line|scatter|bubble)$/;

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** Of a month, the day that stands for its last, whichever that is. */
const LAST_DAY = 0;

/** From the coarsest; the first whose periods each hold one time, at the same place, gives the levels. */
const REGULAR_STEPS: [levels: string[], placeOf: (time: number, utc: boolean) => unknown][] = [
  [['year'], (time, utc) => placeInMonths(12, time, utc)],
  [['quarter', 'year'], (time, utc) => placeInMonths(3, time, utc)],
  [['month', 'year'], (time, utc) => placeInMonths(1, time, utc)],
  [['week', 'month', 'year'], weekdayOf],
];

/** For other times, the first that tells them apart, and all of a sole one. */
const OTHER_STEPS = [
  ['day', 'month', 'year'],
  ['hour', 'day', 'month', 'year'],
  ['minute', 'hour', 'day', 'month', 'year'],
  ['second', 'minute', 'hour', 'day', 'month', 'year'],
];

/**
 * What to add to the given properties of a chart type. Cells that hold no time don't count. Times are cut to the finest
 * level: a column stands for its whole hour, but a point is read at its minute. A chart has as much room as its values
 * need, not one for each minute between them.
 */
function fitTimeAxis(
  { general, timeAxis }: PropertyTree,
  cells: readonly unknown[],
  type: string,
): PropertyTree {
  const timeOf = (cell: unknown) => TimeUtil.timeGiven(cell, general?.showAsUTC);
  const times = [...new Set(cells.map(timeOf))].filter(Number.isFinite);
  if (times.length === 0 || timeAxis?.fiscal) {
    return {};
  }

  // services write days as midnight in universal time, which in the west is the day before
  const areDates = times.every((time) => TimeUtil.truncate(time, 'day', true) === time);
  const showAsUTC: boolean = general?.showAsUTC ?? areDates;
  // a sole year would be taken for its first day
  const areYears = cells.every(
    (cell) => /^\d{4}$/.test(String(cell)) || !Number.isFinite(timeOf(cell)),
  );
  const levels = areYears ? ['year'] : [...levelsOf(times, showAsUTC)];
  const isWholeHour = (time: number) => TimeUtil.truncate(time, 'hour', showAsUTC) === time;
  const hasPoints = WITH_POINTS.test(type);
  if (hasPoints && levels[0] === 'hour' && !times.every(isWholeHour)) {
    levels.unshift('minute');
  }
  const given = timeAxis?.levels ?? levels;
  const [finest] = TimeUtil.normalizeLevels(given);

  // races on some Sundays are no values of weeks, which may begin in the month before
  if (hasPoints && given === levels && finest === 'week' && !isMostlyWeekly(times)) {
    return { general: { showAsUTC }, timeAxis: { levels: ['day', 'month', 'year'], step: 7 } };
  }
  return {
    general: { showAsUTC },
    timeAxis: { levels: given, step: stepOf(times, finest, hasPoints) },
  };
}

export default fitTimeAxis;

/** The tests stop at the first time that fails them: data may have very many. */
function levelsOf(times: number[], utc: boolean): string[] {
  const isOnePlace = (placeOf: (time: number, utc: boolean) => unknown) => {
    const first = placeOf(times[0], utc);
    return times.every((time) => placeOf(time, utc) === first);
  };
  const tellsApart = ([level]: string[]) => {
    if (times.length === 1) {
      return TimeUtil.truncate(times[0], level, utc) === times[0];
    }
    const starts = new Set<number | null>();
    return times.every((time) => {
      const start = TimeUtil.truncate(time, level, utc);
      return !starts.has(start) && starts.add(start);
    });
  };
  const regular = REGULAR_STEPS.find(
    ([levels, placeOf]) => times.length > 1 && isOnePlace(placeOf) && tellsApart(levels),
  );

  return regular?.[0] ?? OTHER_STEPS.find(tellsApart) ?? OTHER_STEPS.at(-1)!;
}

/**
 * How many units of a level lie between two times: mostly, or at least where columns must not overlap. Days and what is
 * longer are shown one by one.
 */
function stepOf(times: readonly number[], level: string, mostly: boolean): number {
  const unit = TimeUtil.getPeriod(level);
  if (unit > HOUR) {
    return 1;
  }
  const distances = distancesOf(times);
  const distance = distances[mostly ? distances.length >> 1 : 0] ?? unit;
  const round = distance < HOUR ? unit : HOUR;

  return Math.max(1, (Math.floor(distance / round) * round) / unit);
}

function isMostlyWeekly(times: readonly number[]): boolean {
  const distances = distancesOf(times);
  return Math.round(distances[(distances.length - 1) >> 1] / DAY) === 7;
}

/** Between neighbours, from the shortest. */
function distancesOf(times: readonly number[]): number[] {
  const ascending = (a: number, b: number) => a - b;
  const sorted = [...times].sort(ascending);
  return sorted
    .slice(1)
    .map((time, index) => time - sorted[index])
    .sort(ascending);
}

function placeInMonths(count: number, time: number, utc: boolean): string {
  const { month, day } = TimeUtil.getTimeTable(time, utc);
  const isLast = TimeUtil.getTimeTable(TimeUtil.nextDateByLevel(time, 'day', utc), utc).day === 1;

  return `${month % count} ${isLast ? LAST_DAY : day}`;
}

function weekdayOf(time: number, utc: boolean): number {
  const { year, month, day } = TimeUtil.getTimeTable(time, utc);
  return new Date(Date.UTC(year, month, day)).getUTCDay();
}
