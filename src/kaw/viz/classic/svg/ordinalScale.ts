import OrdinalMapping from '../../chart/scales/OrdinalMapping.ts';
import type { Interval } from './continuousScale.ts';

/**
 * Gives each key a value of a list, or a band of an interval. It is a function with accessors: without
 * an argument they read, with one they write and answer the scale. Keys are told apart by their text.
 */
export interface OrdinalScale<Value = number> {
  /** A key that is new takes the next value of a list. It has no band: the answer is not a number. */
  (key: unknown): Value;

  domain(): unknown[];
  domain(keys: readonly unknown[]): this;
  /** The values of the list, or where the bands begin. */
  range(): Value[];
  /** A list that is shorter than the domain starts over. */
  range(values: readonly Value[]): this;
  /** Parts the interval into bands of one width, without gaps. A place is the smaller end of a band. */
  rangeBands(interval: readonly number[]): this;
  /** The width of a band; 0 when the values are given as a list. */
  rangeBand(): number;
  /** The smallest and the largest place that belong to the range. */
  rangeExtent(): Interval;
  copy(): OrdinalScale<Value>;
}

function ordinalScale<Value = number>(): OrdinalScale<Value> {
  let keys = new Map<string, unknown>();
  let values: Value[] = [];
  let interval: Interval | undefined;
  let mapping = new OrdinalMapping<Value>([], values);

  const scale = Object.assign(
    (key: unknown) => {
      const name = String(key);
      if (!keys.has(name)) {
        if (interval) {
          return Number.NaN;
        }
        keys.set(name, key);
      }
      return mapping.map(name);
    },
    {
      domain(given?: readonly unknown[]) {
        if (!given) {
          return [...keys.values()];
        }
        keys = new Map(given.map((key) => [String(key), key]));
        return update();
      },

      range(given?: readonly Value[]) {
        if (!given) {
          return [...values];
        }
        values = [...given];
        interval = undefined;
        return update();
      },

      rangeBands([first, last]: readonly number[]) {
        interval = [first, last];
        return update();
      },

      rangeBand: () => (interval ? widthOf(interval, keys.size) : 0),

      rangeExtent(): Interval {
        const ends = interval ?? (values as number[]);
        return ends.length > 0 ? [Math.min(...ends), Math.max(...ends)] : [0, 0];
      },

      copy() {
        const copy = ordinalScale<Value>().domain([...keys.values()]);
        return interval ? copy.rangeBands(interval) : copy.range(values);
      },
    },
  ) as OrdinalScale<Value>;

  function update(): OrdinalScale<Value> {
    if (interval) {
      values = startsOf(interval, keys.size) as Value[];
    }
    mapping = new OrdinalMapping([...keys.keys()], values);
    return scale;
  }
  return scale;
}

function widthOf([first, last]: Interval, count: number): number {
  return Math.abs(last - first) / Math.max(count, 1);
}

function startsOf([first, last]: Interval, count: number): number[] {
  const width = widthOf([first, last], count);
  const starts = Array.from({ length: count }, (_, index) => Math.min(first, last) + index * width);
  return first <= last ? starts : starts.reverse();
}

export default ordinalScale;
