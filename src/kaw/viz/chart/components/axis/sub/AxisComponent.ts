import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import PositionUtil from '../../../../framework/common/util/PositionUtil.ts';
import Edges from '../../../layout/Edges.ts';
import BaseComponent, { type ComponentOptions } from '../../BaseComponent.ts';
import type { Edge, Size, SizeLimits, Spacings } from '../../contracts.ts';
import type { TextStyle } from '../../util/StyleUtils.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { AxisSettings } from '../AxisSettings.ts';
import AxisCanvas from '../renderer/AxisCanvas.ts';
import AxisText from '../renderer/AxisText.ts';

export interface AxisOptions extends ComponentOptions {
  /** All value axes of the chart; only their number counts. */
  valueAxes?: readonly unknown[];
  hasScrollbar?: boolean;
  /** The axis belongs to a cell of a trellis. */
  applyTrellisBehavior?: boolean;
}

export interface AxisPreferredSize extends SizeLimits {
  spacings: Spacings;
}

type Span = readonly [min: number, max: number];

/** A part of an axis, a body or the title: it knows its edge and whether it has got the room it needs. */
export class AxisComponent<Data = unknown> extends BaseComponent<Data, AxisOptions> {
  _position: Edge | null = null;
  private readonly _minimum = { minWidth: 0, minHeight: 0 };

  override setPosition(position: Edge): this {
    this._position = position;
    return this;
  }

  _isVertical(): boolean {
    return PositionUtil.isVertical(this._position);
  }

  _isHorizontal(): boolean {
    return PositionUtil.isHorizontal(this._position);
  }

  _measureTextSize(text: string, style: TextStyle): Size {
    return AxisText.measure(text, style);
  }

  _measureTextSizeForFixPadding(text: string, style: TextStyle): Size {
    const { fontSize, fontWeight, fontFamily, letterSpacing } = style;
    return NumberUtils.preciseObject(
      TextUtils.fastMeasure(text, fontSize, fontWeight, fontFamily, letterSpacing),
    );
  }

  /** Remembers the minimum for `_isSpaceEnough`. */
  _updatePfdSize({ minWidth, minHeight }: Partial<SizeLimits>): void {
    this._minimum.minWidth = minWidth ?? this._minimum.minWidth;
    this._minimum.minHeight = minHeight ?? this._minimum.minHeight;
  }

  _isSpaceEnough(): boolean {
    const { width, height } = this._realSize;
    return (
      width > 0 &&
      height > 0 &&
      Math.ceil(this._minimum.minWidth) <= Math.ceil(width) &&
      Math.ceil(this._minimum.minHeight) <= Math.ceil(height)
    );
  }

  /** The answer to the layout, rounded and remembered. Without arguments: nothing to show. */
  _preferredSize(
    length: Span = [0, 0],
    thickness: Span = [0, 0],
    spacings: Spacings = [{ interval: 0, type: 'step' }],
  ): AxisPreferredSize {
    const keys = Edges.orientation(this._position);
    const size = { minWidth: 0, maxWidth: 0, minHeight: 0, maxHeight: 0, spacings };

    [size[keys.minLength], size[keys.maxLength]] = length;
    [size[keys.minThickness], size[keys.maxThickness]] = thickness;
    this._updatePfdSize(NumberUtils.preciseObject(size));
    return size;
  }

  /** The surface for one drawing, with the settings as they are now. */
  _canvas(settings = this.properties<AxisSettings>()): AxisCanvas {
    const count = this._options.valueAxes?.length;
    return new AxisCanvas(this._runtime, this._position ?? 'bottom', this._size, settings, count);
  }
}

export default AxisComponent;
