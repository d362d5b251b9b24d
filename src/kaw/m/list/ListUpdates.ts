/** Keeps the rows of a list in step with its binding, and tells when an update starts and ends. */
import { Timers } from '../../base/util/Timers.ts';
import type { AggregationBindingInfo } from '../../ui/base/bindingRecords.ts';
import type { Event } from '../../ui/base/Event.ts';
import type { Element as ControlElement } from '../../ui/core/Element.ts';
import type { ListBase } from '../ListBase.ts';
import followContextSelection from './followContextSelection.ts';
import rearrangingReasons from './rearrangingReasons.ts';

export interface UpdateDetails {
  detailedReason?: string;
}

export interface UpdateInfo {
  reason: string;
  actual: number;
  total: number;
}

export class ListUpdates {
  readonly _list: ListBase;
  readonly _timers = new Timers();
  /** The reason of the update that has started and not ended. */
  _reason: string | undefined;
  _bItemsBeingBound = false;
  /** Rows were destroyed for a new binding, and are still to be seen. */
  _bSkippedInvalidationOnRebind = false;
  /** Tells a binding which fields the rows will need. It is never shown. */
  _oVirtualItem: ControlElement | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  destroy(): void {
    this._timers.stopAll();
  }

  reset(): void {
    this._reason = undefined;
  }

  whileBinding<Result>(bind: () => Result): Result {
    this._bItemsBeingBound = true;
    try {
      return bind();
    } finally {
      this._bItemsBeingBound = false;
      if (this._bSkippedInvalidationOnRebind && !this._list._getItemsBinding()?.isResolved()) {
        // no entries are on their way that could take the place of the old rows
        this._bSkippedInvalidationOnRebind = false;
        this._list.invalidate();
      }
    }
  }

  /** The old rows stay in view until the new binding has its entries. */
  invalidateUnlessBinding(): void {
    if (this._bItemsBeingBound) {
      this._bSkippedInvalidationOnRebind = true;
    } else {
      this._list.invalidate();
    }
  }

  /** Makes the binding and listens to it. The listeners end with the binding. */
  listenTo(info: AggregationBindingInfo, bind: (info: AggregationBindingInfo) => void): void {
    const list = this._list;
    const { events } = info;
    // a binding may ask for its data while it is made, so this handler has to go in with the caller's
    info.events = {
      ...events,
      dataRequested(event) {
        list._busyState.show();
        events?.dataRequested?.call(this, event);
      },
    };
    try {
      bind(info);
    } finally {
      Object.assign(info, { events });
    }
    info.binding?.attachDataReceived(this._onBindingDataReceivedListener, this);
    info.binding?.attachEvent('selectionChanged', (event) =>
      followContextSelection(list, event.getParameter('context')),
    );
  }

  refresh(reason: string): void {
    const list = this._list;
    list._selection.prepareRefresh(reason);
    if (list._oGrowingDelegate) {
      list._oGrowingDelegate.refreshItems(reason);
    } else {
      this.start(reason);
      list.refreshAggregation('items');
    }
  }

  update(reason: string, { detailedReason }: UpdateDetails = {}): void {
    if (detailedReason === 'AddVirtualContext') {
      this._addVirtualItem();
      this._list._oGrowingDelegate?.reset(true);
    } else if (detailedReason === 'RemoveVirtualContext') {
      this._removeVirtualItem();
    } else {
      this._updateRows(reason);
    }
  }

  /** A refresh and the change that it leads to are one update. */
  start(reason: string): void {
    if (this._reason === undefined) {
      this._reason = reason ?? '';
      this._list.fireUpdateStarted(this._getInfo());
    }
  }

  finish(): void {
    const info = this._getInfo();
    this._reason = undefined;
    if (rearrangingReasons.has(info.reason)) {
      this._list._sticky.scrollToTop();
      this._list._navigation.startOver();
    }
    this._list._busyState.hide();
    this._list._navigation.keepFocusSoon();
    this._timers.start(() => this._list._fireUpdateFinished(info));
  }

  /** Once for all the rows that hide or show in this turn, when they have been rendered. */
  afterVisibilityChange(): void {
    this._timers.restart('visibility', () => this._list._onShownRowsChange());
  }

  _updateRows(reason: string): void {
    const list = this._list;
    if (this._bSkippedInvalidationOnRebind && list._getItemsBinding()?.getLength() === 0) {
      list.invalidate();
    }
    list._selection.prepareUpdate(reason);
    list._navigation.noteFocus();
    if (rearrangingReasons.has(this._reason ?? reason)) {
      list._readerPlace.giveUp();
    } else {
      list._readerPlace.keep();
    }

    if (list._oGrowingDelegate) {
      list._oGrowingDelegate.updateItems(reason);
    } else {
      this.start(reason);
      try {
        list._selection.follow(() => list.updateAggregation('items'));
      } finally {
        this.finish();
      }
    }
    list._busyState.awaitFirstRows();
    list._rowMenu.follow();
    list._swipe.follow();
    list._updateInvisibleGroupText();
    this._bSkippedInvalidationOnRebind = false;
  }

  _onBindingDataReceivedListener(event: Event): void {
    this._timers.restart('dataReceived', () => {
      // it may have been the answer to a former search
      if (!this._list._getItemsBinding()?.isReading()) {
        this._list._busyState.hide();
      }
    });
    this._list._oGrowingDelegate?._onBindingDataReceivedListener(!!event.getParameter('error'));
  }

  _getInfo(): UpdateInfo {
    return {
      reason: this._reason ?? '',
      actual: this._list._getRows().filter((row) => !row.isGroupHeader()).length,
      total: this._list.getMaxItemsCount(),
    };
  }

  _addVirtualItem(): void {
    const list = this._list;
    const { startIndex = 0, length, factory, model } = list.getBindingInfo('items') ?? {};
    const range = list.getGrowing() ? [0, list.getGrowingThreshold()] : [startIndex, length];
    const context = list._getItemsBinding()?.getContexts(range[0], range[1])[0];

    this._removeVirtualItem();
    if (context && factory) {
      const item = factory(list.getId('virtual'), context).setBindingContext(context, model);
      list.addAggregation('dependents', item, true);
      this._oVirtualItem = list.getDependents().at(-1);
    }
  }

  _removeVirtualItem(): void {
    this._oVirtualItem?.destroy(true);
    this._oVirtualItem = undefined;
  }
}
export default ListUpdates;
