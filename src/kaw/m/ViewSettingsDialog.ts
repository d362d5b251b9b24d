import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import nextFrame from '../ui/dom/nextFrame.ts';
import { Button } from './Button.ts';
import { Dialog } from './Dialog.ts';
import { List } from './List.ts';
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
  /** What was chosen when the dialog opened. Without OK, the items get it back. */
  declare _former: Map<ViewSettingsItem, boolean>;

  constructor(...args: Arguments<ViewSettingsDialog>) {
    super(...args);
  }

  override init(): void {
    this._former = new Map();
    const reset = new Button({ text: getText('VIEWSETTINGS_RESET'), press: () => this._reset() });
    this._back = new Button({ text: getText('VIEWSETTINGS_BACK'), press: () => this._showPages() });
    this._dialog = new Dialog(this.getId('dialog'), {
      subHeader: new Toolbar({ content: [this._back, new ToolbarSpacer(), reset] }),
      beginButton: new Button({
        text: getText('VIEWSETTINGS_ACCEPT'),
        type: 'Emphasized',
        press: () => {
          this._former.clear();
          this._dialog.close();
          this.fireConfirm();
        },
      }),
      endButton: new Button({
        text: getText('VIEWSETTINGS_CANCEL'),
        press: () => this._dialog.close(),
      }),
      beforeOpen: () => {
        this._former = new Map(this._getValues().map((item) => [item, item.getSelected()]));
        this._showPages();
      },
      afterClose: () => this._restore(),
    });
  }

  override exit(): void {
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

  _showPages(): void {
    const rows = this.getFilterItems().map((page) => {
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
    this._showContent(this._list);
  }

  _showPage(page: ViewSettingsItem): void {
    this._clear();
    this._list =
      page instanceof ViewSettingsFilterItem ? createValueList(page.getItems()) : undefined;
    this._back.setVisible(true);
    this._dialog.setTitle(page.getText());
    const content = page instanceof ViewSettingsCustomItem ? page._getControl() : this._list;
    if (content) {
      this._showContent(content);
    }
  }

  /** The keyboard goes on in it, and not at a button that would end the dialog or reset the filters. */
  _showContent(content: Control): void {
    this._dialog.addContent(content).setInitialFocus(content);
    if (this._dialog.isOpen()) {
      const delegate = {
        onAfterRendering() {
          content.removeEventDelegate(delegate);
          // the rendering ends with the focus where it was before
          nextFrame(() => content.focus());
        },
      };
      content.addEventDelegate(delegate);
    }
  }

  _reset(): void {
    for (const item of this._getValues()) {
      item.setSelected(false);
    }
    this.fireResetFilters();
    this._showPages();
  }

  _restore(): void {
    for (const [item, isSelected] of this._former) {
      item.setSelected(isSelected);
    }
    this._former.clear();
  }

  _getValues(): ViewSettingsItem[] {
    return this.getFilterItems().flatMap((page) =>
      page instanceof ViewSettingsFilterItem ? page.getItems() : [],
    );
  }

  _clear(): void {
    this._dialog.removeAllContent();
    this._list?.destroy();
  }
}

export default ViewSettingsDialog;

function createValueList(values: ViewSettingsItem[]): List {
  const rows = values.map((value) => {
    const row = new StandardListItem({
      type: 'Active',
      selected: value.getSelected(),
      wrapping: value.getWrapping(),
      press: () => {
        value.setSelected(!value.getSelected());
        row.setSelected(value.getSelected());
      },
    });
    return row.setTitle(value.getText());
  });
  return new List({
    mode: 'MultiSelect',
    items: rows,
    selectionChange: () => {
      for (const [index, value] of values.entries()) {
        value.setSelected(rows[index].getSelected());
      }
    },
  });
}
