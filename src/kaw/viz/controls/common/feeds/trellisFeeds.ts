import LangManager from '../managers/LangManager.ts';
import type FeedItem from './FeedItem.ts';
import FeedItemType from './FeedItemType.ts';

const MultiplierFeedingName = 'multiplier';

const UNLIMITED = Number.MAX_VALUE;

/** A feed as the shelves of a trellis have it. */
export interface TrellisFeed {
  id: string;
  name: string;
  type: string;
  minStacked: number;
  maxStacked: number;
}

/**
 * A chart that repeats has one feed for it, whose last dimensions run along the columns. Authors see it
 * as two feeds, and wherever a limit counts feeds these are one.
 */
const trellisFeeds = {
  /** The capacity of a feed that takes any number of values. */
  UNLIMITED,
  MultiplierFeedingName,
  RowsFeedingName: `${MultiplierFeedingName}.rows`,
  ColumnsFeedingName: `${MultiplierFeedingName}.columns`,

  trillisFeeds: {
    get row(): TrellisFeed {
      return feedNamed(trellisFeeds.RowsFeedingName, 'VIZ_COMMON_TRELLIS_ROWS');
    },
    get column(): TrellisFeed {
      return feedNamed(trellisFeeds.ColumnsFeedingName, 'VIZ_COMMON_TRELLIS_COLUMNS');
    },
  },

  isRowOrColumn: (id: string): boolean =>
    id === trellisFeeds.RowsFeedingName || id === trellisFeeds.ColumnsFeedingName,

  /** The id under which a feed of the author's stands in the engine. */
  engineIdOf: (id: string): string => (trellisFeeds.isRowOrColumn(id) ? MultiplierFeedingName : id),

  /** Whether the rows, the columns or the engine's own feed for both holds a value. */
  hasRowOrColumn: (feeds: readonly FeedItem[] | null | undefined): boolean =>
    !!feeds?.some(
      (feed) => trellisFeeds.engineIdOf(feed.id()) === MultiplierFeedingName && feed.hasValues(),
    ),
};

function feedNamed(id: string, key: string): TrellisFeed {
  return {
    id,
    name: LangManager.get(key),
    type: FeedItemType.DIMENSION,
    minStacked: 0,
    maxStacked: UNLIMITED,
  };
}

export default trellisFeeds;
