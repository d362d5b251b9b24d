import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import AngledFrame from './AngledFrame.ts';
import type { AxisPosition, AxisProperties, AxisStyle } from './contract.ts';
import LabelPen from './LabelPen.ts';

/** What the body of an axis is drawn by, whatever the axis shows. Each setter answers the drawing. */
export abstract class AxisDrawing<Scale> {
  protected _properties: AxisProperties = {};
  protected _pen = new LabelPen();
  protected _position: AxisPosition = 'bottom';
  protected _scale: Scale | null = null;
  /** Of an axis in a picture of a space, in degrees; a plain one has 0. */
  protected _angle = 0;
  protected _tickAngle = 0;

  /** What the new ones leave out stays. */
  properties(properties: AxisProperties): this {
    this._properties = ObjectUtils.extend(true, {}, this._properties, properties);
    return this;
  }

  style(style: AxisStyle): this {
    this._pen = new LabelPen(style);
    return this;
  }

  position(position: AxisPosition): this {
    this._position = position;
    return this;
  }

  axScale(scale: Scale): this {
    this._scale = scale;
    return this;
  }

  angle(degrees: number): this {
    this._angle = degrees;
    return this;
  }

  tickAngle(degrees: number): this {
    this._tickAngle = degrees;
    return this;
  }

  /** Of an axis in a picture of a space, whose labels leave it along the ticks. */
  protected _leaningFrame(): AngledFrame | null {
    return this._angle === 0 ? null : new AngledFrame(this._angle, this._tickAngle);
  }

  /** From where on labels stand clear of the axis, if a plain one has that distance. */
  protected _labelDepth(plain: number): number {
    return Math.max(plain, this._leaningFrame()?.depthOfLabels(this._pen.fontSize) ?? 0);
  }

  protected _showsLabels(): boolean {
    return this._properties.label?.visible !== false;
  }

  protected _lineWidth(): number {
    return this._properties.lineSize ?? 1;
  }
}

export default AxisDrawing;
