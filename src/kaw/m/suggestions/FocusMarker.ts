/**
 * The real focus stays in the field while the keys move through its suggestions. A marker shows where
 * they are, and is in one place at a time: in the field, on a row, or on the value state header.
 */

import type { InputBase } from '../InputBase.ts';
import type { NavigationKey } from '../inputUtils/coreItems.ts';
import coreItems from '../inputUtils/coreItems.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import type { SuggestionsPopover } from '../SuggestionsPopover.ts';

/** Above the first row lies the header, where it shows, and above that the field. */
export type Place = ListItemBase | 'header' | 'field';

export class FocusMarker {
  isOnHeader = false;

  private readonly owner: SuggestionsPopover;
  private readonly field: InputBase;
  private marked: ListItemBase | undefined;

  constructor(owner: SuggestionsPopover, field: InputBase) {
    this.owner = owner;
    this.field = field;
  }

  get row(): ListItemBase | undefined {
    return this.marked?.isDestroyed() ? undefined : this.marked;
  }

  /** Among the visible rows: that of the selected one, else of the marked one. */
  getIndex(): number {
    const current = this.owner.getItemsContainer()?.getSelectedItem() ?? this.row;
    return current ? this.getRows().indexOf(current) : -1;
  }

  findTarget(key: NavigationKey, hasSelection: boolean): Place {
    const rows = this.getRows();
    const index = this.getIndex();
    const showsHeader = this.owner._getValueStateHeader().getValueState() !== 'None';
    const top = showsHeader ? 'header' : rows[0];
    const isInField = this.field.hasStyleClass('kawMFocus');

    const targets: Record<NavigationKey, () => Place | undefined> = {
      kawdown: () => {
        if (this.isOnHeader) {
          return rows[0];
        }
        return isInField && !hasSelection ? top : (rows[index + 1] ?? rows.at(-1));
      },
      kawup: () => {
        if (this.isOnHeader || index < 0) {
          return 'field';
        }
        return rows[index - 1] ?? (showsHeader ? 'header' : 'field');
      },
      kawhome: () => top,
      kawend: () => rows.at(-1),
      kawpagedown: () => coreItems.step(rows, rows[index], key),
      kawpageup: () => coreItems.step(rows, rows[index], key),
    };
    return targets[key]() ?? 'field';
  }

  moveTo(place: Place): void {
    const row = typeof place === 'string' ? undefined : place;
    this.row?.removeStyleClass('kawMLIBFocused');
    this.marked = row?.addStyleClass('kawMLIBFocused');
    this.isOnHeader = place === 'header';
    this.owner.getItemsContainer()?.toggleStyleClass('kawMListFocus', !!row);
    this.owner._getValueStateHeader().toggleStyleClass('kawMPseudoFocus', this.isOnHeader);
    this.field.toggleStyleClass('kawMFocus', place === 'field' && this.field._hasFocus());
    if (row) {
      this.markEnds();
    }

    const id = this.getActiveId();
    if (id) {
      this.field.getFocusDomRef()?.setAttribute('aria-activedescendant', id);
    } else {
      this.field.getFocusDomRef()?.removeAttribute('aria-activedescendant');
    }
  }

  /** What screen readers take for focused, unless it is the field. */
  getActiveId(): string | undefined {
    const header = this.owner._getValueStateHeader();
    return (this.isOnHeader ? (header.getFormattedText() ?? header) : this.row)?.getId();
  }

  private getRows(): ListItemBase[] {
    return this.owner.getItemsContainer()?.getVisibleItems() ?? [];
  }

  /** The frame of the marker is rounded at the ends of the list. */
  private markEnds(): void {
    const rows = this.getRows();
    const list = this.owner.getItemsContainer()?.getDomRef();
    for (const [end, row] of Object.entries({ first: rows[0], last: rows.at(-1) })) {
      const name = `data-kaw-ui-${end}-suggestion-item`;
      list?.querySelector(`[${name}]`)?.removeAttribute(name);
      row?.getDomRef()?.setAttribute(name, '');
    }
  }
}

export default FocusMarker;
