import type { TickWalk } from './TickWalk.ts';

/** Ticks of the levels whose units all have one length: seconds, minutes and hours. */

const fixedTicks = {
  seconds: (walk: TickWalk) =>
    list(walk, 1000, largestDivisor(walk.step, [60, 30, 15, 10, 5]) ?? 1),
  minutes: (walk: TickWalk) =>
    list(walk, 60_000, largestDivisor(walk.step, [60, 30, 15, 10, 5]) ?? 1),
  hours: (walk: TickWalk) =>
    list(walk, 3_600_000, largestDivisor(walk.step, [24, 12, 6, 3]) ?? (walk.step > 24 ? 24 : 1)),
};

function largestDivisor(step: number, divisors: readonly number[]): number | undefined {
  return divisors.find((divisor) => step % divisor === 0);
}

/**
 * Without a reference the first tick is a multiple of `alignment` units on the clocks. The zone's
 * offset is that of the domain's start throughout, so that ticks keep their distance.
 */
function list(walk: TickWalk, length: number, alignment: number): number[] {
  const { start, low, high, step, reference } = walk;
  const offset = start - walk.clock.wallTime(start);
  const unitsAt = (time: number) => (time - offset) / length;

  let index =
    reference === undefined
      ? Math.ceil(unitsAt(start) / alignment) * alignment
      : Math.floor(unitsAt(walk.stepBack(reference, start, step * length)));
  index += Math.max(0, Math.ceil((unitsAt(low) - index) / step)) * step;

  const ticks: number[] = [];
  for (; index <= unitsAt(high) && ticks.length < walk.maxCount; index += step) {
    ticks.push(index * length + offset);
  }
  return ticks;
}

export default fixedTicks;
