/** The cells that all kinds of rows of a table write alike. */
import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import Device from '../../ui/Device.ts';
import type { Column } from '../Column.ts';
import type { Table } from '../Table.ts';

/** What each row has to know of a column that has a cell. */
export interface CellColumn {
  column: Column;
  /** Among all columns, in the order in which they are shown. */
  index: number;
  /** The cell among those of the row. */
  order: number;
  header: Control | null;
  isMerging: boolean;
  /** Empty where it is that of the row. */
  verticalAlign: string;
  align: string;
}

const tableCells = {
  /** The columns that have cells. */
  describeColumns(table: Table): CellColumn[] {
    return table.getColumns(true).flatMap((column, index) => {
      if (!column.getVisible() || column.isHidden()) {
        return [];
      }
      const verticalAlign = column.getVAlign();
      return {
        column,
        index,
        order: column.getInitialOrder(),
        header: column.getHeader(),
        isMerging: !table.hasPopin() && column.getMergeDuplicates(),
        verticalAlign: verticalAlign === 'Inherit' ? '' : verticalAlign.toLowerCase(),
        align: column.getCssAlign(),
      };
    });
  },

  /** Makes the open cell a stop of the keyboard grid. */
  makeFocusable(rm: RendererInterface): void {
    if (Device.system.desktop) {
      rm.attr('tabindex', '-1').class('kawMTblCellFocusable');
    }
  },

  /** The same for a row of the table's own. */
  makeRowFocusable(rm: RendererInterface): void {
    if (Device.system.desktop) {
      rm.attr('tabindex', '-1').class('kawMLIBFocusable').class('kawMTableRowCustomFocus');
    }
  },

  /** Writes into the open cell what it has from its column. */
  writeColumn(rm: RendererInterface, column: Column, align = column.getCssAlign()): void {
    rm.attr('data-kaw-ui-column', column.getId()).style('text-align', align);
    tableCells.writeStyleClasses(rm, column);
  },

  writeStyleClasses(rm: RendererInterface, column: Column): void {
    for (const name of column.getStyleClass().split(' ')) {
      rm.class(name);
    }
  },

  /** A cell that holds a mark at most, and that screen readers pass over. */
  renderPlain(rm: RendererInterface, styleClass: string, renderContent?: () => void): void {
    rm.openStart('td').class(styleClass).attr('role', 'presentation').openEnd();
    renderContent?.();
    rm.close('td');
  },

  /** Takes the room that columns of fixed widths leave. */
  renderDummyCell(rm: RendererInterface): void {
    tableCells.renderPlain(rm, 'kawMListTblDummyCell');
  },

  /** Beside a pop-in, the end of the row stays at the table's edge. */
  renderWithDummyCell(
    rm: RendererInterface,
    table: Table | undefined,
    renderEnd: () => void,
  ): void {
    if (!table?.shouldRenderDummyColumn()) {
      renderEnd();
    } else if (table.hasPopin()) {
      tableCells.renderDummyCell(rm);
      renderEnd();
    } else {
      renderEnd();
      tableCells.renderDummyCell(rm);
    }
  },

  /** The keyboard grid counts the same number of stops in each row. */
  renderNavigationPadding(rm: RendererInterface, count: number): void {
    for (let done = 0; done < count; done += 1) {
      rm.openStart('div').class('kawMTblItemNav').openEnd().close('div');
    }
  },
};

export default tableCells;
