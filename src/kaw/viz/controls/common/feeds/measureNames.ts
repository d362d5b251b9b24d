import type AnalysisObject from './AnalysisObject.ts';
import AnalyticalType from './AnalyticalType.ts';
import type FeedItem from './FeedItem.ts';
import feedDefinitions from './feedDefinitions.ts';

type Feeds = readonly FeedItem[];

/** The names of the measures, where they stand among the values of feeds. */
const measureNames = {
  hasMND: (feeds: Feeds | null | undefined): boolean =>
    !!feeds?.some((feed) => measureNames.indexOfMNDInValues(feed.values()) >= 0),

  /** Whether the type has a feed for them. */
  supportMND: (type: string | null | undefined): boolean =>
    !!feedDefinitions
      .getVizFeeds(type)
      ?.some(({ acceptMND }) => feedDefinitions.canAcceptMND(acceptMND)),

  /** Copies of the feeds without them. */
  removeMND: <Given extends Feeds | null | undefined>(feeds: Given) =>
    feeds?.map((feed) => {
      const copy = feed.clone();
      const kept = copy.values()?.filter((value) => value.type() !== AnalyticalType.MND);
      return copy.values(kept);
    }) as Given extends Feeds ? FeedItem[] : Given,

  indexOfMNDInValues: (values: readonly AnalysisObject[] | null | undefined): number =>
    values?.findIndex((value) => value.type() === AnalyticalType.MND) ?? -1,
};

export default measureNames;
