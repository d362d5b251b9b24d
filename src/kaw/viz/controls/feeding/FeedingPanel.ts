/*
 * Keeps the shelves, on which the user arranges measures and dimensions, in step with the feeds of
 * the chart's model. Changes of the model come in through _onVizModelChanged, which redraws the
 * shelves if the type calls for it and fills them again. Changes of the shelves are gathered until
 * a deferred update reads them into feeds, writes those to the model if they differ and tells the
 * host. That comparison also ends the circle between the two directions. For maps the public
 * methods work with a list for each layer, but the shelves are neither drawn nor read.
 */
import Analyzer from '../../classic/base/utils/log/Analyzer.ts';
import GlobalConfig from '../common/config/GlobalConfig.ts';
import CSSConst from '../common/constants/CSSConst.ts';
import type Event from '../common/events/Event.ts';
import FeedEvent from '../common/events/FeedEvent.ts';
import type AnalysisObject from '../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../common/feeds/AnalyticalType.ts';
import AutoFeedingUtils, { type Shelves } from '../common/feeds/AutoFeedingUtils.ts';
import FeedItem, { type FeedItemJSON } from '../common/feeds/FeedItem.ts';
import FeedItemType from '../common/feeds/FeedItemType.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import type { DefinitionMap } from '../common/feeds/feedDefinitions.ts';
import SubtotalItemType from '../common/feeds/SubtotalItemType.ts';
import type Shelf from '../common/feeds/valueobjects/Shelf.ts';
import type { UIConfig } from '../common/records.ts';
import BVRService from '../common/services/BVRService.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import Serialization from '../common/utils/Serialization.ts';
import Utils from '../common/utils/Utils.ts';
import VizControlBase from '../common/VizControlBase.ts';
import type CardShelf from '../common/views/feed/CardShelf.ts';
import type FeedingShelf from '../common/views/feed/FeedingShelf.ts';
import FeedingShelfEvent, { type ShelfAction } from '../common/views/feed/FeedingShelfEvent.ts';
import FeedList from '../common/views/feed/FeedList.ts';
import FeedListEvent from '../common/views/feed/FeedListEvent.ts';
import PlayerFieldShelfEvent from '../common/views/feed/PlayerFieldShelfEvent.ts';
import type { ChangeFlags, ExplicitOptions, Feeding, SliceDimension } from '../runtime/types.ts';
import FeedingPanelEvent from './FeedingPanelEvent.ts';
import PanelSections from './PanelSections.ts';
import rowSubtotals from './rowSubtotals.ts';

type Package = {
  type?: string;
  /** Of a map a list for each layer. */
  feedingItems?: FeedItemJSON[] | FeedItemJSON[][];
  [name: string]: unknown;
};

const { FEEDINGPANEL_PREFIX, COMMON_PREFIX } = CSSConst;
const { MultiplierFeedingName, engineIdOf, isRowOrColumn } = FeedUtils;
const { ROWS, ROW_SUBTOTALS, COLUMNS_SUBTOTALS, CALCULATION } = FeedItemType;
/**
 * The feedId by which a dragged card is known to come from the player field, which is no feed of
 * the type.
 */
const PLAYER_FIELD = 'playerField';
const GROUPS = ['measure', 'attribute', 'subtotal', 'trellis'] as const;

/** The user puts measures and dimensions onto the feeds of the chart here. */
export class FeedingPanel extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.feeding.FeedingPanel');
  }

  private readonly _sections = new PanelSections(this._dom$);
  private readonly _enableTrellis: boolean;
  private _pickerObjects: AnalysisObject[] | undefined;
  /** The type for which the shelves were drawn. */
  private _drawnType: string | undefined;
  /**
   * True from the first change of a shelf until the deferred update starts.
   */
  private _isUpdateRequested = false;
  /** The one that was opened last. */
  private _list: FeedList | undefined;

  constructor(element: HTMLElement | JQuery<HTMLElement>, uiConfig?: UIConfig) {
    super(
      element,
      uiConfig ?? GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FEEDING),
    );
    this._enableTrellis = this._uiConfig.enableTrellis !== false;

    Analyzer.profile('VizControls:create_feedingpanel_control', () => {
      this._dom$.addClass(
        `${FEEDINGPANEL_PREFIX}view ${COMMON_PREFIX}scrollable ${COMMON_PREFIX}scrollable-y`,
      );
      const { defaultVizType } = this._uiConfig;
      // A new type reaches the shelves through _onVizModelChanged. If the model has the default
      // type already, there is no change to wait for, so the shelves are drawn directly.
      if (this._vizModel().type() === defaultVizType) {
        this._applyModel(true);
      } else {
        this._vizModel().type(defaultVizType);
      }
    });
  }

  /** Of a map they are a list for each layer. */
  feeds(): Feeding;
  feeds(options: ExplicitOptions): Feeding;
  feeds(feeds: Feeding): this | undefined;
  feeds(...given: [] | [ExplicitOptions | Feeding]) {
    const [feeds] = given;
    // Options, or no argument at all, make this a reading call; only an array sets feeds.
    if (!Array.isArray(feeds)) {
      return this._vizModel().explicitFeedingItems(feeds);
    }
    // The model's present type decides which shape is valid, so the type has to be set before its
    // feeds. Wrong input answers undefined and leaves the model untouched.
    const isGeo = ChartTypeUtil.isGeo(this._vizModel().type());
    const isValid = isGeo
      ? feeds.every((layer) => Utils.isArrayOfFeedItem(layer))
      : Utils.isArrayOfFeedItem(feeds);
    if (!isValid) {
      return undefined;
    }
    // The model gets clones instead of the caller's own feed items.
    const copy = isGeo
      ? (feeds as unknown as FeedItem[][]).map((layer) => FeedUtils.cloneFeeds(layer))
      : FeedUtils.cloneFeeds(feeds as FeedItem[]);
    this._vizModel().feedingItems(copy as Feeding, this._enableTrellis);
    return this;
  }

  /** Finds feeds for the objects, beside what is fed or in place of it. */
  feedAnalysisObjects(objects?: AnalysisObject[], keepsFeeds?: boolean): FeedItem[] | undefined {
    if (objects && !Utils.isArrayOfAnalysisObject(objects)) {
      return undefined;
    }
    const model = this._vizModel();
    const type = model.type() ?? '';
    // When feeds are kept, the present ones are given along as the start of the suggestion;
    // otherwise it rests on the type and the objects alone. Missing objects count as an empty
    // list.
    const { feeds } = keepsFeeds
      ? BVRService.suggestFeeds(type, model.explicitFeedingItems() as FeedItem[], objects ?? [])
      : BVRService.suggestFeeds(type, objects ?? []);
    // Takes effect at once: the model gets the same feeds that the caller is handed.
    model.feedingItems(feeds);
    return feeds;
  }

  /** What the lists of the shelves offer. */
  analysisObjectsForPicker(): AnalysisObject[] | undefined;
  analysisObjectsForPicker(objects: AnalysisObject[]): void;
  analysisObjectsForPicker(...given: [] | [AnalysisObject[]]) {
    // Counts arguments instead of testing the value, so passing undefined clears the list.
    if (given.length === 0) {
      return this._pickerObjects;
    }
    [this._pickerObjects] = given;
    return undefined;
  }

  playerField(): SliceDimension;
  playerField(object: SliceDimension): void;
  playerField(...given: [] | [SliceDimension]) {
    // The number of arguments decides here as well, so null can be passed on to the model as a
    // value.
    if (given.length === 0) {
      return this._vizModel().playerField();
    }
    this._vizModel().playerField(given[0]);
    return undefined;
  }

  save(): Package {
    // A missing type is saved as undefined, for which load sets null.
    const type = this._vizModel().type() ?? undefined;
    const feeds = this.feeds();
    const feedingItems = ChartTypeUtil.isGeo(type)
      ? feeds.map((layer) => FeedItem.toJSON(layer))
      : FeedItem.toJSON(feeds);
    return { type, feedingItems };
  }

  load(given: Package): void {
    const { type, feedingItems } = Serialization.migrateFeedingPanel(given) as Package;
    // The type goes first, because feeds checks the shape of its argument against the type in the
    // model.
    this._vizModel().type(type ?? null);
    if (feedingItems) {
      const isGeo = ChartTypeUtil.isGeo(type);
      const feeds = isGeo
        ? feedingItems.map((layer) => FeedItem.fromJSON(layer))
        : FeedItem.fromJSON(feedingItems as FeedItemJSON[]);
      // An empty list sets no feeds for an ordinary chart, but for a map it is passed on.
      if (isGeo || feeds.length > 0) {
        this.feeds(feeds);
      }
    }
    this._fillPlayerField();
  }

  override destroy(): void {
    // The list opens from its own element and not from one inside the panel, so it has to be
    // closed separately.
    this._list?.close();
    this._sections.destroy();
    super.destroy();
  }

  // row subtotals

  /** Adds a subtotal for one of the rows. */
  updateSubtotalsWithRowAction(type: string, analysisObjectId: string, _feedId?: string): void {
    const { shelves } = this._sections;
    rowSubtotals.add(shelves.get(ROWS), shelves.get(ROW_SUBTOTALS), type, analysisObjectId);
  }

  static readonly updateSubtotalsAnalysisObject = rowSubtotals.convert;
  readonly _analysisObjectInShelfAnalyses = rowSubtotals.isRelated;
  readonly _compareSubtotalNameToParentDimension = rowSubtotals.isNamedLike;

  _compareRowsAndSubtotalsForHierarchies(): void {
    const { shelves } = this._sections;
    const [rows, subtotals] = [shelves.get(ROWS), shelves.get(ROW_SUBTOTALS)];
    // Types that lack one of the two shelves have no levels to match.
    if (rows && subtotals) {
      rowSubtotals.syncLevels(rows, subtotals);
    }
  }

  // the model

  override _onVizModelChanged({ data }: Event<ChangeFlags>): void {
    // A redraw also fills the shelves, so the other flags need no second pass.
    if (data.vizTypeChanged) {
      this._applyModel(true);
    } else if (data.feedingItemsChanged || data.isMNDVisibleChanged || data.sliceDimensionChanged) {
      this._applyModel(false);
    }
  }

  /** The chart is not to get the feeds that the panel showed before. */
  override _onConnect(uid: string): void {
    super._onConnect(uid);
    this._applyModel(true);
  }

  private _applyModel(isRedrawing: boolean): void {
    const type = this._vizModel().type();
    // Without a type, or for a map, the shelves stay as they were last drawn.
    if (!type || ChartTypeUtil.isGeo(type)) {
      return;
    }
    if (isRedrawing) {
      this._redrawShelves(AutoFeedingUtils.getInitialShelves(type));
    }
    this._updateShelves();
  }

  /** Types with the same shelves share them. */
  _redrawShelves(groups: Shelves): void {
    const type = this._vizModel().type()!;
    const drawn = this._drawnType;
    // Support for animation is compared too, because the player field hangs on it and is not part
    // of the groups. If nothing differs, the drawn shelves stay with their listeners, and
    // _drawnType keeps the earlier type, whose shelves are equal.
    const isSame =
      !!drawn &&
      haveSameShelves(groups, AutoFeedingUtils.getInitialShelves(drawn)) &&
      ChartTypeUtil.supportAnimation(type) === ChartTypeUtil.supportAnimation(drawn);
    if (isSame) {
      return;
    }
    this._sections.draw(groups, {
      hasPlayerField: ChartTypeUtil.supportAnimation(ChartTypeUtil.toSingleChartType(type)),
      hasTrellis: this._enableTrellis,
    });
    // Drawing makes the shelves anew, so they need their listeners again after it.
    for (const shelf of this._sections.shelves.values()) {
      shelf.addEventListener(FeedingShelfEvent.FEEDING_CHANGED, () => this._deferFeedsUpdated());
      shelf.addEventListener(FeedingShelfEvent.CLICK_ADD_FEEDING, () =>
        this._clickAddFeeding(shelf),
      );
      shelf.addEventListener(
        FeedingShelfEvent.FEEDING_EMPTY_CHANGED,
        this._dragToUpdateShelvesStatus,
      );
      shelf.addEventListener(FeedingShelfEvent.FEEDING_DROP_DENY, this._updateShelvesStatus);
      shelf.addEventListener(FeedingShelfEvent.ACTION_CHANGED, this._actionChangedHandler);
      this._setUiShelfAddIconState(shelf);
    }
    const { playerField } = this._sections;
    if (playerField) {
      const { PLAYER_FIELD_CHANGED, CLICK_ADD_PLAYER_FIELD, PLAYER_FIELD_EMPTY_CHANGED } =
        PlayerFieldShelfEvent;
      playerField.addEventListener(PLAYER_FIELD_CHANGED, () => this._deferFeedsUpdated());
      playerField.addEventListener(CLICK_ADD_PLAYER_FIELD, () => this._clickAddPlayerField());
      playerField.addEventListener(PLAYER_FIELD_EMPTY_CHANGED, this._dragToUpdateShelvesStatus);
      playerField.addEventListener(
        PlayerFieldShelfEvent.PLAYER_FIELD_DROP_DENY,
        this._updateShelvesStatus,
      );
    }
    this._drawnType = type;
  }

  /** Fills the shelves from the model. The names of the measures tell which those are. */
  _updateShelves(): void {
    const feeds = this._explicitFeeds();
    // If several feeds have the same id, the last one counts; a shelf without a feed gets an empty
    // list.
    const valuesOf = (id: string) => feeds.findLast((feed) => feed.id() === id)?.values() ?? [];
    const fed = [...this._sections.shelves].map(([id, shelf]) => ({ shelf, values: valuesOf(id) }));
    // Names are gathered over all shelves before the first one is filled, since the value that
    // stands for the measures may lie on an earlier shelf than they do.
    const measures = fed
      .flatMap(({ values }) => values)
      .filter((value) => value.type() === AnalyticalType.MEASURE)
      .map((value) => value.name());

    for (const { shelf, values } of fed) {
      for (const value of values) {
        if (value.type() === AnalyticalType.MND) {
          // With the measures Sales and Cost the name becomes "(Sales,Cost)". It is written to the
          // value itself, not to a copy.
          value.name(`(${measures.join(',')})`);
        }
      }
      // The shelf gets an array of its own, so adding or removing cards there does not alter the
      // list in the feed.
      shelf.analyses([...values]);
    }
    this._fillPlayerField();
  }

  private _fillPlayerField(): void {
    const field = this.playerField();
    this._sections.playerField?.analyses(field ? [field as AnalysisObject] : []);
  }

  // what the shelves take

  _setUiShelfAddIconState(shelf: FeedingShelf): void {
    const model = this._vizModel();
    const feeds = FeedUtils.cloneFeeds(model.feedingItems() as FeedItem[]);
    const { id, analysisType, capacity } = shelf.shelf();

    // For measures only the number counts: a shelf with a capacity of 2 is open with one measure
    // and closed with two. The other shelves depend on the whole set of feeds and on the
    // definitions of the type.
    if (analysisType === AnalyticalType.MEASURE) {
      const count = FeedUtils.getFeed(this._explicitFeeds(), id!)?.values()?.length ?? 0;
      shelf.enableFeeding(count < capacity);
      return;
    }
    // As long as a player field is set, rows and columns take nothing more.
    const isPlayed = isRowOrColumn(id!) && !!this.playerField();
    shelf.enableFeeding(
      !isPlayed && this._canAdd(shelf.shelf(), feeds, this._definitions(feeds), false),
    );
  }

  /** While a card is dragged, the others tell what they take once it has left its shelf. */
  private readonly _dragToUpdateShelvesStatus = ({ data }: Event): void => {
    const { analysisObject, feedId } = data as { analysisObject: AnalysisObject; feedId: string };
    // The dragged card is taken out of the feeds first; otherwise it would use up room that
    // becomes free once it moves.
    const feeds = FeedUtils.withoutValue(
      this._vizModel().feedingItems() as FeedItem[],
      feedId,
      analysisObject,
    );

    const isMND = analysisObject.type() === AnalyticalType.MND;
    const definitions = this._definitions(feeds);
    for (const shelf of this._sections.shelves.values()) {
      // Shelves for measures keep the state they had before the drag.
      if (shelf.shelf().analysisType !== AnalyticalType.MEASURE) {
        shelf.enableFeeding(this._canAdd(shelf.shelf(), feeds, definitions, isMND));
      }
    }
    // A player field that is taken still accepts the card that was dragged out of it, so the card
    // can be put back.
    this._sections.playerField?.enableFeeding(!this.playerField() || feedId === PLAYER_FIELD);
  };

  /**
   * Goes back to what the model allows, after an update of the feeds and after a denied drop,
   * which ends the special state of a drag.
   */
  readonly _updateShelvesStatus = (): void => {
    for (const shelf of this._sections.shelves.values()) {
      this._setUiShelfAddIconState(shelf);
    }
    // A filled row or column feed must not stay hidden in a folded section.
    if (FeedUtils.hasRowOrColumn(this._vizModel().feedingItems() as FeedItem[])) {
      this._sections.expandTrellis();
    }
    const isPlayable = ChartTypeUtil.supportAnimation(this._vizModel().type());
    this._sections.playerField?.enableFeeding(isPlayable && !this.playerField());
  };

  private _canAdd(
    { id }: Shelf,
    feeds: FeedItem[],
    definitions: DefinitionMap,
    isMND: boolean,
  ): boolean {
    const isMNDVisible = this._vizModel().isMNDVisible();
    return FeedUtils.canAddValue(feeds, id!, definitions, isMNDVisible, isMND, engineIdOf(id!));
  }

  /** Those of the type, and the feed for rows and columns where the feeds leave room for it. */
  private _definitions(feeds: FeedItem[]): DefinitionMap {
    // The same chart may have a single and a multiple type, and the feeds tell which definitions
    // apply. A multiple type with rows or columns uses its own. Without them it is treated as the
    // single type, with the multiplier feed added from its own definitions.
    const type = this._vizModel().type() ?? '';
    const { isMultipleChart, supportMultiChart, toMultiChartType, toSingleChartType } =
      ChartTypeUtil;
    const own = FeedUtils.getManifestFeedsMap(type);

    if (isMultipleChart(type)) {
      return FeedUtils.hasRowOrColumn(feeds)
        ? own
        : {
            ...FeedUtils.getManifestFeedsMap(toSingleChartType(type)),
            [MultiplierFeedingName]: own[MultiplierFeedingName],
          };
    }
    const multiple = supportMultiChart(type)
      ? FeedUtils.getManifestFeedsMap(toMultiChartType(type))
      : undefined;
    // A single type offers the multiplier feed only while the feeds would also suit its multiple
    // type; otherwise its own definitions stand alone.
    return multiple && FeedUtils.supportMultiChart(feeds, multiple)
      ? { ...own, [MultiplierFeedingName]: multiple[MultiplierFeedingName] }
      : own;
  }

  // what the user does

  private _clickAddFeeding(shelf: FeedingShelf): void {
    const { id, feedItemType } = shelf.shelf();
    // Unless the built-in list is switched on with exactly true, the host is asked to offer the
    // objects itself and gets the place to dock them.
    if (this._uiConfig.useBuildInFeedList !== true) {
      const request = { feedId: id, fieldLocalPosition: shelf.popUpDock() };
      this._dispatchEvent(new FeedEvent(FeedEvent.REQUEST_FEED, this, request));
      return;
    }
    const fed = FeedUtils.getFeed(this._explicitFeeds(), id!)?.values() ?? [];
    const isSubtotal = id === ROW_SUBTOTALS || id === COLUMNS_SUBTOTALS;
    // Subtotals are offered as clones, so that the picker's own objects stay as they are whatever
    // the sanitizing does to them.
    const offered = isSubtotal
      ? SubtotalItemType.sanitizeAnalysisObjects(
          (this._pickerObjects ?? []).map((object) => object.clone()),
        )
      : this._pickerObjects;

    // What is fed already is not offered again; for subtotals that is what the fed ones total, not
    // the subtotals themselves.
    const excluded = isSubtotal ? rowSubtotals.totalled(fed) : fed;
    // The choice goes to the shelf, and from there by its change event to the model.
    this._openList(shelf, offered, String(feedItemType), excluded, (object) =>
      shelf.addAnalysis(object),
    );
  }

  private _clickAddPlayerField(): void {
    const shelf = this._sections.playerField!;
    // Here the choice goes straight to the model, with nothing excluded.
    this._openList(shelf, this._pickerObjects, FeedItemType.DIMENSION, [], (object) =>
      this.playerField(object),
    );
  }

  private readonly _actionChangedHandler = ({ data }: Event<ShelfAction>): void => {
    const { feedItemID, analysisObjectID, actionID } = data;
    // A subtotal action on a row is carried out here and then reported like any other action. If
    // its id yields no aggregation type, it is neither carried out nor reported.
    if (feedItemID === ROWS && actionID.includes(SubtotalItemType.action)) {
      const type = SubtotalItemType.getAggregationType(actionID);
      if (!type) {
        return;
      }
      this.updateSubtotalsWithRowAction(type, analysisObjectID, feedItemID);
    }
    this._dispatchEvent(new FeedingPanelEvent(FeedingPanelEvent.ACTION_CHANGED, this, data));
  };

  /** Many changes of the shelves make one of the feeds. */
  private _deferFeedsUpdated(): void {
    if (!this._isUpdateRequested) {
      this._isUpdateRequested = true;
      Utils.defer(() => {
        // Cleared before the update, so a change that the update itself causes can request another
        // one.
        this._isUpdateRequested = false;
        // The control may have been destroyed between the request and now.
        if (this._dom) {
          this._feedsUpdated();
        }
      });
    }
  }

  _feedsUpdated(): void {
    const model = this._vizModel();
    if (ChartTypeUtil.isGeo(model.type())) {
      return;
    }
    Analyzer.profile('VizControls:update_feeds', () => {
      const { playerField: shelf } = this._sections;
      // Read before the model gets the feeds, because that change can fill the player field again
      // from the model's old value and lose the user's choice.
      const playerField = shelf ? (shelf.analyses()[0] ?? null) : this.playerField();
      const feeds = this._feedsOfShelves();

      // Filling the shelves from the model can lead here as well. The feeds are then equal, so no
      // event is sent and the model is not set again.
      if (!FeedUtils.equal(feeds, this._explicitFeeds())) {
        model.feedingItems(feeds);
        const data = { feeds: this.feeds() };
        this._dispatchEvent(new FeedEvent(FeedEvent.FEEDS_CHANGED, this, data));
      }
      // For types without this shelf the player field in the model is left alone.
      if (shelf) {
        model.playerField(playerField as SliceDimension);
      }
      // The model now holds the new feeds, on which the state of the shelves depends.
      this._updateShelvesStatus();
    });
  }

  private _feedsOfShelves(): FeedItem[] {
    const { shelves } = this._sections;
    const [rows, subtotals] = [shelves.get(ROWS), shelves.get(ROW_SUBTOTALS)];
    // An id and the objects of a shelf make a feed; the type comes from the shelf unless another
    // is given.
    const feedOf = (shelf: FeedingShelf, type = String(shelf.shelf().feedItemType)) =>
      new FeedItem(shelf.shelf().id!, FeedUtils.convertFeedType(type), shelf.analyses());

    if (!rows || !subtotals) {
      return [...shelves.values()].map((shelf) => feedOf(shelf));
    }
    // Both steps work on the shelves themselves and so come before any feed is read; otherwise the
    // feeds would hold subtotals that no longer match the rows.
    rowSubtotals.reconcile(rows, subtotals);
    rowSubtotals.syncLevels(rows, subtotals);
    // The order of the shelves is kept, and the subtotals alone are handed over as a calculation
    // instead of under their own type.
    return [...shelves.values()].map((shelf) =>
      shelf === subtotals ? feedOf(shelf, CALCULATION) : feedOf(shelf),
    );
  }

  /**
   * Shared by the shelves and the player field, which differ in what they offer, what they exclude
   * and where the choice goes.
   */
  private _openList(
    shelf: CardShelf,
    offered: readonly AnalysisObject[] | undefined,
    feedType: string,
    excluded: readonly AnalysisObject[],
    choose: (object: AnalysisObject) => void,
  ): void {
    this._list = new FeedList(document.createElement('div'), offered, feedType, excluded);
    this._list.addEventListener(FeedListEvent.ITEM_SELECTED, ({ data }) =>
      choose(data.selectedItem),
    );
    this._list.open(shelf.popUpDock());
  }

  /**
   * A model without feeds gives an empty list, so callers can search it without a check.
   */
  private _explicitFeeds(): FeedItem[] {
    return (this._vizModel().explicitFeedingItems() ?? []) as FeedItem[];
  }
}
export default FeedingPanel;

/**
 * The order within a group matters: the same two shelves swapped count as different. Lengths are
 * compared first, so that the index never runs past the end of the second list.
 */
function haveSameShelves(a: Shelves, b: Shelves): boolean {
  return GROUPS.every(
    (group) =>
      a[group].length === b[group].length &&
      a[group].every((shelf, index) => shelf.equals(b[group][index])),
  );
}
