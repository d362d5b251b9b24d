import type { ChartFeedDefinition } from '../../../classic/manifests/types.ts';
import chartManifest from '../utils/chartManifest.ts';
import type AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';
import trellisFeeds from './trellisFeeds.ts';

export type { ChartFeedDefinition };
export type DefinitionMap = Record<string, ChartFeedDefinition>;

type Values = readonly AnalysisObject[] | null | undefined;

const AXIS_KINDS: readonly string[] = [AnalyticalType.DIMENSION, AnalyticalType.HIERARCHY];

/** What the feeds of a chart type take, and what counts against that. */
const feedDefinitions = {
  /** The feed for places. */
  geoFeeds: { id: 'geoFeatures' },

  getVizFeeds: (type: string | null | undefined): ChartFeedDefinition[] | undefined =>
    chartManifest(type)?.allFeeds(),

  /** By id, in a record that the caller may add to. */
  getManifestFeedsMap: (type: string | null | undefined): DefinitionMap =>
    Object.fromEntries((feedDefinitions.getVizFeeds(type) ?? []).map((feed) => [feed.id, feed])),

  _idEquals: (feed: FeedItem, { id }: { id: string }): boolean =>
    feed.id() === id ||
    (id === trellisFeeds.MultiplierFeedingName && trellisFeeds.isRowOrColumn(feed.id())),

  /** The definition of an author's feed. */
  definitionOf: (definitions: DefinitionMap, feedId: string): ChartFeedDefinition | undefined =>
    definitions[feedId] ?? definitions[trellisFeeds.engineIdOf(feedId)],

  canAcceptMND: (acceptMND: number | null | undefined): boolean =>
    typeof acceptMND === 'number' && acceptMND >= 0,

  /** All dimensions of a feed are one container; each measure and the measure names are one. */
  countDataContainers(values: Values): number {
    const kinds = (values ?? []).map((value) => value.type());
    const countOf = (...wanted: string[]) => kinds.filter((kind) => wanted.includes(kind)).length;

    return (
      countOf(AnalyticalType.MEASURE) +
      Math.min(countOf(...AXIS_KINDS), 1) +
      Math.min(countOf(AnalyticalType.MND), 1)
    );
  },

  countAnalyses: (feeds: readonly FeedItem[], kind: string): number =>
    feeds
      .flatMap((feed) => feed.values() ?? [])
      .filter((value) => AnalyticalType.compatible(kind, value.type())).length,

  /** The axes of the data that the values take. The measure names need none. */
  countAAOfValues: (values: Values): number =>
    Number(!!values?.some((value) => AXIS_KINDS.includes(value.type()))),

  countAAOfFeedItem: (feed: FeedItem | null | undefined): number =>
    feedDefinitions.countAAOfValues(feed?.values()),

  countAAOfFeeds: (feeds: readonly FeedItem[]): number =>
    countDimensionFeeds(feeds, (feed) => feedDefinitions.countAAOfFeedItem(feed) > 0),

  /** Of dimension feeds with values; rows and columns are one. */
  countFedDimensions: (feeds: readonly FeedItem[]): number =>
    countDimensionFeeds(feeds, (feed) => feed.hasValues()),

  /** How many values the feed takes, stacked dimensions included. */
  _getCapacityOfFeedDef(definition: ChartFeedDefinition): number {
    const { id, type, max, maxStackedDims } = definition;
    if (type !== FeedItemType.DIMENSION) {
      return feedDefinitions.limitOf(max);
    }
    return trellisFeeds.engineIdOf(id) === trellisFeeds.MultiplierFeedingName
      ? trellisFeeds.trillisFeeds.row.maxStacked
      : maxStackedDims || trellisFeeds.UNLIMITED;
  },

  /** The engine writes "no limit" as infinity, or as its name. */
  limitOf(max: unknown): number {
    const limit = Number(max ?? Number.POSITIVE_INFINITY);
    return Number.isFinite(limit) ? limit : trellisFeeds.UNLIMITED;
  },
};

function countDimensionFeeds(
  feeds: readonly FeedItem[],
  counts: (feed: FeedItem) => boolean,
): number {
  const counted = feeds.filter((feed) => feed.type() === FeedItemType.DIMENSION && counts(feed));
  return new Set(counted.map((feed) => trellisFeeds.engineIdOf(feed.id()))).size;
}

export default feedDefinitions;
