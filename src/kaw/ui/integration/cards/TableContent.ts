/*
 * Builds a table from the manifest in one of two ways. If the section lists both rows and columns,
 * each row is created once with its own cells; otherwise the single row serves as a template that
 * is bound to the data. The static configuration follows the same split, with column properties in
 * the headers and cell values in the rows. The table is created on first demand and shared by
 * building, rendering and the placeholder check.
 */
import { TablePlaceholder } from '../../../f/cards/loading/TablePlaceholder.ts';
import { Column } from '../../../m/Column.ts';
import { ColumnListItem } from '../../../m/ColumnListItem.ts';
import { Table } from '../../../m/Table.ts';
import { Text } from '../../../m/Text.ts';
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ControlEvent } from '../../events/ControlEvent.ts';
import type { StaticConfiguration } from '../manifest.ts';
import BindingHelper from '../util/BindingHelper.ts';
import { BaseListContent } from './BaseListContent.ts';
import type { ColumnSection, RowSection, TableSection } from './list/sections.ts';
import TableContentRenderer from './TableContentRenderer.ts';
import cells from './table/cells.ts';

/** The content of table cards: a row for each entry of the data, or the rows that the manifest lists. */
export class TableContent extends BaseListContent {
  static {
    declareClass(this, 'kaw.ui.integration.cards.TableContent', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: TableContentRenderer,
    });
  }

  declare _configuration: TableSection;
  declare _table: Table | undefined;
  /**
   * Set only for bound rows. This content keeps it and destroys it in exit.
   */
  declare _template: ColumnListItem | undefined;

  constructor(...args: Arguments<TableContent>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    this._template?.destroy();
  }

  override getInnerList(): Table | undefined {
    // Once destruction has begun no new table is made, so callers must be ready for undefined.
    if (!this._table && !this._bIsBeingDestroyed) {
      this._table = new Table(this.getId('Table'), {
        showSeparators: 'None',
        fixedLayout: false,
        ariaLabelledBy: this.getHeaderTitleId(),
      });
      this.setAggregation('_content', this._table);
    }
    return this._table;
  }

  /**
   * With no minimum known, two rows are assumed, while a minimum of 0 is kept. For the columns, 0
   * falls back to two as well.
   */
  override createLoadingPlaceholder(section: TableSection): TablePlaceholder {
    return new TablePlaceholder({
      minItems: this._getMinItems() ?? 2,
      itemHeight: `${TableContentRenderer.getItemMinHeight(section, this)}rem`,
      columns: section.row?.columns?.length || 2,
    });
  }

  override getStaticConfiguration(): StaticConfiguration {
    const { row, rows, columns } = this.getParsedConfiguration();
    // Needs both lists, just as _buildItems does; with only one of them the row template is
    // described instead.
    if (rows && columns) {
      const described = rows.map(({ cells, ...rest }) => this._describeRow(rest, listOf(cells)));
      return { headers: this._resolve(columns), groups: [{ rows: described }] };
    }
    const { columns: template = [], ...rest } = row ?? {};
    // The headers are described once from the template, whereas each row is resolved against the
    // path of its own entry.
    return {
      headers: template.map((column) => this._describeHeader(column)),
      groups: this._describeGroups('rows', (path) => this._describeRow(rest, template, path)),
    };
  }

  override onDataChanged(): void {
    super.onDataChanged();
    // Rows listed in the manifest have no template, so undefined is passed for them.
    this._checkHiddenNavigationItems(this.getParsedConfiguration().row);
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._table?.setBackgroundDesign(this.getDesign());
  }

  override onfocusin(event: ControlEvent): void {
    this._roundCorners(event, 'kawUiIntTCIRoundedCorners');
  }

  override _hasPlaceholderContent(): boolean {
    return !!this._table?.getColumns().length;
  }

  override _buildItems(): void {
    const { row, rows, columns } = this.getParsedConfiguration();
    const table = this.getInnerList();
    if (table && rows && columns) {
      // The visible setting of listed columns is left out here, so the columns keep their default
      // visibility.
      this._addColumns(
        table,
        columns.map(({ visible, ...column }) => column),
      );
      for (const each of rows) {
        table.addItem(this._createRow(each, listOf(each.cells)));
      }
    } else if (table && row?.columns) {
      this._addColumns(table, row.columns);
      // The cells come from the same columns array as the table's columns, in the same order; a
      // cell belongs to its column by position alone.
      this._template = this._createRow(row, row.columns);
      this._bindItems(table, this._template);
    }
  }

  _addColumns(table: Table, columns: ColumnSection[]): void {
    for (const { title, width, hAlign, visible } of columns) {
      table.addColumn(new Column({ header: new Text({ text: title }), width, hAlign, visible }));
    }
  }

  _createRow(section: RowSection, columns: ColumnSection[]): ColumnListItem {
    const row = new ColumnListItem({
      cells: columns.map((column) => cells.create(column, this)),
      vAlign: 'Middle',
      highlight: section.highlight,
      highlightText: section.highlightText,
    });
    // Anything but an array, including a missing value, attaches no actions to the row.
    if (Array.isArray(section.actions)) {
      this._attachItemActions(row, section);
    }
    return row;
  }

  /** What a cell takes from its entry has no value here, and its formatters must not run without one. */
  _describeHeader(column: ColumnSection): object {
    const { actions, ...shown } = column; // they belong to the cells
    const { title, width, hAlign, visible, identifier } = shown;
    // Only keys that the column really has are kept; otherwise an absent width would turn up in
    // the header as undefined.
    const own = Object.entries({ title, width, hAlign, visible, identifier }).filter(
      ([key]) => key in shown,
    );
    // The later spread wins. For a column whose title and value are both relative bindings,
    // withoutRelative drops the two, and the title then comes back from its own entries while the
    // value stays out.
    return this._resolve({ ...BindingHelper.withoutRelative(shown), ...Object.fromEntries(own) });
  }

  /** What belongs to a column is in the headers, and not again in each row. */
  _describeRow(row: RowSection, columns: ColumnSection[], path?: string): object {
    const ofCells = columns.map((column) => {
      // The five header properties are taken out by name, so a property newly added to the headers
      // has to be added here too, or it would be repeated in each row.
      const { title, width, hAlign, visible, identifier, ...cell } = cells.withLinkAction(column);
      return this._withIconUrl(this._resolve(cell, path));
    });
    // The columns are written last and replace any that the resolved row brings along.
    return { ...this._resolve(row, path), columns: ofCells };
  }
}

export default TableContent;

/** Nothing has checked that the manifest has a list here. */
function listOf<Entry>(entries: Entry[] | undefined): Entry[] {
  return Array.isArray(entries) ? entries : [];
}
