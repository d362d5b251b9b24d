/*
 * Drives a `Connection` against a simulated network and checks what it sends and how it reacts to
 * failures: security tokens, retry delays, protocol versions and server sessions. Each test queues
 * answers for a route, sends requests, and then reads the recorded requests or the rejected
 * promise. The recorded requests, the pause and the security handlers are shared by the tests, so
 * they are reset around each one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../../../src/kaw/base/Log.ts';
import { Connection } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/requestor/Connection.ts';
import type { ModelInterface } from '../../../../../../../../src/kaw/ui/model/odata/v4/ModelInterface.ts';
import Security from '../../../../../../../../src/kaw/ui/security/Security.ts';
import { platform } from '../../../../../../../support/platform.ts';

const SERVICE = 'https://service.example/orders/';
const COMPONENT = 'kaw.ui.model.odata.v4.lib._Requestor';
const VERSION = { 'OData-Version': '4.0' };

let connection: Connection;
/**
 * Null means that nothing holds requests back; a test may also set a pause of its own.
 */
let pause: Promise<unknown> | null;
const onPause = vi.fn<(error: Error) => void>();

beforeEach(() => {
  // The platform outlives a single test, so its log is emptied in place.
  platform.network.requests.length = 0;
  pause = null;
  connection = connect();
});

afterEach(async () => {
  connection.close();
  Security.setSecurityTokenHandlers([]);
  vi.useRealTimers();
  vi.restoreAllMocks();
  // what is still on its way would take the answers of the next test
  await platform.flush();
});

function connect(): Connection {
  const model: Partial<ModelInterface> = {
    isIgnoreETag: () => false,
    onHttpResponse() {},
    // With an error it starts a pause, or joins the one under way; without an error it only
    // reports the current one. The pause clears itself when it ends, so later requests are not
    // held back by it.
    getOrCreateRetryAfterPromise(error) {
      if (error) {
        onPause(error);
        pause ??= Promise.resolve().then(() => {
          pause = null;
        });
      }
      return pause;
    },
  };
  return new Connection({
    serviceUrl: SERVICE,
    headers: {},
    queryParams: '?client=1',
    model: model as ModelInterface,
    withCredentials: false,
  });
}

/**
 * Answers are handed out in the order given, whichever request comes first, and a request beyond
 * the last one gets status 500.
 */
const answers = (route: string, ...list: object[]) =>
  platform.network.answer(
    `${route.replace(' ', ` ${SERVICE}`)}`,
    () => list.shift() ?? { status: 500 },
  );
const sentHeaders = (name: string) =>
  platform.network.requests.map(({ method, headers }) => {
    // Header names are compared in lower case, so callers must pass `name` in lower case.
    const found = Object.entries(headers).find(([one]) => one.toLowerCase() === name);
    return [method, found?.[1]];
  });

it('asks once for a token that several changes lack, and tries them again', async () => {
  const refused = { status: 403, headers: { 'X-CSRF-Token': 'Required' } };
  const done = { headers: { ...VERSION, ETag: 'W/1' }, json: {} };
  // Both first attempts must be refused before either succeeds, hence two refusals ahead of two
  // successes in the shared list.
  answers('POST A', refused, refused, done, done);
  answers('HEAD ?client=1', { headers: { 'X-CSRF-Token': 'secret' } });

  // `If-Match` takes an entity and sends its ETag. The second entity has none, so the header is
  // left out, like `Absent` with its undefined value.
  const both = await Promise.all([
    connection.sendRequest('POST', 'A', { 'If-Match': { '@odata.etag': 'x' } }, '{}'),
    connection.sendRequest('POST', 'A', { 'If-Match': {}, Absent: undefined }, '{}'),
  ]);
  // The ETag of the response header is copied into the body.
  expect(both[0].body).toEqual({ '@odata.etag': 'W/1' });
  expect(sentHeaders('x-csrf-token')).toEqual([
    ['POST', 'Fetch'],
    ['POST', 'Fetch'],
    ['HEAD', 'Fetch'],
    ['POST', 'secret'],
    ['POST', 'secret'],
  ]);
  expect(sentHeaders('if-match').map(([, value]) => value)).toEqual([
    'x',
    undefined,
    undefined,
    'x',
    undefined,
  ]);
  expect(sentHeaders('absent').every(([, value]) => value === undefined)).toBe(true);
});

it('gives up when the new token is refused too', async () => {
  // The value is in lower case here, unlike above, and must still count as a demand for a token.
  // The second refusal ends the attempts; otherwise the request would repeat forever.
  const refused = { status: 403, headers: { 'X-CSRF-Token': 'required' } };
  answers('POST A', refused, refused);
  answers('HEAD ?client=1', {});
  await expect(connection.sendRequest('POST', 'A')).rejects.toMatchObject({ status: 403 });

  // Now fetching the token fails itself, and that error reaches the caller instead of the 403.
  answers('POST A', refused);
  answers('HEAD ?client=1', { status: 404, statusText: 'Gone' });
  await expect(connection.sendRequest('POST', 'A')).rejects.toMatchObject({
    message: 'Could not refresh security token: 404 Gone',
  });
});

it('waits as the server asks', async () => {
  answers('GET A', { status: 503, headers: { 'Retry-After': '5' } }, { headers: VERSION });
  expect((await connection.sendRequest('GET', 'A')).body).toBeNull();
  expect(onPause.mock.calls[0]?.[0]).toMatchObject({ status: 503, retryAfter: expect.any(Date) });

  // A pause already under way is awaited before sending, so its failure becomes the failure of the
  // request.
  pause = Promise.reject(new Error('given up'));
  await expect(connection.sendRequest('GET', 'A')).rejects.toThrow('given up');
});

it('refuses other versions of the protocol', async () => {
  answers('GET A', { json: {} }, { headers: { 'OData-Version': '2.0' } });
  await expect(connection.sendRequest('GET', 'A')).rejects.toThrow(
    "Expected 'OData-Version' header with value '4.0' but received none in response for https://service.example/orders/A",
  );
  await expect(connection.sendRequest('GET', 'A')).rejects.toThrow("but received '2.0'");
});

it('tells a network that fails from a server that does', async () => {
  // Without any response there is no HTTP status, so the error carries 0.
  vi.spyOn(platform.network, 'send').mockRejectedValueOnce(new Error('no way'));
  await expect(connection.sendRequest('GET', 'A')).rejects.toMatchObject({
    status: 0,
    message: 'Network error',
    requestUrl: `${SERVICE}A`,
  });
});

it('takes its headers from a responsible handler, for which changes wait', async () => {
  // Handlers are asked in turn until one returns something. The last would fail the test if it
  // were called.
  Security.setSecurityTokenHandlers([
    () => undefined,
    async () => ({ 'X-Proof': 'mine' }),
    () => expect.unreachable(),
  ]);
  // The result is not awaited here, so the change below has to wait for it by itself. With the
  // handler's header in place, no CSRF token is requested.
  connection.token.processSecurityTokenHandlers();
  answers('POST A', { headers: VERSION });

  await connection.sendRequest('POST', 'A');
  expect([sentHeaders('x-proof'), sentHeaders('x-csrf-token')]).toEqual([
    [['POST', 'mine']],
    [['POST', undefined]],
  ]);
});

it('fails changes when the handler does', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  Security.setSecurityTokenHandlers([async () => ({ Prefer: 'x' })]);
  connection.token.processSecurityTokenHandlers();

  await expect(connection.sendRequest('POST', 'A')).rejects.toThrow('Unsupported header: Prefer');
  expect(error.mock.calls[0]?.[0]).toContain('An error occurred within security token handler: ');
});

it('keeps a session alive for half an hour', async () => {
  // Only intervals and the date are simulated; other timers stay real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  const inSession = { 'KAW-ContextId': 'c1', 'KAW-Http-Session-Timeout': '60' };
  answers('GET A', { headers: { ...VERSION, ...inSession } });
  await connection.sendRequest('GET', 'A');
  answers('HEAD ?client=1', ...Array(100).fill({}));

  // A timeout of 60 seconds leads to a ping every 55 seconds, so nothing is sent after 54,999 ms
  // and the first ping comes one millisecond later.
  vi.advanceTimersByTime(54_999);
  expect(sentHeaders('kaw-contextid')).toEqual([['GET', undefined]]);
  vi.advanceTimersByTime(1);
  expect(sentHeaders('kaw-contextid')[1]).toEqual(['HEAD', 'c1']);
  vi.advanceTimersByTime(60 * 60 * 1000);
  // Half an hour has 1800 seconds, which leaves room for 32 pings of 55 seconds each (1760). The
  // next tick, at 1815, ends the session. The extra one is the GET.
  expect(sentHeaders('kaw-contextid')).toHaveLength(1 + 32);
  expect([connection.session.iSessionTimer, connection.mHeaders]).toEqual([0, {}]);
});

it('leaves a server in peace whose sessions last for a month', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  // 30 days are 2,592,000,000 ms, more than the 2,147,483,647 a timer can hold. A longer delay
  // would fire at once and flood the server with pings.
  const inSession = { 'KAW-ContextId': 'c1', 'KAW-Http-Session-Timeout': '2592000' };
  answers('GET A', { headers: { ...VERSION, ...inSession } });
  await connection.sendRequest('GET', 'A');

  vi.advanceTimersByTime(1000);
  expect(sentHeaders('kaw-contextid')).toEqual([['GET', undefined]]);
});

it('notices that the server has lost the session', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
  // 59 seconds is just below what is supported, as 60 worked above. The context ID is still kept,
  // so the following 500 is taken as a lost session.
  const inSession = { 'KAW-ContextId': 'c1', 'KAW-Http-Session-Timeout': '59' };
  answers('GET A', { headers: { ...VERSION, ...inSession } }, { status: 500, statusText: 'X' });
  await connection.sendRequest('GET', 'A');
  expect(warning).toHaveBeenCalledWith(
    'Unsupported KAW-Http-Session-Timeout header',
    '59',
    COMPONENT,
  );

  await expect(connection.sendRequest('GET', 'A')).rejects.toThrow(
    'Session not found on server: 500 X',
  );
  expect(error).toHaveBeenCalledWith('Session not found on server', undefined, COMPONENT);
  // The context ID must go as well, or later requests would refer to the lost session.
  expect(connection.mHeaders).toEqual({});
});
