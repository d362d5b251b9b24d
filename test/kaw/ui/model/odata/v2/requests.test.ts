/*
 * Drives an ODataModel against a scripted service and checks what its requests look like, who gets
 * an answer, and how it treats the security token and a server that asks it to wait. A test
 * scripts answers under keys of method and path, calls the model, and lets platform.flush() work
 * off what is pending before it looks at callbacks, messages or the requests received. Nothing is
 * sent before that flush, so calls made in one go can still be merged, put into one batch or
 * aborted. Some tests replace a scripted answer between two flushes to let the service change its
 * mind.
 */
import { describe, expect, it, vi } from 'vitest';
import type { AnswerRecord } from '../../../../../../platform/Network.ts';
import Localization from '../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { ODataModel } from '../../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import { SecurityToken } from '../../../../../../src/kaw/ui/model/odata/v2/requests/SecurityToken.ts';
import type { ODataModelSettings } from '../../../../../../src/kaw/ui/model/odata/v2/types.ts';
import { platform } from '../../../../../support/platform.ts';
import { ScriptedService } from '../../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../../support/shopMetadata.ts';

/**
 * The query in the address comes back in the log as 'GET Products(1)?kaw-client=100', while the
 * keys of the answers go without it. Settings that a test passes reach the model unchanged.
 */
function open(settings: ODataModelSettings = {}) {
  const service = new ScriptedService(shopMetadata);
  const product = service.entity('Products(1)', { ID: 1, Name: 'Axe' });
  // A create is answered with the same entity as the read, so a test that needs a new key has to
  // script its own answer.
  service.answers = { 'GET Products(1)': { d: product }, 'POST Products': { d: product } };
  const model = new ODataModel(`${service.url}/?kaw-client=100`, settings);
  return { service, model };
}

/** The requests to the service for its token. */
function tokenRequests({ url }: ScriptedService): string[] {
  // Requests for entities have a path between the slash and the question mark, and batches go to
  // "/$b…", so neither matches. The query must be there as well: the helper suits models made by
  // open(), whose address has one.
  return platform.network.requests
    .filter((request) => request.url.startsWith(`${url}/?`))
    .map(({ method }) => method);
}

describe('requests', () => {
  it('for the same are one, and serve all who asked', async () => {
    const { service, model } = open();
    const [first, second, gone] = [vi.fn(), vi.fn(), vi.fn()];
    // This handle is aborted before anything is sent. It may take back its own share alone, since
    // the next line asks for the same entity.
    model.read('/Products(1)', { success: first, error: gone }).abort();
    model.read('/Products(1)', { success: second });
    const late = model.read('/Products(1)', { success: first });
    await platform.flush();
    // The answer has been delivered by now, so this abort must neither call back again nor undo
    // anything.
    late.abort();

    expect(service.log).toEqual(['GET Products(1)?kaw-client=100']);
    // The mock `first` belongs to the aborted read and to the late one. One call means that the
    // late read alone brought it, while the aborted read went to `gone`.
    expect([first, second, gone].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
    expect(gone.mock.calls[0][0]).toMatchObject({ aborted: true });
  });

  it('reach everybody, also where one of them fails', async () => {
    const { model } = open();
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const success = vi.fn();
    // Throws inside the callback, where the model has to catch it so that the next reader of the
    // shared answer still gets its turn.
    const fail = () => {
      throw new Error('mine');
    };
    model.read('/Products(1)', { success: fail });
    model.read('/Products(1)', { success });
    // No answer is scripted for this path, so the read fails and calls `success` through its error
    // callback. Together with the read before it that makes the two calls expected below.
    model.read('/Products(1)/Name', { success: fail, error: success });
    await platform.flush();

    expect(success).toHaveBeenCalledTimes(2);
    expect(log).toHaveBeenCalledWith(
      'The callback of a request has failed',
      expect.anything(),
      expect.anything(),
    );
  });

  // Three ways for a whole batch to go wrong: a body that is no multipart at all, a plain error
  // status, and a multipart body that ends at once, with no part for any of the three requests.
  it.each([
    ['an answer in HTML', { status: 200, headers: { 'content-type': 'text/html' }, body: '<p>' }],
    ['an error', { status: 500 }],
    [
      'too few answers',
      { headers: { 'content-type': 'multipart/mixed; boundary=x' }, body: '--x--' },
    ],
  ])('of a batch each have their answer when that is %s', async (_title, answer) => {
    const { service, model } = open();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    service.batchAnswer = answer;
    const error = vi.fn();
    model.read('/Products(1)', { error });
    model.create('/Products', {}, { error });
    model.create('/Products', {}, { error });
    await platform.flush();
    // One read and two creates share the batch, and none of them may be left without an answer
    // when the batch has none for it.
    expect(error).toHaveBeenCalledTimes(3);
  });

  // Data of the wrong shape: an address that is a number instead of a string, an object where the
  // results should be an array, and null instead of an entity.
  it.each([
    ['an entity without a name', { __metadata: { uri: 5 } }],
    ['a list that is none', { results: {} }],
    ['nothing', null],
  ])('have their answer also where that is %s', async (_title, d) => {
    const { service, model } = open();
    // Only the read gets the odd data; the create beside it keeps the usual answer. If taking in
    // the first threw, both callbacks could be lost, hence the check on the two of them.
    service.answers['GET Products(1)'] = { d };
    const [first, second] = [vi.fn(), vi.fn()];
    model.read('/Products(1)', { success: first });
    model.create('/Products', {}, { success: second });
    await platform.flush();
    expect([first, second].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  });

  // Answers that an OData service would not give: text, pages in HTML or XHTML, JSON whose error
  // is a string or an array, and an error object without a message. They have to end in the error
  // callback, even where no error status comes with them.
  it.each([
    ['a note', { headers: { 'content-type': 'text/plain' }, body: 'Closed today' }],
    ['a page to log in', { headers: { 'content-type': 'text/html' }, body: '<p>Log in</p>' }],
    [
      'such a page as XML',
      { headers: { 'content-type': 'application/xhtml+xml' }, body: '<html><p>Log in</p></html>' },
    ],
    ['the word of a gateway', { json: { error: 'session expired' } }],
    ['a list of such words', { json: { error: [{ message: 'session expired' }] } }],
    ['an error without a text', { status: 500, json: { error: { code: 'E' } } }],
  ])('have failed, and the user hears of it, when their answer is %s', async (_title, answer) => {
    const { service, model } = open();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    service.answers['GET Products(1)'] = answer;
    const error = vi.fn();
    model.read('/Products(1)', { error });
    await platform.flush();

    expect(error).toHaveBeenCalledTimes(1);
    // One message can be listed under several keys of mMessages. The set reduces these to one, so
    // the comparison below shows that the user gets a single message and not one for each key.
    const messages = new Set(Object.values(model.mMessages ?? {}).flat());
    expect([...messages].map(({ message, type }) => [message, type])).toEqual([
      [expect.stringContaining('The request to the service has failed: '), 'Error'],
    ]);
  });

  // An empty body with status 200 is a failure, because a list was promised and none came. Status
  // 204 says outright that there is no content, so the same lack of data counts as success.
  it.each([
    ['nothing', { status: 200, body: '' }, 'error'],
    ['an error', { json: { error: { code: 'E', message: 'Too late' } } }, 'error'],
    ['word that there is nothing', { status: 204 }, 'success'],
  ])('for a list whose success brings %s', async (_title, answer, outcome) => {
    const { service, model } = open();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    service.answers['GET Products'] = answer;
    // Both callbacks write into one array, so a read that called back twice, or in both ways,
    // would show up as a second entry.
    const outcomes: string[] = [];
    model.read('/Products', {
      success: () => outcomes.push('success'),
      error: () => outcomes.push('error'),
    });
    await platform.flush();
    expect(outcomes).toEqual([outcome]);
  });

  it.each([
    [true, 'JSON'],
    [false, 'JSON'],
    [true, 'XML'],
    [false, 'XML'],
  ])('fail by an error that comes as a success (batch: %s, %s)', async (useBatch, form) => {
    const { service, model } = open({ useBatch });
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // No error status is given in either form. The JSON wraps the message in an object with
    // `value`, the XML has it as plain text, and both must come out as 'Too late'.
    service.answers['POST Products'] =
      form === 'JSON'
        ? { json: { error: { code: 'E', message: { value: 'Too late' }, target: 'Name' } } }
        : {
            headers: { 'content-type': 'application/xml' },
            body: '<?xml version="1.0"?><error><code>E</code><message>Too late</message><target>Name</target></error>',
          };
    // createEntry needs the metadata to hand back a context at once, and the next line takes the
    // path from that context without a check.
    await model.metadataLoaded();
    const path = model.createEntry('/Products', { properties: { Name: 'Saw' } })!.getPath();
    const error = vi.fn();
    model.submitChanges({ error });
    await platform.flush();

    expect(error).toHaveBeenCalledTimes(1);
    // The entry has to stay pending, or the user could not correct and submit it again.
    expect(model.hasPendingChanges()).toBe(true);
    // The target 'Name' of the error is relative to the entry, so the message is filed under the
    // path of the new entry plus '/Name', where a bound field can find it.
    expect(model.mMessages).toMatchObject({ [`${path}/Name`]: [{ message: 'Too late' }] });
  });

  it('of a change set fail as one', async () => {
    const { service, model } = open();
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // This detail names a ContentID that belongs to none of the three creates, so its text must
    // not turn up among the messages.
    const details = [{ code: 'D', message: 'not mine', ContentID: 'other' }];
    const error = { code: 'E', message: 'no', innererror: { errordetails: details } };
    service.answers['POST Products'] = { status: 400, json: { error } };
    const failed = vi.fn();
    // Two creates share the change set 'a' and the third has 'b' to itself. Each has its own error
    // callback, which makes three calls with status 400.
    for (const changeSetId of ['a', 'a', 'b']) {
      model.create('/Products', {}, { changeSetId, error: failed });
    }
    await platform.flush();

    expect(service.log).toEqual(Array(3).fill('POST Products?kaw-client=100'));
    expect(failed.mock.calls.map(([info]) => info.statusCode)).toEqual([400, 400, 400]);
    const messages = Object.values(model.mMessages ?? {}).flat();
    expect(new Set(messages.map(({ message }) => message))).toEqual(new Set(['no']));
  });

  it('can go one by one', async () => {
    const { service, model } = open({ useBatch: false, tokenHandling: false });
    // Outside a batch the change travels as a POST with the real method in the header
    // x-http-method, so the answer is scripted for POST and not for MERGE.
    service.answers['POST Products(1)'] = { status: 204 };
    // The entity has to be in the model before setProperty can record a change to it.
    model.read('/Products(1)');
    await platform.flush();
    model.setProperty('/Products(1)/Name', 'Saw');
    model.submitChanges();
    await platform.flush();

    expect(service.batches).toBe(0);
    // Only the first two lines count here: a read that follows the change is not judged.
    expect(service.log.slice(0, 2)).toEqual([
      'GET Products(1)?kaw-client=100',
      'POST Products(1)?kaw-client=100',
    ]);
    expect(service.requests[1]).toMatchObject({
      headers: { 'x-http-method': 'MERGE' },
      data: { Name: 'Saw' },
    });
    // A content-id tells the parts of a batch apart and has no place on a request that goes alone.
    expect(service.requests[1].headers).not.toHaveProperty('content-id');
  });

  it('can wait for each other', async () => {
    const { model } = open({ useBatch: false, sequentializeRequests: true });
    // Lets the start of the model pass before the spy is in place, so that loading the metadata
    // does not count as one of the requests.
    await platform.flush();
    const { network } = platform;
    const send = network.send;
    let running = 0;
    const counts: number[] = [];
    vi.spyOn(network, 'send').mockImplementation(async (request) => {
      // The number goes up when a request leaves and down when its answer is in. Two requests
      // under way together would put a 2 into the list.
      counts.push((running += 1));
      const answer = await send.call(network, request);
      running -= 1;
      return answer;
    });
    const success = vi.fn();
    for (const a of [1, 2, 3]) {
      // The parameter makes three different addresses; equal ones would be merged into one request
      // and prove nothing about waiting. The second is aborted before its turn, which leaves two
      // sends and two successes.
      const handle = model.read('/Products(1)', { urlParameters: { a }, success });
      if (a === 2) {
        handle.abort();
      }
    }
    await platform.flush();
    expect([counts, success.mock.calls.length]).toEqual([[1, 1], 2]);
  });

  it('end with the model', async () => {
    const { service, model } = open();
    const callback = vi.fn();
    // Destroys the model while the service is answering, so the answer arrives for a model that is
    // gone. It was asked for once, yet no callback may run.
    const answer = vi.fn(() => {
      model.destroy();
      return { d: service.entity('Products(1)', { ID: 1 }) };
    });
    service.answers['GET Products(1)'] = answer;
    model.read('/Products(1)', { success: callback, error: callback });
    await platform.flush();
    expect([answer.mock.calls.length, callback.mock.calls.length]).toEqual([1, 0]);

    const other = new ODataModel(service.url);
    other.read('/Products(1)', { success: callback, error: callback });
    // Here the model ends before its request has left, and again neither callback may be called,
    // not even to report an abort.
    other.destroy();
    await platform.flush();
    expect(callback).not.toHaveBeenCalled();
  });

  it('ask for texts in the language that the page has now', async () => {
    const { service, model } = open();
    const former = Localization.getLanguage();
    for (const language of ['en', 'de']) {
      Localization.setLanguage(language);
      model.read('/Products(1)');
      // The flush completes the first read, so the second is a request of its own and picks up the
      // language set in between.
      await platform.flush();
    }
    // The language belongs to the page and not to the model, so it has to be put back for the
    // tests that follow.
    Localization.setLanguage(former);
    const languages = service.requests.map(({ headers }) => headers['accept-language']);
    expect(languages).toEqual(['en', 'de']);
  });

  it("have the headers of the application, but for the model's own", async () => {
    const { service, model } = open({ headers: { 'x-own': '1' } });
    const log = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // The name x-own replaces the value from the settings. The other two belong to the model,
    // which keeps its own values and warns, whatever the case of the letters.
    model.setHeaders({ 'x-own': '2', 'Accept-Language': 'xx', 'X-CSRF-Token': 'mine' });
    model.read('/Products(1)', { headers: { 'x-more': '3', 'kaw-contextid': '4' } });
    await platform.flush();

    expect(service.requests[0].headers).toMatchObject({
      'x-own': '2',
      'x-more': '3',
      'kaw-cancel-on-close': 'true',
      'accept-language': 'en-US',
    });
    // Takes the name in quotes from each warning: two come from setHeaders and the third from the
    // headers of the single read.
    expect(log.mock.calls.map(([message]) => /'(.*)'/.exec(message)?.[1])).toEqual([
      'Accept-Language',
      'X-CSRF-Token',
      'kaw-contextid',
    ]);
  });

  it('fail when the metadata cannot be had', async () => {
    const service = new ScriptedService({ status: 503 });
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const model = new ODataModel(service.url);
    const error = vi.fn();
    const received = vi.fn();
    const list = model.bindList('/Products');
    list.attachChange(() => {}).attachDataReceived((event) => received(event.getParameters()));
    list.initialize();
    const handle = model.read('/Products(1)', { error });
    await platform.flush();
    // The read has failed already, so this abort must not call its error callback a second time.
    handle.abort();

    const failure = expect.objectContaining({ statusCode: 503 });
    expect(error.mock.calls).toEqual([[failure]]);
    expect(received.mock.calls).toEqual([[{ error: failure }]]);
    await expect(model.metadataLoaded(true)).rejects.toEqual(failure);
    // These bindings start after the failure is known. Their handlers are attached after
    // initialize(), so the event has to come later and not from within that call. It raises the
    // count from one to three.
    for (const late of [model.bindList('/Products'), model.bindContext('/Products(1)')]) {
      late.initialize();
      late.attachDataReceived((event) => received(event.getParameters()));
    }
    await platform.flush();
    expect(received).toHaveBeenCalledTimes(3);
    // Many have been told of the failure, but the log has a single entry for it.
    expect(log.mock.calls.map(([message]) => message)).toEqual([
      `The metadata ${service.url}/$metadata could not be loaded: HTTP request failed`,
    ]);
  });

  it('are logged without what nobody else should read', async () => {
    const service = new ScriptedService(shopMetadata);
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The body is JSON that breaks off, so parsing it fails. An error text that quoted the body
    // would carry the word into the log.
    service.answers['GET Products(1)'] = { status: 400, body: '{"secret' };
    const model = new ODataModel(service.url, {
      user: 'me',
      password: 'pass-word',
      useBatch: false,
    });
    model.read('/Products(1)', { urlParameters: { token: 'secret' } });
    await platform.flush();

    expect(JSON.stringify(log.mock.calls)).not.toMatch(/secret|pass-word/);
    // The password has to reach the service in the header all the same; only the log goes without
    // it.
    expect(service.requests[0].headers.authorization).toBe(`Basic ${btoa('me:pass-word')}`);
  });
});

describe('the security token', () => {
  it('is fetched once, before the first change, and shared', async () => {
    const { service, model } = open();
    model.read('/Products(1)');
    await platform.flush();
    model.create('/Products', {});
    // This model has the same service address but no query, and its batch must still carry the
    // token.
    const other = new ODataModel(service.url);
    other.create('/Products', {});
    await platform.flush();

    expect(tokenRequests(service)).toEqual(['HEAD']);
    const batches = platform.network.requests.filter(({ url }) =>
      url.startsWith(`${service.url}/$b`),
    );
    expect(batches.map(({ headers }) => headers['x-csrf-token'])).toEqual([
      'token',
      'token',
      'token',
    ]);
  });

  it('is not kept for ever for a service that nobody has asked lately', () => {
    const url = 'https://service.example/first';
    const first = SecurityToken.getSharedData(url);
    expect(SecurityToken.getSharedData(url)).toBe(first);
    // A hundred other addresses are enough to push the first one out, so asking for it again
    // yields a new object. The store of shared tokens therefore stays bounded.
    for (let count = 0; count < 100; count++) {
      SecurityToken.getSharedData(`https://many.example/${count}`);
    }
    expect(SecurityToken.getSharedData(url)).not.toBe(first);
  });

  it('is renewed when it has expired, and the request repeated once', async () => {
    const { service, model } = open({ useBatch: false });
    let refusals = 1;
    service.answers['POST Products'] = ({ headers }) => {
      // With 1 the first POST brings the counter to 0 and is refused; the repeated one brings it
      // to -1 and succeeds.
      refusals -= 1;
      return refusals >= 0
        ? { status: 403, headers: { 'X-CSRF-Token': 'Required' } }
        : { d: { Name: headers['x-csrf-token'] } };
    };
    const [success, error] = [vi.fn(), vi.fn()];
    model.create('/Products', {}, { success, error });
    await platform.flush();
    expect([success, error].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
    expect(tokenRequests(service)).toEqual(['HEAD', 'HEAD']);

    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // From 5 the first try leaves 4 and the repetition 3, both refused. The model then stops, so
    // the counter stays at 3 and the error callback runs once.
    refusals = 5;
    model.create('/Products', {}, { success, error });
    await platform.flush();
    expect([success, error].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
    expect(refusals).toBe(3);
  });

  it('is given up where the service has none, but not for a lost connection', async () => {
    const { service, model } = open();
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    service.token = undefined;
    model.create('/Products', {});
    await platform.flush();
    // A service that answers without a token turns the handling off for this model, and the header
    // is then free for the application to set.
    expect([model.bTokenHandling, model._isHeaderPrivate('X-CSRF-Token')]).toEqual([false, false]);

    // The metadata is passed in, so the model can work although its address cannot be reached. A
    // failed connection says nothing about tokens, hence the handling stays on.
    const lost = new ODataModel('https://nowhere.example/', { metadata: shopMetadata });
    const error = vi.fn();
    lost.create('/Products', {}, { error });
    await platform.flush();
    expect([lost.bTokenHandling, error.mock.calls.length]).toEqual([true, 1]);
    expect(log).toHaveBeenCalled();
  });

  it.each<[when: string, root: AnswerRecord]>([
    ['the server was down', { status: 503 }],
    ['the session had ended', { headers: { 'content-type': 'text/html' }, body: 'Log in' }],
  ])('is asked for again with the next save when %s', async (_when, root) => {
    const { service, model } = open({ useBatch: false });
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    // Accepts the new row only with the right token, so a save that went on without one would be
    // refused.
    service.answers['POST Products'] = ({ headers }) =>
      headers['x-csrf-token'] === 'token'
        ? { d: service.entity('Products(2)', { ID: 2 }) }
        : { status: 403, headers: { 'x-csrf-token': 'Required' } };
    await platform.flush();
    const row = model.createEntry('/Products', { properties: { Name: 'Lamp' } });
    const save = () => {
      model.submitChanges();
      return platform.flush();
    };

    service.rootAnswer = root;
    await save();
    expect(row?.isTransient()).toBe(true);
    // The root answers normally again. The failure before must not have been remembered as "this
    // service has no token", or this save would fail as well.
    service.rootAnswer = undefined;
    await save();
    expect(row?.isTransient()).toBe(false);
  });
});

describe('a busy server', () => {
  const busy = { status: 503, headers: { 'Retry-After': '5' } };

  it('is asked again when the application says so, for all requests at once', async () => {
    const { service, model } = open({ useBatch: false });
    // Both scripted functions read this variable when they are asked, so one assignment changes
    // what the repeated requests get.
    let answer: any = busy;
    service.answers['GET Products(1)'] = () => answer;
    service.answers['GET Products(2)'] = () => answer;
    let goOn = () => {};
    const handler = vi.fn(() => new Promise<void>((resolve) => (goOn = resolve)));
    model.setRetryAfterHandler(handler);
    const success = vi.fn();
    const handle = model.read('/Products(1)', { success });
    model.read('/Products(2)', { success });
    await platform.flush();

    expect(handler).toHaveBeenCalledTimes(1);
    // While the handler is waiting there is no request under way that could be aborted, and the
    // handle says so by throwing.
    expect(() => handle.abort()).toThrow(
      "abort() during HTTP 503 'Retry-after' processing not supported",
    );
    answer = { d: { Name: 'x' } };
    goOn();
    await platform.flush();
    expect(success).toHaveBeenCalledTimes(2);
    // Two requests were refused and the same two were sent again, which makes four.
    expect(service.log.length).toBe(4);
  });

  it('holds up no control that changes its mind', async () => {
    const { service, model } = open({ useBatch: false, defaultCountMode: 'None' });
    service.answers['GET Products'] = busy;
    let goOn = () => {};
    model.setRetryAfterHandler(() => new Promise<void>((resolve) => (goOn = resolve)));
    const list = model.bindList('/Products');
    const entity = model.bindContext('/Products(1)');
    // Stands in for a control: the list binding asks for data when somebody calls getContexts, so
    // both events have to do that.
    const show = () => void list.getContexts();
    list.attachRefresh(show).attachChange(show).initialize();
    service.answers['GET Products(1)'] = busy;
    entity.attachChange(() => {});
    entity.initialize();
    await platform.flush();

    service.answers['GET Products'] = { d: [service.entity('Products(3)', { ID: 3 })] };
    // The new query replaces the one that is waiting and must be answered without goOn() having
    // been called.
    list.filter();
    entity.destroy();
    await platform.flush();
    expect(list.getContexts().map(String)).toEqual(['/Products(3)']);
    // Now the earlier requests may go on. What they bring belongs to a query that is no longer
    // current and must not change the one row.
    goOn();
    await platform.flush();
    expect(list.getLength()).toBe(1);
    list.destroy();
  });

  it.each([
    [true, 0],
    [false, 1],
  ])('may be given up (with the error it got: %s)', async (isSame, count) => {
    const { service, model } = open({ useBatch: false });
    service.answers['GET Products(1)'] = busy;
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // Rejecting with the error that was passed in means "give up" and logs nothing extra. Any
    // other error is news and is logged once; the caller gets one error callback in both cases.
    model.setRetryAfterHandler((error) => Promise.reject(isSame ? error : new Error('no time')));
    const error = vi.fn();
    model.read('/Products(1)', { error });
    await platform.flush();

    expect(error).toHaveBeenCalledTimes(1);
    const texts = log.mock.calls.map(([message]) => message);
    expect(
      texts.filter((text) => text === 'Retry-After handler rejected with: no time').length,
    ).toBe(count);
  });
});
