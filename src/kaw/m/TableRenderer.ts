/** Fills the frame of a list so that its rows become the body of a table. */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import ListBaseRenderer from './ListBaseRenderer.ts';
import getText from './shared/getText.ts';
import type { Table } from './Table.ts';
import renderColumns from './table/renderColumns.ts';
import tableCells from './table/tableCells.ts';

const TableRenderer = ListBaseRenderer.extend('kaw.m.TableRenderer', {
  renderColumns,

  renderContainerAttributes(rm: RendererInterface, table: Table): void {
    rm.attr('data-kaw-ui-pasteregion', 'true').class('kawMListTblCnt');
    rm.class(`kawMListBG${table.getBackgroundDesign()}`);
  },

  // Leaves the start tag of the table open: no `openEnd` is called here, so further attributes can
  // still be added after it returns. The matching close is in `renderListEndAttributes`.
  renderListStartAttributes(rm: RendererInterface, table: Table): void {
    rm.openStart('table', table.getId('listUl')).class('kawMListTbl');
    // The role description comes after the spread, so it wins over one that
    // `getAccessibilityState` may return.
    rm.accessibilityState(table, {
      ...this.getAccessibilityState(table),
      roledescription: getText('TABLE_ROLE_DESCRIPTION'),
    });
    // Only an exact `false` gives up the fixed layout; every other value takes the class.
    if (table.getFixedLayout() === false) {
      rm.style('table-layout', 'auto');
    } else {
      rm.class('kawMListTblFixed');
    }
    rm.class(table.doItemsNeedTypeColumn() ? 'kawMListTblHasNav' : '');
  },

  renderListHeadAttributes(rm: RendererInterface, table: Table): void {
    // The set lives on the table and is read again by `renderPopinColumnHeaders` once the table is
    // closed. Without this, headers of an earlier rendering would be written out again.
    table._aPopinHeaders.clear();
    this.renderColumns(rm, table, 'Head');
    // The body stays open for the rows that follow; `renderListEndAttributes` closes it before the
    // foot is written.
    rm.openStart('tbody', table.addNavSection(table.getId('tblBody')));
    rm.class('kawMListItems').class('kawMTableTBody');
    rm.class(table.hasPopin() ? 'kawMListTblHasPopin' : '').openEnd();
  },

  renderListEndAttributes(rm: RendererInterface, table: Table): void {
    rm.close('tbody');
    if (table._hasFooter()) {
      this.renderColumns(rm, table, 'Foot');
    }
    rm.close('table');
    // Comes after the table is closed, since a `div` may not stand directly inside a `table`.
    this.renderPopinColumnHeaders(rm, table);
  },

  /** The pop-ins show copies; their cells are labelled by these. */
  renderPopinColumnHeaders(rm: RendererInterface, table: Table): void {
    if (table._aPopinHeaders.size > 0) {
      rm.openStart('div', table.getId('popin-headers')).class('kawMTablePopinHeaders');
      rm.attr('aria-hidden', 'true').openEnd();
      for (const header of table._aPopinHeaders) {
        rm.renderControl(header);
      }
      rm.close('div');
    }
  },

  renderNoData(rm: RendererInterface, table: Table): void {
    const hasColumns = table.shouldRenderItems();
    const hasDummy = table.shouldRenderDummyColumn();
    const noColumnsMessage = table.getAggregation('_noColumnsMessage');
    // True without column headers but with a header text or toolbar above; the row then goes
    // without its separator class.
    const followsTitle =
      !table._hasColumnHeaders() && (table.getHeaderText() || table.getHeaderToolbar());

    rm.openStart('tr', table.getId('nodata')).class('kawMLIB').class('kawMListTblRow');
    rm.class('kawMLIBTypeInactive').class(followsTitle ? '' : 'kawMLIBShowSeparator');
    tableCells.makeRowFocusable(rm);
    rm.openEnd();
    if (hasColumns) {
      tableCells.renderPlain(rm, 'kawMListTblHighlightCell');
    }

    rm.openStart('td', table.getId('nodata-text'))
      .class('kawMListTblCell')
      .class('kawMListTblCellNoData');
    rm.class(noColumnsMessage ? '' : 'kawMListTblCellNoIllustratedMessage');
    // The message spans what the other cells of this row leave over. With a column count of 6, a
    // dummy column and visible columns, it spans 6 - 1 - 2 = 3; the highlight, navigated and dummy
    // cells make up the rest. Without visible columns the two narrow cells are not written, so
    // nothing is taken off for them.
    rm.attr('colspan', table.getColCount() - Number(hasDummy) - (hasColumns ? 2 : 0)).openEnd();
    if (hasColumns) {
      this.renderNoDataArea(rm, table);
    } else if (noColumnsMessage) {
      rm.renderControl(noColumnsMessage);
    } else {
      rm.text(getText('TABLE_NO_COLUMNS'));
    }
    if (table._hasFooter()) {
      tableCells.renderNavigationPadding(rm, table._colHeaderAriaOwns.length);
    }
    rm.close('td');

    // Must depend on the same condition as the highlight cell and the 2 in the `colspan`, or the
    // row no longer adds up to the column count.
    if (hasColumns) {
      tableCells.renderPlain(rm, 'kawMListTblNavigatedCell');
    }
    if (hasDummy) {
      tableCells.renderDummyCell(rm);
    }
    rm.close('tr');
  },
});

export default TableRenderer;
