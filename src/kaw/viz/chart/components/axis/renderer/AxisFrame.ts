import type { Values } from '../../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import Edges from '../../../layout/Edges.ts';
import type { Edge, Size } from '../../contracts.ts';

/**
 * The box of an axis body. Places in it are given along the axis and as the depth from the edge that
 * faces the plot, so that the drawing is the same at all four edges.
 */
export class AxisFrame {
  readonly position: Edge;
  readonly size: Size;
  readonly isVertical: boolean;
  readonly length: number;
  readonly thickness: number;

  constructor(position: Edge, size: Size) {
    const { length, thickness } = Edges.orientation(position);

    this.position = position;
    this.size = size;
    this.isVertical = length === 'height';
    this.length = size[length];
    this.thickness = size[thickness];
  }

  point(along: number, depth: number): { x: number; y: number } {
    const across = NumberUtils.round(
      Edges.isLeading(this.position) ? this.thickness - depth : depth,
    );
    const rounded = NumberUtils.round(along);
    return this.isVertical ? { x: across, y: rounded } : { x: rounded, y: across };
  }

  /** The ends of a "line" element. */
  line(along1: number, depth1: number, along2: number, depth2: number): Values {
    const from = this.point(along1, depth1);
    const to = this.point(along2, depth2);
    return { x1: from.x, y1: from.y, x2: to.x, y2: to.y };
  }
}

export default AxisFrame;
