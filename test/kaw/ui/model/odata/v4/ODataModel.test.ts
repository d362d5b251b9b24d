/*
 * Checks what an OData V4 model accepts, resolves, sends and reports, mainly by calling it
 * directly rather than through controls. openOrders supplies the model together with the store
 * behind it, a queue of failures for coming requests, and urls(), which hands out the requests
 * made since it was last asked. Tests that need no data open it with 0 orders. Spies and the
 * message model outlive a single test, so both are reset after each one.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { AnswerRecord } from '../../../../../../platform/Network.ts';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import Messaging from '../../../../../../src/kaw/ui/core/Messaging.ts';
import type { Message } from '../../../../../../src/kaw/ui/core/message/Message.ts';
import { Context } from '../../../../../../src/kaw/ui/model/Context.ts';
import {
  ODataModel,
  type ODataModelSettings,
} from '../../../../../../src/kaw/ui/model/odata/v4/ODataModel.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';

const ROOT = 'https://service.example/orders/';

afterEach(() => {
  vi.restoreAllMocks();
  // Passing all present messages as the old ones and none as new empties the message model;
  // otherwise the message tests would also find what earlier tests left.
  Messaging.updateMessages(Messaging.getMessageModel().getData(), []);
});

const texts = (messages: Message[]) =>
  messages.map((message) => [message.getTargets().join(), message.getMessage()]);

describe('query options', () => {
  const { model } = openOrders(0);

  // Parameters with $$ do not reach the query options. A $count of 'TRUE' becomes a boolean while
  // 'false' is dropped altogether, and strings are parsed, so 'ID,Note' turns into ['ID', 'Note'].
  it.each<[Record<string, unknown>, object]>([
    [
      { $$groupId: 'g', $count: 'TRUE', own: '1' },
      { $count: true, own: '1' },
    ],
    [{ $count: 'false', 'kaw-valid-from': '2020' }, { 'kaw-valid-from': '2020' }],
    [{ $expand: { Items: true } }, { $expand: { Items: {} } }],
    [
      { $expand: 'Items($select=ID),Customer', $select: 'ID,Note' },
      { $expand: { Items: { $select: ['ID'] }, Customer: {} }, $select: ['ID', 'Note'] },
    ],
  ])('of %j', (parameters, options) => {
    const before = structuredClone(parameters);
    expect(model.buildQueryOptions(parameters, true)).toEqual(options);
    expect(parameters).toEqual(before);
  });

  it.each<[Record<string, unknown>, string]>([
    [{ '@a': 1 }, 'Parameter @a is not supported'],
    [{ $skip: 1 }, 'System query option $skip is not supported'],
    [{ $expand: { Items: { $apply: 'x' } } }, 'System query option $apply is not supported'],
    [{ $count: 'yes' }, 'Invalid value for $count: yes'],
    [{ 'kaw-client': '1' }, 'Custom query option kaw-client is not supported'],
  ])('cannot be %j', (parameters, message) => {
    expect(() => model.buildQueryOptions(parameters, true)).toThrow(message);
  });
});

// Header names are compared without regard to case, so 'X-Own' replaces the 'x-own' of the
// settings instead of standing beside it. The CSRF token stays out of the metadata headers.
it('changes headers of all requests, or none of them', () => {
  const { model } = openOrders(0, { httpHeaders: { 'x-own': 'a' } });
  model.changeHttpHeaders({ 'X-Own': 'b', 'x-csrf-token': 't', 'accept-language': undefined });
  expect(model.getHttpHeaders()).toMatchObject({ 'X-Own': 'b', 'X-CSRF-Token': 't' });
  expect(model.mMetadataHeaders).toEqual({ 'X-Own': 'b' });

  // Each wrong set starts with a valid X-Own. Were headers taken over one by one, 'c' would remain
  // when the next one throws; the 'b' found afterwards proves that nothing of the set was applied.
  // The names a and A count as the same header.
  const wrong: [Record<string, string>, string][] = [
    [{ 'X-Own': 'c', a: '1', A: '2' }, 'Duplicate header A'],
    [{ 'X-Own': 'c', a: '1\r\nb: 2' }, "Unsupported value for header 'a'"],
  ];
  for (const [headers, message] of wrong) {
    expect(() => model.changeHttpHeaders(headers)).toThrow(message);
  }
  expect(model.getHttpHeaders()['X-Own']).toBe('b');
});

it('asks for texts in the language that the page has now', async () => {
  const { service, model } = openOrders(1);
  // The language belongs to the whole page, so the former one is put back before the expectation,
  // which then cannot pass 'de' on by failing.
  const former = Localization.getLanguage();
  for (const language of ['en', 'de']) {
    Localization.setLanguage(language);
    await model.bindList('/Orders').requestContexts();
  }
  Localization.setLanguage(former);
  const reads = service.requests.filter(({ url }) => url.includes('Orders'));
  expect(reads.map(({ headers }) => headers['accept-language'])).toEqual(['en', 'de']);
});

describe('paths and contexts', () => {
  const { model } = openOrders(0);
  const at = (path: string) => new Context(model, path);

  // An empty path stands for the context itself, and the root context gives '/a', not '//a'. A
  // slash at the end is cut off unless it follows '#'. A relative path without a context gives
  // undefined instead of an error.
  it.each<[string, string | undefined, string | undefined]>([
    ['', "/Orders('1')", "/Orders('1')"],
    ['a', '/', '/a'],
    ['/Orders/', undefined, '/Orders'],
    ['/Orders#/', undefined, '/Orders#/'],
    ['a', undefined, undefined],
  ])('resolves %j at %s', (path, contextPath, expected) => {
    expect(model.resolve(path, contextPath ? at(contextPath) : undefined)).toBe(expected);
  });

  it.each([
    ["/Orders('1')#example.Confirm", "/Orders('1')#example.Confirm", false],
    ['/Orders##/@a.Term', '/Orders/@a.Term', true],
    ["/Orders('1')/Note#@a.Term", '/Orders/Note@a.Term', true],
  ])('makes a context for %s', (path, expected, isMetadata) => {
    const context = model.createBindingContext(path);
    expect(context.getPath()).toBe(expected);
    expect(context.getModel() === model.getMetaModel()).toBe(isMetadata);
  });
});

describe('a group', () => {
  it.each([
    ['$auto', 'Auto'],
    ['$auto.later', 'Auto'],
    ['$direct', 'Direct'],
    ['$single', 'Single'],
    ['own', 'Direct'],
    ['other', 'API'],
  ])('%s is sent as %s', (groupId, mode) => {
    const { model } = openOrders(0, { groupProperties: { own: { submit: 'Direct' } } });
    expect(model.getGroupProperty(groupId, 'submit')).toBe(mode);
  });

  it('waits while it is locked, and until it is submitted if the application does that', async () => {
    const { model, urls } = openOrders(2, { groupId: 'own' });
    // The two reads wait for different reasons: $auto would go out with the flush but is locked,
    // while own has no declared submit mode and needs submitBatch. So just one request leaves
    // after the unlock.
    const lock = model.lock('$auto');
    const rows = [
      model.bindList('/Orders', null, [], [], { $$groupId: '$auto' }).requestContexts(),
      model.bindList('/Orders').requestContexts(),
    ];
    await platform.flush();
    expect(urls()).toEqual([]);

    lock.unlock();
    expect(await rows[0]).toHaveLength(2);
    expect(urls()).toHaveLength(1);
    await model.submitBatch('own');
    expect(await rows[1]).toHaveLength(2);
    expect(() => model.lock('own')).toThrow('does not use automatic batch requests: own');
    expect(() => model.submitBatch('$direct')).toThrow('$direct');
  });
});

it('tasks before a rendering run once, in their order, whatever happens to the others', async () => {
  const { model } = openOrders(0);
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const done: string[] = [];
  // With true a task goes to the front: [second] becomes [broken, second], then [first, broken,
  // second]. The task 'third' is added behind them while 'first' runs, and is still done within
  // the same flush. The broken one is logged and does not stop the tasks after it.
  model.addPrerenderingTask(() => done.push('second'));
  model.addPrerenderingTask(() => {
    throw new Error('Broken');
  }, true);
  model.addPrerenderingTask(() => {
    done.push('first');
    model.addPrerenderingTask(() => done.push('third'));
  }, true);
  await platform.flush();
  expect(done).toEqual(['first', 'second', 'third']);
  expect(log).toHaveBeenCalledOnce();
});

it('an entity can be deleted by its path, even if somebody else has done it', async () => {
  const { model, failures, store, urls } = openOrders(3, { autoExpandSelect: true });
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const list = model.bindList('/Orders', null, [], [], { $count: true, $select: 'ID' });
  await list.requestContexts();
  urls();

  await model.delete("/Orders('2')");
  await platform.flush();
  // The list is not read again: it lowers its count from 3 to 2 on the client.
  expect(urls()).toEqual(["DELETE Orders('2')"]);
  expect([store.orders.length, list.getLength()]).toEqual([2, 2]);
  expect(list.getCurrentContexts()).toEqual([]);
  // One 412 for each of the next two deletions. By default it means that the entity is already
  // gone, so the first call succeeds silently; with true as third argument the same answer rejects
  // and is logged.
  failures.push(412, 412);
  await model.delete("/Orders('1')");
  expect(log).not.toHaveBeenCalled();
  await expect(model.delete("/Orders('3')", '$auto', true)).rejects.toThrow('Refused');
  expect(log).toHaveBeenCalledOnce();
});

it('a server that is busy gets all requests again, after one pause', async () => {
  const { model, urls } = openOrders(1);
  let isBusy = true;
  platform.network.answer(
    `GET ${ROOT}Orders`,
    (): AnswerRecord =>
      isBusy
        ? { status: 503, headers: { 'retry-after': '1' } }
        : { json: { value: [] }, headers: { 'odata-version': '4.0' } },
  );
  const handler = vi.fn(async () => {
    isBusy = false;
  });
  model.setRetryAfterHandler(handler);
  // $direct sends each list on its own, so two requests get a 503. Both wait for the one promise
  // of the handler and are then repeated.
  const parameters = { $$groupId: '$direct' };
  const lists = [1, 2].map(() => model.bindList('/Orders', null, [], [], parameters));
  await Promise.all(lists.map((list) => list.requestContexts()));
  expect(handler).toHaveBeenCalledOnce();
  expect(urls()).toEqual([]);
});

it.each<[Partial<ODataModelSettings>, string]>([
  [{ serviceUrl: '/orders' }, 'must end with "/"'],
  [{ operationMode: 'Client' }, 'Unsupported operation mode: Client'],
  [{ groupId: 'a b' }, 'a b'],
])('refuses %j', (settings, message) => {
  expect(() => new ODataModel({ serviceUrl: ROOT, ...settings })).toThrow(message);
});

describe('messages', () => {
  const say = (message: string, more?: object) => ({ message, numericSeverity: 3, ...more });

  it('of a state go when the entity is read again, the others stay', async () => {
    const { model } = openOrders(0);
    const shown = () => texts(Messaging.getMessageModel().getData());
    model.reportStateMessages('Orders?x=1', {
      "('42')": [say('State', { target: 'Note' }), say('For all')],
    });
    model.reportTransitionMessages([say('Event', { target: "/Orders('42')/Note" })]);
    const all = [
      ["/Orders('42')/Note", 'State'],
      ['', 'For all'],
      ["/Orders('42')/Note", 'Event'],
    ];
    expect(shown()).toEqual(all);
    // The third argument names the entities that were read. Reading ('43') touches nothing here.
    // Reading ('42') without messages removes its state message, but neither the one without a
    // target nor the transition message, although that has the same target.
    model.reportStateMessages('Orders', {}, ["('43')"]);
    expect(shown()).toEqual(all);
    model.reportStateMessages('Orders', {}, ["('42')"]);
    expect(shown()).toEqual(all.slice(1));
  });

  it.each([
    ["/Orders(ID='42')/Note", "/Orders('42')/Note"],
    ["/Orders('a b')", "/Orders('a%20b')"],
    ["/Orders('5%')", "/Orders('5%')"],
    ["/Orders(Other='1')", "/Orders(Other='1')"],
    ["/Orders($uid=1)/Items(ID='2')", "/Orders($uid=1)/Items(ID='2')"],
  ])('at %s are known as at %s', async (target, expected) => {
    const { model } = openOrders(0);
    // Key names come from the metadata, so it has to be loaded first. ID='42' can be shortened
    // because ID is the key; Other is not, so that target stays as it is.
    await model.getMetaModel().requestObject('/');
    expect(model.normalizeMessageTarget(target)).toBe(expected);
  });

  it('of a failure are shown once, however often it is reported', () => {
    const { model } = openOrders(0);
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const error = Object.assign(new Error('Down'), { resourcePath: 'Orders' });
    // The same error object comes twice: each report is logged, but its message is added once. The
    // canceled one is neither logged as an error nor shown, hence two calls for three reports.
    model.reportError('Failed', 'here', error);
    model.reportError('Failed', 'there', error);
    model.reportError('Failed', 'here', Object.assign(new Error('Stopped'), { canceled: true }));
    expect(log).toHaveBeenCalledTimes(2);
    expect(texts(Messaging.getMessageModel().getData())).toEqual([['', 'Down']]);
  });
});
