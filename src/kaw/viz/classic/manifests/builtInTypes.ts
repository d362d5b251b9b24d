import type { PropertyTree } from '../../framework/core/options.ts';
import Constants from '../util/Constants.ts';
import type { ModuleNode, VizManifest } from './types.ts';

/**
 * The chart types of the engine, a row for each. A new plot takes a row here for each type that it
 * draws: the type's manifest, its axes, labels and dependencies come from that (composeChartType).
 */

export interface ChartTypeRow extends Pick<VizManifest, 'feeds'> {
  /** The key of the name's text in lang/englishTexts. */
  name: string;
  /** Another row. This one names only what differs from it. */
  base?: string;
  /** Another row, whose chart this one has several times: for each member of some dimensions. */
  repeats?: string;
  /**
   * What the plots of these charts have in common: from the name of a range to the operation by which
   * a plot reads it and takes it over.
   */
  sharedRanges?: Readonly<Record<string, string>>;
  /** The plot stands alone, without labels around it and without a legend. */
  isSimple?: boolean;
  /** The bundle under modules/manifests that declares the plot, as its first module. */
  plot?: string;
  axes?: Readonly<Record<string, ModuleNode>>;
  /** What holds the plot and the axes, if it is not the usual container. */
  main?: ModuleNode;
  /** A drag turns the chart. */
  canRotate?: boolean;
  /**
   * The data's axes, counted from 1, of which each member has a colour, and then those with a shape; the
   * second axis unless told otherwise. Colours can also stand for ranges of a measure. Null for a type
   * without a legend.
   */
  legend?: readonly number[] | 'ranges' | null;
  /** False for a plot that names its data points itself. */
  hasLabels?: boolean;
  /** A legend explains the sizes of its bubbles. */
  hasSizeLegend?: boolean;
  /** Small members can be summed up, and dense points thinned. */
  hasDataTransform?: boolean;
  /** What the type sets up for its modules, by property category. */
  properties?: Readonly<Record<string, PropertyTree>>;
  /** Changes to the definitions of properties, by category: `{ position: { isExported: false } }`. */
  overrides?: Readonly<Record<string, PropertyTree>>;
}

const value = (position: string): ModuleNode => ({
  configure: { properties: { type: 'value', position } },
});

/** Shows one of the data's axes, counted from 1. */
const category = (position: string, axis = 1): ModuleNode => ({
  configure: { properties: { type: 'category', position } },
  data: { aa: [axis] },
});

const lying = { xAxis: value('bottom'), yAxis: category('left') };
const lyingDual = { ...lying, xAxis2: value('top') };
const standing = { xAxis: category('bottom'), yAxis: value('left') };
const standingDual = { ...standing, yAxis2: value('right') };

const lyingLabels = { dataLabel: { orientation: 'horizontal' } };
/** What has a single value axis. */
const oneAxis = { secondaryValues: null };

const lyingPlot = { ...lyingLabels, plotArea: { orientation: 'horizontal' } };
/** Some measures are bars, and others lines. */
const combined = { legend: { isShapedByItem: true } };
/** Marks that lie side by side have their labels on them. */
const stacked = {
  properties: {
    dataLabel: {
      automaticInOutside: false,
      isStackMode: true,
      showZero: false,
      position: 'inside',
    },
  },
  overrides: { dataLabel: { position: { isExported: false } } },
};
const eachAxis = (settings: PropertyTree) => ({ xAxis: settings, yAxis: settings });
/** The axes point at what is selected. */
const stackedColumns = {
  ...stacked,
  properties: { ...stacked.properties, ...eachAxis({ indicator: { enable: true } }) },
};
const stackedDual = {
  ...stackedColumns,
  overrides: { ...stacked.overrides, ...eachAxis({ indicator: { isExported: false } }) },
};
/** Stacks whose widths show a measure. That has no place among the colours. */
const wide = (orientation: string) => ({
  ...stacked,
  properties: {
    plotArea: { orientation },
    dataLabel: { ...stacked.properties.dataLabel, orientation, isMekko: true },
  },
  feeds: { secondaryValues: { min: 1, isNamed: false } },
});
/** Where both axes show values, only their titles tell which is which. */
const titled = { title: { visible: true } };
const untitled: ModuleNode = { configure: { properties: { title: { visible: false } } } };
/** Marks that lie by two measures. */
const scattered = {
  axes: { xAxis: value('bottom'), yAxis: value('left') },
  legend: [1, 2],
  properties: {
    xAxis: titled,
    yAxis: { ...titled, maxSizeRatio: 0.35 },
    legend: { type: 'BubbleColorLegend' },
    dataLabel: { isBubbleChart: true, automaticInOutside: false },
  },
};
/** What has no axes needs no frame either. */
const unframed = {
  border: Object.fromEntries(
    ['left', 'right', 'top', 'bottom'].map((side) => [side, { visible: false }]),
  ),
};
/** Axes along the edges of a box, which has no lines on its sides. */
const inSpace = (type: string, position = 'bottom'): ModuleNode => ({
  configure: { properties: { type, position, gridline: { disable: true } } },
});
const space = {
  main: { id: 'kaw.viz.modules.xyzcontainer', configure: { propertyCategory: 'xyzcontainer' } },
  canRotate: true,
  hasLabels: false,
  properties: { background: unframed },
};
const shares = (...valueAxes: string[]) => ({
  plotArea: { mode: 'percentage' },
  dataLabel: { isPercentMode: true },
  ...Object.fromEntries(valueAxes.map((axis) => [axis, { isPercentMode: true }])),
});

const sharedValues = { primary: 'primaryDataRange', secondary: 'secondDataRange' };

/** By the type's id, without "viz/". */
const builtInTypes: Readonly<Record<string, ChartTypeRow>> = {
  bar: {
    name: 'IDS_BARCHART',
    plot: 'xy/Bar',
    axes: lying,
    properties: lyingLabels,
    feeds: oneAxis,
  },
  dual_bar: {
    name: 'IDS_DUALBARCHART',
    plot: 'xy/Bar',
    axes: lyingDual,
    properties: lyingLabels,
  },
  column: {
    name: 'IDS_VERTICALBARCHART',
    plot: 'xy/VerticalBar',
    axes: standing,
    feeds: oneAxis,
  },
  dual_column: {
    name: 'IDS_DUALVERTICALBARCHART',
    plot: 'xy/VerticalBar',
    axes: standingDual,
  },
  stacked_bar: {
    name: 'IDS_STACKEDBARCHART',
    base: 'bar',
    plot: 'xy/StackedBar',
    ...stacked,
  },
  dual_stacked_bar: {
    name: 'IDS_DUALSTACKEDBARCHART',
    base: 'dual_bar',
    plot: 'xy/StackedBar',
    ...stackedDual,
  },
  '100_stacked_bar': {
    name: 'IDS_PERCENTAGESTACKEDBARCHART',
    base: 'stacked_bar',
    properties: shares('xAxis'),
  },
  stacked_column: {
    name: 'IDS_STACKEDVERTICALBARCHART',
    base: 'column',
    plot: 'xy/StackedVerticalBar',
    ...stackedColumns,
  },
  dual_stacked_column: {
    name: 'IDS_DUALSTACKEDVERTICALBARCHART',
    base: 'dual_column',
    plot: 'xy/StackedVerticalBar',
    ...stackedDual,
  },
  '100_stacked_column': {
    name: 'IDS_PERCENTAGESTACKEDVERTICALBARCHART',
    base: 'stacked_column',
    properties: shares('yAxis'),
  },
  '100_dual_stacked_column': {
    name: 'IDS_PERCENTAGEDUALSTACKEDVERTICALBARCHART',
    base: 'dual_stacked_column',
    properties: shares('yAxis', 'yAxis2'),
  },
  mekko: {
    name: 'IDS_MEKKOCHART',
    plot: 'xy/Mekko',
    axes: { ...standing, xAxis2: category('top') },
    ...wide('vertical'),
  },
  horizontal_mekko: {
    name: 'IDS_HORIZONTALMEKKOCHART',
    plot: 'xy/Mekko',
    axes: { ...lying, yAxis2: category('right') },
    ...wide('horizontal'),
  },
  waterfall: {
    name: 'IDS_WATERFALLCHART',
    plot: 'xy/StackedWaterfall',
    axes: standing,
    ...stacked,
    feeds: oneAxis,
  },
  horizontal_waterfall: {
    name: 'IDS_HORIZONTALWATERFALLCHART',
    plot: 'xy/StackedWaterfall',
    axes: lying,
    ...stacked,
    properties: { ...stacked.properties, plotArea: { isHorizontal: true } },
    feeds: oneAxis,
  },
  boxplot: {
    name: 'IDS_BOXPLOTCHART',
    plot: 'xy/VerticalBoxplot',
    hasLabels: false,
    axes: standing,
  },
  horizontal_boxplot: {
    name: 'IDS_HORIZONTALBOXPLOTCHART',
    plot: 'xy/HorizontalBoxplot',
    hasLabels: false,
    axes: lying,
  },
  line: { name: 'IDS_LINECHART', plot: 'xy/Line', axes: standing, feeds: oneAxis },
  dual_line: { name: 'IDS_DUALLINECHART', plot: 'xy/Line', axes: standingDual },
  horizontal_line: {
    name: 'IDS_HORIZONTALLINECHART',
    plot: 'xy/HorizontalLine',
    axes: lying,
    properties: lyingPlot,
    feeds: oneAxis,
  },
  dual_horizontal_line: {
    name: 'IDS_DUALHORIZONTALLINECHART',
    plot: 'xy/HorizontalLine',
    axes: lyingDual,
    properties: lyingPlot,
  },
  area: { name: 'IDS_AREACHART', plot: 'xy/Area', axes: standing, feeds: oneAxis },
  '100_area': {
    name: 'IDS_PERCENTAGEAREACHART',
    base: 'area',
    properties: shares('yAxis'),
  },
  horizontal_area: {
    name: 'IDS_HORIZONTALAREACHART',
    plot: 'xy/Area',
    axes: lying,
    properties: lyingPlot,
    feeds: oneAxis,
  },
  '100_horizontal_area': {
    name: 'IDS_PERCENTAGEHORIZONTALAREACHART',
    base: 'horizontal_area',
    properties: shares('xAxis'),
  },
  combination: {
    name: 'IDS_COMBINATIONCHART',
    plot: 'xy/Combination',
    axes: standing,
    properties: combined,
    feeds: oneAxis,
  },
  dual_combination: {
    name: 'IDS_DUALCOMBINATIONCHART',
    plot: 'xy/Combination',
    axes: standingDual,
    properties: combined,
  },
  horizontal_combination: {
    name: 'IDS_HORIZONTALCOMBINATIONCHART',
    plot: 'xy/HorizontalCombination',
    axes: lying,
    properties: { ...combined, ...lyingPlot },
    feeds: oneAxis,
  },
  dual_horizontal_combination: {
    name: 'IDS_DUALHORIZONTALCOMBINATIONCHART',
    plot: 'xy/HorizontalCombination',
    axes: lyingDual,
    properties: { ...combined, ...lyingPlot },
  },
  scatter: {
    name: 'IDS_SCATTERCHART',
    plot: 'xy/Scatter',
    ...scattered,
    hasDataTransform: true,
    properties: {
      ...scattered.properties,
      dataTransform: {
        dataSampling: { enable: false, sizeFactor: 0.5 },
        autoBinning: { enable: null },
      },
    },
    overrides: { dataTransform: { autoBinning: { isExported: false } } },
  },
  '3d_bar': {
    ...space,
    name: 'IDS_3DBARCHART',
    plot: 'xyz/Bar3D',
    axes: {
      xAxis: inSpace('value'),
      yAxis: inSpace('category', 'left'),
      zAxis: inSpace('category'),
    },
    properties: { ...space.properties, plotArea: { direction: 'horizontal' } },
  },
  '3d_column': {
    ...space,
    name: 'IDS_3DCOLUMNCHART',
    plot: 'xyz/Bar3D',
    axes: {
      xAxis: inSpace('category'),
      yAxis: inSpace('value', 'left'),
      zAxis: inSpace('category'),
    },
  },
  network: { name: 'IDS_NETWORKCHART', isSimple: true, plot: 'Network' },
  tagcloud: {
    name: 'IDS_TAGCLOUDCHART',
    plot: 'TagCloud',
    legend: 'ranges',
    hasLabels: false,
    properties: { background: unframed },
  },
  tree: {
    name: 'IDS_TREECHART',
    isSimple: true,
    plot: 'Tree',
    properties: { general: { layout: { adjustPolicy: Constants.LAYOUT_ADJUST_POLICY.RELAYOUT } } },
    overrides: { general: { layout: { hideAxisTitleFirst: { isExported: false } } } },
  },
  bubble: { name: 'IDS_BUBBLECHART', plot: 'xy/Bubble', hasSizeLegend: true, ...scattered },
  bullet: {
    name: 'IDS_BULLETCHART',
    plot: 'xy/Bullet',
    axes: { xAxis2: value('top'), yAxis: category('left') },
    legend: null,
    properties: lyingLabels,
  },
  radar: {
    name: 'IDS_RADARCHART',
    plot: 'Radar',
    legend: [2, 3],
    properties: { background: unframed },
  },
  time_bubble: {
    name: 'IDS_TIMEVALUEBUBBLECHART',
    base: 'bubble',
    plot: 'xy/Bubble',
    axes: { xAxis: { configure: { properties: { type: 'timeValue' } } } },
    properties: { plotArea: { timeBased: true } },
    overrides: {
      xAxis: {
        label: { formatString: { isExported: false }, unitFormatType: { isExported: false } },
        scale: {
          fixedRange: { isExported: false },
          minValue: { isExported: false },
          maxValue: { isExported: false },
          fixedTicks: { isExported: true },
        },
      },
    },
  },
  number: {
    name: 'IDS_NUMBERCHART',
    plot: 'Number',
    hasLabels: false,
    legend: null,
    properties: { background: unframed },
    overrides: { title: { layout: { isExported: true } } },
  },
  heatmap: {
    name: 'IDS_HEATMAPCHART',
    plot: 'HeatMap',
    axes: { xAxis: category('bottom'), yAxis: category('left', 2) },
    legend: 'ranges',
    properties: { background: unframed, dataLabel: { automaticInOutside: false } },
  },
  treemap: {
    name: 'IDS_TREEMAPCHART',
    plot: 'TreeMap',
    legend: 'ranges',
    properties: { background: unframed, dataLabel: { isTreeMap: true } },
  },
  pie: {
    name: 'IDS_PIECHART',
    plot: 'Pie',
    legend: [1],
    hasDataTransform: true,
    properties: { background: unframed, dataLabel: { paintingMode: 'polarCoordinate' } },
  },
  donut: {
    name: 'IDS_DONUTCHART',
    base: 'pie',
    properties: { plotArea: { isDonut: true }, dataLabel: { isDonut: true } },
  },
  pie_with_depth: {
    name: 'IDS_PIEWITHDEPTHCHART',
    plot: 'PieWithDepth',
    legend: [1],
    properties: { background: unframed, dataLabel: { automaticInOutside: false } },
  },
  donut_with_depth: {
    name: 'IDS_DONUTWITHDEPTHCHART',
    base: 'pie_with_depth',
    properties: { plotArea: { isDonut: true } },
  },
  multi_dual_bar: {
    name: 'IDS_MULTIDUALBARCHART',
    repeats: 'dual_bar',
    sharedRanges: sharedValues,
  },
  multi_dual_column: {
    name: 'IDS_MULTIDUALVERTICALBARCHART',
    repeats: 'dual_column',
    sharedRanges: sharedValues,
  },
  multi_dual_stacked_bar: {
    name: 'IDS_MULTIDUALSTACKEDBARCHART',
    repeats: 'dual_stacked_bar',
    sharedRanges: sharedValues,
  },
  multi_dual_stacked_column: {
    name: 'IDS_MULTIDUALSTACKEDVERTICALBARCHART',
    repeats: 'dual_stacked_column',
    sharedRanges: sharedValues,
  },
  multi_bubble: {
    name: 'IDS_MULTIBUBBLECHART',
    repeats: 'bubble',
    sharedRanges: {
      valueAxis1: 'valueAxis1DataRange',
      valueAxis2: 'valueAxis2DataRange',
      bubbleWidth: 'bubbleWidthDataRange',
      bubbleHeight: 'bubbleHeightDataRange',
    },
  },
  scatter_matrix: {
    name: 'IDS_SCATTERMATRIXCHART',
    repeats: 'scatter',
    plot: 'xy/ScatterInMatrix',
    main: {
      id: 'kaw.viz.modules.scattermatrixcontainer',
      modules: {
        xAxis2: null,
        yAxis: null,
        // each plot is named as a whole
        plot: {
          modules: {
            ...{ xAxis: untitled, yAxis: untitled },
            plot: { id: 'kaw.viz.modules.scatterInMatrix' },
          },
        },
      },
    },
  },
  multi_pie: { name: 'IDS_MULTIPIECHART', repeats: 'pie' },
  multi_donut: { name: 'IDS_MULTIDONUTCHART', repeats: 'donut' },
  multi_pie_with_depth: { name: 'IDS_MULTIPIEWITHDEPTHCHART', repeats: 'pie_with_depth' },
  multi_donut_with_depth: {
    name: 'IDS_MULTIDONUTWITHDEPTHCHART',
    repeats: 'donut_with_depth',
    properties: { multiLayout: { cellPadding: 5 } },
  },
};

export default builtInTypes;
