import type ValueScale from '../../../scales/ValueScale.ts';
import type { Stretch } from '../types.ts';
import AxisHandler, { type ScaleRequest } from './AxisHandler.ts';

export interface ValueOptions {
  isHorizontal?: boolean;
  /** With "right" a horizontal stretch starts at its value, as a vertical one always does. */
  alignment?: string;
}

/** Stretches a point from zero, or from the segment beneath it, to its value. */
export class ValueHandler extends AxisHandler<ValueScale, ValueOptions> {
  scale(value: unknown, request: ScaleRequest): Stretch {
    if (!this._scale) {
      return [Number.NaN, Number.NaN];
    }
    const [base, end] = this._sharesOf(this._scale, value, request);
    const extent = (end - base) * this._range;

    if (this.options.isHorizontal) {
      return [(this.options.alignment === 'right' ? end : base) * this._range, extent];
    }
    return [(1 - end) * this._range, extent];
  }

  /** Where the segment begins and ends, as shares of the axis. */
  protected _sharesOf(scale: ValueScale, value: unknown, request: ScaleRequest): number[] {
    const [base, end] = this._segmentOf(Number(value), request);
    return [scale.scale(base), scale.scale(end)];
  }

  protected _segmentOf(value: number, { index, seriesIndex, dataHandler }: ScaleRequest): number[] {
    return dataHandler
      ? [dataHandler.getBase(index, value, seriesIndex), dataHandler.add(index, value, seriesIndex)]
      : [0, value];
  }
}

export default ValueHandler;
