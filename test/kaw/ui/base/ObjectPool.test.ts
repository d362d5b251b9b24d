/*
 * Checks that a pool passes borrowing arguments to init, calls reset on return and reuses an
 * instance only after that.
 */
import { expect, it } from 'vitest';
import { ObjectPool } from '../../../../src/kaw/ui/base/ObjectPool.ts';

class Parcel {
  content: string[] = [];

  init(...content: string[]): void {
    this.content = content;
  }

  reset(): void {
    this.content = [];
  }
}

it('lends an object again when it has come back, and not before', () => {
  const pool = new ObjectPool(Parcel);
  const [first, second] = [pool.borrowObject('a'), pool.borrowObject('b')];
  expect([first.content, second.content]).toEqual([['a'], ['b']]);

  pool.returnObject(first);
  expect(first.content).toEqual([]);
  expect(pool.borrowObject()).toBe(first);
  // The first instance is out again and second never came back, so a new one is due.
  expect(pool.borrowObject()).not.toBe(first);
});
