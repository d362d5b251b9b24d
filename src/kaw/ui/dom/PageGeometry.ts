/**
 * Sizes and positions in the pixels in which styles are written. On a page with CSS `zoom`, or a body
 * that is scaled by a transform, the window, the mouse and `Geometry` count others.
 */
import Geometry, { type Box, type Size } from './Geometry.ts';

export interface PointerPlace {
  pageX?: number | undefined;
  pageY?: number | undefined;
}

const PageGeometry = {
  zoom(): number {
    return scaleOfBody() ?? cssZoom();
  },

  windowSize(): Size {
    const { width, height } = Geometry.windowSize();
    const zoom = PageGeometry.zoom();
    return { width: width / zoom, height: height / zoom };
  },

  /**
   * Where in the window the block lies that popups are placed in, and from whose edges `right` and
   * `bottom` count: the first screen of the page, or the window itself for what is fixed. A transformed
   * body holds them all.
   */
  frame({ isFixed = false } = {}): Box {
    if (scaleOfBody()) {
      return PageGeometry.boxOf(document.body);
    }
    const zoom = cssZoom();
    const [x, y] = isFixed ? [0, 0] : [-window.scrollX / zoom, -window.scrollY / zoom];
    return { x, y, ...PageGeometry.windowSize() };
  },

  /** How far the page has scrolled. */
  scrolled(): { x: number; y: number } {
    const { x, y } = PageGeometry.frame();
    return { x: -x, y: -y };
  },

  /** Where an element is in the window. */
  boxOf(element: Element): Box {
    const { x, y, width, height } = Geometry.boxOf(element);
    const zoom = PageGeometry.zoom();
    return { x: x / zoom, y: y / zoom, width: width / zoom, height: height / zoom };
  },

  /** Where it is on the page. */
  placeOf(element: Element): Box {
    const box = PageGeometry.boxOf(element);
    const { x, y } = PageGeometry.scrolled();
    return { ...box, x: box.x + x, y: box.y + y };
  },

  /** Where on the page the pointer is. */
  placeOfPointer({ pageX = 0, pageY = 0 }: PointerPlace): { x: number; y: number } {
    const zoom = PageGeometry.zoom();
    const { x, y } = PageGeometry.scrolled();
    return { x: (pageX - window.scrollX) / zoom + x, y: (pageY - window.scrollY) / zoom + y };
  },
};

export default PageGeometry;

function cssZoom(): number {
  return (document.body as HTMLElement & { currentCSSZoom?: number }).currentCSSZoom || 1;
}

/** Only where a transform scales it. */
function scaleOfBody(): number | undefined {
  const { offsetWidth } = document.body;
  const { width } = Geometry.boxOf(document.body);
  const zoom = cssZoom();
  // the one is a whole number, the other is not
  return Math.abs(width - offsetWidth * zoom) > zoom ? width / offsetWidth : undefined;
}
