import type { ChartBinding, MeasureNamesItem, SourceItem } from './types.ts';

/** Look-ups in a chart's list of bindings. */
const Bindings = {
  isMeasureNames(item: SourceItem | undefined): item is MeasureNamesItem {
    return (
      typeof item === 'object' &&
      item !== null &&
      'measureNames' in item &&
      Boolean(item.measureNames)
    );
  },

  fieldIds(source: readonly SourceItem[] | undefined): string[] {
    return source?.filter((item) => typeof item === 'string') ?? [];
  },

  /** The feed that shows the measure names. */
  measureNamesFeed(bindings: readonly ChartBinding[]): string | undefined {
    return bindings.find(({ source }) => source?.some(Bindings.isMeasureNames))?.feed;
  },

  /** The measure feeds that the measure names span; undefined where these are not bound. */
  spannedFeeds(bindings: readonly ChartBinding[]): readonly string[] | undefined {
    return bindings.flatMap(({ source }) => source ?? []).findLast(Bindings.isMeasureNames)
      ?.measureNames;
  },

  /** The ids of the measures that the measure names stand for, in the order of the bindings. */
  measureNames(bindings: readonly ChartBinding[]): string[] {
    const feeds = Bindings.spannedFeeds(bindings) ?? [];
    return bindings.flatMap(({ feed, source }) =>
      feeds.includes(feed) ? Bindings.fieldIds(source) : [],
    );
  },
};

export default Bindings;
