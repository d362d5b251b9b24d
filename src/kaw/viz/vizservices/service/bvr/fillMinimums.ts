import FeedConst from '../../common/feed/FeedConst.ts';
import type { Feeds, Field } from '../../common/feed/types.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import FeedService from '../feed/FeedService.ts';
import FeedUtils from '../feed/ServiceFeedUtils.ts';

/**
 * Feeds that lack fields take the last ones of feeds of their kind that can spare them. Answers the
 * fields that have moved. The list has a feed for each of the type's definitions.
 */
function fillMinimums(chartType: string, feeds: Feeds): Field[] {
  const defs = BindingDefUtils.inFeedingOrder(chartType);
  const emptyTrellis = FeedUtils.findEmptyTrellis(feeds);
  const moved: Field[] = [];

  for (const { id, type, min } of defs.filter((def) => def.id !== FeedConst.ID_DATAFRAME)) {
    const feed = FeedUtils.getFeed(feeds, id)!;
    const needed = feed === emptyTrellis ? Math.max(min, 1) : min;

    for (const donor of defs.filter((def) => def.type === type && def.id !== id)) {
      const { values } = FeedUtils.getFeed(feeds, donor.id)!;
      const canGive = () => values.length > Math.max(donor.min, 1) && feed.values.length < needed;

      for (let index = values.length - 1; index >= 0 && canGive(); index--) {
        const [field] = values.splice(index, 1);
        if (!FeedUtils.isMND(field) && FeedService.addable(chartType, feeds, id, field)) {
          feed.values.push(field);
          moved.push(field);
        } else {
          values.splice(index, 0, field);
        }
      }
    }
  }
  return moved;
}

export default fillMinimums;
