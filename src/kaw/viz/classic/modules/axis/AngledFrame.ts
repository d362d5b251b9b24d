import AxisFrame from '../../../chart/components/axis/renderer/AxisFrame.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';

/** Where ticks run almost along the axis, nothing can keep clear of it. */
const LEAST_SLANT = 0.25;
/** Between the line and the nearest corner of a label, in pixels. */
const LABEL_DISTANCE = 3;

/**
 * Of an axis in the picture of a space. It begins at the origin and runs up at 0 degrees, to the right at
 * 90; its ticks leave it to the right at 0 degrees, downwards at 90.
 */
export class AngledFrame extends AxisFrame {
  private readonly _angle: number;
  private readonly _tickAngle: number;

  constructor(degrees: number, tickDegrees: number) {
    super('bottom', { width: 0, height: 0 });
    this._angle = toRadians(degrees);
    this._tickAngle = toRadians(tickDegrees);
  }

  /**
   * How far along the ticks a band reaches that lies beside the axis and is that thick. A band along the
   * ticks takes as much of the axis.
   */
  depthOf(thickness: number): number {
    const slant = Math.abs(Math.cos(this._angle - this._tickAngle));
    return thickness / Math.max(slant, LEAST_SLANT);
  }

  /** From where on a text of that height that runs along the ticks is clear of the line. */
  depthOfLabels(height: number): number {
    const lean = Math.abs(Math.sin(this._angle - this._tickAngle));
    return this.depthOf(LABEL_DISTANCE + (lean * height) / 2);
  }

  /** Moves and turns a text that runs along the axis, around that point. It is never upside down. */
  placeText(along: number, depth: number): string {
    const { x, y } = this.point(along, depth);
    const slope = Math.atan(-1 / Math.tan(this._angle));
    return `translate(${x}, ${y}) rotate(${NumberUtils.round((slope * 180) / Math.PI)})`;
  }

  override point(along: number, depth: number): { x: number; y: number } {
    return {
      x: NumberUtils.round(along * Math.sin(this._angle) + depth * Math.cos(this._tickAngle)),
      y: NumberUtils.round(-along * Math.cos(this._angle) + depth * Math.sin(this._tickAngle)),
    };
  }
}

function toRadians(degrees: number): number {
  return (degrees * Math.PI) / 180;
}

export default AngledFrame;
