/** Leaves whoever reads or works further down in a list at the same rows when entries come or go above these. */
import RenderingScheduler from '../../ui/core/RenderingScheduler.ts';
import PageGeometry from '../../ui/dom/PageGeometry.ts';
import reading, { type ReadArea } from '../../ui/dom/reading.ts';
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
    if (!info || this.seen || list._isGrowingUpwards()) {
      return;
    }
    const area = reading.findArea(list.getDomRef(), list.getItemsContainerDomRef());
    const seen = area ? this.findSeen(area) : [];
    if (!area || seen.length === 0) {
      return;
    }
    const { scroller } = area;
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

  private findSeen({ start, end }: ReadArea): Seen[] {
    const list = this._list;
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

  private findMove(seen: Seen[], before: unknown): number {
    const list = this._list;
    const rows = list._getRows().filter((row) => list._getContextOf(row));
    const contexts = rows.map((row) => list._getContextOf(row)!);
    return reading.findMove(seen, ({ context }) => {
      const index = list._getItemsBinding()!.findEntry(context, contexts, before);
      return rows[index]?.getDomRef();
    });
  }
}
export default ReaderPlace;
