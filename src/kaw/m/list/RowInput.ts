/** What presses and keys on a row do. */
import { Timers } from '../../base/util/Timers.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import shownEntries from '../../ui/model/support/shownEntries.ts';
import type { ListItemBase } from '../ListItemBase.ts';

/** Milliseconds for which Enter shows the row pressed. */
const ACTIVE_TIME = 180;

export class RowInput {
  readonly _row: ListItemBase;
  readonly _timers = new Timers();
  /** The press under way belongs to a control in the row. */
  _isPressTaken = false;

  constructor(row: ListItemBase) {
    this._row = row;
  }

  destroy(): void {
    this._timers.stopAll();
  }

  /**
   * The outcome is kept for `tap`, which comes as an event of its own. An event without `touches`
   * counts as one finger, so a mouse can make the row active, while two fingers cannot.
   */
  startPress(event: ControlEvent): void {
    this._isPressTaken = event.isMarked();
    if (!this._isPressTaken && this._row.hasActiveType() && (event.touches?.length ?? 1) === 1) {
      this._row.setActive(true);
    }
  }

  tap(event: ControlEvent): void {
    const row = this._row;
    const isTaken = this._isPressTaken || event.isMarked();
    // Cleared before the early return, or a press that a control has taken would swallow the next
    // tap on the row as well.
    this._isPressTaken = false;
    if (isTaken) {
      return;
    }

    if (row.isIncludedIntoSelection()) {
      this._select();
    } else if (row.hasActiveType()) {
      this._press(event);
    }
    row.informList('Press', event.srcControl);
  }

  space(event: ControlEvent): void {
    if (this._isOnRow(event)) {
      // Even where nothing can be selected, Space on the row must not scroll the page, so this
      // comes before the other checks.
      event.preventDefault();
      if (!event.isMarked() && this._row.isSelectable()) {
        this._select();
        event.setMarked();
      }
    }
  }

  enter(event: ControlEvent): void {
    const row = this._row;
    if (!row.getList() || event.isMarked() || !this._isOnRow(event)) {
      return;
    }

    if (row.isIncludedIntoSelection()) {
      // `space` does the rest: it asks whether the row is selectable, then selects and marks the
      // event.
      event.type = 'kawspace';
      this.space(event);
    } else if (row.hasActiveType()) {
      row.setActive(true);
      this._timers.restart('active', () => row.setActive(false), ACTIVE_TIME);
      this._press(event);
    }
    row.informList('Press', event.srcControl);
  }

  delete(event: ControlEvent): void {
    if (!event.isMarked() && this._isOnRow(event) && this._row.getMode() === 'Delete') {
      // The key counts as used even if nothing is deleted below, so a held key does not go on to
      // other handlers.
      event.preventDefault();
      event.setMarked();
      // a key that is held down would empty the list, and one that is pressed again takes the next entry unseen
      const isHeld = (event.originalEvent as KeyboardEvent | undefined)?.repeat;
      if (!isHeld && !shownEntries.isAhead(this._row)) {
        this._row.informList('Delete');
      }
    }
  }

  keyDown(event: ControlEvent): void {
    if (event.isMarked() || !this._isOnRow(event)) {
      return;
    }
    // `detail` claims the key only if the row has a detail type and a listener. Otherwise the
    // browser's own shortcut stays. The list is told of the key in both cases.
    if (event.code === 'KeyE' && (event.ctrlKey || event.metaKey)) {
      this.detail(event);
    }
    this._row.informList('KeyDown', event);
  }

  /** On the row itself and on its cells, the arrows belong to the list's navigation. */
  arrow(event: ControlEvent): void {
    const isInside =
      event.srcControl !== this._row && !event.target.matches('.kawMTblCellFocusable');
    if (isInside && !event.isMarked()) {
      this._row.informList('ArrowUpDown', event);
    }
  }

  detail(event: ControlEvent): void {
    const row = this._row;
    const isHeard = row.hasListeners('detailPress') || row.hasListeners('detailTap');
    if (row.getType().startsWith('Detail') && isHeard) {
      this.fireDetail();
      event.preventDefault();
      event.setMarked();
    }
  }

  fireDetail(): void {
    this._row.fireDetailTap();
    this._row.fireDetailPress();
  }

  /**
   * In MultiSelect this toggles. In the other modes it can only select: a second tap on a selected
   * row changes nothing, and the list hears of no `Select`.
   */
  _select(): void {
    const row = this._row;
    if (row.getMode() === 'MultiSelect' || !row.getSelected()) {
      const selected = !row.getSelected();
      row.setSelected(selected).informList('Select', selected);
    }
  }

  /** The list hears of a press first. */
  _press(event: ControlEvent): void {
    event.setMarked();
    // The callers run `informList('Press')` right after this returns. The timer puts the row's own
    // events behind that, while the mark is set at once so that handlers further up see it.
    this._timers.start(() => {
      this._row.fireTap();
      this._row.firePress();
    });
  }

  _isOnRow(event: ControlEvent): boolean {
    // Both are needed: plain markup inside the row can have the row as its control, but is not the
    // row's own element.
    return event.srcControl === this._row && event.target === this._row.getDomRef();
  }
}
export default RowInput;
