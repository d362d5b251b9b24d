/** The global objects that the native app offers to scripts, and what it calls of theirs. */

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

/** The same as the Android app provides it: the first script makes the promise. */
export interface AndroidIntegration extends Omit<Integration, 'getBusinessDataAsync'> {
  /** The outcome, good or bad, goes to `BridgedResource.returnResourceResult` with the result id. */
  getBusinessDataAsync(
    url: string,
    method: string,
    headers: Record<string, string> | null,
    body: string | null,
    resultId: string,
  ): void;
}

/** Operations that scripts export and the native app calls, beside the app's own members. */
export interface BridgedResource {
  wrapper(name: string, fn: ExportedOperation): ExportedOperation;
  [operation: string]: unknown;
}

// biome-ignore lint/suspicious/noExplicitAny: each operation has arguments of its own
export type ExportedOperation = (...args: any[]) => unknown;

export interface AndroidBridgedResource extends BridgedResource {
  /** Calls the global `callTimeout(id)` when the timer fires, never before this call returned. */
  createTimer(id: string, delay: number, onetime: boolean): void;
  stopTimer?(id: string): void;
  /** For the app to call. It is there once the first script has run. */
  returnResourceResult?(
    resultId: string,
    responseData: string,
    responseDataBytes: unknown,
    responseHeaders: Record<string, string>,
    responseCode: number,
    responseText: string,
  ): void;
}

/**
 * The one call primitive of iOS: "setTimeout" and "setInterval" (callback, delay) answer a
 * callback id, "clearTimeout" and "clearInterval" take it; "invokeCallback" hands the result of an
 * exported operation back; the name of an integration function answers a promise of its result.
 */
// biome-ignore lint/suspicious/noExplicitAny: each call answers something else
export type BridgeCall = (name: string, ...args: unknown[]) => any;

/** A request of the document, as the handlers of a filter get it. */
export type FilterRequest = [
  method: string,
  url: string,
  headers: Record<string, string>,
  body: string | null,
  filterResult: RegExpMatchArray,
];

export interface FilterResponse {
  statusCode: number;
  statusText: string;
  headers: Record<string, string>;
  data: string;
}

/** Takes the requests of the document that match one of its patterns and methods off the network. */
export interface FilterDefinition {
  name: string;
  regexes: RegExp[];
  method: string[];
  headerMatch: null;
  syncHandler(...request: FilterRequest): FilterResponse;
  asyncHandler(...request: FilterRequest): Promise<BusinessDataResponse>;
}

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
  /** The app makes it with `poc` alone. The runtime adds `ui` and what else it publishes. */
  const kaw: KawNamespace;
  /** Android: the first script makes it, and the app calls it when a timer fires. */
  var callTimeout: ((id: string) => void) | undefined;
  /** The first script makes it: joins the arguments of the console into one text. */
  var concat: (...args: unknown[]) => string;

  interface KawNamespace {
    poc: {
      addFilter(definition: FilterDefinition): void;
      existsFilter(name: string): boolean;
      /** Values of theme parameters that the app wants in place of the theme's. */
      UIStyle?: { customStyles?: Record<string, string> };
    };
    /** The tool for performance traces, where the app has loaded it. */
    moltr?: { print(filter: string, format: 'json'): void };
  }

  interface Performance {
    /** Puts an entry into the timeline of the app's document, such as that of a native request. */
    addEntry(entry: TimelineEntry): void;
  }
}
