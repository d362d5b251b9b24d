import type { EventOf } from '../../ui/base/declared.ts';
import type { Control } from '../../ui/core/Control.ts';
import { DragInfo } from '../../ui/core/dnd/DragInfo.ts';
import { DropInfo } from '../../ui/core/dnd/DropInfo.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Moves, { type Place } from '../IconTabBarDragAndDropUtil.ts';
import type { IconTabBarSelectList } from '../IconTabBarSelectList.ts';
import type { IconTabFilter } from '../IconTabFilter.ts';
import type { IconTabHeader } from '../IconTabHeader.ts';
import tabTree, { type TabItem } from './tabTree.ts';

/** Lets the user move the tabs of a header, by dragging and by keys, in its strip and in its lists. */
export class TabReordering {
  private readonly header: IconTabHeader;

  constructor(header: IconTabHeader) {
    this.header = header;
  }

  /** Before each rendering of the header or of one of its lists. */
  configure(owner: Control): void {
    const { header } = this;
    owner.destroyDragDropConfig();
    if (!header.getEnableTabReordering()) {
      return;
    }

    const groupName = `IconTabReorder${header.getId()}`;
    const isStrip = owner === header;
    const drop = new DropInfo({
      groupName,
      targetAggregation: 'items',
      dropLayout: isStrip ? 'Horizontal' : 'Vertical',
      dropPosition: header.getMaxNestingLevel() > 0 ? 'OnOrBetween' : 'Between',
      drop: (event) => this.drop(event, isStrip),
    });
    owner.addDragDropConfig(new DragInfo({ groupName, sourceAggregation: 'items' }));
    owner.addDragDropConfig(drop);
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

  moveInStrip(event: ControlEvent): void {
    const tab = this.takeKey(event);
    if (tab && !tab._overflowSide) {
      const isInStrip = (item: TabItem) => this.header._overflow.isInStrip(item);
      this.move(tab, Moves.findKeyPlace(tab, event.keyCode, isInStrip));
      this.focus(tab);
    }
  }

  moveInList(event: ControlEvent, list: IconTabBarSelectList): void {
    const row = this.takeKey(event);
    if (row) {
      const tab = row._getRealTab();
      const listed = tabTree.itemsOf(list).map((each) => each._getRealTab());
      this.move(tab, Moves.findKeyPlaceInList(tab, event.keyCode, listed));
      this.focus(row.isDestroyed() ? tab : row);
    }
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

  private drop(event: EventOf<DropInfo, 'drop'>, isInStrip: boolean): void {
    const source = event.getParameter('draggedControl');
    const target = event.getParameter('droppedControl');
    const position = event.getParameter('dropPosition');
    if (!tabTree.isItem(source) || !tabTree.isItem(target)) {
      return;
    }

    const [dragged, dropped] = [source._getRealTab(), target._getRealTab()];
    const maxLevel = this.header.getMaxNestingLevel();
    const place = Moves.findDropPlace(dragged, dropped, position, { isInStrip, maxLevel });
    if (!place) {
      return;
    }
    if (isInStrip) {
      tabTree.ancestorsOf(dragged).at(-1)?._popover?.close();
    }
    this.move(dragged, place);
    if (isInStrip) {
      this.focus(position === 'On' ? dropped : dragged);
    } else {
      tabTree.containerOf(dropped)?.focus();
    }
  }

  /** The document follows at once, and keeps the elements of the tabs. */
  private move(item: TabItem, place: Place | undefined): void {
    const { header } = this;
    if (!place) {
      return;
    }
    const changesLevel = place.container !== item.getParent();
    const buttons = [header._overflow.getButton('start'), header._overflow.getButton('end')];
    const owners = [...header.getTabFilters(), ...buttons];

    header._selection.isPreserved = true;
    try {
      place.container.insertAggregation('items', item, place.index, true);
    } finally {
      header._selection.isPreserved = false;
    }
    header.rerender();
    for (const owner of owners) {
      owner._popover?.refresh();
    }
    if (changesLevel) {
      // a tab that has got sub-tabs may have passed the selection on
      header._getBar()?.invalidate();
    }
  }

  /** An item that has moved out of the strip is found behind a button. */
  private focus(item: TabItem): void {
    (this.header._overflow.findButtonOf(item) ?? item).focus();
  }
}

export default TabReordering;
