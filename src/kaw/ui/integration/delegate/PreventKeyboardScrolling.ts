/**
 * Keeps the hidden part of an overflowing content hidden. Where the focus would scroll into it, it
 * goes on to the footer instead, and Shift+Tab brings it back from there.
 */
import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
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

  constructor(content: BaseContent) {
    super();
    this.content = content;
  }

  attach(): void {
    this.detach();
    this.cardElement = this.content.getCardInstance().getDomRef();
    this.section = this._getContentSection();
    this.cardElement?.addEventListener('keydown', this._cardKeydown);
    this.section?.addEventListener('scroll', this._scroll);
  }

  detach(): void {
    this.cardElement?.removeEventListener('keydown', this._cardKeydown);
    this.section?.removeEventListener('scroll', this._scroll);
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

  readonly _cardKeydown = (): void => {
    this.lastFocused = document.activeElement;
  };

  readonly _scroll = (): void => {
    if (this.section) {
      this.section.scrollTop = 0;
    }
    const footer = this.content.getCardInstance().getCardFooter();
    const item = footer?.getDomRef() && footer.getFirstFocusableItem();
    if (!item) {
      return;
    }

    item.focus();
    this.cardElement?.removeEventListener('keydown', this._cardKeydown);
    this.footerItem?.removeEventListener('keydown', this._footerKeydown);
    this.footerItem = item.getDomRef();
    this.footerItem?.addEventListener('keydown', this._footerKeydown);
  };

  readonly _footerKeydown = (event: KeyboardEvent): void => {
    if (event.keyCode !== Keys.TAB || !event.shiftKey) {
      return;
    }
    if (this.lastFocused instanceof HTMLElement) {
      this.lastFocused.focus();
    }
    event.preventDefault();
    this.footerItem?.removeEventListener('keydown', this._footerKeydown);
    this.cardElement?.addEventListener('keydown', this._cardKeydown);
  };
}

export default PreventKeyboardScrolling;
