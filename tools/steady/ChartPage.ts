/*
 * Makes documents that hold a classic chart and opens them again inside the page of a running app.
 * For each kind, `write` gives a document for a chart type, and `open` turns such a document, with
 * an element to draw in, into something that can be destroyed. Three of the kinds need a chart
 * built from sample data on the way, which one shared method does, while the authored kind goes
 * through a frame with its own small table. What `write` puts on the page it also removes, whereas
 * the result of `open` and its element are left to the caller.
 */
import { type Feed, sampleTable } from '../sheet/classicCharts.ts';
import { SAMPLES } from '../sheet/sampleCards.ts';
import type { WatchedApp } from './WatchedApp.ts';

interface Shown {
  destroy(): void;
}

/** A kind of document from which a chart can be shown: how a healthy one is written, and how it is opened. */
interface Document {
  write(type: string): object;
  open(saved: any, element: HTMLElement, type: string): Shown;
}

const OWN_TYPE = 'viz/ext/steady';
const SIZE = { width: 400, height: 300 };
const STILL = { plotArea: { animation: { dataLoading: false, dataUpdating: false } } };

/** A page on which classic charts are shown, from all that can be saved or written for them. */
export class ChartPage {
  /** Types that lay their charts out in different ways. */
  static typesFor(kind: string): string[] {
    // `#feedingOf` knows feed names for these three alone: a type added here must take the names
    // that it gives to all but 'pie'.
    const authored = ['column', 'line', 'pie'];
    return kind === 'authored chart'
      ? authored
      : [...authored, 'bubble', 'heatmap', 'treemap', 'radar', 'tagcloud'];
  }

  readonly #app: WatchedApp;
  readonly #viz: any;

  constructor(app: WatchedApp) {
    this.#app = app;
    // Needs `#app`, so it comes after that assignment.
    this.#load('kaw/viz/controls/library');
    this.#viz = app.platform.window.kaw.viz;
  }

  /**
   * This initializer runs before the constructor's body, when `#viz` is still undefined. The
   * functions may therefore read it only once they are called.
   */
  readonly documents: Readonly<Record<string, Document>> = {
    chart: {
      write: (type) => this.#saveChart(type),
      open: (saved, element) => {
        const chart = this.#viz.core.loadViz(saved, element);
        chart.size(SIZE);
        return chart;
      },
    },

    'authored chart': {
      write: (type) => {
        const element = this.addElement();
        const frame = new this.#viz.controls.frame.VizFrame(element);
        frame.createViz(this.#feedingOf(type));
        const saved = frame.save();
        frame.destroy();
        element.remove();
        return saved;
      },
      open: (saved, element) => {
        const frame = new this.#viz.controls.frame.VizFrame(element);
        // If loading throws, the caller gets nothing that it could destroy, so the frame has to be
        // ended here before the error goes on.
        try {
          frame.load(saved);
        } catch (error) {
          frame.destroy();
          throw error;
        }
        return frame;
      },
    },

    template: {
      write: (type) => ({
        id: 'steady',
        name: 'Steady',
        properties: { [`viz/${type}`]: { title: { visible: true, text: 'Sales' } } },
        css: { '.v-m-title .v-title': { fill: '#123456', 'font-size': '20px' } },
      }),
      open: (template, element, type) => {
        const { Template } = this.#viz.extapi.env;
        Template.register(template);
        // The registration outlives the call unless it is taken back, so this happens even when
        // creating the chart throws.
        try {
          return this.#createChart(type, element, { template: template.id });
        } finally {
          Template.unregister(template.id);
        }
      },
    },

    'chart type': {
      write: (type) => {
        const compose = this.#load('kaw/viz/classic/manifests/composeChartType');
        // The spread copies the top level only: the new `id` leaves the composed manifest as it
        // was, but nested values are shared with it.
        return { ...compose(`viz/${type}`).viz[0], id: OWN_TYPE };
      },
      open: (manifest, element, type) => {
        const { Viz } = this.#viz.extapi.manifest;
        Viz.register(manifest);
        try {
          return this.#createChart(type, element, { type: OWN_TYPE });
        } finally {
          Viz.unregister(manifest);
        }
      },
    },
  };

  addElement(): HTMLElement {
    const { document } = this.#app.platform.window;
    const element = document.body.appendChild(document.createElement('div'));
    Object.assign(element.style, { width: `${SIZE.width}px`, height: `${SIZE.height}px` });
    return element;
  }

  #load(name: string): any {
    return this.#app.platform.window.kaw.ui.requireSync(name);
  }

  /**
   * Feeds and data always follow `name`, while `options` are spread last and win. With 'pie' and
   * `{ type: OWN_TYPE }`, the table is made for 'viz/pie' but the chart is created as
   * 'viz/ext/steady'.
   */
  #createChart(name: string, container: HTMLElement, options: object = {}): any {
    const type = `viz/${name}`;
    const feeds: Feed[] = this.#viz.api.manifest.Viz.get(type)[0].allFeeds();
    const { data, feeding } = sampleTable(type, feeds, SAMPLES.ordinary);
    const dataset = new this.#viz.api.data.CrosstableDataset();
    dataset.data(data);
    const settings = { type, container, feeding, data: dataset, size: SIZE, properties: STILL };
    return this.#viz.core.createViz({ ...settings, ...options });
  }

  #saveChart(type: string): object {
    const element = this.addElement();
    const chart = this.#createChart(type, element);
    const saved = this.#viz.core.exportViz(chart);
    chart.destroy();
    element.remove();
    return saved;
  }

  /** As chart authoring has it: of one dimension and one measure. */
  #feedingOf(type: string): object {
    // The names in the analysis objects must match those in the data. The single row [3, 5] gives
    // France 3 and Italy 5.
    const { AnalysisObject, FeedItem } = this.#viz.controls.common.feeds;
    const data = new this.#viz.api.data.CrosstableDataset();
    data.data({
      analysisAxis: [{ index: 1, data: [{ name: 'Country', values: ['France', 'Italy'] }] }],
      measureValuesGroup: [{ index: 1, data: [{ name: 'Revenue', values: [[3, 5]] }] }],
    });
    const [first, second] =
      type === 'pie' ? ['sectorColor', 'sectorSize'] : ['axisLabels', 'primaryValues'];
    const feeds = [
      new FeedItem(first, 'Dimension', [new AnalysisObject('Country', 'Country', 'dimension')]),
      new FeedItem(second, 'Measure', [new AnalysisObject('Revenue', 'Revenue', 'measure')]),
    ];
    return { type: `viz/${type}`, data, feeds, properties: {} };
  }
}
