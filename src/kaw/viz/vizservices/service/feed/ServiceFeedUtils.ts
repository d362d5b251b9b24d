import FeedConst from '../../common/feed/FeedConst.ts';
import type { Feeds, Field, LightWeightFeedItem } from '../../common/feed/types.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';

const TRELLIS: readonly string[] = [FeedConst.ID_TRELLIS_ROW, FeedConst.ID_TRELLIS_COLUMN];

/** Reading and building lists of feeds. New lists share their fields with the old ones. */
const ServiceFeedUtils = {
  getFeed(feeds: Feeds, id: string): LightWeightFeedItem | undefined {
    return feeds.find((feed) => feed.id === id);
  },

  /** A feed that is not in the list has none. */
  getFeedValues(feeds: Feeds, id: string): readonly Field[] {
    return ServiceFeedUtils.getFeed(feeds, id)?.values ?? [];
  },

  isMND(field: Field): boolean {
    return field.type === FeedConst.TYPE_MND;
  },

  hasMND(feeds: Feeds): boolean {
    return feeds.some(({ values }) => values?.some(ServiceFeedUtils.isMND));
  },

  isTrellis(feedId: string): boolean {
    return TRELLIS.includes(feedId);
  },

  /** The feed of the trellis rows, where the list has both trellis feeds and neither holds a field. */
  findEmptyTrellis(feeds: Feeds): LightWeightFeedItem | undefined {
    const [rows, columns] = TRELLIS.map((id) => ServiceFeedUtils.getFeed(feeds, id));
    return rows?.values.length === 0 && columns?.values.length === 0 ? rows : undefined;
  },

  countAnalyses(feeds: Feeds): number {
    return feeds.reduce((sum, { values }) => sum + (values?.length ?? 0), 0);
  },

  /** A feed for each of the type's definitions, with the fields that the list has under its id. */
  complete(chartType: string, feeds: Feeds): LightWeightFeedItem[] {
    return BindingDefUtils.all(chartType).map(({ id, type }) => ({
      id,
      type,
      values: feeds.flatMap((feed) => (feed.id === id ? (feed.values ?? []) : [])),
    }));
  },

  /** The feeds whose measures the measure names of that type list. */
  getMNDEnumeration(chartType: string): string[] {
    return BindingDefUtils.all(chartType).flatMap((def) => (def.mndEnumerable ? def.id : []));
  },
};

export default ServiceFeedUtils;
