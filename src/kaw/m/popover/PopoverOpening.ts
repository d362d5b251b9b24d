/** How a popover opens and closes: its events, its listeners, and where the focus goes. */
import Log from '../../base/Log.ts';
import { Element as ControlElement } from '../../ui/core/Element.ts';
import FocusHandler from '../../ui/core/FocusHandler.ts';
import { Popup } from '../../ui/core/Popup.ts';
import Reference from '../../ui/core/popup/Reference.ts';
import type { PopupFocusInfo } from '../../ui/core/popup/SavedFocus.ts';
import Device from '../../ui/Device.ts';
import isDisplayed from '../../ui/dom/isDisplayed.ts';
import isScrolledOut from '../../ui/dom/isScrolledOut.ts';
import jQuery from '../../ui/dom/jQuery.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import type { Opener, Popover } from '../Popover.ts';
import PopupInstances from '../PopupInstances.ts';
import firstLetters from '../popup/firstLetters.ts';
import focusRing from '../popup/focusRing.ts';

/** Milliseconds after which an opening looks again whether the popup has finished closing. */
const RETRY_DELAY = 150;

export class PopoverOpening {
  opener: Opener | undefined;

  private readonly popover: Popover;
  private readonly popup: Popup;
  private previousFocus: PopupFocusInfo | undefined;
  /** The popover opens by this one when it has closed. */
  private nextOpener: Opener | undefined;
  private retryTimer: number | undefined;
  private openerId = '';

  constructor(popover: Popover) {
    this.popover = popover;
    this.popup = popover.oPopup;
    this.popup.attachOpened(this.onOpened, this).attachClosed(this.onClosed, this);
  }

  open(opener: Opener, skipRegistry: boolean): void {
    if (this.popup._isShown()) {
      if (opener !== this.opener) {
        this.previousFocus = undefined;
        this.close(opener);
      }
      return;
    }

    this.cancelPending();
    this.popover.fireBeforeOpen({ openBy: opener });
    if (Reference.getElement(opener)) {
      this.attempt(opener, skipRegistry);
    } else {
      const id = this.popover.getId();
      Log.error(`kaw.m.Popover id = ${id}: is opened by a control which isn't rendered yet.`);
    }
  }

  /** An opening that is still waiting is called off: the last call wins. */
  close(nextOpener?: Opener): void {
    this.cancelPending();
    if (!this.popup._isShown()) {
      return;
    }
    this.nextOpener = nextOpener;
    this.popover.fireBeforeClose({ openBy: this.opener });
    // first, since listeners of a closing that ends at once may move the focus on
    this.restoreFocus();
    this.popup.close();
  }

  destroy(): void {
    this.cancelPending();
    this.popup.detachOpened(this.onOpened, this).detachClosed(this.onClosed, this);
    if (this.popup._contains(document.activeElement)) {
      this.restoreFocus();
    }
    this.stopListening();
  }

  private attempt(opener: Opener, skipRegistry: boolean): void {
    const { popover, popup } = this;
    if (popover.isDestroyed() || popup._isShown()) {
      return;
    }
    if (popup.isOpen()) {
      this.retry(opener, skipRegistry);
      return;
    }

    this.opener = opener;
    this.previousFocus = Popup.getCurrentFocusInfo();
    jQuery(document).on('keydown', this.onDocumentKey);
    Device.resize.attachHandler(popover._reposition, popover);
    if (!skipRegistry) {
      PopupInstances.addPopoverInstance(popover);
    }

    // the focus may rest on the opener, but no longer on a former one
    popup.removeChildPopup(this.openerId).setExtraContent([opener]);
    this.openerId = opener instanceof ControlElement ? opener.getId() : opener.id;
    popup.setContent(popover).setModal(popover.getModal());
    // a field that opens its picker must not lose the focus even for a moment
    popup.setInitialFocusId(popover.getInitialFocus() || popover.getId());
    popup.setPosition('center center', 'center center', opener);
    popup.open();
    if (popup._isShown()) {
      firstLetters.leadTo(popover._getInitialFocusDomRef(), popover.getDomRef());
    }
    // a dialog that opens from here inherits it when this popup closes first
    popup._oPreviousFocus = this.previousFocus;
  }

  /** Who leaves the opener meanwhile has gone on, and would type into it again. */
  private retry(opener: Opener, skipRegistry: boolean): void {
    const holdsFocus = () => !!Reference.getElement(opener)?.contains(document.activeElement);
    const heldFocus = holdsFocus();
    this.retryTimer = window.setTimeout(() => {
      if (!heldFocus || holdsFocus()) {
        this.attempt(opener, skipRegistry);
      }
    }, RETRY_DELAY);
  }

  private onOpened(): void {
    if (!this.popup.isLeft()) {
      const target =
        firstLetters.findUser(this.popover.getDomRef()) ?? this.popover._getInitialFocusDomRef();
      focusRing.enter(target, { preventScroll: true });
      // where a popover lacks room, today is out of sight at the end of a month
      if (target && isScrolledOut(target)) {
        this.popover.getScrollDelegate().scrollToElement(target);
      }
    }
    this.popover.fireAfterOpen({ openBy: this.opener });
  }

  private onClosed(): void {
    this.stopListening();
    const focused = document.activeElement;
    const mayKeepKeyboard = !this.popup.getModal() && !Device.system.desktop;
    if (mayKeepKeyboard && Reference.isElement(focused) && !isDisplayed(focused)) {
      focused.blur();
    }
    this.popover.fireAfterClose({ openBy: this.opener });
    if (this.nextOpener) {
      this.popover.openBy(this.nextOpener);
    }
  }

  /** For an Escape while the focus is elsewhere, as on the opener. */
  private readonly onDocumentKey = (event: object): void => {
    if (this.popup.isTopmost() && this.popover._isClosingEscape(event as ControlEvent)) {
      this.popover.close();
    }
  };

  private restoreFocus(): void {
    const id = this.previousFocus?.sFocusId;
    const isThere =
      ControlElement.getActiveElement()?.getId() === id || document.activeElement?.id === id;
    if (!(id && isThere) && !this.hasUserLeft()) {
      Popup.applyFocusInfo(this.previousFocus);
      this.previousFocus = undefined;
    }
  }

  /** The user has gone on in the page, or has left what opened the popover by a press on nothing. */
  private hasUserLeft(): boolean {
    const { activeElement, body } = document;
    const isFree = !activeElement || activeElement === body;
    return isFree
      ? FocusHandler.oLastFocusedControlInfo?.id === this.previousFocus?.sFocusId
      : !this.popup._contains(activeElement);
  }

  private cancelPending(): void {
    window.clearTimeout(this.retryTimer);
    this.nextOpener = undefined;
  }

  private stopListening(): void {
    jQuery(document).off('keydown', this.onDocumentKey);
    Device.resize.detachHandler(this.popover._reposition, this.popover);
    PopupInstances.removePopoverInstance(this.popover);
    this.popover._resizing.stop();
    this.popover._placement.leaveBars();
  }
}

export default PopoverOpening;
