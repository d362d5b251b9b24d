import { beforeEach, describe, expect, it } from 'vitest';
import type { Answer } from '../../platform/Network.ts';
import type { NativeApp, ReceivedManifest } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const API = 'https://api.example/items';

function listCard(section: object = {}, item: object = {}) {
  return {
    'kaw.app': { id: 'test.list', type: 'card' },
    'kaw.card': {
      type: 'List',
      data: { request: { url: API } },
      content: { item: { title: '{name}', ...item } },
      ...section,
    },
  };
}

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
    answer(API, { json: [{ name: 'one' }, { name: 'two' }] });
  });

  const answer = (key: string, given: Answer) => app.platform.network.answer(key, given);
  const requestsTo = (url: string) =>
    app.platform.network.requests.filter((request) => request.url.startsWith(url));
  const cardOf = (id: string) => app.manifestOf(id)?.['kaw.card'];
  const titlesOf = (id: string) =>
    cardOf(id).content.groups[0].items.map((item: { title: string }) => item.title);

  it('resolves a list card from its URL, with texts, parameters and formats', async () => {
    // some write unique ids in braces
    const id = '{7c9e6679}';
    await app.call('refreshCard', id, 'https://files.example/list/manifest.json');

    const { header, content, footer } = cardOf(id);
    expect(header).toMatchObject({
      title: 'Open orders',
      subTitle: 'Region North',
      status: { text: '5 open' },
    });
    expect(content.groups[0].items).toHaveLength(4);
    expect(content.groups[0].items[1]).toMatchObject({
      title: 'Brightwater Labs',
      description: 'SO-4698 · Dec 18, 2026',
      info: { value: '€3,920.00', state: 'Error' },
    });
    expect(footer.actionsStrip[0].text).toBe('All orders');
    expect(app.received('updatedManifest')).toHaveLength(1);

    const [request] = requestsTo('https://files.example/list/orders.json?region=North');
    expect(request.headers['X-KAW-CARD-ID']).toBe(id);
    expect(logged).toEqual([]);
  });

  it('tells that an action is disabled where its data says nothing of that', async () => {
    const actions = [{ type: 'Custom', enabled: '{open}' }, { type: 'Custom' }];
    answer(API, { json: [{ open: true }, {}] });
    await app.call('refreshCard', 'card', listCard({}, { actions }));

    expect(
      cardOf('card').content.groups[0].items.map((item: ReceivedManifest) => item.actions),
    ).toEqual([
      [{ type: 'Custom', enabled: true }, { type: 'Custom' }],
      [{ type: 'Custom', enabled: false }, { type: 'Custom' }],
    ]);
  });

  it('tells that an action is disabled by its service, or has none', async () => {
    const { kaw } = app.platform.window;
    const Navigation = kaw.ui.requireSync('kaw/ui/integration/services/Navigation');
    const service = new Navigation();
    service.enabled = async ({ parameters }) => parameters?.name === 'one';
    kaw.ui
      .requireSync('kaw/ui/core/service/ServiceFactoryRegistry')
      .register('test.Way', { createInstance: async () => service });

    const to = (name: string) => [
      { type: 'Navigation', service: name, parameters: { name: '{name}' } },
    ];
    const manifest = {
      ...listCard({ header: { title: 'Title', actions: to('Nowhere') } }, { actions: to('Way') }),
      'kaw.zt5': { services: { Way: { factoryName: 'test.Way' } } },
    };
    await app.call('refreshCard', 'card', manifest);

    const { header, content } = cardOf('card');
    expect([header, ...content.groups[0].items].map(({ actions }) => actions[0].enabled)).toEqual([
      false,
      undefined,
      false,
    ]);
    expect(app.received('updatedManifest').length).toBeLessThan(3);
  });

  it('leaves drawing the rows, and loading their pictures, to the app', async () => {
    await app.call('refreshCard', 'card', listCard({}, { icon: { src: `${API}/{name}.png` } }));

    expect(cardOf('card').content.groups[0].items[1].icon.src).toBe(`${API}/two.png`);
    expect(app.platform.window.document.body.textContent).not.toContain('two');
    expect(requestsTo(API)).toHaveLength(1);
  });

  it('resolves a table card with its groups', async () => {
    await app.call('refreshCard', 'stock', 'https://files.example/table/manifest.json');

    const { header, content } = cardOf('stock');
    expect(header.mainIndicator.number).toBe(4);
    expect(content.groups.map((group: { title: string }) => group.title)).toEqual([
      'Hamburg',
      'Lyon',
    ]);
    expect(content.groups[0].rows[0].columns[1].value).toBe('18,200');
    expect(logged).toEqual([]);
  });

  it('runs no module that the card has no use for', async () => {
    await app.call('refreshCard', 'a', listCard());

    const { kaw } = app.platform.window;
    const loaded = [...kaw.ui.loader._.getAllModules().keys()].filter(
      (module: string) => kaw.ui.require(module.replace(/\.js$/, '')) !== undefined,
    );
    expect(loaded).toContain('kaw/m/List.js');
    expect(
      loaded.filter((module) =>
        /viz|unified|core\/Popup|m\/(Button|Table|Dialog|Popover)\./.test(module),
      ),
    ).toEqual([]);
  });

  it('gets through a busy server and an expired token to a batch behind a destination', async () => {
    const tokens = ['old', 'new'];
    const part =
      'Content-Type: application/http\r\n\r\nHTTP/1.1 200 OK\r\n\r\n[{"name":"batched"}]';
    const answers: { status?: number; headers: Record<string, string>; body?: string }[] = [
      { status: 503, headers: { 'Retry-After': '2' } },
      { status: 403, headers: { 'X-CSRF-Token': 'Required' } },
      {
        headers: { 'Content-Type': 'multipart/mixed; boundary=b' },
        body: `--b\r\n${part}\r\n--b--`,
      },
    ];
    answer('HEAD https://erp.example/token', () => ({
      headers: { 'X-CSRF-Token': tokens.shift()! },
    }));
    answer('POST https://erp.example/$batch', () => answers.shift()!);

    const request = {
      url: '{{destinations.erp}}/$batch',
      method: 'POST',
      headers: { 'X-CSRF-Token': '{{csrfTokens.main}}' },
      batch: { items: { method: 'GET', url: 'Items' } },
    };
    const configuration = {
      destinations: { erp: { name: 'ERP', defaultUrl: 'https://erp.example' } },
      csrfTokens: {
        main: { data: { request: { url: '{{destinations.erp}}/token', method: 'HEAD' } } },
      },
    };
    await app.call(
      'refreshCard',
      'a',
      listCard({ configuration, data: { request, path: '/items' } }),
    );
    await app.platform.clock.advance(1999);
    expect(cardOf('a')).toBeUndefined();
    await app.platform.clock.advance(1);

    expect(titlesOf('a')).toEqual(['batched']);
    const sent = requestsTo('https://erp.example/$batch').map(
      ({ headers }) => headers['x-csrf-token'],
    );
    expect(sent).toEqual(['old', 'old', 'new']);
  });

  it('sends and says nothing more for a card that is destroyed while it waits to try again', async () => {
    answer(API, { status: 429, headers: { 'Retry-After': '1' } });
    await app.call('refreshCard', 'a', listCard());
    await app.call('destroyCard', 'a');
    await app.platform.clock.advance(5000);

    expect([requestsTo(API).length, app.received('updatedManifest'), logged]).toEqual([1, [], []]);
    expect(app.platform.window.document.querySelector('[id^="__cardPlace-"]')).toBeNull();
  });

  it('answers every refresh, unless it is told not to', async () => {
    await app.call('refreshCard', 'a', listCard());
    await app.call('refreshCard', 'a', JSON.stringify(listCard()));
    await app.call('refreshCard', 'a', listCard(), { noNotify: true });
    expect([app.received('updatedManifest').length, requestsTo(API).length]).toEqual([2, 3]);
  });

  it('gives a strict parser no half of an emoji, as services leave that cut their texts', async () => {
    answer(API, { json: [{ name: 'Fence broken \ud83d' }, { name: 'Calf born \u{1f404}' }] });
    await app.call('refreshCard', 'a', listCard());

    const [{ manifest }] = app.received('updatedManifest');
    expect(manifest).not.toMatch(/\\ud/);
    expect(titlesOf('a')).toEqual(['Fence broken \ufffd', 'Calf born \u{1f404}']);
  });

  it("performs an item's action with that item's data, which stays data", async () => {
    answer(API, { json: [{ name: 'one' }, { name: '{/0/name}' }] });
    const actions = [{ type: 'Navigation', url: 'https://to.example/{name}' }];
    await app.call('refreshCard', 'a', listCard({}, { actions }));

    await app.call('performAction', 'a', '/kaw.card/content/groups/0/items/1');
    expect(app.platform.openedUrls).toEqual(['https://to.example/%7B/0/name%7D']);
    expect(titlesOf('a')).toEqual(['one', '{/0/name}']);
  });

  it.each([
    ['performAction', ['/kaw.card/content/constructor'], 'Unable to locate action'],
    ['updateForm', ['field', { value: 1 }], 'Missing or invalid manifest'],
    ['setCalendarDate', ['2026-01-01'], 'Missing or invalid manifest'],
  ])(
    'shows on the card that %s does not apply, until that is hidden',
    async (operation, args, text) => {
      await app.call('refreshCard', 'a', listCard());
      await app.call(operation, 'a', ...args);
      expect(cardOf('a').messageStrip).toEqual({ text, type: 'Error' });

      await app.call('hideMessage', 'a');
      expect(cardOf('a').messageStrip).toBeUndefined();
    },
  );

  it('opens child cards, lets the app hide them, and destroys them with their root', async () => {
    const opening = (manifest: string) => ({
      title: 'T',
      actions: [{ type: 'ShowCard', parameters: { manifest } }],
    });
    answer('https://api.example/leaf.json', {
      json: listCard({ header: { title: 'Leaf', actions: [{ type: 'HideCard' }] } }),
    });
    answer('https://api.example/child.json', { json: listCard({ header: opening('leaf.json') }) });
    answer('https://api.example/root.json', { json: listCard({ header: opening('child.json') }) });
    await app.call('refreshCard', 'root', 'https://api.example/root.json');

    await app.call('performAction', 'root', '/kaw.card/header');
    const [child] = app.received('showCard');
    await app.call('performAction', child.cardId, '/kaw.card/header/actions');
    const [, leaf] = app.received('showCard');
    expect([child.openerId, leaf.openerId]).toEqual(['root', child.cardId]);
    expect(leaf.cardId).toMatch(/^root::[^:]+$/);
    expect(titlesOf(leaf.cardId)).toEqual(['one', 'two']);

    await app.call('performAction', leaf.cardId, '/kaw.card/header');
    expect(app.received('hideCard')).toEqual([leaf]);

    await app.call('setLogLevel', 'WARN');
    await app.call('destroyCard', 'root');
    await app.call('destroyCard', leaf.cardId);
    expect(logged).toEqual([
      expect.stringContaining(`Unable to find card Id ${leaf.cardId} for destroyCard`),
    ]);
    expect(app.platform.window.document.querySelector('.kawFCard')).toBeNull();
  });

  it('loads a child card anew, in the name of its root', async () => {
    const leaf = { type: 'ShowCard', parameters: { manifest: 'leaf.json' } };
    const data = { request: { url: 'items' } };
    answer('https://api.example/leaf.json', { json: listCard({ data }) });
    answer('https://api.example/root.json', {
      json: listCard({ header: { title: 'T', actions: [leaf] } }),
    });
    await app.call('refreshCard', 'root', 'https://api.example/root.json');
    await app.call('performAction', 'root', '/kaw.card/header');
    const [{ cardId }] = app.received('showCard');

    answer(API, { json: [{ name: 'new' }] });
    await app.call('refreshCard', cardId, 'https://api.example/leaf.json');
    expect(titlesOf(cardId)).toEqual(['new']);
    expect(
      ['https://api.example/leaf.json', API].map(
        (url) => requestsTo(url).at(-1)?.headers['X-KAW-CARD-ID'],
      ),
    ).toEqual(['root', 'root']);
  });

  it('takes no press while its manifest is on its way again, and the next one as ever', async () => {
    const url = 'https://api.example/root.json';
    const leaf = { type: 'ShowCard', parameters: { manifest: 'leaf.json' } };
    const press = () => app.platform.call('performAction', 'root', '/kaw.card/header');
    const root = { json: listCard({ header: { title: 'T', actions: [leaf] } }) };
    answer('https://api.example/leaf.json', { json: listCard() });
    answer(url, root);
    await app.call('refreshCard', 'root', url);

    answer(url, () => {
      press();
      return root;
    });
    await app.call('refreshCard', 'root', url);
    expect(app.received('showCard')).toEqual([]);

    press();
    await app.platform.flush();
    expect(titlesOf(app.received('showCard')[0].cardId)).toEqual(['one', 'two']);
  });

  it.each([
    [
      'the first page of its paginator',
      { manifest: 'paged.json' },
      {
        content: { groups: [{ items: [{ title: 'one' }] }] },
        footer: { paginator: { pageSize: 1, totalCount: 2, pageIndex: 0, pageCount: 2 } },
      },
    ],
    ['an error where it has no manifest', {}, { type: 'Message' }],
  ])('answers a child card with %s', async (_case, parameters, expected) => {
    const header = { title: 'T', actions: [{ type: 'ShowCard', parameters }] };
    const footer = { paginator: { pageSize: 1 } };
    answer('https://api.example/paged.json', { json: listCard({ footer }) });
    answer('https://api.example/root.json', { json: listCard({ header }) });
    await app.call('refreshCard', 'root', 'https://api.example/root.json');
    await app.call('performAction', 'root', '/kaw.card/header');

    expect(cardOf(app.received('showCard')[0].cardId)).toMatchObject(expected);
    expect(app.received('updatedManifest')).toHaveLength(2);
  });

  describe('a child card whose opener gives it data', () => {
    const chart = {
      chartType: 'Column',
      dimensions: [{ name: 'Name', value: '{given>name}' }],
      measures: [{ name: 'Amount', value: '{given>amount}' }],
      feeds: [
        { uid: 'categoryAxis', type: 'Dimension', values: ['Name'] },
        { uid: 'valueAxis', type: 'Measure', values: ['Amount'] },
      ],
    };
    const payload = { body: [{ type: 'TextBlock', $data: '${$root}', text: '${name}' }] };
    const data = { path: 'given>/' };
    const rows = [{ name: 'Fig', amount: 3 }];

    const open = async (given: unknown, card: object) => {
      const parameters = { manifest: 'child.json', data: { given } };
      const header = { title: 'T', actions: [{ type: 'ShowCard', parameters }] };
      answer('https://api.example/child.json', { json: { 'kaw.card': card } });
      answer('https://api.example/root.json', { json: listCard({ header }) });
      await app.call('refreshCard', 'root', 'https://api.example/root.json');
      await app.call('performAction', 'root', '/kaw.card/header');
      return app.received('showCard')[0].cardId;
    };

    it.each([
      ['the content points to it', rows, { content: { ...chart, data } }],
      ['the card points to it', rows, { data, content: chart }],
      [
        'its own header has other data of that name',
        [],
        {
          header: { title: 'T', data: { name: 'given', json: rows } },
          content: { ...chart, data },
        },
      ],
    ])('draws it where %s', async (_case, given, sections) => {
      const id = await open(given, { type: 'Analytical', ...sections });
      expect(await app.imageOf(id, [300, 200])).toContain('>Fig<');
    });

    it('fills its payload with it', async () => {
      const id = await open(rows, {
        type: 'AdaptiveCard',
        content: { ...payload, data },
      });
      expect(cardOf(id).content.body).toEqual([{ type: 'TextBlock', text: 'Fig' }]);
    });

    it('opens with what was saved there, as its opener has asked for that', async () => {
      const row: ReceivedManifest = { name: 'one' };
      answer(API, () => ({ json: [row] }));
      answer(`POST ${API}`, ({ body }) => {
        const form = new TextDecoder().decode(body as Uint8Array<ArrayBuffer>);
        row.name = new URLSearchParams(form).get('name');
        return { json: {} };
      });
      const configuration = { actionHandlers: { submit: { url: API } } };
      const field = { id: 'name', type: 'Input', value: '{given>/name}' };
      const parameters = {
        manifest: 'https://api.example/child.json',
        data: { given: { name: '{name}' } },
      };
      answer(parameters.manifest, {
        json: {
          'kaw.card': {
            type: 'Object',
            configuration,
            content: { groups: [{ items: [field] }] },
            footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
          },
        },
      });
      const show = async () => {
        await app.call('performAction', 'root', '/kaw.card/content/groups/0/items/0');
        return app.received('showCard').at(-1)!.cardId;
      };
      await app.call(
        'refreshCard',
        'root',
        listCard({}, { actions: [{ type: 'ShowCard', parameters }] }),
      );

      const child = await show();
      await app.call('updateForm', child, 'name', { value: 'typed' });
      await app.call('performAction', child, '/kaw.card/footer/actionsStrip/0');
      await app.call('destroyCard', child);

      expect(titlesOf('root')).toEqual(['typed']);
      expect(cardOf(await show()).content.formData.name.value).toBe('typed');
    });

    it('shows what was saved in a form that it has opened, and hands that to the next one', async () => {
      const given = { id: 7, name: 'one', note: 'old' };
      const actions = [
        {
          type: 'ShowCard',
          parameters: {
            manifest: 'https://api.example/form.json',
            data: { given: { id: '{given>/id}', name: '{given>/name}' } },
          },
        },
      ];
      const field = { id: 'name', type: 'Input', value: '{given>/name}' };
      answer(`POST ${API}`, { json: {} });
      answer('https://api.example/form.json', {
        json: {
          'kaw.card': {
            type: 'Object',
            configuration: { actionHandlers: { submit: { url: API } } },
            content: { groups: [{ items: [field] }] },
            footer: { actionsStrip: [{ text: 'Save', actions: [{ type: 'Submit' }] }] },
          },
        },
      });
      const detail = await open(given, {
        type: 'Object',
        header: { title: '{given>/name}', actions },
        content: { groups: [{ items: [{ value: '{given>/note}' }] }] },
      });
      const seen: unknown[] = [];
      const edit = async () => {
        await app.call('performAction', detail, '/kaw.card/header');
        return app.received('showCard').at(-1)!.cardId;
      };
      const other = await edit();
      for (const text of ['two', 'three']) {
        const form = await edit();
        seen.push(cardOf(form).content.formData.name.value);
        await app.call('updateForm', form, 'name', { value: text });
        await app.call('performAction', form, '/kaw.card/footer/actionsStrip/0');
        await app.call('destroyCard', form);
        seen.push(cardOf(detail).header.title);
      }
      seen.push(cardOf(other).content.formData.name.value);
      expect(seen).toEqual(['one', 'two', 'two', 'three', 'three']);
    });

    it('says that it is empty', async () => {
      const content = { data, item: { title: '{given>name}' } };
      expect(cardOf(await open([], { type: 'List', content })).content.message.type).toBe('noData');
    });
  });

  it('does not bring back a card whose new manifest is none', async () => {
    answer(API, { status: 503, headers: { 'Retry-After': '1' } });
    await app.call('refreshCard', 'a', listCard());
    await app.call('refreshCard', 'a', '{');
    await app.platform.clock.advance(1000);

    expect([cardOf('a').type, requestsTo(API).length]).toEqual(['Message', 1]);
  });

  it('fetches one token for the cards that name it relative to the same place', async () => {
    const configuration = { csrfTokens: { t: { data: { request: { url: 'token' } } } } };
    const data = { request: { url: API, headers: { 'X-CSRF-Token': '{{csrfTokens.t}}' } } };
    answer('https://api.example/token', { headers: { 'X-CSRF-Token': 't' } });
    answer('https://api.example/a.json', { json: listCard({ configuration, data }) });
    await app.call('refreshCard', 'a', 'https://api.example/a.json');
    await app.call('refreshCard', 'b', 'https://api.example/a.json');

    expect(titlesOf('b')).toEqual(['one', 'two']);
    expect(requestsTo('https://api.example/token')).toHaveLength(1);
  });

  it.each([
    [['a'], 2],
    [['a', 'b'], 1],
  ])('tries a token again only while a card waits: without %j', async (destroyed, requests) => {
    const url = 'https://api.example/token';
    const configuration = { csrfTokens: { t: { data: { request: { url } } } } };
    const data = { request: { url: API, headers: { 'X-CSRF-Token': '{{csrfTokens.t}}' } } };
    answer(url, { status: 503, headers: { 'Retry-After': '1' } });
    await app.call('refreshCard', 'a', listCard({ configuration, data }));
    await app.call('refreshCard', 'b', listCard({ configuration, data }));

    answer(url, { headers: { 'X-CSRF-Token': 't' } });
    for (const id of destroyed) {
      await app.call('destroyCard', id);
    }
    await app.platform.clock.advance(1000);

    expect([requestsTo(url).length, logged]).toEqual([requests, []]);
    expect(requestsTo(API)).toHaveLength(2 - destroyed.length);
  });

  it.each([
    ['could not be loaded', { status: 0 }],
    ['came without its text', ''],
  ])('asks again, in the name of the card, for an extension that %s', async (_, failure) => {
    const data = { extension: { method: 'load' } };
    answer('https://api.example/Own.js', failure);
    answer('https://api.example/a.json', { json: listCard({ extension: './Own', data }) });
    await app.call('refreshCard', 'a', 'https://api.example/a.json');
    expect(cardOf('a').content.message.type).toBe('error');

    answer(
      'https://api.example/Own.js',
      `kaw.ui.define(['kaw/ui/integration/Extension'], (Extension) =>
        Extension.extend('test.list.Own', { load: () => [{ name: 'own' }] }))`,
    );
    await app.call('refreshCard', 'a', 'https://api.example/a.json');
    expect(titlesOf('a')).toEqual(['own']);
    expect(requestsTo('https://api.example/Own.js').at(-1)?.headers['X-KAW-CARD-ID']).toBe('a');
  });

  it.each(['card', 'content'])(
    'asks for no rows of the %s by data that has failed',
    async (place) => {
      const settings = 'https://api.example/settings';
      const header = {
        title: '{settings>/title}',
        data: { name: 'settings', request: { url: `${settings}/{filters>/shop/value}` } },
      };
      const data = { request: { url: `${API}?region={settings>/region}` } };
      const content = { item: { title: '{name}' }, ...(place === 'content' && { data }) };
      const configuration = { filters: { shop: { type: 'Search', value: 'a' } } };
      answer(`${settings}/a`, { status: 500 });
      answer(`${settings}/b`, { json: { title: 'Shop b', region: 'north' } });
      answer(`${API}?region=north`, { json: [{ name: 'of the north' }] });

      const sections = {
        configuration,
        header,
        content,
        data: place === 'card' ? data : undefined,
      };
      await app.call('refreshCard', 'a', listCard(sections));
      for (let round = 0; round < 2; round++) {
        expect(cardOf('a').header.title).toBeUndefined();
        expect(cardOf('a').content.message?.type).toBe('error');

        await app.call('setFilterValue', 'a', 'shop', 'b');
        expect([cardOf('a').header.title, titlesOf('a')]).toEqual(['Shop b', ['of the north']]);
        await app.call('setFilterValue', 'a', 'shop', 'a');
      }
      expect(new Set(requestsTo(API).map(({ url }) => url))).toEqual(
        new Set([`${API}?region=north`]),
      );
      logged.length = 0;
    },
  );

  it.each([
    { body: '<html>Please sign in</html>', headers: { 'Content-Type': 'text/html' } },
    { json: { error: { code: 'SESSION', message: 'Please sign in' } } },
    { json: { message: 'Please sign in', error: true } },
  ])('says that it has no data where a login comes in its place: %j', async (login) => {
    answer(API, login);
    await app.call('refreshCard', 'a', listCard({ data: { request: { url: API } } }));

    expect(cardOf('a').content.message).toMatchObject({
      type: 'error',
      title: 'Unable to load the data',
    });
    logged.length = 0;
  });

  it('shows a record that knows of an error', async () => {
    answer(API, { json: { error: { code: 'E42' }, machine: 'Pump 3' } });
    const header = { title: '{machine}: {error/code}' };
    await app.call('refreshCard', 'a', listCard({ data: { request: { url: API } }, header }));
    expect(cardOf('a').header.title).toBe('Pump 3: E42');
  });

  it('has its texts again after a login whose page had come in their place', async () => {
    const url = 'https://files.example/table/texts.properties';
    answer(url, '<!DOCTYPE html><title>Please sign in</title>');
    const card = {
      'kaw.app': { id: 'test.texts', type: 'card', i18n: url },
      'kaw.card': { type: 'List', header: { title: '{{title}}' }, content: { items: [] } },
    };
    await app.call('refreshCard', 'a', card);
    expect(logged.splice(0)).not.toEqual([]);

    answer(url, 'title=Open orders');
    await app.call('refreshCard', 'a', card);
    expect(cardOf('a').header.title).toBe('Open orders');
  });

  it('follows the link of a listed item', async () => {
    const items = [{ title: 'Go', action: { url: 'https://shop.example/{/0/name}' } }];
    await app.call('refreshCard', 'card', listCard({ content: { items } }));
    await app.call('performAction', 'card', '/kaw.card/content/groups/0/items/0');

    expect(app.platform.openedUrls).toEqual(['https://shop.example/one']);
  });

  it.each([
    ['databases', '2027-03-14 10:30:00', '14.3. 10:30'],
    ['programs', '2027-3-4 9:05', '4.3. 09:05'],
    ['programs that know no time', '2027-3-4', '4.3. 00:00'],
  ])('reads a date as %s write it', async (_case, name, expected) => {
    answer(API, { json: [{ name }] });
    const title = "{= format.dateTime(${name}, { pattern: 'd.M. HH:mm' }) }";
    await app.call('refreshCard', 'card', listCard({}, { title }));

    expect(titlesOf('card')).toEqual([expected]);
  });

  it('keeps neither the texts of former manifests nor all timings', async () => {
    await app.call('refreshCard', 'a', 'https://files.example/list/manifest.json');
    await app.call('refreshCard', 'a', listCard({ header: { title: '{i18n>allOrders}' } }));
    expect(cardOf('a').header.title).toBe('allOrders');

    const { Integration, performance } = app.platform.window;
    for (let count = 0; count < 300; count++) {
      Integration.getBusinessData(API, 'GET', {});
    }
    expect(performance.getEntriesByType('resource').length).toBeLessThan(300);
    expect(performance.getEntriesByType('resource').at(-1)?.name).toBe(API);
  });

  it('tells the real address of a resource', async () => {
    answer('https://api.example/cards/a.json', {
      json: listCard({}, { icon: { src: 'img/{name}.png' } }),
    });
    await app.call('refreshCard', 'a', 'https://api.example/cards/a.json');

    const { src } = cardOf('a').content.groups[0].items[0].icon;
    expect(await app.call('resolveUrl', src)).toBe('https://api.example/cards/img/one.png');
  });

  const secret = {
    url: 'https://api.example/broken?key=SECRET',
    headers: { Authorization: 'SECRET' },
  };

  /** Some engines quote the value in their error. */
  function refuseHeadersAloud() {
    const { Headers } = app.platform.window;
    const { append } = Headers.prototype;
    Headers.prototype.append = function (name, value) {
      if (value.includes('\n')) {
        throw new TypeError(`"${value}" is no header value`);
      }
      append.call(this, name, value);
    };
  }

  it.each<[string, unknown, string]>([
    ['a manifest that is not there', 'https://api.example/none.json?SECRET', 'Message'],
    ['a server that is not there', 'https://nowhere.example/card.json?SECRET', 'Message'],
    ['a login in an address', 'https://user:SECRET@nowhere.example/card.json', 'Message'],
    ['a login in a known address', 'https://user:SECRET@api.example?SECRET', 'Message'],
    ['broken JSON', '{"kaw.card":', 'Message'],
    ['no manifest', null, 'Message'],
    ['a manifest without a card', {}, 'Message'],
    ['an unknown type', listCard({ type: 'Mosaic' }), 'Message'],
    ['a request that fails', listCard({ data: { request: secret } }), 'List'],
    [
      'a login in the address of data',
      listCard({ data: { request: { url: 'https:user:SECRET@nowhere.example/items' } } }),
      'List',
    ],
    [
      'a header that is refused',
      listCard({ data: { request: { url: API, headers: { Authorization: 'SECRET\n1' } } } }),
      'List',
    ],
    [
      'a request to no address',
      listCard({ data: { request: { url: 'http://[?SECRET' } } }),
      'List',
    ],
    [
      "a content's request that fails",
      listCard({ content: { data: { request: secret }, item: {} } }),
      'List',
    ],
  ])(
    'answers %s with an error, and heals with the next manifest',
    async (_case, manifest, type) => {
      answer('https://api.example/broken', { status: 500, body: 'SECRET' });
      refuseHeadersAloud();
      await app.call('refreshCard', 'a', manifest);

      expect(cardOf('a')).toMatchObject({
        type,
        content: { message: { type: 'error', title: expect.any(String) } },
      });
      expect(JSON.stringify([app.platform.events, logged])).not.toContain('SECRET');
      expect(JSON.stringify(app.platform.events)).not.toContain('__resource__');

      await app.call('refreshCard', 'a', listCard());
      expect(titlesOf('a')).toEqual(['one', 'two']);
    },
  );

  it('takes null for what a manifest leaves out, as services write it', async () => {
    const numbers = { type: 'NumericData', mainIndicator: null, sideIndicators: null };
    const status = { text: { format: { translationKey: 'CARD.COUNT', parts: null } } };
    const sections = {
      type: 'Object',
      configuration: { filters: { due: { type: 'DateRange', options: null } } },
      header: { title: 'Orders', banner: null, status },
      content: { groups: [{ items: [{ ...numbers, details: 'of today' }] }] },
    };
    await app.call('refreshCard', 'a', listCard(sections));

    expect(cardOf('a')).toMatchObject({
      header: { title: 'Orders' },
      content: { groups: [{ items: [{ details: 'of today' }] }] },
    });

    await app.call('refreshCard', 'b', listCard({ type: 'Object', content: { groups: null } }));
    expect(cardOf('b').content).toEqual({ groups: [] });
  });

  it.each([
    ['a list without items', listCard({ data: { json: [] } })],
    ['a list without a template', listCard({ content: {} })],
    ['a table without columns', listCard({ type: 'Table', content: { row: {} } })],
  ])('answers %s', async (_case, manifest) => {
    await app.call('refreshCard', 'a', manifest);
    expect(cardOf('a').type).toBe(manifest['kaw.card'].type);
  });
});
