import type { Series, SeriesItem } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import ScaleTypeHandler, { type Extent } from './ScaleTypeHandler.ts';

/** The name of the stack that a series lies on; none for one that stands alone. */
export type StackOf = (series: Series) => string | undefined;

/**
 * How far the marks of a feed reach in any of the given lists of series, which are drawn apart.
 * A stack adds its positive and its negative values each on their own.
 */
function dataExtent(lists: readonly (readonly Series[])[], feed: string, stackOf: StackOf): Extent {
  const extent: Extent = {};

  for (const list of lists) {
    const stacks = new Map<string, Map<unknown, number[]>>();
    for (const series of list) {
      const name = stackOf(series);
      const sums =
        name === undefined ? undefined : (stacks.get(name) ?? new Map<unknown, number[]>());
      if (name !== undefined && sums) {
        stacks.set(name, sums);
      }

      series.forEach((item, position) => {
        if (item && !NumberUtils.isNoValue(item[feed])) {
          const reach = sums ? stack(sums, placeOf(item, position), item[feed]) : item[feed];
          ScaleTypeHandler.getValueExtent(reach, extent);
        }
      });
    }
  }
  return extent;
}

/** The negative and the positive sum at that place, with the value added. */
function stack(sums: Map<unknown, number[]>, place: unknown, value: unknown): number[] {
  const pair = sums.get(place) ?? [0, 0];
  sums.set(place, pair);
  ScaleTypeHandler.accumulateStackExtent(value, pair);
  return pair;
}

function placeOf({ timeAxis }: SeriesItem, position: number): unknown {
  return timeAxis ? DataUtils.getDimensionParsedValue(timeAxis[0]) : position;
}

export default dataExtent;
