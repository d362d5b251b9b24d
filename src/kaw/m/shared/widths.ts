/** Widths of elements in pixels, for controls that lay out their children. 0 means unknown. */
import Geometry from '../../ui/dom/Geometry.ts';

const widths = {
  /** With its margins. */
  outer(element: Element): number {
    const { width } = Geometry.boxOf(element);
    return width && width + widths.margins(element);
  },

  /** Without its paddings. */
  inner(element: Element): number {
    const width = element.clientWidth;
    return width && Math.max(0, width - widths.paddings(element));
  },

  margins(element: Element): number {
    return bothSides(element, 'margin');
  },

  paddings(element: Element): number {
    return bothSides(element, 'padding');
  },
};

function bothSides(element: Element, property: string): number {
  const style = getComputedStyle(element);
  const read = (side: string) =>
    Number.parseInt(style.getPropertyValue(`${property}-${side}`), 10) || 0;
  return read('left') + read('right');
}

export default widths;
