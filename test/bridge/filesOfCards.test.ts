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

/**
 * The files of the runtime that each example waits for, each once; a new example takes a line. A longer
 * list makes a slower card.
 */
const filesOfExamples: Record<string, string[]> = {
  adaptive: [...CARD, 'kaw/ui/integration/thirdparty/library-preload'],
  calendar: [...CARD, CORE, 'kaw/ui/unified/messagebundle_en'],
  column: CHART,
  component: [...CARD, THEME],
  donut: CHART,
  'filtered-list': [...CARD, CONTROLS],
  form: [...CARD, CORE, CONTROLS],
  insight: CARD,
  list: [...CARD, CONTROLS],
  orders: [
    ...CARD,
    THEME,
    CONTROLS,
    'kaw/ui/model/odata/v4/library-preload',
    'kaw/viz/library-preload',
  ],
  stock: [...CARD, THEME, 'kaw/ui/model/odata/v2/library-preload'],
  table: CARD,
  timeline: [...CARD, 'kaw/suite/ui/commons/library-preload'],
  'web-page': CARD,
};

it.each(findExamples())('the example $id asks for no more files than it needs', async ({ id }) => {
  const { app } = await startApp(dist, 'android');
  const { requests } = app.platform.network;
  requests.length = 0;

  await app.call('refreshCard', id, `https://files.example/${id}/manifest.json`);
  if (app.manifestOf(id)?.['kaw.card'].type === 'Analytical') {
    await app.imageOf(id, [600, 400], 'light');
  }
  const files = requests.flatMap(({ url }) => url.match(/\/resources\/(.*)\.\w+$/)?.[1] ?? []);
  expect(files.toSorted()).toEqual(filesOfExamples[id]?.toSorted());
});

it('asks again for a file that could not be had, with the next card that needs it', async () => {
  const { app } = await startApp(dist, 'android');
  const url = 'https://cards.example/resources/kaw/suite/ui/commons/library-preload.js';
  const file = join(dist, 'resources/kaw/suite/ui/commons/library-preload.js');
  const show = async () => {
    await app.call('refreshCard', 'a', 'https://files.example/timeline/manifest.json');
    return app.manifestOf('a')!['kaw.card'].content;
  };

  app.platform.network.answer(url, { status: 503 });
  expect((await show()).message.details).toContain('not available');
  app.platform.network.answer(url, readFileSync(file, 'utf8'));
  expect((await show()).items).toHaveLength(3);
});
