import chartDates from './time/chartDates.ts';
import dayTicks from './time/dayTicks.ts';
import fixedTicks from './time/fixedTicks.ts';
import getTickCount from './time/getTickCount.ts';
import monthTicks from './time/monthTicks.ts';
import { type TickArguments, TickWalk } from './time/TickWalk.ts';
import timeLevels from './time/timeLevels.ts';
import timeUnits from './time/timeUnits.ts';

/**
 * The calendar arithmetic of charts: dates, levels of time, their units and their ticks. Times are
 * milliseconds since 1970, read in universal time where the flag `utc` is set and else in the
 * configured time zone.
 */

export type { TimeValue } from './time/chartDates.ts';
export type { TickArguments } from './time/TickWalk.ts';
export type { LevelContext } from './time/timeLevels.ts';
export type { WeekConfig } from './time/Weeks.ts';

/** Answers ascending unit starts; none for an empty window. */
export type TickGenerator = (...tickArguments: TickArguments) => number[];

const TimeUtil = {
  ...chartDates,
  ...timeLevels,
  ...timeUnits,
  floorByLevel: timeUnits.truncate,

  getSecondTicks: generator(fixedTicks.seconds),
  getMinuteTicks: generator(fixedTicks.minutes),
  getHourTicks: generator(fixedTicks.hours),
  getDayTicks: generator(dayTicks.days),
  getWeekTicks: generator(dayTicks.weeks),
  getMonthTicks: generator(monthTicks.months),
  getQuarterTicks: generator(monthTicks.quarters),
  getHalfYearTicks: generator(monthTicks.halfYears),
  getYearTicks: generator(monthTicks.years),
  getTickCount,
};

function generator(list: (walk: TickWalk) => number[]): TickGenerator {
  return (...tickArguments) => {
    const walk = new TickWalk(...tickArguments);
    return walk.isEmpty() ? [] : list(walk);
  };
}

export default TimeUtil;
