import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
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

  protected _showsLabels(): boolean {
    return this._properties.label?.visible !== false;
  }

  protected _lineWidth(): number {
    return this._properties.lineSize ?? 1;
  }
}

export default AxisDrawing;
