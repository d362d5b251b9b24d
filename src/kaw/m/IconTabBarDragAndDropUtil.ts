/**
 * Moves the tabs of a header. Among its siblings a tab moves without a rendering: its element first,
 * then its place in `items`. The operations with a `this` run on the container whose items change.
 */
import Localization from '../base/i18n/Localization.ts';
import type { ManagedObject } from '../ui/base/ManagedObject.ts';
import { DragInfo } from '../ui/core/dnd/DragInfo.ts';
import { DropInfo } from '../ui/core/dnd/DropInfo.ts';
import type { DropArea, DropLayout, DropPosition } from '../ui/core/library.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import type { IconTabBarSelectList } from './IconTabBarSelectList.ts';
import type { IconTabHeader } from './IconTabHeader.ts';
import tabTree, { type TabContainer, type TabItem } from './iconTabs/tabTree.ts';

type Container = TabContainer | IconTabBarSelectList;
type Direction = 'Backward' | 'Forward';
type InsertionMethod = 'insertBefore' | 'insertAfter';

const Util = {
  /** Tabs move only between a header and its own lists. */
  setDragDropAggregations(
    control: IconTabHeader | IconTabBarSelectList,
    dropLayout: DropLayout,
    dropPosition: DropArea,
  ): void {
    const groupName = `IconTabReorder${headerOf(control)?.getId()}`;
    const dropInfo = new DropInfo({
      groupName,
      targetAggregation: 'items',
      dropLayout,
      dropPosition,
      drop: (event) => control._handleDragAndDrop(event),
    });
    control.addDragDropConfig(new DragInfo({ groupName, sourceAggregation: 'items' }));
    control.addDragDropConfig(dropInfo);
  },

  /**
   * For a drop onto a tab, that tab is the container. Nothing goes into itself, nor onto a tab below
   * the level `maxLevel`.
   */
  handleDrop(
    container: TabContainer,
    position: DropPosition,
    dragged: TabItem,
    dropped: TabItem,
    ignoresRTL: boolean,
    maxLevel: number,
  ): void {
    const isOn = position === 'On';
    if (tabTree.contains(dragged, dropped) || (isOn && tabTree.levelOf(dropped) > maxLevel)) {
      return;
    }

    const others = tabTree.itemsOf(container).filter((item) => item !== dragged);
    let index = others.length;
    if (!isOn) {
      const isBefore = (position === 'Before') !== (!ignoresRTL && Localization.getRTL());
      index = others.indexOf(dropped) + (isBefore ? 0 : 1);
      Util._insertControl(isBefore ? 'insertBefore' : 'insertAfter', dragged, dropped);
    }
    Util._handleConfigurationAfterDragAndDrop.call(container, dragged, index);
  },

  /** False for a key that moves nothing and for a move that is refused; true also where the item stays. */
  moveItem(this: Container, item: TabItem, keyCode: number | undefined, maxIndex: number): boolean {
    const items = tabTree.itemsOf(this);
    const index = items.indexOf(item);
    const direction = directionOf(keyCode);
    let target: number;

    if (keyCode === Keys.HOME || keyCode === Keys.END) {
      const siblings = items.filter((other) => areSiblings(item, other));
      target = items.indexOf(siblings[keyCode === Keys.HOME ? 0 : siblings.length - 1]);
    } else if (!direction || Util.preventDragBetweenSubItems(item, direction, this)) {
      return false;
    } else if (direction === 'Backward') {
      target = Util._decreaseDropIndex(index, items);
    } else {
      target = Util._increaseDropIndex(index, items, maxIndex);
    }

    if (target !== index) {
      Util._insertControl(target < index ? 'insertBefore' : 'insertAfter', item, items[target]);
      Util._handleConfigurationAfterDragAndDrop.call(this, item, target);
    }
    return true;
  },

  /** Whether a row would leave its siblings. */
  preventDragBetweenSubItems(item: TabItem, direction: Direction, container: Container): boolean {
    const edge = tabTree
      .containerOf(item)
      ?.getItems()
      .at(direction === 'Backward' ? 0 : -1);
    return isList(container) && item._getRealTab() === edge;
  },

  /** A tab of the strip passes over what is hidden in an overflow. Without a neighbour the index stays. */
  _decreaseDropIndex(index: number, items: TabItem[]): number {
    const item = items[index];
    const counts = (other: TabItem) =>
      isNeighbour(item, other) && (tabTree.isHidden(item) || !tabTree.isHidden(other));
    const found = items.slice(0, index).filter(counts).at(-1);
    return found ? items.indexOf(found) : index;
  },

  /** This step may lead into an overflow. Without a neighbour the index stays. */
  _increaseDropIndex(index: number, items: TabItem[], maxIndex: number): number {
    const ahead = items.slice(index + 1, maxIndex + 1);
    const found = ahead.find((other) => isNeighbour(items[index], other));
    return found ? items.indexOf(found) : index;
  },

  /** Moves elements only. In a list, the rows of sub-tabs stay with the row of their tab. */
  _insertControl(method: InsertionMethod, moved: TabItem, reference: TabItem): void {
    const elementsOf = (item: TabItem) => withSubRows(item).flatMap((row) => row.getDomRef() ?? []);
    if (method === 'insertBefore') {
      reference.getDomRef()?.before(...elementsOf(moved));
    } else {
      const last = elementsOf(reference).at(-1);
      last?.after(...elementsOf(moved));
    }
  },

  /** The item takes the index, and stays selected if it is. */
  _handleConfigurationAfterDragAndDrop(this: Container, item: TabItem, index: number): void {
    const header = headerOf(this);
    const isNewHere = item.getParent() !== this;
    const items = tabTree.itemsOf(this);
    const isForward = !isNewHere && index > items.indexOf(item) && index < items.length;
    // a row that passes another also passes the rows below that one
    const target = isForward ? index + withSubRows(items[index]).length - 1 : index;
    // all go to the same index, so on the way back the last goes first
    const moving = isForward ? withSubRows(item) : withSubRows(item).reverse();

    header?._selection.preserve(() => {
      for (const each of moving) {
        this.insertAggregation('items', each, target, true);
      }
    });
    if (isNewHere) {
      // tabs get or lose their elements and arrows, and one that has got sub-tabs may pass the selection on
      header?._invalidateWithBar().rerender();
    }
    Util._updateAccessibilityInfo.call(this);
  },

  _updateAccessibilityInfo(this: Container): void {
    const elements = tabTree.itemsOf(this).flatMap((item) => item.getDomRef() ?? []);
    const counted = elements.filter((element) => element.hasAttribute('aria-posinset'));
    for (const [index, element] of counted.entries()) {
      element.setAttribute('aria-posinset', String(index + 1));
    }
  },
};

export default Util;

function headerOf(container: Container): IconTabHeader | undefined {
  return tabTree.isHeader(container) ? container : container._getIconTabHeader();
}

function isList(object: ManagedObject | null): object is IconTabBarSelectList {
  return !!object?.isA('kaw.m.IconTabBarSelectList');
}

function directionOf(keyCode = 0): Direction | undefined {
  const isRTL = Localization.getRTL();
  const directions: Record<number, Direction> = {
    [Keys.ARROW_UP]: 'Backward',
    [Keys.ARROW_DOWN]: 'Forward',
    [Keys.ARROW_LEFT]: isRTL ? 'Forward' : 'Backward',
    [Keys.ARROW_RIGHT]: isRTL ? 'Backward' : 'Forward',
  };
  return directions[keyCode];
}

function areSiblings(item: TabItem, other: TabItem): boolean {
  return tabTree.containerOf(item) === tabTree.containerOf(other);
}

function isNeighbour(item: TabItem, other: TabItem): boolean {
  return areSiblings(item, other) && other.getVisible();
}

/** A list has the rows of all levels side by side; elsewhere an item holds its sub-tabs. */
function withSubRows(item: TabItem): TabItem[] {
  const parent = item.getParent();
  return isList(parent)
    ? tabTree.itemsOf(parent).filter((row) => tabTree.contains(item, row))
    : [item];
}
