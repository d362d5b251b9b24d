/*
 * Keeps one inner dialog and swaps its content between a list of pages and the content of one
 * page. Choices go straight into the items as the user makes them; a snapshot taken on opening
 * undoes them after any close that OK did not cause. Each view is built anew: the old one is
 * cleared first, then the list, title and back button are set. While a filter page is shown, a
 * watcher keeps its rows in step with its values.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments, Settings } from '../ui/base/declared.ts';
import { type Change, ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import type { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import followLanguage from '../ui/core/followLanguage.ts';
import nextFrame from '../ui/dom/nextFrame.ts';
import { Button } from './Button.ts';
import { Dialog } from './Dialog.ts';
import { List } from './List.ts';
import type { ListItemBase } from './ListItemBase.ts';
import { StandardListItem } from './StandardListItem.ts';
import getText from './shared/getText.ts';
import { Toolbar } from './Toolbar.ts';
import { ToolbarSpacer } from './ToolbarSpacer.ts';
import { ViewSettingsCustomItem } from './ViewSettingsCustomItem.ts';
import { ViewSettingsFilterItem } from './ViewSettingsFilterItem.ts';
import type { ViewSettingsItem } from './ViewSettingsItem.ts';

/** A dialog that lists pages of filters and shows the one that is chosen. The choices stand in its items. */
export class ViewSettingsDialog extends Element {
  static {
    declareClass(this, 'kaw.m.ViewSettingsDialog', {
      metadata: {
        library: 'kaw.m',
        aggregations: { filterItems: { type: 'kaw.m.ViewSettingsItem', multiple: true } },
        events: { confirm: {}, resetFilters: {} },
      },
    });
  }

  declare _dialog: Dialog;
  declare _back: Button;
  /** The list of pages, or of one page's values. */
  declare _list: List | undefined;
  /** Tells of values that come or go while their page is shown, as from a slow server. */
  declare _watcher: ManagedObjectWatcher;
  /** Whose values are in view, or were before the list of pages. */
  declare _page: ViewSettingsItem | undefined;
  /** What was chosen when the dialog opened. Without OK, the items get it back. */
  declare _former: Map<ViewSettingsItem, boolean>;

  constructor(...args: Arguments<ViewSettingsDialog>) {
    super(...args);
  }

  override init(): void {
    this._former = new Map();
    this._watcher = new ManagedObjectWatcher((change) => this._followValues(change));
    const reset = createButton('VIEWSETTINGS_RESET', { press: () => this._reset() });
    this._back = createButton('VIEWSETTINGS_BACK', { press: () => this._showPages(this._page) });
    this._dialog = new Dialog(this.getId('dialog'), {
      subHeader: new Toolbar({ content: [this._back, new ToolbarSpacer(), reset] }),
      beginButton: createButton('VIEWSETTINGS_ACCEPT', {
        type: 'Emphasized',
        // The snapshot must be emptied before the dialog closes, since `afterClose` puts back
        // whatever it still holds.
        press: () => {
          this._former.clear();
          this._dialog.close();
          this.fireConfirm();
        },
      }),
      endButton: createButton('VIEWSETTINGS_CANCEL', { press: () => this._dialog.close() }),
      beforeOpen: () => {
        // Covers the values of filter pages only; what is chosen in a custom control is not
        // recorded.
        this._former = new Map(this._getValues().map((item) => [item, item.getSelected()]));
        this._showPages();
      },
      afterClose: () => this._restore(),
    });
  }

  override exit(): void {
    // Takes a custom control out before the dialog is destroyed, as that control is its owner's to
    // destroy.
    this._clear();
    this._dialog.destroy();
  }

  open(): this {
    this._dialog.open();
    return this;
  }

  /** So do the choices on a page of filters. */
  override _holdsUserState(): boolean {
    return true;
  }

  _getDialog(): Dialog {
    return this._dialog;
  }

  /** The focus returns to the row of the page that the user comes from. */
  _showPages(left?: ViewSettingsItem): void {
    const rows = this.getFilterItems().map((page) => {
      // Other kinds of page have no filter count and get 0.
      const isCounted =
        page instanceof ViewSettingsFilterItem || page instanceof ViewSettingsCustomItem;
      const counter = isCounted ? page.getFilterCount() : 0;
      const row = new StandardListItem({
        type: 'Navigation',
        counter,
        wrapping: page.getWrapping(),
        press: () => this._showPage(page),
      });
      return row.setTitle(page.getText());
    });
    this._clear();
    this._list = new List({ items: rows });
    this._back.setVisible(false);
    this._dialog.setTitle(getText('VIEWSETTINGS_TITLE'));
    // Without a page to return to, the index is -1 and the row undefined, so `_showContent` falls
    // back to focusing the list itself. The same holds for a page that has been removed meanwhile.
    this._showContent(this._list, rows[left ? this.getFilterItems().indexOf(left) : -1]);
  }

  _showPage(page: ViewSettingsItem): void {
    // Also ends the watch on the former page, so its changes cannot reach the new list.
    this._clear();
    this._page = page;
    if (page instanceof ViewSettingsFilterItem) {
      this._list = createValueList(page.getItems());
      this._watcher.observe(page, { aggregations: ['items'] });
    }
    this._back.setVisible(true);
    this._dialog.setTitle(page.getText());
    // For a page that is neither a filter nor a custom one, `_list` is undefined after the
    // clearing, and the dialog stays empty.
    const content = page instanceof ViewSettingsCustomItem ? page._getControl() : this._list;
    if (content) {
      this._showContent(content);
    }
  }

  _followValues({ object, mutation, child }: Change): void {
    const value: ViewSettingsItem = child;
    if (mutation === 'insert') {
      // The row goes where the value stands among the page's items, so both keep the same order.
      const index = (object as ViewSettingsFilterItem).indexOfItem(value);
      this._list?.insertItem(createValueRow(value), index);
    } else {
      this._list
        ?.getItems()
        .find((row) => shownBy(row) === value)
        ?.destroy();
    }
  }

  /** The keyboard goes on in it, and not at a button that would end the dialog or reset the filters. */
  _showContent(content: Control, focused = content): void {
    this._dialog.addContent(content).setInitialFocus(content);
    // A dialog that is not open yet relies on the initial focus set above. In an open one the
    // focus has to be moved by hand, once the new content is rendered.
    if (this._dialog.isOpen()) {
      const delegate = {
        onAfterRendering() {
          // Removed at its first call, or each later rendering would pull the focus back here.
          content.removeEventDelegate(delegate);
          // the rendering ends with the focus where it was before
          nextFrame(() => focused.focus());
        },
      };
      content.addEventDelegate(delegate);
    }
  }

  /**
   * Leaves the snapshot alone, so a cancel after a reset brings the former choices back.
   */
  _reset(): void {
    for (const item of this._getValues()) {
      item.setSelected(false);
    }
    // Fired before the pages are listed again: a filter count that a listener sets at once on a
    // custom page is then read into its new row.
    this.fireResetFilters();
    this._showPages();
  }

  _restore(): void {
    // After OK the map is empty and the loop does nothing.
    for (const [item, isSelected] of this._former) {
      item.setSelected(isSelected);
    }
    this._former.clear();
  }

  _getValues(): ViewSettingsItem[] {
    // A page with three values, one with two and a custom page give five items.
    return this.getFilterItems().flatMap((page) =>
      page instanceof ViewSettingsFilterItem ? page.getItems() : [],
    );
  }

  _clear(): void {
    this._watcher.disconnect();
    // The content is removed, not destroyed, because it may be a custom control. Only the list,
    // which the dialog made itself, is destroyed afterwards.
    this._dialog.removeAllContent();
    this._list?.destroy();
    this._list = undefined;
  }
}

export default ViewSettingsDialog;

function createButton(textKey: string, settings: Settings<Button>): Button {
  return followLanguage(new Button(settings), (button) => button.setText(getText(textKey)));
}

function createValueList(values: ViewSettingsItem[]): List {
  const list = new List({
    mode: 'MultiSelect',
    items: values.map(createValueRow),
    selectionChange: () => {
      // Copies the marks of all rows, so it does not matter which or how many of them the event is
      // about.
      for (const row of list.getItems()) {
        shownBy(row).setSelected(row.getSelected());
      }
    },
  });
  return list;
}

function createValueRow(value: ViewSettingsItem): StandardListItem {
  const row = new StandardListItem({
    type: 'Active',
    selected: value.getSelected(),
    wrapping: value.getWrapping(),
    press: () => {
      // The value changes first and the row takes its mark from it, so the two agree.
      value.setSelected(!value.getSelected());
      row.setSelected(value.getSelected());
    },
  });
  // The link by which `shownBy` finds the value again, both for a changed selection and for a
  // value that is removed.
  row.data('value', value);
  return row.setTitle(value.getText());
}

function shownBy(row: ListItemBase): ViewSettingsItem {
  return row.data('value');
}
