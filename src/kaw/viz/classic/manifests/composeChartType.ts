/*
 * Builds the manifest bundle of a built-in chart type from its row in builtInTypes. A row that
 * repeats another type has that type composed first and handed to repeatChartType; any other row
 * goes through composeManifest, which puts together the module tree, the legends and the
 * dependencies. A derived row states only its differences, and its base is composed by recursion
 * and bundled along with it. The constants go into the manifests by reference, so changing them in
 * place would reach several chart types.
 */
import type { PropertyTree } from '../../framework/core/options.ts';
import rotation from '../chart/elements/behaviors/rotation.ts';
import Common from '../impls/Common.ts';
import Axis from '../modules/manifests/Axis.ts';
import Background from '../modules/manifests/Background.ts';
import DataLabel from '../modules/manifests/DataLabel.ts';
import DataTransform from '../modules/manifests/DataTransform.ts';
import BaseSingleChart from './BaseSingleChart.ts';
import builtInTypes, { type ChartTypeRow } from './builtInTypes.ts';
import repeatChartType from './repeatChartType.ts';
import SimpleChart from './SimpleChart.ts';
import type { ManifestBundle, ModuleNode, VizManifest } from './types.ts';

const PREFIX = 'viz/';
const PLOTS = 'kaw/viz/classic/modules/manifests/';
const PLOT_DESCRIPTION =
  'Settings for the appearance of the chart and plot areas, as well as other chart options';

/** The modules around a plot, by their property categories, which are also their names. */
const AROUND: Readonly<Record<string, string>> = {
  background: 'kaw.viz.modules.background',
  dataLabel: 'kaw.viz.modules.datalabel',
  xAxis: 'kaw.viz.modules.axis',
  xAxis2: 'kaw.viz.modules.axis',
  yAxis: 'kaw.viz.modules.axis',
  yAxis2: 'kaw.viz.modules.axis',
  zAxis: 'kaw.viz.modules.axis',
};

/**
 * Holds the listeners for pinching and interaction as well as the one for labels; listenersOf
 * leaves out only the last.
 */
const LABELS: VizManifest['dependencies'] = {
  events: [
    {
      sourceModule: 'root.main.plot',
      type: 'initialized',
      targetModule: 'root.main.dataLabel',
      listener: 'showLabel',
    },
    {
      sourceModule: 'root.main.plot',
      type: 'initialized',
      targetModule: 'root.pinch',
      listener: 'registerEvent',
    },
    {
      sourceModule: 'root.main.plot',
      type: 'initialized.interaction',
      targetModule: 'root.interaction',
      listener: 'initialize',
    },
  ],
};

/** Where plots take how far their value axes and the sizes of bubbles have to reach, by the feeds of the measures. */
const DATA_SCALE: VizManifest['dataScale'] = {
  primaryValues: { maxValue: ['plotArea.maxPriValue'], minValue: ['plotArea.minPriValue'] },
  secondaryValues: { maxValue: ['plotArea.maxSecValue'], minValue: ['plotArea.minSecValue'] },
  bubbleWidth: { maxValue: ['plotArea.maxBubbleWidth'], minValue: ['plotArea.minBubbleWidth'] },
  bubbleHeight: { maxValue: ['plotArea.maxBubbleHeight'], minValue: ['plotArea.minBubbleHeight'] },
};

/** What legends get of the plot: by its operation the legend and the operation there. */
const FOR_LEGEND = { colorPalette: 'legend.colorPalette', shapePalette: 'legend.shapePalette' };
/**
 * Stands in for FOR_LEGEND, not beside it, when the row's legend is 'ranges'.
 */
const FOR_RANGE_LEGEND = { mbcLegendInfo: 'legend.mbcLegendInfo' };
const FOR_SIZE_LEGEND = { sizeLegend: 'sizeLegend.sizeLegendInfo' };

/** The bundle of a built-in chart type, with all that the type stands on; undefined for other ids. */
function composeChartType(id: string): ManifestBundle | undefined {
  const type = id.slice(PREFIX.length);

  // The own-property check keeps inherited names out: 'viz/toString' gives undefined instead of a
  // function taken for a row.
  if (!id.startsWith(PREFIX) || !Object.hasOwn(builtInTypes, type)) {
    return undefined;
  }
  const row = builtInTypes[type];
  const plot = row.plot ? kaw.ui.requireSync<ManifestBundle>(PLOTS + row.plot) : Common();
  if (row.repeats) {
    // The repeated type has to be a built-in one, named without the prefix, because the result is
    // used without a check.
    const single = composeChartType(PREFIX + row.repeats)!;
    return Common(repeatChartType(id, row, single), plot);
  }
  // The first module in the plot's bundle counts as the plot itself, so the order there matters.
  // With no module the plot node gets no id.
  const manifest = composeManifest(id, row, plot.module[0]?.id);

  // A base brings its own surroundings through the recursion, so a derived type adds no standard
  // modules here.
  const around = row.base
    ? [composeChartType(PREFIX + row.base)!]
    : row.isSimple
      ? [SimpleChart]
      : [BaseSingleChart, Axis, DataLabel, Background, DataTransform];

  return Common({ viz: [manifest] }, plot, ...around);
}

function composeManifest(id: string, row: ChartTypeRow, plot: string | undefined): VizManifest {
  // The default applies only to undefined. A type without a base gets a legend on analysis axis 2,
  // a derived one keeps that of its base, and a null in the row stays null.
  const { name, base, isSimple, axes, feeds, legend = base ? undefined : [2] } = row;
  const main = { ...row.main, modules: modulesOf(row, plot) };
  // Null passes through the && and is written as legends: null, which takes away the base's
  // legends; undefined leaves the key out below.
  const legends = isSimple ? undefined : legend && { modules: legendsOf(row, legend) };

  // Optional parts are spread in so that a missing one leaves no key and the base's value stands.
  // Dependencies are written only for types that are neither derived nor simple.
  return {
    id,
    name,
    base: base ? PREFIX + base : isSimple ? 'zol/simple' : 'zol/base/single',
    isBuiltIn: true,
    legacyDataAdapter: true,
    dataModel: 'kaw.viz.api.data.CrosstableDataset',
    modules: {
      ...(row.hasDataTransform && {
        dataTransform: nodeOf(row, 'dataTransform', 'kaw.viz.modules.datatransform'),
      }),
      root: {
        ...(row.properties?.general && nodeOf(row, 'general')),
        modules: {
          main,
          ...(row.overrides?.title && { title: nodeOf(row, 'title') }),
          ...(legends !== undefined && { legends }),
          ...(row.canRotate && { interaction: { configure: { properties: rotation } } }),
        },
      },
    },
    ...(feeds && { feeds }),
    ...(axes && row.plot?.startsWith('xy/') && { dataScale: DATA_SCALE }),
    ...(axes && { valueAxis: axesBy('value', axes), categoryAxis: axesBy('category', axes) }),
    ...(!base &&
      !isSimple && { dependencies: { ...listenersOf(row), ...(legend && attributesOf(row)) } }),
  };
}

function legendsOf(
  { hasSizeLegend, properties }: ChartTypeRow,
  legend: NonNullable<ChartTypeRow['legend']>,
) {
  const configure = (propertyCategory: string, own: PropertyTree) => ({
    configure: { propertyCategory, properties: own },
  });

  // A legend of ranges names no analysis axes. The row's own legend properties are spread last and
  // so win over the type set here.
  return {
    legend:
      legend === 'ranges'
        ? configure('legend', { type: 'MeasureBasedColoringLegend', ...properties?.legend })
        : { data: { aa: [...legend] }, ...configure('legend', { ...properties?.legend }) },
    ...(hasSizeLegend && {
      sizeLegend: {
        id: 'kaw.viz.modules.legend.common',
        ...configure('sizeLegend', { type: 'SizeColorLegend', layout: { order: 1 } }),
      },
    }),
  };
}

function listenersOf({ hasLabels = true }: ChartTypeRow): VizManifest['dependencies'] {
  // The filter makes a new array, so LABELS keeps its three listeners while this type gets two.
  return hasLabels
    ? LABELS
    : { events: LABELS!.events!.filter((event) => event!.listener !== 'showLabel') };
}

function attributesOf({ legend, hasSizeLegend }: ChartTypeRow): VizManifest['dependencies'] {
  const pairs = {
    ...(legend === 'ranges' ? FOR_RANGE_LEGEND : FOR_LEGEND),
    ...(hasSizeLegend && FOR_SIZE_LEGEND),
  };

  return {
    attributes: Object.entries(pairs).map(([source, path]) => {
      // 'sizeLegend.sizeLegendInfo' becomes the module root.legends.sizeLegend with the target
      // sizeLegendInfo. The name legend here hides the parameter.
      const [legend, target] = path.split('.');
      return {
        sourceModule: 'root.main.plot',
        source,
        targetModule: `root.legends.${legend}`,
        target,
      };
    }),
  };
}

/** The plot and what stands around it. A derived type names only those in which it differs. */
function modulesOf(row: ChartTypeRow, plot: string | undefined): Record<string, ModuleNode> {
  const { base, isSimple, hasLabels = true, axes = {}, properties = {}, overrides = {} } = row;
  const standard = base || isSimple ? [] : ['background', ...(hasLabels ? ['dataLabel'] : [])];
  // Keys such as plotArea or legend turn up here too; the filter on AROUND drops them. The set
  // removes repeats and keeps the first place: axes xAxis and yAxis with properties for xAxis give
  // background, dataLabel, xAxis, yAxis.
  const others = [axes, properties, overrides].flatMap(Object.keys);
  const around = [...new Set([...standard, ...others])].filter((name) => AROUND[name]);

  return Object.fromEntries([
    ...around.map((name) => {
      // A derived type that only changes properties of a module gives no id, so the base's id
      // stays. An axis listed in the row is declared in full.
      const isNew = !base || axes[name];
      return [name, nodeOf(row, name, isNew ? AROUND[name] : undefined)];
    }),
    ['plot', nodeOf(row, 'plotArea', plot, PLOT_DESCRIPTION)],
  ]);
}

function nodeOf(
  { axes, properties, overrides }: ChartTypeRow,
  propertyCategory: string,
  id?: string,
  description?: string,
): ModuleNode {
  // Only axis categories find an entry here. Their properties come first, so the row's properties
  // for the same category override them.
  const axis = axes?.[propertyCategory];
  return {
    ...(id && { id }),
    ...(axis?.data && { data: axis.data }),
    configure: {
      propertyCategory,
      properties: { ...axis?.configure?.properties, ...properties?.[propertyCategory] },
      ...(overrides?.[propertyCategory] && { propertiesOverride: overrides[propertyCategory] }),
      ...(description && { description }),
    },
  };
}

/** Null takes away those of the base. */
function axesBy(type: string, axes: Readonly<Record<string, ModuleNode>>): string[] | null {
  // Each axis in a row must have configured properties, or this throws. With xAxis of type
  // 'category' and yAxis of type 'value', asking for 'value' gives ['yAxis'].
  const names = Object.keys(axes).filter((name) => axes[name].configure!.properties!.type === type);
  return names.length > 0 ? names : null;
}

export default composeChartType;
