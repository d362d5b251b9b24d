/**
 * Finds out which modules the cards run that the app draws: it shows the examples, the full cards and all
 * types of charts on a build that has every module at hand.
 */
import { Console } from 'node:console';
import { Writable } from 'node:stream';
import chartTypes from '../src/kaw/viz/chart/metadata/chartTypes.ts';
import { NativeApp } from './NativeApp.ts';
import { findExamples } from './run/cardSources.ts';
import { SAMPLES, sampleCard } from './sheet/sampleCards.ts';
import { startBuilt } from './startBuilt.ts';
import { fullCards, fullData } from './steady/fullCards.ts';

/** Small modules that manifests and the user's settings name; no sample tries them all. */
const NAMED = [
  ...['kaw/f/cards/loading', 'kaw/ui/core/date', 'kaw/ui/integration/cards/actions'],
  ...['kaw/ui/model/odata/type', 'kaw/ui/model/type'],
];

/** Types of cards, filters and fields with large controls of their own: `loadAhead` fetches those. */
const LEFT_OUT = /^(component|calendar|input|textarea|combobox|duration|daterange)$/i;

const FULL = 'https://full.example/';

/** What a chart may show beside its marks. */
const CHART = {
  chartProperties: {
    title: { visible: true, text: 'Sales' },
    legend: { visible: true },
    plotArea: { dataLabel: { visible: true } },
  },
};

/** The names of these modules; what they import is part of them. */
export async function findModulesOfCards(dist: string): Promise<string[]> {
  const examples = findExamples();
  const silence = new Console(new Writable({ write: (_entry, _encoding, done) => done() }));
  const files = Object.assign({}, ...examples.map((example) => example.files));
  const options = { files, console: silence, characterWidth: 7 };
  const app = new NativeApp(startBuilt(dist, 'android', options));
  await app.platform.flush();

  for (const { url, manifest } of examples) {
    await show(app, url, manifest);
  }
  for (const [name, section] of Object.entries(fullCards())) {
    const manifest = { 'kaw.app': { id: `full.${name}`, type: 'card' }, 'kaw.card': section };
    const data = JSON.stringify(fullData('Text'));
    await show(app, `${FULL}${name}/manifest.json`, manifest); // where its data can't be had
    app.platform.network.answer(`${FULL}${name}/data.json`, data);
    await show(app, `${FULL}${name}/manifest.json`, manifest);
  }
  for (const type of chartTypes.keys()) {
    const name = type.replace('info/', '');
    await show(app, `${FULL}${name}.json`, sampleCard(name, SAMPLES.ordinary, CHART));
  }

  const { loader, require }: typeof kaw.ui = app.platform.window.kaw.ui;
  const names = Array.from(loader._.getAllModules().keys(), (file) => file.replace(/\.js$/, ''));
  const found = names.filter((name) => isNamed(name) || require(name) !== undefined);
  app.platform.close();
  return found;
}

/** Libraries are looked up without being loaded. */
function isNamed(name: string): boolean {
  return name.endsWith('/library') || NAMED.includes(name.replace(/\/\w+$/, ''));
}

async function show(app: NativeApp, url: string, manifest: unknown): Promise<void> {
  const shown = JSON.parse(JSON.stringify(manifest), (_key, value) => {
    const isLeftOut = LEFT_OUT.test(value?.type);
    return isLeftOut ? undefined : Array.isArray(value) ? value.filter(() => true) : value;
  });
  const card = shown['kaw.card'];
  if (!card) {
    return;
  }

  app.platform.network.answer(url, JSON.stringify(shown));
  await app.call('refreshCard', 'card', url);
  if (card.type === 'Analytical') {
    await app.imageOf('card', [600, 400]).catch(() => {}); // there may be nothing to draw
  }
}
