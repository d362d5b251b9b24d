import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';
import Common from '../impls/Common.ts';
import BaseMultipleChart from './BaseMultipleChart.ts';
import type { ChartTypeRow } from './builtInTypes.ts';
import type {
  AttributeDependency,
  EventDependency,
  ManifestBundle,
  ModuleNode,
  VizManifest,
} from './types.ts';

const MAIN = 'root.main';
const PLOT = 'root.main.plot.plot';

/**
 * The chart type that shows another one several times: for each member of some dimensions, unless the row
 * names a main area that has the charts for something else.
 */
function repeatChartType(id: string, row: ChartTypeRow, single: ManifestBundle): ManifestBundle {
  const { name, sharedRanges = {}, properties, main: area } = row;
  const type = merge(single.viz, single.viz[0]);
  const { main, legends } = type.modules!.root!.modules!;
  const { attributes, events } = type.dependencies!;
  const { valueAxis, categoryAxis, feeds } = type;
  // the measures of other areas have no axes of their own
  const dataScale = area ? null : type.dataScale;

  const manifest: VizManifest = {
    ...{ id, name, dataScale, valueAxis, categoryAxis, feeds },
    base: categoryAxis?.length ? 'zol/base/multiple/xy' : 'zol/base/multiple',
    isBuiltIn: true,
    legacyDataAdapter: true,
    dataModel: type.dataModel,
    modules: {
      root: {
        modules: {
          main: ObjectUtils.extend(
            true,
            {
              configure: {
                properties: {
                  mergeDataRange: Object.keys(sharedRanges),
                  ...properties?.multiLayout,
                },
              },
              modules: { plot: { modules: main!.modules } },
            },
            area,
          ) as ModuleNode,
          ...(legends && { legends: area ? legends : behindMultiplier(legends) }),
        },
      },
    },
    dependencies: {
      attributes: [
        ...attributesOf(sharedRanges),
        ...(attributes ?? []).map(
          (one) => one && { ...one, sourceModule: inCell(one.sourceModule) },
        ),
      ],
      events: (events ?? []).flatMap((one): EventDependency | [] =>
        one && one.targetModule !== 'root.pinch'
          ? {
              ...one,
              ...{ sourceModule: inCell(one.sourceModule), targetModule: inCell(one.targetModule) },
            }
          : [],
      ),
    },
  };
  return Common({ viz: [manifest] }, BaseMultipleChart, { ...single, viz: [] });
}

/** The members for which charts are repeated come first in the data. */
function behindMultiplier(legends: ModuleNode): ModuleNode {
  const entries = Object.entries(legends.modules ?? {}).map(([name, node]) => {
    const aa = node?.data?.aa?.map((axis) => axis + 1);
    return [name, aa ? { ...node, data: { aa } } : node];
  });
  return { ...legends, modules: Object.fromEntries(entries) };
}

/** With what the built-in types have of which it derives. */
function merge(all: readonly VizManifest[], type: VizManifest): VizManifest {
  const base = all.find(({ id }) => id === type.base && id.startsWith('viz/'));
  return ObjectUtils.extend(true, {}, base && merge(all, base), type) as VizManifest;
}

/** All plots tell the container how far they reach, and then have the range of all. */
function attributesOf(ranges: Readonly<Record<string, string>>): AttributeDependency[] {
  const pairs = Object.entries(ranges).map(([name, ofPlot]) => [`${name}DataRange`, ofPlot]);

  return [
    ...pairs.map(([ofAll, ofPlot]) => ({
      ...{ sourceModule: PLOT, source: ofPlot, targetModule: MAIN, target: ofAll },
    })),
    ...pairs.map(([ofAll, ofPlot]) => ({
      ...{ sourceModule: MAIN, source: ofAll, targetModule: PLOT, target: ofPlot },
    })),
  ];
}

/** What was in the main area is in each of the charts there. */
function inCell(path: string): string {
  return path.replace(/^root\.main\./, 'root.main.plot.');
}

export default repeatChartType;
