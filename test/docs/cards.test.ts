/** What docs/cards.md says is so. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { drawings } from '../../tools/icons/icons.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const page = readFileSync(join(import.meta.dirname, '../../docs/cards.md'), 'utf8');

it('its extension serves its manifest', async () => {
  const [, chapter] = page.split('## An extension');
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
  expect([svg.match(/<circle r="\d+"/g), logged]).toEqual([['<circle r="7"', '<circle r="9"'], []]);
});

it('lists the icons that there are', () => {
  const [, list] = /\*\*Icons\*\*.* There are (.*)\./.exec(page)!;
  const names = Object.keys(drawings).filter((name) => !name.includes('/'));
  expect(list.split(', ')).toEqual(names.sort().map((name) => `\`${name}\``));
});
