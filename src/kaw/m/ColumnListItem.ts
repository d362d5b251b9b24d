/*
 * Represents one table row whose cells are matched to the columns by index. Where columns have no
 * room, the row consists of two elements, its own and that of a pop-in row, and selection has to
 * reach both. Rendering collects the ids of the grid cells in aAriaOwns and the copied headers in
 * a list; the row reads the ids after rendering and destroys the copies later. Focus on a cell or
 * on the pop-in makes the table announce its text, and keys on the mode or type cell are handed on
 * as if pressed on the row.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import type { Control } from '../ui/core/Control.ts';
import type { ControlEvent } from '../ui/events/ControlEvent.ts';
import type { Column } from './Column.ts';
import ColumnListItemRenderer from './ColumnListItemRenderer.ts';
import { ListItemBase } from './ListItemBase.ts';
import tabbablesIn from './list/tabbablesIn.ts';
import getText from './shared/getText.ts';
import type { Table } from './Table.ts';
import { PopinRow } from './table/PopinRow.ts';

/** A row of a table: one control for each column, in the order of the table's aggregation. */
export class ColumnListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.ColumnListItem', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.ITableItem'],
        properties: { vAlign: { type: 'kaw.ui.core.VerticalAlign', defaultValue: 'Inherit' } },
        defaultAggregation: 'cells',
        aggregations: {
          cells: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'cell',
            bindable: true,
          },
        },
      },
      renderer: ColumnListItemRenderer,
    });
    this.prototype.TagName = 'tr';
  }

  declare _oPopin: PopinRow | undefined;
  /** The copies of column headers in its pop-in. */
  declare _aClonedHeaders: Control[] | undefined;
  /** As of its last rendering. */
  declare _bNeedsTypeColumn: boolean | undefined;

  constructor(...args: Arguments<ColumnListItem>) {
    super(...args);
  }

  override exit(): void {
    super.exit();
    this._destroyClonedHeaders();
    // The pop-in has the row as its parent but belongs to none of its aggregations, so it is
    // destroyed by hand.
    this._oPopin?.destroy('KeepDom');
  }

  getTable(): Table | undefined {
    const parent = this.getParent<Table>();
    return parent?.isA('kaw.m.Table') ? parent : undefined;
  }

  hasPopin(): boolean {
    return !!this.getTable()?.hasPopin();
  }

  getPopin(): PopinRow {
    this._oPopin ??= new PopinRow(this.getId('sub')).setParent(this, null, true);
    return this._oPopin;
  }

  /** With a pop-in the row is two elements, which only the table can render together. */
  override invalidate(origin?: ManagedObject): void {
    super.invalidate(origin);
    const table = this.getTable();
    // Passes the change on only if the row has been rendered and neither it nor the table is in
    // the middle of rendering. Otherwise rendering would ask for yet another rendering.
    if (this.bOutput && !this._bOnBeforeRenderingPhase && table?.hasPopin() && !table._bRendering) {
      table.invalidate(this);
    }
  }

  override _getElements(): HTMLElement[] {
    const popin = this._oPopin?.getDomRef();
    return popin ? [...super._getElements(), popin] : super._getElements();
  }

  override updateSelectedDOM(selected: boolean, root: HTMLElement | null): void {
    super.updateSelectedDOM(selected, root);
    super.updateSelectedDOM(selected, this._oPopin?.getDomRef() ?? null);
  }

  override getAccessibilityType(): string | undefined {
    return getText('ACC_CTR_TYPE_ROW');
  }

  override getContentAnnouncement(): string {
    return this._describe(this.getTable()?.getRenderedColumns() ?? []);
  }

  getContentAnnouncementOfCell(column: Column): string {
    return ListItemBase.getAccessibilityText(this.getCells()[column.getInitialOrder()], true);
  }

  getContentAnnouncementOfPopin(): string {
    return this._describe(this.getTable()?._popins.getColumns() ?? []);
  }

  override onAfterRendering(): void {
    if (this.hasPopin()) {
      // The ids come from openStartGridCell in the renderer, in the order of the cells. The last
      // may be that of the pop-in's content, which lies in another tr and is tied to this row only
      // by this attribute.
      this.getDomRef()?.setAttribute('aria-owns', this.aAriaOwns?.join(' ') ?? '');
    }
    super.onAfterRendering();
    this._checkTypeColumn();
  }

  override onfocusin(event: ControlEvent): void {
    const { target } = event;
    if (event.isMarked()) {
      return;
    }
    if (event.srcControl === this) {
      // Merged cells may still hold a rendered control. When the row itself receives the focus,
      // whatever could be tabbed to in them is taken out of the tab order.
      const duplicates = this.getDomRef()?.querySelectorAll('.kawMListTblCellDup') ?? [];
      for (const element of Array.from(duplicates).flatMap(tabbablesIn)) {
        element.tabIndex = -1;
      }
    }

    // False if the target is no cell, undefined if no column is found for it; either way the
    // pop-in is tested next.
    const column =
      target.matches('.kawMListTblCell') &&
      ListItemBase.getElementById<Column>(target.getAttribute('data-kaw-ui-column'));
    if (column || target.matches('.kawMListTblSubCnt')) {
      const text = column
        ? this.getContentAnnouncementOfCell(column)
        : this.getContentAnnouncementOfPopin();
      this.getTable()?.updateInvisibleText(text, target);
      event.setMarked('contentAnnouncementGenerated');
    }
    super.onfocusin(event);
  }

  override onkawspace(event: ControlEvent): void {
    this._actOnCell(event, () => super.onkawspace(event));
  }

  override onkawenter(event: ControlEvent): void {
    this._actOnCell(event, () => super.onkawenter(event));
  }

  /** A key on the mode cell or the type cell does what the control in there would do. */
  _actOnCell(event: ControlEvent, otherwise: () => void): void {
    const { target } = event;
    const isMode = target.id === this.getId('ModeCell');
    if (!isMode && target.id !== this.getId('TypeCell')) {
      otherwise();
      return;
    }

    const input = this._getInput();
    // The handlers see the row's element as the target while they run, and afterwards the event
    // gets its real target back.
    event.target = this.getDomRef() ?? target;
    if (isMode) {
      input[this.getMode() === 'Delete' ? 'delete' : 'space'](event);
    } else {
      input[this.getType() === 'Navigation' ? 'enter' : 'detail'](event);
    }
    event.target = target;
  }

  /**
   * Joins header and cell of each column, as in "Name Bolt . Price 5". Trimming removes the blank
   * that is left where one of the two has no text.
   */
  _describe(columns: Column[]): string {
    return columns
      .map((column) => {
        const header = ListItemBase.getAccessibilityText(column.getHeader());
        return `${header} ${this.getContentAnnouncementOfCell(column)}`.trim();
      })
      .join(' . ');
  }

  /** The first row that needs the column for types brings it into the table, and the last takes it away. */
  _checkTypeColumn(): void {
    const needs = this._needsTypeColumn();
    // Undefined before the first rendering, which counts as not needing the column.
    if (needs !== !!this._bNeedsTypeColumn) {
      this._bNeedsTypeColumn = needs;
      const table = this.getTable();
      // The table is asked to check only if its state differs from this row's need. If the first
      // row needs the column, the table still says false and checks; a second such row finds true
      // and does nothing. A row that stops needing it triggers a check while the table still has
      // the column.
      if (needs !== table?.doItemsNeedTypeColumn()) {
        table?._checkTypeColumn();
      }
    }
  }

  _addClonedHeader(header: Control): void {
    this._aClonedHeaders ??= [];
    this._aClonedHeaders.push(header);
  }

  _destroyClonedHeaders(): void {
    // Taking the headers out of the list while walking it keeps a second call, from a later
    // rendering or from exit, from destroying them twice.
    for (const header of this._aClonedHeaders?.splice(0) ?? []) {
      header.destroy('KeepDom');
    }
  }
}
export default ColumnListItem;
