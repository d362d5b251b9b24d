/** Every chart type as the app's user sees it: the image of an analytical card, from the built files. */
import { Console } from 'node:console';
import { Writable } from 'node:stream';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { Color } from '../../src/kaw/base/color/Color.ts';
import light from '../../src/kaw/ui/core/themes/kaw_pellam/library-parameters.json';
import dark from '../../src/kaw/ui/core/themes/kaw_pellam_dark/library-parameters.json';
import chartTypes from '../../src/kaw/viz/chart/metadata/chartTypes.ts';
import { NativeApp } from '../../tools/NativeApp.ts';
import { SAMPLES, sampleCard } from '../../tools/sheet/sampleCards.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';
import { textFaults } from '../support/chartTexts.ts';

type Size = [width: number, height: number];

const SMALL: Size = [320, 180];
const LARGE: Size = [800, 500];
/**
 * The map's keys carry an 'info/' prefix which the cards' chart type does without. The stripped
 * names also become the titles of the tests.
 */
const TYPES = [...chartTypes.keys()].map((id) => id.replace('info/', ''));
const LABELLED = { chartProperties: { plotArea: { dataLabel: { visible: true } } } };

/**
 * Each chart type is drawn eight times, not in every mix of data, size and scheme. The sample
 * 'none' is left out because it must be refused instead of drawn.
 */
const CASES: [keyof typeof SAMPLES, Size, scheme: string][] = [
  ['ordinary', SMALL, 'light'],
  ['ordinary', LARGE, 'dark'],
  ['long', SMALL, 'dark'],
  ['many', SMALL, 'light'],
  ['one', SMALL, 'light'],
  ['negative', LARGE, 'light'],
  ['missing', SMALL, 'light'],
  ['equal', SMALL, 'light'],
];

const dist = useBuild();
/**
 * Shared by all tests of the file: whatever the app writes to its console lands here. Each test of
 * a type has to leave it empty, or its messages would count against the next type.
 */
const logged: string[] = [];
let app: NativeApp;

beforeAll(async () => {
  // A truthy argument to done would be taken for an error, and push returns the new length, so
  // void turns that into undefined.
  const log = new Writable({
    write: (entry, _, done) => done(void logged.push(String(entry))),
  });
  // in the west, where midnight in universal time belongs to the day before
  const query = '?kaw-ui-timezone=America/Los_Angeles';
  app = new NativeApp(
    startBuilt(dist, 'android', { query, time: 'controlled', console: new Console(log) }),
  );
  await app.platform.flush();
});
afterAll(() => app.platform.close());

const all = (svg: Element, selector: string) => Array.from(svg.querySelectorAll(selector));

/**
 * Every picture is of the same card 'a', refreshed in place, so calls must follow one another and
 * never overlap. A refusal by the app rejects the promise. Broken markup does not throw here: the
 * parser answers with an error document, which faultsOf recognises.
 */
async function pictureOf(card: object, size: Size, scheme?: string): Promise<Element> {
  await app.call('refreshCard', 'a', card);
  const text = await app.imageOf('a', size, scheme);
  return new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
}

it.each(TYPES)('%s gives a sound picture of any data', async (type) => {
  const faults: string[] = [];

  for (const [data, size, scheme] of CASES) {
    const svg = await pictureOf(sampleCard(type, SAMPLES[data], LABELLED), size, scheme);
    // The faults of all eight cases are gathered before anything is asserted, each with its
    // origin, as in "many, 320x180: it has no marks".
    faults.push(...faultsOf(svg, size).map((fault) => `${data}, ${size.join('x')}: ${fault}`));
  }
  // The splice empties the log while handing its entries to the comparison, so a logged message
  // fails the test just as a fault in the picture does.
  expect([...faults, ...logged.splice(0)]).toEqual([]);

  await expect(pictureOf(sampleCard(type, SAMPLES.none), SMALL)).rejects.toThrow('No items');
  // The refused card may have logged its error, which is expected and must not reach the next
  // type.
  logged.length = 0;
});

it.each(['column', 'horizontal_line', 'timeseries_line', 'timeseries_column'])(
  '%s shows all its data, though the card is interactive and has a window',
  async (type) => {
    const chartProperties = { plotArea: { window: { start: 'firstDataPoint', end: null } } };
    const interactive = { actionableArea: 'Chart', actions: [{ type: 'Custom' }], chartProperties };
    // Lists the position of each mark in document order, so equal lists mean the same number of
    // marks in the same places.
    const marksOf = async (content?: object) =>
      all(await pictureOf(sampleCard(type, SAMPLES.many, content), LARGE), '.v-datapoint').map(
        (mark) => mark.getAttribute('transform'),
      );

    // The first await ends before the second card is sent, which matters because both are drawn as
    // card 'a'.
    expect(await marksOf(interactive)).toEqual(await marksOf());
  },
);

it.each([
  ['years', ['2021-01-01', '2022-01-01', '2023-01-01'], '2023'],
  ['quarters', ['2024-01-01', '2024-04-01', '2024-07-01'], 'Q3'],
  ['ends of months', ['2024-01-31', '2024-02-29', '2024-03-31'], 'Feb'],
  ['weeks', ['2024-01-08', '2024-01-15', '2024-01-22'], '3'],
  ['days', ['2024-01-08', '2024-01-09', '2024-01-10'], '10'],
  ['hours', ['2024-01-08T09:00', '2024-01-08T10:00', '2024-01-08T11:00'], '10:00'],
  ['half hours', ['2024-01-08T09:30', '2024-01-08T10:00', '2024-01-08T10:30'], '10:00'],
])('gives each of three %s a wide column', async (_, dates, label) => {
  // Three dates with three measures each make nine bars. All values are equal, so the bars differ
  // only in date and measure.
  const json = dates.map((date) => ({ date, Sales: 1, Cost: 1, Profit: 1 }));
  const card = sampleCard('timeseries_stacked_column', SAMPLES.none, { data: { json } });
  const svg = await pictureOf(card, LARGE);
  const widths = all(svg, '.v-datapoint rect').map((bar) => Number(bar.getAttribute('width')));

  // On a picture 800 wide, each of three dates can have at most about 266, so bars above 50 fill a
  // fair part of it. Bars sized for a finer unit of time than the data has would be far thinner.
  expect(widths.filter((width) => width > 50)).toHaveLength(9);
  expect(all(svg, '.v-m-timeAxis text').map((text) => text.textContent)).toContainEqual(
    expect.stringContaining(label),
  );
});

it.each(['line', 'scatter', 'bubble'])(
  'a timeseries_%s has each value at its minute',
  async (type) => {
    const times = ['05:10', '06:50', '07:10'];
    const json = times.map((time) => ({
      date: `2024-01-08T${time}`,
      Sales: 1,
      Cost: 1,
      Profit: 1,
    }));
    const card = sampleCard(`timeseries_${type}`, SAMPLES.none, { data: { json } });
    // One mark for each time is enough. The comparison below goes by index, so these first three
    // must be in the order of the times.
    const marks = all(await pictureOf(card, LARGE), '.v-datapoint').slice(0, times.length);
    // Takes the horizontal part of the transform: 'translate(120.5,40)' gives 120.5.
    const [first, second, third] = marks.map((mark) =>
      Number(/\(([\d.]+)/.exec(mark.getAttribute('transform')!)![1]),
    );

    // From 05:10 to 06:50 are 100 minutes and from 06:50 to 07:10 are 20, so the gaps must be as 5
    // to 1. Values moved to their full hours would give 1 to 1.
    expect((second - first) / (third - second)).toBeCloseTo(100 / 20, 1);
  },
);

it.each([
  ['light', light.kawUiChartBackgroundColor, '#ffffff'],
  ['dark', dark.kawUiChartBackgroundColor, '#000000'],
])(
  'has texts that stand out on slices and bands in the %s scheme',
  async (scheme, ground, onSlices) => {
    // Twelve names over otherwise equal data, so that the pie has twelve slices and goes well into
    // the palette.
    const twelve = { ...SAMPLES.equal, names: SAMPLES.many.names.slice(0, 12) };
    const pie = await pictureOf(sampleCard('pie', twelve), LARGE, scheme);
    const tree = await pictureOf(sampleCard('treemap', SAMPLES.ordinary), LARGE, scheme);
    const fills = (svg: Element, selector: string) =>
      all(svg, selector).map((shape) => shape.getAttribute('fill')!);
    const [band] = fills(tree, '.v-labelarea');
    const [name] = fills(tree, '.v-nonLeafDimensionLabel');

    // All twelve labels must be there and share one colour. The next check then lists each slice
    // fill that has less than 4.5 to 1 against it, the usual minimum for normal text, so a failure
    // names the colours.
    expect(fills(pie, '.v-datalabel')).toEqual(Array(12).fill(onSlices));
    expect(
      fills(pie, '.v-datapoint path').filter((fill) => contrastOf(fill, onSlices) < 4.5),
    ).toEqual([]);
    // The band must stay close to the background and yet carry a readable name, hence an upper
    // limit for one contrast and a lower limit for the other.
    expect(contrastOf(band, ground)).toBeLessThan(1.5);
    expect(contrastOf(band, name)).toBeGreaterThan(4.5);
  },
);

it.each(['light', 'dark'])(
  'tells eight members on two axes apart by their colours in the %s scheme',
  async (scheme) => {
    const eight = { ...SAMPLES.equal, names: SAMPLES.many.names.slice(0, 8) };
    const card = sampleCard('dual_column', eight, {
      dimensions: [
        { name: 'Name', value: '{name}' },
        { name: 'Team', value: '{team}' },
      ],
      feeds: [
        { uid: 'categoryAxis', type: 'Dimension', values: ['Team'] },
        { uid: 'color', type: 'Dimension', values: ['Name'] },
        { uid: 'valueAxis', type: 'Measure', values: ['Sales'] },
        { uid: 'valueAxis2', type: 'Measure', values: ['Profit'] },
      ],
    });
    const columns = all(await pictureOf(card, LARGE, scheme), '.v-datapoint rect');

    // Eight names on each of two axes need sixteen fills. If the second axis repeated the colours
    // of the first, the set would hold only eight.
    expect(new Set(columns.map((column) => column.getAttribute('fill'))).size).toBe(16);
  },
);

/**
 * Contrast ratio of two colours from their relative luminance. Channels from 0 to 255 are made
 * linear, weighted by how bright the eye sees them, and sorted, so the order of the arguments does
 * not matter. Equal colours give 1, the lowest result.
 */
function contrastOf(...colors: [string, string]): number {
  const [darker, lighter] = colors
    .map((color) => Color.parse(color).channels())
    .map((channels) => channels.map((channel) => ((channel / 255 + 0.055) / 1.055) ** 2.4))
    .map(([r, g, b]) => 0.2126 * r + 0.7152 * g + 0.0722 * b)
    .sort((a, b) => a - b);
  return (lighter + 0.05) / (darker + 0.05);
}

function faultsOf(svg: Element, size: Size): string[] {
  // Text that is not well-formed yields a root outside the SVG namespace, with the parser's
  // message as its text. The other checks would mean nothing then, so this is the only fault
  // returned.
  if (svg.namespaceURI !== 'http://www.w3.org/2000/svg') {
    return [`it does not parse: ${svg.textContent}`];
  }
  const markup = svg.outerHTML;
  const ids = new Set(all(svg, '[id]').map(({ id }) => id));
  // Captures what stands between the brackets: 'url(#clip)' gives '#clip', which is looked up
  // among the ids without its first character.
  const references = Array.from(markup.matchAll(/url\(([^)]*)\)/g), ([, target]) => target);

  // Each part adds nothing when it finds nothing, so an empty list means that every check has
  // passed. The thirty characters before a stray NaN or an unresolved theme parameter are kept to
  // show where it stands.
  return [
    ...(svg.querySelector('.v-datapoint') ? [] : ['it has no marks']),
    ...(markup.match(/.{30}(NaN|undefined|Infinity|kawUiChart|\[object)/g) ?? []),
    ...references.filter((target) => !ids.has(target.slice(1))).map((one) => `${one} is not in it`),
    ...all(svg, 'text').flatMap(unsetStyles),
    ...textFaults(svg, size),
  ];
}

/** No style sheet reaches the picture. */
function unsetStyles(text: Element): string[] {
  // The search starts at the first tspan, if there is one, and climbs through the ancestors, so a
  // value set on a surrounding group counts as well. Texts without content are passed over.
  const line = text.querySelector('tspan') ?? text;
  return ['fill', 'font-family', 'font-size']
    .filter((name) => text.textContent && !line.closest(`[${name}], [style*="${name}:"]`))
    .map((name) => `"${text.textContent}" has no ${name}`);
}
