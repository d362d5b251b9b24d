import timeSteps from '../../chart/scales/timeSteps.ts';
import type { ContinuousScale, Interval, TimeScale } from '../svg/continuousScale.ts';
import NumberUtils from './NumberUtils.ts';

/** Gives the axes of a chart ends that are ticks, and notes at their scales how many ticks there are. */

const FEWEST_TICKS = 2;
const PIXELS_PER_TICK = 100;
/** An axis that is no longer has the fewest ticks. */
const SHORTEST_AXIS = 10;

const Scaler = {
  /** How many ticks suit the length of the axis, unless the hint says it. */
  getRoughTickNum(scale: ContinuousScale, hint = 0): number {
    const length = lengthOf(scale.range());
    const more = length > SHORTEST_AXIS ? Math.round(length / PIXELS_PER_TICK) : 0;

    scale.tickHint = hint >= FEWEST_TICKS ? hint : FEWEST_TICKS + more;
    return scale.tickHint;
  },

  /** Frees a number of binary noise, or those of a list in their places. */
  toFixedNumber<T>(value: T): T {
    if (typeof value === 'number') {
      return NumberUtils.precise(value) as T;
    }
    if (Array.isArray(value)) {
      value.forEach((element, index) => {
        value[index] = typeof element === 'number' ? NumberUtils.precise(element) : element;
      });
    }
    return value;
  },

  /**
   * Widens the domain until both ends are ticks. The hint says about how many ticks there are to be; a
   * count says it exactly.
   */
  perfect(scale: ContinuousScale, hint?: number, count = 0): ContinuousScale {
    if (count >= FEWEST_TICKS) {
      widenToCount(scale, count);
    } else {
      widenToTicks(scale, hint);
    }
    return noteEnds(scale);
  },

  /**
   * Perfects two axes of one length, and gives them the same ticks around zero, so that their zero lines
   * meet. Axes that run in opposite directions or do not reach zero are only perfected.
   */
  perfectDual(scale1: ContinuousScale, scale2: ContinuousScale): void {
    const scales = [scale1, scale2].map((scale) => Scaler.perfect(scale));
    const [range1, range2] = scales.map((scale) => lengthOf(scale.range()));
    const [direction1, direction2] = scales.map((scale) => directionOf(scale.domain()));

    if (range1 === range2 && direction1 === direction2 && scales.every(reachesZero)) {
      alignZeros(scales);
    }
  },

  /** Widens the domain at its start and its end by what so many pixels stand for. */
  adjustGap(startGap: number, endGap: number, scale: ContinuousScale): void {
    const length = lengthOf(scale.range());
    const [first, last] = scale.domain();

    if (length > 0) {
      const perPixel = (last - first) / length;
      scale.domain([first - perPixel * startGap, last + perPixel * endGap]);
    }
  },

  /** Widens a domain of times to whole hours, days, months or years. */
  perfectTime(scale: TimeScale): void {
    if (scale.userTicks) {
      return;
    }
    const steps = timeSteps(scale.domain(), Scaler.getRoughTickNum(scale) - 1);

    scale.domain([steps.start, steps.end]);
    scale.tickNum = steps.intervals + 1;
    scale.timeUnit = steps.unitIndex;
    scale.timeUnitGap = steps.gap;
  },
};

function widenToTicks(scale: ContinuousScale, hint?: number): void {
  const [first, last] = Scaler.toFixedNumber(scale.nice().domain());
  const direction = directionOf([first, last]);
  const ticks = Scaler.toFixedNumber(scale.ticks(Scaler.getRoughTickNum(scale, hint)));
  const [start, end] = direction > 0 ? [ticks[0], ticks.at(-1)!] : [ticks.at(-1)!, ticks[0]];

  if (ticks.length === 0) {
    setTicks(scale, [first, last], FEWEST_TICKS, undefined);
    return;
  }
  const step =
    ticks.length > 1
      ? ticks[1] - ticks[0]
      : Math.max(Math.abs(start - first), Math.abs(last - end));
  const widened: Interval = [
    start === first ? first : start - direction * step,
    end === last ? last : end + direction * step,
  ];
  const added = Number(start !== first) + Number(end !== last);
  setTicks(scale, widened, ticks.length + added, NumberUtils.precise(step));
}

/** Tries with ever fewer ticks, and then adds the missing ones where the data is farther away. */
function widenToCount(scale: ContinuousScale, count: number): void {
  const [lowest, highest] = Scaler.toFixedNumber(scale.nice().domain());
  for (let hint = count; hint >= 1; hint--) {
    widenToTicks(scale, hint);
    if (scale.tickNum! <= count) {
      break;
    }
  }

  let [first, last] = scale.domain();
  const { tickNum = count, distance } = scale;
  const step = directionOf([first, last]) * (distance ?? 0);
  for (let missing = count - tickNum; step && missing > 0; missing--) {
    if (Math.abs(last - highest) > Math.abs(first - lowest)) {
      first -= step;
    } else {
      last += step;
    }
  }
  setTicks(scale, [first, last], step ? Math.max(count, tickNum) : tickNum, distance);
}

/** Gives both the most steps that either has before zero, and likewise behind it. */
function alignZeros(scales: readonly ContinuousScale[]): void {
  const sides = scales.map((scale) => {
    const [first, last] = scale.domain();
    const count = scale.tickNum! - 1;
    const step = (last - first) / count;
    // zero is a tick, but for binary noise
    const before = step ? Math.round(-first / step) : 0;
    return { scale, first, last, step, before, after: step ? count - before : 0 };
  });
  const before = Math.max(...sides.map((side) => side.before));
  const after = Math.max(...sides.map((side) => side.after));

  for (const side of sides) {
    const [atStart, atEnd] = [before - side.before, after - side.after];
    const widened: Interval = [side.first - atStart * side.step, side.last + atEnd * side.step];
    setTicks(side.scale, widened, side.scale.tickNum! + atStart + atEnd, side.scale.distance);
  }
}

function setTicks(
  scale: ContinuousScale,
  domain: Interval,
  tickNum: number,
  distance: number | undefined,
): void {
  scale.domain(Scaler.toFixedNumber(domain));
  Object.assign(scale, { tickNum, tickHint: tickNum - 1, distance });
}

/** The ends that the axis has when nobody fixes one. */
function noteEnds(scale: ContinuousScale): ContinuousScale {
  const [perfectDomainBegin, perfectDomainEnd] = scale.domain();
  return Object.assign(scale, { perfectDomainBegin, perfectDomainEnd });
}

function reachesZero(scale: ContinuousScale): boolean {
  const [first, last] = scale.domain();
  return Math.min(first, last) <= 0 && Math.max(first, last) >= 0;
}

function directionOf([first, last]: Interval): 1 | -1 {
  return first <= last ? 1 : -1;
}

function lengthOf([first, last]: Interval): number {
  return Math.abs(last - first);
}

export default Scaler;
