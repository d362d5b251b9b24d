/** Where a tab goes that the user drops, or moves with a key. A move that is refused has no place. */
import Localization from '../base/i18n/Localization.ts';
import type { DropPosition } from '../ui/core/library.ts';
import Keys from '../ui/events/KeyCodeTable.ts';
import tabTree, { type TabContainer, type TabItem } from './iconTabs/tabTree.ts';

export interface Place {
  container: TabContainer;
  /** The item's index there after the move. */
  index: number;
}

interface KeyMove {
  direction: 'back' | 'forward';
  toEnd?: boolean;
}

const IconTabBarDragAndDropUtil = {
  findDropPlace(
    dragged: TabItem,
    dropped: TabItem,
    position: DropPosition,
    { isInStrip, maxLevel }: { isInStrip: boolean; maxLevel: number },
  ): Place | undefined {
    const othersIn = (parent: TabContainer) =>
      tabTree.itemsOf(parent).filter((item) => item !== dragged);
    const container = tabTree.containerOf(dropped);
    if (!container || tabTree.contains(dragged, dropped)) {
      return undefined;
    }

    if (position === 'On') {
      return tabTree.isFilter(dropped) && tabTree.levelOf(dropped) <= maxLevel
        ? { container: dropped, index: othersIn(dropped).length }
        : undefined;
    }
    const isMirrored = isInStrip && Localization.getRTL();
    const isBefore = (position === 'Before') !== isMirrored;
    return { container, index: othersIn(container).indexOf(dropped) + (isBefore ? 0 : 1) };
  },

  /** A step back passes over what is hidden in an overflow; a step forward may lead into one. */
  findKeyPlace(
    item: TabItem,
    keyCode: number | undefined,
    isInStrip: (item: TabItem) => boolean,
  ): Place | undefined {
    const move = toMove(keyCode);
    const isStop = (other: TabItem) =>
      !!move?.toEnd || (move?.direction === 'back' ? isInStrip(other) : other.getVisible());
    return move && findAmongSiblings(item, move, isStop);
  },

  /** An item stays among its siblings, and moves only where one of them is listed on that side. */
  findKeyPlaceInList(
    item: TabItem,
    keyCode: number | undefined,
    listed: TabItem[],
  ): Place | undefined {
    const move = toMove(keyCode);
    const step =
      move && findAmongSiblings(item, { ...move, toEnd: false }, (each) => listed.includes(each));
    return step && move.toEnd ? findAmongSiblings(item, move, () => true) : step;
  },
};

export default IconTabBarDragAndDropUtil;

function toMove(keyCode: number | undefined): KeyMove | undefined {
  const isRTL = Localization.getRTL();
  const moves: Record<number, KeyMove> = {
    [Keys.HOME]: { direction: 'back', toEnd: true },
    [Keys.END]: { direction: 'forward', toEnd: true },
    [Keys.ARROW_UP]: { direction: 'back' },
    [Keys.ARROW_DOWN]: { direction: 'forward' },
    [Keys.ARROW_LEFT]: { direction: isRTL ? 'forward' : 'back' },
    [Keys.ARROW_RIGHT]: { direction: isRTL ? 'back' : 'forward' },
  };
  return moves[keyCode ?? 0];
}

/** The place of the nearest sibling on that side that counts, or of the farthest. */
function findAmongSiblings(
  item: TabItem,
  { direction, toEnd }: KeyMove,
  counts: (sibling: TabItem) => boolean,
): Place | undefined {
  const container = tabTree.containerOf(item);
  const siblings = container ? tabTree.itemsOf(container) : [];
  const index = siblings.indexOf(item);
  const ahead =
    direction === 'back' ? siblings.slice(0, index).reverse() : siblings.slice(index + 1);
  const target = ahead.filter(counts).at(toEnd ? -1 : 0);

  return container && target && { container, index: siblings.indexOf(target) };
}
