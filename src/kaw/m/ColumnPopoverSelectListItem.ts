/*
 * Turns a set of items into one button of the popover. With several items it is a toggle button
 * that shows or hides a list; with one or none it is a plain button that acts at once. Both paths
 * end in _choose, which closes the popover and fires the action with a key.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Button } from './Button.ts';
import type { ColumnHeaderPopover } from './ColumnHeaderPopover.ts';
import { ColumnPopoverItem } from './ColumnPopoverItem.ts';
import { List } from './List.ts';
import { StandardListItem } from './StandardListItem.ts';
import { ToggleButton } from './ToggleButton.ts';

/** Offers a choice of keys, such as the properties to sort by. A single one needs no list. */
export class ColumnPopoverSelectListItem extends ColumnPopoverItem {
  static {
    declareClass(this, 'kaw.m.ColumnPopoverSelectListItem', {
      metadata: {
        library: 'kaw.m',
        properties: {
          /** The tooltip of the button. */
          label: { type: 'string', group: 'Misc', defaultValue: null },
          icon: { type: 'kaw.ui.core.URI', group: 'Misc', defaultValue: null },
        },
        aggregations: {
          items: { type: 'kaw.ui.core.Item', multiple: true, singularName: 'item', bindable: true },
        },
        events: { action: { parameters: { property: 'string' } } },
      },
    });
  }

  constructor(...args: Arguments<ColumnPopoverSelectListItem>) {
    super(...args);
  }

  override _createButton(id: string, owner: ColumnHeaderPopover): Button {
    const button =
      this.getItems().length > 1
        ? this._createListButton(id, owner)
        : this._createPlainButton(id, owner);
    return button
      .setType('Transparent')
      .setIcon(this.getIcon())
      .setTooltip(this.getLabel())
      .setVisible(this.getVisible());
  }

  _createListButton(id: string, owner: ColumnHeaderPopover): ToggleButton {
    const list = new List({
      visible: false,
      items: this.getItems().map((item) => {
        const row = new StandardListItem({ type: 'Active' }).setTitle(item.getText());
        // The key travels with the row, so the press handler needs no way back to the item.
        row.data('key', item.getKey());
        return row;
      }),
      itemPress: (event) => this._choose(owner, event.getParameter('listItem').data('key')),
    });
    // The list waits invisibly in the popover until its button is pressed.
    owner._getPopover().addContent(list);

    const button = new ToggleButton(id);
    return button.attachPress(() => {
      // A pressed button shows its list in place of any other and then releases the other toggle
      // buttons. A released one passes null, which hides the list.
      owner._showCustomContent(button.getPressed() ? list : null);
      if (button.getPressed()) {
        owner._cleanSelection(button);
      }
    });
  }

  _createPlainButton(id: string, owner: ColumnHeaderPopover): Button {
    const button = new Button(id);
    return button.attachPress(() => {
      // Another item's list may be open; it is hidden and its button released before the choice is
      // made.
      if (owner._oShownCustomContent) {
        owner._showCustomContent(null);
        owner._cleanSelection(button);
      }
      // Without items the action is still fired, with null as the property.
      this._choose(owner, this.getItems()[0]?.getKey() ?? null);
    });
  }

  _choose(owner: ColumnHeaderPopover, property: string | null): void {
    owner._getPopover().close();
    this.fireAction({ property });
  }
}

export default ColumnPopoverSelectListItem;
