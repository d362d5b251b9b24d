/*
 * Defines the record that describes a chart type and gathers all built-in ones in a single map by
 * render type. Plain columns, bars, lines and pies are declared here, while the other groups are
 * spread in from their own tables. ScaleLoader and the property trees read this map, so an entry
 * added here also reaches them.
 */
import type { FeedTable } from '../../framework/binding/types.ts';
import type { ScaleDefinition } from '../../framework/core/options.ts';
import PieBindings from './bindings/PieBindings.ts';
import cartesianChartTypes from './cartesianChartTypes.ts';
import dataLabel from './properties/dataLabel.ts';
import general from './properties/general.ts';
import legend from './properties/legend.ts';
import linePlot from './properties/linePlot.ts';
import pieHighlight from './properties/pieHighlight.ts';
import piePlot from './properties/piePlot.ts';
import plotArea from './properties/plotArea.ts';
import plotGuides from './properties/plotGuides.ts';
import type { Defaults } from './properties/types.ts';
import shapeChartTypes from './shapeChartTypes.ts';
import timeChartTypes from './timeChartTypes.ts';
import xy from './xyChartType.ts';

/** The built-in chart types. Views are named rather than imported, since they read this table. */

export interface ChartType {
  /** The key of its display name. */
  name: string;
  /** Names its binding chain. */
  family: string;
  /**
   * Several families may share one view: 'waterfall' serves both the family of that name and
   * 'stackedWaterfall'.
   */
  view:
    | 'xy'
    | 'xyy'
    | 'waterfall'
    | 'bullet'
    | 'ty'
    | 'tyy'
    | 'tWaterfall'
    | 'tBullet'
    | 'pie'
    | 'yy'
    | 'radar'
    | 'tree'
    | 'xx';
  bindings: FeedTable;
  /** Whether its categories run downwards; missing where it has no direction. */
  isHorizontal?: boolean;
  /** Its default properties; the later record wins. */
  properties: readonly Defaults[];
  /**
   * Keep the order stable, because ScaleLoader.addScales merges additions by position. Limits
   * belong under `properties`, which ScaleLoader lifts to the top of the copies it hands out.
   */
  scales: readonly ScaleDefinition[];
}

const colorScale = { feed: 'color', type: 'color' };
const { percentages } = plotArea;

/**
 * Pies have no value axis, hence the single colour scale and no `isHorizontal`. The caller's
 * records go last so that they win over the shared ones: a donut passes piePlot.pie and then
 * piePlot.donut, which adds the inner radius and the centre texts to the pie's radius of 0.4.
 */
function pie(name: string, ...properties: Defaults[]): ChartType {
  return {
    name,
    family: 'pie',
    view: 'pie',
    bindings: PieBindings,
    properties: [
      general,
      legend.color,
      plotArea.common,
      pieHighlight,
      { plotArea: { dataLabel: dataLabel.pie } },
      ...properties,
    ],
    scales: [colorScale],
  };
}

/** By render type; a chart's id is "info/" and its render type. */
const chartTypes: ReadonlyMap<string, ChartType> = new Map(
  Object.entries({
    column: xy('IDS_COLUMN_CHART', false, plotArea.columns, plotGuides.trendLines),
    bar: xy('IDS_BAR_CHART', true, plotArea.columns, plotGuides.trendLines),
    stacked_column: xy(
      'IDS_STACKED_COLUMN_CHART',
      false,
      plotArea.columns,
      plotArea.flexibleStacks,
    ),
    stacked_bar: xy('IDS_STACKED_BAR_CHART', true, plotArea.columns),
    '100_stacked_column': xy('IDS_100_STACKED_COLUMN_CHART', false, plotArea.columns, percentages),
    '100_stacked_bar': xy('IDS_100_STACKED_BAR_CHART', true, plotArea.columns, percentages),
    line: xy('IDS_LINE_CHART', false, linePlot, plotGuides.trendLines),
    horizontal_line: xy('IDS_HORIZONTAL_LINE_CHART', true, linePlot, plotGuides.trendLines),
    pie: pie('IDS_PIE_CHART', piePlot.pie),
    donut: pie('IDS_DONUT_CHART', piePlot.pie, piePlot.donut),
    ...cartesianChartTypes,
    ...timeChartTypes,
    ...shapeChartTypes,
  }),
);

export default chartTypes;
