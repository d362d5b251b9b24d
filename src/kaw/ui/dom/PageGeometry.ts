/**
 * Sizes and positions in the pixels in which styles are written. On a page with CSS `zoom` the window,
 * the mouse and `Geometry` count others.
 */
import Geometry, { type Box, type Size } from './Geometry.ts';

const PageGeometry = {
  zoom(): number {
    return (document.body as HTMLElement & { currentCSSZoom?: number }).currentCSSZoom || 1;
  },

  windowSize(): Size {
    const { width, height } = Geometry.windowSize();
    const zoom = PageGeometry.zoom();
    return { width: width / zoom, height: height / zoom };
  },

  /** How far the page has scrolled. */
  scrolled(): { x: number; y: number } {
    const zoom = PageGeometry.zoom();
    return { x: window.scrollX / zoom, y: window.scrollY / zoom };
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
};

export default PageGeometry;
