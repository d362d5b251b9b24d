/*
 * These tests follow a failed response through `_Helper`: it becomes an error, the error is
 * divided among the requests of a change set, and messages for the user are extracted from it.
 * `fail` builds the error that most of them start from, using a minimal fake response. The last
 * table covers how message targets of an operation are turned into absolute paths.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../../../src/kaw/base/Log.ts';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import type { RequestError } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/helper/errors.ts';

/**
 * The query part lets a test prove that it is not logged, and the path serves as the base for a
 * relative long text URL.
 */
const URL = 'https://service.example/orders/A?secret=1';

afterEach(() => vi.restoreAllMocks());

function fail(
  status: number,
  headers: Record<string, string> = {},
  body: unknown = '',
): RequestError {
  // A string body is passed on unchanged, which allows broken JSON; anything else is serialized.
  // Header names must match exactly here, and a missing header gives null.
  const response = {
    status,
    statusText: 'Text',
    responseText: typeof body === 'string' ? body : JSON.stringify(body),
    getResponseHeader: (name: string) => headers[name] ?? null,
  };
  return _Helper.createError(response, 'Communication error', URL, 'A');
}
const json = { 'Content-Type': 'application/json;charset=utf-8' };

describe('the error of a response', () => {
  // Each row lists only the properties that matter, as `toMatchObject` ignores others. An error
  // message may be a string or an object with `value`, a charset does not prevent JSON from being
  // read, and a 412 means a concurrent modification unless strict handling was applied. The date
  // in `Retry-After` is the same moment as the milliseconds expected.
  it.each([
    [0, {}, '', { message: 'Network error' }],
    [404, {}, '', { message: 'Communication error: 404 Text', requestUrl: URL, resourcePath: 'A' }],
    [400, json, { error: { message: 'Wrong' } }, { message: 'Wrong', error: { message: 'Wrong' } }],
    [400, json, { error: { message: { value: 'Old' } } }, { message: 'Old' }],
    [400, { 'Content-Type': 'text/plain' }, 'Plain', { message: 'Plain' }],
    [412, {}, '', { isConcurrentModification: true }],
    [412, { 'Preference-Applied': 'handling = "strict"' }, '', { strictHandlingFailed: true }],
    [
      503,
      { 'Retry-After': 'Sun, 06 Nov 1994 08:49:37 GMT' },
      '',
      { retryAfter: new Date(784111777000) },
    ],
  ])('of status %i with %j and %j is %j', (status, headers, body, error) => {
    expect(fail(status, headers, body)).toMatchObject(error);
  });

  it('tells when to try again, and logs no body that it cannot read', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // Taken before the error is created, since 120 seconds count from then. Rounding to seconds
    // absorbs the few milliseconds between.
    const before = Date.now();
    // The JSON is cut off, so the message falls back to the status, and the logged warning must
    // contain neither the body nor the query of the URL.
    const error = fail(503, { ...json, 'Retry-After': '120' }, '{"password":');

    expect(Math.round((error.retryAfter!.getTime() - before) / 1000)).toBe(120);
    expect(error.message).toBe('Communication error: 503 Text');
    expect(JSON.stringify(warning.mock.calls)).not.toMatch(/password|secret/);
  });

  it('is taken apart for the requests of a change set', () => {
    const id = '@Org.OData.Core.V1.ContentID';
    // Only the first detail has the ID of a request, 1.0. One detail has no ID and another has one
    // that no request uses.
    const error = fail(400, json, {
      error: {
        message: 'Top',
        target: 'T',
        details: [
          { message: 'second', target: 'x', [id]: '1.0' },
          { message: 'any', target: 'y' },
          { message: 'unknown', target: 'z', [id]: 'of the service' },
        ],
      },
    });
    const requests = ['0.0', '1.0', '2.0'].map(($ContentID, index) => ({
      url: `U${index}`,
      $resourcePath: `P${index}`,
      $ContentID,
    }));

    const parts = _Helper.decomposeError(error, requests, 'root/');
    // Each request gets an error of its own with its own URL and path, while message and status
    // are those of the whole response.
    expect(
      parts.map(({ message, requestUrl, resourcePath, status }) => [
        message,
        requestUrl,
        resourcePath,
        status,
      ]),
    ).toEqual([
      ['Top', 'root/U0', 'P0', 400],
      ['Top', 'root/U1', 'P1', 400],
      ['Top', 'root/U2', 'P2', 400],
    ]);
    // Details that cannot be assigned go to the first request, with their targets moved into the
    // text, as in 'y: any'. The other parts carry `$ignoreTopLevel`, so that the top message
    // counts only once.
    expect(parts.map((part) => part.error)).toEqual([
      { message: 'T: Top', details: [{ message: 'y: any' }, { message: 'z: unknown' }] },
      {
        message: 'Top',
        target: 'T',
        $ignoreTopLevel: true,
        details: [{ message: 'second', target: 'x', [id]: '1.0' }],
      },
      { message: 'Top', target: 'T', $ignoreTopLevel: true, details: [] },
    ]);
  });
});

describe('messages of an error', () => {
  it('are its own and its details', () => {
    const error = fail(400, json, {
      error: {
        code: 'C',
        message: 'Top',
        target: '$filter',
        details: [
          {
            message: 'Detail',
            target: 'Name',
            '@Common.additionalTargets': ['Other'],
            '@Common.numericSeverity': 2,
            '@Common.longtextUrl': 'Long',
          },
        ],
      },
    });

    const [top, detail] = _Helper.extractMessages(error);
    // A target such as `$filter` names no property, so it becomes part of the text and the message
    // has no target. Severity 4 is used where the error gives none.
    expect(top).toMatchObject({
      code: 'C',
      message: '$filter: Top',
      numericSeverity: 4,
      technical: true,
      transition: true,
    });
    expect(top).not.toHaveProperty('target');
    // The detail keeps its own severity 2, and its relative 'Long' replaces the last segment and
    // the query of the request URL.
    expect(detail).toMatchObject({
      message: 'Detail',
      target: 'Name',
      additionalTargets: ['Other'],
      numericSeverity: 2,
      longtextUrl: 'https://service.example/orders/Long',
    });
    // The technical details hold the detail as the server sent it, not the message made from it.
    expect(_Helper.createTechnicalDetails(detail!)).toEqual({
      httpStatus: 400,
      originalMessage: error.error!.details![0],
    });
  });

  it('without an answer are the error itself', () => {
    const messages = _Helper.extractMessages(new Error('Broken'));
    expect(messages).toMatchObject([{ message: 'Broken', numericSeverity: 4, technical: true }]);
    // The outer error has no status of its own, so status and conflict flag come from its cause.
    const details = _Helper.createTechnicalDetails({
      ...messages[0],
      '@$zt5.error': { cause: fail(412) },
    });
    expect(details).toEqual({ httpStatus: 412, isConcurrentModification: true });
  });
});

// A parameter name is replaced by the context path plus that name, and the binding parameter `it`
// by the path of the bound entity. A target that fits no parameter is dropped, unless an original
// path is given to put it below.
it.each([
  ['$Parameter/Text/a', undefined, '/Context/Text/a'],
  ['$Parameter/it/Name', undefined, "/Orders('1')/Name"],
  ["it('2')", undefined, undefined],
  ['Unknown', undefined, undefined],
  ['Name', 'Orders', '/Orders/Name'],
])('the target %s of an operation below %s is %s', (target, original, adjusted) => {
  const operation = { $IsBound: true, $Parameter: [{ $Name: 'it' }, { $Name: 'Text' }] };
  // Two annotations end alike, but the first belongs to a property `x`, and only the one on the
  // message itself is checked below.
  const message = { target, 'x@y.additionalTargets': ['a'], '@y.additionalTargets': [target] };
  _Helper.adjustTargets(message, operation, '/Context', "/Orders('1')", original);

  // A dropped target becomes undefined, whereas the additional targets remain as an empty list.
  expect([message.target, message['@y.additionalTargets']]).toEqual([
    adjusted,
    adjusted ? [adjusted] : [],
  ]);
});
