/*
 * Describes the charts of points, nets and cells as rows of data: bindings, a list of default
 * properties and a list of scales. Two builders make the scatter and bubble rows, one for two
 * value axes and one for a time axis, while the radar and cell charts are written out. The rows
 * combine shared lists of defaults, and what is special to a chart comes last in its list.
 */
import type { ScaleDefinition } from '../../framework/core/options.ts';
import TreeBindings from './bindings/TreeBindings.ts';
import XXBindings from './bindings/XXBindings.ts';
import XYBindings from './bindings/XYBindings.ts';
import YYBindings from './bindings/YYBindings.ts';
import YYTimeBindings from './bindings/YYTimeBindings.ts';
import type { ChartType } from './chartTypes.ts';
import cellPlot from './properties/cellPlot.ts';
import general from './properties/general.ts';
import legend from './properties/legend.ts';
import plotArea from './properties/plotArea.ts';
import plotGuides from './properties/plotGuides.ts';
import radarPlot from './properties/radarPlot.ts';
import scatterPlot from './properties/scatterPlot.ts';
import type { Defaults } from './properties/types.ts';

const common = [general, legend.color, plotArea.common];
const scattered = [...common, plotArea.gridlines, plotGuides.trendLines, scatterPlot.markers];
/**
 * Takes only the reference line out of the common guides, so that the charts over time get none of
 * the other defaults there.
 */
const referenceLines = { plotArea: { referenceLine: plotGuides.common.plotArea.referenceLine } };

/**
 * The rows share this object and the two below, so changing one in place would change every chart
 * that lists it.
 */
const color = { feed: 'color', type: 'color' };
const shape = { feed: 'shape', type: 'shape' };
const quantize = { feed: 'color', type: 'quantize' };

/**
 * Each call builds a new definition, so no two axes share their `min` and `max`.
 */
function linear(feed: string): ScaleDefinition {
  return { feed, type: 'linear', properties: { min: 'auto', max: 'auto' } };
}

function ofTwoValues(name: string, ...own: Defaults[]): ChartType {
  return {
    name,
    family: 'yy',
    view: 'yy',
    bindings: YYBindings,
    properties: [...scattered, scatterPlot.twoValues, ...own],
    scales: [linear('valueAxis'), linear('valueAxis2'), color, shape],
  };
}

/**
 * The family is that of a time axis, but the view is the one of two values: points over time are
 * drawn like a scatter chart. The time axis takes the place of the second value axis and has a
 * `start` and `end` instead of `min` and `max`.
 */
function overTime(name: string, ...own: Defaults[]): ChartType {
  return {
    name,
    family: 'ty',
    view: 'yy',
    bindings: YYTimeBindings,
    properties: [...scattered, scatterPlot.overTime, referenceLines, ...own],
    scales: [linear('valueAxis'), { feed: 'timeAxis', start: 'auto', end: 'auto' }, color, shape],
  };
}

/** The chart types whose marks are scattered points, nets or cells. */
const shapeChartTypes: Record<string, ChartType> = {
  scatter: ofTwoValues('IDS_SCATTER_CHART'),
  bubble: ofTwoValues('IDS_BUBBLE_CHART', scatterPlot.bubbles),
  time_bubble: ofTwoValues('IDS_TIME_BUBBLE_CHART', scatterPlot.bubbles, scatterPlot.fixedTicks),
  timeseries_scatter: overTime('IDS_TIMESERIES_SCATTER_CHART'),
  timeseries_bubble: overTime('IDS_TIMESERIES_BUBBLE_CHART', scatterPlot.bubbles),
  radar: {
    name: 'IDS_RADAR_CHART',
    family: 'xy',
    view: 'radar',
    bindings: XYBindings,
    properties: [...common, plotArea.gridlines, radarPlot],
    scales: [linear('valueAxis'), color],
  },
  treemap: {
    name: 'IDS_TREEMAP_CHART',
    family: 'treemap',
    view: 'tree',
    bindings: TreeBindings,
    properties: [...common, cellPlot.common, cellPlot.treemap],
    scales: [quantize],
  },
  heatmap: {
    name: 'IDS_HEATMAP_CHART',
    family: 'xx',
    view: 'xx',
    bindings: XXBindings,
    properties: [...common, cellPlot.common, cellPlot.heatmap],
    scales: [quantize],
  },
};

export default shapeChartTypes;
