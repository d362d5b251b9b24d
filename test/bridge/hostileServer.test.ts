/** A card of a trusted server beside one whose data comes from a server that means harm. */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { NativeApp } from '../../tools/NativeApp.ts';
import { PLATFORMS, startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const BANK = 'https://bank.example';
const OTHER = 'https://other.example';

/**
 * Builds one segment of a resource URL: Base64, then percent-encoded, because Base64 can contain a
 * slash, which would split the segment.
 */
const encode = (text: string) => encodeURIComponent(btoa(text));

/**
 * The section is spread last, so it can add a header or data and can also replace the type or the
 * content.
 */
function listCard(content: object, section: object = {}) {
  return {
    'kaw.app': { id: 'test.list', type: 'card' },
    'kaw.card': { type: 'List', content, ...section },
  };
}

describe.each(PLATFORMS)('on %s', (name) => {
  let app: NativeApp;
  let logged: string[];

  // Each test starts with a new app in which the card "bank" is already open, so its id is one
  // that a made-up URL can name.
  beforeEach(async () => {
    ({ app, logged } = await startApp(dist, name));
    const { network } = app.platform;
    network.answer(`${BANK}/cards/a.json`, {
      json: listCard({ data: { request: { url: 'items' } }, item: { title: '{name}' } }),
    });
    network.answer(`${BANK}/cards/items`, { json: [{ name: 'one' }] });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
  });

  /** Opens the other server's card, whose icon and whose list's URL are what its data says. */
  async function openOther(url: string) {
    // The address of the list comes from the data and not from the manifest, which is the
    // difference these tests turn on.
    const request = { url: '{data>/url}' };
    app.platform.network.answer(`${OTHER}/data`, { json: { url } });
    app.platform.network.answer(`${OTHER}/cards/b.json`, {
      json: listCard(
        { data: { request }, item: { title: '{name}' } },
        {
          data: { name: 'data', request: { url: `${OTHER}/data` } },
          header: { title: 'Other', icon: { src: '{data>/url}' } },
        },
      ),
    });
    await app.call('refreshCard', 'other', `${OTHER}/cards/b.json`);
  }

  it.each([
    ['the form of its URLs', `${encode(BANK)}/${encode('bank')}`],
    ['its id for another server', `${encode(OTHER)}/${encode('bank')}`],
    ['a guessed key', `${encode(BANK)}/${encode('bank')}.k1`],
    ['no encoding', '%%%/%%%'],
    ['its own id for that server', `${encode(BANK)}/${encode('other')}`],
  ])('asks neither server for what data makes up from %s', async (_, segments) => {
    // Tries the same address as a full URL, as a relative one that climbs to the root, and in a
    // disguise. URL parsers read "%2E%2E" as ".." and a backslash as a slash, so the third climbs
    // as far as the second once "x" is cancelled.
    const forge = async () => {
      await openOther(`https://card-resource.invalid/__resource__/${segments}/pay`);
      await openOther(`../../../${segments}/pay`);
      await openOther(`x/%2E%2E/..\\../../${segments}/pay`);
    };
    await forge();
    await app.call('destroyCard', 'bank');
    // Repeated because the card that the URLs name is now gone, and its id must not be of use
    // after that either.
    await forge();

    const forged = app.platform.network.requests.filter(({ url }) => url.endsWith('/pay'));
    expect(forged).toEqual([]);
    // Shows that the URLs were tried and refused. Without it the test would also pass if the card
    // had asked for nothing at all.
    expect(logged.join()).toContain('403 Forbidden');
  });

  it('does not ask in the name of a card whose URLs another one has got hold of', async () => {
    app.platform.network.answer(`${BANK}/cards/a.json`, {
      json: listCard({ item: {} }, { header: { title: 'Bank', icon: { src: 'pay' } } }),
    });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
    const { src } = app.manifestOf('bank')!['kaw.card'].header.icon;
    // Proves that the URL is a valid one which leads to the bank, so the refusal below is not due
    // to a malformed address.
    expect(await app.call('resolveUrl', src)).toBe(`${BANK}/cards/pay`);
    await openOther(src);
    // The same segments behind a relative path, in case only the full form is recognized.
    await openOther(`../../../${src.split('__resource__/')[1]}`);

    // Also covers the bank's own icon: showing the card does not make the page ask for it.
    expect(app.platform.network.requests.filter(({ url }) => url.includes('pay'))).toEqual([]);
  });

  it.each([
    ['Object', { groups: [{ items: [{ type: 'Image', src: '{/url}', fallbackSrc: '{/url}' }] }] }],
    ['Object', { groups: [{ items: [{ label: 'a', value: 'b', icon: { src: '{/url}' } }] }] }],
    ['AdaptiveCard', { type: 'AdaptiveCard', body: [{ type: 'Image', url: '${url}' }] }],
  ])('asks for no picture that data names in a card of type %s', async (type, content) => {
    const { network } = app.platform;
    // Relative, so it would be resolved against the address of the bank's card, and a mere attempt
    // to show the picture would reach the bank.
    network.answer(`${OTHER}/data`, { json: { url: 'admin/delete?id=1' } });
    network.answer(`${BANK}/cards/a.json`, {
      json: {
        'kaw.app': { id: 'test.pictures', type: 'card' },
        'kaw.card': { type, data: { request: { url: `${OTHER}/data` } }, content },
      },
    });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);

    // The URL does get into the manifest that the app receives. This makes sure that the binding
    // was resolved and that the missing request means something.
    expect(JSON.stringify(app.manifestOf('bank')!['kaw.card'].content)).toContain('admin/delete');
    expect(network.requests.filter(({ url }) => url.includes('delete'))).toEqual([]);
  });

  it('sends no login and no token to a server that only data names', async () => {
    const { network } = app.platform;
    const headers = { Authorization: 'secret', 'X-CSRF-Token': '{{csrfTokens.t}}' };
    const section = {
      data: { name: 'first', request: { url: `${BANK}/cards/first` } },
      configuration: { csrfTokens: { t: { data: { request: { url: `${BANK}/cards/token` } } } } },
    };
    network.answer(`${BANK}/cards/token`, { headers: { 'X-CSRF-Token': 'secret' } });
    // The same card twice, with data that first names the manifest's own server and then another.
    // The first round shows that login and token are sent at all.
    for (const next of [`${BANK}/cards/items`, `${OTHER}/data`]) {
      network.answer(`${BANK}/cards/first`, { json: { next } });
      network.answer(next, { json: [] });
      const content = { data: { request: { url: '{first>/next}', headers } }, item: {} };
      await app.call('refreshCard', 'list', listCard(content, section));
    }

    const sent = (url: string) =>
      JSON.stringify(network.requests.findLast((request) => request.url === url)?.headers);
    // Two matches, one for the login and one for the token.
    expect(sent(`${BANK}/cards/items`)).toMatch(/secret.*secret/);
    // The whole set of headers is compared, so nothing else about the card, such as its id, may go
    // along.
    expect(sent(`${OTHER}/data`)).toBe('{"accept":"application/json"}');
  });

  // The outcome is the first word of each test's name: "never" if the other server must not see
  // the headers, "also" if it may because the manifest itself names that server.
  describe('sends headers to a server that data names', () => {
    const headers = { Authorization: 'secret' };
    const contentOf = (url: string) => ({ data: { request: { url, headers } }, item: {} });
    // A header with one action, which the test presses. Cases without it do their work while the
    // card loads.
    const pressed = (type: string, parameters?: object) => ({
      header: { title: 'Press', actions: [{ type, parameters }] },
    });
    // Offers keys that come from data, so choosing one puts an address from the data into a filter
    // value.
    const servers = {
      type: 'Select',
      data: { request: { url: 'data' }, path: '/servers' },
      item: { path: '/', template: { key: '{key}', title: '{key}' } },
    };
    // The child's manifest has the headers but takes the address from its opener, so whether they
    // may be sent depends on where the opener got it.
    const child = listCard(contentOf('{{parameters.url}}'), {
      configuration: { parameters: { url: {} } },
    });

    it.each<[string, string, object]>([
      ['never', 'by a URL with a backslash', { content: contentOf('{data>/odd}') }],
      [
        'never',
        'for a form',
        {
          configuration: { actionHandlers: { submit: { url: '{data>/url}', headers } } },
          ...pressed('Submit'),
        },
      ],
      [
        'never',
        'for a token',
        {
          configuration: {
            csrfTokens: { t: { data: { request: { url: '{data>/url}', headers } } } },
          },
          content: { data: { request: { url: 'items?{data>/odd}{{csrfTokens.t}}' } }, item: {} },
        },
      ],
      [
        'never',
        'in a filter',
        { configuration: { filters: { servers } }, content: contentOf('{{filters.servers}}/data') },
      ],
      [
        'never',
        'in a parameter',
        pressed('ShowCard', { manifest: 'child.json', parameters: { url: '{data>/url}' } }),
      ],
      [
        'never',
        'in a child card in place',
        pressed('ShowCard', { manifest: listCard(contentOf('{data>/url}')) }),
      ],
      [
        'never',
        'as a base URL',
        pressed('ShowCard', { manifest: listCard(contentOf('data')), baseUrl: '{data>/server}' }),
      ],
      [
        'also',
        'when the manifest of the opener names it too',
        pressed('ShowCard', { manifest: 'child.json', parameters: { url: `${OTHER}/data` } }),
      ],
      [
        'also',
        'when the manifest names it without a scheme',
        { content: contentOf('//other.example/data') },
      ],
    ])('%s %s', async (outcome, _, section) => {
      const { network } = app.platform;
      // Holds a slash and a backslash. It looks like a path on the same server, but URL parsers
      // read it as "//other.example/data", which is another host.
      const odd = '/\\other.example/data';
      network.answerAll({
        [`${BANK}/cards/data`]: {
          json: { server: OTHER, url: `${OTHER}/data`, odd, servers: [{ key: OTHER }] },
        },
        [`${BANK}/cards/child.json`]: { json: child },
        [`${BANK}/cards/a.json`]: {
          json: listCard({}, { data: { name: 'data', request: { url: 'data' } }, ...section }),
        },
        [`${OTHER}/data`]: '[]',
        [`POST ${OTHER}/data`]: '[]',
      });
      await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
      // Matters only to the case with the filter, as the press below does only to those with an
      // action. All cases share the same steps.
      await app.call('setFilterValue', 'bank', 'servers', OTHER);
      await app.call('performAction', 'bank', '/kaw.card/header');

      const sent = network.requests.filter(({ url }) => url === `${OTHER}/data`);
      // The request itself is made in every case, exactly once. Only the headers are held back, so
      // a missing request cannot pass for a withheld login.
      expect(sent).toHaveLength(1);
      expect(JSON.stringify(sent).includes('secret')).toBe(outcome === 'also');
    });
  });

  describe('lets an adaptive payload of another server', () => {
    // Opens a bank card whose content is loaded from the other server. The card has a customer, a
    // token and a login of its own, none of which the payload may reach. The argument is spread
    // into the payload and can add data to it.
    const show = async (payload: object) => {
      const { network } = app.platform;
      network.answerAll({
        [`${OTHER}/payload`]: {
          json: { body: [{ type: 'TextBlock', text: '${rate}' }], ...payload },
        },
        [`POST ${OTHER}/rates`]: { json: { rate: 7 } },
        [`HEAD ${BANK}/cards/token`]: { headers: { 'X-CSRF-Token': 'secret' } },
        [`${BANK}/cards/customer`]: { json: { iban: 'CH12' } },
        [`${BANK}/cards/a.json`]: {
          json: {
            'kaw.app': { id: 'test.offer', type: 'card' },
            'kaw.card': {
              type: 'AdaptiveCard',
              configuration: {
                csrfTokens: { t: { data: { request: { url: 'token', method: 'HEAD' } } } },
              },
              data: { name: 'customer', request: { url: 'customer' } },
              header: { title: '{customer>/iban}' },
              content: { url: `${OTHER}/payload` },
            },
          },
        },
      });
      await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
      return app.manifestOf('bank')!['kaw.card'];
    };

    // The first is relative, the second has a leading space, which URL parsers drop though a
    // simple look at the start would miss the scheme, and the third names the bank outright.
    it.each(['pay/7', ` ${OTHER}/../../pay/7`, `${BANK}/pay/7`])(
      'send nothing to "%s"',
      async (url) => {
        const { content } = await show({ data: { request: { url, method: 'POST' } } });
        // The card shows an error in place of the payload, so the refusal is visible and not just
        // a request that never came.
        expect(content.message.details).toContain('another server');
        expect(app.platform.network.requests.filter(({ method }) => method === 'POST')).toEqual([]);
      },
    );

    it('ask that server, which learns nothing of the card', async () => {
      // Bindings that would resolve in the card's own manifest. Here they have to arrive as plain
      // text.
      const parameters = { a: '{customer>/iban}', b: '{{csrfTokens.t}}' };
      const request = { url: `${OTHER}/rates`, method: 'POST', parameters, withCredentials: true };
      // The recorded requests are not used for the credentials, so the options are read from the
      // call to fetch.
      const fetch = vi.spyOn(app.platform.window, 'fetch');
      // The data takes the name of the card's own model on purpose, to see whether it replaces it.
      const { header, content } = await show({ data: { name: 'customer', request } });
      expect(fetch.mock.calls.map(([url, options]) => [url, options?.credentials])).toContainEqual([
        request.url,
        undefined,
      ]);

      const { body } = app.platform.network.requests.find(({ method }) => method === 'POST')!;
      const sent = new URLSearchParams(Buffer.from(body!).toString());
      // The texts arrive with their braces, so neither the customer's number nor the token was
      // filled in.
      expect(Object.fromEntries(sent)).toEqual(parameters);
      // The header still shows the card's customer despite the shared name, while the payload
      // shows the rate it asked for.
      expect([header.title, content.body[0].text]).toEqual(['CH12', 7]);
    });

    it('bring data of its own, which reads nothing of the card', async () => {
      const { content } = await show({ $data: { rate: '{customer>/iban}' } });
      // Text from the payload's data is shown as it is and not resolved a second time as a
      // binding.
      expect(content.body[0].text).toBe('{customer>/iban}');

      // A path can carry a model's name too, and this one points at the card's customer. It is
      // refused like a foreign address.
      const other = await show({ data: { json: {}, path: 'customer>/' } });
      expect(other.content.message.details).toContain('another server');
    });
  });

  // Dot segments may come from the manifest but not from data. "notes/{/id}" with "7/../../pay"
  // would end at "cards/pay", so nothing is sent, while "/../orders/" in the manifest itself leads
  // to "orders/7". In the fourth row a tab splits the dots, and URL parsers remove tabs, which
  // makes ".." of them. The fifth shows that encoding the id does not make it acceptable.
  it.each([
    ['notes/{/id}', '7', 'notes/7'],
    ['{{destinations.notes}}/{/id}', '../pay?to=evil', undefined],
    ['notes/{/id}', '7/../../pay?to=evil', undefined],
    ['notes/{/id}', 'x\\..\\.\t.\\pay', undefined],
    ['notes/{= encodeURIComponent(${/id}) }', '7/../../pay;', undefined],
    ['{{destinations.notes}}/../orders/{/id}', '7', 'orders/7'],
    ['{{destinations.notes}}/../orders/{/id}', '7/../../pay?to=evil', undefined],
    ['{{destinations.orders}}/{/id}', '7', 'orders/7'],
    ['{{destinations.orders}}/{/id}', '7/../../pay?to=evil', undefined],
    ['{= "notes" + "/../orders/" + ${/id} }', '7', 'orders/7'],
  ])('sends a form for "%s" nowhere else where the data has the id "%s"', async (url, id, sent) => {
    const { network } = app.platform;
    network.answer(`${OTHER}/ticket`, { json: { id } });
    network.answer(`${BANK}/cards/a.json`, {
      json: listCard(
        {},
        {
          configuration: {
            destinations: {
              notes: { defaultUrl: `${BANK}/cards/notes` },
              orders: { defaultUrl: `${BANK}/cards/notes/../orders` },
            },
            actionHandlers: { submit: { url } },
          },
          data: { request: { url: `${OTHER}/ticket` } },
          header: { title: 'Save', actions: [{ type: 'Submit' }] },
        },
      ),
    });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
    await app.call('performAction', 'bank', '/kaw.card/header');

    const changes = network.requests.filter(({ method }) => method === 'POST');
    // An undefined expectation means that no form may be sent at all, not even to a shortened or
    // corrected address.
    expect(changes.map((request) => request.url)).toEqual(sent ? [`${BANK}/cards/${sent}`] : []);
  });

  // Each case has two rows, one whose kind leads out of the folder and one with the plain "lunch".
  // The second shows that a card does open when the data stays within the folder.
  it.each([
    ['child card', 'forms/{kind}.json', '../partner/gift', 'forms/lunch.json'],
    ['child card', '{kind}.json', '../partner/gift', 'lunch.json'],
    ['child card', '{kind}.json', `${OTHER}/gift`, 'lunch.json'],
    ['child card', '{kind}.json', '\\\\other.example/gift', 'lunch.json'],
    ['child card', 'opener.json', '../partner/gift', 'lunch.json'],
    ['child card', 'opener.json', `${OTHER}/gift`, 'lunch.json'],
    ['payload', 'adaptive.json', '../partner/gift', 'forms/lunch.json'],
    ['payload', 'beside.json', '../partner/gift', 'lunch.json'],
    ['payload', 'beside.json', `${BANK}/partner/gift`, 'lunch.json'],
  ])('opens no %s outside the folder of "%s" for "%s"', async (_, manifest, kind, expected) => {
    const { network } = app.platform;
    const parameters = { manifest, parameters: { kind: '{kind}' } };
    const actions = [{ type: 'ShowCard', parameters }];
    network.answer(`${OTHER}/data`, { json: [{ kind }, { kind: 'lunch' }] });
    network.answer(`${BANK}/cards/a.json`, {
      json: listCard({ data: { request: { url: `${OTHER}/data` } }, item: { actions } }),
    });
    const configuration = { parameters: { kind: {} } };
    // A card whose payload address contains the parameter, so the value from the data passes
    // through a child card before it is used.
    const adaptive = (url: string) => ({
      json: listCard({ url }, { type: 'AdaptiveCard', configuration }),
    });
    network.answer(`${BANK}/cards/adaptive.json`, adaptive('forms/{{parameters.kind}}.json'));
    network.answer(`${BANK}/cards/beside.json`, adaptive('{{parameters.kind}}.json'));
    // Goes one level further: the child gets the parameter and uses it to open a card of its own.
    const inner = [{ type: 'ShowCard', parameters: { manifest: '{{parameters.kind}}.json' } }];
    network.answer(`${BANK}/cards/opener.json`, {
      json: listCard({}, { configuration, header: { title: 'Open', actions: inner } }),
    });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
    for (const index of [0, 1]) {
      await app.call('performAction', 'bank', `/kaw.card/content/groups/0/items/${index}`);
      // The opener only shows a header at first, and its action has to be pressed before it opens
      // the card that the parameter names.
      if (manifest === 'opener.json') {
        const { cardId } = app.received('showCard').at(-1)!;
        await app.call('performAction', cardId, '/kaw.card/header');
      }
    }

    const opened = network.requests.map(({ url }) => url).filter((url) => /lunch|gift/.test(url));
    // Exactly one match: no "gift" on either server, and "lunch" once. Anything that follows the
    // path in the URL is ignored.
    expect(opened).toEqual([expect.stringContaining(`${BANK}/cards/${expected}`)]);
  });

  // The counterpart to the test above. The value stands in the child's own manifest and not in
  // data, so it may climb: "../forms/order" from "cards" gives "forms/order.json" at the root.
  it("opens a payload outside the folder that a child card's own parameter names", async () => {
    const { network } = app.platform;
    const actions = [{ type: 'ShowCard', parameters: { manifest: 'child.json' } }];
    const configuration = { parameters: { form: { value: '../forms/order' } } };
    network.answerAll({
      [`${BANK}/cards/a.json`]: { json: listCard({}, { header: { title: 'a', actions } }) },
      [`${BANK}/cards/child.json`]: {
        json: listCard(
          { url: '{{parameters.form}}.json' },
          { type: 'AdaptiveCard', configuration },
        ),
      },
    });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
    await app.call('performAction', 'bank', '/kaw.card/header');

    expect(network.requests.map(({ url }) => url)).toContain(`${BANK}/forms/order.json`);
  });

  it('opens no child card of another card that data names', async () => {
    const { network, window } = app.platform;
    // The parameters can be an object or a binding for the whole of them, which is why their type
    // is open.
    const opener = (parameters: unknown) =>
      listCard({}, { header: { title: 'a', actions: [{ type: 'ShowCard', parameters }] } });
    await app.call('refreshCard', 'bank', opener({ manifest: listCard({}) }));
    await app.call('performAction', 'bank', '/kaw.card/header');
    const [child] = app.received('showCard');
    // Reads the internal registry, because the id of the child's component is not part of what the
    // app is told.
    const cards = window.kaw.ui.requireSync('kaw/bridge/cardRegistry')._cards;

    // The data imitates parameters that carry the internal id of the bank's child, as if that card
    // were meant to be opened.
    const json = { parameters: { _cardId: cards.get(child.cardId)!.card!.getId() } };
    network.answer(`${OTHER}/data`, { json });
    const manifest = opener('{/parameters}');
    Object.assign(manifest['kaw.card'], { data: { request: { url: `${OTHER}/data` } } });
    await app.call('refreshCard', 'other', manifest);
    await app.call('performAction', 'other', '/kaw.card/header');

    // One call from each opener: the second card opened something under its own name, not under
    // the bank's.
    expect(app.received('showCard').map(({ openerId }) => openerId)).toEqual(['bank', 'other']);
  });

  // Both cards name the same token address, so a token remembered by address alone would pass from
  // one to the other.
  it('keeps a token that was fetched with a login from a card that names its address', async () => {
    const { network } = app.platform;
    const cardWithToken = (tokenUrl: string, url: string) =>
      listCard(
        { data: { request: { url, headers: { 'X-CSRF-Token': '{{csrfTokens.t}}' } } }, item: {} },
        { configuration: { csrfTokens: { t: { data: { request: { url: tokenUrl } } } } } },
      );
    // The token tells which card asked for it, so the assertion can see whose token each request
    // carried.
    network.answer(`${BANK}/cards/token`, ({ headers }) => ({
      headers: { 'X-CSRF-Token': `for ${headers['X-KAW-CARD-ID']}` },
    }));
    network.answer(`${BANK}/cards/a.json`, { json: cardWithToken('token', 'items') });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
    // This card is given as an object and not loaded from the bank, so its request for the token
    // carries no card id.
    await app.call('refreshCard', 'other', cardWithToken(`${BANK}/cards/token`, `${OTHER}/data`));

    const tokenOf = (url: string) =>
      network.requests.findLast((request) => request.url === url)?.headers['x-csrf-token'];
    // The second token was fetched separately and without a card's id. If the first had been
    // reused, both would read "for bank".
    expect([tokenOf(`${BANK}/cards/items`), tokenOf(`${OTHER}/data`)]).toEqual([
      'for bank',
      'for undefined',
    ]);
  });

  // One host lacks encryption and the other is a script. Its closing slashes start a comment in
  // JavaScript, so anything appended to it would not stop it from running.
  it.each(['http://other.example', 'javascript:alert()//'])(
    'shows no page for a URL that disguises %s',
    async (host) => {
      // Has the form of a resource URL of the card "bank", with the real target hidden in the
      // encoded first segment.
      const url = `https://card-resource.invalid/__resource__/${encode(host)}/${encode('bank')}/`;
      await app.call('refreshCard', 'page', {
        'kaw.app': { id: 'test.page', type: 'card' },
        'kaw.card': { type: 'WebPage', data: { json: { url } }, content: { src: '{/url}' } },
      });

      expect(app.manifestOf('page')!['kaw.card'].content.message.type).toBe('error');
    },
  );

  it('asks its own server for a child card, and no more once the card has moved to another', async () => {
    // Lists the query and card id of each request for items. The question mark leaves out the
    // request of the card opened before each test, which has none.
    const asked = () =>
      app.platform.network.requests
        .filter(({ url }) => url.startsWith(`${BANK}/cards/items?`))
        .map(({ url, headers }) => [url.split('?')[1], headers['X-KAW-CARD-ID']]);
    // The filter value goes into the query, so each change of the filter shows up as a request of
    // its own.
    const child = listCard(
      { data: { request: { url: 'items?{filters>/key/value}' } }, item: {} },
      {
        configuration: {
          filters: { key: { type: 'Select', items: [{ key: 'a' }, { key: 'b' }] } },
        },
      },
    );
    const actions = [{ type: 'ShowCard', parameters: { manifest: './child.json' } }];
    app.platform.network.answer(`${BANK}/cards/child.json`, { json: child });
    app.platform.network.answer(`${BANK}/cards/a.json`, {
      json: listCard({ data: { json: [] }, item: {} }, { header: { title: 'Bank', actions } }),
    });
    await app.call('refreshCard', 'bank', `${BANK}/cards/a.json`);
    await app.call('performAction', 'bank', '/kaw.card/header');
    const [{ cardId }] = app.received('showCard');
    await app.call('setFilterValue', cardId, 'key', 'a');

    // The new card keeps the id "bank" but comes from the other server, while the child opened by
    // the old one is still there.
    app.platform.network.answer(`${OTHER}/c.json`, { json: listCard({ item: {} }) });
    await app.call('refreshCard', 'bank', `${OTHER}/c.json`);
    // The same action that led to a request before the move.
    await app.call('setFilterValue', cardId, 'key', 'b');

    // The empty query is from the child's first load, before a key was chosen. Both requests bear
    // the opener's id, not the child's, and "b" is missing because the opener no longer belongs to
    // the bank.
    expect(asked()).toEqual([
      ['', 'bank'],
      ['a', 'bank'],
    ]);
  });
});
