/** What servers, the context and the user say comes out as the same text, whatever it looks like. */
import { afterEach, beforeAll, describe, expect, it } from 'vitest';
import { examples, fullSpecimens, type Specimen } from '../../tools/steady/specimens.ts';
import { WatchedApp } from '../../tools/steady/WatchedApp.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

/**
 * Two distinct words mark where a text came from: the first stands for what the source under test
 * says, the second for what is typed into the filter. The baseline is rewritten by them below, so
 * neither may stand in a specimen for another reason.
 */
const PLAIN = 'Lorem';
const TYPED = 'Ipsum';
/**
 * The texts look like bindings, placeholders and expressions, like the end of a quoted literal,
 * and like markup with a script. If one were read as code, 6*7 would show as 42, or an element
 * with the id evil would appear.
 */
const TEXTS = [
  '${rows[0].key} {/rows/0/key} {= 6*7 } {{parameters.size}} {{destinations.shop}} {{filters.row}}',
  "a' + 6*7 + ' {path: '/rows'} \\{ \\\\ $& {0} {",
  'javascript:evil("></text><img id="evil" src="x" onerror="evil()"><script id=evil></script>&amp;',
];

/** A search filter escapes double quotes, for the queries that it is made for. */
const asTyped = (text: string) => text.replaceAll('"', "'");

let app: WatchedApp;

// Vitest runs the function that is returned here once the tests of the file are done. They share
// this one app and the card id a, so a test has to leave no card behind.
beforeAll(async () => {
  app = new WatchedApp(dist, 'android');
  await app.platform.flush();
  return () => app.close();
});
afterEach(async () => {
  await app.call('destroyCard', 'a');
  app.forget();
});

/** The app's host has no context of its own. */
function giveContext(text: string): void {
  // The method is replaced on the prototype, so it answers with this text whatever key is asked
  // for, and keeps doing so until the next call of giveContext.
  const Host = app.platform.window.kaw.ui.requireSync('kaw/bridge/CardHost');
  Host.prototype.getContextValue = () => text;
}

/** The manifest of a child card holds the text escaped, and a link holds no script as its address. */
function withoutCode(this: { type?: string }, key: string, value: unknown): unknown {
  // JSON.stringify passes the object that holds the key as this, which an arrow function would not
  // get. Undefined drops the property, so the url of a link is left out while other urls are still
  // compared.
  const isLink = this.type === 'link' || this.type === 'Action.OpenUrl';
  return key === 'manifest' || (key === 'url' && isLink) ? undefined : value;
}

describe.each([
  ['a server', '/text', 'text'],
  ['the context', 'context>/text', 'context>/text'],
  ['the user', 'filters>/search/value', 'filters>/search/value'],
])('a text from %s', (_source, ...paths) => {
  /** All that leaves the runtime while the card is shown, drawn and operated. */
  async function show(index: number, text: string, typed: string) {
    const { network, openedUrls, window } = app.platform;
    // Drops what earlier showings have recorded, since the image, the child cards and the requests
    // are read below as those of this text.
    app.forget();
    giveContext(text);
    await app.call('refreshCard', 'a', app.serve(fullSpecimens(text, ...paths)[index]));
    await app.call('setFilterValue', 'a', 'search', typed);
    app.requestImage('a', 'image', [6000, 3000]);
    await app.operate('a', typed);

    const [image] = app.received('updatedSVG');
    const svg = new window.DOMParser().parseFromString(image?.svg ?? '<svg/>', 'image/svg+xml');
    const submitted = network.requests.filter(({ method }) => method === 'POST');
    const output = {
      cards: ['a', ...app.received('showCard').map(({ cardId }) => cardId)].map((id) =>
        app.manifestOf(id),
      ),
      labels: [...svg.querySelectorAll('text')].map((label) => label.textContent),
      submitted: submitted.map(({ body }) => [
        ...new URLSearchParams(Buffer.from(body!).toString()),
      ]),
    };

    // DOMParser does not throw on malformed XML but returns a document with a parsererror element,
    // so a text that breaks the drawing is found by the same selector.
    const code = '#evil, parsererror, [href^="javascript:"], [src^="javascript:"]';
    expect([window.document, svg].map((root) => root.querySelector(code)?.outerHTML)).toEqual([
      undefined,
      undefined,
    ]);
    expect(openedUrls.filter((url) => url.startsWith('javascript:'))).toEqual([]);
    expect(app.getEscapes()).toEqual([]);
    await app.call('destroyCard', 'a');

    return JSON.parse(JSON.stringify(output, withoutCode));
  }

  it.each(fullSpecimens(PLAIN).map(({ name }, index) => [name, index] as const))(
    'stays that text in %s',
    async (_name, index) => {
      const plain = await show(index, PLAIN, TYPED);
      // Without this check, a specimen whose content shows neither word would pass with nothing
      // compared there.
      expect(JSON.stringify(plain.cards[0]?.['kaw.card'].content)).toMatch(/Lorem|Ipsum/);
      expect([plain.cards.length, plain.submitted.length]).toEqual([2, 1]);

      for (const text of TEXTS) {
        // The words in the baseline are swapped for the text as it is written inside a JSON
        // string, where a double quote becomes a backslash and a quote. The replacer is a function
        // because $& in a replacement string would insert the matched word.
        const expected = JSON.stringify(plain).replace(/Lorem|Ipsum/g, (word) =>
          JSON.stringify(word === TYPED ? asTyped(text) : text).slice(1, -1),
        );
        expect(await show(index, text, asTyped(text))).toEqual(JSON.parse(expected));
      }
    },
  );
});

describe('a text that a placeholder writes into the manifest', () => {
  const cardWith = (header: object, configuration: object = {}) => ({
    'kaw.app': { id: 'test.header', type: 'card' },
    'kaw.card': { configuration, header },
  });
  const serve = (manifest: object) =>
    app.serve({ name: 'header', files: { 'manifest.json': manifest } } satisfies Specimen);
  const headerOf = (id: string) => app.manifestOf(id)?.['kaw.card'].header;

  it.each(TEXTS)('comes from the context as %s', async (text) => {
    const header = {
      title: '{{parameters.said}}',
      subTitle: "{= '(' + '{{parameters.said}}' + ')' }",
      status: { text: '{parameters>/link/value}' },
    };
    const configuration = {
      destinations: { shop: { defaultUrl: 'https://shop.example' } },
      parameters: {
        said: { value: '{context>/said}' },
        link: { value: '{{destinations.shop}}/{context>/said}' },
        size: { value: 3 },
      },
    };
    giveContext(text);
    await app.call('refreshCard', 'a', serve(cardWith(header, configuration)));

    // Pasted into the source of the expression, the second text would close the literal after its
    // a and add 42. As a value it comes out whole between the parentheses.
    expect(headerOf('a')).toEqual({
      title: text,
      subTitle: `(${text})`,
      status: { text: `https://shop.example/${text}` },
    });
  });

  it.each(TEXTS.map(asTyped))(
    'goes from the user into an expression of a child card as %s',
    async (text) => {
      // The escaped braces keep the parent from evaluating the expression. It fills in the text of
      // the filter, and the child card joins the parts.
      const manifest = cardWith({ title: "\\{= '(' + '{{filters.search}}' + ')' \\}" });
      const header = {
        title: '{{filters.search}}',
        actions: [{ type: 'ShowCard', parameters: { manifest } }],
      };
      await app.call(
        'refreshCard',
        'a',
        serve(cardWith(header, { filters: { search: { type: 'Search' } } })),
      );
      await app.call('setFilterValue', 'a', 'search', text);
      await app.call('performAction', 'a', '/kaw.card/header');

      const [child] = app.received('showCard');
      expect([headerOf('a').title, headerOf(child.cardId).title]).toEqual([text, `(${text})`]);
    },
  );
});

it.each(['{/rows/0/key}', ...TEXTS])(
  'quotes %s in the message of an action that fails',
  async (text) => {
    // The text is no valid data mode, so the action fails and its message names it. The first text
    // would turn into the word read if the message were resolved against the data of the card.
    const actions = [
      { type: 'ShowCard', parameters: { manifest: 'child.json', dataMode: '{/text}' } },
    ];
    const section = {
      type: 'Object',
      data: { json: { text: '{context>/text}', rows: [{ key: 'read' }] } },
      content: { groups: [], actions },
    };
    giveContext(text);
    await app.call(
      'refreshCard',
      'a',
      JSON.stringify({ 'kaw.app': { id: 'test.failing' }, 'kaw.card': section }),
    );
    await app.call('performAction', 'a', '/kaw.card/content');

    expect(app.manifestOf('a')?.['kaw.card'].messageStrip.text).toContain(
      `Unable to perform action: "${text}"`,
    );
  },
);

it.each(TEXTS)('shows %s in the view of a component', async (text) => {
  const { name, files } = examples().find((example) => example.name === 'component')!;
  const data = { deliveries: [{ supplier: text }] };
  await app.call(
    'refreshCard',
    'a',
    app.serve({ name, files: { ...files, 'deliveries.json': data } }),
  );

  const { body } = app.platform.window.document;
  expect([body.textContent, body.querySelector('#evil')]).toEqual([
    expect.stringContaining(text),
    null,
  ]);
});

it.each(TEXTS)('shows %s in the message that stands for a content', async (text) => {
  const [{ name, files }] = fullSpecimens(text);
  const messageOf = async (url: string) => {
    await app.call('refreshCard', 'a', url);
    return app.manifestOf('a')?.['kaw.card'].content.message;
  };
  const url = app.serve({ name, files: { ...files, 'data.json': { text, rows: [] } } });
  expect((await messageOf(url)).title).toBe(text);

  // The same manifest now meets a failing request, whose status text ends up in the details of the
  // message instead of the title.
  app.platform.network.answer(new URL('data.json', url).href, { status: 500, statusText: text });
  expect((await messageOf(url)).details).toContain(text);
});
