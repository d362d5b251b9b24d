/*
 * Writes changes straight into the shared model and announces them, without adapting feeds to the
 * type or the type to feeds. Old values are compared before the new ones are written, since the
 * model keeps no earlier state to compare with afterwards.
 */
import type FeedItem from '../common/feeds/FeedItem.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import className from '../common/utils/className.ts';
import ModelHandler from './ModelHandler.ts';
import type { Feeding, ModelChange } from './types.ts';

/** Info charts take type, feeds and filters as they come. */
export class InfoModelHandler extends ModelHandler {
  static {
    className(this, 'kaw.viz.controls.runtime.InfoModelHandler');
  }

  override feedingItemsChanged(given: Feeding | null | undefined): void {
    const feeds: FeedItem[] = given ?? [];
    const feedingItemsChanged = !FeedUtils.equal(feeds, this._feedingItems());

    // Stored even when equal, so the model holds the caller's array from now on; only the event
    // depends on the comparison.
    this._feedingItems(feeds);
    if (feedingItemsChanged) {
      this._vizModel.dispatchPropertiesChangedEvent({ feedingItemsChanged });
    }
  }

  override vizModelChanged({ type, feedingItems, filterItems }: ModelChange): void {
    const oldType = this._type();

    if (type) {
      this._type(type);
    }
    const vizTypeChanged = this._type() !== oldType;
    // This can change the slice dimension, which the model announces in an event of its own ahead
    // of the one below.
    if (vizTypeChanged) {
      this._restorePlayerFieldHistory(this._type());
    }
    if (feedingItems) {
      this._feedingItems(feedingItems);
    }
    if (filterItems) {
      this._filterItems(filterItems);
    }
    // Any list given here counts as changed, even an empty or equal one.
    const feedingItemsChanged = this._feedingItemsChanged || !!feedingItems;
    this._feedingItemsChanged = false;
    this._vizModel.dispatchPropertiesChangedEvent({
      vizTypeChanged,
      feedingItemsChanged,
      filterChanged: !!filterItems,
    });
  }

  override propertiesChanged(_oldType: string | null, isTypeChanged: boolean): void {
    const type = this._type();

    // Without a type nothing is announced.
    if (type) {
      if (isTypeChanged) {
        this._restorePlayerFieldHistory(type);
      }
      this._vizModel.dispatchPropertiesChangedEvent({ vizTypeChanged: isTypeChanged });
    }
  }
}
export default InfoModelHandler;
