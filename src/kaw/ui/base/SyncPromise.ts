/**
 * A promise that can be read at once when it has settled. Its continuations run within the call that
 * settles it, or within the call that adds them when it has settled before, so a chain over values
 * that are at hand is itself settled when it is returned.
 */

type State = 'pending' | 'fulfilled' | 'rejected';
type Resolve<T> = (value: T | PromiseLike<T>) => void;
type Reject = (reason?: unknown) => void;

/** In place of an executor: the promise is settled from outside, without functions made for it. */
function SETTLED_ELSEWHERE(): void {}

export class SyncPromise<T = unknown> implements PromiseLike<T> {
  _state: State = 'pending';
  /** The value or the reason; while pending, the promise that this one follows, if any. */
  _result: unknown = undefined;
  /** Called in order when a pending promise settles. */
  _continuations: (() => void)[] | null = null;
  /** Lets the platform report a rejection that nobody handles. */
  _unhandled: Promise<never> | null = null;

  constructor(executor: (resolve: Resolve<T>, reject: Reject) => void) {
    if (executor === SETTLED_ELSEWHERE) {
      return;
    }
    const { resolve, reject } = settleOnce(this);
    try {
      executor(resolve, reject);
    } catch (error) {
      reject(error);
    }
  }

  /** Answers a SyncPromise as it is, follows any other promise, and settles at once for a value. */
  static resolve(): SyncPromise<void>;
  static resolve<T>(value: T): SyncPromise<Awaited<T>>;
  static resolve(value?: unknown): SyncPromise<unknown> {
    return value instanceof SyncPromise ? value : follow(create(), value);
  }

  static reject<T = never>(reason?: unknown): SyncPromise<T> {
    return new SyncPromise<T>((_resolve, reject) => reject(reason));
  }

  /** Fulfilled with the list of results, or rejected with the first rejection. */
  static all<T extends readonly unknown[] | []>(
    values: T,
  ): SyncPromise<{ -readonly [P in keyof T]: Awaited<T[P]> }> {
    return new SyncPromise((resolve, reject) => {
      const results: unknown[] = Array.from(values);
      let waitFor = results.length + 1;
      const countDown = () => {
        waitFor -= 1;
        if (waitFor === 0) {
          resolve(results as never);
        }
      };

      results.forEach((value, index) => {
        if (SyncPromise.isThenable(value)) {
          SyncPromise.resolve(value).then((result) => {
            results[index] = result;
            countDown();
          }, reject);
        } else {
          countDown();
        }
      });
      countDown();
    });
  }

  // biome-ignore lint/suspicious/noExplicitAny: asked for a member that it may not have
  static isThenable(value: any): value is PromiseLike<unknown> {
    return (
      value !== null &&
      (typeof value === 'object' || typeof value === 'function') &&
      typeof value.then === 'function'
    );
  }

  // biome-ignore lint/suspicious/noThenProperty: it is a promise
  then<R = T, E = never>(
    onFulfilled?: ((value: T) => R | PromiseLike<R>) | null,
    // biome-ignore lint/suspicious/noExplicitAny: as promises have it
    onRejected?: ((reason: any) => E | PromiseLike<E>) | null,
  ): SyncPromise<R | E> {
    const next = create<R | E>();
    const run = () => {
      const isFulfilled = this._state === 'fulfilled';
      const handler = isFulfilled ? onFulfilled : onRejected;
      if (typeof handler !== 'function') {
        settle(next, this._state, this._result);
        return;
      }
      try {
        follow(next, handler(this._result as never));
      } catch (error) {
        settle(next, 'rejected', error);
      }
    };

    if (this._state === 'pending') {
      (this._continuations ??= []).push(run);
    } else {
      markHandled(this);
      run();
    }
    return next;
  }

  // biome-ignore lint/suspicious/noExplicitAny: as promises have it
  catch<E = never>(onRejected?: ((reason: any) => E | PromiseLike<E>) | null): SyncPromise<T | E> {
    return this.then(undefined, onRejected);
  }

  /** Runs the handler in either case; the result passes through unless the handler fails. */
  finally(onFinally?: (() => unknown) | null): SyncPromise<T> {
    if (typeof onFinally !== 'function') {
      return this.then();
    }
    return this.then(
      (value) => SyncPromise.resolve(onFinally()).then(() => value),
      (reason) =>
        SyncPromise.resolve(onFinally()).then(() => {
          throw reason;
        }),
    );
  }

  isPending(): boolean {
    return this._state === 'pending';
  }

  isFulfilled(): boolean {
    return this._state === 'fulfilled';
  }

  isRejected(): boolean {
    return this._state === 'rejected';
  }

  /** The value or the reason once settled; while pending, the promise that this one waits for. */
  // biome-ignore lint/suspicious/noExplicitAny: a value, a reason or a promise
  getResult(): any {
    return this._result;
  }

  /** Marks a rejection, present or to come, as handled, so that it is not reported. */
  caught(): void {
    this.catch(() => {});
  }

  /** The value when fulfilled; raises the reason when rejected; a platform promise while pending. */
  unwrap(): T | Promise<T> {
    if (this._state === 'fulfilled') {
      return this._result as T;
    }
    if (this._state === 'rejected') {
      markHandled(this);
      throw this._result;
    }
    return new Promise<T>((resolve, reject) => {
      this.then(resolve, reject);
    });
  }

  toString(): string {
    return `SyncPromise: ${this._state === 'pending' ? 'pending' : String(this._result)}`;
  }
}
export default SyncPromise;

function create<T>(): SyncPromise<T> {
  return new SyncPromise<T>(SETTLED_ELSEWHERE);
}

/** The two functions that settle a promise, of which only the first call counts. */
function settleOnce<T>(promise: SyncPromise<T>): { resolve: Resolve<T>; reject: Reject } {
  let done = false;
  const once =
    <A>(action: (argument: A) => void) =>
    (argument: A) => {
      if (!done) {
        done = true;
        action(argument);
      }
    };

  return {
    resolve: once((value: T | PromiseLike<T>) => follow(promise, value)),
    reject: once((reason: unknown) => settle(promise, 'rejected', reason)),
  };
}

/** Settles the promise with a value, or as another promise settles. */
function follow<T>(promise: SyncPromise<T>, value: unknown): SyncPromise<T> {
  if (!SyncPromise.isThenable(value)) {
    settle(promise, 'fulfilled', value);
    return promise;
  }

  const { resolve, reject } = settleOnce(promise);
  promise._result = value;
  try {
    if (value === promise) {
      throw new TypeError('A promise cannot be resolved with itself');
    }
    value.then(resolve as Resolve<unknown>, reject);
  } catch (error) {
    reject(error);
  }
  return promise;
}

function settle(promise: SyncPromise<unknown>, state: State, result: unknown): void {
  const continuations = promise._continuations;
  promise._state = state;
  promise._result = result;
  promise._continuations = null;
  if (continuations) {
    for (const run of continuations) {
      run();
    }
  } else if (state === 'rejected') {
    promise._unhandled = Promise.reject(result);
  }
}

function markHandled(promise: SyncPromise<unknown>): void {
  if (promise._unhandled) {
    promise._unhandled.catch(() => {});
    promise._unhandled = null;
  }
}
