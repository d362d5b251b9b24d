/*
 * Reads metadata documents from the faked network of the test platform and checks the converted
 * result as well as the URLs that were asked for. A test registers answers under absolute URLs,
 * reads through the requestor and then compares what the network has recorded. That record
 * outlives a test, so it has to be emptied before the next one.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import _MetadataRequestor from '../../../../../../../src/kaw/ui/model/odata/v4/lib/_MetadataRequestor.ts';
import { platform } from '../../../../../../support/platform.ts';

const ROOT = 'https://service.example/';
/**
 * The schema namespace becomes a key of the result, which is why the tests look for a property
 * 'n'.
 */
const body = (content = '') =>
  `<Edmx Version="4.0"><DataServices><Schema Namespace="n">${content}</Schema></DataServices></Edmx>`;

beforeEach(() => {
  platform.network.requests.length = 0;
});
afterEach(() => vi.restoreAllMocks());

const urls = () => platform.network.requests.map(({ url }) => url.slice(ROOT.length));

it('loads documents with their versions, and sends a token only once', async () => {
  platform.network.answerAll({
    [`${ROOT}$metadata`]: { body: body(), headers: { ETag: 'W/1', Date: 'today' } },
    [`${ROOT}a.xml`]: { body: body() },
  });
  const options = { client: '1', 'kaw-context-token': 't' };
  const requestor = _MetadataRequestor.create({ Accept: undefined }, '4.0', false, options);

  const scope = { $Version: '4.0', n: { $kind: 'Schema' } };
  expect(await requestor.read(`${ROOT}$metadata`)).toEqual({
    ...scope,
    $ETag: 'W/1',
    $Date: 'today',
  });
  // The second URL still has client=1 but no token, so the token is used up by the first read. For
  // a.xml the flag leaves out the query options altogether.
  await requestor.read(`${ROOT}$metadata`);
  expect(await requestor.read(`${ROOT}a.xml`, true)).toEqual(scope);
  expect(urls()).toEqual(['$metadata?client=1&kaw-context-token=t', '$metadata?client=1', 'a.xml']);
});

it('keeps what it has loaded ahead for the next read', async () => {
  platform.network.answer(`${ROOT}$metadata`, body());
  const requestor = _MetadataRequestor.create({}, '4.0');

  // Not awaited, because the second prefetch has to fail while the first result is still
  // unclaimed. The plain read then takes that result, so one request is recorded.
  void requestor.read(`${ROOT}$metadata`, false, true);
  expect(() => requestor.read(`${ROOT}$metadata`, false, true)).toThrow('Must not prefetch twice');
  expect(await requestor.read(`${ROOT}$metadata`)).toHaveProperty('n');
  expect(urls()).toEqual(['$metadata']);
});

it('waits for a pause, and rejects what it cannot read', async () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const answers = [
    { status: 503, headers: { 'Retry-After': '1' } },
    { body: body() },
    { status: 404, statusText: 'Gone' },
    { body: '<html><body>Sign in</html>' },
    { body: '<html/>' },
  ];
  // Each request takes the next answer: the first read uses up the 503 and the document after it,
  // the later reads one answer each.
  platform.network.answer(`${ROOT}$metadata`, () => answers.shift()!);
  // Asked without a problem before a request and with the error after a 503. Null lets the request
  // go at once, a promise is waited for before the next attempt, so the first read makes three
  // calls.
  const getPause = vi.fn((problem?: Error) => (problem ? Promise.resolve() : null));
  const requestor = _MetadataRequestor.create({}, '4.0', false, {}, false, getPause);
  const read = () => requestor.read(`${ROOT}$metadata`);

  expect(await read()).toHaveProperty('n');
  expect(getPause.mock.calls.map(([problem]) => problem?.message)).toEqual([
    undefined,
    'Could not load metadata: 503 ',
    undefined,
  ]);
  await expect(read()).rejects.toThrow('Could not load metadata: 404 Gone');
  expect(error.mock.calls).toEqual([
    [
      `GET ${ROOT}$metadata`,
      'Could not load metadata: 404 Gone',
      'kaw.ui.model.odata.v4.lib._MetadataRequestor',
    ],
  ]);
  // The sign-in page never closes its body and so is not well-formed XML. The lone html element
  // can be parsed but is no Edmx of version 4.0, hence the other message.
  await expect(read()).rejects.toThrow('No metadata in XML');
  await expect(read()).rejects.toThrow('No metadata document of the expected version');
});
