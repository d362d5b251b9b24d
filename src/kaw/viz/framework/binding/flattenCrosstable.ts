/*
 * Rewrites a cross table and its bindings into the form of a flat table. The feeder first assigns
 * the axes and measure groups to the chart's feeds; their items are then replaced by the ids of
 * the dimensions and measures inside them. Measure names are added where several measures need
 * them. The table is built separately from the dataset, and the two halves fit together because
 * both use the same ids.
 */
import type CrosstableDataset from '../chartmodel/CrosstableDataset.ts';
import type { Cell, FieldDefinition } from '../chartmodel/datasetTypes.ts';
import AnalysisAxis from '../chartmodel/description/AnalysisAxis.ts';
import type DimensionLabels from '../chartmodel/description/DimensionLabels.ts';
import MeasureValuesGroup from '../chartmodel/description/MeasureValuesGroup.ts';
import FlatTableDataset from '../chartmodel/FlatTableDataset.ts';
import type { CrosstableFeedDefinition, FedItem } from '../chartmodel/feed/Feed.ts';
import feeder from '../chartmodel/feed/feeder.ts';
import DataUtils from '../common/util/DataUtils.ts';
import Bindings from './Bindings.ts';
import type { ChartBinding, CrosstableItem, FeedTable, SourceItem } from './types.ts';

interface Column {
  field: FieldDefinition;
  cellAt(first: number, second: number): Cell;
}

/** The positions of a cell on the two axes, which every data point carries. */
const POSITIONS: Column[] = [
  { field: { id: 'dii_a1' }, cellAt: (first) => first },
  { field: { id: 'dii_a2' }, cellAt: (_first, second) => second },
];

/**
 * A cross table as a flat one, with a row for each pair of axis positions, and its bindings as ones of
 * fields. So every chain serves both forms. Without bindings, the feeds are filled in their order.
 */
function flattenCrosstable(
  dataset: CrosstableDataset,
  bindings: readonly ChartBinding[],
  feeds: FeedTable,
): { table: FlatTableDataset; bindings: ChartBinding[] } {
  const entries = bindings.map(({ feed, source }) => ({
    feedId: feed,
    binding: source as CrosstableItem[],
  }));
  const fed = feeder(numbered(feeds), dataset, entries.length > 0 ? entries : null)
    .getFeeds()
    .filter(({ items }) => items.length > 0);
  const measureFeeds = fed.filter((feed) => feed.type() === 'Measure');
  // Lists only measure feeds that got something, as the empty ones are dropped above. With both
  // value axes filled it is ['valueAxis', 'valueAxis2'].
  const names = { measureNames: measureFeeds.map((feed) => feed.feedId()) };
  const flat = fed.map((feed) => ({
    feed: feed.feedId(),
    source: feed.items.flatMap((item): SourceItem[] => idsOf(item) ?? [names]),
  }));

  // Counts single measures and not groups, so one group with two measures is enough.
  const hasSeveralMeasures = measureFeeds.flatMap(({ items }) => items.flatMap(idsOf)).length > 1;
  const namesFeed = feeds.findLast(({ acceptMND }) => acceptMND)?.id;
  if (hasSeveralMeasures && namesFeed && !Bindings.spannedFeeds(flat)) {
    // `push` answers the new length, so the index less one is the binding just added: with two
    // entries before, it answers 3 and flat[2] is taken.
    const binding =
      flat.find(({ feed }) => feed === namesFeed) ??
      flat[flat.push({ feed: namesFeed, source: [] }) - 1];
    binding.source.push(names);
  }
  return { table: toTable(dataset), bindings: flat };
}

/** The limits of these feeds count fields and not whole axes, so they are not handed on. */
function numbered(feeds: FeedTable): CrosstableFeedDefinition[] {
  const counts = { Dimension: 0, Measure: 0 };

  return feeds.map(({ id, type, role = '', acceptMND }) => {
    // Numbers start at 1 and run separately for dimensions and measures. Frame and trellis feeds
    // get none and use none up, so the feeds after them keep their numbers.
    const index = /^(frame|trellis)\./.test(role) ? undefined : ++counts[type];
    return { id, type, aaIndex: index, mgIndex: index, acceptMND: acceptMND ? 0 : -1 };
  });
}

/** Undefined for the measure names. */
function idsOf(item: FedItem): string[] | undefined {
  if (item instanceof AnalysisAxis) {
    return item.getDimensionLabels().map((dimension) => dimension.getId());
  }
  return item instanceof MeasureValuesGroup
    ? item.getMeasureValues().map((measure) => measure.getId())
    : undefined;
}

function toTable(dataset: CrosstableDataset): FlatTableDataset {
  // A missing axis gives an empty list and so no columns.
  const axes = [0, 1].map((axis) => dataset.getAnalysisAxisByIdx(axis)?.getDimensionLabels() ?? []);
  const measures = Array.from(
    { length: dataset.getMeasureValuesGroupCount() },
    (_, group) => dataset.getMeasureValuesGroupByIdx(group)?.getMeasureValues() ?? [],
  ).flat();
  const fieldOf = (id: string, semanticType: string) => ({ id, name: id, semanticType });
  const columns: Column[] = [
    ...axes.flatMap((dimensions, axis) =>
      dimensions.map((dimension) => ({
        field: fieldOf(dimension.getId(), 'Dimension'),
        cellAt: (...positions: number[]) => labelAt(dimension, positions[axis]),
      })),
    ),
    ...measures.map((measure) => ({
      field: fieldOf(measure.getId(), 'Measure'),
      // Measure values are stored by the second axis first, hence the swapped indexes.
      cellAt: (first: number, second: number) => measure.getValues()[second][first],
    })),
    ...POSITIONS,
  ];

  // The first measure sets the number of rows: 2 lists of 3 cells give 6 rows, with the first axis
  // running fastest. Without a measure there are no rows. Cells follow the order of `columns`,
  // which the fields below must share.
  const data = (measures[0]?.getValues() ?? []).flatMap((cells, second) =>
    Array.from(cells, (_cell, first) => columns.map(({ cellAt }) => cellAt(first, second))),
  );
  const metadata = {
    fields: columns.map(({ field }) => field),
    context: POSITIONS.map(({ field }) => field.id),
  };
  // The row arrays were made just above and nobody else holds them, so the table can keep them
  // without a copy.
  return new FlatTableDataset({ metadata, data }, { skipCloneData: true });
}

function labelAt(dimension: DimensionLabels, position: number): Cell {
  const label = dimension.getValues()[position];
  const text = dimension.textAt(position);
  // Only an undefined text leaves the label as it is; an empty text still makes a pair of value
  // and text.
  return text === undefined ? label : { v: DataUtils.getDimensionValue(label), d: text };
}

export default flattenCrosstable;
