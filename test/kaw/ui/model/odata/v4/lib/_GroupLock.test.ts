/*
 * Follows a group lock from creation to its end, with one shared owner object: a locked group
 * hands out a single promise to wait for, and unlocking and canceling both fulfill it, so those
 * who wait go on instead of failing.
 */
import { expect, it, vi } from 'vitest';
import { _GroupLock } from '../../../../../../../src/kaw/ui/model/odata/v4/lib/_GroupLock.ts';

const owner = {};

it('holds up its own group until it is unlocked', () => {
  const lock = new _GroupLock('a', owner, true, true, 3);
  const waiting = lock.waitFor('a');

  expect(lock.waitFor('b')).toBeUndefined();
  expect(lock.waitFor('a')).toBe(waiting);
  expect(waiting?.isPending()).toBe(true);
  lock.unlock();
  expect(waiting?.isFulfilled()).toBe(true);
  expect([lock.isLocked(), lock.waitFor('a')]).toEqual([false, undefined]);

  // The copy keeps group, owner and serial number 3 but has neither flag set, as a modifying lock
  // would have to be locked.
  const copy = lock.getUnlockedCopy();
  expect([copy.getGroupId(), copy.getOwner(), copy.getSerialNumber()]).toEqual(['a', owner, 3]);
  expect([copy.isLocked(), copy.isModifying()]).toEqual([false, false]);
});

it('tells once that it is canceled, and releases who waits', () => {
  const onCancel = vi.fn();
  const lock = new _GroupLock('a', owner, true, false, undefined, onCancel);
  const waiting = lock.waitFor('a');

  lock.cancel();
  lock.cancel();
  expect([onCancel.mock.calls.length, lock.isCanceled(), waiting?.isFulfilled()]).toEqual([
    1,
    true,
    true,
  ]);
  // No serial number was passed, so the lock answers infinity, which is greater than that of a
  // numbered lock.
  expect(lock.getSerialNumber()).toBe(Number.POSITIVE_INFINITY);
});

it('refuses a lock that nobody owns, and one for a change that holds up nothing', () => {
  expect(() => new _GroupLock('a', undefined)).toThrow('Missing owner');
  expect(() => new _GroupLock('a', owner, false, true)).toThrow(
    'A modifying group lock has to be locked',
  );
});
