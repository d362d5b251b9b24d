/*
 * Lists the densities at which a calendar axis can be ticked or labelled, and ties each unit name
 * to the generator of its values and to its text format. The list must run from short steps to
 * long ones: the search for candidates cuts it by position and builds multiples of its last entry.
 * A name in the list finds its generator through the dictionary, so both must spell it alike.
 */
import TimeUtil, { type TickGenerator } from '../../../../framework/common/util/TimeUtil.ts';
import calendarFormats from './calendarFormats.ts';
import type { Level, LevelCatalogue, LevelUnit, TimeAxisContext } from './types.ts';

type Condition = (context: TimeAxisContext) => boolean;

/**
 * Constants are not hoisted as the functions below are, so these two must precede the table that
 * reads them on loading.
 */
const sameMonth = sameUnit('month');
const sameYear = sameUnit('year');

/** The levels of the calendar that can label or tick a time axis. */
const calendarLevels: LevelCatalogue = {
  levelStore: [
    level('second', 1),
    level('second', 5, [1]),
    level('second', 15, [1, 5]),
    level('second', 30, [1, 5, 15]),
    level('minute', 1),
    level('minute', 5, [1]),
    level('minute', 15, [1, 5]),
    level('minute', 30, [1, 5, 15]),
    level('hour', 1),
    level('hour', 6, [1]),
    level('hour', 12, [1, 6]),
    level('day', 1),
    level('day', 5, [1]),
    level('week', 1),
    level('week', 2, [1]),
    { ...level('day', 15, [1, 5]), continuousOnly: true },
    { ...level('month', 1), condition: not(sameMonth) },
    { ...level('week', 10, [1, 2]), continuousOnly: true },
    level('month', 3, [1]),
    level('quarter', 1),
    { ...level('quarter', 2, [1]), condition: not(sameYear) },
    level('halfyear', 1),
    { ...level('quarter', 3, [1]), condition: sameYear },
    level('year', 1),
    level('year', 5, [1]),
  ],

  levelDict: new Map([
    ['second', unit(TimeUtil.getSecondTicks, calendarFormats.second, 20)],
    ['minute', unit(TimeUtil.getMinuteTicks, calendarFormats.minute, 20)],
    ['hour', unit(TimeUtil.getHourTicks, calendarFormats.minute, 8)],
    ['day', unit(TimeUtil.getDayTicks, calendarFormats.day, 10)],
    ['week', unit(TimeUtil.getWeekTicks, calendarFormats.week, 17)],
    ['month', unit(TimeUtil.getMonthTicks, calendarFormats.month, 4)],
    ['quarter', unit(TimeUtil.getQuarterTicks, calendarFormats.quarter, 4)],
    ['halfyear', unit(TimeUtil.getHalfYearTicks, calendarFormats.halfYear, 2)],
    ['year', unit(TimeUtil.getYearTicks, calendarFormats.year, 5)],
  ]),
};

/**
 * Bases become ids, so 15 days with [1, 5] gives "days_15" over "days_1" and "days_5". The first
 * base among the finer candidates supplies the ticks, hence the finest stands first.
 */
function level(name: string, step: number, baseSteps: number[] = []): Level {
  const idOf = (count: number) => `${name}s_${count}`;
  return { id: idOf(step), name, step, base: baseSteps.map(idOf) };
}

/**
 * The window counts units between the stretches on which labels are tested: 20 for seconds starts
 * them at 0, 20 and 40 seconds.
 */
function unit(list: TickGenerator, format: LevelUnit['format'], window: number): LevelUnit {
  return {
    format,
    window,
    // Filtering follows the generator's own limit, so fewer than maxCount values can remain.
    values: ({ step, pivot }, { start, end, limit, utc, categoryLook, weekConfig }, maxCount) =>
      list(
        start,
        end,
        step,
        maxCount,
        pivot === undefined,
        limit,
        pivot,
        utc,
        categoryLook,
        null,
        weekConfig,
        // the list of weeks begins with the one that holds the start
      ).filter((value) => categoryLook || value >= start),
  };
}

/**
 * Compares calendar units, not durations: 31 January and 1 February are in different months.
 */
function sameUnit(name: string): Condition {
  return ({ start, end, utc }) =>
    TimeUtil.truncate(start, name, utc) === TimeUtil.truncate(end, name, utc);
}

function not(condition: Condition): Condition {
  return (context) => !condition(context);
}

export default calendarLevels;
