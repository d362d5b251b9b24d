import Constants from '../../../framework/common/util/Constants.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import SVG from '../../../framework/common/util/SVG.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Point } from '../contracts.ts';
import type ScatterPlot from '../plots/ScatterPlot.ts';
import Trendline from './Trendline.ts';
import type { TrendLine } from './types.ts';

const GROUP = 'v-trendline-group';

/** The trend lines of scattered points, which are fitted in the units of the data. */
export class ScatterTrendlines {
  private readonly _plot: ScatterPlot;

  constructor(plot: ScatterPlot) {
    this._plot = plot;
  }

  /** Where the lines begin and end, forecasts included; the axes have to reach that far. */
  endsIn(data: ChartData): Point[] {
    return this._fit(data).flatMap((line) => (line ? endsOf(line) : []));
  }

  /** Each line is drawn whole, so it needs nothing when the plot scrolls. */
  render(): void {
    const plot = this._plot;
    const { _data: data, _properties: properties } = plot;
    const main = plot._getDpParentNode();
    const lines = data ? this._fit(data) : [];

    main?.child(GROUP)?.remove();
    if (!data || !main || !lines.some(Boolean)) {
      return;
    }
    const looks = Trendline.Parser.color(
      Trendline.settingsOf(properties),
      data,
      properties.get('seriesStyle'),
      plot._effectManager,
    );
    const markers = main.child(Constants.CSS.CLASS.DATAPOINT_GROUP);
    const group = main.insert('g', markers, { class: GROUP, 'pointer-events': 'none' });

    for (const [index, line] of lines.entries()) {
      if (line) {
        const corners = endsOf(line)
          .map((end) => plot._toPixels(end))
          .map(({ x, y }): [number, number] => [NumberUtils.round(x), NumberUtils.round(y)]);
        group.append('path', { fill: 'none', d: SVG.outputPath(corners), ...looks[index]?.style });
      }
    }
  }

  private _fit(data: ChartData): (TrendLine | null)[] {
    const { _properties: properties, _runtime: runtime } = this._plot;

    return Trendline.Parser.basic(
      Trendline.settingsOf(properties),
      data,
      properties.get('dataPoint'),
      runtime.statusManager().get('timeLevels'),
    );
  }
}

function endsOf({ raw, fx }: TrendLine): Point[] {
  return [raw[0], raw[raw.length - 1]].map(({ x }) => ({ x, y: fx(x) }));
}

export default ScatterTrendlines;
