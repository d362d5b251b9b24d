/*
 * Shows a control in a popup and leads it through opening, rendering and closing. `open` and
 * `close` only start the popup's work; `_handleOpened` and `_handleClosed` finish it once the
 * popup reports back. Header, footer, layout and dragging are helpers made in `init`, and the
 * footer's `closeTrigger` carries the origin that the closing events report. Before each
 * rendering, header, scrolling, footer and state text are brought up to date. Keys can press the
 * positive button, move the dialog, or close it by Escape, which a handler may refuse.
 */
import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, Settings } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { Control } from '../ui/core/Control.ts';
import ControlBehavior from '../ui/core/ControlBehavior.ts';
import { ScrollEnablement } from '../ui/core/delegate/ScrollEnablement.ts';
import finishTypingBelow from '../ui/core/element/finishTypingBelow.ts';
import getCompatibilityVersion from '../ui/core/getCompatibilityVersion.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import { Popup } from '../ui/core/Popup.ts';
import { RenderManager } from '../ui/core/RenderManager.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import type { Button } from './Button.ts';
import DialogRenderer from './DialogRenderer.ts';
import { DialogDragging } from './dialog/DialogDragging.ts';
import { DialogFooter } from './dialog/DialogFooter.ts';
import { DialogHeader } from './dialog/DialogHeader.ts';
import { DialogLayout } from './dialog/DialogLayout.ts';
import dialogFocus from './dialog/dialogFocus.ts';
import dialogMetadata from './dialog/dialogMetadata.ts';
import library from './library.ts';
import PopupInstances from './PopupInstances.ts';
import fade from './popup/fade.ts';
import singleContent from './popup/singleContent.ts';
import getText from './shared/getText.ts';
import TitlePropagationSupport, { type PropagatesTitle } from './TitlePropagationSupport.ts';

/** What an escape handler answers with, at once or later: `resolve` closes the dialog. */
export interface EscapeDecision {
  resolve(): void;
  reject(): void;
}

const COMPONENT = 'kaw.m.Dialog';
const PADDING_CLASS = 'kawUiPopupWithPadding';
const ANNOUNCED_STATES = ['Success', 'Warning', 'Error', 'Information'];

export interface Dialog extends PropagatesTitle {}

/** A window above the page, which is out of reach until the window has closed. */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the static block adds the members
export class Dialog extends Control {
  static {
    declareClass(this, 'kaw.m.Dialog', { metadata: dialogMetadata, renderer: DialogRenderer });
    TitlePropagationSupport.call(this.prototype, 'content', function (this: object) {
      return (this as Dialog)._header.getTitleId();
    });
  }

  constructor(...args: Arguments<Dialog>) {
    super(...args);
  }

  declare oPopup: Popup;
  declare _header: DialogHeader;
  declare _footer: DialogFooter;
  declare _layout: DialogLayout;
  declare _dragging: DialogDragging;
  declare _oScroller: ScrollEnablement | undefined;
  /** Its scrolling, to come back with content that needs it. */
  declare _scrollingBefore:
    | Pick<Settings<Dialog>, 'verticalScrolling' | 'horizontalScrolling'>
    | undefined;
  /**
   * Set by `open` while the popup is still closing, withdrawn by `close`, and used up by
   * `_handleClosed`.
   */
  declare _bOpenAfterClose: boolean;
  /**
   * True from the press of Space or Enter until its release or a change of focus. Escape does
   * nothing meanwhile.
   */
  declare _isSpaceOrEnterPressed: boolean;

  override init(): void {
    this._header = new DialogHeader(this);
    this._footer = new DialogFooter(this);
    this._layout = new DialogLayout(this);
    this._dragging = new DialogDragging(this);
    this.oPopup = new Popup(null, true, true).setNavigationMode('SCOPE').setAnimations(
      ($root, _duration, done) => fade($root[0], 1, done),
      ($root, _duration, done) => fade($root[0], 0, done),
    );
    this.oPopup.isFixed = true;
    // the mouse events that follow a finger's tap must not take the focus back into a closing dialog
    this.oPopup.preventBrowserFocus = true;
    // Replaces the popup's own positioning, so that `_layout` decides where the dialog stands.
    this.oPopup._applyPosition = () => this._layout.place();
    this.oPopup.attachOpened(this._handleOpened, this).attachClosed(this._handleClosed, this);
    this.toggleStyleClass(PADDING_CLASS, isPaddedByDefault());
    this._initTitlePropagationSupport();
  }

  override exit(): void {
    PopupInstances.removeDialogInstance(this);
    this._layout.reset();
    this._dragging.stop();
    this._footer.destroy();
    // Detached before the popup is destroyed, so that nothing it still reports reaches a dialog
    // that has given up its parts.
    this.oPopup.detachOpened(this._handleOpened, this).detachClosed(this._handleClosed, this);
    this.oPopup.destroy();
    this._oScroller?.destroy();
  }

  // opening and closing

  /** One that is closing opens when it has closed. */
  open(): this {
    const popup = this.oPopup;
    if (popup.isOpen()) {
      // Open but no longer shown means closing. Called on a dialog that is fully open, this yields
      // false and nothing else happens.
      this._bOpenAfterClose = !popup._isShown();
    } else if (!this.isDestroyed() && this.fireBeforeOpen() && !this.isDestroyed()) {
      // Otherwise the button that ended the last round would be reported as the origin of this
      // one.
      this._footer.closeTrigger = null;
      this._isSpaceOrEnterPressed = false;
      PopupInstances.addDialogInstance(this);
      popup.setInitialFocusId(this.getId()).setContent(this).open();
      dialogFocus.letType(this);
    }
    return this;
  }

  close(): this {
    // Comes before the check, so that closing a dialog that is already on its way out still
    // withdraws a waiting `open`.
    this._bOpenAfterClose = false;
    // While the popup is closing it isn't shown, so a second call doesn't fire `beforeClose`
    // again.
    if (this.oPopup._isShown() && this.fireBeforeClose({ origin: this._footer.closeTrigger })) {
      library.closeKeyboard();
      this._dragging.stop();
      this._layout.reset();
      this.oPopup.close();
    }
    return this;
  }

  /** From the start of opening until closing is complete. */
  isOpen(): boolean {
    return this.oPopup.isOpen();
  }

  _handleOpened(): void {
    // Goes first, so that a listener of `afterOpen` can still move the focus elsewhere.
    this._setInitialFocus();
    this.fireAfterOpen();
  }

  _handleClosed(): void {
    // the popup also closes with one that it was opened from
    this._layout.reset();
    const root = this.getDomRef();
    if (root) {
      // Has to happen while the content is still in the page, thus before the root is removed.
      RenderManager.preserveContent(root);
      root.remove();
    }
    PopupInstances.removeDialogInstance(this);
    // Fired before a waiting `open` runs, since that resets `closeTrigger`.
    this.fireAfterClose({ origin: this._footer.closeTrigger });
    if (this._bOpenAfterClose) {
      // Cleared by hand, because `open` leaves the flag alone when the popup is closed. Left set,
      // it would make the dialog reopen after its next closing.
      this._bOpenAfterClose = false;
      this.open();
    }
  }

  _setInitialFocus(): void {
    dialogFocus.setInitial(this);
  }

  // parts

  /** The begin and the end button stand in where there are no others. */
  getButtons(): Button[] {
    const buttons: Button[] = this.getAggregation('buttons') ?? [];
    const pair = [this.getBeginButton(), this.getEndButton()].filter((button) => !!button);
    // A single entry in `buttons` is enough to leave out the pair. With no entries and only an end
    // button, the result is that one button.
    return buttons.length > 0 ? buttons : pair;
  }

  /** The titles of the headers come first. */
  getAriaLabelledBy(): string[] {
    const stateText = this.getAggregation('_valueState');
    // An emptied state text stays as an aggregation but is no longer referred to.
    const stateIds = stateText?.getText() ? [stateText.getId()] : [];
    return [
      ...this._header.getLabelIds(),
      ...this.getAssociation('ariaLabelledBy', []),
      ...stateIds,
    ];
  }

  getValueStateString(state: string): string {
    return ANNOUNCED_STATES.includes(state)
      ? getText(`LIST_ITEM_STATE_${state.toUpperCase()}`)
      : '';
  }

  getScrollDelegate(): ScrollEnablement | undefined {
    return this._oScroller;
  }

  // rendering

  /** A closed dialog is rendered when it opens, and its parent doesn't show it. */
  override invalidate(origin?: ManagedObject): void {
    // The popup is missing until `init` has made it, and a call may come earlier.
    if (this.oPopup?._isShown()) {
      super.invalidate(origin);
    }
  }

  override onBeforeRendering(): void {
    if (this.hasStyleClass(PADDING_CLASS) && !isPaddedByDefault()) {
      const text = `Usage of CSS class '${PADDING_CLASS}' is deprecated. Use 'kawUiContentPadding' instead`;
      Log.warning(text, null, COMPONENT);
    }
    this._header.update();
    this._updateScrolling();
    this._footer.update();
    this._updateStateText();
  }

  _updateScrolling(): void {
    if (singleContent.scrollsByItself(this.getContent())) {
      // Remembered only the first time. If vertical scrolling was true, the first rendering notes
      // that and sets it to false; the second finds false, and a plain assignment would lose the
      // true that has to come back.
      this._scrollingBefore ??= {
        verticalScrolling: this.getVerticalScrolling(),
        horizontalScrolling: this.getHorizontalScrolling(),
      };
      this.setVerticalScrolling(false).setHorizontalScrolling(false);
      Log.info(
        `VerticalScrolling and horizontalScrolling in kaw.m.Dialog with ID ${this.getId()} ` +
          "has been disabled because there's scrollable content inside",
      );
      // a scroller that is switched off would cut off content that doesn't shrink
      this._oScroller?.destroy();
      this._oScroller = undefined;
    } else {
      // Without remembered settings this applies an empty object and changes nothing. Forgetting
      // them afterwards lets later changes by the application stand.
      this.applySettings(this._scrollingBefore ?? {});
      this._scrollingBefore = undefined;
      this._oScroller ??= new ScrollEnablement(this, this.getId('scroll'));
      this._oScroller.setHorizontal(this.getHorizontalScrolling());
      this._oScroller.setVertical(this.getVerticalScrolling());
    }
  }

  _updateStateText(): void {
    const isSpoken = ControlBehavior.isAccessibilityEnabled();
    const text = isSpoken ? this.getValueStateString(this.getState()) : '';
    if (text && !this.getAggregation('_valueState')) {
      this.setAggregation('_valueState', new InvisibleText(), true);
    }
    // Set to an empty text instead of removed when the state has none, so the same element serves
    // the next state.
    this.getAggregation('_valueState')?.setText(text);
  }

  // input

  override onfocusin(event: ControlEvent): void {
    // the release of a key goes where the focus is then
    this._isSpaceOrEnterPressed = false;
    dialogFocus.wrap(this, event);
  }

  override onkeydown(event: ControlEvent): void {
    // Another key pressed meanwhile doesn't clear the flag.
    this._isSpaceOrEnterPressed ||= isSpaceOrEnter(event);
    const confirms = event.which === Keys.ENTER && (event.ctrlKey || event.metaKey);
    if (confirms) {
      // the button may wait for what is being typed, and its listener saves that
      finishTypingBelow(this);
    }
    // Looked up only after typing is finished, as listeners of that change may affect which button
    // is found. Without one, the key goes on to the dragging like any other.
    const button = confirms && this._footer.findPositiveButton();
    if (button) {
      event.stopPropagation();
      event.preventDefault();
      button.firePress();
    } else {
      this._dragging.onKey(event);
    }
  }

  override onkeyup(event: ControlEvent): void {
    // Only the release of Space or Enter clears it; letting go of Shift, say, leaves it as it is.
    this._isSpaceOrEnterPressed &&= !isSpaceOrEnter(event);
  }

  override onkawescape(event: ControlEvent): void {
    // A marked event has been dealt with further inside, as when a `DateTimeField` takes back
    // typed text. The dialog then stays open.
    if (this._isSpaceOrEnterPressed || event.isMarked()) {
      return;
    }
    event.stopPropagation();
    // Closing by Escape has no button behind it, so the events report null as the origin.
    this._footer.closeTrigger = null;
    const handler = this.getEscapeHandler();
    if (!handler) {
      this.close();
      return;
    }
    // The first answer counts and later ones are ignored. A handler that throws counts as a
    // refusal, and one that never answers leaves the dialog open. Even an immediate `resolve`
    // closes only after this method has returned.
    const decision = new Promise<void>((resolve, reject) => {
      handler({ resolve, reject } satisfies EscapeDecision);
    });
    decision.then(
      () => this.close(),
      () => Log.info('Disallow dialog closing', null, COMPONENT),
    );
  }

  override onmousedown(event: ControlEvent): void {
    this._dragging.onPress(event);
  }
}

function isSpaceOrEnter({ which }: ControlEvent): boolean {
  return which === Keys.SPACE || which === Keys.ENTER;
}

function isPaddedByDefault(): boolean {
  // A compatibility version of 1.15 compares below zero and gives padding; 1.16 itself gives none.
  return getCompatibilityVersion('kawMDialogWithPadding').compareTo('1.16') < 0;
}

export default Dialog;
