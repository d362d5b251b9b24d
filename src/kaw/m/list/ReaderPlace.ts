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
    if (!info || !scroller?.scrollTop) {
      return;
    }
    const { binding } = info;
    const { scrollTop } = scroller;
    const [seen, before] = [this.findSeen(scroller), entryPlaces.getFormer(info)];
    this.seen = seen;
    RenderingScheduler.addPostrenderingTask(() => {
      this.seen = undefined;
      const moved = list._getItemsBinding() === binding ? this.findMove(seen, before) : 0;
      // a row that only the user has moved, by scrolling on, still has its place among the others
      const hasOtherPlace = Math.abs(moved + scroller.scrollTop - scrollTop) >= 1;
      if (moved && hasOtherPlace) {
        scroller.scrollTop += moved;
      }
    });
  }

  private findSeen(scroller: Element): Seen[] {
    const view = PageGeometry.boxOf(scroller);
    const start = scroller === document.documentElement ? 0 : view.y;
    const end = start + scroller.clientHeight;
    const seen: Seen[] = [];
    for (const row of this._list._getRows()) {
      const context = this._list._getContextOf(row);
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

  /** By how many pixels the first one that is still there has moved in the window. */
  private findMove(seen: Seen[], before: unknown): number {
    const list = this._list;
    const rows = list._getRows().filter((row) => list._getContextOf(row));
    const contexts = rows.map((row) => list._getContextOf(row)!);
    for (const { context, top } of seen) {
      const index = list._getItemsBinding()!.findEntry(context, contexts, before);
      const element = rows[index]?.getDomRef();
      if (element) {
        return PageGeometry.boxOf(element).y - top;
      }
    }
    return 0;
  }
}
export default ReaderPlace;

/** The page itself, if nothing around the list scrolls. */
function findScroller(list: ListBase): Element | undefined {
  let area = list.getDomRef()?.parentElement;
  while (area && !scrolls(area)) {
    area = area.parentElement;
  }
  return area ?? undefined;
}

function scrolls(area: Element): boolean {
  return (
    area.scrollHeight > area.clientHeight &&
    (area === document.documentElement || /auto|scroll/.test(getComputedStyle(area).overflowY))
  );
}
