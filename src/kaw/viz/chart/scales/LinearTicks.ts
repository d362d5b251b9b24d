/** Round values along a domain, in steps of 1, 2 or 5 times a power of ten. */
import NumberUtils from '../../framework/common/util/NumberUtils.ts';

/** From how many powers of ten per tick on the next larger step is taken. */
const steps = [
  { from: 1 / 0.15, factor: 10 },
  { from: 1 / 0.35, factor: 5 },
  { from: 1 / 0.75, factor: 2 },
];

const LinearTicks = {
  /** About that many ticks, ascending whichever way the domain runs. None for a single value. */
  within(domain: readonly number[], count: number): number[] {
    const [low, high] = LinearTicks.extentOf(domain);
    const grid = gridOf(high - low, count);
    if (!grid) {
      return [];
    }
    const first = Math.ceil(grid.indexOf(low));
    const length = Math.floor(grid.indexOf(high)) - first + 1;
    return Array.from({ length }, (_, index) => grid.valueAt(first + index));
  },

  /** The domain widened at both ends to the next of about ten ticks. */
  nice(domain: readonly number[]): number[] {
    const [low, high] = LinearTicks.extentOf(domain);
    const grid = gridOf(high - low, 10);
    if (!grid) {
      return [...domain];
    }
    const widened = [
      grid.valueAt(Math.floor(grid.indexOf(low))),
      grid.valueAt(Math.ceil(grid.indexOf(high))),
    ];
    return domain[0] === low ? widened : widened.reverse();
  },

  extentOf(domain: readonly number[]): [low: number, high: number] {
    const [first, last] = [domain[0], domain[domain.length - 1]];
    return first <= last ? [first, last] : [last, first];
  },

  /** Rounds the values of a domain to eight decimals, or to more where it is too narrow for that. */
  rounderOf(domain: readonly number[]): (value: number) => number {
    const [low, high] = LinearTicks.extentOf(domain);
    if (!(high > low && high - low < 1e-6)) {
      return NumberUtils.preciseSimple;
    }
    const decimals = Math.min(8 - Math.floor(Math.log10(high - low)), 100);
    return (value) => Number(value.toFixed(decimals)) + 0;
  },
};

function gridOf(span: number, count: number) {
  const wanted = span / count;
  if (!(wanted > 0 && Number.isFinite(wanted))) {
    return undefined;
  }
  const exponent = Math.floor(Math.log10(wanted));
  const factor = steps.find(({ from }) => wanted / 10 ** exponent >= from)?.factor ?? 1;
  const step = factor * 10 ** exponent;

  return {
    // 0.3 / 0.1 falls just short of 3
    indexOf: (value: number) => NumberUtils.preciseSimple(value / step),
    // read from its decimal text, a tick has no binary noise
    valueAt: (index: number) => Number(`${BigInt(index * factor)}e${exponent}`),
  };
}

export default LinearTicks;
