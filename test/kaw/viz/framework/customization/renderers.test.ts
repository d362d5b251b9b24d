/*
 * These tests replace single items of a chart, such as columns, axis labels and data labels, by
 * stars from custom renderers. Rules select items by their data and pass properties on to the
 * renderer. Each star carries the arguments that its renderer received, so a test can read from
 * the page who drew an item and with what. Items without a star must still be drawn by the chart
 * itself.
 */
import { expect, it } from 'vitest';
import SVG from '../../../../../src/kaw/viz/framework/common/util/SVG.ts';
import type { PropertyTree } from '../../../../../src/kaw/viz/framework/core/options.ts';
import { platform } from '../../../../support/platform.ts';
import { columns, constants, core, customChart } from './customCharts.ts';

const Types = constants.CustomRendererTypes;
const gold = { properties: { color: 'gold' } };

/** Draws a star that tells whose it is and what it was given. */
function starRenderer(type: string, id = 'acme.star') {
  // The id and the type sit on the class, not on its instances. The id is also the key under which
  // the rules for this renderer are given.
  const Renderer = Object.assign(core.BaseCustomRenderer.extend(), { id, type });

  Renderer.prototype.render = (ctx, properties, renderInfo) => {
    const star = SVG.create('polygon');

    star.setAttribute('points', '0,0 8,0 4,8');
    star.setAttribute('class', 'star');
    // Returning null declines the item, and the chart then draws its own shape. Otherwise the
    // arguments are hung on the element, where starsOf finds them.
    return properties.isLeftOut
      ? null
      : Object.assign(star, { given: { ctx, properties, renderInfo, id } });
  };
  return Renderer;
}

function starsOf(svg: Element): PropertyTree[] {
  return Array.from(svg.querySelectorAll('.star'), (star) => Reflect.get(star, 'given'));
}

/**
 * The key of the rules has to equal the default id of starRenderer, as that is what ties them
 * together.
 */
function starred(type: string, rules: unknown[], request = columns) {
  const values = { customRendererProperties: { 'acme.star': { rules } } };
  return customChart(request, { customRenders: [starRenderer(type)] }, values);
}

it.each([
  [
    Types.PLOTAREA_MARKERRENDERER,
    '.v-datapoint',
    { height: expect.any(Number), color: expect.any(String) },
  ],
  [Types.CATEGORYAXIS_LABELRENDERER, '.v-axis-item', { text: 'Rome', align: 'middle' }],
  [Types.PLOTAREA_DATALABEL_RENDERER, '.v-datalabel', { text: '100', value: 100 }],
])(
  '%s draws the item that its rule selects, and the chart the others',
  async (type, item, renderInfo) => {
    // Data labels are switched on for all three cases, because the third looks for them on the
    // page.
    const properties = { plotArea: { dataLabel: { visible: true } } };
    const rules = [{ dataContext: { city: 'Rome' }, ...gold }];
    const { svg, chart, view } = starred(type, rules, { ...columns, properties });
    const items = Array.from(svg.querySelectorAll(item));
    const drawn = chart.app._runtime.graphicModel();
    drawn.setChartView(view);
    const plot = drawn.get('plot')();
    // Points and data labels are nested by series and the axis labels are a plain list; flattening
    // by two levels puts all records side by side.
    const records = [
      plot.dataPoints!(),
      plot.dataLabels!(),
      drawn.get('categoryAxis')().labels()!,
    ].flat(2);

    // The rule names Rome, the middle one of three items, so the star must be there and nowhere
    // else.
    expect(items.map((one) => one.lastElementChild!.matches('.star'))).toEqual([
      false,
      true,
      false,
    ]);
    expect(starsOf(svg)).toMatchObject([{ ctx: { city: 'Rome' }, ...gold, renderInfo }]);
    await platform.flush();
    expect(chart.exportToSVGString()).toContain('class="star"');
    // The length of the list counts too: out of the records of all three kinds, exactly one may be
    // marked as custom, the one for Rome.
    expect(records.filter((one) => one.hasCustomRenderer)).toMatchObject([
      { context: { city: 'Rome' } },
    ]);
  },
);

it.each([
  [
    'a later rule has the last word',
    [
      { dataContext: { city: 'Oslo' }, properties: { a: 1, b: 2 } },
      null,
      { dataContext: { sales: { max: 40 } }, properties: { b: 3 } },
    ],
    { Oslo: { a: 1, b: 3 }, Lima: { b: 3 } },
  ],
  [
    'a list has alternatives',
    [{ dataContext: [{ city: 'Oslo' }, { city: 'Lima' }], properties: { a: 1 } }],
    { Oslo: { a: 1 }, Lima: { a: 1 } },
  ],
  [
    'conditions compose',
    [{ dataContext: { not: { or: [{ city: 'Oslo' }, { city: 'Lima' }] } }, properties: { a: 1 } }],
    { Rome: { a: 1 } },
  ],
  ['an empty list selects nothing', [{ dataContext: [], ...gold }], {}],
  ['empty properties select nothing', [{ dataContext: { city: 'Oslo' }, properties: {} }], {}],
  [
    'a renderer may decline',
    [{ dataContext: { city: 'Oslo' }, properties: { isLeftOut: true } }],
    {},
  ],
])('rules: %s', (_, rules, expected) => {
  // In the first case Oslo meets both rules: b is 2 after the first and 3 after the last, while a
  // stays 1. Lima meets just the last and gets b alone. The null between them is passed over.
  const { svg } = starred(Types.PLOTAREA_MARKERRENDERER, rules);
  const stars = starsOf(svg);

  expect(Object.fromEntries(stars.map(({ ctx, properties }) => [ctx.city, properties]))).toEqual(
    expected,
  );
  // A star takes the place of the chart's rectangle. Two stars leave one of three, and an item
  // that was declined or not selected keeps its own.
  expect(svg.querySelectorAll('.v-datapoint rect')).toHaveLength(3 - stars.length);
});

it('follows new rules, and leaves nothing behind when it is removed', () => {
  const ruleFor = (city: string) => [{ dataContext: { city }, ...gold }];
  const { chart, svg } = starred(Types.PLOTAREA_MARKERRENDERER, ruleFor('Oslo'));
  const settings = { 'acme.star': { rules: ruleFor('Lima') } };

  // The settings for "unknown" belong to no renderer of this chart, and they are absent from what
  // is saved.
  chart.customizations({ customRendererProperties: { ...settings, unknown: {} } });
  expect(starsOf(svg)).toMatchObject([{ ctx: { city: 'Lima' } }]);
  expect(chart.toJSON().customizations!.customRendererProperties).toEqual(settings);

  chart.customizations({ id: null });
  expect([starsOf(svg), svg.querySelectorAll('.v-datapoint rect').length]).toEqual([[], 3]);
});

it('draws the markers of lines before that of all marks does, and nothing without a type', () => {
  // The general renderer is listed before the one for lines, so the result cannot come from a rule
  // that the later entry loses. The mark for costs matches both types and goes to the more
  // specific one.
  const types = { all: Types.PLOTAREA_MARKERRENDERER, lines: 'plotArea.line.marker', none: '' };
  const rules = [{ dataContext: { city: 'Oslo' }, ...gold }];
  const { svg } = customChart(
    {
      ...columns,
      type: 'combination',
      bindings: { ...columns.bindings, valueAxis: ['sales', 'costs'] },
    },
    { customRenders: Object.entries(types).map(([id, type]) => starRenderer(type, id)) },
    { customRendererProperties: { all: { rules }, lines: { rules }, none: { rules } } },
  );

  expect(starsOf(svg).map(({ id, ctx }) => [id, ctx.measureNames])).toEqual([
    ['all', 'sales'],
    ['lines', 'costs'],
  ]);
});
