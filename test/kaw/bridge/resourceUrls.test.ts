import { expect, it } from 'vitest';
import resourceUrls from '../../../src/kaw/bridge/resourceUrls.ts';

const { rewriteUrl, unRewriteUrl, resolveUrl } = resourceUrls;

it.each([
  ['https://user@host:8443', '/cards/a/manifest.json?x=1#top'],
  ['http://host?query', ''],
])('carries %s, the card and %j', (host, relativeUrl) => {
  const url = rewriteUrl(host + relativeUrl, 'a/b?>>')!;

  expect(url).toMatch(/^https:\/\/[\w-]+\.invalid\/__resource__\/[\w%]+\/[\w%]+(\/|$)/);
  expect(unRewriteUrl(url)).toEqual({ host, cardId: 'a/b?>>', relativeUrl });
  expect(resolveUrl(url)).toBe(host + relativeUrl);
  expect(resolveUrl(url.slice(url.indexOf('__resource__')))).toBe(host + relativeUrl);
});

it('leaves other URLs alone', () => {
  expect(rewriteUrl('cards/manifest.json', 'a')).toBeUndefined();
  expect(unRewriteUrl('https://host/__resource__/YQ/YQ/a')).toBeUndefined();
  expect(resolveUrl('https://host/__resource__/YQ/YQ/a')).toBe('https://host/__resource__/YQ/YQ/a');
});
