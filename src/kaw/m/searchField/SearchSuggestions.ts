/** The popover with the suggestions of a search field, which keeps the focus. Loaded at first need. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { List } from '../List.ts';
import { Popover } from '../Popover.ts';
import type { SearchField } from '../SearchField.ts';
import { StandardListItem } from '../StandardListItem.ts';
import type { SuggestionItem } from '../SuggestionItem.ts';

export class SearchSuggestions {
  private readonly field: SearchField;
  private readonly list = new List({ mode: 'SingleSelectMaster', showSeparators: 'None' });
  private readonly popover: Popover;
  /** What the rows of the list stand for. */
  private items: SuggestionItem[] = [];

  constructor(field: SearchField) {
    this.field = field;
    this.popover = new Popover(field.getId('suggestions'), {
      showArrow: false,
      showHeader: false,
      placement: 'VerticalPreferredBottom',
      initialFocus: field,
      content: this.list,
    });
    field.addDependent(this.popover);
    this.list.attachItemPress((event) => {
      const item = this.items[this.list.indexOfItem(event.getParameter('listItem'))];
      field._search(item.getText(), item);
    });
  }

  show(): void {
    this.fill();
    if (this.items.length && !this.isOpen()) {
      this.popover.openBy(this.field);
    }
  }

  update(): void {
    if (this.isOpen()) {
      this.fill();
    }
  }

  close(): void {
    this.popover.close();
  }

  isOpen(): boolean {
    return this.popover.isOpen();
  }

  getSelected(): SuggestionItem | undefined {
    return this.isOpen() ? this.items[this.getIndex()] : undefined;
  }

  move(step: 1 | -1, event: ControlEvent): void {
    if (this.isOpen()) {
      event.preventDefault();
      event.setMarked();
      this.list.getItems()[this.getIndex() + step]?.setSelected(true);
    }
  }

  private getIndex(): number {
    return this.list.getItems().findIndex((row) => row.getSelected());
  }

  private fill(): void {
    const selected = this.getSelected();
    this.items = this.field.getSuggestionItems();
    this.list.destroyItems();
    for (const item of this.items) {
      const row = new StandardListItem({ type: 'Active', selected: item === selected });
      row.setTitle(item.getText()).setInfo(item.getDescription()).setIcon(item.getIcon());
      this.list.addItem(row);
    }
    if (!this.items.length) {
      this.close();
    }
  }
}

export default SearchSuggestions;
