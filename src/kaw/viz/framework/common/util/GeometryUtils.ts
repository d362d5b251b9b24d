import Geometry, { type Box } from '../../../../ui/dom/Geometry.ts';
import UADetector from './UADetector.ts';

export type ClientRectangle = Box & Record<'left' | 'top' | 'right' | 'bottom', number>;

/** The boxes of drawn elements, single or together. */
const GeometryUtils = {
  /** In the element's own coordinates. One family of browsers refuses to measure what is hidden. */
  getBBox(element: SVGGraphicsElement): Box {
    try {
      return Geometry.svgBoxOf(element);
    } catch (error) {
      if (!UADetector.isFirefox()) {
        throw error;
      }
      return { x: 0, y: 0, width: 0, height: 0 };
    }
  },

  /** Where an element is in the window, or all of a list together; nothing for none. */
  getBoundingClientRect(
    elements?: Element | readonly Element[] | null,
  ): ClientRectangle | undefined {
    const box = GeometryUtils.union([elements ?? []].flat().map((one) => Geometry.boxOf(one)));
    return (
      box && {
        ...box,
        left: box.x,
        top: box.y,
        right: box.x + box.width,
        bottom: box.y + box.height,
      }
    );
  },

  /** The least box that holds all; nothing for none. */
  union(boxes: readonly Box[]): Box | undefined {
    if (boxes.length <= 1) {
      return boxes[0];
    }
    const x = Math.min(...boxes.map((box) => box.x));
    const y = Math.min(...boxes.map((box) => box.y));

    return {
      x,
      y,
      width: Math.max(...boxes.map((box) => box.x + box.width)) - x,
      height: Math.max(...boxes.map((box) => box.y + box.height)) - y,
    };
  },
};

export default GeometryUtils;
