/*
 * Checks the pictures that the app draws of chart cards: their size, colours, fonts, texts and
 * data points, and the errors sent in place of a picture. Tests set the rows with serve(), load a
 * card built by chartCard() and then ask for an SVG by a key. picture() waits for one picture and
 * parses it, whereas ask() returns at once, so that requests can overlap each other or a change of
 * the card. The answers arrive as events with the same key, which answers() turns into short lines
 * in their order of arrival. The app, its events and its network are set up anew before each test.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import light from '../../src/kaw/ui/core/themes/kaw_pellam/library-parameters.json';
import dark from '../../src/kaw/ui/core/themes/kaw_pellam_dark/library-parameters.json';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const API = 'https://api.example/sales';
/**
 * The regions differ, so a column chart of these rows has two points, a number that many tests
 * count on. The largest values, 40 for sales and 10 for cost, tell the two measures apart on an
 * axis.
 */
const ROWS = [
  { region: 'North', sales: 40, cost: 10 },
  { region: 'South', sales: 20, cost: 5 },
];

/**
 * Keys of `content` replace the defaults whole, without merging, and an explicit undefined takes a
 * default away. The feeds refer to dimensions and measures by name, so new measures usually need
 * new feeds. The object is new on each call, and tests may change it.
 */
function chartCard(content: object = {}) {
  return {
    'kaw.app': { id: 'test.chart', type: 'card' },
    'kaw.card': {
      type: 'Analytical',
      data: { request: { url: API } },
      content: {
        chartType: 'Column',
        data: { path: '/rows' },
        dimensions: [{ name: 'Region', value: '{region}' }],
        measures: [{ name: 'Sales', value: '{sales}' }],
        feeds: [
          { uid: 'categoryAxis', type: 'Dimension', values: ['Region'] },
          { uid: 'valueAxis', type: 'Measure', values: ['Sales'] },
        ],
        ...content,
      },
    },
  };
}

const all = (svg: Element, selector: string) => Array.from(svg.querySelectorAll(selector));
const textsOf = (svg: Element, selector = '') =>
  all(svg, `${selector} text`).map((text) => text.textContent);
const sizeOf = (svg: Element) =>
  ['width', 'height'].map((side) => svg.getAttribute(side)).join('x');
/**
 * The fills come in document order, so the first one belongs to the first data point and shows the
 * first colour of the palette.
 */
const fillsOf = (svg: Element) =>
  all(svg, '.v-datapoint rect').map((bar) => bar.getAttribute('fill'));
const groundOf = (svg: Element) => svg.querySelector('.v-background-body')!.outerHTML;

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
    // `serve` is a constant declared further down. It has its value by now, because hooks run
    // after the whole body of describe() has been executed.
    serve(ROWS);
  });

  const serve = (rows: object[], more = {}) =>
    app.platform.network.answer(API, { json: { rows, ...more } });
  // Takes a width and height after the key, or uses 400 by 300. It doesn't wait, so calls in a row
  // are pending together until the app is flushed.
  const ask = (key: string, ...rest: unknown[]) =>
    app.platform.call('generateSvg', 'a', ...(rest.length > 0 ? rest : [400, 300]), 'light', key);
  // Takes in pictures and errors alike, in the order in which they were sent. A picture becomes
  // 'B: 320x180', an error its key and message.
  const answers = () =>
    app.platform.events
      .filter((event) => event.name.endsWith('SVG'))
      .map(({ payload }) => payload as { key: string; svg?: string; message?: string })
      .map(({ key, svg, message }) => `${key}: ${svg ? sizeOf(parse(svg)) : message}`);

  // DOMParser doesn't throw on malformed XML but returns a document that describes the error,
  // hence the look at the namespace of the root.
  function parse(svg: string): Element {
    const root = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
    expect(root.namespaceURI).toBe('http://www.w3.org/2000/svg');
    return root;
  }

  // The number of events so far makes the key, and it grows with each answer, so no two pictures
  // share one. Styles are passed on only if given, because a request without them goes by the
  // app's standing styles.
  async function picture(scheme = 'light', styles?: object, id = 'a'): Promise<Element> {
    const key = `key${app.platform.events.length}`;
    await app.call('generateSvg', id, 400, 300, scheme, key, ...(styles ? [styles] : []));
    expect(app.received('errorSVG').filter((event) => event.key === key)).toEqual([]);
    return parse(app.received('updatedSVG').find((event) => event.key === key)!.svg);
  }

  it('draws the examples, and loads the charts only for them', async () => {
    const chartFiles = () =>
      app.platform.network.requests.filter(({ url }) => url.includes('/viz/'));
    await app.call('refreshCard', 'list', 'https://files.example/list/manifest.json');
    expect(chartFiles()).toEqual([]);

    await app.call('refreshCard', 'a', 'https://files.example/column/manifest.json');
    await app.call('refreshCard', 'b', 'https://files.example/donut/manifest.json');
    // Loading the cards draws nothing yet. A chart comes into being when a picture is asked for.
    expect(app.platform.window.document.querySelector('svg.v-m-root')).toBeNull();
    const columns = await picture();
    expect(fillsOf(columns)).toHaveLength(24);
    expect(textsOf(columns)).toEqual(expect.arrayContaining(['Jan', '400k', 'Profit']));
    expect(textsOf(await picture('dark', {}, 'b'))).toEqual(expect.arrayContaining(['Delivery']));
    // Two chart cards and two pictures share a single request for the chart library.
    expect(chartFiles()).toHaveLength(1);
    expect(logged).toEqual([]);
  });

  it('draws a chart type that a bundle has added, and tells when it is silent or cannot be built', async () => {
    // A chart card has to come first, because it is what loads the chart library whose `kaw.viz`
    // the next line reads.
    await app.call('refreshCard', 'a', chartCard());
    const { core } = (app.platform.window as any).kaw.viz.extapi;
    // The class reads these flags whenever it is constructed or rendered, so the test can change
    // its behaviour after it has been registered.
    const state = { isBroken: false, isSilent: false };
    class Dots extends core.BaseChart.extend() {
      constructor() {
        super();
        if (state.isBroken) {
          throw new Error('broken');
        }
      }

      render() {
        // The radius of each circle is the row's sales, so ROWS must give the radii 40 and 20.
        const dots = this.data().map(({ Sales }: { Sales: number }) => `<circle r="${Sales}"/>`);
        this.container().innerHTML = dots.join('');
        if (!state.isSilent) {
          this.dispatchEvent('initialized');
        }
      }
    }
    const id = 'outside/dots';
    const bindingDefinition = [
      { id: 'categoryAxis', type: 'Dimension', min: 1, max: 1 },
      { id: 'valueAxis', type: 'Measure', min: 1, max: 1 },
    ];
    Object.assign(Dots.metadata, { id, dataType: 'csv', bindingDefinition });
    core.registerBundle({ id, components: [{ id, provide: 'kaw.viz.impls.ext', instance: Dots }] });

    await app.call('refreshCard', 'a', chartCard({ chartType: id }));
    const svg = await picture();
    expect(all(svg, 'circle').map((dot) => dot.getAttribute('r'))).toEqual(['40', '20']);
    // render() writes nothing but circles. The size and the background of the picture are
    // therefore added outside the chart type.
    expect([sizeOf(svg), logged]).toEqual(['400x300', []]);
    expect(groundOf(svg)).toContain(light.kawUiChartBackgroundColor);
    expect(groundOf(await picture('dark'))).toContain(dark.kawUiChartBackgroundColor);

    state.isSilent = true;
    await app.call('generateSvg', 'a', 400, 300, 'light', 'silent');
    // Without the event 'initialized' a chart counts as unfinished. The error comes once the full
    // 30000 ms have passed on the app's clock.
    await app.platform.clock.advance(30_000);
    expect(app.received('errorSVG')).toMatchObject([
      { key: 'silent', message: 'Failed to render SVG: No chart within 30000 ms' },
    ]);

    state.isBroken = true;
    await expect(app.imageOf('a', [400, 300])).rejects.toThrow('does not fit this version');
  });

  it("lays the scheme, the app's styles and the card's properties over each other", async () => {
    await app.call('refreshCard', 'a', chartCard());
    // One style has a colour and the other is empty. The first replaces the theme's value, while
    // the empty one leaves the theme's background in place.
    const styles = { kawUiChartPaletteQualitativeHue1: '#010203', kawUiChartBackgroundColor: '' };

    // A scheme that isn't known, here 'sepia', gets the light theme.
    for (const [scheme, theme] of [
      ['light', light],
      ['dark', dark],
      ['sepia', light],
    ] as const) {
      const svg = await picture(scheme);
      expect(groundOf(svg)).toContain(theme.kawUiChartBackgroundColor);
      expect(fillsOf(svg)[0]).toBe(theme.kawUiChartPaletteQualitativeHue1);
    }
    const styled = await picture('dark', styles);
    expect(groundOf(styled)).toContain(dark.kawUiChartBackgroundColor);
    expect(fillsOf(styled)[0]).toBe('#010203');

    // The palette names a theme parameter instead of a colour. It wins over the app's style for
    // the first hue, and its value comes from the dark theme.
    const plotArea = { colorPalette: ['kawUiChartPaletteSemanticBad'] };
    await app.call('refreshCard', 'a', chartCard({ chartProperties: { plotArea } }));
    expect(fillsOf(await picture('dark', styles))[0]).toBe(dark.kawUiChartPaletteSemanticBad);
  });

  // A rem is 16 pixels, and 12pt are 12 * 96 / 72 = 16 pixels. A bare number counts as pixels, and
  // a keyword such as 'large' ends up at 12px.
  it.each([
    ['1rem', '16px'],
    ['12pt', '16px'],
    [14, '14px'],
    ['large', '12px'],
  ])('lays texts out by a font size of %s', async (fontSize, expected) => {
    const style = { fontSize };
    const chartProperties = { valueAxis: { label: { style } }, legend: { label: { style } } };
    await app.call('refreshCard', 'a', chartCard({ chartProperties }));

    const svg = await picture();
    const labels = all(svg, '.v-m-legend .v-content, .viz-axis-label');
    // A set with one member means that the labels of legend and axes all have the expected size.
    expect(new Set(labels.map((label) => label.getAttribute('font-size')))).toEqual(
      new Set([expected]),
    );
    expect(svg.outerHTML).not.toContain('NaN');
  });

  it("goes by the app's standing styles in lists of parameters, and where a request has none", async () => {
    const { get } = app.platform.window.kaw.ui.requireSync('kaw/ui/core/theming/Parameters');
    const name = 'kawUiChartBackgroundColor';
    Object.assign(app.platform.customStyles, { [name]: '#fafafa', kawUiChartAxisColor: '' });
    await app.call('refreshCard', 'a', chartCard());

    expect(groundOf(await picture())).toContain('#fafafa');
    // Asked for a single name, get() returns the theme's value; asked for a list, it puts the
    // app's style first. An empty style gives way to the theme in the list too.
    expect(get({ name })).toBe(light[name]);
    expect(get({ name: [name, 'kawUiChartAxisColor'] })).toEqual({
      [name]: '#fafafa',
      kawUiChartAxisColor: light.kawUiChartAxisColor,
    });
  });

  it('answers each key once, in order and at its own size, whatever fails before it', async () => {
    await app.call('refreshCard', 'a', chartCard());
    // The second A and the second B have sizes that would work, yet neither gets an answer,
    // because their keys are already taken. That holds for A although its first request fails. The
    // widths 0 and 1e9 are refused without holding up the requests behind them.
    ask('A', 0, 180);
    ask('B', 320, 180);
    ask('A', 100, 100);
    ask('C', 800, 500);
    ask('B', 100, 100);
    ask('D', 1e9, 180);
    await app.platform.flush();

    expect(answers()).toEqual([
      "A: Failed to render SVG: An image can't be 0 by 180 pixels",
      'B: 320x180',
      'C: 800x500',
      "D: Failed to render SVG: An image can't be 1000000000 by 180 pixels",
    ]);
  });

  it('writes its numbers in a language that was chosen while there was no chart', async () => {
    serve([{ region: 'North', sales: 4000 }]);
    await app.call('refreshCard', 'a', chartCard());
    expect(textsOf(await picture())).toContain('2,000');

    // The language changes while no card is loaded, so no chart is there to notice it. The next
    // chart has to pick it up when it is created.
    await app.call('destroyCard', 'a');
    app.platform.window.kaw.ui.requireSync('kaw/base/i18n/Localization').setLanguage('de');
    await app.call('refreshCard', 'a', chartCard());
    expect(textsOf(await picture())).toContain('2.000');
  });

  it('computes its values from each row, however many there are', async () => {
    const rows = Array.from({ length: 120 }, (_, at) => ({
      region: at,
      sales: 2 * at + 2,
      cost: at,
    }));
    // Sales less cost is (2 * at + 2) - at = at + 2. Row 118 thus gives 120 and row 58 gives 60, a
    // ratio of 2 between their bars.
    const measures = [{ name: 'Sales', value: '{= ${sales} - ${cost} }' }];
    serve(rows);
    await app.call('refreshCard', 'a', chartCard({ measures }));

    const heights = all(await picture(), '.v-datapoint rect').map((bar) =>
      bar.getAttribute('height'),
    );
    expect(heights).toHaveLength(120);
    expect(Number(heights[118]) / Number(heights[58])).toBeCloseTo(2, 1);
  });

  // Two of the three rows are for North. A column chart has one place per region and warns of the
  // row left over, while a scatter chart places points by two measures and can show all three.
  it.each([
    ['Column', 2, [expect.stringContaining('1 of 3 rows')]],
    ['scatter', 3, []],
  ])(
    'a %s chart of three rows shows %i points, and warns of the others',
    async (type, shown, told) => {
      const uid = type === 'scatter' ? 'color' : 'categoryAxis';
      const measures = ['sales', 'cost'].map((value) => ({ name: value, value: `{${value}}` }));
      const feeds = [
        { uid, type: 'Dimension', values: ['Region'] },
        { uid: 'valueAxis', type: 'Measure', values: ['sales'] },
        ...(type === 'scatter' ? [{ uid: 'valueAxis2', type: 'Measure', values: ['cost'] }] : []),
      ];
      serve([...ROWS, { region: 'North', sales: 7, cost: 1 }]);
      await app.call('setLogLevel', 'WARN');
      await app.call('refreshCard', 'a', chartCard({ chartType: type, measures, feeds }));
      expect([all(await picture(), '.v-datapoint').length, logged]).toEqual([shown, told]);
    },
  );

  // The first case has one row more than the limit of 20000. The second has just 150 rows, but its
  // 150 regions and 150 teams make 150 * 150 = 22500 combinations, which are too many as well.
  it.each([
    ['its points', 20_001, {}],
    [
      'the series of members that never meet',
      150,
      {
        chartType: 'scatter',
        dimensions: ['region', 'team'].map((name) => ({ name, value: `{${name}}` })),
        measures: ['sales', 'cost'].map((name) => ({ name, value: `{${name}}` })),
        feeds: [
          { uid: 'color', type: 'Dimension', values: ['region'] },
          { uid: 'shape', type: 'Dimension', values: ['team'] },
          { uid: 'valueAxis', type: 'Measure', values: ['sales'] },
          { uid: 'valueAxis2', type: 'Measure', values: ['cost'] },
        ],
      },
    ],
  ])(
    'refuses a picture where %s are too many for a phone, and draws the next',
    async (_, count, content) => {
      const rowOf = (number: number) => ({
        region: `R${number}`,
        team: `T${number}`,
        sales: number,
      });
      serve(Array.from({ length: count }, (_, row) => ({ ...rowOf(row), cost: row })));
      await app.call('refreshCard', 'a', chartCard(content));
      await app.call('generateSvg', 'a', 400, 300, 'light', 'big');
      expect(answers()).toEqual([expect.stringMatching(/^big: Failed .*20000 data points/)]);
      // Checks that the refusal was logged and empties the list at the same time.
      expect(logged.splice(0)).not.toEqual([]);

      // The fields of ROWS are spread last and win over those of rowOf(), which here merely adds
      // the team that the scatter chart needs.
      serve(ROWS.map((row, index) => ({ ...rowOf(index), ...row })));
      await app.call('refreshCard', 'a', chartCard(content));
      expect(all(await picture(), '.v-datapoint')).toHaveLength(2);
    },
  );

  it('gives well-formed XML whatever the labels hold', async () => {
    // The first label has characters that need escaping in XML, and a no-break space, whose HTML
    // entity XML doesn't know. The second has a control character and half a surrogate pair, which
    // XML doesn't allow at all. picture() parses the result and so checks that it is well-formed.
    serve([
      { region: '<a b="\u00a0&', sales: 1 },
      { region: 'x\u0001\ud83d', sales: 2 },
    ]);
    await app.call('refreshCard', 'a', chartCard());

    expect(textsOf(await picture())).toEqual(expect.arrayContaining(['<a b="\u00a0&']));
  });

  it('follows the card through rows, no rows and another type of chart', async () => {
    const card = chartCard({ chartType: '{/type}' });
    serve(ROWS, { type: 'Column' });
    await app.call('refreshCard', 'a', card);
    expect(fillsOf(await picture())).toHaveLength(2);

    // the request comes while the card still has its old content
    serve([], { type: 'Column' });
    app.platform.call('refreshCard', 'a', card);
    // Asked for right after the refresh has started, the picture must wait for the new rows and
    // report that there are none, instead of showing the two old columns.
    ask('empty');
    await app.platform.flush();
    expect(answers().at(-1)).toBe('empty: Failed to render SVG: No items available');

    serve(ROWS, { type: 'line' });
    await app.call('refreshCard', 'a', card);
    expect(all(await picture(), '.v-lines')).toHaveLength(1);
    // The element in which charts are drawn stays in the page but is empty again after the
    // picture.
    expect(app.platform.window.document.querySelector('[width="400px"]')!.children).toHaveLength(0);
  });

  it('says why there is no image of rows that come as a text', async () => {
    const headers = { 'Content-Type': 'text/plain' };
    // The body is valid JSON, but its content type says text. The card then shows a message in
    // place of its content, and a request for an image fails.
    app.platform.network.answer(API, { headers, body: JSON.stringify({ rows: ROWS }) });
    await app.call('refreshCard', 'a', chartCard());
    expect(app.manifestOf('a')).toMatchObject({
      'kaw.card': { content: { message: { details: expect.stringMatching(/in place of JSON/) } } },
    });
    await expect(app.imageOf('a', [400, 300])).rejects.toThrow('Unable to load');
  });

  it('follows what changes without new rows: the type and the measure that filters pick, and a late title', async () => {
    const card = chartCard({
      chartType: '{filters>/type/value}',
      chartProperties: { title: { text: '{head>/title}', visible: true } },
      measures: [
        { name: 'Sales', value: '{= ${filters>/of/value} === "cost" ? ${cost} : ${sales} }' },
      ],
    });
    const select = (value: string, other: string) => ({
      type: 'Select',
      value,
      items: [{ key: value }, { key: other }],
    });
    const filters = { type: select('Column', 'Line'), of: select('sales', 'cost') };
    // setTimeout() hands its third argument to resolve(), so the header's data arrives 50 ms late
    // and the title has to reach a chart whose rows are already there.
    const title = new Promise<object>((resolve) => {
      setTimeout(resolve, 50, { json: { title: 'Late' } });
    });
    app.platform.network.answer('https://api.example/head', () => title);
    const header = { data: { name: 'head', request: { url: 'https://api.example/head' } } };
    Object.assign(card['kaw.card'], { configuration: { filters }, header });
    await app.call('refreshCard', 'a', card);
    expect(textsOf(await picture())).toEqual(expect.arrayContaining(['Late', '40']));

    await app.call('setFilterValue', 'a', 'of', 'cost');
    // With cost as the measure the axis ends at 10 instead of 40. The rows are the same as before,
    // so the new expression alone has to lead to a new drawing.
    expect(textsOf(await picture())).toContain('10');
    expect(textsOf(await picture())).not.toContain('40');

    await app.call('setFilterValue', 'a', 'type', 'Line');
    expect(all(await picture(), '.v-lines')).toHaveLength(1);
  });

  it('never has the title of one filter over the rows of another', async () => {
    const region = { type: 'Select', value: 'North', items: [{ key: 'North' }, { key: 'South' }] };
    const text = 'Sales in {filters>/region/value}';
    const card = chartCard({ chartProperties: { title: { text, visible: true } } });
    const data = { request: { url: `${API}/{filters>/region/value}` } };
    Object.assign(card['kaw.card'], { configuration: { filters: { region } }, data });
    // Waits for 20 turns of the microtask queue and then asks. As it starts when South is
    // requested, the question falls into the time when the filter has changed and the rows are
    // just arriving.
    const askAsRowsArrive = async () => {
      for (let step = 0; step < 20; step++) {
        await Promise.resolve();
      }
      ask('early');
    };
    app.platform.network.answer(`${API}/North`, { json: { rows: [ROWS[0]] } });
    app.platform.network.answer(`${API}/South`, () => {
      askAsRowsArrive();
      return { json: { rows: [ROWS[1]] } };
    });
    await app.call('refreshCard', 'a', card);
    await app.call('setFilterValue', 'a', 'region', 'South');

    // The first picture sent is the one to check, since a mixture of the new title and the old
    // rows would show there.
    const [{ svg }] = app.received('updatedSVG');
    expect(textsOf(parse(svg))).toEqual(expect.arrayContaining(['Sales in South', 'South']));
  });

  it.each([
    ['refreshCard', [chartCard()]],
    ['performAction', ['/kaw.card/nothing']],
    ['hideMessage', []],
  ])('has a picture when %s comes at any moment of the drawing', async (operation, given) => {
    await app.call('refreshCard', 'a', chartCard());

    // The operation starts after 0, 2, 4 and up to 10 microtasks, and so meets the drawing at
    // different stages. After the round with 4 steps, the third, there must be exactly three
    // pictures, each with both columns.
    for (let steps = 0; steps < 12; steps += 2) {
      ask(`after ${steps}`);
      for (let step = 0; step < steps; step++) {
        await Promise.resolve();
      }
      await app.call(operation, 'a', ...given);
      expect(app.received('updatedSVG')).toHaveLength(steps / 2 + 1);
      expect(fillsOf(parse(app.received('updatedSVG').at(-1)!.svg))).toHaveLength(2);
    }
  });

  // In the last case the feeds still name Sales, but the card has no such measure any more.
  it.each([
    [
      'another type of card',
      { 'kaw.card': { type: 'List', content: { item: {} } } },
      /^Missing or/,
    ],
    ['no chart type', chartCard({ chartType: undefined }), /no chart$/],
    ['an unknown chart type', chartCard({ chartType: 'Spiral' }), /no chart type "Spiral"/],
    ['feeds of other columns', chartCard({ measures: [{ name: 'X', value: 1 }] }), /\[50005\]/],
  ])('fails for %s', async (_, manifest, message) => {
    await app.call('refreshCard', 'a', manifest);
    ask('A');
    await app.platform.flush();

    expect(app.received('errorSVG')).toEqual([
      { cardId: 'a', key: 'A', message: expect.stringMatching(message), isWidget: false },
    ]);
  });

  it('takes the deprecated keys, and has no answers for a card that is gone', async () => {
    const old = { measureAxis: 'valueAxis', dimensionAxis: 'categoryAxis', title: { text: 'Old' } };
    // Without feeds, the older keys for the axes decide what goes where.
    await app.call('refreshCard', 'a', chartCard({ ...old, feeds: undefined }));
    expect(textsOf(await picture())).toEqual(expect.arrayContaining(['Old', 'North']));

    ask('A');
    ask('B');
    await app.call('destroyCard', 'a');
    // The one answer is the picture taken above. The requests A and B were still open when the
    // card was destroyed, and they get neither a picture nor an error.
    expect(answers()).toHaveLength(1);
    expect(app.platform.window.document.querySelector('svg.v-m-root')).toBeNull();
  });
});
