import SingleChartDataHandler from '../../src/kaw/viz/classic/data/handler/SingleChartDataHandler.ts';
import feedSets from '../../src/kaw/viz/classic/feeds/Manifest.ts';
import type { ManifestBundle } from '../../src/kaw/viz/classic/manifests/types.ts';
import type { ModuleContext } from '../../src/kaw/viz/classic/modules/contract.ts';
import modules from '../../src/kaw/viz/classic/modules/Manifest.ts';
import DataLabelBundle from '../../src/kaw/viz/classic/modules/manifests/DataLabel.ts';
import NodeSelection from '../../src/kaw/viz/classic/svg/NodeSelection.ts';
import EffectManager from '../../src/kaw/viz/classic/util/EffectManager.ts';
import ignite from '../../src/kaw/viz/classic/util/ignite.ts';
import SVG from '../../src/kaw/viz/framework/common/util/SVG.ts';
import { adapterOf, type crosstable } from './classicData.ts';
import type { ClassicModule } from './classicModule.ts';

/** Classic plots by themselves, as a container has them. */

export interface PlotOptions {
  dataset: ReturnType<typeof crosstable>;
  feeding?: Parameters<typeof adapterOf>[1];
  properties?: Record<string, unknown>;
  size?: { width: number; height: number };
  context?: ModuleContext;
}

export interface DrawnPlot {
  plot: ClassicModule;
  root: NodeSelection<any, any>;
  /** How often it has said that it is drawn. */
  count(): number;
  /** Draws with new data, as a container does. */
  update(dataset: PlotOptions['dataset']): void;
}

/** The first module of the bundle, drawn without animation unless the properties ask for one. */
export function drawPlot(bundle: ManifestBundle, options: PlotOptions): DrawnPlot {
  const { dataset, feeding, properties, size = { width: 400, height: 300 }, context } = options;
  register(bundle);

  const plot = ignite<ClassicModule>(bundle.module[0].id, {
    effectManager: new EffectManager(),
    rawData: dataset._crosstableDataset,
    ...context,
  });
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  document.getElementById('content')?.append(svg);
  const root = NodeSelection.of(svg).append('g');
  let count = 0;
  const dataOf = (table: PlotOptions['dataset']) =>
    new SingleChartDataHandler(
      adapterOf(table, feeding, undefined, feedsOf(bundle)),
    ).getDataAdapter();

  plot.data(dataOf(dataset));
  plot.properties({
    animation: { dataLoading: false, dataUpdating: false, resizing: false },
    ...properties,
  });
  plot.size(size);
  plot.dispatch().on('initialized.test', () => {
    count += 1;
  });
  plot(root);

  return {
    plot,
    root,
    count: () => count,
    update(table) {
      plot.data(dataOf(table));
      plot(root);
    },
  };
}

/** Those of its set that the plot does not leave out. */
function feedsOf({ module: [{ feeds }], feeds: [set] }: ManifestBundle) {
  const changes = feeds && 'configure' in feeds ? feeds.configure : null;
  return set.feeds.filter(({ id }) => changes?.[id] !== null);
}

/** A bundle lists what its modules stand on more than once. */
function register({ feeds, module }: ManifestBundle): void {
  for (const set of feeds) {
    if (!feedSets.has(set.id)) {
      feedSets.register(set);
    }
  }
  for (const manifest of module) {
    if (!modules.has(manifest.id)) {
      modules.register(manifest);
    }
  }
}

/** What each data point covers in the plot, to a tenth of a pixel, and its fill. */
export function marksOf(root: NodeSelection<any, any>): [...number[], string | null][] {
  return root
    .selectAll<SVGElement>('.v-datapoint')
    .nodes()
    .map((node) => {
      const [x, y] = /\((.*)\)/.exec(node.parentElement!.getAttribute('transform')!)![1].split(',');
      const numbers = ['x', 'y', 'width', 'height'].map((name) => Number(node.getAttribute(name)));
      const box = [Number(x) + numbers[0], Number(y) + numbers[1], ...numbers.slice(2)];
      return [...box.map((number) => Math.round(number * 10) / 10), node.getAttribute('fill')];
    });
}

/** Where the marker of each data point stands, to a tenth of a pixel, and its fill. */
export function markersOf(root: NodeSelection<any, any>): [x: number, y: number, string | null][] {
  return root
    .selectAll<SVGElement>('.v-datapoint')
    .nodes()
    .map((node) => {
      const { x, y } = SVG.translationOf(node.parentElement!);
      return [Math.round(x * 10) / 10, Math.round(y * 10) / 10, node.getAttribute('fill')];
    });
}

/** The data labels of a plot, which show with its next drawings too. */
export function labelPlot(
  plot: ClassicModule,
  properties: Record<string, unknown> = {},
): ClassicModule {
  register(DataLabelBundle);
  const label = ignite<ClassicModule>('kaw.viz.modules.datalabel', {}, 'v-m-datalabel');

  label.module(plot).properties({ visible: true, ...properties });
  plot.dispatch?.().on('initialized.labels', label.showLabel);
  label.showLabel();
  return label;
}

/** The text of each label, and the middle of what it covers in the plot. */
export function labelsOf(root: NodeSelection<any, any>): [text: string, x: number, y: number][] {
  const plot = root.select('.v-bound').node()!.getBoundingClientRect();

  return root
    .selectAll('.v-datalabel text')
    .nodes()
    .map((text) => {
      const { x, y, width, height } = text.getBoundingClientRect();
      const [middle, line] = [x + width / 2 - plot.x, y + height / 2 - plot.y].map(Math.round);
      return [text.textContent!, middle, line];
    });
}
