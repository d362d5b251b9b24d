/** A card with a title and rows of two texts: ours, and that of adaptivecards in the same document. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Platform } from '../../../platform/index.ts';
import type { NativeApp } from '../../NativeApp.ts';
import { type Side, timed } from './compare.ts';
import { expectRows, manifestOf, rowSource } from './rows.ts';

/** The peer's files for browsers, in their order. */
const PEER_SCRIPTS = [
  'adaptive-expressions/lib/browser.js',
  'adaptivecards-templating/dist/adaptivecards-templating.min.js',
  'adaptivecards/dist/adaptivecards.min.js',
];

const textBlock = (text: string) => ({ type: 'TextBlock', text });
const PEER_TEMPLATE = {
  type: 'AdaptiveCard',
  version: '1.5',
  body: [
    textBlock('Sales'),
    { type: 'Container', $data: '${rows}', items: ['${name}', '${value} EUR'].map(textBlock) },
  ],
};

/** From `refreshCard` to "updatedManifest". */
export function listCard(app: NativeApp, length: number): Side {
  const nextRows = rowSource(length);
  return async () => {
    const rows = nextRows();
    const manifest = manifestOf('List', rows, {
      item: { title: '{name}', description: '{value} EUR' },
    });

    const [time] = await timed(() => app.call('refreshCard', `list${length}`, manifest));
    expectRows(app.received('updatedManifest').at(-1)?.manifest, rows);
    app.platform.events.length = 0;
    return time;
  };
}

export function readPeerScripts(): string[] {
  const packages = join(import.meta.dirname, '../../../node_modules');
  return PEER_SCRIPTS.map((path) => readFileSync(join(packages, path), 'utf8'));
}

/** From the texts of template and data, as they come from a server, to the card in the document. */
export function peerListCard(
  platform: Platform,
  length: number,
  scripts = readPeerScripts(),
): Side {
  for (const script of scripts) {
    platform.run(script);
  }
  const { document } = platform.window;
  const [ACData, AdaptiveCards] = ['ACData', 'AdaptiveCards'].map((name) =>
    Reflect.get(platform.window, name),
  );
  const area = document.body.appendChild(document.createElement('div'));
  // the texts are plain, so the peer is spared a reader of markdown
  AdaptiveCards.AdaptiveCard.onProcessMarkdown = () => {};

  const nextRows = rowSource(length);
  return async () => {
    const rows = nextRows();
    const [template, data] = [PEER_TEMPLATE, { rows }].map((value) => JSON.stringify(value));

    const [time] = await timed(() => {
      const card = new AdaptiveCards.AdaptiveCard();
      card.parse(new ACData.Template(JSON.parse(template)).expand({ $root: JSON.parse(data) }));
      area.replaceChildren(card.render());
    });
    expectRows(area.textContent, rows);
    return time;
  };
}
