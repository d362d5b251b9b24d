import type { ValueRanges } from '../framework/core/app/ChartModel.ts';
import type { ChartOptions, ExportOptions, SavedChart } from '../framework/core/options.ts';
import MigrationTool from '../migrate/MigrationTool.ts';
import classicEngine from './classicEngine.ts';
import savedCharts from './core/savedCharts.ts';
import VizInstance from './core/VizInstance.ts';
import warnOfMisuse from './warnOfMisuse.ts';

/** `kaw.viz.api.core`: makes, saves, loads and ends charts. */
const core = {
  VizInstance,

  /** Draws a new chart. What goes wrong with its bindings, its data or its drawing is thrown. */
  createViz(options: ChartOptions): VizInstance {
    const classic = classicEngine.for(options);
    if (classic) {
      return classic.createViz(options);
    }
    if (options?.options && !options.properties) {
      options.properties = options.options;
    }
    return new VizInstance(MigrationTool.migrate(options));
  },

  destroyViz(...charts: VizInstance[]): void {
    for (const chart of charts) {
      chart.destroy();
    }
  },

  exportViz(chart: VizInstance, options?: ExportOptions): SavedChart {
    return chart.toJSON(options);
  },

  loadViz(...given: [saved: SavedChart, container: HTMLElement]): VizInstance | undefined {
    if (given.length !== 2) {
      return warnOfMisuse();
    }
    const classic = classicEngine.for(given[0]);
    return classic ? classic.loadViz(...given) : core.createViz(savedCharts.read(...given));
  },

  /** The ranges that the data gives the value axes. Nothing is drawn, and given scales do not count. */
  getValueScales({ scales: _, ...options }: ChartOptions): ValueRanges {
    const chart = core.createViz({ ...options, bNoRender: true });

    try {
      return chart._getValueScales();
    } finally {
      chart.destroy();
    }
  },
};

export default core;
