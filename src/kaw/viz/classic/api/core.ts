import warnOfMisuse from '../../api/warnOfMisuse.ts';
import FunctionUtils from '../../framework/common/util/FunctionUtils.ts';
import nameDamaged from '../../framework/common/util/nameDamaged.ts';
import ChartViewRegistry from '../../framework/core/ChartViewRegistry.ts';
import type { ChartListener } from '../mvc/ChartApplicationBase.ts';
import savedCharts, { type SavedChart } from './core/savedCharts.ts';
import VizInstance, { type ChartOptions, type ListenerRecord } from './core/VizInstance.ts';
import VizManifests from './manifest/Viz.ts';

/** `kaw.viz.core`: makes, saves, loads and ends classic charts. */
const core = {
  VizInstance,

  /** What is hosted here of the other engine's types is no classic chart. */
  hasType(type: string | undefined): boolean {
    const isKnown = () => VizManifests.get(type!).length > 0;
    if (!type || type.startsWith('info/')) {
      return false;
    }
    // older bundles register their types when the other engine looks for these
    return isKnown() || (ChartViewRegistry.registerByType(type) && isKnown());
  },

  /** Draws a new chart. What goes wrong with its type, its data or its drawing is thrown. */
  createViz: (options: ChartOptions): VizInstance =>
    nameDamaged('What the chart is drawn from', () => draw(options)),

  destroyViz(...charts: VizInstance[]): void {
    for (const chart of charts) {
      chart.destroy();
    }
  },

  exportViz(chart: VizInstance, options?: { emptyDataset?: boolean }): SavedChart {
    return chart.toJSON(options);
  },

  loadViz(...given: [saved: SavedChart, container: HTMLElement]): VizInstance | undefined {
    return given.length === 2
      ? core.createViz(nameDamaged('The saved chart', () => savedCharts.read(...given)))
      : warnOfMisuse();
  },
};

function draw(options: ChartOptions): VizInstance {
  const { type, feeding, dataFeeding, events } = options;
  if (!core.hasType(type)) {
    FunctionUtils.error('There is no chart type "{0}".', type);
  }
  const chart = new VizInstance(listenersOf(events), feeding ?? dataFeeding);

  chart.type = type;
  chart.setApp({ ...options, properties: options.properties ?? options.options });
  return chart;
}

function listenersOf(events: ChartOptions['events']): Record<string, ListenerRecord> {
  const records = Object.entries(events ?? {}).map(([name, listener]: [string, ChartListener]) => {
    const { fn, callback, scope } =
      typeof listener === 'function' ? { fn: listener, scope: undefined } : listener;
    return [name, { callback: fn ?? callback, scope }];
  });
  return Object.fromEntries(records);
}

export default core;
