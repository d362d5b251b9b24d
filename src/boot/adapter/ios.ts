import { concat, createConsole } from './console.ts';
import { toDelay } from './delay.ts';
import type { BridgeCall, BridgedResource, ExportedOperation, Integration } from './nativeHost.ts';
import { installRunQueue, type RunQueue } from './runQueue.ts';

/** The global object as the iOS app provides it, and what the adapter adds to it. */
export interface IosWorld extends RunQueue {
  bridgeCall: BridgeCall;
  BridgedResource: BridgedResource;
  Integration: Integration;
  console: Console;
  // biome-ignore lint/suspicious/noExplicitAny: the app's global object
  [name: string]: any;
}

type Callback = () => void;
type QueueEntries = ReturnType<typeof installRunQueue>;

/**
 * Gives scripts what a browser window has and the app doesn't: timers, promises, a console; and
 * lets nothing that arrives from the native side start while something else still runs.
 */
export function installIosAdapter(world: IosWorld): void {
  const { bridgeCall, BridgedResource, Integration } = world;
  const console = createConsole(world.console);
  const entries = installRunQueue(world, console);
  const asyncIntegrationAdapter = createPromiseAdapter(bridgeCall, entries);

  Object.assign(world, createTimers(bridgeCall, entries), {
    console,
    concat,
    asyncIntegrationAdapter,
  });
  BridgedResource.wrapper = createWrapper(bridgeCall, entries);
  for (const name of ['getBusinessData', 'getTextSize', 'sendEvent']) {
    entries.holdDuring(Integration, name);
  }
  Integration.getBusinessDataAsync = asyncIntegrationAdapter('getBusinessDataAsync');
}

function createTimers(bridgeCall: BridgeCall, { enter }: QueueEntries) {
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
function createWrapper(bridgeCall: BridgeCall, { enter }: QueueEntries) {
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
function createPromiseAdapter(bridgeCall: BridgeCall, { settled }: QueueEntries) {
  return (fnName: string) =>
    // biome-ignore lint/suspicious/noExplicitAny: each function answers something else
    (...args: unknown[]): Promise<any> =>
      settled(bridgeCall(fnName, ...args));
}
