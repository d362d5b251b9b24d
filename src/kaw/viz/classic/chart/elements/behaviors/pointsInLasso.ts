import Geometry, { type Box } from '../../../../../ui/dom/Geometry.ts';
import type { Module } from '../../../modules/contract.ts';
import BoundingBox from '../../../util/BoundingBox.ts';

/** Where a data point is in the window. */
export type BoxesOf = (plot: Module, node: Element) => readonly (Box | Edges)[];

interface Edges {
  x: number;
  y: number;
  right: number;
  bottom: number;
}

/** The data points that a box in the window touches, as far as they are within their plots. */
function pointsInLasso(lasso: Box, plots: readonly Module[], boxesOf: BoxesOf): Element[] {
  return plots.flatMap((plot) => {
    const parent = plot.parent?.()?.node();
    const bound = parent?.querySelector('.v-bound');
    const area = bound ? BoundingBox.intersection(lasso, Geometry.boxOf(bound)) : lasso;
    if (!parent || !area) {
      return [];
    }
    return [...parent.querySelectorAll('.v-datapoint')].filter((node) =>
      boxesOf(plot, node).some((box) => BoundingBox.intersects(toPixels(box), area)),
    );
  });
}

/** The whole pixels of which it covers a part. */
function toPixels(box: Box | Edges): Box {
  const [right, bottom] =
    'right' in box ? [box.right, box.bottom] : [box.x + box.width, box.y + box.height];
  const [x, y] = [box.x, box.y].map(Math.floor);
  return { x, y, width: Math.ceil(right) - x, height: Math.ceil(bottom) - y };
}

export default pointsInLasso;
