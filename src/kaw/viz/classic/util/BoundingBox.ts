import type { Box, Point } from '../../chart/components/contracts.ts';
import BoundingBoxUtils from '../../chart/components/util/BoundingBoxUtils.ts';
import SVG, { type Matrix } from '../../framework/common/util/SVG.ts';

const { contains, fromBox } = BoundingBoxUtils;

/** Where SVG nodes lie, and how rectangles lie to each other. Edges belong to a rectangle. */
const BoundingBox = {
  /** The box around a node, in the coordinates of another one or else of the picture that it is in. */
  getBBox(node: SVGGraphicsElement, target?: SVGGraphicsElement): Box {
    const from = target ?? node.ownerSVGElement ?? node;
    return BoundingBox.getBBoxHelp(node, SVG.getTransformToElement(node, from));
  },

  /** The box around what the matrix makes of the node's own box. */
  getBBoxHelp(node: SVGGraphicsElement, { a, b, c, d, e, f }: Matrix): Box {
    const { x, y, width, height } = node.getBBox();
    const corners = [x, x + width].flatMap((left) => [y, y + height].map((top) => [left, top]));
    const horizontal = corners.map(([left, top]) => a * left + c * top + e);
    const vertical = corners.map(([left, top]) => b * left + d * top + f);
    const start = { x: Math.min(...horizontal), y: Math.min(...vertical) };

    return {
      ...start,
      width: Math.max(...horizontal) - start.x,
      height: Math.max(...vertical) - start.y,
    };
  },

  intersects(a: Box, b: Box): boolean {
    return BoundingBoxUtils.intersects(fromBox(a), fromBox(b));
  },

  /** Null where they lie apart. */
  intersection(a: Box, b: Box): Box | null {
    const common = BoundingBoxUtils.intersection(fromBox(a), fromBox(b));
    return common && { x: common.x, y: common.y, width: common.width, height: common.height };
  },

  contains: (box: Box, point: Point): boolean => contains(box, point),
};

export default BoundingBox;
