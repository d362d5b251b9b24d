/*
 * Holds a list of items with at most one selected, and turns taps, key releases and navigation
 * keys into selection or focus. The selection is stored as an association, an id and a key, and
 * setSelection writes the three together. Tap and key input ends in ontap, which selects before it
 * fires, so handlers already read the new selection. SelectListRenderer draws the list, while a
 * change of selection is patched straight into the DOM.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { Control } from '../ui/core/Control.ts';
import { Item } from '../ui/core/Item.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import coreItems, { type NavigationKey } from './inputUtils/coreItems.ts';
import onNavigationKeys from './inputUtils/onNavigationKeys.ts';
import SelectListRenderer from './SelectListRenderer.ts';
import './library.ts';

/** The options of a select, of which one is selected. */
export class SelectList extends Control {
  static {
    declareClass(this, 'kaw.m.SelectList', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          selectedKey: { type: 'string', defaultValue: '' },
          selectedItemId: { type: 'string', defaultValue: '' },
          /** With None the keys are left to the field that keeps the focus. */
          keyboardNavigationMode: {
            type: 'kaw.m.SelectListKeyboardNavigationMode',
            defaultValue: 'Delimited',
          },
          hideDisabledItems: { type: 'boolean', defaultValue: false },
          _tabIndex: { type: 'string', defaultValue: '', visibility: 'hidden' },
        },
        defaultAggregation: 'items',
        aggregations: { items: { type: 'kaw.ui.core.Item', multiple: true, singularName: 'item' } },
        associations: { selectedItem: { type: 'kaw.ui.core.Item', multiple: false } },
        events: {
          /** The user has chosen another item. */
          selectionChange: { parameters: { selectedItem: { type: 'kaw.ui.core.Item' } } },
          /** The user has chosen an item, be it the selected one. */
          itemPress: { parameters: { item: { type: 'kaw.ui.core.Item' } } },
        },
      },
      renderer: SelectListRenderer,
    });
  }

  constructor(...args: Arguments<SelectList>) {
    super(...args);
  }

  /** For an owner that shows the items too: a closed picker passes no change on. */
  declare _onContentChange: (() => void) | undefined;

  override init(): void {
    this.addDelegate(onNavigationKeys((event, key) => this._moveFocus(event, key)));
  }

  override invalidate(origin?: ManagedObject): void {
    super.invalidate(origin);
    this._onContentChange?.();
  }

  getSelectableItems(): Item[] {
    return this.getItems().filter(coreItems.isSelectable);
  }

  /**
   * Null also stands for an association that no longer leads to an item, so callers can compare
   * the result with an item by identity.
   */
  getSelectedItem(): Item | null {
    return coreItems.resolve(this.getAssociation('selectedItem')) ?? null;
  }

  /** Fires nothing, and needs no rendering. */
  setSelection(item: Item | null): void {
    // The old item has to lose its mark first, because getSelectedItem reads the association that
    // the next line overwrites.
    mark(this.getSelectedItem(), false);
    this.setAssociation('selectedItem', item, true);
    this.setProperty('selectedItemId', item?.getId() ?? '', true);
    this.setProperty('selectedKey', coreItems.keyOf(item), true);
    // Marking comes last so that setting the same item again ends well: its mark is taken off
    // above and put back here.
    mark(item, true);
  }

  override ontap(event: ControlEvent): void {
    const item = event.srcControl;
    if (!(item instanceof Item) || !coreItems.isSelectable(item)) {
      return;
    }
    event.setMarked();
    // With A selected, a tap on B fires selectionChange and then itemPress; a second tap on B
    // fires itemPress alone.
    if (item !== this.getSelectedItem()) {
      this.setSelection(item);
      this.fireSelectionChange({ selectedItem: item });
    }
    this.fireItemPress({ item });
  }

  /** On release, which would else go to the field that gets the focus back. */
  override onkeyup(event: ControlEvent): void {
    if (event.which === Keys.SPACE || event.which === Keys.ENTER) {
      this.ontap(event);
    }
  }

  _moveFocus(event: ControlEvent, key: NavigationKey): void {
    if (this.getKeyboardNavigationMode() === 'Delimited') {
      event.setMarked();
      event.preventDefault();
      // The step runs over selectable items only and starts from the item the event came from.
      // Without a target the focus stays, yet the key is used up, so the browser doesn't scroll.
      coreItems.step(this.getSelectableItems(), coreItems.resolve(event.srcControl), key)?.focus();
    }
  }
}
export default SelectList;

/**
 * An item that is null or has no DOM is passed over; the renderer writes the same class and state
 * from getSelectedItem when it draws the item.
 */
function mark(item: Item | null, isSelected: boolean): void {
  const element = item?.getDomRef();
  element?.classList.toggle(SelectListRenderer.SELECTED_CLASS, isSelected);
  element?.setAttribute('aria-selected', String(isSelected));
}
