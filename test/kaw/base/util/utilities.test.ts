/*
 * Checks small helpers of the base library: running ids, the steps between two arrays, the order
 * of versions, look-up by dotted name and accessors for local storage.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import legacyGlobals from '../../../../src/kaw/base/legacyGlobals.ts';
import diff from '../../../../src/kaw/base/util/array/diff.ts';
import uid from '../../../../src/kaw/base/util/uid.ts';
import { Version } from '../../../../src/kaw/base/util/Version.ts';

it('gives ids with a running number', () => {
  const [first, second] = [uid(), uid()].map((id) => id.match(/^id-\d{13}-(\d+)$/)![1]);
  expect(Number(second)).toBe(Number(first) + 1);
});

it.each([
  ['abc', 'abc', 0],
  ['abc', 'xabc', 1],
  ['abcd', 'bd', 2],
  ['abcde', 'eabcd', 2],
  ['aab', 'abaa', 3],
  ['', 'ab', 2],
  ['abc', '', 3],
  ['kitten', 'sitting', 5],
])('finds the steps from %j to %j', (from, to, count) => {
  // The steps are replayed in the order given, since each index counts in the list as the earlier
  // steps have left it. An inserted element is read from the target at the same index, so an
  // insertion has to land at its final place.
  const steps = diff([...from], [...to]);
  const list = [...from];
  for (const { type, index } of steps) {
    type === 'insert' ? list.splice(index, 0, to[index]) : list.splice(index, 1);
  }
  expect(list.join('')).toBe(to);
  expect(steps).toHaveLength(count);
});

it('can replace what is deleted and inserted at the same place', () => {
  // '2' at index 1 is deleted and '4' inserted there, which becomes one replacement; '143' then
  // needs only '5' at index 3.
  expect(diff([...'123'], [...'1435'], { replace: true })).toEqual([
    { type: 'replace', index: 1 },
    { type: 'insert', index: 3 },
  ]);
});

it.each([
  ['1.2.3', '1.2.3', 0],
  ['1.10', '1.9.9', 1],
  ['1.2', '1.2.1', -1],
  ['1.2.3-SNAPSHOT', '1.2.3', -1],
  ['1.2.3-a', '1.2.3-b', -1],
])('compares version %s with %s', (a, b, expected) => {
  expect(Math.sign(new Version(a).compareTo(b))).toBe(expected);
  // toBe tells -0 from 0, so the || 0 turns the negated zero into a plain one.
  expect(Math.sign(new Version(b).compareTo(a))).toBe(-expected || 0);
});

it('keeps the legacy look-up of names, which creates only what it is asked to', () => {
  const { getObject } = legacyGlobals;
  const root: any = { a: { b: 1 } };

  expect([getObject('a.b', undefined, root), getObject('a.x.c', undefined, root)]).toEqual([
    1,
    undefined,
  ]);
  expect(root).toEqual({ a: { b: 1 } });
  // The number says how many names at the end are not created: 1 makes n and o but not p, while 0
  // makes both q and r.
  expect(getObject('n.o.p', 1, root)).toBeUndefined();
  expect(getObject('q.r', 0, root)).toEqual({});
  expect(root).toEqual({ a: { b: 1 }, n: { o: {} }, q: { r: {} } });
  expect(getObject('__proto__.bad', 0, root)).toBeUndefined();
});

it('reads and writes items of the local storage', () => {
  const changed = vi.fn();
  const flag = legacyGlobals.fnMakeLocalStorageAccessor('flag', 'boolean', changed);

  expect([flag(), flag(true), localStorage.getItem('flag'), flag(null), flag(false)]).toEqual([
    false,
    true,
    'X',
    true,
    false,
  ]);
  // flag(null) returned the stored true and reported no change, so the callback saw only the two
  // values that were set.
  expect(changed.mock.calls).toEqual([[true], [false]]);

  const warning = vi.spyOn(Log, 'warning').mockReturnValue();
  vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
    throw new Error('switched off');
  });
  expect(flag()).toBeUndefined();
  expect(warning.mock.calls[0][0]).toBe(
    "Could not access localStorage while accessing 'flag' (value: 'undefined', are cookies disabled?): switched off",
  );
});
