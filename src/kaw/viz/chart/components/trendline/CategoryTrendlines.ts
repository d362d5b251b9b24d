import Constants from '../../../framework/common/util/Constants.ts';
import type { ChartData, ValueItem } from '../../views/ChartData.ts';
import type { Point } from '../contracts.ts';
import type BaseColumnPlot from '../plots/BaseColumnPlot.ts';
import Trendline from './Trendline.ts';
import TrendSeries from './TrendSeries.ts';
import type { TrendLine } from './types.ts';

const { DATAPOINT_GROUP, DATALABEL_GROUP } = Constants.CSS.CLASS;

/** The trend lines of a plot with categories or a time axis: columns, bars or lines. */
export class CategoryTrendlines {
  private readonly _plot: BaseColumnPlot;
  /** Those for which the value scales were last widened. */
  private _fitted: readonly (TrendLine | null)[] = [];

  constructor(plot: BaseColumnPlot) {
    this._plot = plot;
  }

  /** Asked before the plot has the data. */
  widenScales(ranges: Record<string, number[]>, data: ChartData): Record<string, ValueItem> | null {
    const isLineChart = this._plot._options.renderType?.includes('line') ?? false;

    this._fitted = Trendline.fit(this._plot, data);
    return Trendline.updateValueScale(this._fitted, ranges, data, isLineChart);
  }

  /** Makes room for the forecasts in a domain of categories or of two times, in place. */
  expandCategories(domain: unknown[]): void {
    if (domain.every((end) => typeof end === 'number')) {
      Trendline.expandTimeAxisDomain(domain, this._fitted);
    } else {
      Trendline.expandCategoryDomain(domain, this._fitted);
    }
  }

  /** The values at which the lines enter and leave a span of time. */
  valuesBetween(from: number, to: number): number[] {
    return this._fitted
      .filter((line) => line !== null)
      .flatMap(({ raw, fx }) => {
        const [start, end] = [Math.max(from, raw[0].x), Math.min(to, raw[raw.length - 1].x)];
        return start <= end ? [fx(start), fx(end)] : [];
      });
  }

  /** Each line is drawn whole, so it needs nothing when the plot scrolls. */
  render(): void {
    const plot = this._plot;
    // markers stay on top, while columns would hide a line beneath them
    const next = plot._markerPropName ? DATAPOINT_GROUP : DATALABEL_GROUP;

    Trendline.draw(plot, plot._canvas.mainNodes?.plotMainNode, next, (line, data) =>
      this._endsOf(line, data),
    );
  }

  /** From the middle of its first category to that of its last. */
  private _endsOf({ series, raw, fx }: TrendLine, data: ChartData): Point[] {
    const { width, height } = this._plot.getRealSize();
    const scale = data[TrendSeries.seriesAxisId(series)]?.scale;

    return [raw[0], raw[raw.length - 1]].map(({ x }) => {
      const along = data.timeAxis?.scale.scale(x) ?? (x - 0.5) / this._plot._getCategoryCount();
      const share = scale?.scale(fx(x)) ?? 0;

      return this._plot.isHorizontal()
        ? { x: share * width, y: along * height }
        : { x: along * width, y: (1 - share) * height };
    });
  }
}

export default CategoryTrendlines;
