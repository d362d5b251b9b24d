/**
 * Keeps the hidden part of an overflowing content hidden. Where Tab would scroll into it, the focus
 * goes on to the footer instead, and Shift+Tab brings it back from there. Who types stays in the field.
 */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import Focusable from '../../dom/Focusable.ts';
import Keys from '../../events/KeyCodeTable.ts';
import type { BaseContent } from '../cards/BaseContent.ts';

export class PreventKeyboardScrolling extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.integration.delegate.PreventKeyboardScrolling');
  }

  private readonly content: BaseContent;
  /** The elements that are listened to. */
  private cardElement: HTMLElement | null | undefined;
  private section: HTMLElement | null | undefined;
  private footerItem: HTMLElement | null | undefined;
  private lastFocused: Element | null = null;
  /** Whether the latest step of the user's was to go on by keys. */
  private isTabbing = false;

  constructor(content: BaseContent) {
    super();
    this.content = content;
  }

  attach(): void {
    this.detach();
    this.cardElement = this.content.getCardInstance().getDomRef();
    this.section = this._getContentSection();
    this.cardElement?.addEventListener('keydown', this._cardKeydown);
    this.cardElement?.addEventListener('pointerdown', this._pointerdown);
    this.section?.addEventListener('scroll', this._scroll);
    this.section?.addEventListener('focusout', this._scrollBack);
  }

  detach(): void {
    this.cardElement?.removeEventListener('keydown', this._cardKeydown);
    this.cardElement?.removeEventListener('pointerdown', this._pointerdown);
    this.section?.removeEventListener('scroll', this._scroll);
    this.section?.removeEventListener('focusout', this._scrollBack);
    this.footerItem?.removeEventListener('keydown', this._footerKeydown);
  }

  toggle(isOn: boolean): void {
    if (isOn) {
      this.attach();
    } else {
      this.detach();
    }
  }

  override destroy(): void {
    this.detach();
    super.destroy();
  }

  _getContentSection(): HTMLElement | null {
    return this.content.getCardInstance().getDomRef('contentSection');
  }

  readonly _cardKeydown = (event: KeyboardEvent): void => {
    this.isTabbing = event.keyCode === Keys.TAB;
    const footer = this.content.getCardInstance().getCardFooter()?.getDomRef();
    if (!footer?.contains(document.activeElement)) {
      this.lastFocused = document.activeElement;
    }
  };

  readonly _pointerdown = (): void => {
    this.isTabbing = false;
  };

  readonly _scrollBack = (): void => {
    if (this.section) {
      this.section.scrollTop = 0;
    }
  };

  readonly _scroll = (): void => {
    if (!this.section?.scrollTop || this._isTyping()) {
      return;
    }
    this._scrollBack();
    const footer = this.content.getCardInstance().getCardFooter();
    const item = footer?.getDomRef() && footer.getFirstFocusableItem();
    if (!item) {
      return;
    }

    item.focus();
    this.footerItem?.removeEventListener('keydown', this._footerKeydown);
    this.footerItem = item.getDomRef();
    this.footerItem?.addEventListener('keydown', this._footerKeydown);
  };

  readonly _footerKeydown = (event: KeyboardEvent): void => {
    if (event.keyCode !== Keys.TAB || !event.shiftKey) {
      return;
    }
    this.isTabbing = false;
    // who has come from below the card hasn't been in there
    const target = this.lastFocused ?? Focusable.firstFocusableDomRef(this.cardElement);
    if (target instanceof HTMLElement) {
      target.focus();
    }
    event.preventDefault();
    event.stopPropagation();
    this.footerItem?.removeEventListener('keydown', this._footerKeydown);
  };

  /** The browser scrolls to the line that is being typed, and phones to a field that is touched. */
  _isTyping(): boolean {
    const { activeElement } = document;
    const isField =
      activeElement?.matches('input, textarea') && this.section?.contains(activeElement);
    return !!isField && !this.isTabbing;
  }
}

export default PreventKeyboardScrolling;
