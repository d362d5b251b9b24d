import { Clock } from './Clock.ts';
import type { WeekConfig } from './Weeks.ts';

/** What every generator of time ticks takes. Times are milliseconds. */
export type TickArguments = [
  start: number,
  end: number,
  /** Units from tick to tick. */
  step: number,
  /** When positive, the most ticks to list. */
  maxCount?: number | false | null,
  /** Ticks sit on calendar positions that suit the step, and don't run on from a first one. */
  align?: boolean,
  /** The visible window; a missing or zero bound is open. */
  limit?: readonly (number | null | undefined)[] | null,
  /** An existing tick whose sequence the ticks continue, unless they are aligned. */
  reference?: number | null,
  utc?: boolean,
  /** The unit in which the window begins gets a tick too, although that lies outside. */
  categoryLook?: boolean,
  unused?: unknown,
  weekConfig?: WeekConfig | null,
];

/** One request for time ticks, and the walk that lists those candidates that the window shows. */
export class TickWalk {
  readonly start: number;
  readonly end: number;
  readonly step: number;
  /** Infinite where there is no maximum. */
  readonly maxCount: number;
  readonly align: boolean;
  /** The part of the domain that the window shows. */
  readonly low: number;
  readonly high: number;
  readonly reference: number | undefined;
  readonly utc: boolean;
  readonly categoryLook: boolean;
  readonly weekConfig: WeekConfig | null | undefined;
  readonly clock: Clock;

  constructor(
    ...[
      start,
      end,
      step,
      maxCount,
      align,
      limit,
      reference,
      utc,
      categoryLook,
      ,
      weekConfig,
    ]: TickArguments
  ) {
    this.start = start;
    this.end = end;
    this.step = Math.max(step || 1, 1);
    this.maxCount = maxCount && maxCount > 0 ? maxCount : Number.POSITIVE_INFINITY;
    this.align = !!align;
    this.low = Math.max(start, limit?.[0] || start);
    this.high = Math.min(end, limit?.[1] || end);
    this.reference =
      !align && typeof reference === 'number' && Number.isFinite(reference) ? reference : undefined;
    this.utc = !!utc;
    this.categoryLook = !!categoryLook;
    this.weekConfig = weekConfig;
    this.clock = new Clock(utc);
  }

  isEmpty(): boolean {
    return !(new Date(this.start) <= new Date(this.end) && this.low <= this.high);
  }

  /** Whether a last tick may be added or moved: a list that the maximum cut short has no end. */
  mayCorrectEnd(ticks: readonly number[]): boolean {
    return ticks.length === 1 || (ticks.length > 0 && this.maxCount === Number.POSITIVE_INFINITY);
  }

  /**
   * The index of the unit at which ticks that continue the reference begin: the reference's own,
   * taken back by whole steps until it is not after the given one.
   */
  stepBack(index: number, notAfter: number, step = this.step): number {
    return index - Math.max(0, Math.ceil((index - notAfter) / step)) * step;
  }

  /** Walks the units `first`, `first + step`, …, whose starts `timeOf` gives. */
  listEvery(
    first: number,
    step: number,
    timeOf: (index: number) => number,
    low = this.low,
  ): number[] {
    function* candidates(): Generator<number> {
      for (let index = first; ; index += step) {
        yield timeOf(index);
      }
    }
    return this.list(candidates(), () => timeOf(first - step), low);
  }

  /** Walks ascending candidates; `before` gives what would precede the first of them. */
  list(candidates: Iterable<number>, before: (first: number) => number, low = this.low): number[] {
    const ticks: number[] = [];
    let passed: number | undefined;

    for (const candidate of candidates) {
      if (!(candidate <= this.high) || ticks.length >= this.maxCount) {
        break;
      }
      if (candidate < low) {
        passed = candidate;
        continue;
      }
      if (this.categoryLook && ticks.length === 0 && candidate > low) {
        ticks.push(passed ?? before(candidate));
      }
      ticks.push(candidate);
    }
    return ticks.slice(0, this.maxCount);
  }

  /** The positions, from 1, that get a tick among the days of a month or the weeks of a year. */
  pickPositions(count: number): number[] {
    const { step } = this;
    // multiples of five are counted from 0, so that ticks have round numbers: 1, 5, 10, …
    const [origin, last] = step % 5 === 0 ? [0, count - 4] : [1, count + 1 - step];
    const positions = [1];
    for (let position = origin + step; position <= last; position += step) {
      positions.push(position);
    }
    return positions;
  }
}

export default TickWalk;
