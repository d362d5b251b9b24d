/** The popover with the suggestions of a search field, which keeps the focus. Loaded at first need. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { Popover } from '../Popover.ts';
import type { SearchField } from '../SearchField.ts';
import type { SuggestionItem } from '../SuggestionItem.ts';
import { SuggestionsList } from '../SuggestionsList.ts';

export class SearchSuggestions {
  private readonly field: SearchField;
  private readonly list: SuggestionsList;
  private readonly popover: Popover;
  /** The suggestions have been asked for, and may be yet to come. */
  private isWanted = false;

  constructor(field: SearchField) {
    this.field = field;
    this.list = new SuggestionsList({ parentInput: field });
    this.list.addDelegate({ ontap: (event) => this.onTap(event) });
    this.popover = new Popover(field.getId('suggestions'), {
      showArrow: false,
      showHeader: false,
      placement: 'VerticalPreferredBottom',
      initialFocus: field,
      content: this.list,
    });
    this.popover.oPopup.isBesideTyping = true;
    field.addDependent(this.popover);
  }

  /** The answer of a service may come when the user types elsewhere, where no popover may take the focus. */
  show(): void {
    if (!this.field._hasFocus() && document.activeElement?.matches('input, textarea')) {
      return;
    }
    this.isWanted = true;
    this.unmark();
    this.update(true);
  }

  /** The items or the text may have changed. */
  update(mayOpen = this.field._hasFocus()): void {
    if (!this.list.getItems().length) {
      this.unmark();
      this.popover.close();
    } else if (this.isOpen()) {
      this.list.invalidate();
    } else if (this.isWanted && mayOpen) {
      this.popover.openBy(this.field);
    }
  }

  close(): void {
    this.isWanted = false;
    this.unmark();
    this.popover.close();
  }

  hasFocus(): boolean {
    return !!this.popover.getDomRef()?.contains(document.activeElement);
  }

  isOpen(): boolean {
    return this.popover.isOpen();
  }

  getSelected(): SuggestionItem | undefined {
    return this.isOpen() ? this.list.getItems()[this.list.getSelectedItemIndex()] : undefined;
  }

  move(step: 1 | -1, event: ControlEvent): void {
    if (this.isOpen()) {
      event.preventDefault();
      event.setMarked();
      const index = this.list.getSelectedItemIndex() + step;
      if (this.list.getItems()[index]) {
        this.list.setSelectedItemIndex(index);
      }
    }
  }

  private unmark(): void {
    this.field.getFocusDomRef()?.removeAttribute('aria-activedescendant');
    this.list.setSelectedItemIndex(-1);
  }

  private onTap({ target }: ControlEvent): void {
    const item = this.list.getItems().find((each) => each.getDomRef()?.contains(target));
    if (item) {
      this.field._search(item.getSuggestionText(), item);
    }
  }
}

export default SearchSuggestions;
