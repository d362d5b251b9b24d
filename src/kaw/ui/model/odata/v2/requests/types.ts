import type { ModelData } from '../../../Model.ts';
import type {
  Headers,
  RequestHandle,
  WireError,
  WireRequest,
  WireResponse,
} from '../wire/types.ts';

/** A request of the model: what goes over the wire, and what the model needs to know of it. */
export interface RequestRecord extends WireRequest {
  /** Messages about anything below the deep path are replaced by those of the answer. */
  updateAggregatedMessages?: boolean | undefined;
  sideEffects?: boolean;
  /** Only the model has asked for it, and can do without: the user isn't told of a failure. */
  isOptional?: boolean | undefined;
  /** Sends the request on the ways of another model. */
  // biome-ignore lint/suspicious/noExplicitAny: they are those of the other model
  fnRequest?: ((...args: any[]) => RequestHandle) | undefined;
  requestID?: string;
  /** It makes an entity, and is no submitted change. */
  created?: boolean;
  /** Qualified names of the types of which it changes entities. */
  entityTypes?: Record<string, true>;
  /** The entity whose change it carries. */
  key?: string;
  /** The entity that it deletes. */
  deletedKey?: string | undefined;
  deferred?: boolean;
  functionTarget?: string | undefined;
  _aborted?: boolean;
  /** Its callers have got their answer. */
  _finished?: boolean;
  _handle?: RequestHandle | undefined;
}

/** What error callbacks and events tell. */
export interface ErrorInfo {
  message: string;
  statusCode?: number;
  statusText?: string;
  headers?: Headers;
  responseText?: string;
  /** The caller has ended the request. */
  aborted?: boolean;
}

export type SuccessCallback = (data: ModelData, response?: WireResponse) => void;
// biome-ignore lint/suspicious/noExplicitAny: what a server, a handler or the code of others has failed with
export type ErrorCallback = (error: any) => void;

/** A caller whom a request serves. */
export interface RequestPart {
  request: RequestRecord;
  fnSuccess?: SuccessCallback | undefined;
  fnError?: ErrorCallback | undefined;
  requestHandle?: RequestHandle | undefined;
}

export interface QueueEntry {
  request: RequestRecord;
  parts: RequestPart[];
  /** Whether bindings read again after the change; open until decided. */
  bRefreshAfterChange?: boolean | undefined;
  changeSetId?: string | undefined;
}

export interface GroupQueue {
  map: Record<string, QueueEntry>;
  /** Reads, in the order in which they came. */
  requests: QueueEntry[];
  /** Changes by the set that succeeds or fails as a whole. */
  changes?: Record<string, QueueEntry[]>;
}

export type RequestQueue = Record<string, GroupQueue>;

export interface ChangeGroup {
  groupId: string;
  changeSetId?: string | undefined;
  /** Each change has a change set of its own. */
  single?: boolean;
}

export type { RequestHandle, WireError, WireResponse };
