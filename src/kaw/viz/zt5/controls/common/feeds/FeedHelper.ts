import MetadataFactory from '../../../../vizservices/common/metadata/MetadataFactory.ts';
import { VizMetadata } from '../../../../vizservices/common/metadata/VizMetadata.ts';
import type { DimensionDefinition } from '../../../data/DimensionDefinition.ts';
import type { FeedItem } from './FeedItem.ts';

export interface FeedDefinition {
  id: string;
  type: string;
  /** Only the classic engine numbers the analysis axes of its feeds. */
  aaIndex?: number;
}

const FeedHelper = {
  /** The feeds of a chart type by id; null where neither engine knows the type. */
  getFeedDefsMap(chartType: string): Map<string, FeedDefinition> | null {
    const definitions: readonly FeedDefinition[] | undefined =
      VizMetadata.manifestOf(chartType)?.allFeeds() ??
      MetadataFactory.get(chartType)?.getBindingDefs();
    return definitions ? new Map(definitions.map((feed) => [feed.id, feed])) : null;
  },

  /** Puts each dimension on the analysis axis of its feed, without invalidating it. */
  updateAxis(dimensions: DimensionDefinition[], chartType: string, feeds: FeedItem[]): void {
    const definitions = FeedHelper.getFeedDefsMap(chartType);
    const byName = new Map(dimensions.map((dimension) => [dimension.getName(), dimension]));

    for (const feed of feeds) {
      const { type, aaIndex } = definitions?.get(feed.getUid() ?? '') ?? {};
      for (const name of type === 'Dimension' && aaIndex ? (feed.getValues() ?? []) : []) {
        byName.get(name)?.setProperty('axis', aaIndex, true);
      }
    }
  },
};

export default FeedHelper;
