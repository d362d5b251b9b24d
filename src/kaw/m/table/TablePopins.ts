/** How much room the columns of a table have, from which width on each pops in, and the report of changes. */
import { ManagedObjectWatcher } from '../../ui/base/ManagedObjectWatcher.ts';
import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import Geometry from '../../ui/dom/Geometry.ts';
import nextFrame from '../../ui/dom/nextFrame.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { Column } from '../Column.ts';
import type { Priority } from '../library.ts';
import modeOrder from '../list/modeOrder.ts';
import type { Table } from '../Table.ts';
import reckonPopinHeight from './reckonPopinHeight.ts';
import widths from './widths.ts';

const RANKS: Record<Priority, number> = { High: 0, Medium: 1, None: 1, Low: 2 };

export class TablePopins {
  readonly _table: Table;
  /** In pixels; without one, the window's width counts. */
  _contextualWidth: number | undefined;
  _resizeId: string | undefined;
  /** The columns in the pop-in, and whether there were rows, as last reported. */
  _aPopins: Column[] | undefined;
  _hadRows = false;
  _bFirePopinChanged = false;
  /** In pixels, once the reckoned height was wrong. */
  _measuredHeight: number | undefined;
  /** The pop-ins show copies of the headers, which only a rendering makes anew. */
  readonly _headersWatcher = new ManagedObjectWatcher(() => this._table.invalidate());

  constructor(table: Table) {
    this._table = table;
  }

  destroy(): void {
    this._headersWatcher.disconnect();
  }

  getColumns(): Column[] {
    return this._table.getColumns(true).filter((column) => column.isPopin() && column.getVisible());
  }

  /** 0 while it is not known. */
  getAvailableWidth(): number {
    return this._contextualWidth ?? Geometry.windowSize().width;
  }

  /** What is no width is ignored. */
  setContextualWidth(given: string | number): void {
    const table = this._table;
    const width = (typeof given === 'number' ? `${given}px` : given).toLowerCase();
    const isFixed = widths.isAbsolute(width) || widths.ofScreenSize(width) !== undefined;
    if (
      String(given) === table.getContextualWidth() ||
      !(isFixed || width === 'auto' || width === 'inherit')
    ) {
      return;
    }
    table.setProperty('contextualWidth', String(given), true);
    ResizeHandler.deregister(this._resizeId);
    this._resizeId = undefined;

    if (width === 'auto') {
      const element = table.getDomRef();
      this._resizeId = ResizeHandler.register(table, ({ size }) =>
        this._applyContextualWidth(size.width),
      );
      this._applyContextualWidth(element ? Geometry.boxOf(element).width : 0);
    } else {
      this._applyContextualWidth(isFixed ? widths.toPixels(width) : undefined);
    }
  }

  onHiddenChange(before: readonly Priority[], now: readonly Priority[]): void {
    this._bFirePopinChanged ||=
      before.length !== now.length || now.some((each) => !before.includes(each));
    this._aPopins = this.getColumns();
  }

  beforeRendering(): void {
    this._headersWatcher.disconnect();
    if (this._table.getAutoPopinMode()) {
      this._configureAutoPopin();
    }
    for (const column of this._table.getColumns()) {
      if (column._bShouldAddMedia) {
        column._addMedia();
      }
      column._checkWidth();
    }
  }

  afterRendering(): void {
    for (const header of this._table._aPopinHeaders) {
      this._headersWatcher.observe(header, { properties: true });
    }

    const known = this._aPopins;
    const current = this.getColumns();
    const hasChanged =
      known && (known.length !== current.length || current.some((each) => !known.includes(each)));
    if (this._bFirePopinChanged || (hasChanged && this._table._hasVisibleItems())) {
      this._firePopinChangedEvent();
    }
    this._aPopins ??= current;
    if (current.length > 0) {
      nextFrame(() => this._measure());
    }
  }

  afterItemsUpdate(): void {
    if (this._hadRows !== this._table._hasVisibleItems()) {
      this._firePopinChangedEvent();
    }
  }

  /** The style that stands for the height of those that were never in view, which no browser knows. */
  getUsualHeight(): string {
    return `auto ${this._measuredHeight ? `${this._measuredHeight}px` : reckonPopinHeight(this._table)}`;
  }

  /** The first one speaks for all others. A new height has the browser lay out each of them again. */
  _measure(): void {
    const contents = this._table.getDomRef()?.querySelectorAll<HTMLElement>('.kawMListTblSubCnt');
    const first = contents?.[0];
    const height = first ? PageGeometry.boxOf(first).height : 0;
    if (height > 0 && Math.abs(height - assumedHeightOf(first!)) >= 1) {
      this._measuredHeight = height;
      for (const { style } of contents!) {
        style.setProperty('contain-intrinsic-height', this.getUsualHeight());
      }
    }
  }

  _firePopinChangedEvent(): void {
    const table = this._table;
    this._bFirePopinChanged = false;
    this._aPopins = this.getColumns();
    this._hadRows = table._hasVisibleItems();
    table.firePopinChanged({
      hasPopin: this._aPopins.length > 0,
      visibleInPopin: this.getColumns(),
      hiddenInPopin: table
        .getColumns(true)
        .filter(
          (column) =>
            column.getVisible() &&
            column.getDemandPopin() &&
            column.isHidden() &&
            !column.isPopin(),
        ),
    });
  }

  _applyContextualWidth(width: number | undefined): void {
    this._contextualWidth = width;
    for (const column of this._table.getColumns()) {
      column._checkWidth();
    }
  }

  /** Each column needs room for itself and for all that matter more. The first of them never pops in. */
  _configureAutoPopin(): void {
    const columns = this._table
      .getColumns(true)
      .filter((column) => column.getVisible())
      .sort((first, second) => RANKS[first.getImportance()] - RANKS[second.getImportance()]);
    let needed = this._getInitialAccumulatedWidth();

    columns.forEach((column, index) => {
      const width = column.getWidth() ?? '';
      needed += widths.isAbsolute(width)
        ? widths.toPixels(width) / widths.baseFontSize()
        : column.getAutoPopinWidth();
      column
        .setDemandPopin(index > 0)
        .setMinScreenWidth(index > 0 ? `${needed.toFixed(2)}rem` : '');
    });
  }

  /** The rem that a row needs beside its columns. */
  _getInitialAccumulatedWidth(): number {
    const table = this._table;
    const actionColumns =
      Math.abs(modeOrder[table.getMode()]) + Number(table.doItemsNeedTypeColumn());
    return (table.getInset() ? 4 : 0) + actionColumns * this._getActionColumnWidth() + 0.25;
  }

  _getActionColumnWidth(): number {
    const root = this._table.getDomRef();
    if ((root ?? document.body).closest('.kawUiSizeCompact')) {
      return 2;
    }
    const cells = root?.querySelectorAll('th.kawMListTblSelCol, th.kawMListTblNavCol') ?? [];
    const measured = Array.from(cells, (cell) => Geometry.boxOf(cell).width).find(
      (width) => width > 0,
    );
    return measured ? measured / widths.baseFontSize() : 3;
  }
}
export default TablePopins;

/** What the browser takes for the height of those that were never in view; 0 where it takes none. */
function assumedHeightOf(content: Element): number {
  const height = getComputedStyle(content).getPropertyValue('contain-intrinsic-height');
  return Number.parseFloat(height.replace('auto', '')) || 0;
}
