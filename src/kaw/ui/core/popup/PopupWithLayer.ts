/** A modal popup covers everything below it, and keeps users from selecting text there. */
import assert from '../../../base/assert.ts';
import type { EventWith } from '../../../base/Event.ts';
import FocusHandler from '../FocusHandler.ts';
import type { Popup } from '../Popup.ts';
import BlockLayer, { type BlockLayerStateChange } from './BlockLayer.ts';
import { PopupWithFocus } from './PopupWithFocus.ts';
import userSelection from './userSelection.ts';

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
      this._updateListeners();
    }
    return this;
  }

  _showBlockLayer(): void {
    BlockLayer.add(this as unknown as Popup);
    this._setupUserSelection();
    // the popup around it takes care of the focus
    if (!this._sParentPopupId && !this._bFocusExtenderAdded) {
      FocusHandler.addFocusInfoExtender(this._extendFocusInfo, this);
      this._bFocusExtenderAdded = true;
    }
  }

  _hideBlockLayer(): void {
    BlockLayer.remove(this as unknown as Popup);
    this._restoreUserSelection();
    if (this._bFocusExtenderAdded) {
      FocusHandler.removeFocusInfoExtender(this._extendFocusInfo, this);
      this._bFocusExtenderAdded = false;
    }
  }

  _setupUserSelection(): void {
    userSelection.update();
  }

  _restoreUserSelection(): void {
    userSelection.update();
  }
}

export default PopupWithLayer;
