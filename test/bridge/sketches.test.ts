/** An image is sketched without the document. It has to be the picture that the document would give. */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import chartTypes from '../../src/kaw/viz/chart/metadata/chartTypes.ts';
import { NativeApp } from '../../tools/NativeApp.ts';
import { SAMPLES, sampleCard } from '../../tools/sheet/sampleCards.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';

const TYPES = [...chartTypes.keys()].map((id) => id.replace('info/', ''));
const titled = { title: { visible: true } };
const january = [{ dataContext: [{ Name: 'Jan' }] }];

/**
 * The title holds markup, quotes, a non-breaking space and 180 further characters, so that the
 * escaping and fitting of a long text are compared as well.
 */
const DECORATED = {
  title: { visible: true, text: `<b>"R&D"</b>\u00a0${'and more '.repeat(20)}` },
  legend: titled,
  categoryAxis: titled,
  valueAxis: titled,
  plotArea: {
    drawingEffect: 'glossy',
    dataLabel: { visible: true, showTotal: true },
    referenceLine: {
      line: { valueAxis: [{ value: 300, label: { text: 'Goal', visible: true } }] },
    },
    callout: { top: january, left: january },
    trendLine: { lines: [{ dataContext: { measureNames: 'Sales' } }] },
    highlight: { contextInfos: [{ ctx: { Name: 'Jan' } }] },
  },
};
const PATTERNED = {
  legendGroup: { layout: { position: 'bottom' } },
  legend: { isScrollable: true },
  plotArea: {
    dataLabel: { visible: true, hideWhenOverlap: false, position: 'inside' },
    dataPointStyle: {
      rules: [
        { dataContext: { Sales: { min: 0 } }, properties: { pattern: 'diagonalLightStripe' } },
      ],
      others: { properties: { color: 'red', pattern: 'noFill' } },
    },
  },
};
const CASES = [
  [SAMPLES.missing, DECORATED],
  [SAMPLES.negative, PATTERNED],
  [SAMPLES.long, {}],
] as const;

const dist = useBuild();
/**
 * One app serves all tests here, so each has to undo what it changes in the document or in a
 * prototype.
 */
let app: NativeApp;
let modules: typeof kaw.ui;

beforeAll(async () => {
  app = new NativeApp(startBuilt(dist, 'android', { time: 'controlled' }));
  modules = app.platform.window.kaw.ui;
  await app.platform.flush();
});
afterAll(() => app.platform.close());

/** Without what may differ: generated ids, and the spelling of inline styles. */
async function picture(): Promise<string[]> {
  const text = await app.imageOf('a', [480, 320]);
  const svg = new DOMParser().parseFromString(text, 'image/svg+xml');

  // Writing cssText back gives every inline style the spelling of the DOM, whichever way it was
  // written.
  for (const element of svg.querySelectorAll<SVGElement>('[style]')) {
    element.setAttribute('style', element.style.cssText);
  }
  // The id of the title gives the prefix of this run: from "v1a-7-title" comes "v1a", and then
  // both "v1a-7" and "v1a-9" turn into "id". A picture without such a title id throws here.
  const [, run] = /"(v\w+)-\w+-title"/.exec(text)!;
  const ids = new RegExp(`${run}-\\w+|(?<=data-datapoint-id=")\\d+`, 'g');
  // Cut between the tags, so that a difference shows up as single elements and not as one long
  // line.
  return svg.documentElement.outerHTML.replace(ids, 'id').split('><');
}

it.each(TYPES)('%s is the same in a sketch and in the document', async (type) => {
  for (const [sample, chartProperties] of CASES) {
    await app.call('refreshCard', 'a', sampleCard(type, sample, { chartProperties }));
    const { prototype } = modules.requireSync('kaw/viz/zt5/controls/vizFrame/FrameSettings');
    const creations = vi.spyOn(app.platform.window.document, 'createElementNS');
    const sketched = await picture();
    // That no element was created in the document shows that the picture was sketched. Without
    // this, both pictures could come from the same way of drawing and be equal for that reason
    // alone.
    expect(creations).not.toHaveBeenCalled();

    // Makes the same card draw by the document. The mocks are restored even if this picture fails,
    // as the next sample has to be sketched again.
    vi.spyOn(prototype, 'allowsSketch').mockReturnValue(false);
    const drawn = await picture().finally(() => vi.restoreAllMocks());
    expect(sketched).toEqual(drawn);
  }
});

it('runs from right to left where the document does', async () => {
  const { documentElement } = app.platform.window.document;

  await app.call('refreshCard', 'a', sampleCard('bar', SAMPLES.ordinary));
  // Set after the card is there and for the picture only, and set back in any case, because other
  // tests use the same document.
  documentElement.dir = 'rtl';
  const [root, ...parts] = await picture().finally(() => {
    documentElement.dir = 'ltr';
  });
  expect(root).toContain('direction="rtl"');
  // else "-5 °C" would stand there as "C° 5-"
  const texts = parts.filter((part) => part.startsWith('text '));
  // An empty list would pass the check below without any text having been looked at.
  expect(texts).not.toEqual([]);
  expect(texts.filter((text) => !text.includes('unicode-bidi="plaintext"'))).toEqual([]);
});

it('gives a custom renderer real elements, and keeps only the latest content for that', async () => {
  const { document } = app.platform.window;
  const markerRenderer = () => document.createElementNS('http://www.w3.org/2000/svg', 'ellipse');

  for (const sample of [SAMPLES.ordinary, SAMPLES.one]) {
    await app.call('refreshCard', 'a', sampleCard('column', sample));
    const card = modules.requireSync('kaw/bridge/cardRegistry').lookUp('a', 'test')?.card;
    const content = card?.getBaseContent();
    if (content instanceof modules.requireSync('kaw/ui/integration/cards/AnalyticalContent')) {
      content._chart?.setVizProperties({ plotArea: { markerRenderer } });
    }

    const svg = await app.imageOf('a', [480, 320]);
    expect(svg.match(/<ellipse/g)).toHaveLength(2 * sample.names.length);
    // After the second sample, the drawing of the first must be gone from the element in which the
    // real elements stand.
    expect(document.querySelector('[width="480px"]')?.children).toHaveLength(1);
  }
});
