/**
 * Keyboard navigation over a list of elements of the document: the arrow keys, Home, End and the
 * page keys move the focus among them, and the Tab key meets only one of them. Added to a control as
 * an event delegate.
 */
import { declareClass } from '../../base/declareClass.ts';
import { EventProvider } from '../../base/EventProvider.ts';
import Focusable from '../../dom/Focusable.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import Keys from '../../events/KeyCodeTable.ts';

type Modifier = 'alt' | 'ctrl' | 'meta' | 'shift';
type Movement = 'kawnext' | 'kawprevious' | 'kawhome' | 'kawend';

const Events = {
  /** The focus is about to move; a listener that prevents the default moves it itself. */
  BeforeFocus: 'BeforeFocus',
  /** An item has received the focus. */
  AfterFocus: 'AfterFocus',
  /** The mouse was pressed on the item that has the focus already. */
  FocusAgain: 'FocusAgain',
  FocusLeave: 'FocusLeave',
  /** A key would move past the first or the last item. */
  BorderReached: 'BorderReached',
} as const;

export class ItemNavigation extends EventProvider {
  static {
    declareClass(this, 'kaw.ui.core.delegate.ItemNavigation');
    // Items are no output of the control, so navigating them does not depend on its rendering.
    Object.assign(this.prototype, { canSkipRendering: true });
  }

  static Events = Events;

  declare oDomRef: HTMLElement | null;
  declare aItemDomRefs: HTMLElement[];
  /** The item that had the focus last; -1 until then. */
  declare iFocusedIndex: number;
  /** The item that gets the focus when it comes from outside. */
  declare iSelectedIndex: number;

  /** Tab index of the item that the Tab key reaches, and of all others. */
  declare iActiveTabIndex: number;
  declare iTabIndex: number;

  declare iPageSize: number;
  declare iColumns: number;
  /** Moving up and down stays in the column. */
  declare bNoColumnChange: boolean;
  declare bCycling: boolean;
  declare bTableMode: boolean;
  declare bTableList: boolean;
  /** Home and End stay in the row; with Ctrl they go to the very first and last item. */
  declare bHomeEndColumnMode: boolean;
  declare bHomeEndColumnModeCtrl: boolean;
  declare oDisabledModifiers: Partial<Record<Movement, Modifier[]>>;

  constructor(
    root: HTMLElement | null = null,
    items: HTMLElement[] = [],
    isOutOfTabChain: boolean = false,
  ) {
    super();
    this.oDomRef = root;
    this.aItemDomRefs = [];
    this.iFocusedIndex = -1;
    this.iSelectedIndex = -1;
    this.iActiveTabIndex = isOutOfTabChain ? -1 : 0;
    this.iTabIndex = -1;
    this.iPageSize = -1;
    this.iColumns = 0;
    this.bNoColumnChange = false;
    this.bCycling = true;
    this.bTableMode = false;
    this.bTableList = false;
    this.bHomeEndColumnMode = false;
    this.bHomeEndColumnModeCtrl = false;
    this.oDisabledModifiers = {};
    this.setItemDomRefs(items);
  }

  override destroy(): void {
    this.oDomRef = null;
    this.aItemDomRefs = [];
    this.iFocusedIndex = -1;
    super.destroy();
  }

  getRootDomRef(): HTMLElement | null {
    return this.oDomRef;
  }

  setRootDomRef(root: HTMLElement | null): this {
    this.oDomRef = root;
    return this;
  }

  getItemDomRefs(): HTMLElement[] {
    return this.aItemDomRefs;
  }

  /**
   * The order of the items is that of the navigation. Entries may be empty. The focused item stays that, also where
   * others have come or gone before it.
   */
  setItemDomRefs(items: HTMLElement[]): this {
    const focused = this.getFocusedDomRef();
    const place = focused ? items.indexOf(focused) : -1;
    this.aItemDomRefs = items;
    this.iFocusedIndex = place < 0 ? Math.min(this.iFocusedIndex, items.length - 1) : place;
    return this.setItemsTabindex();
  }

  updateReferences(root: HTMLElement | null, items: HTMLElement[]): this {
    return this.setRootDomRef(root).setItemDomRefs(items);
  }

  /** Makes the Tab key meet the focused item; before there is one, the selected or the first. */
  setItemsTabindex(): this {
    const active = this._getEntryIndex();
    this.aItemDomRefs.forEach((item, index) => {
      const tabIndex = String(index === active ? this.iActiveTabIndex : this.iTabIndex);
      const isMarked = item?.hasAttribute('tabindex') || index === active;
      if (item && isMarked && item.getAttribute('tabindex') !== tabIndex) {
        item.setAttribute('tabindex', tabIndex);
      }
    });
    return this;
  }

  /** Makes the Tab key meet exactly one item, also where the navigation was out of its reach. */
  setTabIndex0(): this {
    this.iActiveTabIndex = 0;
    this.iTabIndex = -1;
    return this.setItemsTabindex();
  }

  getFocusedIndex(): number {
    return this.iFocusedIndex;
  }

  getFocusedDomRef(): HTMLElement | undefined {
    return this.aItemDomRefs[this.iFocusedIndex];
  }

  /** Remembers the position and leaves the focus where it is. */
  setFocusedIndex(index: number): this {
    this.iFocusedIndex = Math.max(-1, Math.min(index, this.aItemDomRefs.length - 1));
    return this.setItemsTabindex();
  }

  setSelectedIndex(index: number): this {
    this.iSelectedIndex = index;
    return this.iFocusedIndex < 0 ? this.setItemsTabindex() : this;
  }

  setCycling(isCycling: boolean): this {
    this.bCycling = isCycling;
    return this;
  }

  /** How many items the page keys pass. */
  setPageSize(count: number): this {
    this.iPageSize = count;
    return this;
  }

  /** The items stand in rows of that many columns. */
  setColumns(count: number, noColumnChange = false): this {
    this.iColumns = count;
    this.bNoColumnChange = noColumnChange;
    return this;
  }

  setHomeEndColumnMode(inRow: boolean, withCtrl: boolean): this {
    this.bHomeEndColumnMode = inRow;
    this.bHomeEndColumnModeCtrl = withCtrl;
    return this;
  }

  /** In a table, moving sideways ends at the end of the row. */
  setTableMode(isTable: boolean, isList = false): this {
    this.bTableMode = isTable;
    this.bTableList = isTable && isList;
    return this;
  }

  /** Modifier keys that switch a movement off; with any other it works as without. */
  setDisabledModifiers(modifiers: Partial<Record<Movement, Modifier[]>>): this {
    this.oDisabledModifiers = modifiers;
    return this;
  }

  getDisabledModifiers(): Partial<Record<Movement, Modifier[]>> {
    return this.oDisabledModifiers;
  }

  focusItem(index: number, event?: ControlEvent, preventScroll = false): void {
    const item = this.aItemDomRefs[index];
    if (!item) {
      return;
    }
    if (index === this.iFocusedIndex && item === document.activeElement) {
      this.fireEvent(Events.FocusAgain, { index, event });
      return;
    }
    if (this.fireEvent(Events.BeforeFocus, { index, event }, true) === false) {
      return;
    }
    this.setFocusedIndex(index);
    item.focus({ preventScroll });
    this.fireEvent(Events.AfterFocus, { index, event });
  }

  onfocusin(event: ControlEvent): void {
    if (event.target === this.oDomRef) {
      this.focusItem(this._getEntryIndex(), event);
      return;
    }
    const index = this.aItemDomRefs.indexOf(event.target);
    if (index >= 0 && index !== this.iFocusedIndex) {
      this.focusItem(index, event);
    }
  }

  /** A press inside an item means the item, unless something else in there takes the focus. */
  onmousedown(event: ControlEvent): void {
    const index = this.aItemDomRefs.findIndex((item) => item?.contains(event.target));
    for (
      let node: HTMLElement | null = event.target;
      node && index >= 0;
      node = node.parentElement
    ) {
      if (node === this.aItemDomRefs[index]) {
        this.focusItem(index, event);
        return;
      }
      if (Focusable.isFocusable(node)) {
        return;
      }
    }
  }

  onkawfocusleave(event: ControlEvent): void {
    const related = event.relatedControlId ? document.getElementById(event.relatedControlId) : null;
    if (related && this.oDomRef?.contains(related)) {
      return;
    }
    const index = this.iFocusedIndex;
    if (this.iSelectedIndex >= 0) {
      this.setFocusedIndex(this.iSelectedIndex);
    }
    this.fireEvent(Events.FocusLeave, { index, event });
  }

  onkawnext(event: ControlEvent): void {
    const isVertical = event.keyCode === Keys.ARROW_DOWN;
    this._move(event, 'kawnext', (index) => this._getNeighbour(index, 1, isVertical));
  }

  onkawprevious(event: ControlEvent): void {
    const isVertical = event.keyCode === Keys.ARROW_UP;
    this._move(event, 'kawprevious', (index) => this._getNeighbour(index, -1, isVertical));
  }

  onkawpagedown(event: ControlEvent): void {
    this._move(event, null, (index) => this._getPage(index, 1));
  }

  onkawpageup(event: ControlEvent): void {
    this._move(event, null, (index) => this._getPage(index, -1));
  }

  onkawhome(event: ControlEvent): void {
    this._jump(event, 'kawhome', 0);
  }

  onkawend(event: ControlEvent): void {
    this._jump(event, 'kawend', this.aItemDomRefs.length - 1);
  }

  onkawnextmodifiers(event: ControlEvent): void {
    this.onkawnext(event);
  }

  onkawpreviousmodifiers(event: ControlEvent): void {
    this.onkawprevious(event);
  }

  onkawhomemodifiers(event: ControlEvent): void {
    this.onkawhome(event);
  }

  onkawendmodifiers(event: ControlEvent): void {
    this.onkawend(event);
  }

  /** The item that the focus enters from outside. */
  _getEntryIndex(): number {
    if (this.iFocusedIndex >= 0) {
      return this.iFocusedIndex;
    }
    return Math.max(0, this.iSelectedIndex);
  }

  /** Keys inside an item, say in a field, belong to what is there. */
  _skipNavigation(event: ControlEvent, movement: Movement | null): boolean {
    const disabled = (movement && this.oDisabledModifiers[movement]) ?? [];
    return (
      !this.aItemDomRefs.includes(event.target) ||
      disabled.some((modifier) => event[`${modifier}Key`])
    );
  }

  /** Follows the steps from the focused item to the next one that can take the focus. */
  _move(
    event: ControlEvent,
    movement: Movement | null,
    step: (index: number) => number | null,
  ): void {
    if (this._skipNavigation(event, movement)) {
      return;
    }
    event.preventDefault();
    event.stopPropagation();

    const start = this.iFocusedIndex;
    let index = step(start);
    while (index !== null && index !== start && !Focusable.isFocusable(this.aItemDomRefs[index])) {
      index = step(index);
    }
    if (index === null) {
      this.fireEvent(Events.BorderReached, { index: start, event });
    } else if (index !== start) {
      this.focusItem(index, event);
    }
  }

  /** Null at the border. */
  _getNeighbour(index: number, direction: 1 | -1, isVertical: boolean): number | null {
    const { length } = this.aItemDomRefs;
    const columns = this.iColumns;
    if (!columns || !isVertical) {
      const next = index + direction;
      if (this.bTableMode && columns && getRow(next, columns) !== getRow(index, columns)) {
        return null;
      }
      return next >= 0 && next < length ? next : this._wrap(direction);
    }

    const next = index + direction * columns;
    if (next >= 0 && next < length) {
      return next;
    }
    if (this.bTableMode || this.bNoColumnChange) {
      return this.bCycling ? this._getColumnEnd(index % columns, direction) : null;
    }
    const column = (index % columns) + direction;
    return column >= 0 && column < columns
      ? this._getColumnEnd(column, direction)
      : this._wrap(direction);
  }

  /** Where a movement continues that comes into a column from above (1) or from below (-1). */
  _getColumnEnd(column: number, direction: 1 | -1): number {
    if (direction > 0) {
      return column;
    }
    const last = this.aItemDomRefs.length - 1;
    const lastRow = getRow(last, this.iColumns);
    const index = lastRow * this.iColumns + column;
    return index <= last ? index : index - this.iColumns;
  }

  _wrap(direction: 1 | -1): number | null {
    if (!this.bCycling) {
      return null;
    }
    return direction > 0 ? 0 : this.aItemDomRefs.length - 1;
  }

  /** The last step of a long list ends at its end. A list of one page has nothing to turn. */
  _getPage(index: number, direction: 1 | -1): number | null {
    const last = this.aItemDomRefs.length - 1;
    const border = direction > 0 ? last : 0;
    if (this.iPageSize <= 0 || this.iPageSize > last || index === border) {
      return null;
    }
    return Math.max(0, Math.min(last, index + direction * this.iPageSize));
  }

  _jump(event: ControlEvent, movement: 'kawhome' | 'kawend', border: number): void {
    const columns = this.iColumns;
    const isModified = event.ctrlKey || event.metaKey;
    const isInRow = this.bHomeEndColumnMode && !(isModified && this.bHomeEndColumnModeCtrl);
    const direction = movement === 'kawhome' ? 1 : -1;

    // Where the border itself can't take the focus, the nearest item behind it does.
    let next: number | null = border;
    if (columns && (isInRow || this.bTableMode)) {
      const rowStart = getRow(this.iFocusedIndex, columns) * columns;
      const rowBorder = movement === 'kawhome' ? rowStart : rowStart + columns - 1;
      const isThere = this.iFocusedIndex === rowBorder;
      next =
        this.bTableMode && isThere ? border : Math.min(rowBorder, this.aItemDomRefs.length - 1);
    }
    this._move(event, movement, (index) => {
      const result = next;
      next = null;
      return result ?? index + direction;
    });
  }
}

function getRow(index: number, columns: number): number {
  return Math.floor(index / columns);
}

export default ItemNavigation;
