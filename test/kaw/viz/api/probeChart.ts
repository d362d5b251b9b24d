/*
 * Importing this module starts the engine and registers the type `probe`, so a test can create
 * such a chart at once. `probeOptions` builds the options around a container in the document,
 * `createProbe` hands them to the core, and `inspect` reaches through the chart's app to its view
 * and container. Both `probeOptions` and `inspect` leave their cleanup to `onTestFinished`, so
 * they have to be called while a test runs.
 */
import { onTestFinished } from 'vitest';
import type VizInstance from '../../../../src/kaw/viz/api/core/VizInstance.ts';
import core from '../../../../src/kaw/viz/api/core.ts';
import FlatTableDataset from '../../../../src/kaw/viz/api/data/FlatTableDataset.ts';
import XYBindings from '../../../../src/kaw/viz/chart/metadata/bindings/XYBindings.ts';
import type Selection from '../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import EventDispatch from '../../../../src/kaw/viz/framework/common/util/EventDispatch.ts';
import type { ChartOptions } from '../../../../src/kaw/viz/framework/core/options.ts';
import type Runtime from '../../../../src/kaw/viz/framework/core/Runtime.ts';
import type { ChangeSet, View } from '../../../../src/kaw/viz/framework/core/seams.ts';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';

/** A chart type from outside, "probe", whose view writes down what the application does with it. */

export class ProbeView implements View {
  _initialized = false;
  size = { width: 0, height: 0 };
  data: any;
  lastChanges?: ChangeSet;
  drawings = 0;
  readonly runtime: Runtime;
  private readonly _events = new EventDispatch('initialized');

  constructor(runtime: Runtime) {
    this.runtime = runtime;
    // These values are in place before the first `render` asks for `plotArea.color`, so a chart
    // that sets no colour is drawn in black.
    runtime.propertyManager().add({
      title: { visible: false, text: null },
      general: { accDescription: null },
      interaction: { noninteractiveMode: false },
      plotArea: { color: 'black', dataPoint: { invalidity: 'break' }, colorPalette: null },
    });
  }

  getDispatch() {
    return this._events;
  }

  setSize(size: ProbeView['size']) {
    this.size = size;
  }

  setRawData(data: unknown) {
    this.data = data;
  }

  changes(changes: ChangeSet) {
    this.lastChanges = changes;
  }

  render(root: Selection) {
    const fill = this.runtime.propertyManager().get<string>('plotArea.color');

    // The same id stands in an attribute, in a reference to it and in plain text.
    root.ensure('clipPath', 'clip').attr('id', 'c1').ensure('rect', 'window').attrs(this.size);
    root.ensure('text', 'mark').attrs({ fill, 'clip-path': 'url(#c1)' }).text('c1 url(#c1)');
    // Counted before the event goes out, so a listener of `initialized` already finds this drawing
    // included.
    this.drawings++;
    this._dispatchInitialized();
  }

  /**
   * The flag is set first, so that listeners see it as true. `render` calls this each time, so the
   * event follows later drawings as well.
   */
  _dispatchInitialized() {
    this._initialized = true;
    this._events.fire('initialized');
  }

  destroy() {
    this._events.destroy();
  }
}

startEngine();
// `kaw` is read as a global, not imported, and the bundle is registered after the engine has
// started.
kaw.viz.extapi.core.registerBundle({
  id: 'test.probe',
  version: '3.1.0',
  components: [
    {
      id: 'probe',
      provide: 'kaw.viz.impls',
      instance: {
        view: ProbeView,
        bindings: XYBindings,
        renderType: 'column',
        family: 'xy',
        name: 'Probe',
      },
    },
  ],
});

/**
 * Costs are ten times the sales, so a chart shows which measure it is bound to: `salesOf(10, 40)`
 * gives the rows Shop 0, 10, 100 and Shop 1, 40, 400.
 */
export function salesOf(...values: number[]): FlatTableDataset {
  return new FlatTableDataset({
    metadata: {
      fields: [
        { id: 'shop', name: 'Shop', semanticType: 'Dimension' },
        { id: 'sales', name: 'Sales', semanticType: 'Measure', unit: 'EUR' },
        { id: 'costs', name: 'Costs', semanticType: 'Measure' },
      ],
    },
    data: values.map((value, index) => [`Shop ${index}`, value, value * 10]),
  });
}

/**
 * `measure` has to be a field id of the data, which for `salesOf` means `sales` or `costs`.
 */
export function bindingsOf(measure: string) {
  return [
    { feed: 'categoryAxis', source: ['shop'] },
    { feed: 'valueAxis', source: [measure] },
  ];
}

/**
 * `more` can replace type, data, bindings and size, but not the container, which is spread after
 * it because its removal is already arranged.
 */
export function probeOptions(
  more?: Partial<ChartOptions>,
): ChartOptions & { container: HTMLElement } {
  const container = document.body.appendChild(document.createElement('div'));
  const size = { width: 400, height: 300 };

  onTestFinished(() => container.remove());
  return {
    type: 'probe',
    data: salesOf(10, 40),
    bindings: bindingsOf('sales'),
    size,
    ...more,
    container,
  };
}

/** The chart, which ends with the test, and ways to look into it. */
export function inspect(chart: VizInstance) {
  // The cast holds for charts of type `probe` only; with another type, use just `chart` and
  // `container`.
  const view = chart.app._chartView as ProbeView;
  const container = chart.app._container!;

  onTestFinished(() => chart.destroy());
  return {
    chart,
    view,
    container,
    // A function, so that it reads the colour of the latest drawing; it gives undefined while
    // there is no mark.
    fill: () => container.querySelector('.mark')?.getAttribute('fill'),
  };
}

export function createProbe(more?: Partial<ChartOptions>) {
  return inspect(core.createViz(probeOptions(more)));
}
