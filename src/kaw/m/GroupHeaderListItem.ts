/*
 * Describes how a group header behaves as a list item, while its renderer writes the markup. Much
 * depends on whether the parent is a table: setParent chooses the root tag by it, and getTable
 * answers from the current parent whenever it is asked. Before rendering, the header uses that
 * table to reset what its columns remember of the last value.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import GroupHeaderListItemRenderer from './GroupHeaderListItemRenderer.ts';
import { ListItemBase } from './ListItemBase.ts';
import type { ListMode } from './library.ts';
import type { Table } from './Table.ts';

/** The row that heads a group, in lists and in tables. The rows up to the next header are its group. */
export class GroupHeaderListItem extends ListItemBase {
  static {
    declareClass(this, 'kaw.m.GroupHeaderListItem', {
      metadata: {
        library: 'kaw.m',
        interfaces: ['kaw.m.ITableItem'],
        properties: {
          title: { type: 'string', group: 'Data', defaultValue: null },
          count: { type: 'string', group: 'Data', defaultValue: null },
          upperCase: {
            type: 'boolean',
            group: 'Appearance',
            defaultValue: false,
            deprecated: true,
          },
          titleTextDirection: {
            type: 'kaw.ui.core.TextDirection',
            group: 'Appearance',
            defaultValue: 'Inherit',
          },
        },
        // it stands for no entry that could be moved
        dnd: { draggable: false },
      },
      renderer: GroupHeaderListItemRenderer,
    });
  }

  constructor(...args: Arguments<GroupHeaderListItem>) {
    super(...args);
  }

  /**
   * Gives undefined in a plain list and without a parent; the renderer chooses between row and
   * list markup by this.
   */
  getTable(): Table | undefined {
    const parent = this.getParent<Table>();
    return parent?.isA('kaw.m.Table') ? parent : undefined;
  }

  override isGroupHeader(): this is GroupHeaderListItem {
    return true;
  }

  /** The ids of the group's visible rows. */
  getGroupedItems(): string[] {
    // A header outside a list has no positions to ask, so the result is an empty array rather than
    // undefined.
    return (
      this.getList()
        ?._positions.getRowsOf(this)
        .map((row) => row.getId()) ?? []
    );
  }

  /**
   * Fixed, whatever mode the surrounding list has.
   */
  override getMode(): ListMode {
    return 'None';
  }

  /** Equal cells are not merged across groups. */
  shouldClearLastValue(): boolean {
    return true;
  }

  override getAccessibilityType(): undefined {
    return undefined;
  }

  override getContentAnnouncement(): string {
    return this.getTitle() ?? '';
  }

  /**
   * The tag is set before the base class takes over the parent, so it already fits by then. A null
   * parent gives li.
   */
  override setParent(parent: ManagedObject | null, name?: string | null, suppress?: boolean): this {
    this.TagName = parent?.isA('kaw.m.Table') ? 'tr' : 'li';
    return super.setParent(parent, name, suppress);
  }

  override onBeforeRendering(): void {
    if (this.shouldClearLastValue()) {
      // In a plain list there is no table, and the loop runs over an empty array.
      for (const column of this.getTable()?.getColumns() ?? []) {
        column.clearLastValue();
      }
    }
  }
}
export default GroupHeaderListItem;
