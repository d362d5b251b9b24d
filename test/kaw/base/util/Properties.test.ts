/*
 * Checks the parser for properties files and the two ways of loading them, at once or with a
 * promise. Parsing must follow the rules of the format for separators, comments, escapes and
 * continued lines. Loading must keep three outcomes apart: texts, a missing file, and a failure of
 * the server.
 */
import { expect, it } from 'vitest';
import Properties from '../../../../src/kaw/base/util/Properties.ts';
import { platform } from '../../../support/platform.ts';

// An even number of backslashes at the end of a line is text, so C:\\ does not continue, while a
// single one joins the next line without its indentation. Of repeated keys the last wins.
it.each([
  ['a=b\nc : d\r\ne f\rg', { a: 'b', c: 'd', e: 'f', g: '' }],
  ['# a=b\n  ! c=d\n\n \t\nkey = text', { key: 'text' }],
  ['a = 1 = 2 : 3 ', { a: '1 = 2 : 3 ' }],
  ['a\\ b\\=c\\:d = e', { 'a b=c:d': 'e' }],
  ['a = one \\\n    two \\\n  # three', { a: 'one two # three' }],
  ['a = C:\\\\\nb = c\\', { a: 'C:\\', b: 'c' }],
  ['a = \\u00dc\\t\\n\\q \\u12', { a: 'Ü\t\nq u12' }],
  ['a=1\na=2\n__proto__=3', { a: '2', ['__proto__']: '3' }],
])('reads %j', (content, texts) => {
  expect([...Properties.parse(content)]).toEqual(Object.entries(texts));
});

it('reads a line of many backslashes in no time', () => {
  const half = '\\'.repeat(100_000);
  // The 200,000 backslashes are 100,000 escaped pairs, so half of them remain.
  expect(Properties.parse(`a=${half}${half}b`).get('a')).toBe(`${half}b`);
});

it('tells a missing file from one that the server cannot give', async () => {
  platform.network.answerAll({
    'a.properties': 'a=b',
    'broken.properties?token=1': { status: 500 },
    'login.properties': '\ufeff\n<!doctype HTML><html lang=en>',
    'ended.properties': '{"error": "session expired"}',
  });
  const texts = new Map([['a', 'b']]);

  expect(Properties.loadSync({ url: 'a.properties' })).toEqual(texts);
  await expect(Properties.load({ url: 'a.properties' })).resolves.toEqual(texts);
  await expect(
    Properties.load({ url: 'none.properties', returnNullIfMissing: true }),
  ).resolves.toBeNull();
  // An HTML page in place of the file, such as a login form, counts as missing where null is
  // allowed, and is an error otherwise.
  expect(Properties.loadSync({ url: 'login.properties', returnNullIfMissing: true })).toBeNull();
  expect(() => Properties.loadSync({ url: 'none.properties' })).toThrow('none.properties');
  for (const url of ['login.properties', 'ended.properties']) {
    expect(() => Properties.loadSync({ url })).toThrow('a page has come');
  }
  // Status 500 rejects even where null is allowed for missing files, and the message leaves out
  // the query, which may hold a token.
  await expect(
    Properties.load({ url: 'broken.properties?token=1', returnNullIfMissing: true }),
  ).rejects.toThrow(/^broken\.properties could not be loaded: 500$/);
});
