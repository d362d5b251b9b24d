import LangManager from '../../framework/common/lang/LangManager.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import feedSets from '../feeds/Manifest.ts';
import type { ModuleEntry } from '../modules/Manifest.ts';
import type { ChartFeedDefinition, ModuleManifest, VizManifest } from './types.ts';

type Feeds = Record<string, ChartFeedDefinition | null>;

/** How far a module's feeds lie behind those of the containers around it. */
interface Offsets {
  axis: number;
  measureNames: number;
}

/**
 * The feeds of all modules of a chart type, with the type's own changes to them. Containers come first
 * in the analysis axes and with the measure names; modules side by side share the same places.
 */
function collectFeeds(
  entries: readonly ModuleEntry[],
  changes: VizManifest['feeds'],
): ChartFeedDefinition[] {
  const feeds: Feeds = {};

  addFeeds(feeds, entries, { axis: 0, measureNames: -1 });
  return Object.values(ObjectUtils.extend(true, feeds, changes) as Feeds)
    .filter((feed) => feed !== null)
    .map((feed) => ({ ...feed, name: feed.name && LangManager.get(feed.name) }));
}

function addFeeds(feeds: Feeds, entries: readonly ModuleEntry[], offsets: Offsets): void {
  for (const { module, subModules } of entries) {
    const inner = { ...offsets };

    for (const definition of Object.values(feedsOf(module))) {
      if (definition) {
        feeds[definition.id] = shift(definition, offsets, inner);
      }
    }
    if (module.feeds && inner.measureNames >= 0) {
      inner.measureNames++;
    }
    addFeeds(feeds, subModules, inner);
  }
}

function feedsOf({ feeds }: ModuleManifest): Feeds {
  if (Array.isArray(feeds)) {
    return Object.fromEntries(feeds.map((feed) => [feed.id, feed]));
  }
  const shared = feeds?.id ? feedSets.get(feeds.id, true)!.feedsMap : {};
  return ObjectUtils.extend(true, {}, shared, feeds?.configure) as Feeds;
}

/** Answers the feed at its place in the chart, and notes the places that are taken by now. */
function shift(definition: ChartFeedDefinition, offsets: Offsets, taken: Offsets) {
  const feed = ObjectUtils.clone(definition);

  if (feed.type === 'Dimension' && feed.aaIndex !== undefined) {
    feed.aaIndex += offsets.axis;
    taken.axis = Math.max(taken.axis, feed.aaIndex);
  }
  if (feed.acceptMND !== undefined && feed.acceptMND >= 0) {
    feed.acceptMND += Math.max(offsets.measureNames, 0);
    taken.measureNames = Math.max(taken.measureNames, feed.acceptMND);
  }
  return feed;
}

export default collectFeeds;
