import localizeName from '../manifests/localizeName.ts';
import registry from '../manifests/registry.ts';
import type { ChartFeedDefinition, FeedsManifest } from '../manifests/types.ts';

/** The sets of feeds that modules share. */

export interface FeedSet extends FeedsManifest {
  /** By id. It does not show when the set is copied. */
  readonly feedsMap: Readonly<Record<string, ChartFeedDefinition>>;
}

const feedSets = registry.registerCategory<FeedsManifest, FeedSet>(
  'feeds',
  (set: FeedsManifest) => {
    const feedsMap = Object.fromEntries(set.feeds.map((feed) => [feed.id, feed]));

    set.feeds.forEach(localizeName);
    Object.defineProperty(set, 'feedsMap', { value: feedsMap });
  },
);

export default feedSets;
