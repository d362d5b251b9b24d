/** Selects the rows between an anchor and another row while Shift is held. Only visible rows count. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';

interface Range {
  anchor: ListItemBase;
  /** The state that the range gives its rows. */
  selected: boolean;
  /** Fixed by the first arrow key. */
  direction?: -1 | 1;
}

export class RangeSelection {
  readonly _list: ListBase;
  _mRangeSelection: Range | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  onKeyDown(row: ListItemBase, event: ControlEvent): void {
    const isShiftAlone = event.shiftKey && !event.ctrlKey && !event.altKey && !event.metaKey;
    const isLeaving = event.which === Keys.TAB || event.which === Keys.F6;
    if (!isShiftAlone || isLeaving || row.getMode() !== 'MultiSelect') {
      this._mRangeSelection = undefined;
    } else if (this._list.getVisibleItems().some((each) => each.getSelected())) {
      this._mRangeSelection ??= { anchor: row, selected: row.getSelected() };
    }
  }

  onKeyUp(event: ControlEvent): void {
    if (event.which === Keys.SHIFT) {
      this._mRangeSelection = undefined;
    }
  }

  /** The user has changed a row. Answers whether that was part of a range. */
  extendTo(row: ListItemBase, selected: boolean): boolean {
    const range = this._mRangeSelection;
    if (!range) {
      return false;
    }
    const rows = this._list.getVisibleItems();
    const from = rows.indexOf(range.anchor);
    const to = rows.indexOf(row);

    if (!range.selected || from < 0) {
      this._list._selection.report([row]);
      this._mRangeSelection = { anchor: row, selected };
    } else if (!selected) {
      row.setSelected(true);
    } else {
      const between = from < to ? rows.slice(from + 1, to) : rows.slice(to + 1, from).reverse();
      const changed = between.filter((each) => each.isSelectable() && !each.getSelected());
      this._list._selection._setMany(changed, (each) => each.setSelected(true));
      this._list._selection.report([...changed, row]);
    }
    return true;
  }

  /** Shift and an arrow key; the focus follows by the list's navigation. */
  step(row: ListItemBase, event: ControlEvent, direction: -1 | 1): void {
    this.onKeyDown(row, event);
    const range = this._mRangeSelection;
    if (!range) {
      return;
    }
    const rows = this._list._positions.getShownOrder().filter((each) => each.getVisible());
    const neighbour = rows[rows.indexOf(row) + direction];
    if (!neighbour) {
      this._mRangeSelection = undefined;
      event.setMarked();
      return;
    }

    if (row === range.anchor || !range.direction) {
      range.direction = direction;
    }
    const isTurningBack = range.direction !== direction;
    const target = isTurningBack ? row : neighbour;
    const selected = isTurningBack && range.selected && row.getSelected() ? false : range.selected;
    if (target.getSelected() !== selected) {
      this._list.setSelectedItem(target, selected, true);
    }
  }
}
export default RangeSelection;
