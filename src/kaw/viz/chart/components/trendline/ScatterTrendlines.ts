import Constants from '../../../framework/common/util/Constants.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Point } from '../contracts.ts';
import type ScatterPlot from '../plots/ScatterPlot.ts';
import Trendline from './Trendline.ts';
import type { TrendLine } from './types.ts';

/** The trend lines of scattered points, which are fitted in the units of the data. */
export class ScatterTrendlines {
  private readonly _plot: ScatterPlot;

  constructor(plot: ScatterPlot) {
    this._plot = plot;
  }

  /** Where the lines begin and end, forecasts included; the axes have to reach that far. */
  endsIn(data: ChartData): Point[] {
    return Trendline.fit(this._plot, data).flatMap((line) => (line ? endsOf(line) : []));
  }

  /** Each line is drawn whole, so it needs nothing when the plot scrolls. */
  render(): void {
    const plot = this._plot;

    Trendline.draw(plot, plot._getDpParentNode(), Constants.CSS.CLASS.DATAPOINT_GROUP, (line) =>
      endsOf(line).map((end) => plot._toPixels(end)),
    );
  }
}

function endsOf({ raw, fx }: TrendLine): Point[] {
  return [raw[0], raw[raw.length - 1]].map(({ x }) => ({ x, y: fx(x) }));
}

export default ScatterTrendlines;
