/** What the pages about cards and their forms say is so. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { drawings } from '../../tools/icons/icons.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

/**
 * Runs the examples of the documentation against the built app, so that a page which no longer
 * fits the code fails here. The Markdown is read once, regular expressions cut the code blocks out
 * of it, and the app gets them as answers of its simulated network. A card is then refreshed from
 * its manifest, and the resulting manifest, requests or image are checked.
 */
const dist = useBuild();
const [page, forms] = ['cards', 'forms'].map((name) =>
  readFileSync(join(import.meta.dirname, `../../docs/${name}.md`), 'utf8'),
);

it('its extension serves its manifest', async () => {
  const [, chapter] = page.split('## An extension');
  // Takes the first block of each language behind the heading, so another example put before them
  // there would be tested instead. The s flag lets the match run over lines, and the lazy group
  // stops at the first closing fence.
  const [script, manifest] = ['js', 'json'].map(
    (language) => new RegExp(`\`\`\`${language}\\n(.*?)\`\`\``, 's').exec(chapter)![1],
  );
  const { app } = await startApp(dist, PLATFORMS[0]);
  app.platform.network.answer('https://my.example/Extension.js', script);
  app.platform.network.answer('https://my.example/manifest.json', manifest);
  await app.call('refreshCard', 'a', 'https://my.example/manifest.json');

  const { groups } = app.manifestOf('a')!['kaw.card'].content;
  expect(groups[0].items[0].title).toBe('Alder & Finch, North!');
});

it('its own messages for a form leave it to the card to renew an expired token', async () => {
  // The example is a bare method, found by its first words; it becomes the body of the extension
  // class below.
  const [, method] = /```js\n(async fetch.*?)```/s.exec(forms)!;
  const { app } = await startApp(dist, PLATFORMS[0]);
  const used: unknown[] = [];
  // The token is the number of tokens used so far. The first request gets 0, its POST is refused
  // with 403, the next HEAD gives 1, and that POST succeeds.
  app.platform.network.answerAll({
    'https://my.example/Extension.js': `kaw.ui.define(['kaw/ui/integration/Extension'],
      (Extension) => Extension.extend('my.orders.Extension', { ${method} }));`,
    'HEAD https://my.example/token': () => ({ headers: { 'X-CSRF-Token': `${used.length}` } }),
    'POST https://my.example/orders': ({ headers }) => {
      const token = headers['x-csrf-token'];
      used.push(token);
      return token === '0'
        ? { status: 403, headers: { 'X-CSRF-Token': 'Required' }, body: 'The token has expired' }
        : { json: { id: 7 } };
    },
    'https://my.example/manifest.json': {
      json: {
        'kaw.app': { id: 'my.orders', type: 'card' },
        'kaw.card': {
          type: 'Object',
          extension: './Extension',
          configuration: {
            csrfTokens: { shop: { data: { request: { url: 'token', method: 'HEAD' } } } },
            actionHandlers: {
              submit: { url: 'orders', headers: { 'X-CSRF-Token': '{{csrfTokens.shop}}' } },
            },
          },
          content: { groups: [{ items: [{ id: 'note', type: 'Input', value: 'Milk' }] }] },
          footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
        },
      },
    },
  });
  await app.call('refreshCard', 'a', 'https://my.example/manifest.json');
  await app.call('performAction', 'a', '/kaw.card/footer/actionsStrip/0');

  // Exactly two attempts: had the example's own handling of errors kept the refusal from the card,
  // only 0 would have been sent.
  expect(used).toEqual(['0', '1']);
  expect(app.manifestOf('a')!['kaw.card'].messageStrip).toMatchObject({ text: 'Saved' });
});

it.each(PLATFORMS)('its chart type is drawn, and is the first to be drawn, on %s', async (name) => {
  const [, chart] = /comes with the extension, too.*?```js\n(.*?)```/s.exec(page)!;
  const script = `kaw.ui.define(['kaw/ui/integration/Extension'], (Extension) => {
    ${chart}
    return Extension.extend('my.orders.Extension', {});
  });`;
  const content = {
    chartType: 'my.orders.dots',
    dimensions: [{ name: 'City', value: '{city}' }],
    measures: [{ name: 'Amount', value: '{amount}' }],
    feeds: [
      { uid: 'categoryAxis', type: 'Dimension', values: ['City'] },
      { uid: 'valueAxis', type: 'Measure', values: ['Amount'] },
    ],
  };
  const json = [
    { city: 'Oslo', amount: 7 },
    { city: 'Rome', amount: 9 },
  ];
  const { app, logged } = await startApp(dist, name);
  app.platform.network.answerAll({
    'https://my.example/Extension.js': script,
    'https://my.example/manifest.json': {
      json: {
        'kaw.app': { id: 'my.orders', type: 'card' },
        'kaw.card': { type: 'Analytical', extension: './Extension', data: { json }, content },
      },
    },
  });
  await app.call('refreshCard', 'a', 'https://my.example/manifest.json');

  const svg = await app.imageOf('a', [400, 300]);
  // The radius of each circle is the amount, 7 for Oslo and 9 for Rome. The log is compared along
  // with them, so a failure also shows what was reported.
  expect([svg.match(/<circle r="\d+"/g), logged]).toEqual([['<circle r="7"', '<circle r="9"'], []]);
});

it('lists the icons that there are', () => {
  const [, list] = /\*\*Icons\*\*.* There are (.*)\./.exec(page)!;
  // Names with a slash are left out of the list. The page has to name the others in sorted order,
  // each in backticks, so a missing, extra or misplaced icon fails.
  const names = Object.keys(drawings).filter((name) => !name.includes('/'));
  expect(list.split(', ')).toEqual(names.sort().map((name) => `\`${name}\``));
});
