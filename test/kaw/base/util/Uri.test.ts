/*
 * Checks how Uri resolves references against a base, shortens them again, and reads or adds query
 * parameters. The platform's URL class confirms the resolved results, and each shortened form is
 * resolved once more to prove that it leads back to the same place.
 */
import { describe, expect, it } from 'vitest';
import { Uri } from '../../../../src/kaw/base/util/Uri.ts';

const BASE = 'http://host/a/b/file.json?q=1#f';

describe('Uri', () => {
  // Surplus parent steps stop at the root, and dots within a query are left alone. Backslashes
  // count as slashes under http, but not in a query or in a data URL.
  it.each([
    ['x.json', 'http://host/a/b/x.json'],
    ['./x/../y/', 'http://host/a/b/y/'],
    ['../../../x', 'http://host/x'],
    ['..', 'http://host/a/'],
    ['/x?y=/../z', 'http://host/x?y=/../z'],
    ['//other/x', 'http://other/x'],
    ['?p=2', 'http://host/a/b/file.json?p=2'],
    ['#g', 'http://host/a/b/file.json?q=1#g'],
    ['', 'http://host/a/b/file.json?q=1'],
    ['kaw-icon://add', 'kaw-icon://add'],
    ['\\\\other\\x', 'http://other/x'],
    [' \t/\n/other/x?\\', 'http://other/x?\\'],
    ['data:,\\', 'data:,\\'],
  ])('finds %s from another place', (reference, result) => {
    expect(new Uri(reference).absoluteTo(BASE).toString()).toBe(result);
    expect(new URL(reference, BASE).href.replace(/#$/, '')).toBe(result);
  });

  it.each([
    ['http://host/a/b/x.json?y#z', 'x.json?y#z'],
    ['http://host/a/x', '../x'],
    ['http://host/a/bc/x', '../bc/x'],
    ['http://host/a/b/', './'],
    ['http://host/a/b/c:d', './c:d'],
    ['http://host//x', '../..//x'],
    ['https://host/a/b/x', 'https://host/a/b/x'],
    ['http://other/a', 'http://other/a'],
  ])('shortens %s, which still leads there', (uri, result) => {
    const relative = new Uri(uri).relativeTo(BASE);
    expect(relative.toString()).toBe(result);
    expect(relative.absoluteTo(BASE).toString()).toBe(uri);
  });

  it('takes a host alone for its top folder', () => {
    // Without a path, the base has no last segment to replace and is treated as if it ended in a
    // slash.
    expect(new Uri('a/b').absoluteTo('http://host').toString()).toBe('http://host/a/b');
    expect(new Uri('http://host/a/b').relativeTo('http://host').toString()).toBe('a/b');
  });

  it('adds query parameters and leaves the others as they are written', () => {
    const uri = new Uri("x?$filter=a%20eq%20'b'&empty&c=1+2&c=3#f");

    expect(uri.getParameter('$filter')).toBe("a eq 'b'");
    // Of repeated parameters the first is returned, and a plus sign is read as a space.
    expect(uri.getParameter('c')).toBe('1 2');
    expect(uri.getParameter('empty')).toBe('');
    expect(uri.hasParameter('f')).toBe(false);
    // The new parameter is encoded and goes in front of the fragment, while the existing query
    // stays unencoded where it was.
    expect(uri.addParameter('d', 'ä&=').toString()).toBe(
      "x?$filter=a%20eq%20'b'&empty&c=1+2&c=3&d=%C3%A4%26%3D#f",
    );
    expect(new Uri('x').addParameter('a', '1').toString()).toBe('x?a=1');
  });
});
