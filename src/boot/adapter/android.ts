import { concat, createConsole } from './console.ts';
import { toDelay } from './delay.ts';
import type { AndroidBridgedResource, BusinessDataResponse, Integration } from './nativeHost.ts';
import { Utf8Decoder, Utf8Encoder } from './utf8.ts';

/** The global object as the Android app provides it, and what the adapter adds to it. */
export interface AndroidWorld {
  BridgedResource: AndroidBridgedResource;
  Integration: Integration;
  console: Console;
  // biome-ignore lint/suspicious/noExplicitAny: the app's global object
  [name: string]: any;
}

/** Gives scripts what a browser window has and the app doesn't: timers, promises, a console. */
export function installAndroidAdapter(world: AndroidWorld): void {
  const { BridgedResource, Integration } = world;
  const console = createConsole(world.console);
  const { integrationAdapter, returnResourceResult } = createPromiseAdapter(console);

  Object.assign(world, createTimers(BridgedResource, console), {
    console,
    concat,
    integrationAdapter,
  });
  world.TextEncoder ??= Utf8Encoder;
  world.TextDecoder ??= Utf8Decoder;
  if (!('window' in world)) {
    world.window = world;
  }

  BridgedResource.returnResourceResult = returnResourceResult;
  Integration.getBusinessDataAsync = integrationAdapter(Integration, {
    name: 'getBusinessDataAsync',
    args: [
      { required: true },
      { required: false, defaultVal: 'GET' },
      { required: false, defaultVal: null },
      { required: false, defaultVal: null },
    ],
  });
}

type Callback = (...args: unknown[]) => void;

/** Timers over the native timer service, which knows nothing of them but their ids. */
function createTimers(bridge: AndroidBridgedResource, console: Console) {
  const timerIds = new Map<string, { cb: Callback; onetime: boolean; args: unknown[] }>();
  let timerId = 1;

  function startTimer(onetime: boolean, cb: Callback, ms: unknown, args: unknown[]): number {
    const id = timerId++;
    bridge.createTimer(String(id), toDelay(ms), onetime);
    timerIds.set(String(id), { cb, onetime, args });
    return id;
  }

  function clearTimer(id?: number): void {
    if (timerIds.delete(String(id))) {
      bridge.stopTimer?.(String(id));
    }
  }

  return {
    setTimeout: (cb: Callback, ms?: number, ...args: unknown[]) => startTimer(true, cb, ms, args),
    setInterval: (cb: Callback, ms?: number, ...args: unknown[]) => startTimer(false, cb, ms, args),
    clearTimeout: clearTimer,
    clearInterval: clearTimer,

    /** The native app calls it when a timer fires. */
    callTimeout(id: string): void {
      const timer = timerIds.get(id);
      if (!timer) {
        return;
      }
      try {
        timer.cb(...timer.args);
      } catch (error) {
        const stack = (error as Error | null)?.stack;
        console.error(`callTimeout failed with error: <${id}> - ${error}\n${stack}`);
      } finally {
        if (timer.onetime) {
          timerIds.delete(id);
        }
      }
    },
  };
}

interface FunctionDescription {
  name: string;
  args: { required: boolean; defaultVal?: unknown }[];
}

/** Promises over native functions that take a result id last and answer through the bridge. */
function createPromiseAdapter(console: Console) {
  type Settle = (value: unknown) => void;
  const results = new Map<string, { resolve: Settle; reject: Settle }>();
  let lastResultId = 0;

  return {
    // biome-ignore lint/suspicious/noExplicitAny: functions of the app, called by name
    integrationAdapter(context: Record<string, any>, { name, args }: FunctionDescription) {
      const nativeFunction = context[name];

      return (...given: unknown[]) =>
        // biome-ignore lint/suspicious/noExplicitAny: each function answers something else
        new Promise<any>((resolve, reject) => {
          const complete = args.map(({ required, defaultVal }, index) => {
            if (required && given[index] == null) {
              throw new Error(`Missing required argument: ${name}`);
            }
            return given[index] ?? defaultVal;
          });
          const resultId = String(++lastResultId);
          results.set(resultId, { resolve, reject });
          nativeFunction.call(context, ...complete, resultId);
        });
    },

    /** The native app calls it with the outcome, good or bad, of an asynchronous native call. */
    returnResourceResult(
      resultId: string,
      responseData: string,
      responseDataBytes: unknown,
      responseHeaders: Record<string, string>,
      responseCode: number,
      responseText: string,
    ): void {
      const pending = results.get(resultId);
      if (!pending) {
        console.error('No handler found for result ', resultId);
        return;
      }
      results.delete(resultId);

      const response: BusinessDataResponse = {
        responseData,
        responseDataBytes,
        responseHeaders,
        responseCode,
        responseText,
      };
      pending.resolve(response);
    },
  };
}
