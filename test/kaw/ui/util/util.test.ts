/*
 * Checks small helpers that do not depend on each other: parsing XML and reading parser reports,
 * complaining about listeners that return a value, choosing link types, comparing origins, opening
 * windows and probing browser features. Where a helper acts through the log or the window, a spy
 * takes the call and the test compares its arguments.
 */
import { describe, expect, it, vi } from 'vitest';
import future from '../../../../src/kaw/base/future.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import _enforceNoReturnValue from '../../../../src/kaw/ui/util/_enforceNoReturnValue.ts';
import _FeatureDetection from '../../../../src/kaw/ui/util/_FeatureDetection.ts';
import defaultLinkTypes from '../../../../src/kaw/ui/util/defaultLinkTypes.ts';
import isCrossOriginURL from '../../../../src/kaw/ui/util/isCrossOriginURL.ts';
import openWindow from '../../../../src/kaw/ui/util/openWindow.ts';
import XMLHelper from '../../../../src/kaw/ui/util/XMLHelper.ts';

describe('XMLHelper', () => {
  it('records success on the document and writes it back', () => {
    // An element named parsererror is valid content when it is nested and outside the XHTML
    // namespace. The reports further down are either the root element or in that namespace, and
    // this is what tells them apart.
    const text = '<a><parsererror>content</parsererror></a>';
    const document = XMLHelper.parse(text);

    expect(document.parseError).toEqual({ errorCode: 0 });
    expect(XMLHelper.serialize(document)).toBe(text);
  });

  it.each(['', '<a><b></a>', '<a/>text', 'text'])('finds an error in %j', (text) => {
    const { parseError } = XMLHelper.parse(text);
    expect(parseError).toMatchObject({ errorCode: -1, type: 'error', line: expect.any(Number) });
    // The fallback text would mean that the parser's own report was found but not understood.
    expect(parseError.reason).not.toBe('unknown error');
  });

  // How the families of browsers report errors.
  it.each([
    [
      '<parsererror>XML Parsing Error: mismatched tag\nLocation: https://a.example/\n' +
        'Line Number 3, Column 7:&lt;b&gt;</parsererror>',
      {
        reason: 'mismatched tag',
        url: 'https://a.example/',
        line: 3,
        linepos: 7,
        srcText: '<b>',
        type: 'error',
      },
    ],
    [
      '<a><parsererror xmlns="http://www.w3.org/1999/xhtml"><div>warning on line 2 at column 5: ' +
        'Extra content\n</div></parsererror><b/></a>',
      { reason: 'Extra content', url: '', line: 2, linepos: 5, srcText: '', type: 'warning' },
    ],
    [
      '<a><parsererror xmlns="http://www.w3.org/1999/xhtml"><h3>This page contains errors:</h3>' +
        '<div>error on line 2 at column 5: Unexpected token: &lt;</div><h3>Below</h3></parsererror></a>',
      { reason: 'Unexpected token: <', line: 2, linepos: 5, type: 'error' },
    ],
    ['<parsererror>another form</parsererror>', { reason: 'unknown error', line: -1 }],
  ])('reads the report %s', (report, expected) => {
    // The reports are well-formed XML themselves, so they are parsed directly, and entities such
    // as &lt; arrive decoded in srcText and reason. A report in no known form still counts as an
    // error, with the line -1.
    const document = new DOMParser().parseFromString(report, 'application/xml');
    expect(XMLHelper.getParseError(document)).toMatchObject({ errorCode: -1, ...expected });
  });

  it('takes a missing document for an error', () => {
    expect(XMLHelper.getParseError(null).errorCode).toBe(-1);
  });
});

describe('_enforceNoReturnValue', () => {
  it('reports a listener that returned something, and logs its late failure', async () => {
    const fatal = vi.spyOn(Log, 'fatal').mockReturnValue();
    const error = vi.spyOn(Log, 'error').mockReturnValue();

    _enforceNoReturnValue(undefined, { component: 'C' });
    expect(fatal).not.toHaveBeenCalled();
    _enforceNoReturnValue(true, { component: 'C' });
    // A promise is a return value too, so it is reported at once like the others. Its rejection is
    // handled as well, and reaches the error log one microtask later, which is why the test awaits
    // before comparing.
    _enforceNoReturnValue(Promise.reject('reason'), { name: 'onPress', component: 'C' });
    await Promise.resolve();

    expect(fatal.mock.calls).toEqual([
      ['[FUTURE FATAL] C: The registered Event Listener must not have a return value.'],
      ["[FUTURE FATAL] C: The registered Event Listener 'onPress' must not have a return value."],
    ]);
    expect(error.mock.calls).toEqual([
      ["The registered Event Listener 'onPress' of 'C' failed.", 'reason'],
    ]);

    // The complaint is now thrown instead of logged, and false counts as a value just like true.
    // The switch is shared by the whole module, so it is set to null afterwards.
    future.active = true;
    expect(() => _enforceNoReturnValue(false, { component: 'C' })).toThrow('C: The registered');
    future.active = null;
  });
});

describe('links', () => {
  // The default applies when the given types are blank and the target is neither missing nor
  // _self. Types that the caller names are trimmed and kept as they are, with nothing added.
  it.each([
    ['', '_blank', 'noopener noreferrer'],
    [' ', 'other', 'noopener noreferrer'],
    [undefined, '_blank', 'noopener noreferrer'],
    ['', '_self', ''],
    ['', undefined, ''],
    [' nofollow ', '_blank', 'nofollow'],
  ])('gives %j with target %j the types %j', (types, target, expected) => {
    expect(defaultLinkTypes(types, target)).toBe(expected);
  });

  // An origin consists of scheme, host and port, so another scheme or port on the same host is
  // foreign. Relative addresses take the origin of the page, and a data URL has an opaque one that
  // matches no other.
  it.each([
    ['path/x', false],
    ['https://cards.example/other', false],
    ['http://cards.example/', true],
    ['https://cards.example:8443/', true],
    ['data:text/plain,x', true],
  ])('knows whether %s is foreign', (url, isForeign) => {
    expect(isCrossOriginURL(url)).toBe(isForeign);
  });

  it('keeps a new window from reaching this one', () => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null);
    expect(openWindow('https://a.example/', 'name')).toBeNull();
    // With noopener the browser returns null instead of a window, so callers cannot expect a
    // handle.
    expect(open).toHaveBeenCalledWith('https://a.example/', 'name', 'noopener,noreferrer');
  });
});

it('leaves nothing in the document after probing it', () => {
  // The markup is compared as text, so a leftover element or a changed attribute would show.
  const before = document.documentElement.outerHTML;
  expect(_FeatureDetection.initialScrollPositionIsZero()).toBe(true);
  expect(document.documentElement.outerHTML).toBe(before);
});
