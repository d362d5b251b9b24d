/*
 * Checks chart types that an application builds itself from flows. A small plot element of dots is
 * combined with ready-made titles, legends and controllers, registered under an id and then
 * created like any built-in chart. The tests follow such charts through drawing, property changes,
 * clicks and the data filter box. Others cover bundles that register their flows when the first
 * chart is made, repeated registration, and the manifest that a flow builds up as elements are
 * added.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import core from '../../../../src/kaw/viz/classic/api/core.ts';
import ExtensionGraphic from '../../../../src/kaw/viz/classic/elements/common/ExtensionGraphic.ts';
import Flow from '../../../../src/kaw/viz/classic/extapi/Flow.ts';
import DataFilter from '../../../../src/kaw/viz/classic/flow/flowModule/DataFilter.ts';
import modules from '../../../../src/kaw/viz/classic/modules/Manifest.ts';
import type NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import { click, useDevice } from '../../../support/chartInput.ts';
import { crosstable } from '../../../support/classicData.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';
import { useClassicPage } from '../../../support/useClassicPage.ts';

const page = useClassicPage();

/** One dot for each member, in the colours of the legend. */
class Dots extends ExtensionGraphic {
  /**
   * Keeps the gradient reference from the last drawing, so that a test can look for that gradient
   * in the page.
   */
  fill = '';

  /**
   * Runs again at each redraw, so the circles are joined to the cells instead of being appended.
   * The event at the end tells listeners that this drawing is done.
   */
  render(selection: NodeSelection<any, any>): void {
    this.fill = this._context.effectManager.register({
      drawingEffect: 'glossy',
      fillColor: '#ff0000',
    });
    // Flattens the first measure of the first group. With one axis that is a single row, so there
    // is one cell for each country.
    const cells = this.data().getMeasureValuesGroupDataByIdx(0)!.values[0].rows.flat();
    const { radius } = this.properties();

    selection
      .selectAll('circle')
      .join('circle', cells, { r: radius, class: 'v-datapoint' })
      .attr('cx', (_, index) => ((index + 0.5) * this.width()) / cells.length)
      .attr('fill', (_, index) => this.colorPalette()[index]);
    this.dispatch().initialized();
  }
}

/**
 * The indexes of axes and measure groups count from 1 here. The plot joins a flow without a
 * property category, and its radius is then set under plotArea. The events named are the ones that
 * the tests fire through dispatch().
 */
const dots = {
  id: 'mine.dots',
  fn: Dots as never,
  feeds: [
    { id: 'names', type: 'Dimension', min: 1, max: 1, aaIndex: 1 },
    { id: 'values', type: 'Measure', min: 1, max: 1, mgIndex: 1 },
  ],
  properties: { radius: { supportedValueType: 'Number', defaultValue: 3 } },
  events: { initialized: '', showDataFilter: '', hideDataFilter: '' },
};
const data = () => crosstable([{ Country: ['China', 'Italy'] }], [{ Profit: [[25, 136]] }]);

/**
 * Properties are merged only at the top level, so a test that passes a title replaces the default
 * one whole and must repeat its visible flag. The chart is destroyed when the test finishes, even
 * a failed one, and a test may destroy it earlier itself.
 */
function create(type: string, properties = {}) {
  const chart = core.createViz({
    ...{ type, ...page, data: data() },
    ...{
      size: { width: 400, height: 300 },
      properties: { title: { visible: true }, ...properties },
    },
  });
  onTestFinished(() => chart.destroy());
  vi.runAllTimers();
  return chart;
}

describe.each(['SVG', 'DIV'])('a %s flow', (kind) => {
  const id = `viz/ext/${kind}`;

  // Vitest calls the returned function after each test. Without it the id would stay taken, and
  // the next registration under it would be ignored.
  beforeEach(() => {
    const flow = Flow.createFlow({ id, name: 'Dots', type: kind });
    // The property category is the key under which a chart's properties reach the element, as
    // tooltip does for the data filter box.
    const add = (element: string, place: string, propertyCategory: string) =>
      flow.addElement({ element: Flow.createElement({ id: element }), place, propertyCategory });

    flow.addElement({ element: Flow.createElement(dots as never) });
    add('kaw.viz.chart.elements.Title', 'top', 'title');
    add('kaw.viz.chart.elements.ColorLegend', 'right', 'legend');
    add('kaw.viz.modules.dataFilter', 'center', 'tooltip');
    add('kaw.viz.modules.controller.interaction', 'center', 'interaction');
    add('kaw.viz.chart.elements.Tooltip', 'center', 'detail');
    Flow.registerFlow(flow);
    return () => Flow.unregisterFlow(id);
  });

  it('is a chart type, with its title and its legend around the plot', () => {
    const initialized = vi.fn();
    const chart = create(id, { plotArea: { radius: 5 }, title: { visible: true, text: 'Mine' } });
    const circles = [...page.container.querySelectorAll('.v-m-plot circle')];
    const box = (name: string) =>
      page.container.querySelector(`.v-m-${name}`)!.getBoundingClientRect();

    expect(circles.map((circle) => circle.getAttribute('r'))).toEqual(['5', '5']);
    expect(page.container.querySelector('.v-m-title')!.textContent).toBe('Mine');
    expect(page.container.querySelector('.v-m-legend')!.textContent).toBe('ChinaItaly');
    expect(page.container.querySelector('.v-m-legend [fill="#748CB2"]')).not.toBeNull();
    expect(box('legend').left).toBeGreaterThan(circles[1].getBoundingClientRect().right);

    // Modules are found by their path in the manifest; the plot element of a flow ends up at
    // root.main.plot.
    const plot = chart.app!.controller!.rootUIComponent!.modules()['root.main.plot'];
    // The pattern cuts the part from # up to the closing bracket out of the reference, which then
    // serves as a selector for the gradient.
    expect(
      page.container.querySelector(/#[^)"]+/.exec((plot as ClassicModule).fill)![0]),
    ).not.toBeNull();

    // The listener is added after the first drawing, so the one call counted belongs to the redraw
    // for the new radius.
    chart.on('initialized', initialized);
    chart.properties({ plotArea: { radius: 6 } });
    vi.runAllTimers();
    expect(initialized).toHaveBeenCalledOnce();
    expect(chart.properties().plotArea.radius).toBe(6);
    // The exported offset may have decimals, so only its whole part is looked for, as the
    // beginning of the number.
    const left = Math.floor(box('legend').left - page.container.getBoundingClientRect().left);
    expect(chart.exportToSVGString()).toContain(`translate(${left}`);
  });

  // The second dot stands for Italy with 136. The second press is followed by destroy() at once,
  // without running the timers, so whatever the click has started must be cancelled by the chart
  // itself.
  it('answers the user, and leaves nothing behind that would', () => {
    useDevice('mouse');
    const chart = create(id);
    const selected = vi.fn();
    chart.on('selectData', selected);
    const press = () => click(page.container.querySelectorAll('.v-datapoint')[1]);

    press();
    vi.runAllTimers();
    expect(selected.mock.calls[0][0].data[0].data[0].val).toBe(136);
    expect(page.container.querySelector('.v-m-tooltip')!.textContent).toContain('Italy');
    press();
    chart.destroy();
    expect(vi.getTimerCount()).toBe(0);
  });

  it('shows a box that the application fills, wherever it is asked to', () => {
    const errors = vi.spyOn(Logger, 'error').mockImplementation(() => {});
    // An error in this callback is logged, and the box is shown all the same. It is thrown at both
    // calls, hence the two errors expected below.
    const preRender = () => {
      throw new Error('not today');
    };
    const postRender = (element: NodeSelection<any, any>, context: string) => {
      element.node()!.textContent = context;
    };
    const chart = create(id, { tooltip: { preRender, postRender } });
    const selected = vi.fn();
    const plot: ClassicModule = chart.app!.controller!.rootUIComponent!.modules()['root.main.plot'];
    chart.on('selectData.mine', selected);

    plot.dispatch().showDataFilter({ dataCtx: 'China' });
    // The second request replaces the first box, so a single one is left. Its position gives only
    // x, and the missing y becomes 0.
    plot.dispatch().showDataFilter({ dataCtx: 'Italy', options: { position: { x: 10 } } });
    const boxes = [...page.container.querySelectorAll<HTMLElement>('#datafilter')];
    expect(boxes.map(({ textContent, style }) => [textContent, style.left, style.top])).toEqual([
      ['Italy', '10px', '0px'],
    ]);
    // The suffix .mine belongs to the listener alone; the event arrives under the chart's own name
    // for it.
    expect(selected).toHaveBeenLastCalledWith({ name: 'selectData.chartview', data: 'Italy' });
    expect(errors).toHaveBeenCalledTimes(2);
    plot.dispatch().hideDataFilter();
    expect(page.container.querySelector('#datafilter')).toBeNull();
  });
});

// No type is given, and the flow is then made of HTML elements. The root is hidden as soon as
// empty data is set; no timers are run between that and the check.
it('a flow of HTML elements has the size of its chart, and is hidden without data', () => {
  const id = 'viz/ext/sized';
  const flow = Flow.createFlow({ id, name: 'Dots' });
  const interaction = Flow.createElement({ id: 'kaw.viz.modules.controller.interaction' });
  flow.addElement({ element: Flow.createElement(dots as never) });
  flow.addElement({ element: interaction, propertyCategory: 'interaction' });
  Flow.registerFlow(flow);
  const chart = create(id);
  const root = page.container.querySelector<HTMLElement>('.v-m-root')!;

  expect([root.style.width, root.style.height, root.hidden]).toEqual(['400px', '300px', false]);
  chart.data(crosstable([{ Country: [] }], [{ Profit: [] }]));
  expect(root.hidden).toBe(true);
});

// The init functions run when a chart is created. The broken bundle comes first and throws, which
// must be logged exactly once and must not keep the next one from registering its flow.
it('of an older bundle are there for the first chart, also beside a broken bundle', () => {
  const errors = vi.spyOn(Logger, 'error').mockImplementation(() => {});
  const requires = [{ id: 'kaw.viz.common.core', version: '5.14.2' }];
  // Wraps an init function in a bundle with a single component, the shape in which such extensions
  // hand themselves over.
  const provide = (id: string, init: () => void) =>
    kaw.viz.extapi.core.registerBundle({
      id: `${id}.bundle`,
      components: [
        {
          id,
          provide: 'kaw.viz.impls',
          instance: { viz: [{ init }] },
          customProperties: { requires },
        },
      ],
    });
  provide('viz/ext/broken', () => {
    throw new Error('not today');
  });
  provide('viz/ext/older', () => {
    // Taken from the global kaw object and not from the imports, as a separately loaded bundle
    // would do.
    const { createFlow, createElement, registerFlow } = kaw.viz.extapi.Flow;
    const flow = createFlow({ id: 'viz/ext/older', name: 'Dots' });
    flow.addElement({ element: createElement(dots) });
    flow.addElement({ element: createElement({ id: 'kaw.viz.modules.controller.interaction' }) });
    registerFlow(flow);
  });

  const chart = kaw.viz.api.core.createViz({
    ...{ type: 'viz/ext/older', ...page, data: data() },
    size: { width: 400, height: 300 },
  });
  onTestFinished(() => chart.destroy());
  vi.runAllTimers();
  expect(page.container.querySelectorAll('.v-m-plot circle')).toHaveLength(2);
  expect(errors.mock.calls).toEqual([
    [expect.stringContaining('viz/ext/broken'), expect.anything()],
  ]);
});

// A second registration under a used id is ignored without an error: the name stays first until
// the flow is unregistered, and only then can third take its place.
it('keeps what is registered until that is taken away', () => {
  const register = (name: string) =>
    Flow.registerFlow(Flow.createFlow({ id: 'viz/ext/twice', name }));
  // The lookup gives a list, which may be empty for an unknown id.
  const name = () => kaw.viz.api.manifest.Viz.get('viz/ext/twice')[0]?.name;

  register('first');
  register('second');
  expect(name()).toBe('first');
  Flow.unregisterFlow('viz/ext/twice');
  register('third');
  expect(name()).toBe('third');
  // Flows that include the data filter must leave its entry in the module registry as it was.
  expect(modules.get('kaw.viz.modules.dataFilter')!.fn).toBe(DataFilter);
});

// The aaIndex of a legend ends up in its data binding, so 2 becomes aa [2], and without one it is
// 1. The last part of the element id becomes the type of a common legend module, and the place
// becomes its position.
it('knows where legends read their labels', () => {
  const flow = Flow.createFlow();
  const legend = Flow.createElement({ id: 'kaw.viz.chart.elements.BubbleColorLegend' });

  flow.addElement({ element: legend, place: 'right', propertyCategory: 'legend', aaIndex: 2 });
  expect(flow.flowManifest!.modules!.root!.modules!.legend).toMatchObject({
    id: 'kaw.viz.modules.legend.common',
    configure: { properties: { type: 'BubbleColorLegend', layout: { position: 'right' } } },
    data: { aa: [2] },
  });

  // a second one keeps out of the way of the first
  flow.addElement({ element: legend, place: 'left', propertyCategory: 'legend' });
  // The second legend gets the key legend2, so the binding of the first is not overwritten, and
  // each has a dependency of its own that targets its path.
  const { modules, dependencies } = flow.flowManifest!;
  expect(modules!.root!.modules).toMatchObject({
    legend: { data: { aa: [2] } },
    legend2: { data: { aa: [1] } },
  });
  expect(dependencies!.attributes!.map((dependency) => dependency?.targetModule)).toEqual([
    'root.legend',
    'root.legend2',
  ]);
});

// createFlow still returns a flow object here, so callers notice the failure only by the missing
// manifest and the logged error.
it('has no chart type for a kind that there is not', () => {
  const errors = vi.spyOn(Logger, 'error').mockImplementation(() => {});
  expect(Flow.createFlow({ type: 'round' }).flowManifest).toBeUndefined();
  expect(errors).toHaveBeenCalledOnce();
});
