import type { FetchResponse, FetchSettings } from '../../../../../base/util/fetch.ts';
import type { ModelData } from '../../../Model.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { FunctionImport } from '../metadata/types.ts';

// biome-ignore lint/suspicious/noExplicitAny: callers also give numbers and flags
export type Headers = Record<string, any>;

/** One HTTP request, or one part of a batch. */
export interface WireRequest {
  requestUri: string;
  method: string;
  headers: Headers;
  data?: ModelData;
  async?: boolean | undefined;
  user?: string | undefined;
  password?: string | undefined;
  withCredentials?: boolean | undefined;
  /** The path by which its data was reached. */
  deepPath?: string | undefined;
  /** What a function import says of its result. */
  functionMetadata?: FunctionImport | undefined;
}

export interface WireResponse {
  statusCode: number;
  statusText: string;
  headers: Headers;
  body: string;
  /** What the payload handler has made of the body. */
  data?: ModelData;
  /** Of a creation: the lists below the new entity that had to be read, as the service has left them out. */
  below?: Record<string, ModelData>;
  /** Of a read: something was deleted while it was under way. */
  mayPrecedeDeletion?: boolean;
}

export interface WireError {
  message: string;
  request?: WireRequest | undefined;
  response?: WireResponse | undefined;
  stack?: string | undefined;
  /** Shared by all requests of the change set: the entity that the server has found changed by others. */
  changeSet?: { refusedKey?: string };
  [mark: `$${string}`]: boolean;
}

/** Sends a request over HTTP. */
export type HttpClient = (url: string, settings?: FetchSettings) => Promise<FetchResponse>;

export interface RequestHandle {
  abort(): void;
}

export type Success = (data: ModelData, response: WireResponse) => void;
export type Failure = (error: WireError) => void;

/** What helps to understand a payload. */
export interface PayloadContext {
  /** With it, values get the types that it declares. */
  metadata?: ODataMetadata | undefined;
  request?: WireRequest | undefined;
}

export interface PayloadHandler {
  /** Media types that it can read. */
  accept: string;
  /** Sets the response's data. */
  read(response: WireResponse, context: PayloadContext): void;
  /** The body of the request; it may also set headers that tell of it. */
  write?(request: WireRequest, context: PayloadContext): string | undefined;
}
