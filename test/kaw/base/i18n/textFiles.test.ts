/*
 * Checks that the cache of text files is bounded: after 300 files, the first must be requested
 * again while the last is still held.
 */
import { expect, it } from 'vitest';
import textFiles from '../../../../src/kaw/base/i18n/textFiles.ts';
import { platform } from '../../../support/platform.ts';

it('keeps the latest files, but not those of all cards that there ever were', async () => {
  const urls = Array.from({ length: 300 }, (_, card) => `https://cards.example/${card}.properties`);
  for (const url of urls) {
    platform.network.answer(url, 'key=text');
    textFiles.getSync(url);
  }

  // Emptying the record leaves just the requests that the cache could not answer.
  platform.network.requests.length = 0;
  await Promise.all([textFiles.get(urls[0]), textFiles.get(urls[299])]);
  expect(platform.network.requests.map(({ url }) => url)).toEqual([urls[0]]);
});
