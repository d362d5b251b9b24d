/*
 * Checks the round trip between the real URL of a resource and a made-up one that carries its host
 * and card id, and which URLs either direction leaves alone.
 */
import { expect, it } from 'vitest';
import resourceUrls from '../../../src/kaw/bridge/resourceUrls.ts';

const { rewriteUrl, unRewriteUrl, resolveUrl } = resourceUrls;

it.each([
  ['https://user@host:8443', '/cards/a/manifest.json?x=1#top'],
  ['http://host?query', ''],
])('carries %s, the card and %j', (host, relativeUrl) => {
  // The card id holds a slash and a question mark, which must not break the path: its segments may
  // contain only word characters and percent signs.
  const url = rewriteUrl(host + relativeUrl, 'a/b?>>')!;

  expect(url).toMatch(/^https:\/\/[\w-]+\.invalid\/__resource__\/[\w%]+\/[\w%]+\.\w+(\/|$)/);
  expect(unRewriteUrl(url)).toEqual({ host, cardId: 'a/b?>>', relativeUrl });
  expect(resolveUrl(url)).toBe(host + relativeUrl);
  expect(resolveUrl(url.slice(url.indexOf('__resource__')))).toBe(host + relativeUrl);
});

it('makes a real URL of one that was made up only where that leads to the web', () => {
  const made = (host: string) =>
    `https://card-resource.invalid/__resource__/${encodeURIComponent(btoa(host))}/YQ%3D%3D.k1/x`;
  const own = rewriteUrl('app://files/manifest.json', 'a')!;

  expect(resolveUrl(made('http://host'))).toBe('http://host/x');
  expect(resolveUrl(own)).toBe('app://files/manifest.json');
  for (const url of [made('javascript:alert()//'), made('file://'), made('App://files')]) {
    // Cutting 30 characters removes the scheme and host, so the relative form that begins with
    // '__resource__' is tested as well.
    expect([resolveUrl(url), resolveUrl(url.slice(30)), unRewriteUrl(url)]).toEqual([
      url,
      url.slice(30),
      undefined,
    ]);
  }
  // '%%%' is no valid percent-encoding; the input has to come back unchanged instead of causing an
  // exception.
  expect(resolveUrl('__resource__/%%%/%%%/x')).toBe('__resource__/%%%/%%%/x');
});

it('leaves other URLs alone', () => {
  expect(rewriteUrl('cards/manifest.json', 'a')).toBeUndefined();
  expect(unRewriteUrl('https://host/__resource__/YQ/YQ/a')).toBeUndefined();
  expect(resolveUrl('https://host/__resource__/YQ/YQ/a')).toBe('https://host/__resource__/YQ/YQ/a');
});
