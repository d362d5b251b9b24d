/** Covers a table whose content is out of date, and keeps the focus away from what lies beneath. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import ListBaseRenderer from '../ListBaseRenderer.ts';
import type { Table } from '../Table.ts';

export class TableOverlay {
  readonly _table: Table;
  _hadFocus = false;

  constructor(table: Table) {
    this._table = table;
  }

  /** The overlay is no part of what the renderer writes. */
  beforeRendering(): void {
    const overlay = this._table.getDomRef('overlay');
    this._hadFocus = overlay === document.activeElement;
    overlay?.remove();
  }

  afterRendering(): void {
    const table = this._table;
    const root = table.getDomRef();
    if (root && table.getShowOverlay()) {
      root.append(this._create());
      if (this._hadFocus || root.contains(document.activeElement)) {
        this._focus();
      }
    } else if (this._hadFocus) {
      table.focus();
    }
  }

  /** Answers whether the focus has gone to the overlay instead. */
  catchFocus({ target }: ControlEvent): boolean {
    const table = this._table;
    const overlay = table.getDomRef('overlay');
    const isOwnRow = ['tblHeader', 'tblFooter', 'nodata'].some(
      (part) => target.id === table.getId(part),
    );
    if (!overlay || isOwnRow) {
      return false;
    }
    if (target !== overlay) {
      this._focus();
    }
    return true;
  }

  _focus(): void {
    this._table._bIgnoreFocusIn = true;
    this._table.getDomRef('overlay')?.focus();
    this._table._bIgnoreFocusIn = false;
  }

  _create(): HTMLElement {
    const labels = [
      ListBaseRenderer.getAriaLabelledBy(this._table),
      ListBaseRenderer.getAriaAnnouncement('TABLE_INVALID'),
    ];
    const overlay = document.createElement('div');
    overlay.id = this._table.getId('overlay');
    overlay.className = 'kawUiOverlay kawMTableOverlay';
    overlay.tabIndex = 0;
    overlay.setAttribute('role', 'region');
    overlay.setAttribute('aria-labelledby', labels.join(' ').trim());
    return overlay;
  }
}
export default TableOverlay;
