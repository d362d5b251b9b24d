import type { RequestRecord } from '../requests/types.ts';
import type { Headers } from '../wire/types.ts';

export interface WireAnswer {
  statusCode: number;
  statusText?: string;
  headers?: Headers;
  body?: string;
  /** Why nobody can read it, though the server calls it a success. */
  problem?: string | undefined;
}

/** An answer and what was asked. */
export interface RequestInfo {
  request: RequestRecord;
  response: WireAnswer;
  url: string;
}

/** A message as servers send it; every member may be missing. */
export interface ServerMessage {
  code?: string;
  message?: string | { value?: string };
  severity?: string;
  '@kaw.severity'?: string;
  target?: string;
  additionalTargets?: string[];
  propertyref?: string;
  transition?: boolean;
  transient?: boolean;
  description?: string;
  longtext_url?: string;
  details?: ServerMessage[];
  ContentID?: string;
  innererror?: { errordetails?: ServerMessage[] };
}
