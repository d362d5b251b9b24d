/*
 * Checks how `_Helper` merges server data into cached objects and which change listeners hear of
 * it. Most tests change a target in place, then compare both the target and the recorded calls, so
 * the order of notifications is part of what is fixed. Properties with an `updating` annotation
 * hold user input that fresh data must not overwrite, and `noData` marks what was selected but not
 * delivered. The rest covers names that collide with object prototypes, and getters built on
 * `SyncPromise`.
 */
import { describe, expect, it, vi } from 'vitest';
import { SyncPromise } from '../../../../../../../../src/kaw/ui/base/SyncPromise.ts';
import _Helper from '../../../../../../../../src/kaw/ui/model/odata/v4/lib/_Helper.ts';

/** Listens at the paths, and notes who hears what. */
function listenAt(...paths: string[]) {
  // One list serves all paths, so it shows the order across listeners as well as the arguments of
  // each call.
  const heard: unknown[][] = [];
  const mChangeListeners = {};
  for (const path of paths) {
    const onChange = (...args: unknown[]) => heard.push([path, ...args]);
    _Helper.registerChangeListener({ mChangeListeners }, path, { onChange });
  }
  return { listeners: mChangeListeners, heard };
}

describe('updateSelected', () => {
  it('takes what is selected, keeps what the user changes, and marks what has no data', () => {
    const { listeners, heard } = listenAt(
      'e/Name',
      'e/Address',
      'e/Address/City',
      'e/Note',
      'e/Old',
    );
    const target = {
      '@odata.etag': 'old',
      Note: 'typed',
      'Note@$zt5.updating': true,
      Old: { a: 1 },
      'Old@odata.type': 'x',
    };
    // The ETag and the private annotation are taken over without being selected, while `Other` and
    // `Street` are not selected and must stay out.
    const source = {
      '@odata.etag': 'new',
      '@$zt5._': { predicate: "('1')" },
      Note: 'fresh',
      Address: { City: 'Rome', Street: 'Corso' },
      Other: 1,
      Old: null,
    };
    _Helper.updateSelected(listeners, 'e', target, source, ['Name', 'Note', 'Address/City', 'Old']);

    expect(target).toEqual({
      '@odata.etag': 'new',
      '@$zt5._': { predicate: "('1')" },
      Note: 'typed',
      'Note@$zt5.updating': true,
      Address: { City: 'Rome' },
      'Name@$zt5.noData': true,
      Old: null,
    });
    // `Address/City` is told before `Address`, which receives the whole source object, including
    // the unselected `Street`. `Old` hears undefined although null is stored, and `Note` hears
    // nothing because its value was kept.
    expect(heard).toEqual([
      ['e/Address/City', 'Rome'],
      ['e/Address', source.Address],
      ['e/Old', undefined],
      ['e/Name', undefined, true],
    ]);
  });

  it('keeps what the user enters into a complex value that the server does not have yet', () => {
    const typed = { City: 'Rome', 'City@$zt5.updating': true };
    const target = { Address: { ...typed, Street: 'Corso' } };
    // Null would wipe the whole address. Only `City` and its mark survive, since `Street` is not
    // being changed.
    _Helper.updateSelected({}, 'e', target, { Address: null });
    expect(target).toEqual({ Address: typed });
  });

  it('keeps what the user enters into a row of a collection that is read again', () => {
    // The array and its `$byPredicate` index refer to the same row object, so a row can be found
    // by key and changed in one place.
    const rows = (row: object) => Object.assign([row], { $byPredicate: { "('1')": row } });
    const target = { Items: rows({ Text: 'typed', 'Text@$zt5.updating': true }) };
    _Helper.updateSelected({}, 'e', target, { Items: rows({ Text: 'fresh', No: 1 }) });
    expect(target.Items[0]).toEqual({ Text: 'typed', 'Text@$zt5.updating': true, No: 1 });
  });

  it('refuses another key where the entity must stay the same', () => {
    const part = (predicate: string) => ({ Part: { '@$zt5._': { predicate } } });
    // The callback gets the full path of the nested entity and decides whether a new key is an
    // error there.
    const merge = (keepsKey: (path: string) => boolean) =>
      _Helper.updateSelected({}, 'e', part('(1)'), part('(2)'), ['*'], keepsKey);
    expect(() => merge((path) => path === 'e/Part')).toThrow(
      "Key predicate of 'e/Part' changed from (1) to (2)",
    );
    expect(() => merge(() => false)).not.toThrow();
  });
});

it('tells of each difference, and of each value that goes', () => {
  const { listeners, heard } = listenAt('a', 'b', 'b/c', 'p', 'p/x', 'p/x/y');
  // `a` is equal on both sides and stays silent. Once `b` is null, the listener at `b/c` hears
  // null too, after its parent.
  _Helper.informAll(listeners, '', { a: 1, b: { c: 2 } }, { a: 1, b: null });
  // Here the order is reversed: the innermost value is announced first.
  _Helper.fireChanges(listeners, 'p', { x: { y: 1 } });
  expect(heard).toEqual([
    ['b', null],
    ['b/c', null],
    ['p/x/y', 1],
    ['p/x', { y: 1 }],
    ['p', { x: { y: 1 } }],
  ]);
});

it('merges an update, and tells who listens below', () => {
  const { listeners, heard } = listenAt('a/b', 'a', 'list', 'gone/x');
  const target = { a: null, list: [1], gone: { x: 1 } };
  // The list is replaced as a whole, not merged by index, and `gone/x` hears undefined because its
  // parent is now null.
  _Helper.updateAll(listeners, '', target, { a: { b: 1 }, list: [2], gone: null });
  expect(target).toEqual({ a: { b: 1 }, list: [2], gone: null });
  expect(heard).toEqual([
    ['a/b', 1],
    ['a', { b: 1 }],
    ['list', [2]],
    ['gone/x', undefined],
  ]);
});

// One row without the property makes a list incomplete. Null on the way means there is nothing to
// load below it, so `a/b` is not missing.
it.each([
  [[{ a: 1 }, {}], 'a', true],
  [{ a: null }, 'a/b', false],
  [{ a: { b: 1 } }, 'a/c', true],
  [undefined, 'a', true],
])('tells whether %j lacks %s: %s', (value, path, isMissing) => {
  expect(_Helper.isMissingProperty(value, path)).toBe(isMissing);
});

it('keeps changes under way through fresh data', () => {
  // The marked `v` wins with 5 over the fresh 3. `part` is created again for the sake of its
  // marked `w`, but `list` holds no mark and is dropped.
  const old = { v: 5, 'v@$zt5.updating': true, part: { w: 6, 'w@$zt5.updating': true }, list: [] };
  expect(_Helper.restoreUpdatingProperties(old, { v: 3, u: 1 })).toEqual({
    v: 5,
    'v@$zt5.updating': true,
    u: 1,
    part: { w: 6, 'w@$zt5.updating': true },
  });
  expect(_Helper.restoreUpdatingProperties({ a: 1, b: { c: 1 } }, undefined)).toBeUndefined();
  _Helper.deleteUpdating('part/w', old);
  expect(old.part).toEqual({ w: 6 });
});

it('takes over what is missing, and nothing else', () => {
  const target = { a: null, b: { c: 1 } };
  // Null counts as present, so `a` stays null and `c` keeps 1; only `d` and `e` are added.
  _Helper.updateNonExisting(target, { a: 1, b: { c: 2, d: 3 }, e: 4 });
  expect(target).toEqual({ a: null, b: { c: 1, d: 3 }, e: 4 });

  const row = { x: { y: null } };
  const source = { x: { y: 1, 'z@$zt5.noData': true } };
  _Helper.inheritPathValue(['x', 'y'], source, row);
  _Helper.inheritPathValue(['x', 'z'], source, row);
  expect(row).toEqual({ x: { y: null, z: undefined, 'z@$zt5.noData': true } });
  // The last argument allows a null to be replaced, which the first call with the same path left
  // alone.
  _Helper.inheritPathValue(['x', 'y'], source, row, true);
  expect(row.x.y).toBe(1);
});

it('does not let names from outside reach what all objects share', () => {
  // `JSON.parse` creates `__proto__` as an own key, whereas an object literal would set the
  // prototype, so only this form puts the merge functions to the test.
  const evil = JSON.parse('{"__proto__":{"bad":1},"constructor":{"prototype":{"bad":1}}}');
  const entity: Record<string, any> = {};
  _Helper.updateSelected({}, '', entity, evil);
  _Helper.updateAll({}, '', entity, evil);
  _Helper.updateNonExisting(entity, evil);
  _Helper.restoreUpdatingProperties(evil, entity);
  _Helper.inheritPathValue(['__proto__', 'bad'], evil, entity);
  // An empty listener record still inherits `constructor`, which must not be taken for a list of
  // listeners.
  _Helper.fireChange({}, 'constructor', 1);
  expect([entity, ({} as any).bad]).toEqual([{}, undefined]);
});

it('makes a method that answers at once', () => {
  const owner = {
    fetch: vi.fn<(value: unknown) => SyncPromise<unknown>>((value) => SyncPromise.resolve(value)),
    get: _Helper.createGetMethod('fetch'),
    getOrThrow: _Helper.createGetMethod('fetch', true),
  };
  expect(owner.get(1)).toBe(1);
  owner.fetch.mockImplementation(() => SyncPromise.reject(new Error('No')));
  expect(() => owner.getOrThrow()).toThrow('No');
  // This promise never settles, so one getter throws and the other returns undefined instead of
  // waiting.
  owner.fetch.mockImplementation(() => new SyncPromise(() => {}));
  expect(() => owner.getOrThrow()).toThrow('Result pending');
  expect(owner.get()).toBeUndefined();
});
