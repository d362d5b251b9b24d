import type { Interval, Progression } from './continuousScale.ts';

/** Within so many powers of ten there are ticks between them too. */
const SHORT = 2;

/** Each power of ten takes as much room as the one before. */
const logarithms: Progression = {
  stepOf: Math.log10,
  valueAt: (step) => 10 ** step,

  nice: ([first, last]: Interval) =>
    first <= last
      ? [powerOfTen(Math.floor(Math.log10(first))), powerOfTen(Math.ceil(Math.log10(last)))]
      : [powerOfTen(Math.ceil(Math.log10(first))), powerOfTen(Math.floor(Math.log10(last)))],

  ticks(domain: Interval): number[] {
    const [low, high] = [Math.min(...domain), Math.max(...domain)];
    const [first, last] = [Math.floor(Math.log10(low)), Math.ceil(Math.log10(high))];
    const factors = Math.log10(high / low) <= SHORT ? [1, 2, 5] : [1];

    return Array.from({ length: last - first + 1 }, (_, index) => powerOfTen(first + index))
      .flatMap((power) => factors.map((factor) => power * factor))
      .filter((value) => value >= low && value <= high);
  },
};

/** Without binary noise. */
function powerOfTen(exponent: number): number {
  return Number(`1e${exponent}`);
}

export default logarithms;
