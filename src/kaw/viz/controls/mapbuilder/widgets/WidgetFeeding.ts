/*
 * Keeps the feeds of a layer on shelves, one for each record that the layer type calls for. The
 * shelves are the only store: getFeeds() and save() read them, and update() fills them silently.
 * Changes made on a shelf are passed on to the owner. When something is to be added, either the
 * built-in list opens at the shelf or a request goes to the host. Another layer type means
 * destroying the shelves and preparing new ones.
 */
import type Event from '../../common/events/Event.ts';
import FeedEvent from '../../common/events/FeedEvent.ts';
import type AnalysisObject from '../../common/feeds/AnalysisObject.ts';
import type { FeedItemJSON } from '../../common/feeds/FeedItem.ts';
import FeedItem from '../../common/feeds/FeedItem.ts';
import FeedUtils from '../../common/feeds/FeedUtils.ts';
import type Shelf from '../../common/feeds/valueobjects/Shelf.ts';
import className from '../../common/utils/className.ts';
import FeedingShelf from '../../common/views/feed/FeedingShelf.ts';
import FeedingShelfEvent from '../../common/views/feed/FeedingShelfEvent.ts';
import FeedList from '../../common/views/feed/FeedList.ts';
import FeedListEvent from '../../common/views/feed/FeedListEvent.ts';
import GeoEvent from '../events/GeoEvent.ts';
import layerTypes from '../utils/layerTypes.ts';
import layerShelves from './layerShelves.ts';
import WidgetBase, { type Wrapped } from './WidgetBase.ts';

interface Config {
  feedMap?: object;
  vizType?: string;
  feeding?: readonly (FeedItem | null | undefined)[];
  /** Without the list built in, the host offers what can be added. */
  feedingPanel?: { useBuildInFeedList?: boolean };
}

/** The feeds of one layer of a map. */
export class WidgetFeeding extends WidgetBase<Config> {
  static {
    className(this, 'kaw.viz.controls.geo.widgets.WidgetFeeding');
  }

  /**
   * Attached before the measures, so attributes stand above them although their shelves are made
   * later.
   */
  private readonly _attributes$ = this._part('feeding-container').appendTo(this._container$);
  private readonly _measures$ = this._part('feeding-container').appendTo(this._container$);
  private readonly _shelves = new Map<string, FeedingShelf>();
  private _pickerObjects: readonly AnalysisObject[] | undefined;
  private _list: FeedList | undefined;

  constructor(container$: Wrapped, config: Config) {
    super(container$, config);
    // The shelves have to exist before update() can fill them.
    this._prepareFeeding(config.vizType ?? layerTypes.VIZ_TYPE_CHOROPLETH);
    this.update(config);
  }

  /** Fills the shelves without telling anybody. */
  update({ feeding }: Pick<Config, 'feeding'>): void {
    for (const feed of feeding ?? []) {
      // Empty entries and feeds without a shelf of the same id are passed over; shelves that no
      // feed names keep what they hold.
      const shelf = feed && this._shelves.get(feed.id());
      if (shelf) {
        shelf.enableDispatchEvent(false);
        // A feed without values empties its shelf.
        shelf.analyses([...(feed.values() ?? [])]);
        shelf.enableDispatchEvent(true);
      }
    }
  }

  /** The shelves of another kind of layer are empty. */
  changeFeeding(layerType: string): void {
    this.destroy();
    this._prepareFeeding(layerType);
  }

  getFeeds(): FeedItem[] {
    // Gives one item per shelf, empty ones included, in the order of creation: measures first,
    // then attributes.
    return [...this._shelves.values()].map((shelf) => {
      const { id, feedItemType } = shelf.shelf();
      return new FeedItem(id!, FeedUtils.convertFeedType(feedItemType!), shelf.analyses());
    });
  }

  save(): { feeding: FeedItemJSON[] } {
    return { feeding: FeedItem.toJSON(this.getFeeds()) };
  }

  _analysisObjectsForPicker(objects: readonly AnalysisObject[] | undefined): void {
    // Read when a list is opened; one that is already open keeps the objects it was given.
    this._pickerObjects = objects;
  }

  /**
   * Leaves the two containers in place, so _prepareFeeding() can fill them again, as
   * changeFeeding() does.
   */
  destroy(): void {
    this._list?.close();
    for (const shelf of this._shelves.values()) {
      shelf.removeAllEventListeners();
      shelf.destroy();
    }
    this._shelves.clear();
    this._attributes$.empty();
    this._measures$.empty();
  }

  _prepareFeeding(layerType: string): void {
    const { measures, attributes } = layerShelves(layerType);
    this._measures$.toggle(measures.length > 0);
    for (const record of measures) {
      this._addShelf(record, this._measures$);
    }
    for (const record of attributes) {
      this._addShelf(record, this._attributes$);
    }
  }

  private _addShelf(record: Shelf, holder$: Wrapped): void {
    const element = document.createElement('div');
    const shelf = new FeedingShelf(element, record, this._config.feedMap);
    holder$.append(element);
    // The record's id is the key by which update() finds the shelf, so ids must differ within a
    // layer type; a repeated one would displace the earlier shelf.
    this._shelves.set(record.id!, shelf);

    shelf.addEventListener(FeedingShelfEvent.FEEDING_CHANGED, (event) =>
      this._dispatchEvent(event),
    );
    shelf.addEventListener(FeedingShelfEvent.CLICK_ADD_FEEDING, () => this._addFeeding(shelf));
    // Raised anew as an event of this widget, unlike the feeding change above, which is forwarded
    // as it is.
    shelf.addEventListener(FeedingShelfEvent.ACTION_CHANGED, ({ data }: Event<object>) =>
      this._raise(GeoEvent.ACTION_CHANGED, data),
    );
  }

  private _addFeeding(shelf: FeedingShelf): void {
    const { id, feedItemType } = shelf.shelf();
    // Only an explicit true opens the built-in list; a missing panel configuration goes to the
    // host.
    if (this._config.feedingPanel?.useBuildInFeedList !== true) {
      const request = { feedId: id, fieldLocalPosition: shelf.popUpDock() };
      this._dispatchEvent(new FeedEvent(FeedEvent.REQUEST_FEED, this, request));
      return;
    }
    const element = document.createElement('div');
    this._list = new FeedList(element, this._pickerObjects, feedItemType!, shelf.analyses());
    // The handler is bound to the shelf that asked, so the choice lands there.
    this._list.addEventListener(FeedListEvent.ITEM_SELECTED, ({ data }) =>
      shelf.addAnalysis(data.selectedItem),
    );
    this._list.open(shelf.popUpDock());
  }
}
export default WidgetFeeding;
