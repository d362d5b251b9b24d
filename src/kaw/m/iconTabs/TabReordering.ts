import type { EventOf } from '../../ui/base/declared.ts';
import type { DropInfo } from '../../ui/core/dnd/DropInfo.ts';
import type { DropPosition } from '../../ui/core/library.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import DragAndDropUtil from '../IconTabBarDragAndDropUtil.ts';
import type { IconTabBarSelectList } from '../IconTabBarSelectList.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import type { IconTabHeader } from '../IconTabHeader.ts';
import tabTree, { type TabContainer, type TabItem } from './tabTree.ts';

export type DropEvent = EventOf<DropInfo, 'drop'>;

/** Lets the user move the tabs of a header, by dragging and by keys, in its strip and in its lists. */
export class TabReordering {
  private readonly header: IconTabHeader;

  constructor(header: IconTabHeader) {
    this.header = header;
  }

  /** Before each rendering of the header or of one of its lists. */
  configure(owner: IconTabHeader | IconTabBarSelectList): void {
    const { header } = this;
    owner.destroyDragDropConfig();
    if (header.getEnableTabReordering()) {
      DragAndDropUtil.setDragDropAggregations(
        owner,
        owner === header ? 'Horizontal' : 'Vertical',
        header.getMaxNestingLevel() > 0 ? 'OnOrBetween' : 'Between',
      );
    }
  }

  /** Whether what is being dragged may go into a tab, or into the list of an overflow button. */
  canTake(tab: IconTabFilter, { dragSession }: ControlEvent): boolean {
    const { header } = this;
    const dragged = dragSession?.getDragControl();
    if (!tabTree.isItem(dragged) || tabTree.headerOf(dragged) !== header) {
      return false;
    }
    if (!tab._overflowSide) {
      return header.getMaxNestingLevel() > 0 && !tabTree.contains(dragged, tab);
    }
    // the selected tab can't leave the strip
    return !header.oSelectedItem || !tabTree.contains(dragged, header.oSelectedItem);
  }

  dropInStrip(event: DropEvent): void {
    const { dragged, dropped, position } = readDrop(event);
    if (dragged && dropped) {
      tabTree.ancestorsOf(dragged).at(-1)?._popover?.close();
      this.drop(dragged, position, dropped, false);
      this.focus(position === 'On' ? dropped : dragged);
    }
  }

  dropInList(event: DropEvent): void {
    const { dragged, dropped, position } = readDrop(event);
    if (dragged && dropped) {
      this.drop(dragged, position, dropped, true);
      tabTree.containerOf(dropped)?.focus();
    }
  }

  moveInStrip(event: ControlEvent): void {
    const tab = this.takeKey(event);
    if (tab && !tab._overflowSide) {
      move(this.header, tab, event);
      this.header._setItemsForStrip();
      this.focus(tab);
    }
  }

  /** The row moves first; only if it has found a place does its tab follow. */
  moveInList(event: ControlEvent, list: IconTabBarSelectList): void {
    const row = this.takeKey(event);
    const container = row && tabTree.containerOf(row);
    if (!row || !container) {
      return;
    }
    const tab = row._getRealTab();
    const index = list.indexOfItem(row);

    move(list, row, event);
    if (list.indexOfItem(row) !== index) {
      move(container, tab, event);
      if (list._oTabFilter?._overflowSide) {
        this.updateStripAndLists();
      }
    }
    list._initItemNavigation();
    this.focus(row.isDestroyed() ? tab : row);
  }

  private takeKey(event: ControlEvent): IconTabFilter | undefined {
    const { srcControl } = event;
    if (!this.header.getEnableTabReordering() || !tabTree.isFilter(srcControl)) {
      return undefined;
    }
    event.preventDefault();
    event.setMarked();
    return srcControl;
  }

  private drop(
    dragged: TabItem,
    position: DropPosition,
    dropped: TabItem,
    isInList: boolean,
  ): void {
    const container = position === 'On' ? dropped : tabTree.containerOf(dropped);
    // a separator holds nothing
    if (tabTree.isFilter(container) || tabTree.isHeader(container)) {
      const maxLevel = this.header.getMaxNestingLevel();
      DragAndDropUtil.handleDrop(container, position, dragged, dropped, isInList, maxLevel);
      this.updateStripAndLists();
    }
  }

  /** After a move, other tabs may fit into the strip than before. */
  private updateStripAndLists(): void {
    const { header } = this;
    const buttons = [header._overflow.getButton('start'), header._overflow.getButton('end')];

    header._setItemsForStrip();
    for (const owner of [...tabTree.flatten(tabTree.itemsOf(header)), ...buttons]) {
      if (tabTree.isFilter(owner)) {
        owner._popover?.refresh();
      }
    }
  }

  /** An item that has moved out of the strip is found behind a button. */
  private focus(item: TabItem): void {
    (this.header._overflow.findButtonOf(item) ?? item).focus();
  }
}

export default TabReordering;

/** With the tabs themselves in place of their rows. */
function readDrop(event: DropEvent) {
  const [dragged, dropped] = [
    event.getParameter('draggedControl'),
    event.getParameter('droppedControl'),
  ].map((control) => (tabTree.isItem(control) ? control._getRealTab() : undefined));
  return { dragged, dropped, position: event.getParameter('dropPosition') };
}

function move(
  container: TabContainer | IconTabBarSelectList,
  item: TabItem,
  { keyCode }: ControlEvent,
): void {
  DragAndDropUtil.moveItem.call(container, item, keyCode, container.getItems().length - 1);
}
