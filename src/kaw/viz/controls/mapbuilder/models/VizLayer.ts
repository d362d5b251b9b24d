/*
 * Holds the feeds of one map layer, empty at first; the map builder replaces them whenever the
 * layer's feeding changes.
 */
import type FeedItem from '../../common/feeds/FeedItem.ts';
import className from '../../common/utils/className.ts';

/** What a layer of a map shows. */
export class VizLayer {
  static {
    className(this, 'kaw.viz.controls.geo.models.VizLayer');
  }

  private _feedItems: FeedItem[] = [];

  feedItems(): FeedItem[];
  feedItems(feeds: FeedItem[]): this;
  feedItems(...given: [] | [FeedItem[]]) {
    if (given.length === 0) {
      // Returns the held list itself, not a copy.
      return this._feedItems;
    }
    [this._feedItems] = given;
    return this;
  }
}
export default VizLayer;
