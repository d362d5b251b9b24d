import type { DataError, RequestFailure } from './dataTypes.ts';
import Utils from './Utils.ts';

/** One form for all that `getData` can fail with: the record of a request, an error, or a text. */
function toDataError(failure: unknown): DataError {
  if (Array.isArray(failure)) {
    const [message, response, responseText, settings] = failure as RequestFailure;
    return { message, response, responseText, settings };
  }
  return { message: Utils.messageOf(failure) };
}

export default toDataError;
