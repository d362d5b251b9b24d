/** A row of a table with its cells, and below it the pop-in with those that have no room. */
import Log from '../base/Log.ts';
import type { Control } from '../ui/core/Control.ts';
import ControlBehavior from '../ui/core/ControlBehavior.ts';
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Column } from './Column.ts';
import type { ColumnListItem } from './ColumnListItem.ts';
import ListItemBaseRenderer from './ListItemBaseRenderer.ts';
import modeOrder from './list/modeOrder.ts';
import getText from './shared/getText.ts';
import type { Table } from './Table.ts';
import type { TablePopins } from './table/TablePopins.ts';
import tableCells from './table/tableCells.ts';

interface Cell extends Control {
  getAriaLabelledBy?(): string[];
}

const base = ListItemBaseRenderer;
const DUPLICATE = 'kawMListTblCellDupCnt';

const ColumnListItemRenderer = base.extend('kaw.m.ColumnListItemRenderer', {
  makeFocusable: tableCells.makeFocusable,
  renderDummyCell: tableCells.renderDummyCell,

  render(rm: RendererInterface, row: ColumnListItem): boolean {
    const table = row.getTable();
    // Starts empty at each rendering, because the cells append their ids and take their column
    // index from the length.
    row.aAriaOwns = [];
    const isShown = base.render.call(this, rm, row);
    // The pop-in follows as a second tr after the base has finished the row's own, and a row that
    // isn't shown gets none.
    if (isShown && table?.hasPopin()) {
      this.renderPopin(rm, row, table);
    }
    return isShown;
  },

  getAriaRole: (): string => 'row',

  addLegacyOutlineClass(rm: RendererInterface): void {
    rm.class('kawMTableRowCustomFocus');
  },

  renderLIAttributes(rm: RendererInterface, row: ColumnListItem): void {
    rm.class('kawMListTblRow').class(row.hasPopin() ? 'kawMListTblSupRow' : '');
    rm.class(row.getVAlign() === 'Inherit' ? '' : `kawMListTblRow${row.getVAlign()}`);
  },

  /** Opens the start tag of a cell that the keyboard reaches. */
  openStartGridCell(rm: RendererInterface, row: ColumnListItem, tag: string, suffix: string): void {
    const id = row.getId(suffix);
    rm.openStart(tag, id).attr('role', 'gridcell');
    // push answers the new length, which serves as an index that starts at 1: with a mode cell in
    // front, that cell gets 1 and the first column 2.
    rm.accessibilityState({ colindex: row.aAriaOwns?.push(id) });
    tableCells.makeFocusable(rm);
  },

  renderHighlight(rm: RendererInterface, row: ColumnListItem): void {
    tableCells.renderPlain(rm, 'kawMListTblHighlightCell', () => base.renderHighlight(rm, row));
  },

  renderNavigated(rm: RendererInterface, row: ColumnListItem): void {
    tableCells.renderPlain(rm, 'kawMListTblNavigatedCell', () => base.renderNavigated(rm, row));
  },

  renderMode(rm: RendererInterface, row: ColumnListItem, side: -1 | 1): void {
    // Writes the cell only on the side that modeOrder gives for the mode; a row without a mode is
    // looked up as 'None'.
    if (modeOrder[row.getMode() || 'None'] === side) {
      this.openStartGridCell(rm, row, 'td', 'ModeCell');
      rm.class('kawMListTblSelCol').openEnd();
      base.renderMode(rm, row, side);
      rm.close('td');
    }
  },

  renderType(rm: RendererInterface, row: ColumnListItem): void {
    // The table decides, not the row, so a row that has nothing to show there still gets the cell
    // and the columns stay aligned.
    if (row.getTable()?.doItemsNeedTypeColumn()) {
      this.openStartGridCell(rm, row, 'td', 'TypeCell');
      rm.class('kawMListTblNavCol').openEnd();
      base.renderType(rm, row);
      rm.close('td');
    }
  },

  // Left empty on purpose of the table layout: a counter would have no cell of its own here.
  renderCounter(): void {},

  renderLIContentWrapper(rm: RendererInterface, row: ColumnListItem): void {
    const table = row.getTable();
    const cells = row.getCells();
    // The copies made for the last pop-in go before renderPopin makes new ones. This comes ahead
    // of the test for a table, so a row that has lost its table drops them as well.
    row._destroyClonedHeaders();
    if (!table) {
      return;
    }

    for (const shown of rm._findOnce(table, tableCells.describeColumns)) {
      const { column } = shown;
      const cell = cells[shown.order];
      // merge also records the value for the next row, so it runs for each cell of a merging
      // column. A row that lacks the cell leaves the recorded value as it was.
      const isDuplicate = !!cell && shown.isMerging && merge(table, column, cell);

      this.openStartGridCell(rm, row, 'td', `cell${shown.index}`);
      rm.class('kawMListTblCell').class(isDuplicate ? 'kawMListTblCellDup' : '');
      tableCells.writeColumn(rm, column, shown.align);
      rm.style('vertical-align', shown.verticalAlign).openEnd();
      // With accessibility on, a duplicate is rendered all the same and differs only by its class;
      // without it the td stays empty.
      if (cell && (!isDuplicate || ControlBehavior.isAccessibilityEnabled())) {
        this.applyAriaLabelledBy(shown.header, cell);
        // A display that is already set is kept. Otherwise the column takes the part, until
        // renderPopinLine removes it again for a cell that moves into the pop-in.
        if (!cell.getFieldHelpDisplay()) {
          cell.setAssociation('fieldHelpDisplay', column, true);
        }
        rm.renderControl(cell);
      }
      rm.close('td');
    }
  },

  renderContentLatter(rm: RendererInterface, row: ColumnListItem): void {
    tableCells.renderWithDummyCell(rm, row.getTable(), () =>
      base.renderContentLatter.call(this, rm, row),
    );
  },

  renderPopin(rm: RendererInterface, row: ColumnListItem, table: Table): void {
    rm.openStart('tr', row.getPopin()).class('kawMListTblSubRow');
    rm.class(row.getSelected() ? 'kawMLIBSelected' : '');
    rm.attr('role', 'none')
      .attr('tabindex', '-1')
      .attr('data-kaw-ui-related', row.getId())
      .openEnd();
    this.renderHighlight(rm, row);

    const popin = rm._findOnce(table._popins, describePopin);
    rm.openStart('td', row.getId('subcell')).class('kawMListTblSubRowCell').attr('role', 'none');
    rm.attr('colspan', popin.span).openEnd();
    // This id joins the row's aAriaOwns after those of the regular cells, so the whole pop-in
    // counts as one more grid cell.
    this.openStartGridCell(rm, row, 'div', 'subcont');
    rm.class('kawMListTblSubCnt').class(`kawMListTblSubCnt${table.getPopinLayout()}`);
    rm.style('contain-intrinsic-height', popin.usualHeight).openEnd();
    for (const column of popin.columns) {
      this.renderPopinLine(rm, row, column, popin.colon);
    }
    rm.close('div').close('td');

    this.renderNavigated(rm, row);
    rm.close('tr');
  },

  renderPopinLine(rm: RendererInterface, row: ColumnListItem, column: Column, colon: string): void {
    const header = column.getHeader();
    const cell = row.getCells()[column.getInitialOrder()];
    const display = column.getPopinDisplay();
    if (!header && !cell) {
      return;
    }

    rm.openStart('div').class('kawMListTblSubCntRow');
    rm.class(display === 'Inline' ? 'kawMListTblSubCntRowInline' : '');
    tableCells.writeStyleClasses(rm, column);
    rm.openEnd();
    if (header && display !== 'WithoutHeader') {
      // Every row needs a header of its own, as one control can't stand in several places: three
      // rows with this column make three copies. The column takes each copy as a dependent, and
      // the row remembers it in order to destroy it.
      const copy = header.clone();
      column.getTable()?._aPopinHeaders.add(header);
      column.addDependent(copy);
      row._addClonedHeader(copy);
      rm.openStart('div').class('kawMListTblSubCntHdr').openEnd().renderControl(copy);
      rm.openStart('span').class('kawMListTblSubCntSpr');
      rm.attr('data-popin-colon', colon).openEnd().close('span').close('div');
    }
    if (cell) {
      this.applyAriaLabelledBy(header, cell);
      // Undoes what renderLIContentWrapper set while the cell had a place of its own. A display
      // that points elsewhere is left alone.
      if (cell.getFieldHelpDisplay() === column.getId()) {
        cell.setAssociation('fieldHelpDisplay', null, true);
      }
      rm.openStart('div').class('kawMListTblSubCntVal').class(`kawMListTblSubCntVal${display}`);
      rm.openEnd().renderControl(cell).close('div');
    }
    rm.close('div');
  },

  applyAriaLabelledBy(header: Control | null | undefined, cell: Cell): void {
    // The comparison with false does two things: a control without getAriaLabelledBy yields
    // undefined and is skipped, and a header that is already named isn't added again at the next
    // rendering.
    if (header?.getVisible() && cell.getAriaLabelledBy?.().includes(header.getId()) === false) {
      cell.addAssociation('ariaLabelledBy', header, true);
    }
  },
});

/** What the pop-ins of all rows have in common. */
function describePopin(popins: TablePopins) {
  // Two of the table's columns are taken by the highlight and navigated cells, which renderPopin
  // writes on either side: of 7 columns the content spans 5.
  return {
    columns: popins.getColumns(),
    span: popins._table.getColCount() - 2,
    usualHeight: popins.getUsualHeight(),
    colon: getText('TABLE_POPIN_LABEL_COLON'),
  };
}

/** Answers whether the cell equals the one above it. A row that renders by itself can't know, and stays as it was. */
function merge(table: Table, column: Column, cell: Control): boolean {
  // "getText" gives no argument, while "data#key" calls data with "key".
  const [name, argument] = column.getMergeFunctionName().split('#');
  const read: unknown = Reflect.get(cell, name);
  if (typeof read !== 'function') {
    Log.warning(
      `mergeFunctionName property is defined on ${column} but this is not function of ${cell}`,
    );
    return false;
  }
  // While the table renders, rows come in order and the last value is that of the row above. For
  // the values A, A, B the first is compared with NaN and differs, the second is a duplicate, the
  // third differs again.
  if (table._bRendering || !cell.bOutput) {
    const value: unknown = read.call(cell, argument);
    cell.toggleStyleClass(DUPLICATE, value === column.getLastValue());
    column.setLastValue(value);
    // Detaching first keeps one handler per cell however often it is rendered.
    cell.detachEvent('_change', table._mergeAnew, table);
    cell.attachEvent('_change', table._mergeAnew, table);
  }
  // The class holds the result of the last comparison, which is what a row rendering by itself
  // falls back on.
  return cell.hasStyleClass(DUPLICATE);
}

export default ColumnListItemRenderer;
