/*
 * Checks a promise that settles and runs its continuations within the call where it can, yet works
 * with platform promises and await. State is read directly through isPending, isFulfilled,
 * isRejected, getResult and unwrap, mostly without waiting. The last test swaps the process-wide
 * rejection listeners for its own and puts them back.
 */
import { describe, expect, it } from 'vitest';
import { SyncPromise } from '../../../../src/kaw/ui/base/SyncPromise.ts';

describe('SyncPromise', () => {
  it('runs a chain over values that are at hand within the call', () => {
    // 1 becomes 2, the throw turns it into the error "no 2", catch returns that message as a
    // normal value, and what finally returns is dropped.
    const result = SyncPromise.resolve(1)
      .then((value) => SyncPromise.resolve(value + 1))
      .then((value) => {
        throw new Error(`no ${value}`);
      })
      .catch((error) => error.message)
      .finally(() => 'ignored');

    expect(result.isFulfilled()).toBe(true);
    expect(result.getResult()).toBe('no 2');
    expect(result.unwrap()).toBe('no 2');
  });

  it('runs the continuations of a pending promise in order when it is resolved', () => {
    let resolve!: (value: string) => void;
    const calls: string[] = [];
    const promise = new SyncPromise<string>((settle) => {
      // The executor runs inside the constructor, so resolve is set before it is used below.
      resolve = settle;
    });
    promise.then((value) => calls.push(`first ${value}`));
    promise.then((value) => calls.push(`second ${value}`));
    expect(promise.isPending()).toBe(true);

    resolve('a');
    // A settled promise ignores further calls, so b reaches no continuation.
    resolve('b');

    expect(calls).toEqual(['first a', 'second a']);
  });

  it('follows a platform promise and can be awaited', async () => {
    const platform = Promise.resolve(7);
    const promise = SyncPromise.resolve(platform);

    expect(promise.isPending()).toBe(true);
    // While pending, the result is the platform promise itself; the value 7 replaces it on
    // settling.
    expect(promise.getResult()).toBe(platform);
    expect(await promise.unwrap()).toBe(7);
    expect(promise.getResult()).toBe(7);
  });

  it('joins values and promises, and fails with the first rejection', async () => {
    expect(SyncPromise.all([1, undefined, SyncPromise.resolve('x')]).getResult()).toEqual([
      1,
      undefined,
      'x',
    ]);
    expect(SyncPromise.all([]).isFulfilled()).toBe(true);
    await expect(SyncPromise.all([Promise.resolve(1), Promise.resolve(2)])).resolves.toEqual([
      1, 2,
    ]);

    const failed = SyncPromise.all([Promise.resolve(1), SyncPromise.reject('first')]);
    // The rejection counts at once, although the first entry is still pending.
    expect(failed.isRejected()).toBe(true);
    expect(() => failed.unwrap()).toThrow('first');
  });

  it('passes a rejection through "finally", unless the handler fails itself', () => {
    const passed = SyncPromise.reject('reason').finally(() => {});
    const replaced = SyncPromise.reject('reason').finally(() => {
      throw 'other';
    });

    expect([passed.isRejected(), passed.getResult()]).toEqual([true, 'reason']);
    expect(replaced.getResult()).toBe('other');
    // Marks the rejection as handled, so it does not surface as an unhandled one in the test run.
    passed.caught();
    replaced.caught();
  });

  it('rejects a promise that is resolved with itself', () => {
    let resolve!: (value: any) => void;
    const promise = new SyncPromise((settle) => {
      resolve = settle;
    });
    resolve(promise);

    expect(promise.getResult()).toBeInstanceOf(TypeError);
    promise.caught();
  });

  it('reports a rejection to the platform only when nobody handles it', async () => {
    const reported: unknown[] = [];
    const listeners = process.listeners('unhandledRejection');
    process.removeAllListeners('unhandledRejection');
    // The existing listeners are taken off first, because the deliberate loss below would
    // otherwise reach them as well.
    process.on('unhandledRejection', (reason) => reported.push(reason));

    SyncPromise.reject('handled at once').catch(() => {});
    SyncPromise.reject('marked').caught();
    await SyncPromise.reject('awaited').catch(() => {});
    await (async () => SyncPromise.reject('handled a moment later'))().catch(() => {});
    // A then without a rejection handler passes the reason on to a promise that nobody handles,
    // and it must be reported once only.
    SyncPromise.reject('lost').then(() => {});
    // Unhandled rejections are announced after the microtasks have run, so a timer is needed
    // before looking at the list.
    await new Promise((resolve) => setTimeout(resolve, 5));

    process.removeAllListeners('unhandledRejection');
    for (const listener of listeners) {
      process.on('unhandledRejection', listener);
    }
    expect(reported).toEqual(['lost']);
  });
});
