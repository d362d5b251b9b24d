import Point from './Point.ts';
import type ProjectionMatrix from './ProjectionMatrix.ts';
import type { VisibleFaces } from './visibleFaces.ts';

/** The space of a plot, whose front top left corner is the origin. */
export interface BoxSize {
  width: number;
  height: number;
  depth: number;
}

/** On which edges of the box its axes stand: the upright one at x0 and z1, the others at the bottom. */
export interface BoxEdges {
  x0: number;
  x1: number;
  y0: number;
  z0: number;
  z1: number;
}

/** What a box covers of the screen. */
export interface ProjectedBounds {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const boxGeometry = {
  /** Those that the viewer sees beside the box, and not through it. */
  axisEdges(
    { isRenderFT, isRenderTP, isRenderRT }: VisibleFaces,
    { width, height, depth }: BoxSize,
  ): BoxEdges {
    const isAlike = isRenderRT === isRenderTP;

    return {
      x0: isRenderFT ? 0 : width,
      z0: isRenderFT === isRenderTP ? 0 : depth,
      y0: height,
      x1: isAlike ? width : 0,
      z1: isRenderRT ? 0 : depth,
    };
  },

  /** Of the box on the screen. */
  projectedBounds({ width, height, depth }: BoxSize, matrix: ProjectionMatrix): ProjectedBounds {
    const corners = [0, width].flatMap((x) =>
      [0, height].flatMap((y) => [0, depth].map((z) => new Point(x, y, z).transform(matrix))),
    );
    const [across, down] = [corners.map(({ x }) => x), corners.map(({ y }) => y)];

    return {
      left: Math.min(...across),
      top: Math.min(...down),
      right: Math.max(...across),
      bottom: Math.max(...down),
    };
  },

  /** Labels never lie or stand quite straight, and otherwise have whole degrees. */
  snapLabelAngle(angle: number): number {
    const rest = angle % 360;
    const quarter = Math.round(rest / 90) * 90;

    if (Math.abs(rest - quarter) >= 1 || quarter === -360) {
      return Math.round(angle);
    }
    return rest < quarter ? quarter - 1 : quarter + 1;
  },
};

export default boxGeometry;
