/*
 * Refits the value scales of a plot area to the plot's trend lines, then lets the area extend its
 * category or time axis, changing the passed record in place and returning it.
 */
import ValueScaleUtil from '../../scales/ValueScaleUtil.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type XYPlotArea from './XYPlotArea.ts';

const TYPES_WITH_TREND_LINES = new Set([
  'column',
  'bar',
  'line',
  'horizontal_line',
  'timeseries_column',
  'timeseries_line',
  'dual_column',
  'dual_bar',
  'dual_line',
  'dual_horizontal_line',
]);

/** Widens the scales in the record, and on the axes, until they hold the plot's trend lines. */
function updateByTrendline(area: XYPlotArea, data: ChartData, range: number[]): ChartData {
  if (!TYPES_WITH_TREND_LINES.has(area._renderType)) {
    return data;
  }
  const widened = area._plot.getTrendlineScales?.({ valueAxis: range, valueAxis2: range }, data);

  if (widened) {
    for (const feed of ['valueAxis', 'valueAxis2'] as const) {
      // A feed that the record lacks stays unset, so no second value axis appears.
      data[feed] &&= { ...data[feed], ...widened[feed] };
    }
    const { valueAxis: first, valueAxis2: second } = data;

    if (first && second) {
      // Widening can move the two scales apart, so their ticks are matched again.
      area._syncValueItems(first, second);
      if (first.autoScale && second.autoScale) {
        ValueScaleUtil.syncTicks(first.autoScale, second.autoScale);
      }
    }
    area._setValueAxisData(data);
  }
  // Runs also when no value scale was widened.
  area._updateTrendLineAxis(data);
  return data;
}

export default updateByTrendline;
