/** Every chart type as the app's user sees it: the image of an analytical card, from the built files. */
import { Console } from 'node:console';
import { Writable } from 'node:stream';
import { afterAll, beforeAll, expect, it } from 'vitest';
import chartTypes from '../../src/kaw/viz/chart/metadata/chartTypes.ts';
import { NativeApp } from '../../tools/NativeApp.ts';
import { SAMPLES, sampleCard } from '../../tools/sheet/sampleCards.ts';
import { startBuilt } from '../../tools/startBuilt.ts';
import { useBuild } from '../support/built.ts';
import { textFaults } from '../support/chartTexts.ts';

type Size = [width: number, height: number];

const SMALL: Size = [320, 180];
const LARGE: Size = [800, 500];
const TYPES = [...chartTypes.keys()].map((id) => id.replace('info/', ''));
const LABELLED = { chartProperties: { plotArea: { dataLabel: { visible: true } } } };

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
const logged: string[] = [];
let app: NativeApp;

beforeAll(async () => {
  const log = new Writable({
    write: (entry, _, done) => done(void logged.push(String(entry))),
  });
  app = new NativeApp(
    startBuilt(dist, 'android', { time: 'controlled', console: new Console(log) }),
  );
  await app.platform.flush();
});
afterAll(() => app.platform.close());

const all = (svg: Element, selector: string) => Array.from(svg.querySelectorAll(selector));

async function pictureOf(card: object, size: Size, scheme?: string): Promise<Element> {
  await app.call('refreshCard', 'a', card);
  const text = await app.imageOf('a', size, scheme);
  return new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
}

it.each(TYPES)('%s gives a sound picture of any data', { timeout: 60_000 }, async (type) => {
  const faults: string[] = [];

  for (const [data, size, scheme] of CASES) {
    const svg = await pictureOf(sampleCard(type, SAMPLES[data], LABELLED), size, scheme);
    faults.push(...faultsOf(svg, size).map((fault) => `${data}, ${size.join('x')}: ${fault}`));
  }
  expect([...faults, ...logged.splice(0)]).toEqual([]);

  await expect(pictureOf(sampleCard(type, SAMPLES.none), SMALL)).rejects.toThrow('No items');
  logged.length = 0;
});

function faultsOf(svg: Element, size: Size): string[] {
  if (svg.namespaceURI !== 'http://www.w3.org/2000/svg') {
    return [`it does not parse: ${svg.textContent}`];
  }
  const markup = svg.outerHTML;
  const ids = new Set(all(svg, '[id]').map(({ id }) => id));
  const references = Array.from(markup.matchAll(/url\(([^)]*)\)/g), ([, target]) => target);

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
  const line = text.querySelector('tspan') ?? text;
  return ['fill', 'font-family', 'font-size']
    .filter((name) => text.textContent && !line.closest(`[${name}], [style*="${name}:"]`))
    .map((name) => `"${text.textContent}" has no ${name}`);
}
