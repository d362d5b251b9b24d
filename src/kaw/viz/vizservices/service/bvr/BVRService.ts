import isPlainObject from '../../../../base/util/isPlainObject.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import FeedConst from '../../common/feed/FeedConst.ts';
import type { Feeds, Field, LightWeightFeedItem } from '../../common/feed/types.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import MetadataFactory from '../../common/metadata/MetadataFactory.ts';
import FeedService from '../feed/FeedService.ts';
import FeedUtils from '../feed/ServiceFeedUtils.ts';
import feeders from './feeders.ts';
import fillMinimums from './fillMinimums.ts';
import mapFeeds from './mapFeeds.ts';
import restoreOrder from './restoreOrder.ts';

export interface FeedingOptions {
  /** False keeps fields off the feeds that may stay empty. */
  suggestOptionalFeed?: boolean;
  /** False adds no measure names, even where the chart needs them. */
  considerMND?: boolean;
}

/** A feed for each of the type's definitions. */
export interface Feeding {
  type: string;
  feedItems: LightWeightFeedItem[];
}

/**
 * `kaw.viz.vizservices.BVRService`: places fields on the feeds of a chart type. A field that no feed
 * takes is left out. Wrong arguments are refused by a thrown text.
 */
const BVRService = {
  suggestFeeds(type: string, feeds: Feeds, fields: Field[], options?: FeedingOptions): Feeding {
    refuseUnless(
      isKnown(type) &&
        isFeedList(feeds) &&
        isListWithIds(fields) &&
        (options === undefined || isPlainObject(options)),
    );
    const feeding = { type, feedItems: FeedUtils.complete(type, feeds) };
    const names = fields.find(FeedUtils.isMND);

    feedInto(feeding, fields, options);
    restoreOrder(
      type,
      feeding.feedItems,
      fields.filter((field) => field !== names),
    );
    return withMeasureNames(feeding, options);
  },

  switchFeeds(sourceType: string, feeds: Feeds, type: string, options?: FeedingOptions): Feeding {
    refuseUnless(isKnown(sourceType) && isFeedList(feeds) && isKnown(type));
    const source = BindingDefUtils.inFeedingOrder(sourceType).flatMap(
      ({ id }) => FeedUtils.getFeed(feeds, id) ?? [],
    );
    const { feeds: mapped, leftovers } = mapFeeds(sourceType, type, source);
    const feeding = { type, feedItems: FeedUtils.complete(type, mapped) };

    feedInto(feeding, leftovers, options);
    const moved = sourceType === type ? [] : fillMinimums(type, feeding.feedItems);
    const placedAgain = source
      .flatMap(({ values }) => values)
      .filter((field) => leftovers.includes(field) || moved.includes(field))
      .filter((field) => !FeedUtils.isMND(field));
    restoreOrder(type, feeding.feedItems, placedAgain);
    return withMeasureNames(feeding, options);
  },
};

export default BVRService;

function refuseUnless(isValid: boolean): void {
  if (!isValid) {
    throw LangManager.get('VIZ_SERVICES_INVALID_PARAMETER');
  }
}

function isKnown(type: unknown): boolean {
  return typeof type === 'string' && !!MetadataFactory.get(type);
}

function isListWithIds(list: unknown): boolean {
  return Array.isArray(list) && list.every((entry) => typeof entry?.id === 'string');
}

function isFeedList(feeds: Feeds): boolean {
  return isListWithIds(feeds) && feeds.every(({ values }) => isListWithIds(values));
}

function feedInto(feeding: Feeding, given: readonly Field[], options?: FeedingOptions): void {
  const { type, feedItems } = feeding;
  const targets = findCandidates(feeding, options);
  const fields = [...given];

  feeders.feedTime(type, targets, fields);
  const position = fields.findIndex(FeedUtils.isMND);
  const [names, ...later] = position < 0 ? [] : fields.splice(position);
  feeders.feedCommon(type, feedItems, fields, targets);
  if (names) {
    feeders.feedMeasureNames(type, targets, names);
    feeders.feedCommon(type, feedItems, later, targets);
  }
}

/**
 * The type feed of a waterfall tells its totals from its steps. It would take a field of the data off the
 * categories, which then show one of their rows as if it were all.
 */
function findCandidates({ type, feedItems }: Feeding, options?: FeedingOptions): Feeds {
  const isNeeded = (id: string) => FeedUtils.isTrellis(id) || !!BindingDefUtils.get(type, id)?.min;
  const candidates = feedItems.filter(
    ({ id }) =>
      id !== FeedConst.ID_DATAFRAME &&
      id !== FeedConst.ID_WATERFALL_TYPE &&
      (options?.suggestOptionalFeed !== false || isNeeded(id)),
  );
  return candidates.length > 0 ? candidates : feedItems;
}

function withMeasureNames(feeding: Feeding, options?: FeedingOptions): Feeding {
  if (options?.considerMND !== false && needsMND(feeding)) {
    const measureNames = FeedUtils.getMNDEnumeration(feeding.type);
    feedInto(feeding, [{ id: FeedConst.ID_MND, type: FeedConst.TYPE_MND, measureNames }], options);
  }
  return feeding;
}

/** Whether one field is all that the chart lacks, and the measure names could be that field. */
function needsMND({ type, feedItems }: Feeding): boolean {
  const problems = Object.entries(FeedService.validate(type, feedItems).results.bindings);
  // the two trellis feeds lack one field between them
  const gaps = problems.filter(
    ([, { missing, associate }], index) =>
      missing && !problems.slice(0, index).some(([id]) => id === associate),
  );
  return gaps.length === 1 && gaps[0][1].missing === 1 && !!gaps[0][1].allowMND;
}
