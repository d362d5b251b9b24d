import type { TickWalk } from './TickWalk.ts';
import { Weeks } from './Weeks.ts';

/** Ticks of the levels that count days: days and weeks. */

const MONTH_LENGTHS = [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31];
const FEBRUARY = 1;
/** More weeks than a year has, so that ticks go on to the very end of the last year. */
const OPEN_YEAR = 60;

const dayTicks = {
  days(walk: TickWalk): number[] {
    const { clock, start, step, reference } = walk;
    if (walk.align) {
      const ticks = walk.list(daysOfMonths(walk), (first) => clock.addDays(first, -step));
      return walk.mayCorrectEnd(ticks) ? endOnLastDay(walk, ticks) : ticks;
    }

    const startDay = clock.dayOf(start);
    const first =
      reference === undefined
        ? startDay + (clock.dayStart(startDay) < start ? 1 : 0)
        : walk.stepBack(clock.dayOf(reference), startDay);
    return walk.listEvery(first, step, (day) => clock.dayStart(day));
  },

  weeks(walk: TickWalk): number[] {
    const { clock, step, reference } = walk;
    const weeks = Weeks.inForce(walk.weekConfig);
    const weekStart = (day: number) => clock.dayStart(weeks.startOf(day));
    const low = weekStart(clock.dayOf(walk.low));
    if (walk.align) {
      const ticks = walk.list(
        weeksOfYears(walk, weeks, low),
        (first) => clock.addDays(first, -7 * step),
        low,
      );
      return addClosingWeeks(walk, ticks);
    }

    // each tick is taken back to the start of its week, within which a reference may lie
    const startDay = clock.dayOf(walk.start);
    const startWeek = weeks.startOf(startDay);
    const first =
      reference === undefined
        ? startWeek + (startWeek < startDay ? 7 : 0)
        : walk.stepBack(clock.dayOf(reference), startDay, 7 * step);
    return walk.listEvery(first, 7 * step, weekStart, low);
  },
};

function* daysOfMonths(walk: TickWalk): Generator<number> {
  const { clock } = walk;
  for (let month = clock.monthOf(walk.low); ; month++) {
    const next = clock.monthStart(month + 1);
    for (const day of walk.pickPositions(MONTH_LENGTHS.at(month % 12) ?? 0)) {
      const time = clock.monthStart(month, day);
      if (time >= next) {
        break;
      }
      yield time;
    }
  }
}

/** A domain within one month that ends on its last day gets a tick there. */
function endOnLastDay({ clock, start, end, high, step }: TickWalk, ticks: number[]): number[] {
  const month = clock.monthOf(end);
  const endDay = clock.dayOf(end);
  const isLastDay = clock.dayStart(endDay + 1) === clock.monthStart(month + 1);
  if (!isLastDay || clock.monthOf(start) !== month || clock.dayOf(high) !== endDay) {
    return ticks;
  }

  const hasRoom =
    endDay - clock.dayOf(ticks[ticks.length - 1]) >= step || (step >= 5 && month % 12 === FEBRUARY);
  return [...(hasRoom ? ticks : ticks.slice(0, -1)), clock.dayStart(endDay)];
}

function* weeksOfYears(walk: TickWalk, weeks: Weeks, low: number): Generator<number> {
  const { clock } = walk;
  // the first week of a year may begin in December
  const lastYear = weeks.yearOf(clock.dayOf(walk.high));
  for (let year = clock.dateOf(low).year; year <= lastYear; year++) {
    for (const week of walk.pickPositions(year === lastYear ? OPEN_YEAR : weeks.countIn(year))) {
      const day = weeks.firstDay(year, week);
      if (weeks.numberOf(day) !== week) {
        break;
      }
      yield clock.dayStart(day);
    }
  }
}

/** A domain within one year gets its last week beside a lone tick, and one more step if it fits. */
function addClosingWeeks(
  { clock, start, end, high, step, maxCount }: TickWalk,
  ticks: number[],
): number[] {
  const { year } = clock.dateOf(end);
  if (ticks.length === 0 || clock.dateOf(start).year !== year) {
    return ticks;
  }

  if (step > 50 && ticks.length === 1 && high === end) {
    const lastWeek = clock.dayStart(Weeks.inForce().firstDay(year, Weeks.iso().countIn(year)));
    if (lastWeek > ticks[0]) {
      ticks.push(lastWeek);
    }
  }
  const next = clock.addDays(ticks[ticks.length - 1], 7 * step);
  if (ticks.length < maxCount && next <= end) {
    ticks.push(next);
  }
  return ticks;
}

export default dayTicks;
