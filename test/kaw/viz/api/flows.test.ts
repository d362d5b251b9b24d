/*
 * Assembles flows from elements, registers them and checks what a chart of that type draws.
 * `writer` supplies a renderer that binds what the flow handed over to its own node, so the tests
 * read widths, data, properties and colours back from the DOM as a datum. Two tests go the whole
 * way: build the flow, register it under an id, create a chart whose type is that id, and
 * unregister it, since the registry is shared within the file. The test between them drives a data
 * filter on a bare runtime, without a chart.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import core from '../../../../src/kaw/viz/api/core.ts';
import Flow from '../../../../src/kaw/viz/extapi/Flow.ts';
import Selection from '../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import ChartViewRegistry from '../../../../src/kaw/viz/framework/core/ChartViewRegistry.ts';
import Runtime from '../../../../src/kaw/viz/framework/core/Runtime.ts';
import type { ElementImplementation } from '../../../../src/kaw/viz/framework/flow/FlowElement.ts';
import FlowManager from '../../../../src/kaw/viz/framework/flow/FlowManager.ts';
import DataFilter from '../../../../src/kaw/viz/framework/flow/flowModule/DataFilter.ts';
import installTextMeasuring from '../../../../src/kaw/viz/host/installTextMeasuring.ts';
import startEngine from '../../../../src/kaw/viz/startEngine.ts';
import { dataOf, textsOf } from '../../../support/charts.ts';
import { platform } from '../../../support/platform.ts';
import { inspect, probeOptions } from './probeChart.ts';

/**
 * The renderer reads its inputs from `this`, so `render` has to stay a method and not become an
 * arrow function. `more` is spread last and can therefore preset underscored fields or replace
 * `render` itself. An implementation without `_dispatch` draws too, just without an event.
 */
function writer(more?: Partial<ElementImplementation>): ElementImplementation {
  return {
    render(selection) {
      const { _width: width, _data: data, _props: props, _colorPalette: colors } = this;
      selection.datum({ width, data, shape: props.shape, color: colors[0] });
      this._dispatch?.fire('drawn', data);
    },
    ...more,
  };
}

it.each(['SVG', 'DIV'])('draws the elements of a %s flow at their places', async (type) => {
  installTextMeasuring();
  const flow = Flow.createFlow({ id: 'flow', name: 'Flow', type });
  const properties = { shape: { defaultValue: 'round', description: 'Its shape' } };
  // This element brings its own shape and palette, so neither the default `round` nor the chart's
  // later `teal` may reach it.
  const side = writer({
    _properties: { shape: 'flat' },
    _colorPalette: ['pink'],
    getPreferredSize: () => ({ width: 50, height: 50 }),
  });
  flow.addElement({
    element: Flow.createElement({
      id: 'main',
      properties,
      implementation: writer({ _dispatch: { drawn: '' } }),
    }),
  });
  flow.addElement({
    element: Flow.createElement({ id: 'side', implementation: side }),
    place: 'left',
    propertyCategory: 'side',
  });
  flow.addElement({
    element: Flow.createElement({ id: 'kaw.viz.chart.elements.Title' }),
    place: 'top',
    propertyCategory: 'title',
  });
  flow.addElement({
    element: Flow.createElement({ id: 'kaw.viz.chart.elements.ColorLegend' }),
    place: 'right',
    propertyCategory: 'legend',
  });
  Flow.registerFlow(flow);

  const { chart, container } = inspect(
    core.createViz(
      probeOptions({
        type: 'flow',
        data: [1],
        properties: { title: { text: 'Mine' }, general: { layout: { padding: 0 } } },
      }),
    ),
  );
  const drawn = vi.fn();
  // The main element was added without a place or category and is found under `plot`, not under
  // its id.
  const datumOf = (name: string) => new Selection(container).select(`.v-m-${name}`)!.datum<any>();
  chart
    .on('drawn', drawn)
    .update({ data: [2], properties: { plotArea: { colorPalette: ['teal'] } } });
  await platform.flush();

  expect(container.querySelector('.v-m-root')!.localName).toBe(type.toLowerCase());
  expect(datumOf('side')).toEqual({ width: 50, data: [2], shape: 'flat', color: 'pink' });
  // The chart is 400 wide with a padding of 0, and the side element asks for 50, which leaves 350.
  // The legend on the right therefore takes no width here.
  expect(datumOf('plot')).toEqual({ width: 350, data: [2], shape: 'round', color: 'teal' });
  // One call with one argument, the data [2]. The first data, [1], must not arrive as a drawing of
  // its own.
  expect(drawn.mock.calls).toEqual([[[2]]]);
  expect(chart.exportToSVGString()).toContain('>Mine</text>');

  Flow.unregisterFlow('flow');
  expect(ChartViewRegistry.getMetadata('flow')).toBeUndefined();
});

it('shows one data filter, filled by the renderers of the tooltip', () => {
  const runtime = Runtime._create();
  const filter = new DataFilter(runtime);
  const container = Selection.create('div');
  const selected = vi.fn();
  const request = { dataCtx: 'shop', options: { position: { x: 10, y: 20 } } };
  onTestFinished(() => filter.destroy());
  filter.getDispatch().on('selectData', selected);
  filter.render(container.append('svg'));
  filter.show(request);
  // The renderers are set between the two requests, so only the second can use them. `preRender`
  // puts "a " into the box and `postRender` adds the text it is given, "shop", which makes "a
  // shop". A second box left over from the first request would lengthen the list below.
  runtime.propertyManager().set({
    tooltip: {
      preRender: (box: Element) => box.append('a '),
      postRender: (box: Element, text: string) => box.append(text),
    },
  });
  filter.show(request);

  const boxes = container
    .selectAll('div')
    .map((box) => [box.text(), box.style('left'), box.style('right')]);
  expect(boxes).toEqual([['a shop', '10px', '']]);
  expect(selected.mock.calls).toEqual([[{ data: 'shop' }]]);
});

it('gives a flow of a family with bindings the data model, and its legend the members', () => {
  startEngine();
  installTextMeasuring();
  const { bindings } = ChartViewRegistry.getMetadata('info/pie')!;
  const flow = Flow.createFlow({ id: 'bound', type: 'SVG' });
  const legend = Flow.createElement({ id: 'kaw.viz.chart.elements.ColorLegend' });
  flow.addElement({
    element: Flow.createElement({ id: 'main', bindings, implementation: writer() }),
  });
  flow.addElement({ element: legend, place: 'right', propertyCategory: 'legend' });
  Flow.registerFlow(flow);
  // The id is registered a second time, now with a family and the pie's bindings, the same
  // bindings that the main element carries.
  FlowManager.registerFlow({ id: 'bound', family: 'extension', bindings });
  onTestFinished(() => Flow.unregisterFlow('bound'));

  // One row for each shop, with the shop as colour, so the legend has two members in the order of
  // the rows.
  const rows = ['North', 'South'].map((shop) => ({ shop, sales: 1 }));
  const data = dataOf({ type: 'pie', rows, bindings: { color: ['shop'], size: ['sales'] } });
  const { chart, container } = inspect(core.createViz(probeOptions({ type: 'bound', ...data })));

  expect(textsOf(container, '.v-legend-item')).toEqual(['North', 'South']);
  // `toBe` compares identity: the renderer must get the very data model that the manager holds,
  // not an equal copy.
  expect(new Selection(container).select('.v-m-plot')!.datum<any>().data).toBe(
    chart.app._model.manager.getDataModel(),
  );
});
