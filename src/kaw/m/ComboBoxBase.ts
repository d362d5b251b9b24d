import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Event } from '../ui/base/Event.ts';
import { type Change, ManagedObjectWatcher } from '../ui/base/ManagedObjectWatcher.ts';
import type { Item } from '../ui/core/Item.ts';
import { SeparatorItem } from '../ui/core/SeparatorItem.ts';
import focusWithoutKeyboard from '../ui/dom/focusWithoutKeyboard.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import ComboBoxBaseRenderer from './ComboBoxBaseRenderer.ts';
import { ComboBoxTextField } from './ComboBoxTextField.ts';
import { ItemsLoading, type LoadOptions } from './comboBox/ItemsLoading.ts';
import type { Dialog } from './Dialog.ts';
import filterItems, { type ItemFilter } from './inputUtils/filterItems.ts';
import type { FilterResult } from './inputUtils/groupMatches.ts';
import inputsDefaultFilter from './inputUtils/inputsDefaultFilter.ts';
import itemsVisibilityHandler from './inputUtils/itemsVisibilityHandler.ts';
import listItems from './inputUtils/listItems.ts';
import type { ListBase } from './ListBase.ts';
import type { ListItemBase } from './ListItemBase.ts';
import type { Popover } from './Popover.ts';
import type { SuggestionsPopover } from './SuggestionsPopover.ts';
import deviceKind from './shared/deviceKind.ts';

export type ItemChangeEvent = Event<{ name: string; newValue: unknown }, Item>;

/** A text field with items, and a picker that lists them. What a choice means is up to subclasses. */
export abstract class ComboBoxBase extends ComboBoxTextField {
  static {
    declareClass(this, 'kaw.m.ComboBoxBase', {
      metadata: {
        library: 'kaw.m',
        abstract: true,
        defaultAggregation: 'items',
        aggregations: {
          /** A separator item is the header of a group. */
          items: { type: 'kaw.ui.core.Item', multiple: true, singularName: 'item', bindable: true },
          picker: { type: 'kaw.ui.core.Control', multiple: false, visibility: 'hidden' },
        },
        events: {
          /** The items are needed, and there are none: the time to add or bind them. */
          loadItems: {},
        },
      },
      renderer: ComboBoxBaseRenderer,
    });
  }

  constructor(...args: Arguments<ComboBoxBase>) {
    super(...args);
  }

  declare _pickerType: 'Dropdown' | 'Dialog';
  declare _popover: SuggestionsPopover | undefined;
  declare _loading: ItemsLoading;
  declare _watcher: ManagedObjectWatcher;
  declare fnFilter: ItemFilter | undefined;
  /** Not by typing: the picker then stays open without a match. */
  declare bOpenedByKeyboardOrButton: boolean;
  /** The press on the arrow began while the picker was open. */
  declare _bShouldClosePicker: boolean;
  /** The list shows what the caller of `showItems` has chosen. */
  declare _isShowingFiltered: boolean;
  /** Items have come or gone since the rows were made. */
  declare _areRowsStale: boolean;

  /** The popover has just been made, with an empty list. */
  abstract _configurePicker(popover: SuggestionsPopover): void;
  abstract _mapItemToListItem(item: Item): ListItemBase;
  abstract _filterNewRows(): void;
  abstract _onNavigation(row: ListItemBase | undefined, previous: ListItemBase | undefined): void;
  abstract onItemChange(event: ItemChangeEvent): void;
  abstract handleItemRemoval(item: Item): void;

  override init(): void {
    super.init();
    this._pickerType = deviceKind.isPhone() ? 'Dialog' : 'Dropdown';
    this._loading = new ItemsLoading(this);
    this.bOpenedByKeyboardOrButton = false;
    this._bShouldClosePicker = false;
    this._isShowingFiltered = false;
    this._areRowsStale = true;
    this._watcher = new ManagedObjectWatcher((change) => this._onItemsChange(change));
    this._watcher.observe(this, { aggregations: ['items'] });

    // before the picker takes the press for one outside
    const rememberOpen = () => {
      this._bShouldClosePicker = this.isOpen();
    };
    this._arrow
      .addEventDelegate({ ontouchstart: rememberOpen })
      .attachPress(() => this._onArrowPress());
  }

  override exit(): void {
    super.exit();
    this._watcher.disconnect();
    this._loading.destroy();
  }

  // items

  updateItems(): void {
    this.destroyItems().updateAggregation('items');
    if (this.isOpen()) {
      this._updateRows();
    }
    this._loading.finish();
  }

  addItemGroup(
    group: { text?: string; key?: unknown },
    header?: Item | null,
    suppressInvalidate?: boolean,
  ): Item {
    const item = header ?? new SeparatorItem().setText(group.text || String(group.key ?? ''));
    this.addAggregation('items', item, suppressInvalidate);
    return item;
  }

  hasLoadItemsEventListeners(): boolean {
    return this.hasListeners('loadItems');
  }

  /** Calls back when the items are there. */
  loadItems(callback?: () => void, options: LoadOptions = {}): void {
    this._loading.request(callback, options);
  }

  _onItemsChange({ mutation, child }: Change): void {
    this._areRowsStale = true;
    if (mutation === 'insert') {
      child.attachEvent('_change', this.onItemChange, this);
      this._loading.finishSoon();
    } else {
      child.detachEvent('_change', this.onItemChange, this);
      this.handleItemRemoval(child);
    }
  }

  _updateRows(): void {
    const list = this._getList();
    if (list && this._areRowsStale) {
      this._areRowsStale = false;
      listItems.fillList(this.getItems(), list, (item) => this._mapItemToListItem(item));
      this._filterNewRows();
    }
  }

  // filtering

  /** Without a function the default holds again: a word of the item begins with the text. */
  setFilterFunction(filter?: ItemFilter | null): this {
    this.fnFilter = filter ?? undefined;
    return this;
  }

  filterItems(text: string, filter = this.fnFilter ?? inputsDefaultFilter): FilterResult<Item> {
    return filterItems(this, this.getItems(), text, true, this._filtersSecondaryValues(), filter);
  }

  _filtersSecondaryValues(): boolean {
    return false;
  }

  clearFilter(): void {
    itemsVisibilityHandler(
      this.getItems(),
      this.filterItems('', () => true),
    );
  }

  /** Opens the picker with the items that the filter accepts, or with all; with none it stays closed. */
  showItems(filter: ItemFilter = () => true): void {
    if (!this._isChangeable()) {
      return;
    }
    this._loading.whenFilled('showItems', () => {
      const result = this.filterItems(this.getValue() || '_', filter);
      this.syncPickerContent();
      if (result.items.length) {
        itemsVisibilityHandler(this.getItems(), result);
        this._isShowingFiltered = true;
        this.bOpenedByKeyboardOrButton = false;
        this.open();
      }
    });
  }

  // picker

  getPickerType(): 'Dropdown' | 'Dialog' {
    return this._pickerType;
  }

  isPickerDialog(): boolean {
    return this._pickerType === 'Dialog';
  }

  /** There is none until it is first needed. */
  getPicker(): Popover | Dialog | undefined {
    return this._popover?.getPopover();
  }

  _getSuggestionsPopover(): SuggestionsPopover | undefined {
    return this._popover;
  }

  _getList(): ListBase | undefined {
    return this._popover?.getItemsContainer();
  }

  /** Makes the picker if need be, and brings its rows up to date. */
  syncPickerContent(): SuggestionsPopover {
    const popover = this._popover ?? this._createSuggestionsPopover();
    this._updateRows();
    return popover;
  }

  _createSuggestionsPopover(): SuggestionsPopover {
    const popover = new (kaw.ui.requireSync('kaw/m/SuggestionsPopover'))(this, {
      isDialog: this.isPickerDialog(),
      onNavigation: (row, previous) => this._onNavigation(row, previous),
    });
    this._popover = popover;
    this.setAggregation('picker', popover.getPopover());
    popover.initContent();
    popover.getPopover().attachEvent('afterClose', () => {
      this._isShowingFiltered = false;
      this.bOpenedByKeyboardOrButton = false;
      this.toggleIconPressedStyle(false);
      this.clearFilter();
    });
    this._configurePicker(popover);
    return popover;
  }

  isOpen(): boolean {
    return !!this._popover?.isOpen();
  }

  open(): this {
    this.syncPickerContent().open();
    return this;
  }

  close(): this {
    this._popover?.close();
    return this;
  }

  _onArrowPress(): void {
    const closes = this._bShouldClosePicker;
    this._bShouldClosePicker = false;
    if (this._isChangeable()) {
      // a finger doesn't bring it, and it would go back to the field before when the picker closes
      focusWithoutKeyboard(this.getFocusDomRef(), () => this.focus());
      this._toggle(closes);
    }
  }

  /** From a filtered list the way leads to the full one first. */
  _toggle(closes: boolean): void {
    if (this._isShowingFiltered) {
      this._isShowingFiltered = false;
      this.toggleIconPressedStyle(true);
      this.clearFilter();
    } else if (closes) {
      this.close();
    } else {
      this.loadItems();
      this.bOpenedByKeyboardOrButton = true;
      this.toggleIconPressedStyle(true);
      this.open();
    }
  }

  // input

  override onkawshow(event: ControlEvent): void {
    if (!this._isChangeable()) {
      return;
    }
    event.setMarked();
    event.preventDefault();
    if (!this.isOpen()) {
      this.selectText(0);
    }
    this._toggle(this.isOpen());
  }

  /** F4 is this key too, and has been dealt with. */
  override onkawhide(event: ControlEvent): void {
    if (event.altKey) {
      this.onkawshow(event);
    }
  }

  /** Going into the picker is no leaving. */
  override onkawfocusleave(event: ControlEvent): void {
    if (!this._popover?.hasFocus() && event.relatedControlId !== this.getId()) {
      super.onkawfocusleave(event);
    }
  }

  override shouldValueStateMessageBeOpened(): boolean {
    return super.shouldValueStateMessageBeOpened() && !this.isOpen();
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._updateRows();
    if (!this._isChangeable()) {
      this.close();
    } else if (this.isOpen()) {
      this._popover?.updateValueState();
    }
  }
}
export default ComboBoxBase;
