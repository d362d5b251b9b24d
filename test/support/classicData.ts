import CrosstableDataset from '../../src/kaw/viz/classic/api/data/CrosstableDataset.ts';
import createDataAdapter from '../../src/kaw/viz/classic/data/createDataAdapter.ts';
import type MultiAxesDataAdapter from '../../src/kaw/viz/classic/data/MultiAxesDataAdapter.ts';
import XY from '../../src/kaw/viz/classic/feeds/XY.ts';
import type { Cell } from '../../src/kaw/viz/framework/chartmodel/datasetTypes.ts';
import type { FeedingEntry } from '../../src/kaw/viz/framework/chartmodel/feed/feeder.ts';

/** Small cross tables for classic charts, and what their modules see of them. */

/** By name the labels of a dimension, or the rows of a measure. */
export type Sets<Values> = Record<string, Values[]>;

/** Each record is an axis or a group. */
export function crosstable(axes: Sets<string | number>[], groups: Sets<Cell[]>[]) {
  const parts = <Values>(records: Sets<Values>[]) =>
    records.map((record, index) => ({
      index: index + 1,
      data: Object.entries(record).map(([name, values]) => ({ name, values })),
    }));
  const dataset = new CrosstableDataset();
  dataset.data({
    ...(axes.length > 0 && { analysisAxis: parts(axes) }),
    measureValuesGroup: parts(groups),
  });
  return dataset;
}

/** What a bar chart shows of the table, or a chart with the given feeds. In a record of feeds "1" is an axis, "#1" a group, "*" the names. */
export function adapterOf(
  dataset: CrosstableDataset,
  feeding?: Record<string, string[]> | FeedingEntry[] | null,
  maximum?: number,
  feeds = XY.feeds[0].feeds,
): MultiAxesDataAdapter {
  const entries =
    feeding && !Array.isArray(feeding)
      ? Object.entries(feeding).map(([feedId, items]) => entryOf(feedId, items))
      : feeding;
  return createDataAdapter(feeds, dataset._crosstableDataset, entries, maximum);
}

function entryOf(feedId: string, items: string[]): FeedingEntry {
  const types: Record<string, string> = { '#': 'measureValuesGroup', '*': 'measureNamesDimension' };
  return {
    feedId,
    binding: items.map((item) => ({
      type: types[item[0]] ?? 'analysisAxis',
      index: Number(item.replace('#', '')),
    })),
  };
}

/** By the index of the feed, then the name of the dimension. */
export function labelsOf(adapter: MultiAxesDataAdapter): Sets<string | number | null>[] {
  return adapter
    .getAnalysisAxisDataByIdx()
    .toSorted((a, b) => a.index - b.index)
    .map(({ values }) =>
      Object.fromEntries(values.map(({ col, rows }) => [col.val, rows.map(({ val }) => val)])),
    );
}

export function valuesOf(adapter: MultiAxesDataAdapter): Sets<(number | null)[]>[] {
  return adapter
    .getMeasureValuesGroupDataByIdx()
    .map(({ values }) =>
      Object.fromEntries(
        values.map(({ col, rows }) => [col, rows.map((cells) => cells.map(({ val }) => val))]),
      ),
    );
}
