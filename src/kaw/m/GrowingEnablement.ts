/**
 * Shows the entries of a list's binding page by page: one more when the user presses the trigger or
 * scrolls to the end. It decides how many are shown; `GrowingRows` makes the rows for them.
 */
import { Timers } from '../base/util/Timers.ts';
import type { ScrollEnablement } from '../ui/core/delegate/ScrollEnablement.ts';
import IntervalTrigger from '../ui/core/IntervalTrigger.ts';
import ResizeHandler from '../ui/core/ResizeHandler.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import Geometry from '../ui/dom/Geometry.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { ContextList, ListBinding } from '../ui/model/ListBinding.ts';
import type { ListBase } from './ListBase.ts';
import { GrowingRows } from './list/GrowingRows.ts';
import { GrowingTrigger } from './list/GrowingTrigger.ts';
import rearrangingReasons from './list/rearrangingReasons.ts';
import scrollDelegateOf from './list/scrollDelegateOf.ts';

/** No row is lower, in pixels. */
const MIN_ROW_HEIGHT = 32;

/** A row does not stay for being worked in where more new ones than these would have to be rendered with it. */
const MAX_ROWS_AHEAD = 100;

export class GrowingEnablement {
  readonly _oControl: ListBase;
  readonly _rows: GrowingRows;
  readonly _timers = new Timers();
  /** How many entries the list should show. */
  _iLimit: number;
  /** At the last update, of all entries. */
  _entryCount = 0;
  _bLoading = false;
  /** A refresh or an update waits for the entries that it has asked for. */
  _bSkippedItemsUpdateUntilDataReceived = false;
  /** The index of the first row of the page that comes next. */
  _iLastItemsCount = 0;
  _oTrigger: GrowingTrigger | undefined;
  _oScrollDelegate: ScrollEnablement | undefined;
  /** When the trigger was updated last. */
  _hasScrollbars = false;
  /** Where a list that grows upwards goes after the page; `top` counts from the end. At first, that end. */
  _oScrollPosition: { left: number; top: number } | undefined = { left: 0, top: 0 };
  readonly _loadByScrolling = () => this.onScrollToLoad();
  /** Who turns a tablet, or closes a panel above the rows, may see all of these at once and have nothing to scroll. */
  readonly _followRoom = () => {
    if (!this._bLoading && this._getHasScrollbars() !== this._hasScrollbars) {
      this._updateTrigger(false);
    }
  };

  constructor(list: ListBase) {
    this._oControl = list;
    this._rows = new GrowingRows(list);
    this._iLimit = this._rows.getCount();
    list.bUseExtendedChangeDetection = true;
    list.addDelegate(this, true);
  }

  destroy(): void {
    const list = this._oControl;
    this._timers.stopAll();
    this._oTrigger?.destroy();
    this._leaveScroller();
    this._rows.destroy();
    list.getDomRef('triggerList')?.remove();
    list.bUseExtendedChangeDetection = false;
    list.removeDelegate(this);
  }

  /** For a new binding; with the flag, only the number of entries starts anew. */
  reset(limitOnly?: boolean): void {
    this._iLimit = 0;
    if (!limitOnly) {
      const list = this._oControl;
      this._bLoading = false;
      this._bSkippedItemsUpdateUntilDataReceived = false;
      this._rows.pool.clear();
      list.oExtendedChangeDetectionConfig = list.getBindingInfo('items')?.template
        ? { replace: true }
        : undefined;
    }
  }

  refreshItems(reason: string): void {
    const list = this._oControl;
    const binding = list._getItemsBinding();
    this._onBeforePageLoaded(reason);
    this._bSkippedItemsUpdateUntilDataReceived = true;

    // the wait for the server is the time to make rows
    const fillPool = () => this._timers.restart('pool', () => this.fillItemsPool());
    if (!binding?.isA('kaw.ui.model.odata.ODataListBinding')) {
      if (list._busyState._bBusy) {
        fillPool();
      } else {
        binding?.attachEventOnce('dataRequested', fillPool);
      }
    }
    binding?.getContexts(0, this._iLimit);
  }

  fillItemsPool(): void {
    if (!this._oControl.isDestroyed() && this._rows.getCount() === 0) {
      this._rows.pool.fill(this._iLimit);
    }
  }

  updateItems(reason: string): void {
    const binding = this._oControl._getItemsBinding();
    if (!binding) {
      return;
    }
    this._onBeforePageLoaded(reason);
    const contexts = this._getPage(binding);
    const isWaiting = !!contexts.dataRequested;
    this._bSkippedItemsUpdateUntilDataReceived = isWaiting;

    try {
      // differences come only once, so those of a part of the page must not be lost
      if (!isWaiting || contexts.diff?.length) {
        this._oControl._selection.follow(() => this._rows.follow(contexts, reason === 'Growing'));
      }
    } finally {
      if (!isWaiting) {
        this._onAfterPageLoaded();
      }
    }
  }

  /** By default, a page has as many entries as the list's threshold says. */
  requestNewPage(count = this._oControl.getGrowingThreshold()): void {
    const list = this._oControl;
    const binding = list._getItemsBinding();
    if (
      binding &&
      !this._bLoading &&
      !(binding.isLengthFinal() && this._hasAll(list.getMaxItemsCount()))
    ) {
      list._busyState._bBusy = true;
      binding.allowRetry();
      if (this._timers.stop('received')) {
        this._endWithRows();
      }
      this._iLimit += count;
      this._updateTriggerDelayed(true);
      this.updateItems('Growing');
    }
  }

  onScrollToLoad(): void {
    const scroller = this._oScrollDelegate;
    if (!this._bLoading) {
      if (scroller && this._oControl._isGrowingUpwards()) {
        this._oScrollPosition = { left: scroller.getScrollLeft(), top: scroller.getScrollHeight() };
      }
      this.requestNewPage();
    }
  }

  isTriggerShown(): boolean {
    return !!this._oTrigger?._isShown;
  }

  render(rm: RendererInterface): void {
    const list = this._oControl;
    const trigger = this._getTrigger();
    list.addNavSection(trigger.getId());
    rm.openStart('div', list.getId('triggerList')).class('kawMGrowingList');
    rm.style('display', trigger._isShown ? '' : 'none').openEnd();
    rm.renderControl(trigger).close('div');
  }

  // as a delegate of the list

  onAfterRendering(): void {
    const list = this._oControl;
    this._leaveScroller();
    this._oScrollDelegate = list.getGrowingScrollToLoad() ? scrollDelegateOf(list) : undefined;
    this._oScrollDelegate?.setGrowingList(
      this._loadByScrolling,
      list.getGrowingDirection(),
      () => this._bLoading || this._updateTrigger(false),
    );
    if (this._oScrollDelegate && ResizeHandler.hasLayout) {
      IntervalTrigger.addListener(this._followRoom);
    }
    if (!this._bLoading) {
      this._updateTriggerDelayed(false);
    }
  }

  onkawdown(event: ControlEvent): void {
    this._crossToTrigger(event, !this._oControl._isGrowingUpwards());
  }

  onkawup(event: ControlEvent): void {
    this._crossToTrigger(event, this._oControl._isGrowingUpwards());
  }

  /**
   * A request that fails or brings nothing new may lead to no change, but the page is over all the same.
   * After a failure, the next one begins behind the rows that are there.
   */
  _onBindingDataReceivedListener(hasFailed: boolean): void {
    this._timers.restart('received', () => {
      // a row in use may have made the page longer
      if (this._oControl._getItemsBinding()?.isReading()) {
        return;
      }
      const isWaiting = this._bSkippedItemsUpdateUntilDataReceived;
      if (isWaiting || hasFailed) {
        this._endWithRows();
        this._updateTriggerDelayed(false);
      }
      if (isWaiting) {
        this._bSkippedItemsUpdateUntilDataReceived = false;
        this._onAfterPageLoaded();
      }
    });
  }

  /** A page can lack rows that the server has failed to send. */
  _hasAll(total: number): boolean {
    return Math.min(this._iLimit, this._rows.getCount()) >= total;
  }

  _endWithRows(): void {
    this._iLimit = Math.max(this._rows.getCount(), this._oControl.getGrowingThreshold());
  }

  _onBeforePageLoaded(reason: string): void {
    const list = this._oControl;
    const isEmpty = reason !== 'Growing' && list._getRows().length === 0;
    if (!this._iLimit || isEmpty || rearrangingReasons.has(reason)) {
      this._iLimit = list.getGrowingThreshold();
    }
    this._bLoading = true;
    list._updates.start(reason);
  }

  /** New entries above the row in which the user is at work would move it to the next page, with half of a text. */
  _getPage(binding: ListBinding): ContextList {
    const list = this._oControl;
    const contexts = binding.getContexts(0, this._iLimit);
    const entryCount = binding.getLength();
    const added = entryCount - this._entryCount;
    // while a list is read, some of its entries are missing, or their number comes before them
    if (!binding.isReading()) {
      this._entryCount = entryCount;
    }
    const startsAnew = rearrangingReasons.has(list._updates._reason ?? '');
    if (startsAnew || added <= 0 || added > MAX_ROWS_AHEAD) {
      return contexts;
    }

    const index = this._rows.findLeaving(contexts);
    if (index < 0) {
      return contexts;
    }
    this._iLimit = Math.max(this._iLimit, index + added + 1);
    return binding.getContexts(0, this._iLimit);
  }

  _onAfterPageLoaded(): void {
    this._bLoading = false;
    this._updateTriggerDelayed(false);
    this._oControl._updates.finish();
  }

  _getTrigger(): GrowingTrigger {
    const list = this._oControl;
    this._oTrigger ??= new GrowingTrigger(list.getId('trigger'))
      .attachPress(() => this.requestNewPage())
      .setParent(list, null, true);
    return this._oTrigger;
  }

  /** The arrow keys lead from the rows' end at the trigger to it, and back. */
  _crossToTrigger(event: ControlEvent, isTowardsTrigger: boolean): void {
    const navigation = this._oControl._oItemNavigation;
    const trigger = this.isTriggerShown() && this._oTrigger?.getDomRef();
    if (!navigation || !trigger || event.isMarked()) {
      return;
    }
    const end = navigation
      .getItemDomRefs()
      .at(this._oControl._isGrowingUpwards() ? 0 : -navigation.iColumns);
    const [from, to] = isTowardsTrigger ? [end, trigger] : [trigger, end];
    if (to && event.target === from) {
      to.focus();
      event.preventDefault();
      event.setMarked();
      event.stopImmediatePropagation(true);
    }
  }

  _updateTriggerDelayed(isBusy: boolean): void {
    this._timers.restart('trigger', () => this._updateTrigger(isBusy));
  }

  _updateTrigger(isBusy: boolean): void {
    const list = this._oControl;
    const trigger = this._oTrigger;
    if (!trigger?.getDomRef()) {
      return;
    }
    this._hasScrollbars = this._getHasScrollbars();
    const binding = list._getItemsBinding();
    if (!binding || !list._hasVisibleItems() || !list.shouldRenderItems()) {
      trigger.hide();
    } else if (isBusy) {
      trigger.showBusy();
    } else {
      this._focusNewPage(trigger);
      const total = binding.isLengthFinal() ? binding.getLength() : undefined;
      const isComplete = total !== undefined && this._hasAll(total);
      if (!this._iLimit || isComplete) {
        trigger.hide();
      } else {
        trigger.show(this._rows.getCount(), total, !this._hasScrollbars);
      }
      this._iLastItemsCount = list._getRows().length;
      this._restoreScrollPosition();
    }
  }

  _focusNewPage(trigger: GrowingTrigger): void {
    const rows = this._oControl._getRows();
    if (
      rows.length !== this._iLastItemsCount &&
      trigger.getDomRef()?.contains(document.activeElement)
    ) {
      this._oControl._navigation.enterPage((rows[this._iLastItemsCount] ?? rows.at(-1))!);
    }
  }

  _restoreScrollPosition(): void {
    const scroller = this._oScrollDelegate;
    if (scroller && this._oScrollPosition && this._oControl._isGrowingUpwards()) {
      const { left, top } = this._oScrollPosition;
      this._oScrollPosition = undefined;
      scroller.scrollTo(left, scroller.getScrollHeight() - top);
    }
  }

  /** By now, that may load the rows of another list. */
  _leaveScroller(): void {
    IntervalTrigger.removeListener(this._followRoom);
    if (this._oScrollDelegate?.isGrowingBy(this._loadByScrolling)) {
      this._oScrollDelegate.setGrowingList(null);
    }
  }

  /**
   * Whether the user can scroll for more, so that no trigger is needed. Who was at the end when entries came can't: an
   * opened node moves the last ones to the next page.
   */
  _getHasScrollbars(): boolean {
    const scroller = this._oScrollDelegate;
    const triggerArea = this._oControl.getDomRef('triggerList');
    if (!scroller?.isGrowingBy(this._loadByScrolling) || !triggerArea) {
      return false;
    }
    const end = scroller.getMaxScrollTop() - Geometry.boxOf(triggerArea).height;
    const isAtEnd = end > 0 && scroller.getScrollTop() > end - 1;
    if (isAtEnd && !this._oControl._isGrowingUpwards()) {
      return false;
    }
    // a container that is as high as its content doesn't scroll, however long that is: the page around it does
    if (scroller.getScrollHeight() > 0) {
      return end > 0;
    }
    const { height } = Geometry.windowSize();
    return height > 0 && this._rows._getDomIndex(this._rows.getCount()) > height / MIN_ROW_HEIGHT;
  }
}
export default GrowingEnablement;
