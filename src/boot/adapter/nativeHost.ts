/** The global objects that the native app offers to scripts. */

/** The answer of a business-data call. */
export interface BusinessDataResponse {
  responseCode: number;
  responseText: string;
  responseHeaders: Record<string, string>;
  responseData: string;
  /** The body as it came over the network; Android only. */
  responseDataBytes?: unknown;
}

type BusinessDataArguments = [
  url: string,
  method?: string | null,
  headers?: Record<string, string> | null,
  body?: string | null,
];

export interface Integration {
  sendEvent(name: string, payload: unknown): void;
  getBusinessData(...request: BusinessDataArguments): BusinessDataResponse;
  getBusinessDataAsync(...request: BusinessDataArguments): Promise<BusinessDataResponse>;
  /** The width of a text in pixels. */
  getTextSize(
    text: string,
    fontStyle: string,
    fontWeight: string,
    fontSize: string,
    fontFamily: string,
  ): { width: number };
}

/** Operations that scripts export and the native app calls, beside the app's own members. */
export interface BridgedResource {
  wrapper(name: string, fn: ExportedOperation): ExportedOperation;
  [operation: string]: unknown;
}

export type ExportedOperation = (...args: any[]) => unknown;

export interface AndroidBridgedResource extends BridgedResource {
  /** Calls the global `callTimeout(id)` when the timer fires, never before this call returned. */
  createTimer(id: string, delay: number, onetime: boolean): void;
  stopTimer?(id: string): void;
}

/**
 * The one call primitive of iOS: "setTimeout" and "setInterval" (callback, delay) answer a
 * callback id, "clearTimeout" and "clearInterval" take it; "invokeCallback" hands the result of an
 * exported operation back; the name of an integration function answers a promise of its result.
 */
export type BridgeCall = (name: string, ...args: unknown[]) => any;

export interface TimelineEntry {
  name: string;
  entryType: string;
  startTime: number;
  duration: number;
  /** What else the type has, such as the size of a response. */
  [detail: string]: unknown;
}

declare global {
  var Integration: import('./nativeHost.ts').Integration;
  var BridgedResource: import('./nativeHost.ts').BridgedResource;

  interface Performance {
    /** Puts an entry into the timeline of the app's document, such as that of a native request. */
    addEntry(entry: TimelineEntry): void;
  }
}
