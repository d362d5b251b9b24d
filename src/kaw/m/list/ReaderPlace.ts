/** Leaves whoever reads or works further down in a list at the same rows when entries come or go above these. */
import RenderingScheduler from '../../ui/core/RenderingScheduler.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import type { Context } from '../../ui/model/Context.ts';
import entryPlaces from '../../ui/model/support/entryPlaces.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';

interface Seen {
  row: ListItemBase;
  context: Context;
  /** Where the row begins in the window. */
  top: number;
}

export class ReaderPlace {
  readonly _list: ListBase;
  /** The rows in view, until the document has followed a change. None where nothing is scrolled. */
  private seen: Seen[] | undefined;

  constructor(list: ListBase) {
    this._list = list;
  }

  /** The last one in view, which is not to go to the next page. */
  getLastRow(): ListItemBase | undefined {
    return this.seen?.at(-1)?.row;
  }

  /** To be called when the entries have changed and the rows are about to follow. */
  keep(): void {
    const list = this._list;
    const info = list.getBindingInfo('items');
    const scroller = this.seen || list._isGrowingUpwards() ? undefined : findScroller(list);
    if (!info || !scroller?.scrollTop || standsBeside(list, scroller)) {
      return;
    }
    const seen = this.findSeen(scroller);
    if (seen.length === 0) {
      return;
    }
    const [{ binding }, { scrollTop }, before] = [info, scroller, entryPlaces.getFormer(info)];
    this.seen = seen;
    // the browser would leave the user at the rows below a deleted one, and bring others under the pointer
    scroller.style.overflowAnchor = 'none';
    RenderingScheduler.addPostrenderingTask(() => {
      const isKept = this.seen === seen && list._getItemsBinding() === binding;
      this.seen = undefined;
      // who has been led to the top meanwhile, as with the next record, stays there
      const moved = isKept && scroller.scrollTop ? this.findMove(seen, before) : 0;
      // a row that only the user has moved, by scrolling on, still has its place among the others
      const hasOtherPlace = Math.abs(moved + scroller.scrollTop - scrollTop) >= 1;
      if (moved && hasOtherPlace) {
        scroller.scrollTop += moved;
      }
      scroller.style.overflowAnchor = '';
    });
  }

  /** To be called when the list begins anew, as with a search. */
  giveUp(): void {
    this.seen = undefined;
  }

  private findSeen(scroller: Element): Seen[] {
    const list = this._list;
    const view = PageGeometry.boxOf(scroller);
    const start = scroller === document.documentElement ? 0 : view.y;
    const end = start + scroller.clientHeight;
    const container = list.getItemsContainerDomRef();
    // else what stands above the list would move, such as its button "Add", and the next press meet a row
    if (!container || PageGeometry.boxOf(container).y >= start) {
      return [];
    }
    const seen: Seen[] = [];
    for (const row of list._getRows()) {
      const context = list._getContextOf(row);
      const element = context && row.getDomRef();
      const { y, height } = element ? PageGeometry.boxOf(element) : { y: start, height: 0 };
      if (y >= end) {
        break;
      }
      if (context && y + height > start) {
        seen.push({ row, context, top: y });
      }
    }
    return seen;
  }

  /**
   * By how many pixels the rows have moved in the window, the next one in the place of one that is gone. It is the least,
   * as some may have changed places.
   */
  private findMove(seen: Seen[], before: unknown): number {
    const list = this._list;
    const rows = list._getRows().filter((row) => list._getContextOf(row));
    const contexts = rows.map((row) => list._getContextOf(row)!);
    const moves: number[] = [];
    let next: number | undefined;
    for (const { context, top } of seen.toReversed()) {
      const index = list._getItemsBinding()!.findEntry(context, contexts, before);
      const element = rows[index]?.getDomRef();
      next = element ? PageGeometry.boxOf(element).y : next;
      if (next !== undefined) {
        moves.push(next - top);
      }
    }
    return moves.sort((a, b) => Math.abs(a) - Math.abs(b))[0] ?? 0;
  }
}
export default ReaderPlace;

/** The page itself, if nothing around the list scrolls. */
function findScroller(list: ListBase): HTMLElement | undefined {
  let area = list.getDomRef()?.parentElement;
  while (area && !scrolls(area)) {
    area = area.parentElement;
  }
  return area ?? undefined;
}

/** One of several columns would move the others, where another reader's rows may be. */
function standsBeside(list: ListBase, scroller: Element): boolean {
  return list.getDomRef()!.clientWidth < scroller.clientWidth / 2;
}

function scrolls(area: Element): boolean {
  return (
    area.scrollHeight > area.clientHeight &&
    (area === document.documentElement || /auto|scroll/.test(getComputedStyle(area).overflowY))
  );
}
