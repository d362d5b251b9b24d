/** The keys that move the focus into a row, out of it and to the same place in its neighbour, and Ctrl+A. */
import { Element as ControlElement } from '../../ui/core/Element.ts';
import Focusable from '../../ui/dom/Focusable.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import focusRing from '../popup/focusRing.ts';
import tabbablesIn from './tabbablesIn.ts';

const ARROWS = new Set<number>([Keys.ARROW_DOWN, Keys.ARROW_UP]);
const CELL = '.kawMTblCellFocusable';

export class RowKeys {
  readonly _list: ListBase;
  /** Where in a row F7 has left it. */
  _iFocusIndexOfItem: number | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  onKeyDown(event: ControlEvent): void {
    // Here the focus is on the container and not in a row, so there is no row to find, and the
    // arrow leads into the rows.
    if (event.target === this._list.getNavigationRoot() && ARROWS.has(event.which ?? 0)) {
      event.preventDefault();
      this._list._navigation.enterRows();
      return;
    }
    const row = event.isMarked() ? undefined : this._findRow(event.target);
    if (row && this._handle(row, event)) {
      event.preventDefault();
      event.setMarked();
    }
  }

  moveToNeighbour(row: ListItemBase, event: ControlEvent): void {
    // In a multi-line field the arrows move the caret, so the event is left untouched.
    if (event.target instanceof HTMLTextAreaElement) {
      return;
    }
    const rows = this._list._positions.getShownOrder().filter((each) => each.getVisible());
    const step = event.which === Keys.ARROW_UP ? -1 : 1;
    const next = rows.indexOf(row) + step;
    // One group header is stepped over: from the first of [a, header, b], down looks at index 1
    // and takes index 2. Past either end the result is undefined, and the event stays unmarked.
    const neighbour = rows[next]?.isGroupHeader() ? rows[next + step] : rows[next];
    if (!neighbour) {
      return;
    }

    const tabbables = neighbour.getTabbables();
    // The same position is tried first. From the third of three fields into a row with two, index
    // 2 is missing and the last one is taken. A row without any gets the focus itself.
    const target = tabbables[row.getTabbables().indexOf(event.target)] ?? tabbables.at(-1);
    (target ?? neighbour).focus();
    if (target instanceof HTMLInputElement) {
      target.select();
    }
    event.preventDefault();
    event.setMarked();
  }

  /** Answers whether the key has a meaning where it was pressed. */
  _handle(row: ListItemBase, event: ControlEvent): boolean {
    const { target, which } = event;
    const isOnRow = target === row.getDomRef();

    if (which === Keys.A && (event.ctrlKey || event.metaKey)) {
      // Inside a field the answer is false, so that Ctrl+A still selects the field's text.
      return isOnRow && this._list.getMode() === 'MultiSelect' && this._toggleAll(event);
    }
    // The order matters: a cell is tested before the row, and what remains for F2 is a control
    // inside, from which it leads back out to the cell, or to the row if there is none.
    if ((which === Keys.ENTER || which === Keys.F2) && target.matches(CELL)) {
      focusRing.enter(tabbablesIn(target)[0]);
    } else if (which === Keys.F2 && isOnRow) {
      focusRing.enter(row.getTabbables()[0]);
    } else if (which === Keys.F2) {
      (target.closest<HTMLElement>(CELL) ?? row).focus();
    } else if (which === Keys.F7 && isOnRow) {
      // The index is kept for the whole list, so F7 on another row goes to the same place there.
      // With nothing stored, -1 finds nothing and the first tabbable is used.
      const former = focusablesOf(row)[this._iFocusIndexOfItem ?? -1];
      focusRing.enter(former ?? row.getTabbables()[0]);
    } else if (which === Keys.F7) {
      this._iFocusIndexOfItem = focusablesOf(row).indexOf(target);
      row.focus();
    } else {
      return false;
    }
    return true;
  }

  _toggleAll(event: ControlEvent): true {
    const list = this._list;
    const onlyClears = list.getMultiSelectMode() === 'ClearAll';
    // ClearAll answers to Ctrl+Shift+A only, the other modes to Ctrl+A only. The wrong combination
    // changes nothing but still counts as handled, which keeps the browser from selecting the
    // page.
    if (onlyClears !== !!event.shiftKey) {
      return true;
    }
    if (onlyClears || list.isAllSelectableSelected()) {
      list.removeSelections(false, true);
      event.setMarked('kawMTableClearAll');
    } else {
      list.selectAll(true);
    }
    return true;
  }

  /** A row and its pop-in are one. */
  _findRow(target: HTMLElement): ListItemBase | undefined {
    const part = target.closest('.kawMLIB, .kawMListTblSubRow');
    const row = ControlElement.getElementById<ListItemBase>(
      part?.getAttribute('data-kaw-ui-related') ?? part?.id,
    );
    // `closest` finds the innermost row, which may belong to a list nested in a cell. Its keys are
    // not for this list.
    return row?.getList?.() === this._list ? row : undefined;
  }
}
export default RowKeys;

/**
 * Counts what lies inside the row's elements, not those elements themselves. F7 stores and reads
 * its index by this same order, so both must use it.
 */
function focusablesOf(row: ListItemBase): HTMLElement[] {
  return row
    ._getElements()
    .flatMap((part) => Array.from(part.querySelectorAll<HTMLElement>('*')))
    .filter(Focusable.isFocusable);
}
