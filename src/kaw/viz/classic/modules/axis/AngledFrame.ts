import AxisFrame from '../../../chart/components/axis/renderer/AxisFrame.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';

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
