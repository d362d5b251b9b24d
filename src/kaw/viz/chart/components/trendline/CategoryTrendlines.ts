import Constants from '../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type { ChartData, ValueItem } from '../../views/ChartData.ts';
import type BaseColumnPlot from '../plots/BaseColumnPlot.ts';
import Trendline from './Trendline.ts';
import TrendSeries from './TrendSeries.ts';
import type { TrendLine } from './types.ts';

const GROUP = 'v-trendline-group';
const { DATAPOINT_GROUP, DATALABEL_GROUP } = Constants.CSS.CLASS;

/** The trend lines of a plot with categories or a time axis: columns, bars or lines. */
export class CategoryTrendlines {
  private readonly _plot: BaseColumnPlot;
  /** Those for which the value scales were last widened. */
  private _fitted: (TrendLine | null)[] = [];

  constructor(plot: BaseColumnPlot) {
    this._plot = plot;
  }

  /** Asked before the plot has the data. */
  widenScales(ranges: Record<string, number[]>, data: ChartData): Record<string, ValueItem> | null {
    const isLineChart = this._plot._options.renderType?.includes('line') ?? false;

    this._fitted = this._fit(data);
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
    const { _data: data, _properties: properties, _effectManager, _markerPropName } = this._plot;
    const main = this._plot._canvas.mainNodes?.plotMainNode;
    const lines = data ? this._fit(data) : [];

    main?.child(GROUP)?.remove();
    if (!data || !main || !lines.some(Boolean)) {
      return;
    }
    const settings = Trendline.settingsOf(properties);
    const looks = Trendline.Parser.color(
      settings,
      data,
      properties.get('seriesStyle'),
      _effectManager,
    );
    // markers stay on top, while columns would hide a line beneath them
    const next = main.child(_markerPropName ? DATAPOINT_GROUP : DATALABEL_GROUP);
    const group = main.insert('g', next, { class: GROUP, 'pointer-events': 'none' });

    for (const [index, line] of lines.entries()) {
      if (line) {
        group.append('path', { fill: 'none', d: this._pathOf(line, data), ...looks[index]?.style });
      }
    }
  }

  private _fit(data: ChartData): (TrendLine | null)[] {
    const { _properties, _runtime } = this._plot;
    const levels = _runtime.statusManager().get<string[] | undefined>('timeLevels');

    return Trendline.Parser.basic(Trendline.settingsOf(_properties), data, undefined, levels);
  }

  /** From the middle of its first category to that of its last. */
  private _pathOf({ series, raw, fx }: TrendLine, data: ChartData): string {
    const { width, height } = this._plot.getRealSize();
    const scale = data[TrendSeries.seriesAxisId(series)]?.scale;
    const { round } = NumberUtils;

    return SVG.outputPath(
      [raw[0], raw[raw.length - 1]].map(({ x }) => {
        const along = data.timeAxis?.scale.scale(x) ?? (x - 0.5) / this._plot._getCategoryCount();
        const share = scale?.scale(fx(x)) ?? 0;

        return this._plot.isHorizontal()
          ? [round(share * width), round(along * height)]
          : [round(along * width), round((1 - share) * height)];
      }),
    );
  }
}

export default CategoryTrendlines;
