/*
 * Builds the rows of the charts over time from `time`, which supplies the common defaults and the
 * scales. Plain lines, columns and combinations use its result as it is. The dual combination,
 * waterfall and bullet copy that row and replace its family, its view and, where the feeds differ,
 * its scales. The copies rely on the order of the scales from `time`: value axis, colour, time
 * axis.
 */
import TimeBulletBindings from './bindings/TimeBulletBindings.ts';
import TimeYBindings from './bindings/TimeYBindings.ts';
import TimeYColumnBindings from './bindings/TimeYColumnBindings.ts';
import TimeYCombinationBindings from './bindings/TimeYCombinationBindings.ts';
import TimeYStackedCombinationBindings from './bindings/TimeYStackedCombinationBindings.ts';
import TimeYYBindings from './bindings/TimeYYBindings.ts';
import type { ChartType } from './chartTypes.ts';
import bulletPlot from './properties/bulletPlot.ts';
import combinationPlot from './properties/combinationPlot.ts';
import linePlot from './properties/linePlot.ts';
import plotArea from './properties/plotArea.ts';
import plotGuides from './properties/plotGuides.ts';
import secondValueAxis from './properties/secondValueAxis.ts';
import waterfallPlot from './properties/waterfallPlot.ts';
import time from './timeChartType.ts';

/** The chart types of lines and columns over time, by render type. */

const { columns, percentages } = plotArea;
const { trendLines } = plotGuides;
/**
 * Passed after `linePlot`, so it comes later in the list of defaults.
 */
const denseMarkers = { plotArea: { marker: { hoverOnlyMode: false } } };

/**
 * Needs a second value axis, in the defaults through `secondValueAxis` and in the scales through a
 * copy of the first.
 */
function dualCombination(name: string): ChartType {
  const single = time(name, TimeYYBindings, columns, combinationPlot, secondValueAxis);
  // Index 0 is the value axis. The scales become `valueAxis`, `color`, `timeAxis`, `valueAxis2`;
  // the copy is shallow, so both value axes share one `properties` object.
  const scales = [...single.scales, { ...single.scales[0], feed: 'valueAxis2' }];
  return { ...single, family: 'tyy', view: 'tyy', scales };
}

function waterfall(name: string): ChartType {
  const row = time(
    name,
    TimeYColumnBindings,
    columns,
    waterfallPlot.common,
    waterfallPlot.bySign,
    waterfallPlot.recap,
  );
  // The scales stay as they are, since a waterfall has one value axis.
  return { ...row, family: 'tWaterfall', view: 'tWaterfall' };
}

function bullet(name: string): ChartType {
  const row = time(name, TimeBulletBindings, columns, bulletPlot.common);
  // Replaces the value axis at index 0, giving `actualValues`, `color`, `timeAxis`. `with` returns
  // a new array, so the row's own list is unchanged.
  const scales = row.scales.with(0, { ...row.scales[0], feed: 'actualValues' });
  return { ...row, family: 'tBullet', view: 'tBullet', scales };
}

// biome-ignore format: one chart type a line
const timeChartTypes: Record<string, ChartType> = {
  timeseries_line: time('IDS_TIMESERIES_LINE_CHART', TimeYBindings, linePlot, denseMarkers, trendLines),
  timeseries_column: time('IDS_TIMESERIES_COLUMN_CHART', TimeYColumnBindings, columns, trendLines),
  timeseries_stacked_column: time('IDS_TIMESERIES_STACKED_COLUMN_CHART', TimeYColumnBindings, columns),
  timeseries_100_stacked_column: time('IDS_TIMESERIES_100_STACKED_COLUMN_CHART', TimeYColumnBindings, columns, percentages),
  timeseries_combination: time('IDS_TIMESERIES_COMBINATION_CHART', TimeYCombinationBindings, columns, combinationPlot),
  timeseries_stacked_combination: time('IDS_TIMESERIES_STACKED_COMBINATION_CHART', TimeYStackedCombinationBindings, columns, combinationPlot),
  dual_timeseries_combination: dualCombination('IDS_DUAL_TIMESERIES_COMBINATION_CHART'),
  timeseries_waterfall: waterfall('IDS_TIMESERIES_WATERFALL_CHART'),
  timeseries_bullet: bullet('IDS_TIMESERIES_BULLET_CHART'),
};

export default timeChartTypes;
