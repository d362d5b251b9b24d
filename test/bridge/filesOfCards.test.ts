/*
 * Pins down which runtime files the example cards load, and what happens when one of them is not
 * to be had. The first test clears the request log after the start, shows an example and compares
 * the files it asked for with the table. The second lets a file fail once, expects a message in
 * the card, then serves the real file from the build and expects the card to recover in the same
 * app.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { findExamples } from '../../tools/run/cardSources.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

const CARD = ['kaw/f/messagebundle_en', 'kaw/ui/integration/messagebundle_en'];
const CORE = 'kaw/ui/core/messagebundle_en';
const CONTROLS = 'kaw/m/messagebundle_en';
const THEME = 'kaw/ui/core/themes/kaw_pellam/library-parameters';
const CHART = [...CARD, THEME, 'kaw/viz/library-preload'];
/** What forms, calendars and components stand on. */
const PAGES = 'kaw/pages/library-preload';

/**
 * The files of the runtime that each example waits for, each once; a new example takes a line. A longer
 * list makes a slower card.
 */
const filesOfExamples: Record<string, string[]> = {
  adaptive: [...CARD, 'kaw/ui/integration/thirdparty/library-preload'],
  calendar: [...CARD, CORE, 'kaw/ui/unified/messagebundle_en', PAGES],
  column: CHART,
  component: [...CARD, THEME, PAGES],
  donut: CHART,
  'filtered-list': [...CARD, CONTROLS],
  form: [...CARD, CORE, CONTROLS, PAGES],
  insight: CARD,
  list: [...CARD, CONTROLS],
  orders: [
    ...CARD,
    THEME,
    CONTROLS,
    PAGES,
    'kaw/ui/model/odata/v4/library-preload',
    'kaw/viz/library-preload',
    'kaw/viz/pages/library-preload',
  ],
  stock: [...CARD, THEME, PAGES, 'kaw/ui/model/odata/v2/library-preload'],
  table: CARD,
  timeline: [...CARD, 'kaw/suite/ui/commons/library-preload'],
  'web-page': CARD,
};

it.each(findExamples())('the example $id asks for no more files than it needs', async ({ id }) => {
  const { app } = await startApp(dist, 'android');
  const { requests } = app.platform.network;
  // The requests of the start itself are dropped, so that the list holds what the card adds.
  requests.length = 0;

  await app.call('refreshCard', id, `https://files.example/${id}/manifest.json`);
  if (app.manifestOf(id)?.['kaw.card'].type === 'Analytical') {
    await app.imageOf(id, [600, 400], 'light');
  }
  // Keeps the path below resources without its ending: resources/kaw/m/messagebundle_en.properties
  // gives kaw/m/messagebundle_en. Requests for manifests and data do not match and add nothing.
  const files = requests.flatMap(({ url }) => url.match(/\/resources\/(.*)\.\w+$/)?.[1] ?? []);
  // Sorting makes the order irrelevant, but a file that is asked for twice still fails the
  // comparison.
  expect(files.toSorted()).toEqual(filesOfExamples[id]?.toSorted());
  // nobody stands still for a script while a card is built
  expect(requests.filter(({ url, isSync }) => isSync && url.endsWith('.js'))).toEqual([]);
});

it.each([
  ['timeline', 'kaw/suite/ui/commons/library-preload', 'not available'],
  ['calendar', PAGES, 'failed to load'],
  ['component', PAGES, 'failed to load'],
  ['form', PAGES, 'failed to load'],
])('the next %s asks again for a file that could not be had', async (id, path, reason) => {
  const { app } = await startApp(dist, 'android');
  const url = `https://cards.example/resources/${path}.js`;
  const show = async () => {
    await app.call('refreshCard', 'a', `https://files.example/${id}/manifest.json`);
    return app.manifestOf('a')!['kaw.card'].content;
  };

  // A failed load must not be remembered: the second showing has to send the request again to get
  // the file that is served by then.
  app.platform.network.answer(url, { status: 503 });
  expect(JSON.stringify((await show()).message)).toContain(reason);
  app.platform.network.answer(url, readFileSync(join(dist, `resources/${path}.js`), 'utf8'));
  expect((await show()).message).toBeUndefined();
});
