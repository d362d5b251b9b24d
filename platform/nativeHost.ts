/*
 * Plays the native side of the Android and iOS apps for scripts: it builds the global objects they
 * look for and the function that calls the operations they export. Both hosts share the timer
 * table, the synchronous integration functions and the interception object, all backed by the
 * services passed in. They differ in how results travel. Android hands an asynchronous response to
 * a function that scripts have put on the bridge object, and gets an operation's result as its
 * return value. iOS answers with a promise, and gets an operation's result through a callback id.
 */
import type {
  AndroidBridgedResource,
  AndroidIntegration,
  BridgeCall,
  BridgedResource,
  BusinessDataResponse,
  Integration,
} from '../src/boot/adapter/nativeHost.ts';
import type { Clock } from './Clock.ts';
import { toPixels } from './document/fonts.ts';
import type { Network, NetworkRequest, NetworkResponse } from './Network.ts';
import type { RequestFilters } from './RequestFilters.ts';
import type { TextSizes } from './TextSizes.ts';

/** The services behind the native app's global objects. */
export interface NativeServices {
  clock: Clock;
  network: Network;
  textSizes: TextSizes;
  filters: RequestFilters;
  events: NativeEvent[];
  customStyles: Record<string, string>;
}

export interface NativeEvent {
  name: string;
  payload: unknown;
}

/** The global objects, and how the native app calls an operation that scripts exported. */
export interface NativeHost {
  globals: Record<string, unknown>;
  call(operation: string, args: unknown[]): unknown;
}

/** `world` answers the global object, where Android looks for `callTimeout`. */
export function createAndroidHost(
  services: NativeServices,
  world: () => Record<string, any>,
): NativeHost {
  const { clock } = services;
  const timers = createTimerTable(clock);
  const exported: Record<string, any> = {};

  // Object.assign returns its target, so this is the same object as `exported`. What scripts add
  // to BridgedResource later is therefore found by `call` and by the asynchronous answer below.
  const BridgedResource: AndroidBridgedResource = Object.assign(exported, {
    createTimer(id: string, delay: number, onetime: boolean) {
      // The global object is asked for when the timer fires, so `callTimeout` may be installed
      // after the timer was started.
      timers.start(id, delay, onetime, () => world().callTimeout(id));
    },
    stopTimer: timers.stop,
    wrapper: (_name: string, fn: (...args: any[]) => unknown) => fn,
  });

  const Integration: AndroidIntegration = {
    ...createIntegration(services),
    getBusinessDataAsync(url, method, headers, body, resultId) {
      // `exchange` turns a failed request into a response with code 0, so a single handler serves
      // both outcomes.
      clock.track(exchange(services, toRequest(url, method, headers, body))).then((response) => {
        const { responseData, responseHeaders, responseCode, responseText } = response;
        const bytes = response.responseDataBytes;
        exported.returnResourceResult(
          resultId,
          responseData,
          bytes,
          responseHeaders,
          responseCode,
          responseText,
        );
      });
    },
  };

  return {
    globals: { BridgedResource, Integration, kaw: createInterception(services) },
    call: (operation, args) => exported[operation](...args),
  };
}

export function createIosHost(services: NativeServices): NativeHost {
  const { clock } = services;
  const timers = createTimerTable(clock);
  const results = new Map<string, unknown>();
  // Timers and operation calls draw from one counter, so their ids never coincide.
  let lastCallbackId = 0;

  function startTimer(isOneShot: boolean, callback: (id: string) => void, delay: number): string {
    const id = `callback-${++lastCallbackId}`;
    timers.start(id, delay, isOneShot, () => callback(id));
    return id;
  }

  const calls: Record<string, (...args: any[]) => unknown> = {
    setTimeout: (callback, delay) => startTimer(true, callback, delay),
    setInterval: (callback, delay) => startTimer(false, callback, delay),
    clearTimeout: timers.stop,
    clearInterval: timers.stop,
    // The result waits in the map until `call` picks it up under the same id.
    invokeCallback: (id, result) => results.set(id, result),
    // A failed request rejects with the bare message text, where Android would get a response with
    // code 0.
    getBusinessDataAsync: (url, method, headers, body) =>
      clock.track(
        services.network.send(toRequest(url, method, headers, body)).then(
          (response) => toBusinessData(response),
          (error) => Promise.reject(error.message),
        ),
      ),
  };
  const bridgeCall: BridgeCall = (name, ...args) => calls[name](...args);
  const BridgedResource = {} as BridgedResource;

  return {
    globals: {
      bridgeCall,
      BridgedResource,
      Integration: createIntegration(services),
      kaw: createInterception(services),
    },
    call(operation, args) {
      const callbackId = `callback-${++lastCallbackId}`;
      // The id goes last, after the operation's own arguments. A result is found only if
      // `invokeCallback` ran before the operation returned; otherwise the answer is undefined.
      (BridgedResource[operation] as (...args: unknown[]) => void)(...args, callbackId);
      const result = results.get(callbackId);
      results.delete(callbackId);
      return result;
    },
  };
}

/** Native timers by the id under which scripts know them. */
function createTimerTable(clock: Clock) {
  const stops = new Map<string, () => void>();

  return {
    start(id: string, delay: number, isOneShot: boolean, fire: () => void): void {
      const stop = clock.start(delay, isOneShot, () => {
        // A one-shot timer is forgotten before its callback runs, so stopping its id from within
        // the callback does nothing. A repeating one stays until it is stopped.
        if (isOneShot) {
          stops.delete(id);
        }
        fire();
      });
      stops.set(id, stop);
    },
    stop(id: string): void {
      // An unknown or already finished id is ignored.
      stops.get(id)?.();
      stops.delete(id);
    },
  };
}

function createIntegration({ network, textSizes, events }: NativeServices) {
  // The asynchronous function is left out because each host adds its own form of it.
  const integration: Omit<Integration, 'getBusinessDataAsync'> = {
    sendEvent(name, payload) {
      events.push({ name, payload });
    },
    getBusinessData(url, method, headers, body) {
      try {
        return toBusinessData(network.sendSync(toRequest(url, method, headers, body)));
      } catch (error) {
        return failure(error);
      }
    },
    getTextSize(text, _fontStyle, weight, fontSize) {
      // Only size and weight enter the measurement; style and family have no influence on the
      // width.
      const { width } = textSizes.measure(text, { size: toPixels(String(fontSize)), weight });
      return { width };
    },
  };
  return integration;
}

function createInterception({ filters, customStyles }: NativeServices) {
  return {
    poc: {
      addFilter: filters.addFilter.bind(filters),
      existsFilter: filters.existsFilter.bind(filters),
      UIStyle: { customStyles },
    },
  };
}

/** On Android every outcome arrives as a response. */
async function exchange(
  { network }: NativeServices,
  request: NetworkRequest,
): Promise<BusinessDataResponse> {
  try {
    return toBusinessData(await network.send(request));
  } catch (error) {
    return failure(error);
  }
}

function toRequest(
  url: string,
  method?: string | null,
  headers?: Record<string, string> | null,
  body?: string | null,
): NetworkRequest {
  // Null and undefined both fall back to the defaults: a call with just a url becomes a GET with
  // empty headers and a null body. The headers are copied, so adding to the request's headers
  // leaves the caller's object alone.
  return { url, method: method ?? 'GET', headers: { ...headers }, body: body ?? null };
}

/**
 * The body is given twice, as text decoded from UTF-8 and as the bytes received.
 */
function toBusinessData(response: NetworkResponse): BusinessDataResponse {
  return {
    responseCode: response.status,
    responseText: response.statusText,
    responseHeaders: response.headers,
    responseData: new TextDecoder().decode(response.body),
    responseDataBytes: response.body,
  };
}

function failure(error: unknown): BusinessDataResponse {
  const responseText = (error as Error).message;
  // There is no `responseDataBytes` here, so on Android the bytes argument is undefined after a
  // failure.
  return { responseCode: 0, responseText, responseHeaders: {}, responseData: '' };
}
