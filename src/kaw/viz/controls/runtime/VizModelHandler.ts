/*
 * Keeps type, feeds and measure names (MND) in step for classic charts. A new type or new feeds
 * pass through propertiesChanged or vizModelChanged, which work out a fitting pair with the
 * functions at the end, write it to the model and then announce it. The feeding history on the
 * model is the starting point: it is filled when a change finds it null, and cleared once feeds or
 * the visibility of the names were set on purpose. The two inherited change flags carry news from
 * a reaction to the next announcement, which resets what it has told.
 */
import AnalysisObject from '../common/feeds/AnalysisObject.ts';
import AnalyticalType from '../common/feeds/AnalyticalType.ts';
import AutoFeedingUtils from '../common/feeds/AutoFeedingUtils.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';
import FeedItemType from '../common/feeds/FeedItemType.ts';
import FeedUtils from '../common/feeds/FeedUtils.ts';
import BVRService from '../common/services/BVRService.ts';
import ChartTypeUtil from '../common/utils/ChartTypeUtil.ts';
import className from '../common/utils/className.ts';
import ModelHandler from './ModelHandler.ts';
import type { ExplicitOptions, Feeding, ModelChange } from './types.ts';

/**
 * Both travel together because fitting one can alter the other: added names may call for another
 * variant, and a variant decides where names can go.
 */
interface TypeWithFeeds {
  vizType: string;
  feeds: FeedItem[];
}

/**
 * Classic charts are fed anew with each change of type. That starts from the feeds as they were before a
 * series of such changes, so what a type on the way had no room for comes back.
 */
export class VizModelHandler extends ModelHandler {
  static {
    className(this, 'kaw.viz.controls.runtime.VizModelHandler');
  }

  override explicitFeedingItems({ withMND }: ExplicitOptions = {}): Feeding {
    const type = this._type();
    // An explicit false in the options wins over a visible state in the model; only a missing
    // option falls back to it.
    const showsMND = withMND ?? this._vizModel.isMNDVisible();
    let feeds: FeedItem[] = this._feedingItems();

    if (!ChartTypeUtil.isMultipleChart(type)) {
      feeds = FeedUtils.removeRowAndColumnFeedItems(feeds);
    }
    if (showsMND !== true) {
      feeds = FeedUtils.removeMND(feeds);
    }
    // The type's empty feeds are the base of the merge, so feeds without content can appear in the
    // result too.
    return FeedUtils.merge(FeedUtils.buildEmptyFeeds(type), feeds);
  }

  override postLoad(): void {
    const model = this._vizModel;
    const feeds: FeedItem[] = this._feedingItems();
    const hasMND = FeedUtils.hasMND(feeds);

    // Copied before the names are adjusted below, so the history holds the feeds as they were
    // saved.
    model._feedingItemsHistory = FeedUtils.cloneFeeds(feeds);
    model._playerFieldHistory = model.playerField()?.clone() ?? null;
    // Written without an event; the model's load compares the state before and after this method
    // and announces the difference.
    this._setIsMNDVisible(hasMND);
    if (!hasMND) {
      // Only the feeds are taken over; the variant that adjustMND suggests is dropped and the
      // loaded type stays.
      this._feedingItems(adjustMND(this._type(), feeds, false).feeds);
    }
  }

  override feedingItemsChanged(given: Feeding | null | undefined, enableTrellis?: boolean): void {
    const model = this._vizModel;
    const { feedingPanel } = model.extensionValues();
    // A feeding panel's setting outranks the argument. Rows and columns are stripped only on an
    // explicit false, so undefined leaves them in.
    const allowsTrellis = feedingPanel ? feedingPanel.enableTrellis : enableTrellis;
    const feeds: FeedItem[] =
      allowsTrellis === false ? FeedUtils.removeRowAndColumnFeedItems(given ?? []) : (given ?? []);

    this._setIsMNDVisible(FeedUtils.hasMND(feeds));
    // Must be compared before the feeds are written. propertiesChanged reads the flag and resets
    // it; without a type it returns early, and the flag stays set.
    this._feedingItemsChanged = !FeedUtils.equal(feeds, this._feedingItems());
    if (!this._feedingItemsChanged) {
      return;
    }
    this._feedingItems(feeds);
    // Makes propertiesChanged start from the feeds just written instead of those of an earlier
    // series.
    model._feedingItemsHistory = null;

    const type = this._type();
    const variant = type && variantFor(type, feeds);
    if (variant === type) {
      this.propertiesChanged(type, false);
    } else {
      // The setter comes back to propertiesChanged with the type marked as changed, so this path
      // announces as well.
      model.type(variant);
    }
    this._forget();
  }

  override isMNDVisibleChanged(): void {
    this._isMNDVisibleChanged = true;
    // Cleared before, so that refeeding starts from the present feeds, and again after, because
    // propertiesChanged fills the history.
    this._forget();
    this.propertiesChanged(this._type(), false);
    this._forget();
  }

  override _setIsMNDVisible(isVisible: boolean): void {
    this._vizModel._isMNDVisible = isVisible;
  }

  override cloneFeeds(feeds: Feeding): Feeding | undefined {
    return FeedUtils.cloneFeeds(feeds);
  }

  override propertiesChanged(oldType: string | null, isTypeChanged: boolean): void {
    const model = this._vizModel;
    const type = this._type();
    if (!type) {
      return;
    }
    const present: FeedItem[] = this._feedingItems();
    // Only the first change of a series fills this. Going from type A to B to C, the feeds for C
    // are derived from those of A, not from what B had left.
    model._feedingItemsHistory ??= FeedUtils.cloneFeeds(present);
    if (oldType !== 'viz/number') {
      // Has to run before refeed, as it may replace the history that refeed is given.
      this._saveSubtotals(present);
    }

    const isVisible = model.isMNDVisible();
    const next = refeed(type, oldType, model._feedingItemsHistory, isVisible);
    // Refeeding can pick another variant although nobody asked for a new type.
    const vizTypeChanged = isTypeChanged || oldType !== next.vizType;
    const feedingItemsChanged =
      this._feedingItemsChanged || areOther(oldType, present, next.vizType, next.feeds);
    const isMNDVisibleChanged = this._isMNDVisibleChanged;

    // Type and feeds are in place before the slice dimension is restored, because that may send
    // its own event, whose listeners then read the finished pair.
    this._type(next.vizType)._feedingItems(next.feeds);
    this._feedingItemsChanged = false;
    this._isMNDVisibleChanged = false;
    if (vizTypeChanged) {
      this._restorePlayerFieldHistory(next.vizType);
    }
    model.dispatchPropertiesChangedEvent({
      vizTypeChanged,
      feedingItemsChanged,
      isMNDVisibleChanged,
    });
  }

  override vizModelChanged(change: ModelChange): void {
    const model = this._vizModel;
    const oldType = this._type();
    model._feedingItemsHistory ??= FeedUtils.cloneFeeds(this._feedingItems() as FeedItem[]);

    if (change.type) {
      this._type(change.type);
    }
    let type = this._type();
    if (type !== oldType) {
      this._restorePlayerFieldHistory(type);
    }

    let areFeedsChanged = false;
    if (change.feedingItems) {
      // This replaces change.feedingItems by adapted feeds, so the comparison and the writes below
      // use those and not what the host passed.
      type = this._adjustToFeeds(type, change);
      areFeedsChanged = !FeedUtils.equal(this._feedingItems(), change.feedingItems);
      if (areFeedsChanged) {
        this._feedingItems(change.feedingItems);
        model._feedingItemsHistory = FeedUtils.cloneFeeds(change.feedingItems);
      }
    }
    const isVisible = model.isMNDVisible();
    const history = model._feedingItemsHistory;
    type = type && adjustTypeForHistory(type, history, isVisible);

    // New feeds take precedence over refeeding. With a new type and no feeds, or feeds equal to
    // the present ones, they are derived from the history instead.
    if (!areFeedsChanged && type && type !== oldType) {
      const previous: FeedItem[] = this._feedingItems();
      const { feeds } = BVRService.switchFeeds(type, oldType, history);
      const next = adjustMND(type, feeds, isVisible);
      type = next.vizType;
      this._feedingItems(next.feeds);
      areFeedsChanged = areOther(oldType, previous, type, next.feeds);
    }
    if (change.filterItems) {
      this._filterItems(change.filterItems);
    }

    const feedingItemsChanged = this._feedingItemsChanged || areFeedsChanged;
    // Written last, since the variant may have moved on from the type that was asked for.
    this._type(type);
    this._feedingItemsChanged = false;
    model.dispatchPropertiesChangedEvent({
      vizTypeChanged: type !== oldType,
      feedingItemsChanged,
      filterChanged: !!change.filterItems,
    });
  }

  /**
   * Subtotals outlive types that have none, for as long as a dimension is there that they total. The
   * feeding history then holds them.
   */
  _saveSubtotals(feeds: readonly FeedItem[], model = this._vizModel): void {
    // Collects the totals whose target is still fed. If totals for ids A and B are saved and the
    // dimension feeds hold only A, the total for A is kept.
    const kept: AnalysisObject[] = [];
    let saved = model.savedSubtotals();

    for (const feed of feeds) {
      if (feed.type() === FeedItemType.CALCULATION) {
        saved = feed;
        model.savedSubtotals(feed);
      } else if (saved && feed.type() === FeedItemType.DIMENSION) {
        const totals = saved.values() ?? [];
        const totalsOf = (id: string) => totals.filter((total) => total.aggregationTarget() === id);
        kept.push(...(feed.values() ?? []).flatMap((value) => totalsOf(value.id())));
      }
    }
    if (!saved) {
      return;
    }
    // Changes the saved feed in place, which is the same object as the calculation feed found
    // among the feeds, if there was one.
    saved.values(kept);
    if (kept.length > 0) {
      const history = model._feedingItemsHistory ?? [];
      const isCalculation = (feed: FeedItem) => feed.type() === FeedItemType.CALCULATION;
      const replaced = history.map((feed) => (isCalculation(feed) ? saved : feed));
      // An existing calculation feed is replaced at its position, otherwise the saved one goes to
      // the end. Either way the history becomes a new array.
      model._feedingItemsHistory = history.some(isCalculation) ? replaced : [...history, saved];
    }
  }

  /** The type for the feeds that a change brings, which are adapted to it. */
  private _adjustToFeeds(type: string | null, change: ModelChange): string | null {
    const feeds = change.feedingItems!;
    // A type that cannot show the names says nothing about whether they are wanted, so the state
    // is left as it was.
    if (FeedUtils.supportMND(type)) {
      this._setIsMNDVisible(FeedUtils.hasMND(feeds));
    }
    // Feeds that do not match the type stay untouched, and so does the type.
    if (!type || !FeedUtils.match(type, feeds)) {
      return type;
    }
    const adjusted = adjustMND(type, feeds, this._vizModel.isMNDVisible());
    change.feedingItems = adjusted.feeds;
    return adjusted.vizType;
  }

  /** The next change of type starts from the feeds as they will be then. */
  private _forget(): void {
    this._vizModel._feedingItemsHistory = null;
    this._vizModel._playerFieldHistory = null;
  }
}
export default VizModelHandler;

/** The variant that repeats if the feeds hold rows or columns, else the single one. */
function variantFor(type: string, feeds: readonly FeedItem[]): string {
  return FeedUtils.hasRowOrColumn(feeds)
    ? ChartTypeUtil.toMultiChartType(type)
    : ChartTypeUtil.toSingleChartType(type);
}

/** The variant that repeats, where only that one can show the names of the measures. */
function preferMNDVariant(type: string): string {
  const multiple = ChartTypeUtil.toMultiChartType(type);
  return !FeedUtils.supportMND(type) && FeedUtils.supportMND(multiple) ? multiple : type;
}

/** Puts the names of the measures onto the feeds, or takes them off where the type can do without. */
function adjustMND(
  given: string | null,
  givenFeeds: readonly FeedItem[],
  isVisible: boolean,
): TypeWithFeeds {
  let vizType = given ?? '';
  let feeds = [...givenFeeds];
  // Reads the feeds and the type when called, so the variant has to be settled first.
  const addNames = () => {
    feeds = AutoFeedingUtils.directFeeding(feeds, vizType, [AnalysisObject.genMND()]);
  };

  if (isVisible) {
    vizType = preferMNDVariant(vizType);
    if (!FeedUtils.hasMND(feeds)) {
      addNames();
    }
  } else {
    feeds = FeedUtils.removeMND(feeds);
    // Chosen after the names are gone, as they may have been all that a row or column held.
    vizType = variantFor(vizType, feeds);
    // Names come back despite being unwanted if the feeds would otherwise fall short of the type's
    // minimum of dimensions.
    if (!FeedUtils.isEmptyFeeds(feeds) && !FeedUtils.meetMinDimensions(vizType, feeds)) {
      addNames();
    }
  }
  // Without a measure there is nothing to name, so this also overrules a visible state.
  if (FeedUtils.countAnalyses(feeds, AnalyticalType.MEASURE) === 0) {
    feeds = FeedUtils.removeMND(feeds);
  }
  return { vizType: variantFor(vizType, feeds), feeds };
}

/** The variant of the chart that has room for the feeds to start from. */
function adjustTypeForHistory(
  type: string,
  history: readonly FeedItem[] | null,
  isVisible: boolean,
): string {
  // A null history counts as no feeds.
  const variant = variantFor(type, history ?? []);
  return isVisible ? preferMNDVariant(variant) : variant;
}

/**
 * Names are adjusted before the switch only if the history matches the type, and in any case after
 * it, because switching can move or drop feeds. The history array is copied, not its feeds.
 */
function refeed(
  type: string,
  oldType: string | null,
  history: readonly FeedItem[],
  isVisible: boolean,
): TypeWithFeeds {
  let start: TypeWithFeeds = {
    vizType: adjustTypeForHistory(type, history, isVisible),
    feeds: [...history],
  };
  if (FeedUtils.match(start.vizType, history)) {
    start = adjustMND(start.vizType, history, isVisible);
  }
  const { feeds } = BVRService.switchFeeds(start.vizType, oldType, start.feeds);
  return adjustMND(start.vizType, feeds, isVisible);
}

/**
 * Two empty sets are never different, whatever the types. Otherwise equal feeds still count as
 * different when the two types define their feeds differently.
 */
function areOther(
  oldType: string | null,
  oldFeeds: readonly FeedItem[],
  newType: string,
  newFeeds: readonly FeedItem[],
): boolean {
  return (
    !(FeedUtils.isEmptyFeeds(oldFeeds) && FeedUtils.isEmptyFeeds(newFeeds)) &&
    (!FeedUtils.isFeedDefinitionEqual(oldType, newType) || !FeedUtils.equal(oldFeeds, newFeeds))
  );
}
