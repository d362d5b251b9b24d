/*
 * Picks one of four texts on what is missing, first by the feeds that the type defines and then by
 * how far the given feeds are filled. The feeding in the options is tested only for being there;
 * the counting uses the feed items.
 */
import type FeedItem from '../../../common/feeds/FeedItem.ts';
import FeedItemType from '../../../common/feeds/FeedItemType.ts';
import FeedUtils from '../../../common/feeds/FeedUtils.ts';
import LangManager from '../../../common/managers/LangManager.ts';
import type { ChartOptions } from './createEngineChart.ts';

const { MEASURE, DIMENSION } = FeedItemType;

/** Tells the user what a chart of this type still lacks. */
function describeFeeding({ type, feeding }: ChartOptions, feeds: readonly FeedItem[]): string {
  const definitions = FeedUtils.getVizFeeds(type) ?? [];
  const has = (kind: string) => definitions.some((definition) => definition.type === kind);

  // An unknown type has no definitions, so it ends here too.
  if (!has(MEASURE)) {
    return textOf('DIMENSION_');
  }
  if (!has(DIMENSION)) {
    return textOf('MEASURE_');
  }
  if (!feeding) {
    return textOf('');
  }

  const { id: geoId } = FeedUtils.geoFeeds;
  // True unless some feed of that kind is short, hence also when there is none. With
  // minStackedDims 2 and min 1, a single value is short; a minStackedDims of 0 falls back to min.
  const isFilled = (kind: string, isGeo: boolean) =>
    !feeds.some((feed) => {
      const definition = definitions.find(({ id }) => id === feed.id());
      const needed = definition?.minStackedDims || (definition?.min ?? 0);
      return (
        definition &&
        feed.type() === kind &&
        (feed.id() === geoId) === isGeo &&
        (feed.values()?.length ?? 0) < needed
      );
    });
  const [hasPlaces, hasMeasures, hasDimensions] = [
    isFilled(DIMENSION, true),
    isFilled(MEASURE, false),
    isFilled(DIMENSION, false),
  ];

  if (hasMeasures && !hasDimensions) {
    return textOf('DIMENSION_');
  }
  if (hasPlaces && !hasMeasures && hasDimensions) {
    return textOf('MEASURE_');
  }
  // Dimensions are filled wherever measures are by now, so only the places can be lacking.
  return textOf(!hasPlaces && hasMeasures ? 'GEO_' : '');
}

function textOf(kind: string): string {
  return LangManager.get(`VIZ_CHART_${kind}INCOMPLETE_DESCRIPTION`);
}

export default describeFeeding;
