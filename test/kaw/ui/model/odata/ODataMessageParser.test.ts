/*
 * Feeds made-up answers, each with the request it belongs to, through a message parser and checks
 * which messages are there afterwards. Every test gets a new model and a new parser that has the
 * model as its processor, so nothing carries over between tests. Within a test the order of the
 * parse calls matters, as an answer can remove what earlier ones left. Results are read in two
 * places: shown() collects what the model holds, and _lastMessages is the parser's own list, which
 * also gives fields such as technical and aFullTargets.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import type { Message } from '../../../../../src/kaw/ui/core/message/Message.ts';
import { ODataMessageParser } from '../../../../../src/kaw/ui/model/odata/ODataMessageParser.ts';
import { ODataModel } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import type { RequestRecord } from '../../../../../src/kaw/ui/model/odata/v2/requests/types.ts';
import { shopMetadata } from '../../../../support/shopMetadata.ts';

const URL = 'https://service.example/shop';

let model: ODataModel;
let parser: ODataMessageParser;
beforeEach(() => {
  model = new ODataModel(URL, { metadata: shopMetadata });
  parser = new ODataMessageParser(URL, model.oMetadata).setProcessor(model) as ODataMessageParser;
});

/**
 * The read that most tests vary. Its URL names the product directly while deepPath reaches it
 * through a category, so the relative target Name becomes /Products(1)/Name as target and
 * /Categories(2)/Products(1)/Name as full target.
 */
const get: RequestRecord = {
  method: 'GET',
  requestUri: `${URL}/Products(1)?$select=Name`,
  deepPath: '/Categories(2)/Products(1)',
  headers: {},
};

/**
 * A string goes into the header as it stands, so that a test can send text that is no valid JSON.
 */
const withHeader = (message: object | string) => ({
  statusCode: 200,
  headers: { 'KAW-Messages': typeof message === 'string' ? message : JSON.stringify(message) },
});

const withError = (error: object, statusCode = 400) => ({
  statusCode,
  headers: { 'content-type': 'application/json' },
  body: JSON.stringify({ error }),
});

/** What is shown now: text, type and target. */
const shown = () => {
  // The Set leaves a message object once, even if it stands under more than one key.
  const messages = new Set(Object.values(model.mMessages ?? {}).flat());
  return [...messages].map(({ message, type, target }) => [message, type, target]);
};

describe('the messages of an answer', () => {
  it('stand in its header, one with its details', () => {
    // The absolute target of b is kept, and d has its target from propertyref, resolved against
    // the entity of the request. The nested c yields no message, as details are read one level
    // deep.
    const details = [
      { message: 'b', severity: 'WARNING', target: '/Products(2)', details: [{ message: 'c' }] },
      { message: 'd', severity: 'success', propertyref: 'Price' },
    ];
    parser.parse(withHeader({ message: 'a', severity: 'info', target: 'Name', details }), get);

    expect(shown()).toEqual([
      ['a', 'Information', ['/Products(1)/Name']],
      ['b', 'Warning', ['/Products(2)']],
      ['d', 'Success', ['/Products(1)/Price']],
    ]);
    expect(parser._lastMessages[0]).toMatchObject({
      aFullTargets: ['/Categories(2)/Products(1)/Name'],
      technical: false,
      persistent: false,
    });
  });

  it('take the place of earlier ones about the same entities', () => {
    // Names the entities that an answer brought. With it, the next answer removes a, which is
    // about Products(1), and leaves b, which is about Products(2).
    const read = { 'Products(1)': true as const };
    parser.parse(
      withHeader({
        message: 'a',
        target: 'Name',
        details: [{ message: 'b', target: '/Products(2)' }],
      }),
      get,
    );
    parser.parse(withHeader({ message: 'c', target: '/#TRANSIENT#/Products(1)' }), get, read);
    expect(shown().map(([text]) => text)).toEqual(['b', 'c']);

    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // The broken header adds nothing, yet b goes, as the answer did bring Products(2). The log
    // entry must not repeat the content of the header.
    parser.parse(
      withHeader('{"secret'),
      { ...get, requestUri: `${URL}/Products(2)` },
      { 'Products(2)': true },
    );
    expect(shown().map(([text]) => text)).toEqual(['c']);
    expect(log.mock.calls[0][0]).toMatch(
      /^The message string returned by the back-end could not be parsed: '/,
    );
    expect(log.mock.calls[0][0]).not.toContain('secret');
    parser.parse({ statusCode: 204 }, get, read);
    expect(shown().length).toBe(1);
  });

  it.each(['/Products/$count', '/Products(1)/Parts'])(
    'tell that %s got no answer until it gets one',
    (deepPath) => {
      vi.spyOn(Log, 'error').mockImplementation(() => {});
      const request = { ...get, requestUri: `${URL}${deepPath}`, deepPath };
      parser.parse({ statusCode: 0, problem: 'No answer' }, request);
      parser.parse({ statusCode: 200 }, { ...get, deepPath: '/Products(2)' });
      expect(shown().length).toBe(1);
      // Query options do not count when an answer is matched to an earlier failure: with ?search=a
      // it is still the same path, so the message goes. The answer before it had another deepPath
      // and left the message alone.
      parser.parse({ statusCode: 200 }, { ...request, requestUri: `${URL}${deepPath}?search=a` });
      expect(shown()).toEqual([]);
    },
  );

  it('tell that a list could not be read, also where it was counted since, or one entity read', () => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
    const request = { ...get, requestUri: `${URL}/Products`, deepPath: '/Products' };
    parser.parse({ statusCode: 503, body: '' }, request);
    // Neither a count nor a single entity proves that the list can be read, so the message stays
    // until /Products itself is answered.
    for (const deepPath of ['/Products/$count', '/Products(1)']) {
      parser.parse({ statusCode: 200 }, { ...get, requestUri: URL + deepPath, deepPath });
    }
    expect(shown().length).toBe(1);
    parser.parse({ statusCode: 200 }, request);
    expect(shown()).toEqual([]);
  });

  it('may be asked for without those about the state', () => {
    const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
    parser.parse(withHeader({ message: 'a', target: 'Name' }), get);
    // This request does not ask for messages about the state, so its answers must not remove a.
    // The transition flag makes b one of the expected kind; c lacks it and is logged as
    // unexpected, but shown all the same.
    const request = { ...get, headers: { 'kaw-messages': 'transientOnly' } };
    parser.parse(withHeader({ message: 'b', transition: true }), request);
    expect(log).not.toHaveBeenCalled();
    parser.parse(withHeader({ message: 'c' }), request);

    expect(shown().length).toBe(3);
    expect(log.mock.calls[0][0]).toBe(
      'Unexpected non-persistent message in response, but requested only transition messages',
    );
  });

  it('of a whole object replace all below it', () => {
    const say = (target: string, request: Partial<RequestRecord> = {}) =>
      parser.parse(withHeader({ message: target, target }), { ...get, ...request }, {}, {}, true);
    say("/Products(1)/Parts(Product=1,No='1')/Text", { deepPath: '/Products(1)' });
    expect(shown()[0][2]).toEqual(["/Parts(Product=1,No='1')/Text"]);
    // Moves the message below the deepPath of the next request. With updateAggregatedMessages that
    // answer removes it by its full target, although its short target names a part and not
    // Products(1).
    parser._lastMessages[0].aFullTargets = ['/Categories(2)/Products(1)/Parts(1)/Text'];
    say('Name', { updateAggregatedMessages: true });
    expect(shown().map(([text]) => text)).toEqual(['Name']);
  });

  // Keeps the cost of long targets in bounds: 20,000 times /Products(1) makes 240,000 characters,
  // and work that grows with the square of the length would break the time limit.
  it('are shown at once, also where the target never ends', () => {
    const start = performance.now();
    parser.parse(withHeader({ message: 'a', target: '/Products(1)'.repeat(20_000) }), get);
    parser.parse(withHeader({ message: 'b', target: 'Name/'.repeat(20_000) }), get);
    expect(shown().map(([text]) => text)).toEqual(['a', 'b']);
    expect(performance.now() - start).toBeLessThan(2000);
  });

  it('have no target where they are about the object as such', () => {
    const request = { ...get, headers: { 'kaw-message-scope': 'BusinessObject' } };
    // With this scope a message without a target keeps an empty one, whereas an error without a
    // target gets that of the requested entity. The missing severity gives an empty type.
    parser.parse(withHeader({ message: 'a' }), request, {}, {}, true);
    expect(shown()).toEqual([['a', '', ['']]]);
  });
});

describe('the messages of an error', () => {
  const texts = (messages: Message[]) => messages.map(({ message, type }) => `${type}: ${message}`);
  beforeEach(() => {
    vi.spyOn(Log, 'error').mockImplementation(() => {});
  });

  it.each<[string, object, string[]]>([
    [
      'a detail that repeats it',
      {
        code: 'A',
        message: { value: 'x' },
        details: [{ code: 'A', message: 'x', severity: 'error' }],
      },
      ['Error: x'],
    ],
    [
      'details further in',
      {
        message: 'x',
        severity: 'warning',
        innererror: { errordetails: [{ message: 'y', severity: 'info' }] },
      },
      ['Error: x', 'Information: y'],
    ],
    ['a severity of its own', { message: 'x', '@kaw.severity': 'info' }, ['Information: x']],
  ])('are read from JSON with %s', (_title, error, expected) => {
    parser.parse(withError(error), get);
    expect(texts(parser._lastMessages)).toEqual(expected);
    expect(parser._lastMessages[0]).toMatchObject({ technical: true, target: ['/Products(1)'] });
  });

  it("are each request's own within a change set", () => {
    // The request has the Content-ID 1, so the detail for 2 belongs to another request of the
    // change set and is left out. A detail without an ID applies to each of them.
    const details = [
      { message: 'mine', ContentID: '1' },
      { message: 'other', ContentID: '2' },
      { message: 'all' },
    ];
    parser.parse(withError({ message: 'x', details }), { ...get, headers: { 'Content-ID': '1' } });
    expect(parser._lastMessages.map(({ message }) => message)).toEqual(['x', 'mine', 'all']);
  });

  it('are read from XML', () => {
    // The text may stand in a value element or directly in message; both forms are read. Without a
    // severity the outer message becomes an Error.
    const body = `<error xmlns="x"><code>A</code><message xml:lang="en"><value>one</value></message>
      <innererror><errordetails><errordetail><message>two</message><severity>warning</severity>
      </errordetail></errordetails></innererror></error>`;
    parser.parse({ statusCode: 500, headers: { 'Content-Type': 'application/xml' }, body }, get);
    expect(texts(parser._lastMessages)).toEqual(['Error: one', 'Warning: two']);
  });

  // Where no error can be read from the body, one general message with the status code takes its
  // place, so that the failure still shows. A 302 is treated as a failure too.
  it.each([
    ['no JSON', 500, 'no'],
    ['no error', 400, '{}'],
    ['a status that says nothing', 302, ''],
  ])('are one where the answer has %s', (_title, statusCode, body) => {
    parser.parse({ statusCode, body, headers: { 'content-type': 'application/json' } }, get);
    expect(texts(parser._lastMessages)).toEqual([
      `Error: The request to the service has failed: ${statusCode}`,
    ]);
    expect(Log.error).toHaveBeenCalledTimes(body === '{}' ? 2 : 1);
  });

  it('leave those about the state alone where the service keeps them, and a dependent read says nothing', () => {
    parser.parse(withHeader({ message: 'state', target: 'Name' }), get, {}, {}, true);
    // The next error for the same request, y, replaces x, but neither touches the state message
    // from the header. Status 424 means that the request failed because another one did, so z is
    // not reported and y stays.
    parser.parse(withError({ message: 'x' }), get, {}, {}, true);
    parser.parse(withError({ message: 'y' }), get, {}, {}, true);
    parser.parse(withError({ message: 'z' }, 424), get, {}, {}, true);
    expect(parser._lastMessages.map(({ message }) => message)).toEqual(['state', 'y']);
  });

  it('about a change are over when the server accepts the next one, also those that last', () => {
    const merge = { ...get, method: 'MERGE', key: 'Products(1)' };
    parser.parse(withError({ message: 'a', target: 'Name', transition: true }), merge);
    // A read that brings Products(1), named in the third argument, leaves the lasting message
    // alone. The accepted MERGE names it as changed in the fourth argument, and that removes it.
    parser.parse({ statusCode: 200, headers: {} }, get, { 'Products(1)': true });
    expect(shown().map(([text]) => text)).toEqual(['a']);
    parser.parse({ statusCode: 204 }, merge, {}, { 'Products(1)': true });
    expect(shown()).toEqual([]);
  });

  it('tell of a new entity by the key that it has', () => {
    // The URL of a creation names the list alone, so a relative target needs the key from
    // elsewhere: from the location header after success, which gives /Products(5)/Name, or from
    // the request's own key after a failure.
    const post = {
      ...get,
      method: 'POST',
      requestUri: `${URL}/Products`,
      created: true,
      deepPath: '/Products',
    };
    parser.parse(
      {
        ...withHeader({ message: 'a', target: 'Name' }),
        statusCode: 201,
        headers: {
          ...withHeader({ message: 'a', target: 'Name' }).headers,
          location: `${URL}/Products(5)`,
        },
      },
      post,
    );
    expect(shown().at(-1)?.[2]).toEqual(['/Products(5)/Name']);
    parser.parse(withError({ message: 'b', target: 'Name' }), { ...post, key: "Products('id-1')" });
    expect(shown().at(-1)?.[2]).toEqual(["/Products('id-1')/Name"]);
  });
});
