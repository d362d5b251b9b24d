import type { Box } from '../../../../ui/dom/Geometry.ts';
import GeometryUtils from './GeometryUtils.ts';
import SVG, { type Matrix } from './SVG.ts';

const NUMBER = String.raw`([+-]?\d+(?:\.\d+)?)`;
const ROTATION = new RegExp(
  String.raw`rotate\s*\(${NUMBER}[,\s]\s*${NUMBER}[,\s]\s*${NUMBER}\s*\)`,
  'i',
);
const SKEW = new RegExp(String.raw`skewX\(${NUMBER}\)`, 'i');

/** Where one drawn element lies in its chart, and how it is turned. */
const GraphicModelUtil = {
  /** [angle, cx, cy]; nothing for a rotation that names no centre. */
  getRotation(element: Element): number[] | undefined {
    return numbersOf(element, ROTATION);
  },

  /** [angle] */
  getSkewX(element: Element): number[] | undefined {
    return numbersOf(element, SKEW);
  },

  /** From the element's coordinates to the root's. In a chart that is not shown nothing is moved. */
  getMatrix(root: SVGGraphicsElement, element: SVGGraphicsElement): Matrix {
    try {
      return SVG.getTransformToElement(element, root);
    } catch {
      return { a: 1, b: 0, c: 0, d: 1, e: 0, f: 0 };
    }
  },

  /**
   * The element's own box, moved to where it lies in the root; it is neither turned nor scaled. A
   * clip shape has no place of its own, but that of the element that it cuts.
   */
  getGraphicSize(root: SVGGraphicsElement, element: SVGGraphicsElement, placed = element): Box {
    const { e, f } = GraphicModelUtil.getMatrix(root, placed);
    const box = GeometryUtils.getBBox(element);
    return { ...box, x: box.x + e, y: box.y + f };
  },

  /** Whether the box has an area, and lies in the bound or touches it. */
  isVisible(bound: Box, { x, y, width, height }: Box): boolean {
    return (
      width > 0 &&
      height > 0 &&
      x + width >= bound.x &&
      y + height >= bound.y &&
      x <= bound.x + bound.width &&
      y <= bound.y + bound.height
    );
  },
};

function numbersOf(element: Element, pattern: RegExp): number[] | undefined {
  return pattern
    .exec(element.getAttribute('transform') ?? '')
    ?.slice(1)
    .map(Number);
}

export default GraphicModelUtil;
