/** Turns a range of times or of categories into the percentages of the axis at which it lies. */
import deepEqual from '../../../../base/util/deepEqual.ts';
import readDate from '../../../../ui/core/date/readDate.ts';

export interface Ends<End> {
  start?: End;
  end?: End;
}

export type Time = Date | string | number;
/** The members of a category by field id. */
export type Category = Record<string, unknown>;

const ChartRanges = {
  /** A side that is no date takes that of `fallback`, else of the axis. Outside the axis: all of it. */
  ofTimes(range: Ends<Time>, fallback: Ends<Time>, axis: Required<Ends<number>>): number[] {
    const timeAt = (side: 'start' | 'end') =>
      [range[side], fallback[side]]
        .map((time) => readDate(time ?? Number.NaN).getTime())
        .find(Number.isFinite) ?? axis[side];

    return percentsOf(timeAt('start'), timeAt('end'), axis.start, axis.end);
  },

  /** Both ends belong to the range. The percentages are whole, and never reach the category before. */
  ofCategories({ start, end }: Ends<Category>, categories: readonly Category[]): number[] {
    const indexOf = (wanted: Category) => categories.findLastIndex((one) => deepEqual(one, wanted));
    const count = categories.length;
    const [from, to] = [start ? indexOf(start) : 0, end ? indexOf(end) + 1 : count];

    return percentsOf(from, to, 0, count).map(Math.ceil);
  },
};

export default ChartRanges;

function percentsOf(from: number, to: number, first: number, last: number): number[] {
  const ends = [Math.max(from, first), Math.min(to, last)];
  return ends[0] < ends[1] ? ends.map((end) => ((end - first) * 100) / (last - first)) : [0, 100];
}
