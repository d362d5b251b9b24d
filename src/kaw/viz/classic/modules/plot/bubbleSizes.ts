import type { Interval } from '../../svg/continuousScale.ts';
import NumberUtils from '../../util/NumberUtils.ts';

/** From a value to a diameter in pixels. */
export type SizeScale = (value: number | null) => number;

export interface SizeOptions {
  /** The least and the greatest absolute value. */
  bounds: Interval;
  /** Diameters. */
  largest: number;
  /** Of the least value, if it is given. */
  smallest: number | null;
}

/** No bubble is smaller, but for a smallest diameter that is asked for. */
const LEAST = 4;

/** Bubbles whose area follows the value, whatever its sign. */
function bubbleSizes({ bounds: [least, greatest], largest, smallest }: SizeOptions): SizeScale {
  const first = smallest === null ? null : Math.min(smallest, largest);

  return (value) => {
    if (NumberUtils.isNoValue(value)) {
      return first ?? LEAST;
    }
    const size = Math.min(Math.abs(value!), greatest);
    const diameter =
      first === null
        ? Math.sqrt(size / greatest) * largest
        : first + shareOf(size, least, greatest) * (largest - first);
    return Math.max(diameter || 0, LEAST);
  };
}

function shareOf(size: number, least: number, greatest: number): number {
  return greatest > least ? Math.sqrt((size - least) / (greatest - least)) : 0;
}

export default bubbleSizes;
