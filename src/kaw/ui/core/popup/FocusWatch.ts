/**
 * Watches the focus while a popup is open: a modal popup keeps it inside, an auto-closing one closes
 * when it leaves, or when the user presses outside.
 */
import Log from '../../../base/Log.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import Device from '../../Device.ts';
import containsOrEquals from '../../dom/containsOrEquals.ts';
import Focusable from '../../dom/Focusable.ts';
import jQuery from '../../dom/jQuery.ts';
import type { ControlEvent, WrappedEvent } from '../../events/ControlEvent.ts';
import { Element as ControlElement } from '../Element.ts';
import type { Popup } from '../Popup.ts';
import BlockLayer from './BlockLayer.ts';
import type PopupFamily from './PopupFamily.ts';
import PopupMessages from './PopupMessages.ts';
import SavedFocus, { type PopupFocusInfo } from './SavedFocus.ts';
import Stacking from './Stacking.ts';

const PRESS = 'touchstart mousedown';
/** Where there is an on-screen keyboard, only these keep the focus from a modal popup. */
const INPUT = 'input, textarea, select';

export class FocusWatch {
  /** Id of the control or element that takes the focus when the popup has opened. */
  initialId: string | null = null;

  private readonly _popup: Popup;
  private readonly _family: PopupFamily;
  /** What last lost the focus inside a modal popup. */
  private _lastBlurred: HTMLElement | null = null;
  private _autoCloseTimer: number | undefined;
  /** Present while the popup listens to the focus. */
  private _listener: ((event: Event) => void) | undefined;
  private readonly _closeOnPress = (event: WrappedEvent): void => this._onPress(event);
  private readonly _keepBelow = (event: InputEvent): void => this._onBeforeInput(event);

  constructor(popup: Popup, family: PopupFamily) {
    this._popup = popup;
    this._family = family;
  }

  /** The user has turned to something else, and the popup is about to close for it. */
  get isLeft(): boolean {
    return this._autoCloseTimer !== undefined;
  }

  /** Hints and toasts want none. */
  get wantsFocus(): boolean {
    return this._popup._bModal || this._popup._bAutoClose || !!this.initialId;
  }

  /** Leaves it where it is when it is inside already, or when the user was faster than the popup. */
  takeFocus(): void {
    const root = this._popup._root.get();

    if (this.wantsFocus && !this.isLeft && !containsOrEquals(root, document.activeElement)) {
      const element =
        ControlElement.getElementById(this.initialId)?.getFocusDomRef() ??
        (this.initialId ? document.getElementById(this.initialId) : null) ??
        Focusable.firstFocusableDomRef(root);
      element?.focus({ preventScroll: true });
    }
  }

  /** Brings the listeners in line with what the popup is now. */
  update(): void {
    const { _bModal: isModal, _bAutoClose: closes, touchEnabled } = this._popup;

    jQuery(document).off(PRESS, this._closeOnPress);
    if (!this._popup._isShown()) {
      return;
    }
    if (isModal || closes) {
      this._listen();
    }
    if (touchEnabled && closes && !isModal) {
      jQuery(document).on(PRESS, this._closeOnPress);
    }
  }

  private _listen(): void {
    this._listener ??= (event) => this._popup.onFocusEvent(event);
    // this runs after each rendering, also one that has left no root in the page
    const root = this._popup._root.get();
    if (root) {
      document.addEventListener('focus', this._listener, true);
      document.addEventListener('beforeinput', this._keepBelow, true);
      [root, ...this._family.getExtraElements()].forEach(this.listenToBlur, this);
    }
  }

  listenToBlur(element: Element | null): void {
    if (this._listener) {
      element?.addEventListener('blur', this._listener, true);
    }
  }

  /** While the content is rendered. Child popups stay open: somebody may be typing there. */
  pause(): void {
    const listener = this._listener;
    if (listener) {
      document.removeEventListener('focus', listener, true);
      document.removeEventListener('beforeinput', this._keepBelow, true);
      for (const element of [this._popup._root.get(), ...this._family.getExtraElements()]) {
        element?.removeEventListener('blur', listener, true);
      }
    }
    this._listener = undefined;
  }

  onFocus(target: HTMLElement): void {
    const root = this._popup._root.getRendered();
    if (!root) {
      return;
    }
    const isInside = this._popup._contains(target);
    Log.debug(`focus event on ${target.id}, contains: ${isInside}`, null, 'kaw.ui.core.Popup');

    if (this._popup._bModal && !isInside) {
      if (this._isTopModal() && (Device.system.desktop || target.matches?.(INPUT))) {
        this._takeBack(root);
      }
    } else if (this._popup._bAutoClose && isInside) {
      this.cancelAutoClose();
    }
  }

  /** Once all that was typed in a popup is taken back, the browser's "Undo" goes on in the fields below it. */
  private _onBeforeInput(event: InputEvent): void {
    const root = this._popup._root.get();
    const isBelow =
      root?.contains(document.activeElement) && !root.contains(event.target as Element);
    if (isBelow && event.inputType.startsWith('history')) {
      event.preventDefault();
    }
  }

  /** One that is closing keeps its layer for a moment, but no longer the focus. */
  private _isTopModal(): boolean {
    return this._popup._isShown() && BlockLayer.getTopPopup() === this._popup;
  }

  private _takeBack(root: HTMLElement): void {
    if (!this._lastBlurred) {
      root.focus();
      return;
    }
    setTimeout(() => {
      // it may have come back by itself, as where several dialogs open at once
      if (this._isTopModal() && !this._popup._contains(document.activeElement)) {
        this.resume();
      }
    }, 0);
  }

  /** Gives the focus back to what had it last in here. */
  resume(): void {
    const element = this._lastBlurred;
    // it may have gone, or belong to a child popup that has closed
    const isThere = element && Focusable.isFocusable(element);
    (isThere ? element : this._popup._root.get())?.focus({ preventScroll: true });
  }

  onBlur(event: Event): void {
    const popup = this._popup;
    const target = event.target as HTMLElement;

    Log.debug(`blur event on ${target.id}`, null, 'kaw.ui.core.Popup');
    if (popup._bModal) {
      this._lastBlurred = target;
      return;
    }
    if (!popup._bAutoClose || popup.touchEnabled || this._autoCloseTimer || !popup._isShown()) {
      return;
    }
    // the press that opens a popup may go on and move the focus, which the popup takes again when it has opened
    if (!popup.bOpen && containsOrEquals(popup._root.get(), target)) {
      return;
    }
    // The window has lost the focus, or a child popup has lost it to this one.
    const { activeElement } = document;
    if (target !== activeElement && !popup._contains(activeElement)) {
      this._startAutoClose(event);
    }
  }

  private _startAutoClose(event: Event): void {
    const { close } = this._popup._animations.durations;
    const duration = typeof close === 'number' ? close : 0;

    this._autoCloseTimer = window.setTimeout(() => {
      this._autoCloseTimer = undefined;
      this._popup.close(duration);
      if (this._family.parentId) {
        PopupMessages.send('onFocusEvent', this._family.parentId, event);
      }
    }, duration);
  }

  cancelAutoClose(): void {
    clearTimeout(this._autoCloseTimer);
    this._autoCloseTimer = undefined;
  }

  private _onPress(event: ControlEvent): void {
    const { target } = event;
    const isIgnored = event.isMarked('cancelAutoClose') || event.isMarked('delayedMouseEvent');
    // what its own handler has removed from the page was perhaps inside
    if (!isIgnored && target.isConnected && !this._popup._contains(target) && !this._owns(target)) {
      this._popup._closeByPress();
    }
  }

  /** On phones, the picker of a field in here, or in a child popup, is a dialog that fills the screen. */
  private _owns(target: Element): boolean {
    let owner: ManagedObject | null | undefined = ControlElement.closestTo(target);
    for (; owner; owner = owner.getParent()) {
      if (owner instanceof ControlElement && this._popup._contains(owner.getDomRef())) {
        return true;
      }
    }
    return false;
  }

  /**
   * Ends the watch. The focus goes back to where it was before, from a modal popup and from any other
   * that closes with the focus inside, as when its opener scrolls out of sight. If a popup that was
   * opened from this one has it by now, that one will do so.
   */
  end(): void {
    const popup = this._popup;
    const { activeElement } = document;
    const isFree = !activeElement || activeElement === document.body;
    const hasFocus = popup._bModal
      ? isFree || popup._contains(activeElement)
      : containsOrEquals(popup._root.get(), activeElement);
    const previous = popup._oPreviousFocus;
    const heirs = [...Stacking.openPopups].filter(
      ({ _oPreviousFocus }) =>
        _oPreviousFocus && popup._contains(SavedFocus.getElement(_oPreviousFocus)),
    );

    this.pause();
    this._family.closeChildren();
    popup._oPreviousFocus = undefined;
    this._lastBlurred = null;
    if (hasFocus) {
      this._giveBack(previous);
    }
    for (const heir of heirs) {
      heir._oPreviousFocus = previous;
    }
  }

  /** Where several modal popups have opened at once, the page is out of reach until the last has closed. */
  private _giveBack(previous: PopupFocusInfo | undefined): void {
    const others = BlockLayer.stack.filter(({ popup }) => popup._isShown());
    const next = others.at(-1)?.popup;
    if (previous && next && !next._contains(SavedFocus.getElement(previous))) {
      next._focusWatch.resume();
    } else {
      SavedFocus.apply(previous);
    }
    // what had it before may have gone since
    if (previous && containsOrEquals(this._popup._root.get(), document.activeElement)) {
      this._family.getParent()?._focusWatch.resume();
    }
  }
}

export default FocusWatch;
