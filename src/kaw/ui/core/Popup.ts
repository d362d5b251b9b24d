/**
 * Shows one piece of content above the page. Dialogs, popovers, menus and hints all open through a
 * popup. What it knows of its content, place, relatives, focus and layer stands in its base classes,
 * one concern each; here is how it opens and closes.
 */
import assert from '../../base/assert.ts';
import Log from '../../base/Log.ts';
import { declareClass } from '../base/declareClass.ts';
import { Element as ControlElement } from './Element.ts';
import PopupOpenState from './PopupOpenState.ts';
import type PopupPosition from './popup/PopupPosition.ts';
import type { PopupContent } from './popup/PopupWithContent.ts';
import { PopupWithLayer } from './popup/PopupWithLayer.ts';
import type { FollowOf } from './popup/PopupWithPosition.ts';
import type { PopupReference } from './popup/Reference.ts';
import SavedFocus from './popup/SavedFocus.ts';
import ShieldLayers from './popup/ShieldLayers.ts';
import Stacking from './popup/Stacking.ts';
import StaticArea from './StaticArea.ts';
import type { UIArea } from './UIArea.ts';

/** Moves the content root into sight, or out of it, and calls `done` once at the end. */
export type PopupAnimation = (
  $root: JQuery<HTMLElement>,
  duration: number | string,
  done: () => void,
) => void;

const COMPONENT = 'kaw.ui.core.Popup';

const fade: Record<'open' | 'close', PopupAnimation> = {
  open: ($root, duration, done) => $root.stop(true, true).hide().fadeIn(duration, done),
  close: ($root, duration, done) => $root.stop(true, true).fadeOut(duration, done),
};

export class Popup extends PopupWithLayer {
  static {
    declareClass(this, 'kaw.ui.core.Popup', {
      metadata: {
        library: 'kaw.ui.core',
        events: {
          /** Opening has been completed. */
          opened: {},
          /** Closing has been completed. */
          closed: {},
        },
      },
    });
  }

  /** While this is set no popup closes, so that one can look into them. */
  static _autoCloseDebug = false;

  /** Read by the content, which may stay as it is when nothing in it has changed. */
  canSkipRendering = true;
  /** When the popup closes, the press that follows moves the focus nowhere. */
  preventBrowserFocus = false;
  _bShadow: boolean;
  _hideTopShield: (() => void) | undefined;
  _hideBottomShield: (() => void) | undefined;
  _animations: { open?: PopupAnimation; close?: PopupAnimation } = {};
  /** Changes whenever opening or closing starts or ends. */
  _iTransition = 0;

  constructor(
    content: PopupContent | null = null,
    modal = false,
    shadow = false,
    autoClose = false,
  ) {
    super();
    this.oContent = content;
    this._bModal = modal;
    this._bShadow = shadow;
    this._bAutoClose = autoClose;
  }

  override setContent(content: PopupContent | null): this {
    if (content !== this.oContent) {
      this._unwatchContent();
    }
    return super.setContent(content);
  }

  setShadow(shadow: boolean): this {
    this._bShadow = shadow;
    this._$(false, true).toggleClass('kawUiShd', shadow);
    return this;
  }

  /** Null leaves an animation as it is. */
  setAnimations(open: PopupAnimation | null, close: PopupAnimation | null): this {
    assert(open === null || typeof open === 'function', 'fnOpen must be a function');
    assert(close === null || typeof close === 'function', 'fnClose must be a function');
    if (typeof open === 'function') {
      this._animations.open = open;
    }
    if (typeof close === 'function') {
      this._animations.close = close;
    }
    return this;
  }

  /** In milliseconds. What is absent or negative leaves a duration as it is. */
  setDurations(open?: number | null, close?: number | null): this {
    assert(isEmptyOrInteger(open), 'iOpenDuration must be null or an integer');
    assert(isEmptyOrInteger(close), 'iCloseDuration must be null or an integer');
    this._durations.open = getDuration(open, this._durations.open);
    this._durations.close = getDuration(close, this._durations.close);
    return this;
  }

  /** Whether no other open popup lies above this one. */
  isTopmost(): boolean {
    return Stacking.isTopmost(this);
  }

  /**
   * Opens a closed popup, with a duration of 0 at once. Without a position, the one that was set
   * counts. "opened" is fired unless the popup closes before.
   */
  open(
    duration?: number | null,
    my?: string | null,
    at?: PopupPosition['at'] | null,
    of?: PopupReference,
    offset?: string | null,
    collision?: string | null,
    followOf?: FollowOf,
  ): void {
    if (this.eOpenState !== PopupOpenState.CLOSED) {
      return;
    }
    if (followOf !== undefined) {
      this.setFollowOf(followOf);
    }
    if (my || at || of || offset || collision) {
      this.setPosition(my ?? this._oDefaultPosition.my, at, of, offset, collision);
    }

    const area = getStaticUIArea();
    this._oPreviousFocus = this._bModal ? SavedFocus.getCurrent() : undefined;
    this.eOpenState = PopupOpenState.OPENING;
    Stacking.openPopups.add(this);
    this._attachContent(area);
    this._iZIndex = Stacking.getNextZIndex();
    this._showContent();
    if (!this._isShown()) {
      return;
    }

    this._joinFamily();
    if (this._bModal) {
      this._showBlockLayer();
    }
    this._setupUserSelection();
    this._updateListeners();
    this._duringOpen();
    this._animate('open', getDuration(duration, this._durations.open), () => this._opened());
  }

  override close(duration?: number): void {
    if (Popup._autoCloseDebug) {
      return;
    }
    this._cancelAutoClose();
    assert(isEmptyOrInteger(duration), 'iDuration must be empty or an integer');
    if (!this._isShown()) {
      return;
    }

    this.eOpenState = PopupOpenState.CLOSING;
    this._stopFollowing();
    this._stopAwaitingSize();
    this._detachContent();
    this._releaseFocus();
    this._unwatchContent();
    const $root = this._$(false, true);
    $root.off('keydown', this._F6NavigationHandler);
    this._leaveFamily();
    if (this._bModal && this.preventBrowserFocus) {
      $root.one('mousedown', preventDefault);
    }
    this._duringClose();
    this._animate('close', getDuration(duration, this._durations.close), () => this._closed());
  }

  /** Closes at once and lets go of the content, which stays alive. */
  override destroy(): void {
    this.close(0);
    // an animation may have been under way
    this._closed();
    this._hideTopShield?.();
    this._hideBottomShield?.();
    this.setContent(null);
    this.setFollowOf(null);
    for (const { id, delegate } of this._aExtraContent) {
      ControlElement.getElementById(id)?.removeDelegate(delegate);
    }
    this._aExtraContent = [];
    super.destroy();
  }

  /** Renders the content, whatever has changed since the last time, and puts it in its place. */
  _showContent(): void {
    try {
      this._$(true).addClass('kawUiPopupInitial');
    } catch (error) {
      this.close(0);
      throw error;
    }
    // the content may have closed the popup
    if (!this._isShown()) {
      return;
    }
    if (this.oContent instanceof ControlElement) {
      this.oContent.addDelegate(this);
    }
    this._styleRoot();
    // content that shows nothing yet is placed when it does
    this._oLastPosition = this._oPosition;
    this._applyPosition(this._oPosition);
  }

  _unwatchContent(): void {
    if (this.oContent instanceof ControlElement) {
      this.oContent.removeDelegate(this);
    }
  }

  /** Called as a delegate of the content. */
  onBeforeRendering(): void {
    if (this.isOpen() && (this._bModal || this._bAutoClose)) {
      this._removeFocusEventListeners();
    }
    this._$(false, true).off('keydown', this._F6NavigationHandler);
  }

  /** The content root may be another element now, and has lost all that the popup wrote. */
  onAfterRendering(): void {
    this._styleRoot();
    this._clearSelection();
    this._setupUserSelection();
    const $root = this._$(false, true);
    const position = this._oLastPosition;
    if (position && $root[0] && !isPlaced($root[0])) {
      Log.debug(
        `reposition popup content ${$root[0].id} at ${JSON.stringify(position.at)}`,
        null,
        COMPONENT,
      );
      this._applyPosition(position);
    }
    this._updateListeners();
    if (this.eOpenState === PopupOpenState.OPEN) {
      $root.on('keydown', this._F6NavigationHandler);
    }
  }

  _styleRoot(): void {
    const root = this._$(false, true)[0];
    if (root) {
      root.classList.toggle('kawUiShd', this._bShadow);
      const display = root.style.display === 'none' ? '' : root.style.display;
      const zIndex = String(this._iZIndex);
      Object.assign(root.style, { display, position: 'absolute', visibility: 'visible', zIndex });
    }
  }

  _animate(way: 'open' | 'close', duration: number | string, done: () => void): void {
    this._iTransition += 1;
    const transition = this._iTransition;
    const $root = this._$(false, true);
    if (duration === 0 || $root.length === 0) {
      done();
      return;
    }
    const animation = this._animations[way] ?? fade[way];
    animation($root, duration, () => {
      // an animation that was overtaken says nothing about the one that runs now
      if (transition === this._iTransition) {
        done();
      }
    });
  }

  /** The end of opening, unless the popup has been closed meanwhile. */
  _opened(): void {
    if (this.eOpenState !== PopupOpenState.OPENING) {
      return;
    }
    this.bOpen = true;
    this._$(false, true).removeClass('kawUiPopupInitial');
    this._takeFocus();
    // who hears of the focus may have closed the popup
    if (!this._isShown()) {
      return;
    }
    this._$(false, true).on('keydown', this._F6NavigationHandler);
    this._startFollowing();
    this.eOpenState = PopupOpenState.OPEN;
    this.fireOpened();
  }

  /** The touch that has opened the popup must not press something in it. */
  _duringOpen(): void {
    if (this._needsShield()) {
      this._hideTopShield = ShieldLayers.show(this._iZIndex + 1);
    }
  }

  /** The touch that has closed the popup must not press something below it. */
  _duringClose(): void {
    this._updateListeners();
    this._hideTopShield?.();
    if (this._needsShield()) {
      this._hideBottomShield = ShieldLayers.show(this._iZIndex - 1);
    }
  }

  /** Others, such as hints, come and go beside what users touch. */
  _needsShield(): boolean {
    return this.touchEnabled && (this._bModal || this._bAutoClose);
  }

  /** The end of closing. */
  _closed(): void {
    if (this.eOpenState !== PopupOpenState.CLOSING) {
      return;
    }
    // hiding the content completes an animation that is still under way
    this._iTransition += 1;
    Stacking.openPopups.delete(this);
    this._$(false, true).off('mousedown', preventDefault);
    this._hideContent();
    if (this._bModal) {
      this._hideBlockLayer();
    }
    this._restoreUserSelection();
    this.bOpen = false;
    this.eOpenState = PopupOpenState.CLOSED;
    this.fireClosed();
  }
}

function getStaticUIArea(): UIArea {
  try {
    return StaticArea.getUIArea();
  } catch (error) {
    Log.error('The static UI area is not available', error, COMPONENT);
    throw new Error('Popup cannot be opened because static UIArea cannot be determined.');
  }
}

/** What is given, else the popup's own duration. */
function getDuration(given: number | null | undefined, own: number | string): number | string {
  return typeof given === 'number' && given >= 0 ? given : own;
}

function preventDefault(event: JQuery.Event): void {
  event.preventDefault();
}

function isEmptyOrInteger(value: unknown): boolean {
  return value === undefined || value === null || Number.isInteger(value);
}

/** Whether one of the sides has a place. */
function isPlaced({ style }: HTMLElement): boolean {
  return [style.left, style.right, style.top, style.bottom].some(
    (value) => value !== '' && value !== 'auto',
  );
}

export default Popup;
