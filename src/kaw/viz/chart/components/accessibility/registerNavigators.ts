/*
 * Tells the factory which navigator class serves which part of a chart. Data point navigators
 * share one id and are told apart by the chart's kind, while axes and legends are found by id
 * alone. Loading the module registers nothing: the exported function has to run before the factory
 * is asked for these navigators.
 */
import ChartConstants from '../util/ChartConstants.ts';
import AreaDataPointNavigator from './AreaDataPointNavigator.ts';
import AxisNavigator from './AxisNavigator.ts';
import Factory from './ChartComponentNavigatorFactory.ts';
import ColorLegendNavigator from './ColorLegendNavigator.ts';
import DataPointNavigator from './DataPointNavigator.ts';
import HeatMapDataPointNavigator from './HeatMapDataPointNavigator.ts';
import LineDataPointNavigator from './LineDataPointNavigator.ts';
import MBCLegendNavigator from './MBCLegendNavigator.ts';
import PieDataPointNavigator from './PieDataPointNavigator.ts';
import ScatterDataPointNavigator from './ScatterDataPointNavigator.ts';
import StackedColumnDataPointNavigator from './StackedColumnDataPointNavigator.ts';
import StackedCombinationDataPointNavigator from './StackedCombinationDataPointNavigator.ts';

/**
 * Both combinations share one class, which picks the navigator for its bars by `renderType`. The
 * keys are constants' values, so two constants of equal value would leave only the later entry.
 */
const BY_KIND = {
  [ChartConstants.COLUMN]: DataPointNavigator,
  [ChartConstants.BULLET]: DataPointNavigator,
  [ChartConstants.WATERFALL]: StackedColumnDataPointNavigator,
  [ChartConstants.STACKED_COLUMN]: StackedColumnDataPointNavigator,
  [ChartConstants.AREA]: AreaDataPointNavigator,
  [ChartConstants.LINE]: LineDataPointNavigator,
  [ChartConstants.RADAR]: LineDataPointNavigator,
  [ChartConstants.SCATTER]: ScatterDataPointNavigator,
  [ChartConstants.TIMESCATTER]: ScatterDataPointNavigator,
  [ChartConstants.PIE]: PieDataPointNavigator,
  [ChartConstants.HEATMAP]: HeatMapDataPointNavigator,
  [ChartConstants.TREEMAP]: HeatMapDataPointNavigator,
  [ChartConstants.COLUMN_COMBINATION]: StackedCombinationDataPointNavigator,
  [ChartConstants.STACKED_COMBINATION]: StackedCombinationDataPointNavigator,
};

/**
 * The three kinds of axis differ in id only, and so do the plain legend and the colour legend.
 */
const BY_ID = {
  [ChartConstants.CATEGORYAXIS_NAVIGATOR]: AxisNavigator,
  [ChartConstants.CATEGORYAXIS2_NAVIGATOR]: AxisNavigator,
  [ChartConstants.TIMEAXIS_NAVIGATOR]: AxisNavigator,
  [ChartConstants.LEGEND_NAVIGATOR]: ColorLegendNavigator,
  [ChartConstants.COLORLEGEND_NAVIGATOR]: ColorLegendNavigator,
  [ChartConstants.MBCLEGEND_NAVIGATOR]: MBCLegendNavigator,
};

function registerNavigators(): void {
  for (const [kind, Navigator] of Object.entries(BY_KIND)) {
    Factory.register(ChartConstants.DATAPOINT_NAVIGATOR, kind, Navigator);
  }
  for (const [id, Navigator] of Object.entries(BY_ID)) {
    // `undefined` stands in the place of the kind, since these navigators do not depend on the
    // chart's type.
    Factory.register(id, undefined, Navigator);
  }
}

export default registerNavigators;
