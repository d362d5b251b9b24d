/*
 * Checks how shell hashes are taken apart and put together, and which URLs count as intents of the
 * current page. Most hashes are read and written back, so parser and writer are held to the same
 * format. Further cases cover order and precedence when writing, double encoding when reading, and
 * input that yields no intent.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import UrlParsing, { type Intent } from '../../../../src/kaw/hubtop/utils/UrlParsing.ts';

const display = { semanticObject: 'SO', action: 'display' };

// The route starts at the first "&/" and keeps later ones, and contextRaw stays encoded while
// values are decoded. The computed key ['__proto__'] makes an own property; written plainly, it
// would set the prototype.
it.each<[string, Intent]>([
  ['SO-display', { ...display, params: {} }],
  [
    'SO-display~c%20?a=1&b=x%26%2F%20y&/detail/7&/x',
    {
      ...display,
      contextRaw: 'c%20',
      params: { a: ['1'], b: ['x&/ y'] },
      appSpecificRoute: '&/detail/7&/x',
    },
  ],
  [
    'SO-display?__proto__=1&constructor=2',
    { ...display, params: { ['__proto__']: ['1'], constructor: ['2'] } },
  ],
  ['&/detail', { params: {}, appSpecificRoute: '&/detail' }],
])('reads %s, and writes it back', (hash, intent) => {
  const parsed = UrlParsing.parseShellHash(`#${hash}`);
  // Compared as JSON, which ignores fields that are undefined but does hold the order of the
  // fields.
  expect(JSON.stringify(parsed)).toBe(JSON.stringify(intent));
  expect(UrlParsing.constructShellHash(parsed)).toBe(hash);
});

it.each(['', '#', 'nothing', 'nothing&/route'])('finds no intent in "%s"', (hash) => {
  expect([UrlParsing.splitHash(hash), UrlParsing.parseShellHash(hash)]).toEqual([{}, undefined]);
});

it('sorts parameters, lets the state key win, and objects to several values', () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  // The names get sorted but the values of "a" keep their order, and "old" gives way to
  // appStateKey. The action "display?x" is cut at its question mark.
  const params = { b: '2', a: ['1', '0'], 'kaw-xapp-state': 'old' };

  expect(
    UrlParsing.constructShellHash({ ...display, action: 'display?x', params, appStateKey: 'K' }),
  ).toBe('SO-display?a=1&a=0&b=2&kaw-xapp-state=K');
  expect(error).toHaveBeenCalledOnce();
  // The shellHash of the target replaces object and action, while the route is still appended.
  expect(
    UrlParsing.constructShellHash({
      ...display,
      target: { shellHash: '#X-y' },
      appSpecificRoute: '&/r',
    }),
  ).toBe('X-y&/r');
});

it('decodes names twice, and gives up on those that do not allow it', () => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});

  // The name %2561 becomes %61 and then "a", joining the first "a"; its value is decoded once and
  // stays "%61".
  expect(UrlParsing.parseParameters('?a=1&%2561=%2561+x&b')).toEqual({
    a: ['1', '%61 x'],
    b: [''],
  });
  // The name %25 becomes "%", which can't be decoded again, so even the good "a=1" is dropped.
  expect(UrlParsing.parseParameters('a=1&%25=2')).toEqual({});
  expect(error).toHaveBeenCalledOnce();
});

it('knows the intents of the current page', () => {
  // The second URL differs from the page in the case of its host, the default port and the query,
  // none of which makes it another page.
  const intents = ['#SO-display', 'https://SHELL.example:443/home?x#SO-display'];
  const others = ['#&/route', 'SO-display', 'https://shell.example/other#SO-display', 7];
  const isIntent = (url: unknown) => UrlParsing._isIntentUrl(url, 'https://shell.example/home#A-b');

  expect([...intents, ...others].filter(isIntent)).toEqual(intents);
});
