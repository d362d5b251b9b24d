import Geometry, { type Box } from '../../../../../ui/dom/Geometry.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { SelectionContext, SelectionPath } from '../../../data/types.ts';
import type { Module } from '../../../modules/contract.ts';
import type { Operation } from '../../../modules/operationsOf.ts';
import type NodeSelection from '../../../svg/NodeSelection.ts';

/** What the interaction of a chart looks up in the drawn chart. */

/** By key, such as "main.plot"; a place that holds several modules has a list of them. */
export type Modules = Readonly<Record<string, Module | Module[]>>;

type Context = { path?: SelectionPath | SelectionPath[] } | null | undefined;
type Paths = Readonly<Record<string, unknown>>;

const PLOT = 'v-m-plot';
const AXES = ['xAxis', 'xAxis2', 'yAxis', 'yAxis2', 'zAxis'];
const PARTS = ['dii_a1', 'dii_a2', 'mg', 'mi'] as const;

const InteractionHelper = {
  /** In the window. */
  getBoundingBox(node: Element): Box & { right: number; bottom: number } {
    const box = Geometry.boxOf(node);
    return { ...box, right: box.x + box.width, bottom: box.y + box.height };
  },

  /** The data points of which the label of an axis names a member or a measure. */
  findSeriesForLabel(
    contexts: readonly Context[] | null | undefined,
    candidates: NodeSelection,
  ): Element[] {
    const paths = (contexts ?? []).flatMap((context) => context?.path ?? []);
    return findPoints(candidates, (path) => paths.some((label) => isOfLabel(path, label)));
  },

  /** The data points that an item of the legend stands for. */
  findSeriesForLegend(context: Context, candidates: NodeSelection): Element[] {
    const paths = [context?.path ?? []].flat() as Paths[];
    return findPoints(candidates, (path) => paths.some((legend) => isOfLegend(path, legend)));
  },

  /** The drawn plot to which a part of the chart belongs. */
  findPlotNodeContainingNode(node: Element): Element | null {
    for (let around = node.parentElement; around; around = around.parentElement) {
      const plot = around.querySelector(`.${PLOT}`);
      if (plot) {
        return plot;
      }
      if (around.classList.contains('v-m-root')) {
        return null;
      }
      if ([...around.classList].some((name) => name.startsWith(PLOT))) {
        return around;
      }
    }
    return null;
  },

  findPlotModuleByNode(modules: Modules | readonly Module[], node: Element): Module | undefined {
    const plot = InteractionHelper.findPlotNodeContainingNode(node);
    return plot
      ? (Object.values(modules).flat() as Module[]).find(
          (module) => module?.parent?.()?.node?.() === plot,
        )
      : undefined;
  },

  /** Those of the chart's main area, and of each chart in it. */
  getAxes(modules: Modules): Module[] {
    const plots = [modules['main.plot']].flat().filter(Boolean);
    const cells = plots.map((_plot, index) => `main.plot[${index}].`);
    return ['main.', ...cells].flatMap((prefix) =>
      AXES.flatMap((name) => modules[prefix + name] ?? []),
    );
  },

  /** What an application has put in the place of a step, or else nothing. */
  extensionPoint(
    options: { extensionPoints?: Record<string, unknown> | null },
    name: string,
  ): Operation | undefined {
    const point = options.extensionPoints?.[name];
    return typeof point === 'function' ? (point as Operation) : undefined;
  },
};

/** Once each, in the order of the candidates. */
function findPoints(
  candidates: NodeSelection,
  matches: (path: SelectionPath) => boolean,
): Element[] {
  return candidates.nodes().filter((node: Element) => pathsOf(node).some(matches));
}

/** A mark that shows several values has several paths. */
function pathsOf(node: Element): SelectionPath[] {
  const records = [DataGraphics.getContext<{ ctx?: SelectionContext }>(node)].flat();
  return records.flatMap((record) =>
    [record?.ctx]
      .flat()
      .flatMap((context): SelectionPath[] => (context?.path ? [context.path] : [])),
  );
}

/** A label of a dimension names the dataset's axis and the member there. */
function isOfLabel(path: SelectionPath, label: SelectionPath): boolean {
  const isSame = (part: keyof SelectionPath) =>
    (label[part] ?? undefined) === undefined || label[part] === path[part];

  if (typeof label.aa === 'number') {
    const member = [path.dii_a1, path.dii_a2][label.aa];
    return (label.aa > 1 || member === label.dii) && isSame('mg') && isSame('mi');
  }
  return PARTS.every(isSame);
}

function isOfLegend(path: SelectionPath, legend: Paths): boolean {
  return Object.entries(legend).every(([name, wanted]) => {
    const value = path[name as keyof SelectionPath];
    return Array.isArray(wanted) ? wanted.includes(value) : wanted === value;
  });
}

export default InteractionHelper;
