/*
 * Builds the shelves of a map layer from its type: one for each measure in the table, in the order
 * of the table, and one for the location, whatever the type. Names are looked up at each call, and
 * each call makes new Shelf objects, so callers share none.
 */
import FeedItemType from '../../common/feeds/FeedItemType.ts';
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import Shelf from '../../common/feeds/valueobjects/Shelf.ts';
import LangManager from '../../common/managers/LangManager.ts';

/** The measures of each kind of layer, and the keys of their names. */
const MEASURES = new Map<string, readonly (readonly [id: string, key: string])[]>([
  ['choropleth', [['color', 'VIZ_MAPBUILDER_COLOR']]],
  [
    'bubble',
    [
      ['size', 'VIZ_MAPBUILDER_SIZE'],
      ['color', 'VIZ_MAPBUILDER_COLOR'],
    ],
  ],
  ['marker', []],
]);

/** The shelves of a layer: its places, and what they show. */
function layerShelves(layerType: string): { measures: Shelf[]; attributes: Shelf[] } {
  const measures = MEASURES.get(layerType);
  // A marker has an empty list, which passes here and gives no measure shelves; only a type that
  // the table lacks ends in the error.
  if (!measures) {
    throw LangManager.get('VIZ_MAPBUILDER_NOT_SUPPORT_ERROR');
  }
  return {
    measures: measures.map(([id, key]) =>
      shelf(id, LangManager.get(key) || 'Color', FeedItemType.MEASURE),
    ),
    attributes: [
      shelf('location', LangManager.get('VIZ_MAPBUILDER_LOCATION'), FeedItemType.GEOGRAPHY),
    ],
  };
}

function shelf(id: string, name: string, feedItemType: string): Shelf {
  // The same lower-case type goes into both type and analysisType, while feedItemType keeps its
  // form.
  const analysisType = FeedUtils.convertFeedType(feedItemType).toLowerCase();
  return Object.assign(new Shelf(), {
    id,
    name,
    type: analysisType,
    analysisType,
    feedItemType,
    capacity: 1,
  });
}

export default layerShelves;
