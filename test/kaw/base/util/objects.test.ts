/*
 * Checks the helpers that compare, copy and combine objects or reach their members by path. They
 * differ in how deep they go and in what they share with their input: deepClone and merge make
 * nested copies, while extend hands over the nested objects themselves. Comparison and cloning
 * have a depth limit of 10. The helpers that write to a target must leave shared prototypes
 * untouched, whatever names the input uses.
 */
import { describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import deepClone from '../../../../src/kaw/base/util/deepClone.ts';
import deepEqual from '../../../../src/kaw/base/util/deepEqual.ts';
import extend from '../../../../src/kaw/base/util/extend.ts';
import merge from '../../../../src/kaw/base/util/merge.ts';
import ObjectPath from '../../../../src/kaw/base/util/ObjectPath.ts';

/**
 * The number counts the levels below the outermost object: nested(2) is { inner: { inner: {} } }.
 */
const nested = (levels: number): object => (levels ? { inner: nested(levels - 1) } : {});
/**
 * JSON.parse makes __proto__ an ordinary own member, whereas an object literal would set the
 * prototype and leave nothing to copy.
 */
const attack = JSON.parse('{"__proto__": {"bad": 1}, "constructor": {"prototype": {"bad": 1}}}');

describe('deepEqual', () => {
  const element = (text: string) =>
    Object.assign(document.createElement('p'), { textContent: text });

  // The last column is the result when the first value need only be contained in the second, so
  // [1, 2] passes against [1, 2, 3] but not the other way round. A member that is undefined
  // differs from one that is absent, and a hole in a list differs from a value.
  it.each([
    [[1, 2], [1, 2, 3], false, true],
    [[1, 2, 3], [1, 2], false, false],
    [{ a: 1 }, { a: 1, b: 2 }, false, true],
    [{ a: undefined }, { b: 1 }, false, false],
    [{ a: undefined }, { b: undefined }, false, false],
    [{ a: Number.NaN }, { a: Number.NaN }, true, true],
    [{ a: null }, { a: {} }, false, false],
    [{ 0: 1 }, [1], false, false],
    [Array(1), [1], false, false],
    [new Date(1), new Date(1), true, true],
    [new Date(1), new Date(2), false, false],
    [element('a'), element('a'), true, true],
    [element('a'), element('b'), false, false],
    [0, '0', false, false],
  ])('compares %j with %j', (a, b, equal, contained) => {
    expect(deepEqual(a, b)).toBe(equal);
    expect(deepEqual(a, b, true)).toBe(contained);
  });

  it('gives up beyond the maximum depth', () => {
    const warning = vi.spyOn(Log, 'warning').mockReturnValue();

    expect(deepEqual(nested(10), nested(10))).toBe(true);
    // Beyond the limit even equal structures count as unequal, and a warning tells why.
    expect(deepEqual(nested(12), nested(12))).toBe(false);
    expect(warning).toHaveBeenCalledWith(
      'deepEqual comparison exceeded maximum recursion depth of 10. Treating values as unequal',
    );
  });
});

describe('deepClone', () => {
  class Model {}

  it('copies lists, records and dates, and keeps other values', () => {
    // A date with a clone method of its own is copied through that method, so additions to the
    // date are not lost.
    const zoned = Object.assign(new Date(5), { clone: () => 'own copy' });
    const source = { list: [{ a: 1 }], date: new Date(5), zoned, model: new Model(), none: null };
    const copy = deepClone(source);

    expect(copy).toEqual({ ...source, zoned: 'own copy' });
    expect(copy.list[0]).not.toBe(source.list[0]);
    expect(copy.date).not.toBe(source.date);
    // Instances of classes are not copied: source and copy refer to the same model.
    expect(copy.model).toBe(source.model);
  });

  it('refuses what is nested too deeply', () => {
    expect(deepClone(nested(10))).toEqual(nested(10));
    // Unlike the comparison, cloning throws beyond the limit, so that nobody goes on with half a
    // copy.
    expect(() => deepClone(nested(11))).toThrow(
      'The structure depth of the source exceeds the maximum depth (10)',
    );
  });
});

describe('merge and extend', () => {
  it('merges deeply, later sources winning, and shares nothing with the sources', () => {
    const source = { a: { b: 1, list: [1, { x: 1 }, 3] } };
    // Lists are merged index by index: 9 replaces 1, the two objects at index 1 are joined, and 3
    // stays because the later list is shorter. A source of null is skipped.
    const target = merge({}, source, { a: { c: 2, list: [9, { y: 2 }] } }, null);

    expect(target).toEqual({ a: { b: 1, c: 2, list: [9, { x: 1, y: 2 }, 3] } });
    // The second source was merged into copies, so the first one still has its old values.
    expect(source).toEqual({ a: { b: 1, list: [1, { x: 1 }, 3] } });
  });

  it('extends one level deep and leaves out undefined', () => {
    const inner = { b: 1 };
    const target = { a: 1, c: 3 };

    // A member that is undefined leaves the target's value, while null overwrites it: a stays 1
    // and c becomes null.
    expect(extend(target, { a: undefined, inner }, { c: null })).toBe(target);
    expect(target).toEqual({ a: 1, c: null, inner });
    expect((target as any).inner).toBe(inner);
  });

  it.each([merge, extend])('never reaches a shared prototype', (operation) => {
    const target: any = operation({}, attack);
    expect(target.bad).toBeUndefined();
    expect(({} as any).bad).toBeUndefined();
    // Neither __proto__ nor constructor may arrive in the target, not even as an own member.
    expect(Object.keys(target)).toEqual([]);
  });
});

describe('ObjectPath', () => {
  it('reads and writes nested members', () => {
    const root: any = { a: { b: 0 } };
    // The missing object c is created on the way, next to the existing b.
    ObjectPath.set('a.c.d', 1, root);
    // In a path given as a list, each entry is one member name, so the dot here does not divide
    // it.
    ObjectPath.set(['x.y'], 2, root);

    expect(root).toEqual({ a: { b: 0, c: { d: 1 } }, 'x.y': 2 });
    expect(ObjectPath.get('a.b', root)).toBe(0);
    expect(ObjectPath.get('a.none.d', root)).toBeUndefined();
  });

  // Each path leads through something inherited, which all objects share, so a write there would
  // show up everywhere.
  it.each(['__proto__.bad', 'constructor.prototype.bad', 'toString.bad'])(
    'keeps %s off',
    (path) => {
      vi.spyOn(Log, 'error').mockReturnValue();
      ObjectPath.set(path, 1, {});
      expect([({} as any).bad, (Object.prototype.toString as any).bad]).toEqual([
        undefined,
        undefined,
      ]);
    },
  );
});
