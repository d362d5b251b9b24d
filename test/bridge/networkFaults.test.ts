/** Cards whose server, a real one, fails them: they say what is wrong, keep secrets, and heal. */
import { once } from 'node:events';
import { createServer, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { WatchedApp } from '../../tools/steady/WatchedApp.ts';
import { PLATFORMS } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

/**
 * Takes over the whole response. The server adds nothing after it, so a fault has to end the
 * response or destroy it, or the request stays open.
 */
type Fault = (response: ServerResponse) => void;

const dist = useBuild();
const JSON_TYPE = { 'Content-Type': 'application/json' };
/** In the words of the platform. */
const NO_CONNECTION = /fetch|terminated|No answer|ECONNREFUSED/;

/**
 * The URLs are relative, so they resolve against the card's own address and reach the test server
 * whatever its port is. SECRET stands in each URL and in a header, where a careless log entry or
 * error message would pick it up.
 */
const MANIFEST = {
  'kaw.app': { id: 'test.orders', type: 'card' },
  'kaw.card': {
    type: 'List',
    configuration: { csrfTokens: { main: { data: { request: { url: 'token?key=SECRET' } } } } },
    data: {
      request: {
        url: 'orders?key=SECRET',
        headers: { Authorization: 'Bearer SECRET', 'X-CSRF-Token': '{{csrfTokens.main}}' },
      },
    },
    content: { item: { title: '{name}' } },
  },
};

/**
 * Puts SECRET in a header and in the body as well, so that the check after each test notices if
 * either is passed on. Headers given by the caller win over the defaults.
 */
const refusal =
  (status: number, headers: object = {}): Fault =>
  (response) =>
    response.writeHead(status, { ...JSON_TYPE, 'X-Trace': 'SECRET', ...headers }).end('"SECRET"');
const brokenJson: Fault = (response) => response.writeHead(200, JSON_TYPE).end('[{"name": SECRET');
/**
 * Announces 1000 bytes but sends only 20, and drops the connection once they are written. The
 * client thus sees a good status and a started body before the failure.
 */
const cut: Fault = (response) =>
  response
    .writeHead(200, { ...JSON_TYPE, 'Content-Length': 1000 })
    .write('[{"name": "SECRET"}]', () => response.destroy());

describe.each(PLATFORMS)('on %s', (name) => {
  let app: WatchedApp;
  let server: Server;
  let port: number;
  /** By path, what the server does in place of its answer. */
  let faults: Record<string, Fault>;
  let asked: string[];
  let token: string;

  // One app serves all tests of a platform, so each test has to clean up after itself. Vitest runs
  // the returned function once they are done.
  beforeAll(async () => {
    app = new WatchedApp(dist, name, { http: true });
    await app.call('setLogLevel', 'WARN');
    return () => app.close();
  });

  beforeEach(async () => {
    app.forget();
    // Port 0 asks the system for a free port; goOnline then stores the one it got.
    [faults, asked, token, port] = [{}, [], 'SECRET-1', 0];
    server = createServer(({ url = '', headers }, response) => {
      const path = url.slice(1).replace(/\?.*/, '');
      const body = path === 'card' ? MANIFEST : [{ name: 'one' }];
      const isExpired = path === 'orders' && headers['x-csrf-token'] !== token;
      // A fault set by the test goes before the token check. Otherwise only orders insists on the
      // current token, and its 403 with Required is the usual sign that a new one must be fetched.
      const fault = faults[path] ?? (isExpired && refusal(403, { 'X-CSRF-Token': 'Required' }));

      // Noted before answering, so failed requests count too.
      asked.push(path);
      if (fault) {
        fault(response);
      } else {
        response.writeHead(200, { ...JSON_TYPE, 'X-CSRF-Token': token }).end(JSON.stringify(body));
      }
    });
    await goOnline();
  });

  afterEach(async () => {
    // The card goes first, while its server still runs, and the checks come last, so they also
    // cover what is logged while both shut down. Searching for SECRET finds the tokens too, as
    // they begin with it.
    await app.call('destroyCard', 'a');
    await goOffline();
    expect(JSON.stringify([app.platform.events, app.log])).not.toContain('SECRET');
    // people read it, and can't read those
    expect(app.log.join()).not.toContain('card-resource.invalid');
    expect(app.getEscapes()).toEqual([]);
  });

  // After goOffline this listens on the same port again, so addresses already given to the card
  // stay valid.
  async function goOnline(): Promise<void> {
    await once(server.listen(port, '127.0.0.1'), 'listening');
    port = (server.address() as AddressInfo).port;
  }

  // Closing alone waits for connections that are kept alive, so these are ended as well; otherwise
  // the close event could be long in coming.
  async function goOffline(): Promise<void> {
    server.close().closeAllConnections();
    await once(server, 'close');
  }

  const cardUrl = () => `http://127.0.0.1:${port}/card?key=SECRET`;
  const refresh = () => app.call('refreshCard', 'a', cardUrl());
  const content = () => app.manifestOf('a')?.['kaw.card'].content;
  const timesAsked = (path: string) => asked.filter((one) => one === path).length;

  // A message without details is judged by its description.
  function expectError(reason: RegExp): void {
    const { type, description, details = description } = content().message;
    expect([type, details]).toEqual(['error', expect.stringMatching(reason)]);
  }

  // Refreshes the same card, without destroying it first, once the server behaves again. It sends
  // requests of its own, which the tests that count them have to include.
  async function expectHealing(): Promise<void> {
    faults = {};
    await refresh();
    expect(content()).toMatchObject({ groups: [{ items: [{ title: 'one' }] }] });
  }

  describe.each(['card', 'token', 'orders'])('a request for the %s', (path) => {
    it.each([
      ['is not authorised', refusal(401, { 'WWW-Authenticate': 'Bearer SECRET' }), /Unauthorized/],
      ['finds nothing', refusal(404), /Not Found/],
      ['is one too many', refusal(429), /Too Many Requests/],
      ['gets broken JSON', brokenJson, /not valid JSON/],
      ['is cut off', cut, NO_CONNECTION],
    ])('%s', async (_case, fault, reason) => {
      faults[path] = fault;
      await refresh();
      expectError(reason);
      await expectHealing();
    });
  });

  it.each(['text/plain', 'application/xml'])('gets its entries as %s', async (type) => {
    faults.orders = (response) =>
      response.writeHead(200, { 'Content-Type': type }).end('<row>SECRET</row>');
    await refresh();
    expectError(/in place of JSON/);
    await expectHealing();
  });

  it('gets a single record in place of its entries', async () => {
    faults.orders = (response) =>
      response.writeHead(200, JSON_TYPE).end('{"name": "one", "lines": []}');
    await refresh();
    expectError(/in place of a list/);
    await expectHealing();
  });

  it.each([
    ['its manifest', cardUrl],
    [
      'its data',
      () => JSON.stringify(MANIFEST).replace(/"(?=\w+\?key)/g, `"http://127.0.0.1:${port}/`),
    ],
  ])('is offline for %s', async (_case, manifest) => {
    await goOffline();
    await app.call('refreshCard', 'a', manifest());
    expectError(NO_CONNECTION);
    await goOnline();
    await expectHealing();
  });

  // Retry-After counts seconds, so at 6999 ms there must be neither a second request nor any
  // content. The long advance afterwards shows that the card stops at two requests and then
  // reports the status.
  it.each([429, 503])('tries once more after a %i, when the server says', async (status) => {
    faults.orders = refusal(status, { 'Retry-After': '7' });
    await refresh();
    await app.platform.clock.advance(6999);
    expect([timesAsked('orders'), content()]).toEqual([1, undefined]);

    await app.platform.clock.advance(60_000);
    expect(timesAsked('orders')).toBe(2);
    expectError(new RegExp(String(status)));
    await expectHealing();
  });

  it('renews an expired token unnoticed, and gives up where the new one is refused too', async () => {
    await refresh();
    token = 'SECRET-2';
    await expectHealing();
    // The first refresh asks for the token once and the orders once. The second sends the token it
    // kept, is refused, fetches a new one and repeats: two for the token, three for the orders.
    expect([timesAsked('token'), timesAsked('orders')]).toEqual([2, 3]);

    faults.orders = refusal(403, { 'X-CSRF-Token': 'Required' });
    await refresh();
    // Two more than before: one attempt, and one with a renewed token. A card that kept renewing
    // would go beyond five.
    expect(timesAsked('orders')).toBe(5);
    expectError(/403/);
    await expectHealing();
  });

  it.each(['card', 'token', 'orders'])(
    'ignores the %s that comes after the end of the card',
    async (path) => {
      await expectHealing();
      await app.call('destroyCard', 'a');
      const before = app.countHoldings();
      app.forget();

      // Makes a token kept from the first load invalid, so that the token is requested again in
      // the case that waits for it.
      token = 'SECRET-2';
      // The card is destroyed while its request is still open, and the answer follows only then.
      // The path was noted before the fault ran, so emptying the list here leaves only what is
      // asked after the end, which must be nothing.
      faults[path] = (response) => {
        app.send('destroyCard', 'a');
        asked = [];
        response
          .writeHead(200, { ...JSON_TYPE, 'X-CSRF-Token': token })
          .end(JSON.stringify(MANIFEST));
      };
      await refresh();
      // The holdings were counted after a card had been loaded and destroyed once, so a difference
      // comes from the card that ended early.
      expect([asked, app.platform.events, app.log, app.countHoldings()]).toEqual([
        [],
        [],
        [],
        before,
      ]);
      await expectHealing();
    },
  );
});
