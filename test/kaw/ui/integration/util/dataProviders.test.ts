/*
 * Runs data providers inside real cards against a simulated network. A test creates a card, starts
 * a provider for a data section and lets pending work finish with platform.flush(), after which
 * the outcomes, the requests and the logged errors can be compared. Some tests hold the answers
 * back and give them in an order of their own, to check which load wins. Cards and hosts go into a
 * shared list and are destroyed after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Answer } from '../../../../../platform/Network.ts';
import Log from '../../../../../src/kaw/base/Log.ts';
import ServiceFactoryRegistry from '../../../../../src/kaw/ui/core/service/ServiceFactoryRegistry.ts';
import { Extension } from '../../../../../src/kaw/ui/integration/Extension.ts';
import { Host } from '../../../../../src/kaw/ui/integration/Host.ts';
import type {
  ConfigurationSection,
  DataRequest,
  DataSection,
} from '../../../../../src/kaw/ui/integration/manifest.ts';
import { Data } from '../../../../../src/kaw/ui/integration/services/Data.ts';
import type { DataProvider } from '../../../../../src/kaw/ui/integration/util/DataProvider.ts';
import { DataProviderFactory } from '../../../../../src/kaw/ui/integration/util/DataProviderFactory.ts';
import { ExtensionDataProvider } from '../../../../../src/kaw/ui/integration/util/ExtensionDataProvider.ts';
import OAuth3LOHelper from '../../../../../src/kaw/ui/integration/util/OAuth3LOHelper.ts';
import { SkeletonCard } from '../../../../../src/kaw/ui/integration/util/SkeletonCard.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';

const API = 'https://api.example/a';
const owned: { destroy(): void }[] = [];
let errors: string[];

beforeEach(() => {
  errors = [];
  // The void keeps the new length, which push() gives, from becoming the result of the mocked
  // function.
  vi.spyOn(Log, 'error').mockImplementation((message) => void errors.push(message));
  vi.spyOn(Log, 'warning').mockImplementation(() => {});
});
afterEach(() => {
  // splice(0) empties the list as it hands out the objects, so the next test starts with none to
  // destroy.
  for (const object of owned.splice(0)) {
    object.destroy();
  }
});

/**
 * The base URL makes cards.example the card's own server, while API lies on another one. Of the
 * two services, 'Feed' works once a test has registered 'test.Feed', and 'Lost' names a factory
 * that these tests do not register.
 */
async function createCard(configuration: ConfigurationSection = {}, host?: Host) {
  const card = new SkeletonCard({ host, baseUrl: 'https://cards.example/one/' }).setManifest({
    'kaw.app': { id: 'test.data', type: 'card' },
    'kaw.zt5': { services: { Feed: { factoryName: 'test.Feed' }, Lost: { factoryName: 'none' } } },
    'kaw.card': { type: 'List', configuration },
  });
  owned.push(card);
  card.refresh();
  await platform.flush();
  // What the card logged and requested while it started is thrown away, so that tests count only
  // their own. Both lists belong to the whole test and not to one card: a card created later also
  // wipes what earlier ones have left.
  errors.length = 0;
  platform.network.requests.length = 0;
  return card;
}

function start(card: SkeletonCard, section: DataSection) {
  return startProvider(card.getDataProviderFactory()!.create(section, card.getServiceManager())!);
}

/** Answers the list that its outcomes go into: data, or error messages. */
function startProvider(provider: DataProvider) {
  // The list is still empty when it is returned and fills as events arrive, so callers flush
  // before they compare it.
  const outcomes: unknown[] = [];
  provider
    .attachDataChanged((event) => outcomes.push(event.getParameter('data')))
    .attachError((event) => outcomes.push(`error: ${event.getParameter('message')}`))
    .triggerDataUpdate();
  return outcomes;
}

/** A provider whose loads the test answers, in any order. It loads anew when "n" changes. */
async function startHeld() {
  const card = await createCard();
  // Holds one resolve function for each load, in the order in which the loads start: answers[0]
  // belongs to the first. Giving it a rejected promise makes that load fail.
  const answers: ((data: unknown) => void)[] = [];
  const extension = Object.assign(new Extension(), {
    load: () => new Promise((resolve) => answers.push(resolve)),
  });
  const model = new JSONModel({ n: 1 });
  card.setModel(model, 'm');
  const factory = new DataProviderFactory({ card, extension });
  const provider = factory.create({ extension: { method: 'load', args: ['{m>/n}'] } })!;
  const outcomes = startProvider(provider);
  // After this flush the load for n = 1 is under way, so callers can rely on answers[0].
  await platform.flush();
  return { model, factory, provider, answers, outcomes };
}

async function load(request: DataRequest, answer: Answer = { json: 1 }, host?: Host) {
  // The answer is registered for API under the method in capitals, GET if there is none. A url in
  // the request replaces API in the section, but not here.
  platform.network.answer(`${request.method?.toUpperCase() ?? 'GET'} ${API}`, answer);
  const outcomes = start(await createCard({}, host), { request: { url: API, ...request } });
  await platform.flush();
  return outcomes;
}

function sent() {
  // Bodies go out as bytes and are decoded for comparison. A null body stays null.
  return platform.network.requests.map(({ body, ...request }) => ({
    ...request,
    body: body && new TextDecoder().decode(body as Uint8Array),
  }));
}

const noData = 'error: The server has answered with a text or an error in place of JSON data';

describe('a request', () => {
  const json = { 'content-TYPE': 'Application/JSON; charset=utf-8' };

  // Without a method the parameters go into the query, before a '#': null gives 'a=', a list of
  // plain values is joined to '1,2', and objects or lists of objects become JSON. A POST sends
  // them as a form, unless the content type asks for JSON, in whatever case that is written.
  // 'data.json' is found in the card's folder, '/data.json' at the root of its server.
  it.each<[DataRequest, object]>([
    [{ parameters: { a: 1, b: 'x y' } }, { url: `${API}?a=1&b=x+y`, body: null }],
    [{ url: `${API}?q=0#top`, parameters: { a: null } }, { url: `${API}?q=0&a=#top` }],
    [{ parameters: { day: { value: 'x' } } }, { url: `${API}?day=%7B%22value%22%3A%22x%22%7D` }],
    [
      { parameters: { ids: [1, 2], rows: [{ a: 1 }] } },
      { url: `${API}?ids=1%2C2&rows=%5B%7B%22a%22%3A1%7D%5D` },
    ],
    [
      { parameters: { from: new Date(Date.UTC(2027, 0, 31, 23)) } },
      { url: `${API}?from=2027-01-31T23%3A00%3A00.000Z` },
    ],
    [{ url: 'data.json' }, { url: 'https://cards.example/one/data.json' }],
    [{ url: '/data.json' }, { url: 'https://cards.example/data.json' }],
    [
      { method: 'post', parameters: { a: 1 } },
      { method: 'POST', body: 'a=1' },
    ],
    [{ method: 'PUT', headers: json, parameters: { a: 1 } }, { body: '{"a":1}' }],
    [{ dataType: 'xml' }, { headers: { accept: 'application/json' } }],
    [{ headers: { Accept: 'text/csv' } }, { headers: { accept: 'text/csv' } }],
  ])('%j goes out as %j', async (request, expected) => {
    await load(request);
    // Only the named fields are compared, but the lists must be equally long, so exactly one
    // request has gone out.
    expect(sent()).toMatchObject([expected]);
  });

  const typed = (type: string, body: string) => ({ headers: { 'Content-Type': type }, body });

  // JSON counts only under a JSON type: '{"a":1}' as text/plain is refused, while '17' passes as a
  // text. An answer with errors fails if these have messages; an empty list, or entries with a
  // mere code, are ordinary data. The message for broken JSON must not quote the answer, which the
  // lookahead for 'secret' checks.
  it.each<[Answer, unknown]>([
    [typed('Application/Problem+JSON;x=1', '{"a":1}'), { a: 1 }],
    [typed('text/json', '{"a":1}'), { a: 1 }],
    [typed('text/plain', '{"a":1}'), noData],
    [typed('text/plain', '17'), '17'],
    [typed('application/xml', '<a/>'), noData],
    [{ ...typed('application/json', ''), status: 204 }, ''],
    [{ json: { errors: [{ message: 'No' }], data: null } }, noData],
    [{ json: { data: { rows: null }, errors: [{ message: 'No' }] } }, noData],
    [{ json: { errors: [], data: null } }, { errors: [], data: null }],
    [{ json: { errors: [{ code: 'E12' }] } }, { errors: [{ code: 'E12' }] }],
    [{ json: { errors: ['E12'], id: 7 } }, { errors: ['E12'], id: 7 }],
    [typed('application/json', '{secret'), expect.stringMatching(/^error: Syntax(?!.*secret)/)],
    [{ status: 404, statusText: 'Not Found' }, 'error: 404 Not Found'],
    [
      { status: 503, statusText: 'Busy', headers: { 'Retry-After': 'Fri, 31 Dec' } },
      'error: 503 Busy',
    ],
    [{ status: 503, statusText: 'Busy', headers: { 'Retry-After': '86400' } }, 'error: 503 Busy'],
  ])('that is answered with %j gives %j', async (answer, outcome) => {
    expect(await load({}, answer)).toEqual([outcome]);
    // Also proves that a 503 is not repeated when its Retry-After is a date or as long as 86400
    // seconds.
    expect(sent()).toHaveLength(1);
  });

  // Answers are matched to the requests by their order, and a part with status 204 gives an empty
  // object. One part for two requests, or one failed part, fails the whole load.
  it.each([
    [['200 OK\r\n\r\n[1]', '204 No Content\r\n\r\n'], { a: [1], b: {} }],
    [['200 OK\r\n\r\n1'], 'error: Batch responses do not match the batch requests.'],
    [['404 Gone\r\n\r\n'], "error: One of batch requests fails with '404 Gone'"],
  ])('in a batch that is answered with %j gives %j', async (parts, outcome) => {
    const body = parts.map(
      (part) => `--b\r\nContent-Type:application/http\r\n\r\nHTTP/1.1 ${part}\r\n`,
    );
    const batch = { a: { method: 'GET', url: 'A' }, b: { method: 'GET', url: 'B' } };
    const answer = typed('multipart/mixed; boundary=b', `${body.join('')}--b--`);

    expect(await load({ method: 'POST', parameters: { lost: 1 }, batch }, answer)).toEqual([
      outcome,
    ]);
    // The body starts with the batch although parameters are given as well. The s flag lets the
    // dots run across line breaks.
    expect(sent()[0].body).toMatch(/^--batch.*GET A .*GET B /s);
  });

  it("passes the host's hooks, and is refused where they spoil it", async () => {
    const host = new Host();
    owned.push(host);
    // The hook copies what it finds in accept, which shows that the default header is set before
    // the host is asked.
    host.modifyRequestHeaders = (headers) => ({ ...headers, seen: headers.accept });
    await load({ url: 'data.json' }, undefined, host);
    expect(sent()[0].headers.seen).toBe('application/json');

    host.modifyRequest = ({ url, options }) => ({ url, options: { ...options, mode: 'navigate' } });
    // The load fails before anything is fetched with that mode. load() creates a new card and
    // thereby empties the error list, so the two messages below come from this request alone.
    expect(await load({}, undefined, host)).toEqual(['error: Invalid request']);
    expect(errors).toEqual([
      'Request is not valid. Mode is not among cors,no-cors,same-origin',
      'Invalid request',
    ]);
  });

  it("takes the host's login to the card's own server, and to none that only data names", async () => {
    const host = new Host();
    owned.push(host);
    const added = { authorization: 'secret', 'accept-language': 'de' };
    // 'data.json' resolves to the card's own server and gets both headers. API is named by the
    // data section only, so there the authorization is left out and the harmless language stays.
    host.modifyRequestHeaders = (headers) => ({ ...headers, ...added });

    await load({ url: 'data.json' }, undefined, host);
    expect(sent()[0].headers).toMatchObject(added);
    await load({}, undefined, host);
    expect(sent()[0].headers).toEqual({ accept: 'application/json', 'accept-language': 'de' });
  });
});

describe('a bound section', () => {
  it('keeps the types of its values, and loads once for all changes of a turn', async () => {
    const card = await createCard();
    // The text looks like a binding to /count, and has to arrive unchanged. The count has to stay
    // a number.
    const model = new JSONModel({ count: 1, text: 'a "{/count}"' });
    card.setModel(model, 'm');
    const outcomes = start(card, { json: { count: '{m>/count}', text: '{m>/text}' } });
    await platform.flush();

    model.setProperty('/count', 2);
    model.setProperty('/count', 3);
    await platform.flush();
    // A forced refresh that changes no value must not load again, or the outcomes would have a
    // third entry.
    model.refresh(true);
    await platform.flush();
    expect(outcomes).toEqual([1, 3].map((count) => ({ count, text: 'a "{/count}"' })));
  });

  it.each([
    ['at once', 1, ['page=1', 'of=1']],
    ['when it has been asked for again', 2, ['page=1', 'page=2', 'of=2']],
  ])('waits for the data that it reads, which comes %s', async (_case, latest, queries) => {
    const card = await createCard();
    const user = new JSONModel();
    const page = new JSONModel({ n: 1 });
    card.setModel(user, 'user').setModel(page, 'page');
    // The answer changes /n while the user is being loaded. With latest = 1 nothing changes, and
    // 'of=1' follows. With latest = 2 the user is out of date at once and is asked for again as
    // 'page=2'; the id is the last character of that URL, so 'of=2' follows, and 'of=1' must not
    // go out in between.
    platform.network.answer(API, ({ url }) => {
      page.setProperty('/n', latest);
      return { json: { id: url.slice(-1) } };
    });
    card
      .getDataProviderFactory()!
      .create({ name: 'user', request: { url: `${API}?page={page>/n}` } })!
      .attachDataChanged((event) => user.setData(event.getParameter('data')))
      .triggerDataUpdate();

    start(card, { request: { url: `${API}?of={user>/id}` } });
    await platform.flush();
    expect(sent().map(({ url }) => url)).toEqual(queries.map((query) => `${API}?${query}`));
  });

  it.each([
    ['data', () => 'new', 'new'],
    ['a failure', () => Promise.reject('new'), 'error: new'],
  ])('drops an answer that %s has overtaken', async (_case, later, outcome) => {
    const { model, answers, outcomes } = await startHeld();
    model.setProperty('/n', 2);
    await platform.flush();

    // The second load is answered first. When it fails, its failure must stand as well, and the
    // old data must not cover it.
    answers[1](later());
    await platform.flush();
    answers[0]('old');
    await platform.flush();
    expect(outcomes).toEqual([outcome]);
  });

  it('waits for the data for a changed value, and drops that for the former one, also where that load has started later', async () => {
    const { model, factory, provider, answers, outcomes } = await startHeld();
    let goOn = () => {};
    // The executor runs at once, so goOn is already the real resolve function when the dependency
    // is added. As that is a function reading the variable, clearing pending later changes what it
    // gives.
    let pending: Promise<void> | undefined = new Promise((resolve) => {
      goOn = resolve;
    });
    provider.addDependency(() => pending);
    provider.triggerDataUpdate();
    await platform.flush();
    pending = undefined;
    provider.triggerDataUpdate();
    await platform.flush();

    model.setProperty('/n', 2);
    goOn();
    await platform.flush();
    // The copy records what had arrived when the wait ended. Comparing the live list would also
    // pass if the data came too late.
    const atTheEnd = factory.getPendingUpdate()!.then(() => [...outcomes]);
    answers[1]('old');
    await platform.flush();
    answers[2]('new');
    expect(await atTheEnd).toEqual(['new']);
  });

  it('has the data for a changed value when the wait for that ends, also if loads are repeated', async () => {
    const { model, factory, answers, outcomes } = await startHeld();
    answers[0]('first');
    await platform.flush();

    model.setProperty('/n', 2);
    await platform.flush();
    const atTheEnd = factory.getPendingUpdate()!.then(() => [...outcomes]);
    // The repetition is asked for while the load for n = 2 is still open. Answering that one load
    // has to be enough to end the wait, with 'second' already in the list.
    factory.repeatLoads();
    await platform.flush();
    answers[1]('second');
    expect(await atTheEnd).toEqual(['first', 'second']);
  });

  it('has the data for a changed value also where the answer for the former one never comes', async () => {
    const { model, factory, answers, outcomes } = await startHeld();
    answers[0]('first');
    const leading = factory.create({ extension: { method: 'load', args: ['{m>/lead}'] } })!;
    startProvider(leading);
    await platform.flush();
    answers[1]('leads to 1');
    await platform.flush();

    // answers[2] belongs to n = 2 and stays open to the end. The change of /lead starts
    // answers[3], whose data sets n to 3 and so starts answers[4]. The wait has to end with that
    // one, and not hang on the load that nobody needs any more.
    model.setProperty('/n', 2);
    await platform.flush();
    model.setProperty('/lead', 3);
    await platform.flush();
    const onUpdated = vi.fn();
    factory.whenUpdated().then(onUpdated);
    // Attached only now, so that the first data of the leading provider has not changed n.
    leading.attachDataChanged(() => model.setProperty('/n', 3));
    answers[3]('leads to 3');
    await platform.flush();
    answers[4]('third');
    await platform.flush();
    expect([outcomes, onUpdated.mock.calls.length]).toEqual([['first', 'third'], 1]);
  });

  it('has it then also where other data leads to it that hangs for the former value, and after a refresh', async () => {
    const { model, factory, provider, answers } = await startHeld();
    const load = (...args: string[]) => ({ method: 'load', args });
    startProvider(factory.create({ name: 'region', extension: load('{m>/n}') })!);
    startProvider(factory.create({ extension: load('{m>/n}', '{region>/id}') })!);
    await platform.flush();
    // The rows read the region, so answers[2] exists only after answers[1] has been given and the
    // flush has run. That is why the flush stands inside the loop.
    for (const index of [0, 1, 2]) {
      answers[index]('first');
      await platform.flush();
    }

    for (const n of [2, 3]) {
      model.setProperty('/n', n);
      await platform.flush();
    }
    const onUpdated = vi.fn();
    factory.whenUpdated().then(onUpdated);
    // Each change of n starts the held provider and the region: 3 and 4 for n = 2, 5 and 6 for n =
    // 3. The region of 2 stays open, so no rows were loaded for it, and answer 6 starts the rows
    // as number 7. The refresh below adds number 8, which takes the place of the open number 5.
    answers[6]('region of 3');
    await platform.flush();
    expect(answers).toHaveLength(8);
    answers[7]('rows of 3');
    provider.triggerDataUpdate();
    await platform.flush();
    answers[8]('refreshed');
    await platform.flush();
    expect(onUpdated).toHaveBeenCalledOnce();
  });

  it('waits for the entries of a filter, but not while they are only read again', async () => {
    const { factory, answers } = await startHeld();
    const entries = factory.create({ extension: { method: 'load' } }, null, true)!;
    const rows = factory.create({ extension: { method: 'load', args: ['{filters>/region}'] } })!;
    // In the first round the rows wait for the entries, so there are two loads, the held one and
    // the entries. Answering them starts the rows. In the second round entries and rows start
    // together, which makes five. Answering answers[1] again then does nothing, as a promise
    // settles only once.
    for (const isThere of [false, true]) {
      startProvider(entries);
      startProvider(rows);
      await platform.flush();
      expect(answers).toHaveLength(isThere ? 5 : 2);
      answers[1]('entries');
      await platform.flush();
    }
  });
});

describe('other sources', () => {
  it.each<[DataSection, string]>([
    [{ service: 'Lost' }, 'Card data service unavailable.'],
    [
      { extension: { method: 'load' } },
      "The extension module is not loaded properly or doesn't export a correct value.",
    ],
  ])('%j fails', async (section, message) => {
    // The card has no extension, and no factory is known for 'Lost'. Both show up as an error
    // event of the provider, not as an exception.
    const outcomes = start(await createCard(), section);
    await platform.flush();
    expect(outcomes).toEqual([`error: ${message}`]);
  });

  it('an extension that fails for one month does not show the former one in its place', async () => {
    const answers: ((data: unknown) => void)[] = [];
    const extension = Object.assign(new Extension(), {
      load: () => new Promise((resolve) => answers.push(resolve)),
    });
    const provider = new ExtensionDataProvider({}, extension);
    provider.setConfiguration({ extension: { method: 'load' } });
    const outcomes: string[] = [];
    provider
      .attachDataChanged(() => outcomes.push('data'))
      .attachError(() => outcomes.push('error'));

    provider.triggerDataUpdate();
    provider.triggerDataUpdate();
    await platform.flush();
    // The later load fails first. The data of the earlier one then comes too late and must not be
    // reported, as it would look like the answer to the later request.
    answers[1](Promise.reject('down'));
    await platform.flush();
    answers[0]('January');
    await platform.flush();
    expect(outcomes).toEqual(['error']);
  });

  it('a service gives its data and its changes, and is left alone at the end', async () => {
    const service = new Data();
    vi.spyOn(service, 'getData').mockResolvedValue('first');
    const attach = vi.spyOn(service, 'attachDataChanged');
    const detach = vi.spyOn(service, 'detachDataChanged');
    ServiceFactoryRegistry.register('test.Feed', { createInstance: async () => service });

    const card = await createCard();
    const outcomes = start(card, { service: { name: 'Feed', parameters: { top: 3 } } });
    await platform.flush();
    // The handler that the provider has attached is called directly, as the service would do on a
    // change. Its event is a plain object with data.
    const [handler, parameters] = attach.mock.calls[0];
    handler({ data: 'second' });
    // Destroying the card must detach the very same function. The card stays in the owned list, so
    // afterEach destroys it a second time.
    card.destroy();

    expect([outcomes, parameters]).toEqual([['first', 'second'], { top: 3 }]);
    expect(detach).toHaveBeenCalledWith(handler);
  });
});

describe('a token', () => {
  const guarded = { request: { url: API, headers: { 'X-CSRF-Token': '{{csrfTokens.t}}' } } };
  // With a path the token is read from the JSON answer, without one from the response header.
  const tokenAt = (url: string, path?: string) => ({
    csrfTokens: { t: { data: { request: { url }, path } } },
  });
  const count = (url: string) => sent().filter((request) => request.url === url).length;

  it('is fetched once for all cards, and once more each time it expires', async () => {
    // Cards share their tokens by source, so these tests use token URLs of their own; one kept
    // from another test could spoil the counts.
    const url = 'https://api.example/token';
    let valid = 't1';
    platform.network.answer(url, () => ({ headers: { 'X-CSRF-Token': valid } }));
    platform.network.answer(API, ({ headers }) =>
      headers['x-csrf-token'] === valid
        ? { json: valid }
        : { status: 403, headers: { 'X-CSRF-Token': 'Required' } },
    );
    const cards = [await createCard(tokenAt(url)), await createCard(tokenAt(url))];

    // In round 1 both cards need a token and one fetch serves them. In round 2 both still send
    // 't1', are refused with the header 'Required', and again share one fetch before they repeat
    // their loads. So the number of fetches equals the round.
    for (const round of [1, 2, 3]) {
      valid = `t${round}`;
      const outcomes = cards.map((card) => start(card, guarded));
      await platform.flush();
      expect([outcomes, count(url)]).toEqual([[[valid], [valid]], round]);
    }

    // a server in trouble has refused none
    for (const answer of [{ status: 500 }, { json: 'well again' }]) {
      platform.network.answer(API, answer);
      start(cards[0], guarded);
      await platform.flush();
    }
    expect(count(url)).toBe(3);
  });

  it('that is refused twice fails the load', async () => {
    const url = 'https://api.example/refused';
    platform.network.answer(url, { json: { token: 'x' } });
    platform.network.answer(API, {
      status: 403,
      statusText: 'No',
      headers: { 'X-CSRF-Token': 'required' },
    });

    const outcomes = start(await createCard(tokenAt(url, '/token')), guarded);
    await platform.flush();
    // Two requests to API: the first one and a single repetition with a new token. A second
    // refusal ends it, so there is no endless loop.
    expect([outcomes, count(API)]).toEqual([['error: 403 No'], 2]);
  });

  // Lacks the header that marks a refused token, so the load cannot tell the reason and is not
  // repeated.
  const old = { status: 403, statusText: 'Old' };
  it.each([
    ['a service refuses it in a way of its own', 'passes', old, 'error: 403 Old'],
    ['an extension or a host has thrown for the answer', 'throws', old, 'error: Refused'],
    ['it is refused as a success', 'error', { json: { error: { code: 'CSRF' } } }, noData],
    [
      'a login comes in place of data',
      'login',
      { headers: { 'Content-Type': 'text/html' }, body: '<input type="password">' },
      noData,
    ],
  ])('is fetched anew by the next load where %s', async (_, reaction, refusal, failure) => {
    const url = `https://api.example/${reaction}`;
    let valid = 't1';
    platform.network.answer(url, () => ({ headers: { 'X-CSRF-Token': valid } }));
    platform.network.answer(API, ({ headers }) =>
      headers['x-csrf-token'] === valid ? { json: valid } : refusal,
    );
    const host = new Host();
    owned.push(host);
    // Calls the original method on the host, so that only the reaction to a refusal differs. The
    // other reactions serve just to give each case its own token URL.
    host.fetch = async (...request) => {
      const response = await Host.prototype.fetch.apply(host, request);
      if (reaction === 'throws' && !response.ok) {
        throw 'Refused';
      }
      return response;
    };
    const card = await createCard(tokenAt(url), host);
    const outcomes = [];
    // The first load fetches 't1' and passes. The second still sends 't1' to a server that wants
    // 't2', and fails without a repetition. The third must not use the old token again: it fetches
    // 't2' and passes, which makes two fetches.
    for (const token of ['t1', 't2', 't2']) {
      valid = token;
      outcomes.push(start(card, guarded));
      await platform.flush();
    }
    expect([outcomes, count(url)]).toEqual([[['t1'], [failure], ['t2']], 2]);
  });

  it('is asked for again after a failure, and not at all where the host has one', async () => {
    const url = 'https://api.example/shaky';
    const host = new Host();
    owned.push(host);
    const card = await createCard(tokenAt(url), host);
    platform.network.answer(API, ({ headers }) => ({ json: headers['x-csrf-token'] }));
    const loadWith = async (answer: Answer) => {
      platform.network.answer(url, answer);
      const outcomes = start(card, guarded);
      await platform.flush();
      return outcomes;
    };

    expect(await loadWith({ status: 500, statusText: 'Down' })).toEqual([
      'error: The request for a CSRF token to https://api.example/shaky has failed: 500 Down',
    ]);
    // A failed fetch must not be kept as the token's state, or this load would fail like the one
    // before.
    expect(await loadWith({ headers: { 'X-CSRF-Token': 'healed' } })).toEqual(['healed']);
    host.getCsrfToken = () => 'own';
    // A token request would fail here with 500, so getting 'own' shows that the host's token was
    // used in its place.
    expect(await loadWith({ status: 500 })).toEqual(['own']);
  });
});

describe('consent', () => {
  // Consent is needed only with status 502; the same header on a 500 says nothing. The status
  // 'error' in the header also marks a consent that has failed.
  it.each([
    [502, { status: 'error' }, true, true],
    [502, { status: 'open' }, true, false],
    [500, { status: 'error' }, false, false],
  ])('is read from the status %i and the header %j', (status, header, isNeeded, hasError) => {
    const response = new Response('', {
      status,
      headers: { 'kaw-3lo-flow': btoa(JSON.stringify(header)) },
    });
    expect(!!OAuth3LOHelper.needsConsent(response)).toBe(isNeeded);
    expect(OAuth3LOHelper.hasConsentError(response)).toBe(hasError);
  });

  it('refreshes the cards that still wait for it, once', async () => {
    const cards = [await createCard(), await createCard()];
    const refreshes = cards.map((card) => vi.spyOn(card, 'refreshData'));
    // The first card is registered twice and still refreshed once. The second has left before the
    // consent comes. A second consent finds nobody waiting, so the counts stay at 1 and 0.
    for (const card of [...cards, cards[0]]) {
      OAuth3LOHelper.registerCard('id', card);
    }
    OAuth3LOHelper.unregisterCard('id', cards[1]);

    OAuth3LOHelper.handleConsent('id');
    OAuth3LOHelper.handleConsent('id');
    expect(refreshes.map((spy) => spy.mock.calls.length)).toEqual([1, 0]);
  });
});
