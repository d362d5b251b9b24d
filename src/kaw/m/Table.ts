import Log from '../base/Log.ts';
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Control } from '../ui/core/Control.ts';
import type { ItemNavigation } from '../ui/core/delegate/ItemNavigation.ts';
import finishTypingBelow from '../ui/core/element/finishTypingBelow.ts';
import PasteHelper from '../ui/core/util/PasteHelper.ts';
import Geometry from '../ui/dom/Geometry.ts';
import nextFrame from '../ui/dom/nextFrame.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { CheckBox } from './CheckBox.ts';
import type { Column } from './Column.ts';
import type { ColumnListItem } from './ColumnListItem.ts';
import { ListBase } from './ListBase.ts';
import type { Priority } from './library.ts';
import type { UpdateInfo } from './list/ListUpdates.ts';
import modeOrder from './list/modeOrder.ts';
import TableRenderer from './TableRenderer.ts';
import announceTableFocus from './table/announceTableFocus.ts';
import openHeaderMenu from './table/openHeaderMenu.ts';
import { TableGrid } from './table/TableGrid.ts';
import { TableOverlay } from './table/TableOverlay.ts';
import { TablePopins } from './table/TablePopins.ts';
import { TableSelectAll } from './table/TableSelectAll.ts';
import Util from './table/Util.ts';

const FIXED_LAYOUTS = new Map<unknown, boolean | 'Strict'>([
  [true, true],
  ['true', true],
  [false, false],
  ['false', false],
  ['Strict', 'Strict'],
]);

/** A list whose rows have cells in columns. Columns that have no room move into a pop-in under each row. */
export class Table extends ListBase {
  static {
    declareClass(this, 'kaw.m.Table', {
      metadata: {
        library: 'kaw.m',
        properties: {
          backgroundDesign: { type: 'kaw.m.BackgroundDesign', defaultValue: 'Translucent' },
          /** False lets the content size the columns. With "Strict", columns never exceed their widths. */
          fixedLayout: { type: 'any', defaultValue: true },
          /** The room for the columns: the window's ("Inherit"), the table's ("Auto"), or a width. */
          contextualWidth: { type: 'string', defaultValue: 'Inherit' },
          /** Columns pop in by their importance and width. */
          autoPopinMode: { type: 'boolean', defaultValue: false },
          /** Columns of these importances hide rather than pop in. */
          hiddenInPopin: { type: 'kaw.m.Priority[]', defaultValue: [] },
          popinLayout: { type: 'kaw.m.PopinLayout', defaultValue: 'Block' },
          /** Covers the table, to say that what it shows is out of date. */
          showOverlay: { type: 'boolean', defaultValue: false },
        },
        aggregations: {
          columns: { type: 'kaw.m.Column', multiple: true, singularName: 'column', bindable: true },
          _noColumnsMessage: {
            type: 'kaw.m.IllustratedMessage',
            multiple: false,
            visibility: 'hidden',
          },
        },
        events: {
          /** Rows of cells were pasted. */
          paste: { parameters: { data: { type: 'string[][]' } } },
          popinChanged: {
            parameters: {
              hasPopin: { type: 'boolean' },
              visibleInPopin: { type: 'kaw.m.Column[]' },
              hiddenInPopin: { type: 'kaw.m.Column[]' },
            },
          },
        },
      },
      renderer: TableRenderer,
    });
  }

  declare _popins: TablePopins;
  declare _selectAll: TableSelectAll;
  declare _grid: TableGrid;
  declare _overlay: TableOverlay;

  /** Set by owners: the column headers can be pressed; there is no box that selects all rows. */
  declare bActiveHeaders: boolean;
  declare bPreventMassSelection: boolean;

  // what the last rendering has written
  declare _colHeaderAriaOwns: string[];
  declare _aPopinHeaders: Set<Control>;
  declare _bItemsNeedTypeColumn: boolean;

  constructor(...args: Arguments<Table>) {
    super(...args);
  }

  override init(): void {
    super.init();
    this._popins = new TablePopins(this);
    this._selectAll = new TableSelectAll(this);
    this._grid = new TableGrid(this);
    this._overlay = new TableOverlay(this);
    this._colHeaderAriaOwns = [];
    this._aPopinHeaders = new Set();
  }

  override exit(): void {
    super.exit();
    this._popins.destroy();
    this._selectAll.destroy();
    this._grid.destroy();
  }

  // columns

  /** With the flag, in the order in which they are shown. */
  getColumns(inDisplayOrder?: boolean): Column[] {
    const columns = this.getAggregation('columns') ?? [];
    const rank = (column: Column) =>
      column.getIndex() < 0 ? Number.MAX_SAFE_INTEGER : column.getIndex();
    return inDisplayOrder ? columns.sort((first, second) => rank(first) - rank(second)) : columns;
  }

  /** Those that have a cell or a line in the pop-in. */
  getRenderedColumns(): Column[] {
    return this.getColumns(true).filter(
      (column) => column.getVisible() && (column.isPopin() || !column.isHidden()),
    );
  }

  /** Those that have a cell. */
  _getCellColumns(): Column[] {
    return this.getColumns(true).filter((column) => column.getVisible() && !column.isHidden());
  }

  /** The number of cells in a row, those for marks and controls included. */
  getColCount(): number {
    if (!this.shouldRenderItems()) {
      return 1;
    }
    const optional = [
      modeOrder[this.getMode()],
      this.doItemsNeedTypeColumn(),
      this.shouldRenderDummyColumn(),
    ];
    return this._getCellColumns().length + optional.filter(Boolean).length + 2;
  }

  doItemsNeedTypeColumn(): boolean {
    return !!this._bItemsNeedTypeColumn;
  }

  _checkTypeColumn(): void {
    if (this._findTypeColumnNeed() !== this._bItemsNeedTypeColumn) {
      this.invalidate();
    }
  }

  _findTypeColumnNeed(): boolean {
    return this._getRows().some((row) => row._needsTypeColumn());
  }

  /** An empty column takes the room that columns of strict widths leave. */
  shouldRenderDummyColumn(): boolean {
    return this.getFixedLayout() === 'Strict' && this._areAllWidthsGiven();
  }

  _areAllWidthsGiven(): boolean {
    const columns = this._getCellColumns();
    return (
      columns.length > 0 && columns.every((column) => (column.getWidth() || 'auto') !== 'auto')
    );
  }

  setFixedLayout(value: boolean | string | null | undefined): this {
    const layout = FIXED_LAYOUTS.get(value ?? true);
    if (layout === undefined) {
      throw new Error(
        `"${value}" is an invalid value, expected false, true or "Strict" for the property fixedLayout of ${this}`,
      );
    }
    return this.setProperty('fixedLayout', layout);
  }

  override shouldRenderItems(): boolean {
    return this.getColumns().some((column) => column.getVisible());
  }

  override _hasColumnHeaders(): boolean {
    return this._getCellColumns().some((column) => column.getHeader());
  }

  _hasFooter(): boolean {
    return this._getCellColumns().some((column) => column.getFooter());
  }

  // pop-in

  hasPopin(): boolean {
    return this.getColumns().some((column) => column.isPopin() && column.getVisible());
  }

  setContextualWidth(width: string | number | null | undefined): this {
    this._popins.setContextualWidth(width ?? 'Inherit');
    return this;
  }

  setHiddenInPopin(importances: Priority[] | null | undefined): this {
    const before = this.getHiddenInPopin();
    this.setProperty('hiddenInPopin', importances);
    this._popins.onHiddenChange(before, this.getHiddenInPopin());
    return this;
  }

  // rows

  override getItemsContainerDomRef(): HTMLElement | null {
    return this.getDomRef('tblBody');
  }

  override _getElementsPerRow(): number {
    return this.hasPopin() ? 2 : 1;
  }

  /** Whether a cell is merged depends on the row above it, which a new page may bring. */
  override checkGrowingFromScratch(): boolean {
    return !this.hasPopin() && this._getCellColumns().some((column) => column.getMergeDuplicates());
  }

  override updateItems(...args: Parameters<ListBase['updateItems']>): void {
    super.updateItems(...args);
    this._mergeAnew();
  }

  /**
   * Rows have moved on to other entries, or a cell has another value, so other cells equal those above them.
   * While a new binding has no rows yet, the old ones stay in view.
   */
  _mergeAnew(): void {
    const hasRows = this._getRows().length > 0;
    if (hasRows && !this._bRendering && this.checkGrowingFromScratch()) {
      this.invalidate();
    }
  }

  override validateAggregation(...args: Parameters<ListBase['validateAggregation']>) {
    const child = super.validateAggregation(...args);
    if (args[0] === 'items' && child && !child.isA('kaw.m.ITableItem')) {
      Log.error(
        `${child} is not a valid items aggregation of ${this}. Items aggregation in ResponsiveTable control only supports ITableItem.`,
      );
    }
    return child;
  }

  /** An illustrated message for no data goes with one for no columns. */
  override setNoData(content: Control | string | null | undefined): this {
    super.setNoData(content);
    if (typeof content === 'string' || !content?.isA('kaw.m.IllustratedMessage')) {
      this.destroyAggregation('_noColumnsMessage');
    } else if (!this.getAggregation('_noColumnsMessage')) {
      this.setAggregation('_noColumnsMessage', Util.getNoColumnsIllustratedMessage());
    }
    return this;
  }

  override getAriaRole(): string {
    return 'grid';
  }

  override _fireUpdateFinished(info: UpdateInfo): void {
    super._fireUpdateFinished(info);
    this.updateSelectAllCheckbox();
    this._updateCounts();
    this._popins.afterItemsUpdate();
  }

  override _onShownRowsChange(): void {
    super._onShownRowsChange();
    this._mergeAnew();
    this._updateCounts();
    this._checkTypeColumn();
    this.updateSelectAllCheckbox();
  }

  // selection

  updateSelectAllCheckbox(): void {
    this._selectAll.update();
  }

  override _afterSelectionChange(): void {
    this.updateSelectAllCheckbox();
  }

  override _getSelectAllCheckbox(): CheckBox | undefined {
    return this._selectAll.getCheckBox();
  }

  // keyboard and focus

  override setNavigationItems(navigation: ItemNavigation, root: HTMLElement): void {
    this._grid.setItems(navigation, root);
  }

  /** A message about the table leads to its header. */
  override focus(
    options: FocusOptions & { targetInfo?: { isA(name: string): boolean } } = {},
  ): void {
    const header = this._hasColumnHeaders() ? this.getDomRef('tblHeader') : null;
    const target =
      options.targetInfo?.isA('kaw.ui.core.message.Message') &&
      (header ?? this.getDomRef('nodata'));
    if (target) {
      target.focus(options);
    } else {
      super.focus(options);
    }
  }

  override onmousedown(event: ControlEvent): void {
    this._grid.onMouseDown(event);
  }

  override ontap(event: ControlEvent): void {
    openHeaderMenu(this, event);
  }

  override onkawenter(event: ControlEvent): void {
    openHeaderMenu(this, event);
    if (!this._selectAll.onKey(event) && event.target.matches('.kawMTblCellFocusable')) {
      event.preventDefault();
    }
  }

  override onkawspace(event: ControlEvent): void {
    openHeaderMenu(this, event);
    this._selectAll.onKey(event);
  }

  override onfocusin(event: ControlEvent): void {
    if (this._bIgnoreFocusIn || !this._overlay.catchFocus(event)) {
      super.onfocusin(event);
      announceTableFocus(this, event.target);
    }
  }

  override onpaste(event: ControlEvent): void {
    const isTaken = event.isMarked() || document.activeElement?.matches('input, textarea');
    const data = isTaken ? undefined : PasteHelper.getPastedDataAs2DArray(event);
    if (data?.[0]?.length) {
      this.firePaste({ data });
    }
  }

  // rendering

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._bItemsNeedTypeColumn = this._findTypeColumnNeed();
    this._popins.beforeRendering();
    this._overlay.beforeRendering();
    this._finishTypingInHidden();
    for (const column of this.getColumns()) {
      column.clearLastValue();
    }
  }

  /** Nobody leaves a field whose column goes, as one without room does where a tablet is turned. */
  _finishTypingInHidden(): void {
    const row = this._findFocusedChild('items');
    const shown = this.getRenderedColumns();
    for (const column of row?.isA('kaw.m.ColumnListItem') ? this.getColumns() : []) {
      const cell = (row as ColumnListItem).getCells()[column.getInitialOrder()];
      if (cell && !shown.includes(column)) {
        finishTypingBelow(cell);
      }
    }
  }

  override onAfterRendering(): void {
    super.onAfterRendering();
    this._updateCounts();
    this.updateSelectAllCheckbox();
    this._overlay.afterRendering();
    this._popins.afterRendering();
    if (this.getFixedLayout() === true && this._areAllWidthsGiven() && Util.isThemeApplied()) {
      nextFrame(() => this._checkLastColumnWidth());
    }
  }

  _updateCounts(): void {
    const root = this.shouldRenderItems() ? this.getNavigationRoot() : null;
    root?.setAttribute('aria-colcount', String(this._colHeaderAriaOwns.length));
    root?.setAttribute('aria-rowcount', String(this.getSize()));
    if (this.hasPopin()) {
      this.getDomRef('tblHeader')?.setAttribute('aria-owns', this._colHeaderAriaOwns.join(' '));
    }
  }

  /** Where the widths add up to more than the table has, the first column gives way. */
  _checkLastColumnWidth(): void {
    const [room, needed] = [this.getDomRef(), this.getNavigationRoot()].map((element) =>
      element ? Geometry.boxOf(element).width : 0,
    );
    const cell = room > 0 && room < needed ? this._getCellColumns()[0]?.getDomRef() : null;
    cell?.classList.add('kawMTableForcedColumn');
    cell?.style.removeProperty('width');
  }
}
export default Table;
