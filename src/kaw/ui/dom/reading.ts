/** How whoever reads or works further down in something long stays at the same entries while others come or go. */
import PageGeometry from './PageGeometry.ts';

export interface ReadArea {
  scroller: HTMLElement;
  /** Between which heights of the window it shows its entries. */
  start: number;
  end: number;
}

const reading = {
  /** The page itself, if nothing else around the element scrolls. */
  findScroller(element: Element | null): HTMLElement | undefined {
    let area = element?.parentElement;
    while (area && !scrolls(area)) {
      area = area.parentElement;
    }
    return area ?? undefined;
  },

  /**
   * None while the first entries are in view, or what stands above them: that would move, such as a button "Add", and
   * the next press meet an entry.
   */
  findArea(element: Element | null, entries = element): ReadArea | undefined {
    const scroller = reading.findScroller(element);
    if (!element || !entries || !scroller?.scrollTop) {
      return undefined;
    }
    const start = scroller === document.documentElement ? 0 : PageGeometry.boxOf(scroller).y;
    const { y, height } = PageGeometry.boxOf(entries);
    const isReadFurtherDown = y < start && y + height > start;
    return isReadFurtherDown && !hasNeighbour(element, scroller, start)
      ? { scroller, start, end: start + scroller.clientHeight }
      : undefined;
  },

  /**
   * By how many pixels what was in view has moved in the window, the next one in the place of one that is gone. It is
   * the least, as some may have changed places.
   */
  findMove<Seen extends { top: number }>(
    seen: Seen[],
    findElement: (seen: Seen) => Element | null | undefined,
  ): number {
    const moves: number[] = [];
    let next: number | undefined;
    for (const each of seen.toReversed()) {
      const element = findElement(each);
      next = element ? PageGeometry.boxOf(element).y : next;
      if (next !== undefined) {
        moves.push(next - each.top);
      }
    }
    return moves.sort((a, b) => Math.abs(a) - Math.abs(b))[0] ?? 0;
  },
};

export default reading;

/**
 * What is in another column would move, such as the row whose press has added an entry here. That doesn't concern what
 * stays in its place as the page scrolls, or has left the view.
 */
function hasNeighbour(element: Element, scroller: Element, start: number): boolean {
  const { x, y, width, height } = PageGeometry.boxOf(element);
  const parent = element.parentElement!;
  const standsBeside = (other: Element) => {
    const box = PageGeometry.boxOf(other);
    const isBeside = box.x + box.width <= x + 1 || box.x >= x + width - 1;
    const isInView = box.width > 1 && box.y < y + height && box.y + box.height > start;
    return isBeside && isInView && !/fixed|sticky/.test(getComputedStyle(other).position);
  };
  return (
    [...parent.children].some(standsBeside) ||
    (parent !== scroller && hasNeighbour(parent, scroller, start))
  );
}

function scrolls(area: Element): boolean {
  const { overflowY } = getComputedStyle(area);
  const isPage = area === document.documentElement;
  return (
    area.scrollHeight > area.clientHeight &&
    (isPage ? overflowY !== 'hidden' : /auto|scroll/.test(overflowY))
  );
}
