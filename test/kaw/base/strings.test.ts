/*
 * Checks the helpers that change, compare, fill in and encode strings, and the list that decides
 * which URLs are accepted. Most cases are tables of input and expected result. The encoders are
 * also tried against the browser itself: what they return is parsed as HTML or used as a selector
 * and must give back the original text. The URL list is shared state, which each case fills and
 * empties again.
 */
import { describe, expect, it } from 'vitest';
import encodeCSS from '../../../src/kaw/base/security/encodeCSS.ts';
import encodeURL from '../../../src/kaw/base/security/encodeURL.ts';
import encodeXML from '../../../src/kaw/base/security/encodeXML.ts';
import URLListValidator from '../../../src/kaw/base/security/URLListValidator.ts';
import _camelize from '../../../src/kaw/base/strings/_camelize.ts';
import capitalize from '../../../src/kaw/base/strings/capitalize.ts';
import escapeRegExp from '../../../src/kaw/base/strings/escapeRegExp.ts';
import formatMessage from '../../../src/kaw/base/strings/formatMessage.ts';
import ignoringCase from '../../../src/kaw/base/strings/ignoringCase.ts';

describe('strings', () => {
  // Names that break the pattern, by a doubled hyphen, a capital at the start or an underscore,
  // have no key at all.
  it.each([
    ['kaw-ui-xx-future', 'kawUiXxFuture'],
    ['kaw.ui.theme', 'kawUiTheme'],
    ['kaw-ui--theme', undefined],
    ['Theme', undefined],
    ['kaw_ui', undefined],
  ])('makes the key of %s', (name, key) => {
    expect(_camelize(name)).toBe(key);
  });

  it('changes the form of names', () => {
    expect(capitalize('text')).toBe('Text');

    const special = '\\^$.*+?()[]{}|/-, #';
    // With the u flag a needless escape such as \# is a syntax error, so this also fails if too
    // much is escaped.
    expect(special).toMatch(new RegExp(`^${escapeRegExp(special)}$`, 'u'));
    // Within a character class the hyphen must stand for itself. Left as it is, a-z would be a
    // range and match b.
    expect('b').not.toMatch(new RegExp(`[${escapeRegExp('a-z')}]`, 'u'));
  });

  it.each([
    ['İstanbul', 'ISTAN', true],
    ['Isparta', 'ısp', true],
    ['Isparta', 'isp', true],
    ['Diyarbakır', 'DİYARBAKIR', true],
    ['Kır', 'kir', false],
  ])('finds %s by %s: %s', (text, typed, isFound) => {
    expect(ignoringCase.startsWith(text, typed)).toBe(isFound);
  });

  // Doubled quotes give one quote, and quoted braces are plain text. Direction controls that a
  // value leaves open are closed behind it, the innermost first; closers without an opener count
  // for nothing. A value that starts with European digits and holds right-to-left characters is
  // wrapped in an isolate (U+2068 to U+2069), so that its parts keep their order.
  it.each([
    ['{0} of {1}', [1, 2], '1 of 2'],
    ['{0}', ['$&'], '$&'],
    ["don't {0}", ['go'], "don't go"],
    ["it''s {0}", ['on'], "it's on"],
    ["'{0}' is {0}", ['x'], '{0} is x'],
    ["'{it''s}'", [], "{it's}"],
    ['{1}', ['only one'], ''],
    // a name can't turn round the number behind it
    ['{0} {1}', ['Max\u202e', 13], 'Max\u202e\u202c 13'],
    ['{0}', ['\u202c\u2069\u202e\u2067\u202b'], '\u202c\u2069\u202e\u2067\u202b\u202c\u2069\u202c'],
    ['{0}', ['\u2067\u202eMax\u2069 \u202bMax\u202c'], '\u2067\u202eMax\u2069 \u202bMax\u202c'],
    ['Until {0}', ['28\u200f/04\u200f/2027'], 'Until \u206828\u200f/04\u200f/2027\u2069'],
    ['Until {0}', ['16 فروردین 1406'], 'Until \u206816 فروردین 1406\u2069'],
    ['Until {0}', ['4 באפר׳ 2027'], 'Until \u20684 באפר׳ 2027\u2069'],
    ['Until {0}', ['٢٨ مايو'], 'Until ٢٨ مايو'],
  ])('formats %s', (pattern, values, expected) => {
    expect(formatMessage(pattern, values)).toBe(expected);
    // Values may come as one array or as separate arguments, with the same result.
    expect(formatMessage(pattern, ...values)).toBe(expected);
  });
});

describe('encoding', () => {
  const dangerous = `</script><a href="javascript:'&\u0000'">é😀\n`;

  it('keeps markup and style sheets from seeing more than text', () => {
    const element = document.createElement('div');
    element.innerHTML = `<p title="${encodeXML(dangerous)}">${encodeXML(dangerous)}</p>`;
    // HTML can't carry the null character, so the replacement character is expected in its place.
    const expected = dangerous.replace('\0', '\ufffd');
    expect(element.firstElementChild!.getAttribute('title')).toBe(expected);
    expect(element.textContent).toBe(expected);

    element.id = 'a:b 1é';
    expect(element.matches(`#${encodeCSS(element.id)}`)).toBe(true);
  });

  it('encodes parts of URLs', () => {
    // Quotes and parentheses are encoded, which encodeURIComponent leaves alone. A lone surrogate,
    // on which that function throws, becomes the replacement character.
    expect(encodeURL("a b'(1)/é~-._\ud800")).toBe('a%20b%27%281%29%2F%C3%A9~-._%EF%BF%BD');
  });
});

describe('URLListValidator', () => {
  // The first flag holds for an empty list, the second once an entry exists. A URL without a port
  // counts as 443 under https, so only the one with 8443 fails on the port. Relative and mailto
  // URLs pass either way, and line feeds or blanks do not hide a scheme.
  it.each([
    ['https://any.example/', true, false],
    ['https://sub.listed.example/path/x', true, true],
    ['http://sub.listed.example/path/x', true, false],
    ['https://sub.listed.example/other', true, false],
    ['https://sub.listed.example:8443/path/x', true, false],
    ['relative/path?x=1', true, true],
    ['mailto:a@b.example', true, true],
    ['JavaScript:alert(1)', false, false],
    ['java\nscript:alert(1)', false, false],
    [' data:text/html,<script>', false, false],
    ['https://', false, false],
  ])('judges %j', (url, isSafe, isListed) => {
    expect(URLListValidator.validate(url)).toBe(isSafe);
    URLListValidator.add('https', '*.listed.example', 443, '/path/*');
    expect(URLListValidator.validate(url)).toBe(isListed);
    URLListValidator.clear();
  });
});
