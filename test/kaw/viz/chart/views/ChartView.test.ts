/*
 * Renders whole charts through createChart and checks what a chart view draws, fires and
 * publishes: events, layout, title, paging and highlight colours. Most tests start from one small
 * column chart and replace parts of its request. Some then call update or size on the same chart
 * and look at the SVG again, so they cover what is carried over from one render to the next.
 * Events other than "ready" need platform.flush before they can be observed.
 */
import { describe, expect, it } from 'vitest';
import { type ChartRequest, createChart, dataOf, textsOf } from '../../../../support/charts.ts';
import { drawnTexts, inChart } from '../../../../support/chartTexts.ts';
import { platform } from '../../../../support/platform.ts';

/**
 * The three values are 27, 57 and 87.
 */
const sales = {
  type: 'column',
  rows: ['a', 'b', 'c'].map((Item, index) => ({ Item, Sales: 30 * index + 27 })),
  bindings: { categoryAxis: ['Item'], valueAxis: ['Sales'] },
};

/**
 * The spread is shallow: bindings or rows in the request replace those of sales as a whole.
 */
const create = (request?: Partial<ChartRequest>) => createChart({ ...sales, ...request });

describe('a chart view', () => {
  // "ready" is heard as soon as createChart returns, the other two after a flush. In the second
  // round the chart is destroyed before the flush, so "ready" is all that is added.
  it('fires "ready" within a render and the other events after it, unless it has ended', async () => {
    const heard: string[] = [];
    const names = ['ready', 'initialized', 'renderComplete'];
    const events = Object.fromEntries(names.map((name) => [name, { fn: () => heard.push(name) }]));
    const { chart } = create({ events });

    expect(heard).toEqual(['ready']);
    await platform.flush();
    expect(heard).toEqual(names);

    // No flush may come between these two calls, or the later events would fire before the chart
    // ends.
    chart.update(true);
    chart.destroy();
    await platform.flush();
    expect(heard).toEqual([...names, 'ready']);
  });

  // Each step is compared with a chart freshly made from the same size and data, which shows up
  // anything left over from the previous render.
  it('draws after changes of size and data what a new chart would', () => {
    const picture = (svg: Element) => drawnTexts(svg).map(({ text, centre }) => [text, centre]);
    const { chart, svg } = create({ size: [300, 150] });
    const fewer = { ...sales, rows: sales.rows.slice(0, 2) };

    chart.size({ width: 800, height: 500 });
    expect(picture(svg)).toEqual(picture(create().svg));
    chart.update(dataOf(fewer));
    expect(picture(svg)).toEqual(picture(create(fewer).svg));
    // Two nodes for two selectors: a redraw that adds a layer without removing the old one would
    // raise the count.
    expect(svg.querySelectorAll('.v-m-main, .v-m-background > .v-background-body')).toHaveLength(2);
  });

  // A padding of 2 is raised to 7, while a given 50 stays. The padding of 0.1 counts as a share: a
  // tenth of the height of 500 is 50. The title is hidden so that the labels come next to the
  // upper edge.
  it('raises a small top padding for the highest label, and never lowers one', () => {
    const top = (layout: object) =>
      create({ properties: { title: { visible: false }, general: { layout } } })
        .view.runtime()
        .statusManager()
        .get<{ paddingTop: number }>('ChartPaddingInfo').paddingTop;

    expect([
      top({ padding: 2 }),
      top({ padding: 2, paddingTop: 50 }),
      top({ padding: 0.1 }),
    ]).toEqual([7, 50, 50]);
  });

  it('paints its background with the borders that are asked for', () => {
    const background = { color: '#102030', border: { top: { visible: true } } };
    const { svg } = create({ properties: { general: { background } } });

    expect(svg.querySelector('.v-background-body')?.getAttribute('fill')).toBe('#102030');
    // With just the top border visible the path is a single stroke along the upper edge, 800 wide.
    expect(svg.querySelector('.v-background-border')?.getAttribute('d')).toBe('M0,0H800');
  });
});

describe('the title', () => {
  const titled = (title: object, size?: [number, number]) =>
    create({
      size,
      properties: {
        general: { layout: { padding: 20 } },
        title: { visible: true, text: 'Sales', ...title },
      },
    });

  // Corner 0 is at the left end of the text and corner 1 at the right. With a padding of 20 in a
  // width of 800 they have to lie at 20 and 780.
  it.each([
    ['left', 0, 20],
    ['right', 1, 780],
  ])('is aligned %s', (alignment, corner, x) => {
    expect(drawnTexts(titled({ alignment }).svg, '.v-m-title')[0].corners[corner][0]).toBeCloseTo(
      x,
    );
  });

  // The chart is 500 high. A title asked to stand at the left is placed at the top instead.
  it('stands at the bottom on demand, but never at a side', () => {
    const y = (position: string) =>
      drawnTexts(titled({ layout: { position } }).svg, '.v-m-title')[0].centre[1];

    expect(y('bottom')).toBeGreaterThan(450);
    expect(y('left')).toBeLessThan(50);
  });

  it('is centred over the plot when it respects that', () => {
    const { svg } = titled({ layout: { respectPlotPosition: true } });
    const bound = svg.querySelector('.v-plot-bound')!;
    // The bound has its own coordinates, so its middle is converted to those of the chart before
    // the comparison.
    const [middle] = inChart(bound, [Number(bound.getAttribute('width')) / 2, 0]);

    expect(drawnTexts(svg, '.v-m-title')[0].centre[0]).toBeCloseTo(middle);
  });

  it('is the standard text only where none is given, not where that is empty', () => {
    // The spread in titled copies an undefined text too, which overrides "Sales" and leaves the
    // chart without a text of its own.
    const shown = [undefined, ''].map((text) => textsOf(titled({ text }).svg, '.v-m-title'));
    expect(shown).toEqual([['Title of Chart'], ['']]);
  });

  // The long text is cut and ends in three dots. At a height of 50 there is no text node at all.
  it('is shortened in a narrow chart and dropped from a low one', () => {
    expect(textsOf(titled({ text: 'Sales '.repeat(20) }, [200, 200]).svg, '.v-m-title')[0]).toMatch(
      /^Sales.*\.\.\.$/,
    );
    expect(textsOf(titled({}, [200, 50]).svg, '.v-m-title')).toEqual([]);
  });

  it('publishes its height and its outline, and refuses a negative height', () => {
    const { chart, view } = titled({ layout: { height: 40 } });

    // The -5 must leave the 40 of the first render in force.
    chart.update({ properties: { title: { layout: { height: -5 } } } });
    expect(view._properties.get('title.layout.autoHeight')).toBe(40);
    expect(view._properties.get('propertyZone')).toContainEqual({
      name: 'title',
      bound: [expect.any(Array)],
    });
  });
});

describe('a view of paged data', () => {
  // Thirty rows are one page, and the ratio of 0.25 says that they are a quarter of the whole. In
  // the tests "reset" starts the paging and "update" brings a further page.
  const page = (mode: string, Sales: number) => ({
    ...sales,
    rows: Array.from({ length: 30 }, (_, index) => ({ Item: `Item ${index}`, Sales })),
    pagination: { mode, ratio: 0.25 },
  });

  // Labels such as 5000 need a wider axis than 5. An "update" keeps the room of the first page, so
  // the plot stays; a "reset" measures anew, so it moves left. Data without pages takes the scroll
  // bar away.
  it('keeps the plot in its place, and one scroll bar over all pages', () => {
    const { chart, svg } = create({
      ...page('reset', 5000),
      properties: { plotArea: { isFixedDataPointSize: true } },
    });
    const plotLeft = () => inChart(svg.querySelector('.v-plot-bound')!, [0, 0])[0];
    const [thumb, ...others] = svg.querySelectorAll('.v-m-scrollbarThumb');
    const left = plotLeft();
    // The track is the sibling just before the thumb; a quarter of its width matches the ratio.
    const track = Number(thumb.previousElementSibling?.getAttribute('width'));

    expect(others).toEqual([]);
    expect(Number(thumb.getAttribute('width'))).toBeCloseTo(track / 4);
    expect(inChart(thumb.parentElement!, [0, 0])[0]).toBeCloseTo(left);

    chart.update(dataOf(page('update', 5)));
    expect([plotLeft(), thumb.isConnected]).toEqual([left, true]);
    chart.update(dataOf(page('reset', 5)));
    expect(plotLeft()).toBeLessThan(left);
    chart.update(dataOf(sales));
    expect(thumb.isConnected).toBe(false);
  });

  // The first page has short labels, the next one runs to 5,000,000. The width reserved before
  // must not win here, or the labels would not fit.
  it('widens an axis rather than drop the longer labels of a further page', () => {
    const { chart, svg } = create(page('reset', 5));

    chart.update(dataOf(page('update', 5e6)));
    expect(textsOf(svg, '.v-m-valueAxis .v-m-axisBody').length).toBeGreaterThan(1);
  });
});

describe('the view of a pie', () => {
  const highlight = {
    contextInfos: [{ ctx: { Item: 'b' }, paras: { color: '#0000bb' } }],
    highlightContext: [{ Item: 'b' }],
    unhighlightSliceColor: '#cccccc',
  };

  // In both types "b" gets its own colour. The grey for slices that are not highlighted reaches
  // "a" in the donut, but not in the pie.
  it.each([
    ['pie', false],
    ['donut', true],
  ])('lays the colours of highlights over the palette of a %s', (type, greysOthers) => {
    const bindings = { color: ['Item'], size: ['Sales'] };
    const { scale } = create({ type, bindings, properties: { plotArea: { highlight } } }).view
      ._data!.color!;

    expect(scale.scale(['b'])).toBe('#0000bb');
    expect(scale.scale(['a']) === '#cccccc').toBe(greysOthers);
  });
});
