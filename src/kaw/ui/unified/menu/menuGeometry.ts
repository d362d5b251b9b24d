/** What keeps a popup menu within the window. */
import Geometry, { type Size } from '../../dom/Geometry.ts';
import jQuery from '../../dom/jQuery.ts';

export interface Point {
  x: number;
  y: number;
}

/** Pixels that a menu stays below the height of the window. */
const SPARE_HEIGHT = 10;

const menuGeometry = {
  /**
   * Where a context menu starts, from the window's top and its edge where texts begin. Undefined
   * when it fits where it is.
   */
  turnAtEdges({ x, y }: Point, menu: Size, isRTL: boolean): Point | undefined {
    const { width, height } = Geometry.windowSize();
    const top = height && y + menu.height > height ? y - menu.height : y;
    if (isRTL) {
      return { x: width - x - (menu.width > x ? menu.width : 0), y: top };
    }
    const left = width && x + menu.width > width ? x - menu.width : x;
    return left === x && top === y ? undefined : { x: left, y: top };
  },

  /** A count of 0 or less leaves only the window as a limit. */
  limitHeight(root: HTMLElement, firstItem: HTMLElement | null | undefined, count: number): void {
    const heightOf = (element: HTMLElement) => jQuery(element).outerHeight(true) ?? 0;
    const ofItems = firstItem && count > 0 ? count * heightOf(firstItem) : 0;
    const ofWindow = document.documentElement.clientHeight - SPARE_HEIGHT;
    const limit = Math.min(...[ofItems, ofWindow].filter((height) => height > 0));
    const isCut = heightOf(root) > limit;
    root.style.maxHeight = isCut ? `${limit}px` : '';
    root.classList.toggle('kawUiMnuScroll', isCut);
  },

  isInViewport(element: Element): boolean {
    const { x, y, width, height } = Geometry.boxOf(element);
    const view = Geometry.windowSize();
    return x >= 0 && y >= 0 && x + width <= view.width && y + height <= view.height;
  },
};

export default menuGeometry;
