/**
 * The V4 shop, with a front of ours for what its server lacks: batches, and ETags that tell whether an entity
 * has been changed by somebody else.
 */
import { sendHttp } from '../../platform/http.ts';
import type { AnswerRecord } from '../../platform/Network.ts';
import { ODataService, type ServiceRequest } from './ODataService.ts';
import { platform } from './platform.ts';
import { type Shop, startServer } from './startShop.ts';

/**
 * Requests to this address are answered within the test's process; respond translates them to the
 * real URL of the shop.
 */
const FRONT = 'https://shop.example/';

export async function startShopV4(): Promise<Shop & { front: string; service: ODataService }> {
  const shop = await startServer('test/support/shopServerV4.ts', '/shop/');
  const versions = new Map<string, number>();
  // An entity that has not been changed yet has version 0, and its first change makes the tag
  // W/"1".
  const tagOf = (id: string) => `W/"${versions.get(id) ?? 0}"`;
  const addTags = (value: any): void => {
    if (typeof value !== 'object' || value === null) {
      return;
    }
    Object.values(value).forEach(addTags);
    if (value['@odata.id']) {
      value['@odata.etag'] = tagOf(value['@odata.id']);
    }
  };

  const respond = async (request: ServiceRequest): Promise<AnswerRecord> => {
    const { method, url, headers, body } = request;
    const id = shop.url + url;
    const isChange = method === 'PATCH' || method === 'DELETE';
    // A change without If-Match is refused like one with an old tag; only "*" passes regardless of
    // the version.
    if (isChange && !['*', tagOf(id)].includes(headers['if-match'] ?? '')) {
      return { status: 412, json: { error: { message: 'Changed by somebody else' } } };
    }
    const answer = await sendHttp({
      method,
      url: id,
      headers: { 'content-type': 'application/json' },
      body: body ? JSON.stringify(body) : null,
    });
    const text = new TextDecoder().decode(answer.body);
    const json = text ? JSON.parse(text) : undefined;
    if (isChange) {
      // Counted before the tags are written, so that the answer already carries the new one.
      versions.set(id, (versions.get(id) ?? 0) + 1);
    }
    addTags(json);
    return { status: answer.status, json, headers: isChange ? { etag: tagOf(id) } : {} };
  };

  platform.network.answer(`${FRONT}$metadata`, async () => {
    const url = `${shop.url}$metadata`;
    return { body: (await sendHttp({ method: 'GET', url, headers: {}, body: null })).body };
  });
  return { ...shop, front: FRONT, service: new ODataService(FRONT, respond) };
}
