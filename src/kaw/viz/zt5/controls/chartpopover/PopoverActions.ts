/*
 * Keeps the action list of the popover in step with the items it is given, and swaps in a page of
 * sub-actions when a navigation entry is pressed. New items wait until update builds rows from
 * them. The owner reads list and subPage to arrange its content.
 */
import { List } from '../../../../m/List.ts';
import { StandardListItem } from '../../../../m/StandardListItem.ts';
import createActionEntry from './createActionEntry.ts';
import popoverClass from './popoverClass.ts';
import { SubActionItemsPage } from './SubActionItemsPage.ts';
import type { ChartPopoverActionItem } from './types.ts';

/** The action list of a chart popover, and the page of sub-actions to which it has led. */
export class PopoverActions {
  /** None without items. */
  list: List | undefined;
  subPage: { page: SubActionItemsPage; title: string } | undefined;

  private readonly _onNavigate: () => void;
  /** Set while the list shows other items than these. */
  private _pending: ChartPopoverActionItem[] | undefined;

  constructor(onNavigate: () => void) {
    this._onNavigate = onNavigate;
  }

  /** The list follows with the next `update`. */
  setItems(items: ChartPopoverActionItem[]): void {
    this._pending = items;
  }

  /**
   * Clearing the pending items first makes a second call without new items do nothing. An empty
   * array is different from none: it destroys the list.
   */
  update(): void {
    const items = this._pending;
    this._pending = undefined;

    if (items?.length) {
      this.list ??= new List().addStyleClass(popoverClass('actionList'));
      this._fill(this.list.destroyItems(), items);
    } else if (items) {
      this.list?.destroy();
      this.list = undefined;
    }
  }

  /**
   * Does not call _onNavigate, so the caller has to rearrange the content itself.
   */
  leaveSubPage(): void {
    this.subPage?.page.destroy();
    this.subPage = undefined;
  }

  destroy(): void {
    this.leaveSubPage();
    this.list?.destroy();
  }

  private _fill(list: List, items: ChartPopoverActionItem[]): void {
    for (const item of items) {
      if (item.type === 'action') {
        list.addItem(createActionEntry(item));
      } else if (item.type === 'navigation') {
        const entry = new StandardListItem({ type: 'Navigation', press: () => this._enter(item) });
        list.addItem(entry.setTitle(item.text).setTooltip(item.text));
      }
    }
  }

  /**
   * An entry without children does nothing when pressed. The new page must be in place before
   * _onNavigate runs, because the owner reads subPage in that call.
   */
  private _enter({ text = '', children }: ChartPopoverActionItem): void {
    if (children?.length) {
      this.leaveSubPage();
      this.subPage = { page: new SubActionItemsPage().setItems(children), title: text };
      this._onNavigate();
    }
  }
}

export default PopoverActions;
