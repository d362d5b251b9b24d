/*
 * Builds the bindings of a chart from its feeds, in one of two forms chosen by the dataset type.
 * Feeds without fields are dropped before a generator sees them, which both forms rely on. The
 * flat form names the fields by id, while the crosstab form refers to measure groups and analysis
 * axes by running number.
 */
import type { ChartBinding, CrosstableItem } from '../../../framework/binding/types.ts';
import type { Feeds } from '../../common/feed/types.ts';
import type { MetadataBase } from '../../common/metadata/MetadataBase.ts';
import MetadataFactory from '../../common/metadata/MetadataFactory.ts';
import FeedUtils from '../feed/ServiceFeedUtils.ts';

/** Gets only the feeds that hold fields. */
type Generator = (chart: MetadataBase, feeds: Feeds) => ChartBinding[];

const GENERATORS = new Map<string, Generator>([
  ['FlatTableDataset', bindByFieldIds],
  ['CrossTableDataset', bindByNumbers],
]);

/** Turns feeds into the bindings that the engine takes for a kind of dataset. */
const BindingService = {
  generateBindings(chartType: string, feeds: Feeds, datasetType: string): ChartBinding[] {
    const generate = GENERATORS.get(datasetType);
    // A dataset type outside the map, 'RawDataset' included, is refused before the chart type is
    // looked up.
    if (!generate) {
      throw new Error(`generateBindings knows no dataset type "${datasetType}".`);
    }
    return generate(
      MetadataFactory.require(chartType),
      feeds.filter(({ values }) => values?.length > 0),
    );
  },
};

export default BindingService;

function bindByFieldIds(chart: MetadataBase, feeds: Feeds): ChartBinding[] {
  // Only feeds that hold fields get here, so the measure names never refer to an empty measure
  // feed.
  const measureNames = feeds
    .map(({ id }) => id)
    .filter((id) => chart.getBindingDefs().some((def) => def.id === id && def.mndEnumerable));

  return feeds.map(({ id, values }) => ({
    feed: id,
    source: values.map((field) => (FeedUtils.isMND(field) ? { measureNames } : field.id)),
  }));
}

/** The n-th feed of measures takes the n-th measure group, and that of dimensions the n-th axis. */
function bindByNumbers(chart: MetadataBase, feeds: Feeds): ChartBinding[] {
  const fields = new Map(
    feeds.map(({ id, values }) => [id.includes('multiplier') ? id.split('.')[0] : id, values]),
  );
  // Numbers count the fed feeds only, in feeding order. If the first of three measure feeds is
  // empty, the other two take groups 1 and 2.
  const fed = (kind: string) =>
    chart.getBindingDefsWithBVRSorting().filter(({ id, type }) => type === kind && fields.has(id));

  const measures = fed('Measure').map(
    ({ id }, index): ChartBinding => ({
      feed: id,
      source: [{ type: 'measureValuesGroup', index: index + 1 }],
    }),
  );
  const dimensions = fed('Dimension').map(({ id }, index) => {
    const source: CrosstableItem[] = [{ type: 'analysisAxis', index: index + 1 }];
    const position = fields.get(id)!.findIndex(FeedUtils.isMND);
    if (position >= 0) {
      // One axis item stands for all dimensions of the feed, so the names can only go before or
      // after it: position 0 puts them first, position 2 puts them second.
      source.splice(Math.min(position, 1), 0, { type: 'measureNamesDimension' });
    }
    return { feed: id, source };
  });
  return [...measures, ...dimensions];
}
