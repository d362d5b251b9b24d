import ChartConst from '../common/constants/ChartConst.ts';
import EventDispatcher from '../common/EventDispatcher.ts';
import Event from '../common/events/Event.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';
import className from '../common/utils/className.ts';
import InfoChartIds from '../common/utils/InfoChartIds.ts';
import InfoModelHandler from './InfoModelHandler.ts';
import MapModelHandler from './MapModelHandler.ts';
import type ModelHandler from './ModelHandler.ts';
import type {
  ChangeFlags,
  ExplicitOptions,
  ExtensionValues,
  Feeding,
  ModelChange,
  SliceDimension,
} from './types.ts';
import VizModelHandler from './VizModelHandler.ts';
import VizProxy from './VizProxy.ts';

/**
 * What a chart shows: its type, feeds and filters, shared by all controls that work on the chart. Each
 * change goes to the handler of the type's family, which adapts the rest and announces all in one event
 * before the change returns.
 */
export class VizModel extends EventDispatcher<Event<ChangeFlags>> {
  static readonly PropertiesChangedEvent = 'propertiesChanged';

  static {
    className(this, 'kaw.viz.controls.runtime.VizModel');
  }

  declare __className: string;

  _type: string | null = null;
  _isMNDVisible = false;
  _feedingItems: Feeding = [];
  /** The feeds as they were before the present series of type changes. */
  _feedingItemsHistory: FeedItem[] | null = null;
  /** The last subtotals that were seen before a type change. */
  _savedSubtotals: FeedItem | null = null;
  _filterItems: AbstractFilter[] = [];
  _playerField: SliceDimension = null;
  /** Put aside while the chart cannot be played. */
  _playerFieldHistory: SliceDimension = null;
  _extensionValues: ExtensionValues = {};

  /** The chart that this defines. */
  readonly proxy: VizProxy = new VizProxy(this);

  _vizModelHandler = new VizModelHandler(this);
  _infoModelHandler: InfoModelHandler | undefined;
  _mapModelHandler: MapModelHandler | undefined;
  _handler: ModelHandler = this._vizModelHandler;

  type(): string | null;
  type(type: string | null): this;
  type(...given: [string | null] | []) {
    if (given.length === 0) {
      return this._type;
    }
    const [type] = given;
    const old = this._type;
    if (type !== old) {
      this._type = type;
      this._updateHandler(type);
      this._handler.propertiesChanged(old, true);
    }
    return this;
  }

  feedingItems(): Feeding;
  feedingItems(feeds: Feeding | null | undefined, enableTrellis?: boolean): this;
  feedingItems(...given: [] | [Feeding | null | undefined, boolean?]) {
    if (given.length === 0) {
      return this._feedingItems;
    }
    this._handler.feedingItemsChanged(...given);
    return this;
  }

  /** The feeds as the controls show them. */
  explicitFeedingItems(options?: ExplicitOptions): Feeding {
    return this._handler.explicitFeedingItems(options);
  }

  isMNDVisible(): boolean;
  isMNDVisible(isVisible: unknown): this;
  isMNDVisible(...given: [] | [unknown]) {
    if (given.length === 0) {
      return this._isMNDVisible;
    }
    const isVisible = given[0] === true;
    if (isVisible !== this._isMNDVisible) {
      this._isMNDVisible = isVisible;
      this._handler.isMNDVisibleChanged();
    }
    return this;
  }

  filterItems(): AbstractFilter[];
  filterItems(filters: AbstractFilter[]): this;
  filterItems(filters?: AbstractFilter[]) {
    if (!filters) {
      return this._filterItems;
    }
    this._filterItems = filters;
    this.dispatchPropertiesChangedEvent({ filterChanged: true });
    return this;
  }

  /** Filters by the selected data points, or leaves them out. */
  updateFilterItems(...selected: Parameters<ModelHandler['getFilterItems']>): void {
    const filters = this._handler.getFilterItems(...selected);
    if (filters) {
      this.filterItems(filters);
    }
  }

  /** The dimension whose members the chart is played through. */
  playerField(): SliceDimension;
  playerField(field: SliceDimension | undefined): this;
  playerField(...given: [] | [SliceDimension | undefined]) {
    if (given.length === 0) {
      return this._playerField;
    }
    const field = given[0] ?? null;
    const present = this._playerField;
    if (field ? !present?.equal(field) : present) {
      this._playerField = field;
      this.dispatchPropertiesChangedEvent({ sliceDimensionChanged: true });
    }
    return this;
  }

  /** What the controls tell each other. Each record takes the place of the last, and is announced. */
  extensionValues(): ExtensionValues;
  extensionValues(values: ExtensionValues | null | undefined): this;
  extensionValues(...given: [] | [ExtensionValues | null | undefined]) {
    if (given.length === 0) {
      return this._extensionValues;
    }
    const [values] = given;
    const isOther = !!values && values !== this._extensionValues;
    if (isOther) {
      this._extensionValues = values;
    }
    this.dispatchPropertiesChangedEvent(isOther ? { extensionValuesChanged: true } : {});
    return this;
  }

  /** Several things at once, as the chart control gets them from its host. */
  vizModelChanged(change: ModelChange): void {
    if (change.type) {
      this._updateHandler(change.type);
    }
    this._handler.vizModelChanged(change);
  }

  /** Takes over a saved definition. */
  load(saved: { type?: string | null; feedingItems?: Feeding | null } | null | undefined): void {
    if (!saved) {
      return;
    }
    const vizTypeChanged = !!saved.type && saved.type !== this._type;
    if (vizTypeChanged) {
      this._type = saved.type!;
      this._updateHandler(this._type);
    }
    const feedingItemsChanged = !!saved.feedingItems;
    this._feedingItems = saved.feedingItems ?? [];

    const wasVisible = this._isMNDVisible;
    this._handler.postLoad();
    if (vizTypeChanged || feedingItemsChanged) {
      const isMNDVisibleChanged = this._isMNDVisible !== wasVisible;
      this.dispatchPropertiesChangedEvent({
        vizTypeChanged,
        isMNDVisibleChanged,
        feedingItemsChanged,
      });
    }
  }

  savedSubtotals(): FeedItem | null;
  savedSubtotals(feed: FeedItem | null): this;
  savedSubtotals(...given: [] | [FeedItem | null]) {
    if (given.length === 0) {
      return this._savedSubtotals;
    }
    [this._savedSubtotals] = given;
    return this;
  }

  feedingItemsHistory(): FeedItem[] | null {
    return this._feedingItemsHistory;
  }

  dispatchPropertiesChangedEvent(flags: ChangeFlags): void {
    this._dispatchEvent(new Event(VizModel.PropertiesChangedEvent, this, flags));
  }

  /** Another family of types begins without feeds. */
  _updateHandler(type: string | null): void {
    const handler = this._handlerOf(type);

    if (handler !== this._handler) {
      this._handler.deactive();
      this._handler = handler;
      this._feedingItems = [];
    }
  }

  private _handlerOf(type: string | null): ModelHandler {
    if (type === ChartConst.TYPE_GEO_MAP) {
      return (this._mapModelHandler ??= new MapModelHandler(this));
    }
    if (InfoChartIds.isInfoChart(type)) {
      return (this._infoModelHandler ??= new InfoModelHandler(this));
    }
    return this._vizModelHandler;
  }
}
export default VizModel;
