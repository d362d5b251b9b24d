/*
 * Looks for the first fault in a request, from missing parts to mode, method and headers, and logs
 * it as the reason for a refusal.
 */
import type { OutgoingRequest } from '../../Host.ts';
import cardLog from '../cardLog.ts';

const MODES = ['cors', 'no-cors', 'same-origin'];
const METHODS = ['GET', 'POST', 'HEAD', 'PUT', 'PATCH', 'DELETE'];

/** Whether what the host has made of a request can be sent. Logs why not. */
function isValidRequest(request: Partial<OutgoingRequest> | undefined): request is OutgoingRequest {
  const fault = findFault(request);
  if (fault) {
    cardLog.error(`Request is not valid. ${fault}`);
  }
  // `findFault` only wants a truthy URL, so one that is no string is turned down here.
  return !fault && typeof request?.url === 'string';
}

export default isValidRequest;

function findFault(request: Partial<OutgoingRequest> | undefined): string | undefined {
  if (!request) {
    return 'Request object is missing.';
  }
  if (!request.url) {
    return 'URL is missing.';
  }
  if (!request.options) {
    return 'Options are missing.';
  }

  // The empty defaults are in neither list, so a missing mode or method is refused, as is "get" in
  // lower case.
  const { mode = '', method = '', headers } = request.options;
  if (!MODES.includes(mode)) {
    return `Mode is not among ${MODES}`;
  }
  if (!METHODS.includes(method)) {
    return `Method is not among ${METHODS}`;
  }
  // Headers may be absent, but a plain record of them is refused.
  if (headers && !(headers instanceof Headers)) {
    return 'The headers option is not instance of Headers interface.';
  }
  return undefined;
}
