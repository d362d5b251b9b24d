/** The header row and the footer row of a table: a cell for each one that its rows have. */
import Localization from '../../base/i18n/Localization.ts';
import type { Control } from '../../ui/core/Control.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import LabelEnablement from '../../ui/core/LabelEnablement.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { Column } from '../Column.ts';
import modeOrder from '../list/modeOrder.ts';
import getText from '../shared/getText.ts';
import type { Table } from '../Table.ts';
import tableCells from './tableCells.ts';

/**
 * Writes the header or the footer rows of a table through the render manager. One ColumnPass
 * serves one part and one rendering: it opens the group and the row, writes the cells from the
 * start of the row to its end, and gathers the ids of those that carry a column index. The order
 * of the calls is thus both the visible order and the numbering. For the header, the gathered ids
 * are then left on the table.
 */
const PARTS = {
  Head: { group: 'thead', row: 'Header', cell: 'th', role: 'columnheader' },
  Foot: { group: 'tfoot', row: 'Footer', cell: 'td', role: 'gridcell' },
};

type Part = keyof typeof PARTS;

function renderColumns(rm: RendererInterface, table: Table, part: Part): void {
  const ids = new ColumnPass(rm, table, part).render();
  // The footer's ids are dropped; only those of the header are kept on the table.
  if (part === 'Head') {
    table._colHeaderAriaOwns = ids;
  }
}

class ColumnPass {
  readonly _rm: RendererInterface;
  readonly _table: Table;
  readonly _part: Part;
  readonly _isHead: boolean;
  /** Without any header, the row is there only for the widths. */
  readonly _isHidden: boolean;
  /**
   * Grows with each call of _open, and its length is the column index of the cell, so cells must
   * be opened in the order in which they are shown.
   */
  readonly _ids: string[] = [];

  constructor(rm: RendererInterface, table: Table, part: Part) {
    this._rm = rm;
    this._table = table;
    this._part = part;
    this._isHead = part === 'Head';
    // A footer never counts as hidden, even where no column has a header.
    this._isHidden = this._isHead && !table._hasColumnHeaders();
  }

  /** Answers the ids of the cells that the keyboard grid counts. */
  render(): string[] {
    const { _rm: rm, _table: table } = this;
    const { group, row } = PARTS[this._part];
    const id = table.getId(`tbl${row}`);

    rm.openStart(group).class(`kawMTableT${this._part}`).openEnd();
    rm.openStart('tr', id).class('kawMListTblRow').class(`kawMListTbl${row}`).attr('role', 'row');
    // A hidden row is no navigation section and takes no focus; its cells are still written, since
    // they carry the column widths.
    if (this._isHidden) {
      rm.class('kawMListTblHeaderNone').attr('aria-hidden', 'true');
    } else {
      table.addNavSection(id);
      tableCells.makeRowFocusable(rm);
    }
    rm.openEnd();
    // Without items the row itself remains but stays empty, so the first index can then go to the
    // pop-in cell.
    if (table.shouldRenderItems()) {
      this._renderCells();
    }
    rm.close('tr');
    // Comes after the main row is closed, because the pop-in cell stands in a row of its own and
    // takes the last index.
    if (table.hasPopin()) {
      this._renderPopinCell();
    }
    rm.close(group);
    return this._ids;
  }

  _renderCells(): void {
    const table = this._table;
    // The dummy cell is written at one of two places: before the action column if the table has
    // pop-ins, else at the very end. This is the order of tableCells.renderWithDummyCell, and the
    // two must agree or cells stand under the wrong column.
    const hasDummy = table.shouldRenderDummyColumn();

    this._renderPlain('kawMListTblHighlightCol');
    this._renderMode(-1);
    for (const column of table._getCellColumns()) {
      this._renderColumn(column);
    }
    if (hasDummy && table.hasPopin()) {
      this._renderPlain('kawMListTblDummyCell');
    }
    if (table.doItemsNeedTypeColumn()) {
      this._renderOwn('Nav', 'kawMListTblNavCol', 'TABLE_ROW_ACTION');
    }
    this._renderMode(1);
    this._renderPlain('kawMListTblNavigatedCol');
    if (hasDummy && !table.hasPopin()) {
      this._renderPlain('kawMListTblDummyCell');
    }
  }

  _renderMode(side: -1 | 1): void {
    const mode = this._table.getMode();
    // Called with -1 before the columns and with 1 after them. A mode has one value in modeOrder,
    // so at most one of the two calls writes a cell.
    if (modeOrder[mode] === side) {
      const control =
        this._isHead && !this._isHidden ? this._table._selectAll.getControl() : undefined;
      const label = mode === 'Delete' ? 'TABLE_ROW_ACTION' : 'TABLE_SELECTION_COLUMNHEADER';
      this._renderOwn('ModeCol', 'kawMListTblSelCol', label, control);
    }
  }

  _renderColumn(column: Column): void {
    const rm = this._rm;
    const content = this._isHead ? column.getHeader() : column.getFooter();

    // The header cell is opened with the column itself, and openHeaderMenu relies on the column's
    // DOM reference being that cell. The footer cell needs an id of its own beside it.
    this._open(this._isHead ? column : column.getId('footer'), 'kawMListTblCell');
    rm.class(`kawMListTbl${PARTS[this._part].row}Cell`);
    tableCells.writeColumn(rm, column);
    if (this._isHead) {
      // The hint that the field is required is given only where the header can be activated.
      const isRequired = column._isHeaderActive() && LabelEnablement.isRequired(content);
      rm.style('width', column.getWidth()).accessibilityState({
        sort: column.getSortIndicator() === 'None' ? null : column.getSortIndicator().toLowerCase(),
        haspopup: column._isHeaderActive() ? 'dialog' : null,
        describedby: isRequired
          ? InvisibleText.getStaticId('kaw.m', 'CONTROL_IN_COLUMN_REQUIRED')
          : null,
      });
    }
    rm.openEnd();

    if (content) {
      rm.openStart('div')
        .class('kawMColumnHeader')
        .style('justify-content', toFlexAlign(column.getCssAlign()));
      rm.openEnd().renderControl(content).close('div');
    }
    rm.close(PARTS[this._part].cell);
  }

  /** The pop-in of a row is one more cell of the grid, so it needs a column to stand in. */
  _renderPopinCell(): void {
    // The row has the role none, so that it does not count as a further row for screen readers.
    this._rm.openStart('tr').class('kawMListTblHeaderNone').attr('role', 'none').openEnd();
    this._renderOwn('Popin', 'kawMListTblPopinCol', 'TABLE_COLUMNHEADER_POPIN');
    this._rm.close('tr');
  }

  /** A cell of the table's own, for no column. */
  _renderOwn(name: string, styleClass: string, labelKey: string, content?: Control): void {
    this._open(this._table.getId(`tbl${this._part}${name}`), styleClass);
    this._rm.accessibilityState({ label: getText(labelKey) });
    this._rm.openEnd().renderControl(content).close(PARTS[this._part].cell);
  }

  /**
   * Bypasses _open, so these cells have no id and no index, and the numbering runs on as if they
   * were not there.
   */
  _renderPlain(styleClass: string): void {
    const { cell } = PARTS[this._part];
    this._rm
      .openStart(cell)
      .class(styleClass)
      .class(this._isHead ? 'kawMTableTH' : '');
    this._rm.attr('role', 'presentation').attr('aria-hidden', 'true').openEnd().close(cell);
  }

  _open(columnOrId: Column | string, styleClass: string): void {
    const rm = this._rm;
    const { cell, role } = PARTS[this._part];
    // push answers the new length, so the index starts at 1: with a selection column in front,
    // that one gets 1 and the first column 2.
    const colindex = this._ids.push(
      typeof columnOrId === 'string' ? columnOrId : columnOrId.getId(),
    );
    // Header cells state that they are not selected only where the table has a check box for
    // selecting all; otherwise the state is null.
    const isSelectable = this._isHead && !!this._table._selectAll.hasCheckBox();

    rm.openStart(cell, columnOrId)
      .class(styleClass)
      .class(this._isHead ? 'kawMTableTH' : '');
    rm.attr('role', role).accessibilityState({ colindex, selected: isSelectable ? false : null });
    if (this._isHidden) {
      rm.class('kawMTblItemNav');
    } else {
      tableCells.makeFocusable(rm);
    }
  }
}

/**
 * Left and right are physical sides, while flex-start follows the text direction. From right to
 * left, 'left' gives flex-end and 'right' gives flex-start; from left to right it is the reverse.
 * Any other value, such as 'center', passes unchanged.
 */
function toFlexAlign(side: string): string {
  if (side === 'left' || side === 'right') {
    return (side === 'left') === Localization.getRTL() ? 'flex-end' : 'flex-start';
  }
  return side;
}

export default renderColumns;
