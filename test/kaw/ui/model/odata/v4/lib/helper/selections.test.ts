/*
 * The functions of `_Helper` that work on `$select` and `$expand` are tested here: joining and
 * searching query options, reducing them to what has changed, and deriving them from the path of a
 * child binding. Where types matter, they look them up in a small metadata table through
 * `fetchMetadata`. Several tests also check which objects are changed in place, returned unchanged
 * or copied, because callers share these options. The last tests cover merging and cloning of
 * records.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../../../../../src/kaw/base/Log.ts';
import { SyncPromise } from '../../../../../../../../src/kaw/ui/base/SyncPromise.ts';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';
import type { QueryOptions } from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/queryOptions.ts';

const property = { $kind: 'Property' };
/**
 * A path without a final slash describes the property, and one with it describes the type behind
 * it, including its keys. A path that is not listed gives undefined and counts as unknown.
 */
const metadata: Record<string, any> = {
  '/Orders': { $kind: 'EntitySet' },
  '/Orders/Name': property,
  '/Orders/Note': property,
  '/Orders/Address': property,
  '/Orders/Address/City': property,
  '/Orders/Address/Country': { $kind: 'NavigationProperty' },
  '/Orders/Address/Country/': { $Key: ['Code'] },
  '/Orders/Address/Country/Name': property,
  '/Orders/Items': { $kind: 'NavigationProperty', $isCollection: true },
  '/Orders/Items/': { $Key: ['No'] },
  '/Orders/Partner': { $kind: 'NavigationProperty' },
  '/Orders/Partner/': { $Key: [{ id: 'Info/ID' }] },
  '/Orders/Partner/Name': property,
  '/Orders/@com.kaw.vocabularies.Common.v1.Messages/$Path': 'Messages',
};
/**
 * The promise is already settled, so the functions under test can give their results at once and
 * nothing below has to await them.
 */
const fetchMetadata = (path: string) => SyncPromise.resolve<any>(metadata[path]);

afterEach(() => vi.restoreAllMocks());

it('makes a tree of what is selected', () => {
  const tree = { A: true, C: true, D: { E: true } };
  expect(_Helper.buildSelect(['A/B', 'A', 'C/*', 'D/E'])).toEqual(tree);
  expect(_Helper.buildSelect(['A', 'A/B', 'C/*', 'D/E'])).toEqual(tree);
  // Without a selection, or with '*' anywhere in it, there is no tree but simply true.
  expect([_Helper.buildSelect(), _Helper.buildSelect(['A', '*'])]).toEqual([true, true]);
});

it('joins what two bindings ask for', () => {
  const target = { $select: ['A'], $expand: { N: { $select: ['X'] } } };
  // The first argument is extended in place, and 'A', which both ask for, is not added twice.
  _Helper.aggregateExpandSelect(target, {
    $select: ['B', 'A'],
    $expand: { N: { $select: ['Y'] }, M: {} },
  });

  expect(target).toEqual({ $select: ['A', 'B'], $expand: { N: { $select: ['X', 'Y'] }, M: {} } });
  // M is expanded without a selection and so yields no path. Key predicates are skipped when
  // options are looked up, so ('1')/N(2) finds those of N.
  expect(_Helper.convertExpandSelectToPaths(target)).toEqual(['A', 'B', 'N/X', 'N/Y']);
  expect(_Helper.getQueryOptionsForPath(target, "('1')/N(2)")).toEqual({ $select: ['X', 'Y'] });
  expect(_Helper.getQueryOptionsForPath(target, 'A')).toEqual({});
});

// Empty options select everything, but undefined options select nothing. Names are compared by
// whole segments, so Name does not cover Named, and the narrower `$expand` of N decides although N
// is also selected.
it.each([
  ['Name', undefined, false],
  ['Name', {}, true],
  ['Name/First', { $select: ['Name'] }, true],
  ['Named', { $select: ['Name'] }, false],
  ['N/X', { $select: ['N'], $expand: { N: { $select: ['Y'] } } }, false],
])('%s is selected by %j: %s', (path, options, isSelected) => {
  expect(_Helper.isSelected(path, options)).toBe(isSelected);
});

it('keeps options that do not change, and the old value where none is new', () => {
  const options = { $orderby: 'A', $filter: 'B' };
  // An empty or undefined filter counts as none and the order is the same, so the very same object
  // comes back. A real change works on a copy and leaves the original as it was.
  expect(_Helper.mergeQueryOptions(options, 'A', ['', undefined])).toBe(options);
  expect(_Helper.mergeQueryOptions(options, 'C', ['D', 'E'])).toEqual({
    $orderby: 'C',
    $filter: 'D',
    $$filterBeforeAggregate: 'E',
  });
  expect(options).toEqual({ $orderby: 'A', $filter: 'B' });
});

describe('restricting options to what has changed', () => {
  const options = {
    $count: true,
    $select: ['Name', 'Address/City'],
    $expand: { Partner: { $select: ['Name', 'Age'] }, Items: {} },
  };
  // All cases share `options`, so a function that changed them would spoil the cases that follow.
  const intersect = (changed: string[], from: QueryOptions = options, withMessages = false) =>
    _Helper.intersectQueryOptions(from, changed, fetchMetadata, '/Orders', '', withMessages);

  // Null means that nothing selected has changed and no request is needed. For 'Partner/Name' the
  // unchanged Age is dropped, and the key Info/ID is added so that the partner can be identified.
  // A '*' covers structural properties only, so both expands disappear.
  it.each([
    [['Address'], { $count: true, $select: ['Address/City'] }],
    [['Note'], null],
    [['Items'], { $count: true, $select: [], $expand: { Items: {} } }],
    [['*'], { $count: true, $select: ['Name', 'Address/City'] }],
    [
      ['Partner/Name'],
      { $count: true, $select: [], $expand: { Partner: { $select: ['Name', 'Info/ID'] } } },
    ],
  ])('%j gives %j', (changed, result) => {
    expect(intersect(changed)).toEqual(result);
  });

  it('takes the messages along, and selects properties alone', () => {
    // The path of the messages comes from the annotation in the metadata and is added although it
    // was not selected.
    expect(intersect(['*'], { $select: ['Name'] }, true)).toEqual({
      $select: ['Name', 'Messages'],
    });
    // With no selection to reduce, the changed paths are selected themselves. Items is a
    // navigation property that is not expanded and so falls away.
    expect(intersect(['Name', 'Items'], {})).toEqual({ $select: ['Name'] });
    expect(intersect(['*'], {})).toEqual({ $select: ['*'] });
  });

  it('refuses a part of a collection, and the empty path', () => {
    expect(() => intersect(['Items/Name'])).toThrow(
      'Unsupported collection-valued navigation property /Orders/Items',
    );
    expect(() => intersect([''])).toThrow('Unsupported empty navigation property path');
  });
});

describe('reading for a child binding', () => {
  const wrap = (path: string, options = {}, withoutKeys = false) =>
    _Helper.wrapChildQueryOptions('/Orders', path, options, fetchMetadata, withoutKeys);

  it('selects and expands along its path', () => {
    // Structural segments join the navigation property that follows them: Address/Country/Name
    // expands 'Address/Country' and selects Name there, along with the key Code.
    expect(wrap('Address/City')).toEqual({ $select: ['Address/City'] });
    expect(wrap('Address/Country/Name')).toEqual({
      $expand: { 'Address/Country': { $select: ['Code', 'Name'] } },
    });
    expect(wrap('Address', { $select: ['City'], $expand: { Country: {} } })).toEqual({
      $select: ['Address/City'],
      $expand: { 'Address/Country': {} },
    });
    // The key No is added to a copy, so the selection of the caller stays [Price]. Without keys
    // there is nothing to add, and the object itself is passed on.
    const options = { $select: ['Price'], $filter: 'x' };
    expect(wrap('Items', options)).toEqual({
      $expand: { Items: { $select: ['Price', 'No'], $filter: 'x' } },
    });
    expect(options.$select).toEqual(['Price']);
    expect(wrap('Items', options, true)?.$expand?.Items).toBe(options);
    expect(wrap('*')).toEqual({ $select: ['*'] });
    expect(wrap('Unknown/Name')).toBeUndefined();
  });

  it('tells why it cannot', () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    // Options such as `$filter` make no sense on a structural property, so there is no result,
    // only a log entry that gives the reason.
    expect(wrap('Name', { $filter: 'x' })).toBeUndefined();
    expect(error).toHaveBeenCalledWith(
      "Failed to enhance query options for auto-$expand/$select as the child binding has query options, but its path 'Name' points to a structural property",
      '{"$filter":"x"}',
      'kaw.ui.model.odata.v4.lib._Helper',
    );
    expect(wrap('Items', { $apply: 'x' })).toBeUndefined();
  });
});

describe('records', () => {
  it('replaces lists when it merges, and never reaches a prototype', () => {
    const target = { list: ['a', 'b'], part: { x: 1 } };
    // `JSON.parse` is needed here: it creates an own property named `__proto__`, whereas an object
    // literal would set the prototype instead.
    const source = JSON.parse('{"list":["c"],"part":{"y":2},"__proto__":{"polluted":true}}');

    expect(_Helper.merge(target, source)).toEqual({ list: ['c'], part: { x: 1, y: 2 } });
    // The list is replaced as a whole, but by a copy, so later changes to the source do not reach
    // the target.
    expect(target.list).not.toBe(source.list);
    expect(({} as any).polluted).toBeUndefined();
  });

  it('copies what the server may see', () => {
    const entity = { A: [{ B: 1, '@$zt5.x': 1 }], 'A@$zt5.updating': true };
    _Helper.setPrivateAnnotation(entity, 'predicate', '(1)');

    expect(_Helper.getPrivateAnnotation(entity, 'predicate')).toBe('(1)');
    // The private predicate is left out of both clones. Other client annotations go only when the
    // second argument is true, and then inside nested lists too.
    expect(_Helper.publicClone(entity)).toEqual({
      A: [{ B: 1, '@$zt5.x': 1 }],
      'A@$zt5.updating': true,
    });
    expect(_Helper.publicClone(entity, true)).toEqual({ A: [{ B: 1 }] });
  });
});
