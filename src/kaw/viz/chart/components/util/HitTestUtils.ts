import Geometry from '../../../../ui/dom/Geometry.ts';
import type { Box, Point } from '../contracts.ts';
import type BasePlot from '../plots/BasePlot.ts';
import BoundingBoxUtils from './BoundingBoxUtils.ts';

/** A point in the units of the plot's content; or with both sides a rectangle in pixels of the screen. */
export interface HitArea {
  left: number;
  top: number;
  width?: number;
  height?: number;
}

/** Times of the axis; both ends belong to it. */
export interface TimeSpan {
  start?: number;
  end?: number;
}

/** A marker is hit from this far. */
const MARKER_RADIUS = 4;

/** The geometry of hit tests. Borders count as inside. */
const HitTestUtils = {
  inRange(value: number, low: number, high: number): boolean {
    return low <= value && value <= high;
  },

  intersects(a: Box, b: Box): boolean {
    return BoundingBoxUtils.intersects(BoundingBoxUtils.fromBox(a), BoundingBoxUtils.fromBox(b));
  },

  isInCircle(centre: Point, point: Point, radius = MARKER_RADIUS): boolean {
    return Math.hypot(centre.x - point.x, centre.y - point.y) <= radius;
  },

  scaled({ x, y, width, height }: Box, ratio: number): Box {
    return { x: x * ratio, y: y * ratio, width: width * ratio, height: height * ratio };
  },

  /** How much larger than its own size the plot is shown; 1 where that is unknown. */
  screenRatio(plot: BasePlot): number {
    const bound = plot._selection?.child('v-plot-bound');
    return (bound && Geometry.boxOf(bound.node).width / plot.getSize().width) || 1;
  },
};

export default HitTestUtils;
