import type { MeasureResult } from '../../framework/chartmodel/types.ts';
import type { Size } from '../components/contracts.ts';
import metrics from '../layout/metrics.ts';
import SizeScaleUtil, { type SizeFunction } from './SizeScaleUtil.ts';

const { BUBBLE } = metrics;

/**
 * The diameters of a chart's bubbles, whose areas follow the absolute values. They depend on the size
 * of the whole chart, so the legend and the axes know them before the plot has its room.
 */
export class BubbleSizes {
  private readonly _chartSize: () => Size;
  private readonly _smallest: number;
  private readonly _largest: number;

  constructor({ values }: MeasureResult, chartSize: () => Size) {
    const sizes = [values as unknown[]].flat(5).map((value) => Math.abs(Number(value)));
    const shown = sizes.filter((size) => size > 0 && Number.isFinite(size));

    this._chartSize = chartSize;
    this._largest = shown.reduce((a, b) => Math.max(a, b), 0);
    this._smallest = shown.reduce((a, b) => Math.min(a, b), this._largest);
  }

  /** For the chart's present size. */
  scale(): SizeFunction {
    return SizeScaleUtil.build(null, this.widest(), [0, this._largest]);
  }

  /** No bubble's diameter is larger. */
  widest(): number {
    const { width, height } = this._chartSize();
    return Math.min(width, height) * BUBBLE.MAX_WIDTH_SHARE;
  }

  /** The values that explain the sizes, largest first; their diameters differ by at least the gap. */
  referenceValues(gap: number): number[] {
    const scale = this.scale();
    const between = ((Math.sqrt(this._largest) + Math.sqrt(this._smallest)) / 2) ** 2;
    const choices = [
      [this._largest, Number(between.toPrecision(1)), this._smallest],
      [this._largest, this._smallest],
      [this._largest],
    ];
    const areApart = (values: number[]) =>
      values.slice(1).every((value, index) => scale(values[index]) - scale(value) >= gap);

    return this._largest > 0 ? choices.find(areApart)! : [];
  }
}

export default BubbleSizes;
