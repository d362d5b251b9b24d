type Callback = () => void;

/** The part of the queue that stands on the global object, where the native app reaches it. */
export interface RunQueue {
  /** Callbacks that wait, first in first out. */
  runQueue: Callback[];
  /** While it is set, callbacks wait instead of running. */
  isBlocked: boolean;
  /** How many callbacks have ever had to wait. */
  queuedCallbacks: number;
  /** Whether callbacks wait until somebody calls `runNext()`. */
  triggerRunNext: boolean;
  /** Runs a callback after those that wait already; without one, runs just these. */
  runNext(callback?: Callback): void;
}

/**
 * Lets nothing that arrives from the native side start while something else still runs, and keeps
 * the order of arrival.
 */
export function installRunQueue(world: RunQueue, console: Console) {
  const runQueue: Callback[] = [];
  let isRunning = false;
  /** Promises from the native side whose settlement scripts have yet to hear of. */
  let unheard = 0;

  Object.assign(world, {
    runQueue,
    isBlocked: false,
    queuedCallbacks: 0,
    triggerRunNext: false,
    runNext,
  });

  function runNext(callback?: Callback): void {
    if (callback) {
      runQueue.push(callback);
      if (world.isBlocked) {
        world.queuedCallbacks++;
        world.triggerRunNext = true;
        return;
      }
    }
    if (isRunning) {
      return;
    }

    isRunning = world.isBlocked = true;
    for (let next = runQueue.shift(); next; next = runQueue.shift()) {
      try {
        next();
      } catch (error) {
        console.warn(`Exception occurred processing callback: ${error}`);
      }
    }
    isRunning = world.isBlocked = world.triggerRunNext = false;
  }

  /**
   * Takes in a call from the native side. One that comes while scripts wait in a synchronous native
   * call may come after the settlement of a promise, which scripts hear of only as a promise job,
   * later. So it waits just as such a promise does.
   */
  function enter(callback: Callback): void {
    if (world.isBlocked && unheard > 0) {
      settled(Promise.resolve()).then(() => runNext(callback));
    } else {
      runNext(callback);
    }
  }

  /** Passes the settlement of a native promise on through the queue. */
  function settled<T>(promise: Promise<T>): Promise<T> {
    const heard = () => {
      unheard--;
    };
    const result = new Promise<T>((resolve, reject) => {
      promise.then(
        (value) => runNext(() => resolve(value)),
        (reason) =>
          runNext(() => reject(reason instanceof Error ? reason : new Error(String(reason)))),
      );
    });
    unheard++;
    result.then(heard, heard);
    return result;
  }

  /**
   * Holds the queue during the calls of a synchronous native function. Promise continuations make
   * such calls as well, and they run outside of the queue.
   */
  // biome-ignore lint/suspicious/noExplicitAny: functions of the app, called by name
  function holdDuring(context: Record<string, any>, name: string): void {
    const nativeFunction = context[name];

    context[name] = (...args: unknown[]) => {
      if (world.isBlocked) {
        return nativeFunction.apply(context, args);
      }
      world.isBlocked = true;
      try {
        return nativeFunction.apply(context, args);
      } finally {
        world.isBlocked = false;
        if (world.triggerRunNext) {
          Promise.resolve().then(() => runNext());
        }
      }
    };
  }

  return { enter, settled, holdDuring };
}
