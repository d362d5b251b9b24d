/*
 * Checks the batch serializer in both directions: requests become a multipart body that is
 * compared as literal text, and handwritten response bodies are parsed back into answers. Bodies
 * are written with plain line feeds and pass through `lines`, which gives them the CRLF breaks of
 * the wire format. The later tests cover how answers are matched to requests, first by Content-ID
 * within a change set, then by the number of parts.
 */
import { describe, expect, it } from 'vitest';
import BatchSerializer, {
  type BatchRequest,
} from '../../../../../../src/kaw/ui/model/odata/v4/lib/BatchSerializer.ts';

const lines = (text: string) => text.replaceAll('\n', '\r\n');

describe('writing a batch', () => {
  it('writes requests and change sets as parts, and the epilogue behind them', () => {
    // The DELETE has an `If-Match` object without an ETag, so its expected part carries no
    // `If-Match` line at all.
    const changes: BatchRequest[] = [
      {
        method: 'PATCH',
        url: 'A(1)',
        headers: { 'If-Match': { '@odata.etag': 'W/1' } },
        body: { a: 1 },
      },
      { method: 'DELETE', url: 'A(2)', headers: { 'If-Match': {} } },
    ];
    const { headers, body } = BatchSerializer.serializeBatchRequest(
      [{ method: 'GET', url: 'A?$top=1', headers: { Accept: 'x' } }, changes],
      'Group ID: g',
    );

    const boundary = headers['Content-Type'].replace('multipart/mixed; boundary=', '');
    const part = 'Content-Type:application/http\nContent-Transfer-Encoding:binary';
    // Both boundaries are replaced by fixed letters before comparing. The pattern must end in a
    // digit: `[\w-]+` alone would also swallow the two hyphens that close the change set, and
    // `--C--` would become `--C`.
    expect(body.replaceAll(boundary, 'B').replace(/changeset_[\w-]+\d/g, 'C')).toBe(
      lines(
        `--B\n${part}\n\nGET A?$top=1 HTTP/1.1\nAccept:x\n\n\n` +
          '--B\nContent-Type:multipart/mixed; boundary=C\n\n' +
          `--C\n${part}\nContent-ID:0.1\n\nPATCH A(1) HTTP/1.1\nIf-Match:W/1\n\n{"a":1}\n` +
          `--C\n${part}\nContent-ID:1.1\n\nDELETE A(2) HTTP/1.1\n\n\n` +
          '--C--\n--B--\nGroup ID: g',
      ),
    );
    // Serializing writes the Content-ID back onto the caller's own request objects.
    expect(changes.map((change) => change.$ContentID)).toEqual(['0.1', '1.1']);
  });

  it('lets any version match where ETags are ignored', () => {
    const request = { method: 'PUT', url: 'A', headers: { 'If-Match': { '@odata.etag': 'W/1' } } };
    expect(BatchSerializer.serializeBatchRequest([request], '', true).body).toContain('If-Match:*');
  });

  // CRLF, a lone LF and a lone CR are each covered, spread over method, URL, header value and
  // header name.
  it.each([
    { method: 'GET\r\nX: y', url: 'A' },
    { url: 'A HTTP/1.1\nX: y' },
    { url: 'A', headers: { name: 'a\rX: y' } },
    { url: 'A', headers: { 'X: y\nname': 'a' } },
  ])('refuses a line break in the head of %j', (request) => {
    expect(() => BatchSerializer.serializeBatchRequest([request])).toThrow('line breaks');
  });
});

it('reads answers, change sets and failed change sets by their positions', () => {
  const http = 'Content-Type: application/http\n\nHTTP/1.1';
  // The boundary's parentheses must be taken literally, and `--b(1)` inside the JSON is no
  // delimiter because it doesn't start a line. The break before a delimiter isn't content, so the
  // first text ends at `more`. Whatever follows the first `--b(1)--` is ignored.
  const body = lines(
    `preamble\n--b(1)\n${http} 200 OK\nETag: W/"a:b"\n\n{"text":"--b(1)"}\n\nmore\n` +
      `--b(1) \ncontent-type: multipart/mixed; boundary=c\n\n--c\n${http} 204 No Content\n\n\n--c--\n` +
      `--b(1)\n${http} 400 Bad Request\n\n{}\n--b(1)--\n--b(1)\nepilogue\n--b(1)--`,
  );

  // A change set yields a nested array, but a failed one is answered by a single part and yields a
  // plain object in its place.
  expect(BatchSerializer.deserializeBatchResponse('multipart/mixed;Boundary="b(1)"', body)).toEqual(
    [
      {
        status: 200,
        statusText: 'OK',
        headers: { ETag: 'W/"a:b"' },
        responseText: lines('{"text":"--b(1)"}\n\nmore'),
      },
      [{ status: 204, statusText: 'No Content', headers: {}, responseText: '' }],
      { status: 400, statusText: 'Bad Request', headers: {}, responseText: '{}' },
    ],
  );
});

it('reads the answers to a change set in the order of its requests', () => {
  const part = (id: string, status: number) =>
    `--c\nContent-Type: application/http\nContent-ID: ${id}\n\nHTTP/1.1 ${status} X\n\n\n`;
  const body = (parts: string) =>
    lines(`--b\nContent-Type: multipart/mixed; boundary=c\n\n${parts}--c--\n--b--`);
  const read = (parts: string) => {
    const [answers] = BatchSerializer.deserializeBatchResponse('x; boundary=b', body(parts));
    // Wrapping and flattening lets a change set's array and a single answer be read alike.
    return [answers].flat().map((answer) => answer?.status);
  };

  expect(read(part('1.2', 201) + part('0.2', 204))).toEqual([204, 201]);
  // With one ID empty, the answers stay in order of arrival.
  expect(read(part('1.2', 201) + part('', 204))).toEqual([201, 204]);
});

describe('an answer with another number of parts than there are requests', () => {
  const part = (status: number) =>
    `--b\nContent-Type: application/http\n\nHTTP/1.1 ${status} X\n\n\n`;
  const changes = (count: number) =>
    `--b\nContent-Type: multipart/mixed; boundary=c\n\n${part(204).replace('--b', '--c').repeat(count)}--c--\n`;
  // The third argument expects two parts: one for a single request, one for a change set of two.
  const read = (text: string) =>
    BatchSerializer.deserializeBatchResponse('x; boundary=b', lines(text), ['GET', ['A', 'B']]);

  it.each([
    ['lacks a part', `${part(200)}--b--`],
    ['has one too many', `${part(200)}${part(200)}${changes(2)}--b--`],
    ['lacks a part of a change set', `${part(200)}${changes(1)}--b--`],
  ])('is refused when it %s, since nobody knows what belongs where', (_case, text) => {
    expect(() => read(text)).toThrow(/has \d parts for \d requests/);
  });

  // Unlike the 200 above, a lone 500 is accepted as the last answer. The cut of 20 characters ends
  // inside the second change's status line, so the whole change set is dropped and only the first
  // answer remains.
  it.each([
    ['the server has given up at a failure', `${part(500)}--b--`],
    ['it was cut off', `${part(200)}${changes(2).slice(0, -20)}`],
  ])('counts as far as it comes when %s', (_case, text) => {
    expect(read(text)).toHaveLength(1);
  });
});
