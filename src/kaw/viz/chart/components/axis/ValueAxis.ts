import type Runtime from '../../../framework/core/Runtime.ts';
import Edges from '../../layout/Edges.ts';

import type ValueScale from '../../scales/ValueScale.ts';
import type { Size } from '../contracts.ts';
import ValueAxisUtils from '../util/ValueAxisUtils.ts';
import AxisContainer, { type AxisData } from './AxisContainer.ts';
import type { AxisOptions } from './sub/AxisComponent.ts';
import ValueAxisBody from './sub/ValueAxisBody.ts';

export interface ValueAxisData extends AxisData {
  /** With the range [0, 1], or [1, 0] where values grow downwards or to the left. */
  scale?: ValueScale;
  tickHint?: number;
}

/** An axis of numbers. It shares domain and tick hint with the plot, so labels and gridlines meet. */
export class ValueAxis extends AxisContainer<ValueAxisData, ValueAxisBody> {
  private _keepsSize = false;

  constructor(runtime: Runtime, options: AxisOptions, body = new ValueAxisBody(runtime, options)) {
    super(runtime, options, body);
  }

  /** With `keepsSize` the axis stays as thick as it was laid out. */
  override setData(data: ValueAxisData, keepsSize = false): this {
    this._keepsSize = keepsSize;
    return super.setData(data);
  }

  setPercentageMode(isPercentage: boolean): this {
    this._body._isPercentageMode = isPercentage;
    return this;
  }

  getOverhang(): { start: number; end: number } {
    return this._body.getOverhang();
  }

  /** Until one step fills the plot. */
  getMaxZoomRatio(): number {
    return this._data?.tickHint ?? 1;
  }

  /** All measures share the axis' one layer of labels. */
  override _titlePieces(names: string[]): string[] {
    return [names.join(' & ')];
  }

  override _updateData(size: Size): void {
    const { scale, tickHint } = this._data ?? {};

    super._updateData(size);
    if (scale) {
      const length = size[Edges.orientation(this._position).length];
      const range = scale
        .getRange()
        .map((share) => (this._isVertical() ? 1 - share : share) * length);
      const inPixels = ValueAxisUtils.createValueScale(
        scale.getDomain(),
        range,
        scale.getDomainFixed(),
        scale,
      );

      inPixels.setTickHint(tickHint ?? scale.getTickHint());
      this._body.setData(inPixels, this._keepsSize);
    }
  }
}

export default ValueAxis;
