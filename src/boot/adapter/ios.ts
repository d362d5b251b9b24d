import { createConsole } from './console.ts';
import { toDelay } from './delay.ts';
import type { BridgeCall, BridgedResource, ExportedOperation, Integration } from './nativeHost.ts';

/** The global object as the iOS app provides it, and what the adapter adds to it. */
export interface IosWorld {
  bridgeCall: BridgeCall;
  BridgedResource: BridgedResource;
  Integration: Integration;
  console: Console;
  [name: string]: any;
}

type Callback = () => void;

/**
 * Gives scripts what a browser window has and the app doesn't: timers, promises, a console; and
 * lets nothing that arrives from the native side start while something else still runs.
 */
export function installIosAdapter(world: IosWorld): void {
  const { bridgeCall, BridgedResource, Integration } = world;
  const console = createConsole(world.console);
  const runQueue = createRunQueue(console);
  const asyncIntegrationAdapter = createPromiseAdapter(bridgeCall, runQueue);

  Object.assign(world, createTimers(bridgeCall, runQueue), { console });
  BridgedResource.wrapper = createWrapper(bridgeCall, runQueue);
  Integration.getBusinessDataAsync = asyncIntegrationAdapter('getBusinessDataAsync');
}

type RunQueue = ReturnType<typeof createRunQueue>;

function createRunQueue(console: Console) {
  const runQueue: Callback[] = [];
  let isBlocked = false;

  /** Runs a callback now, or after the one that runs and those that wait already. */
  function runNext(callback: Callback): void {
    runQueue.push(callback);
    if (isBlocked) {
      return;
    }

    isBlocked = true;
    for (let next = runQueue.shift(); next; next = runQueue.shift()) {
      try {
        next();
      } catch (error) {
        console.warn('Exception occurred processing callback: ', error);
      }
    }
    isBlocked = false;
  }

  /**
   * Takes in a call from the native side. One that comes while a callback waits in a synchronous
   * native call has to keep its place among the promises that the native side settles meanwhile,
   * and those are heard of only later, as promise jobs. So it waits just as such a promise does.
   */
  function enter(callback: Callback): void {
    if (isBlocked) {
      settled(Promise.resolve()).then(() => runNext(callback));
    } else {
      runNext(callback);
    }
  }

  /** Passes the settlement of a native promise on through the queue. */
  function settled<T>(promise: Promise<T>): Promise<T> {
    return new Promise((resolve, reject) => {
      promise.then(
        (value) => runNext(() => resolve(value)),
        (reason) =>
          runNext(() => reject(reason instanceof Error ? reason : new Error(String(reason)))),
      );
    });
  }

  return { enter, settled };
}

function createTimers(bridgeCall: BridgeCall, { enter }: RunQueue) {
  const callbacks = new Map<unknown, { type: string; ms: number }>();

  function startTimer(type: 'setTimeout' | 'setInterval', callback: Callback, delay: unknown) {
    const ms = toDelay(delay);
    const onFire = (id: unknown) =>
      enter(() => {
        const isLive = type === 'setTimeout' ? callbacks.delete(id) : callbacks.has(id);
        if (isLive) {
          callback();
        }
      });
    const callbackId = bridgeCall(type, onFire, ms);
    callbacks.set(callbackId, { type, ms });
    return callbackId;
  }

  function clearTimer(id?: unknown): void {
    const timer = callbacks.get(id);
    if (timer) {
      callbacks.delete(id);
      bridgeCall(timer.type === 'setTimeout' ? 'clearTimeout' : 'clearInterval', id);
    }
  }

  return {
    setTimeout: (callback: Callback, ms?: number) => startTimer('setTimeout', callback, ms),
    setInterval: (callback: Callback, ms?: number) => startTimer('setInterval', callback, ms),
    clearTimeout: clearTimer,
    clearInterval: clearTimer,
  };
}

/** What the native app calls for an exported operation; its last argument is a callback id. */
function createWrapper(bridgeCall: BridgeCall, { enter }: RunQueue) {
  return (_name: string, fn: ExportedOperation) =>
    (...args: unknown[]): void =>
      enter(() => {
        const result = fn(...args);
        if (result !== undefined) {
          bridgeCall('invokeCallback', args.at(-1), result);
        }
      });
}

/** Functions over asynchronous native ones, whose promises are settled through the run queue. */
function createPromiseAdapter(bridgeCall: BridgeCall, { settled }: RunQueue) {
  return (fnName: string) =>
    (...args: unknown[]): Promise<any> =>
      settled(bridgeCall(fnName, ...args));
}
