/** The control in a table's header that selects all rows, or that only clears the selection. */
import { Icon } from '../../ui/core/Icon.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import { CheckBox } from '../CheckBox.ts';
import getText from '../shared/getText.ts';
import type { Table } from '../Table.ts';
import Util from './Util.ts';

/**
 * Both controls are made on first need and then kept until destroy. Which one counts is worked out
 * anew from the table's modes on each call, so a change of mode needs no cleaning up here.
 */
export class TableSelectAll {
  readonly _table: Table;
  _checkBox: CheckBox | undefined;
  _clearIcon: Icon | undefined;

  constructor(table: Table) {
    this._table = table;
  }

  destroy(): void {
    this._checkBox?.destroy('KeepDom');
    this._clearIcon?.destroy('KeepDom');
  }

  /** The one that the table's modes call for, if any. */
  getControl(): CheckBox | Icon | undefined {
    // Undefined outside MultiSelect, and also in MultiSelect when mass selection is prevented and
    // the mode isn't ClearAll.
    return this._onlyClears() ? this._getClearIcon() : this.getCheckBox();
  }

  hasCheckBox(): boolean {
    return (
      this._table.getMode() === 'MultiSelect' &&
      !this._onlyClears() &&
      !this._table.bPreventMassSelection
    );
  }

  getCheckBox(): CheckBox | undefined {
    // A box made earlier isn't handed out once the modes no longer call for it.
    if (!this.hasCheckBox()) {
      return undefined;
    }
    if (!this._checkBox) {
      const table = this._table;
      this._checkBox = new CheckBox(table.getId('sa'), {
        activeHandling: false,
        selected: table.isAllSelectableSelected(),
      })
        .addStyleClass('kawMLIBSelectM')
        .attachSelect((event) => this._setAll(event.getParameter('selected')))
        .setParent(table, null, true);
      this._checkBox.useEnabledPropagator(false);
    }
    // Set on each call, so that a box made earlier gets the current text too.
    return this._checkBox.setAggregation('tooltip', getText('TABLE_SELECT_ALL_TOOLTIP'), true);
  }

  /**
   * Brings the control in line with the table's selection. It makes neither control: one that
   * doesn't exist yet is passed over.
   */
  update(): void {
    const table = this._table;
    if (table.getMode() !== 'MultiSelect') {
      return;
    }
    Util.hideSelectionLimitPopover();
    if (this._onlyClears()) {
      this._clearIcon?.toggleStyleClass('kawMTableDisableClearAll', !table.getSelectedItem());
    } else if (this._checkBox) {
      const isAll = table.isAllSelectableSelected();
      const header = table.getDomRef('tblHeader');
      this._checkBox.setSelected(isAll);
      // The header row and those of its descendants that already carry the attribute follow the
      // box. Without a rendered header the list is empty, and only the box changes.
      for (const element of header ? [header, ...header.querySelectorAll('[aria-selected]')] : []) {
        element.setAttribute('aria-selected', String(isAll));
      }
    }
  }

  /** A key on the header row or in its mode cell works the control. Answers whether it was there. */
  onKey(event: ControlEvent): boolean {
    const table = this._table;
    const isThere =
      event.target === table.getDomRef('tblHeader') ||
      event.target === table.getDomRef('tblHeadModeCol');
    // Keys from the box or icon itself have another target, and a marked event has already been
    // dealt with elsewhere.
    if (!isThere || event.isMarked()) {
      return false;
    }
    // The key counts as used from here on, even if mass selection is prevented and neither branch
    // below does anything.
    event.preventDefault();
    event.setMarked();

    const box = this.getCheckBox();
    if (box) {
      // The box is flipped first, because the event reports its new state. An unselected box
      // becomes selected, fires true, and the handler attached in getCheckBox passes that to
      // _setAll, which selects all rows.
      box.setSelected(!box.getSelected()).fireSelect({ selected: box.getSelected() });
    } else if (this._onlyClears()) {
      this._setAll(false);
    }
    return true;
  }

  _onlyClears(): boolean {
    return (
      this._table.getMode() === 'MultiSelect' && this._table.getMultiSelectMode() === 'ClearAll'
    );
  }

  _setAll(selected: boolean): void {
    if (selected) {
      this._table.selectAll(true);
    } else {
      this._table.removeSelections(false, true);
    }
    // where there is nothing to select, no row has told the box so
    this._checkBox?.setSelected(this._table.isAllSelectableSelected());
  }

  _getClearIcon(): Icon {
    this._clearIcon ??= new Icon(this._table.getId('clearSelection'), {
      src: 'kaw-icon://clear-all',
      decorative: true,
      noTabStop: true,
      press: () => this._setAll(false),
    }).setParent(this._table, null, true);
    return this._clearIcon;
  }
}
export default TableSelectAll;
