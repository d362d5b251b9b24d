/*
 * Brings placed fields closer to the order of a given list by swapping them in pairs, directly in
 * the feeds. The places are collected once in feeding order and stay fixed, so no feed changes its
 * length. A first pass trades only fields with equal ids, and a second trades within a feed or
 * between feeds that support each other's field.
 */
import type { Feeds, Field, LightWeightFeedItem } from '../../common/feed/types.ts';
import type { BindingDef } from '../../common/metadata/BindingDef.ts';
import BindingDefUtils from '../../common/metadata/BindingDefUtils.ts';
import FeedUtils from '../feed/ServiceFeedUtils.ts';

interface Place {
  def: BindingDef;
  feed: LightWeightFeedItem;
  index: number;
}

/** Of the listed fields, an earlier one takes the earlier place, as far as their feeds allow. */
function restoreOrder(chartType: string, feeds: Feeds, ordered: readonly Field[]): void {
  const places = BindingDefUtils.inFeedingOrder(chartType).flatMap((def): Place[] => {
    const feed = FeedUtils.getFeed(feeds, def.id);
    return (
      feed?.values.flatMap((field, index) =>
        ordered.includes(field) ? { def, feed, index } : [],
      ) ?? []
    );
  });

  moveForward(ordered, places, (own, other) => fieldAt(own).id === fieldAt(other).id);
  moveForward(
    ordered,
    places,
    (own, other) =>
      own.feed === other.feed ||
      (BindingDefUtils.support(other.def, fieldAt(own)) &&
        BindingDefUtils.support(own.def, fieldAt(other))),
  );
}

export default restoreOrder;

/** Each field trades with the first later one that stands before it. */
function moveForward(
  ordered: readonly Field[],
  places: Place[],
  mayTrade: (own: Place, other: Place) => boolean,
): void {
  ordered.forEach((field, rank) => {
    // A field that was not placed gives -1, so no earlier place matches and nothing is traded.
    const position = places.findIndex((place) => fieldAt(place) === field);
    const own = places[position];
    // With the list [a, b] and places holding [b, a], a finds b before it with a higher rank, and
    // they trade.
    const other = places.find(
      (place, at) =>
        at < position && ordered.indexOf(fieldAt(place)) > rank && mayTrade(own, place),
    );

    if (other) {
      own.feed.values[own.index] = fieldAt(other);
      other.feed.values[other.index] = field;
    }
  });
}

/**
 * Reads the feed afresh, since earlier trades may have changed what the place holds.
 */
function fieldAt({ feed, index }: Place): Field {
  return feed.values[index];
}
