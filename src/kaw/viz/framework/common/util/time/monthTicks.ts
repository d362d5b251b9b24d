/*
 * Turns a walk over a time domain into the times of its ticks, counted in months. Months carry
 * running numbers, the year times 12 plus the month from 0, so a step crosses the end of a year by
 * plain addition and `clock.monthStart` leads back to a time. Months, quarters and years settle a
 * first number and a lower bound and leave the listing to `walk.listEvery`; half years are made
 * from the list of years.
 */
import { TickWalk } from './TickWalk.ts';

/** Ticks of the levels that count months: months, quarters, half years and years. */

const DECEMBER = 11;

const monthTicks = {
  months(walk: TickWalk): number[] {
    const { clock, start, step, reference } = walk;
    const startMonth = clock.monthOf(start);

    let first = startMonth;
    if (reference !== undefined) {
      first = walk.stepBack(clock.monthOf(reference), startMonth);
    } else if (clock.dateOf(start).day > 1 && !walk.categoryLook) {
      // The start's own month began before the domain, so a start on 15 March moves on to April.
      first++;
    }
    if (walk.align) {
      first = alignInYear(first, step > 6 ? 3 : step);
    }

    const ticks = walk.listEvery(
      first,
      step,
      (month) => clock.monthStart(month),
      lowDayStart(walk),
    );
    return step > 2 && walk.mayCorrectEnd(ticks) ? endInDecember(walk, ticks) : ticks;
  },

  quarters(walk: TickWalk): number[] {
    const { clock, start, reference } = walk;
    const step = 3 * walk.step;
    const startMonth = clock.monthOf(start);
    // Four quarters make 12 months, and their remainder 0 cannot serve as a divisor, so 12 takes
    // its place; six make 18 and align to 6.
    const first = walk.align
      ? alignInYear(startMonth, step % 12 || 12)
      : walk.stepBack(Math.floor(clock.monthOf(reference ?? start) / 3) * 3, startMonth, step);

    const low = clock.monthStart(clock.monthOf(walk.low));
    return walk.listEvery(first, step, (month) => clock.monthStart(month), low);
  },

  /** The maximum count limits the years here, not the ticks. */
  halfYears(walk: TickWalk): number[] {
    const { clock, start, end, step, high } = walk;
    const years = monthTicks.years(
      new TickWalk(start, end, 1, walk.maxCount, walk.align, null, null, walk.utc),
    );
    const starts = years.flatMap((january) => [
      january,
      clock.monthStart(clock.monthOf(january) + 6),
    ]);

    const july = clock.monthStart(clock.dateOf(start).year * 12 + 6);
    // When the years begin with January 2021, a domain from March 2020 still lacks July 2020,
    // which goes in front.
    if (step % 2 === 1 && start <= july && !starts.includes(july)) {
      starts.unshift(july);
    }

    const low = lowDayStart(walk);
    return starts.filter((time, index) => index % step === 0 && time >= low && time <= high);
  },

  years(walk: TickWalk): number[] {
    const { clock, step, reference } = walk;
    const yearStart = (year: number) => clock.monthStart(year * 12);
    const low = lowDayStart(walk);
    const { year } = clock.dateOf(low);

    let first = low > yearStart(year) ? year + 1 : year;
    if (reference !== undefined) {
      first = walk.stepBack(clock.dateOf(reference).year, first);
    } else if (walk.align) {
      first = Math.ceil(first / step) * step;
    }
    return walk.listEvery(first, step, yearStart, low);
  },
};

/** The first month from the given one whose number in its year, from 0, the divisor divides. */
function alignInYear(month: number, divisor: number): number {
  const january = Math.floor(month / 12) * 12;
  // The cap at 12 leads to the next January: with divisor 5, November (10) stays, while December
  // (11) would give 15 and becomes 12.
  return january + Math.min(12, Math.ceil((month - january) / divisor) * divisor);
}

function lowDayStart({ clock, low }: TickWalk): number {
  return clock.dayStart(clock.dayOf(low));
}

/** A domain within one year that ends in December gets a tick there. */
function endInDecember({ clock, start, end, high, step }: TickWalk, ticks: number[]): number[] {
  const december = clock.dateOf(start).year * 12 + DECEMBER;
  if (clock.monthOf(end) !== december || clock.monthOf(high) !== december) {
    return ticks;
  }

  // With step 3 and a last tick in October the gap is 11 - 9 = 2, enough to add December; a last
  // tick in November is replaced by it, unless it is the only one.
  if (december - clock.monthOf(ticks[ticks.length - 1]) >= step - 1) {
    return [...ticks, clock.monthStart(december)];
  }
  return ticks.length > 1 ? [...ticks.slice(0, -1), clock.monthStart(december)] : ticks;
}

export default monthTicks;
