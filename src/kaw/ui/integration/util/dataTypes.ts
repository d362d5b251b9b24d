/** How the loading of data fails. */
import type { HostResponse, OutgoingRequest } from '../Host.ts';

export type RequestFailure = [
  message: string,
  response: HostResponse | undefined,
  responseText: string | undefined,
  request: OutgoingRequest,
];

/** The parameters of a provider's `error` event. */
export interface DataError {
  message: string;
  response?: HostResponse;
  responseText?: string;
  settings?: OutgoingRequest;
}
