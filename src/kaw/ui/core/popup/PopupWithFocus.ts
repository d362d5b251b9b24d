/**
 * A modal popup keeps the focus inside, an auto-closing one closes when the focus leaves it. Its child
 * popups, extra content and external content count as inside.
 */
import assert from '../../../base/assert.ts';
import Log from '../../../base/Log.ts';
import uid from '../../../base/util/uid.ts';
import type { Event as FrameworkEvent } from '../../base/Event.ts';
import Device from '../../Device.ts';
import containsOrEquals from '../../dom/containsOrEquals.ts';
import Focusable from '../../dom/Focusable.ts';
import jQuery from '../../dom/jQuery.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import F6Navigation from '../../events/F6Navigation.ts';
import { Element as ControlElement, type EventDelegate, type FocusInfo } from '../Element.ts';
import BlockLayer from './BlockLayer.ts';
import ExternalContent from './ExternalContent.ts';
import focusTabChain, { type TabChainSettings } from './focusTabChain.ts';
import PopupMessages from './PopupMessages.ts';
import { PopupWithChildren } from './PopupWithChildren.ts';
import Reference from './Reference.ts';
import SavedFocus, { type PopupFocusInfo } from './SavedFocus.ts';
import Stacking from './Stacking.ts';

/** Something outside the content that counts as inside. */
interface ExtraContent {
  id: string;
  /** Looks after an element that is rendered anew. */
  delegate?: EventDelegate;
}

/** A focus info that is about to be applied to an element. */
interface FocusInfoExtension {
  info: FocusInfo;
  element: Element;
}

const COMPONENT = 'kaw.ui.core.Popup';
const PRESS = 'touchstart mousedown';
/** Where there is an on-screen keyboard, only these keep the focus from a modal popup. */
const INPUT = 'input, textarea, select';

export abstract class PopupWithFocus extends PopupWithChildren {
  _bModal = false;
  _bAutoClose = false;
  /** A press outside closes the popup, and not the loss of the focus. */
  touchEnabled = Device.support.touch && !Device.system.combi;
  /** Milliseconds, or the name of a speed. */
  _durations: { open: number | string; close: number | string } = { open: 'fast', close: 'fast' };

  _sInitialFocusId: string | null = null;
  _sNavigationMode: string | null = null;
  _aExtraContent: ExtraContent[] = [];
  /** What last lost the focus inside a modal popup. */
  oLastBlurredElement: HTMLElement | null = null;
  /** What had the focus before a modal popup opened. */
  _oPreviousFocus: PopupFocusInfo | undefined;
  /** Pending auto-close. */
  _sTimeoutId: number | undefined;

  /** Present while the popup listens to the focus. */
  fnEventHandler: ((event: Event) => void) | null = null;
  _fAutoCloseHandler = (event: any): void => this._onPress(event);
  _F6NavigationHandler = (event: any): void => this._navigate(event);

  static getCurrentFocusInfo(): PopupFocusInfo {
    return SavedFocus.getCurrent();
  }

  static applyFocusInfo(info?: PopupFocusInfo | null): void {
    SavedFocus.apply(info);
  }

  /** What matches the CSS selector counts as inside every popup. */
  static addExternalContent(selector: string): void {
    ExternalContent.add(selector);
  }

  static removeExternalContent(selector: string): void {
    ExternalContent.remove(selector);
  }

  getAutoClose(): boolean {
    return this._bAutoClose;
  }

  setAutoClose(autoClose: boolean): this {
    assert(typeof autoClose === 'boolean', 'bAutoClose must be boolean');
    this._bAutoClose = autoClose;
    this._updateListeners();
    return this;
  }

  /** With "SCOPE", the keys that lead to the next group of the page stay inside the popup. */
  setNavigationMode(mode: string): this {
    this._sNavigationMode = mode;
    return this;
  }

  /** Id of the control or element that takes the focus when the popup has opened. */
  setInitialFocusId(id: string | null): this {
    this._sInitialFocusId = id;
    return this;
  }

  /** Elements of the framework or the document, or ids, that count as inside. */
  setExtraContent(content: (ControlElement | Element | string)[]): this {
    assert(
      Array.isArray(content),
      'Extra popup content must be an array which contains either kaw.ui.core.Element, DOM Element or an ID',
    );
    for (const item of content) {
      const id = getExtraId(item);
      if (this._aChildPopups.includes(id)) {
        continue;
      }
      this.addChildPopup(id);
      this._listenToBlur(document.getElementById(id));
      if (item instanceof ControlElement) {
        const onAfterRendering = () => this._listenToBlur(item.getDomRef());
        const delegate = { canSkipRendering: true, onAfterRendering };
        item.addDelegate(delegate);
        this._aExtraContent.push({ id, delegate });
      } else {
        this._aExtraContent.push({ id });
      }
    }
    return this;
  }

  /** Sends the focus on that has reached one of the outer ends of a dialog. */
  focusTabChain(settings: TabChainSettings): void {
    focusTabChain(settings);
  }

  /** Whether an element counts as inside. */
  _contains(element: Element | null | undefined): boolean {
    const root = this._getContentRoot();
    if (!root || !Reference.isElement(element)) {
      return false;
    }
    return (
      root.contains(element) ||
      this.getChildPopups().some(
        (id) =>
          containsOrEquals(document.getElementById(id), element) ||
          PopupMessages.send('contains', id, { domRef: element }).contains,
      ) ||
      ExternalContent.contains(element)
    );
  }

  // events

  /** Brings the listeners in line with what the popup is now. */
  _updateListeners(): void {
    jQuery(document).off(PRESS, this._fAutoCloseHandler);
    if (!this._isShown()) {
      return;
    }
    if (this._bModal || this._bAutoClose) {
      this._addFocusEventListeners();
    }
    if (this.touchEnabled && this._bAutoClose && !this._bModal) {
      jQuery(document).on(PRESS, this._fAutoCloseHandler);
    }
  }

  _addFocusEventListeners(): void {
    this.fnEventHandler ??= (event) => this.onFocusEvent(event);
    // only a look-up: this runs after each rendering, also one that has left no root in the page
    const root = this._$(false, true)[0];
    if (root) {
      document.addEventListener('focus', this.fnEventHandler, true);
      this._listenToBlur(root);
      for (const id of this._aChildPopups) {
        this._listenToBlur(document.getElementById(id));
      }
    }
  }

  _listenToBlur(element: Element | null): void {
    if (this.fnEventHandler) {
      element?.addEventListener('blur', this.fnEventHandler, true);
    }
  }

  /** Child popups are closed, too. */
  _removeFocusEventListeners(): void {
    const handler = this.fnEventHandler;
    if (handler) {
      document.removeEventListener('focus', handler, true);
      const children = this._aChildPopups.map((id) => document.getElementById(id));
      for (const element of [this._getContentRoot(), ...children]) {
        element?.removeEventListener('blur', handler, true);
      }
    }
    this._closeChildPopups();
    this.fnEventHandler = null;
  }

  /** Takes an event of the document, or the message of a child popup that hands on its own. */
  onFocusEvent(eventOrChannelId: Event | string, eventId?: string, handedOn?: Event): void {
    const isMessage = eventId === PopupMessages.eventIdOf('onFocusEvent', this._sPopupId);
    const event = (isMessage ? handedOn : eventOrChannelId) as Event;
    if (event.type === 'focus' || event.type === 'activate') {
      this._onFocus(event.target as HTMLElement);
    } else {
      this._onBlur(event);
    }
  }

  _onFocus(target: HTMLElement): void {
    const root = this._$()[0];
    if (!root) {
      return;
    }
    const isInside = this._contains(target);
    Log.debug(`focus event on ${target.id}, contains: ${isInside}`, null, COMPONENT);

    if (this._bModal && !isInside) {
      if (this._isTopModal() && (Device.system.desktop || target.matches?.(INPUT))) {
        this._takeFocusBack(root);
      }
    } else if (this._bAutoClose && isInside) {
      this._cancelAutoClose();
    }
  }

  _isTopModal(): boolean {
    return (BlockLayer.getTopPopup() as unknown) === this;
  }

  _takeFocusBack(root: HTMLElement): void {
    if (!this.oLastBlurredElement) {
      root.focus();
      return;
    }
    setTimeout(() => {
      const element = this.oLastBlurredElement;
      if (element && this._isTopModal()) {
        // it may have gone, or belong to a child popup that has closed
        (Focusable.isFocusable(element) ? element : root).focus();
      }
    }, 0);
  }

  _onBlur(event: Event): void {
    const target = event.target as HTMLElement;
    Log.debug(`blur event on ${target.id}`, null, COMPONENT);
    if (this._bModal) {
      this.oLastBlurredElement = target;
      return;
    }
    if (!this._bAutoClose || this.touchEnabled || this._sTimeoutId || !this._isShown()) {
      return;
    }
    // The window has lost the focus, or a child popup has lost it to this one.
    const { activeElement } = document;
    if (target !== activeElement && !this._contains(activeElement)) {
      this._startAutoClose(event);
    }
  }

  _startAutoClose(event: Event): void {
    const { close } = this._durations;
    const duration = typeof close === 'number' ? close : 0;
    this._sTimeoutId = window.setTimeout(() => {
      this._sTimeoutId = undefined;
      this.close(duration);
      if (this._sParentPopupId) {
        PopupMessages.send('onFocusEvent', this._sParentPopupId, event);
      }
    }, duration);
  }

  _cancelAutoClose(): void {
    clearTimeout(this._sTimeoutId);
    this._sTimeoutId = undefined;
  }

  _onPress(event: ControlEvent): void {
    const isIgnored = event.isMarked('cancelAutoClose') || event.isMarked('delayedMouseEvent');
    // what its own handler has removed from the page was perhaps inside
    if (!isIgnored && event.target.isConnected && !this._contains(event.target)) {
      this.close();
    }
  }

  _navigate(event: ControlEvent): void {
    const scope = this._sNavigationMode === 'SCOPE' ? this._getContentRoot() : null;
    F6Navigation.handleF6GroupNavigation(event, { scope });
  }

  // the focus before, after and meanwhile

  /** What takes the focus when the popup has opened. */
  _getDomRefToFocus(): HTMLElement | null {
    if (!this._shouldGetFocusAfterOpen()) {
      return null;
    }
    const id = this._sInitialFocusId;
    return (
      ControlElement.getElementById(id)?.getFocusDomRef() ??
      (id ? document.getElementById(id) : null) ??
      Focusable.firstFocusableDomRef(this._getContentRoot())
    );
  }

  _shouldGetFocusAfterOpen(): boolean {
    return this._bModal || this._bAutoClose || !!this._sInitialFocusId;
  }

  _takeFocus(): void {
    if (!containsOrEquals(this._getContentRoot(), document.activeElement)) {
      this._getDomRefToFocus()?.focus({ preventScroll: true });
    }
  }

  /**
   * Ends the watch over the focus. A modal popup gives it back to where it was before; if a popup that
   * was opened from this one has it by now, that one will do so.
   */
  _releaseFocus(): void {
    const { activeElement } = document;
    const isFree = !activeElement || activeElement === document.body;
    const hasFocus = isFree || this._contains(activeElement);
    const previous = this._oPreviousFocus;
    const heirs = [...Stacking.openPopups].filter(
      ({ _oPreviousFocus }) =>
        _oPreviousFocus && this._contains(SavedFocus.getElement(_oPreviousFocus)),
    );

    this._removeFocusEventListeners();
    this._oPreviousFocus = undefined;
    this.oLastBlurredElement = null;
    if (this._bModal && hasFocus) {
      SavedFocus.apply(previous);
    }
    for (const heir of heirs) {
      heir._oPreviousFocus = previous;
    }
  }

  /** Lets the focus come back into the popup without scrolling, when something is rendered anew. */
  _extendFocusInfo(
    event: FrameworkEvent | FocusInfoExtension,
    shared?: { info: FocusInfo },
  ): boolean {
    const extension = shared
      ? { info: shared.info, element: (event as FrameworkEvent).getParameter('domRef') }
      : (event as FocusInfoExtension);
    if (containsOrEquals(this._getContentRoot(), extension.element)) {
      extension.info.preventScroll = true;
      return true;
    }
    return this.getChildPopups().some(
      (id) => PopupMessages.send('extendFocusInfo', id, { ...extension }).extended,
    );
  }
}

function getExtraId(item: ControlElement | Element | string): string {
  if (typeof item === 'string') {
    return item;
  }
  if (item instanceof ControlElement) {
    return item.getId();
  }
  item.id ||= uid();
  return item.id;
}

export default PopupWithFocus;
