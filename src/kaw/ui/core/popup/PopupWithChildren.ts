/**
 * Popups that open from inside another popup are its children: they count as part of it, close with
 * it and stay above it.
 */
import type { Popup } from '../Popup.ts';
import BlockLayer from './BlockLayer.ts';
import PopupMessages from './PopupMessages.ts';
import { PopupWithPosition } from './PopupWithPosition.ts';
import Reference from './Reference.ts';
import Stacking from './Stacking.ts';

export abstract class PopupWithChildren extends PopupWithPosition {
  _iZIndex = 0;
  /** Ids of elements of the document, and popup ids. */
  _aChildPopups: string[] = [];
  /** The popup from which this one was opened. */
  _sParentPopupId: string | undefined;
  _bEventBusEventsRegistered = false;
  _endMessages: (() => void) | undefined;

  static getNextZIndex(): number {
    return Stacking.getNextZIndex();
  }

  getChildPopups(): string[] {
    return [...this._aChildPopups];
  }

  addChildPopup(id: string): this {
    if (!this._aChildPopups.includes(id)) {
      this._aChildPopups.push(id);
    }
    return this;
  }

  removeChildPopup(id: string): this {
    this._aChildPopups = this._aChildPopups.filter((other) => other !== id);
    return this;
  }

  /** Brings the popup to the front, with everything that belongs to it: parents first. */
  _increaseMyZIndex(
    _channelId?: string,
    eventId?: string,
    data?: { isFromParentPopup?: boolean; type?: string },
  ): void {
    const isPress = data?.type === 'mousedown';
    if (!isPress && !data?.isFromParentPopup && this._sParentPopupId) {
      PopupMessages.send('increaseZIndex', this._sParentPopupId, { isFromParentPopup: false });
      return;
    }

    this._iZIndex = Stacking.getNextZIndex();
    this._$(false, true).css('z-index', this._iZIndex);
    BlockLayer.refresh(this as unknown as Popup);
    if ((data && !isPress) || eventId === 'mousedown') {
      for (const id of this.getChildPopups()) {
        PopupMessages.send('increaseZIndex', id, { isFromParentPopup: true });
      }
    }
  }

  /** Answers messages from now on, and joins the popup around the reference. */
  _joinFamily(): void {
    this._endMessages = PopupMessages.listen(this as unknown as Popup);
    this._bEventBusEventsRegistered = true;

    const parentId = Reference.getParentPopupId(this._oLastPosition!.of);
    this._sParentPopupId = parentId === this._sPopupId ? undefined : parentId;
    if (this._sParentPopupId) {
      PopupMessages.send('addChildPopups', this._sParentPopupId, { ids: this._getOwnIds() });
    }
  }

  _leaveFamily(): void {
    this._endMessages?.();
    this._endMessages = undefined;
    this._bEventBusEventsRegistered = false;

    if (this._sParentPopupId) {
      PopupMessages.send('removeChildPopups', this._sParentPopupId, { ids: this._getOwnIds() });
    }
  }

  _closeChildPopups(): void {
    for (const id of this.getChildPopups()) {
      PopupMessages.send('closePopup', id);
    }
  }

  _getOwnIds(): string[] {
    const content = this.oContent;
    const contentId = Reference.isElement(content) ? content.id : content?.getId();
    return contentId ? [contentId, this._sPopupId] : [this._sPopupId];
  }
}

export default PopupWithChildren;
