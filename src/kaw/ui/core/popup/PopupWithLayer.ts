/**
 * A modal popup covers everything below it, and keeps users from selecting text there: only that in
 * the topmost one, in popups above it and in external content can be selected.
 */
import assert from '../../../base/assert.ts';
import type { EventWith } from '../../../base/Event.ts';
import jQuery from '../../dom/jQuery.ts';
import FocusHandler from '../FocusHandler.ts';
import type { Popup } from '../Popup.ts';
import BlockLayer, { type BlockLayerStateChange } from './BlockLayer.ts';
import ExternalContent from './ExternalContent.ts';
import { PopupWithFocus } from './PopupWithFocus.ts';
import Stacking from './Stacking.ts';

const SELECTABLE = 'kawUiUserSelectable';
const NOT_SELECTABLE = 'kawUiUserNotSelectable';

type LayerListener = (event: EventWith<BlockLayerStateChange>) => void;

export abstract class PopupWithLayer extends PopupWithFocus {
  /** The open modal popups; the last one lies on top. */
  static blStack = BlockLayer.stack;

  /** Extra style classes of the layer while this popup is the topmost modal one. */
  _sModalCSSClass = '';
  _bFocusExtenderAdded = false;

  /** When the layer comes or goes, the callback gets an event with `visible` and `zIndex`. */
  static attachBlockLayerStateChange(callback: LayerListener): void {
    BlockLayer.events.attachEvent('change', callback);
  }

  static detachBlockLayerStateChange(callback: LayerListener): void {
    BlockLayer.events.detachEvent('change', callback);
  }

  getModal(): boolean {
    return this._bModal;
  }

  setModal(modal: boolean, modalCSSClass?: string): this {
    assert(typeof modal === 'boolean', 'bModal must be boolean');
    assert(
      !modalCSSClass || typeof modalCSSClass === 'string',
      'sModalCSSClass must be empty or a string',
    );
    const hasChanged = this._bModal !== modal;
    this._bModal = modal;
    this._sModalCSSClass = modalCSSClass ?? '';

    if (hasChanged && this.isOpen()) {
      if (modal) {
        this._showBlockLayer();
      } else {
        this._hideBlockLayer();
      }
      this._setupUserSelection();
      this._updateListeners();
    } else {
      BlockLayer.refresh(this as unknown as Popup);
    }
    return this;
  }

  _showBlockLayer(): void {
    BlockLayer.add(this as unknown as Popup);
    this._clearSelection();
    // the popup around it takes care of the focus
    if (!this._sParentPopupId && !this._bFocusExtenderAdded) {
      FocusHandler.addFocusInfoExtender(this._extendFocusInfo, this);
      this._bFocusExtenderAdded = true;
    }
  }

  _hideBlockLayer(): void {
    BlockLayer.remove(this as unknown as Popup);
    this._clearSelection();
    if (this._bFocusExtenderAdded) {
      FocusHandler.removeFocusInfoExtender(this._extendFocusInfo, this);
      this._bFocusExtenderAdded = false;
    }
  }

  /** Marks the page as the open popups want it. */
  _setupUserSelection(): void {
    const top = BlockLayer.getTopPopup();
    this._markAsNotUserSelectable(jQuery(document.documentElement), !!top);
    this._markExternalContentAsUserSelectable(!!top);
    for (const popup of Stacking.openPopups) {
      if (top && popup._iZIndex < top._iZIndex) {
        this._markAsNotUserSelectable(popup._$(false, true), true);
      } else {
        this._markAsUserSelectable(popup._$(false, true), !!top);
      }
    }
  }

  _restoreUserSelection(): void {
    this._markAsUserSelectable(this._$(false, true), false);
    this._setupUserSelection();
  }

  _clearSelection(): void {
    document.getSelection()?.removeAllRanges();
  }

  /** Without the flag, the elements are like what is around them. */
  _markAsUserSelectable($elements: JQuery, flag: boolean): void {
    $elements.removeClass(NOT_SELECTABLE).toggleClass(SELECTABLE, flag);
  }

  _markAsNotUserSelectable($elements: JQuery, flag: boolean): void {
    $elements.removeClass(SELECTABLE).toggleClass(NOT_SELECTABLE, flag);
  }

  _markExternalContentAsUserSelectable(flag: boolean): void {
    this._markAsUserSelectable(jQuery(ExternalContent.getElements()), flag);
  }
}

export default PopupWithLayer;
