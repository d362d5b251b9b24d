/** Makes errors of failed responses, with all that the server tells in them. */
import Log from '../../../../../../base/Log.ts';
import parseJSON from '../../../../../../base/util/parseJSON.ts';
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import asList from '../../../../asList.ts';
import type { ServerMessage } from '../../ModelInterface.ts';
import BatchSerializer from '../BatchSerializer.ts';
import records from './records.ts';
import serverAnnotations from './serverAnnotations.ts';
import tidyMessage from './tidyMessage.ts';

/** The error in the body of a response. */
export interface ServiceError extends Omit<ServerMessage, 'message'> {
  /** Older services send a record. */
  message?: string | { value?: string };
  details?: ServerMessage[];
  /** What the error itself says belongs to another request of the change set. */
  $ignoreTopLevel?: boolean;
}

export interface RequestError extends Error {
  /** 0 when the network failed. */
  status?: number;
  statusText?: string;
  requestUrl?: string;
  /** What targets of messages are relative to. */
  resourcePath?: string;
  error?: ServiceError;
  retryAfter?: Date;
  /** It answers a change set, and need not be about this request. All of them share the record. */
  changeSet?: { refusedUrl?: string };
  /** Changes that have left as one request share the error, and must all be told of a conflict, or none. */
  isOwnConflict?: boolean;
  /** Somebody else has changed the entity. */
  isConcurrentModification?: boolean;
  /** The server asks whether to go on in spite of its warnings. */
  strictHandlingFailed?: boolean;
  canceled?: boolean;
  // biome-ignore lint/suspicious/noExplicitAny: whatever a failed request threw
  cause?: any;
  $reported?: boolean;
  /** Only cached data was asked for. */
  $cached?: boolean;
  /** The service has not answered all rows that were asked for by their keys. */
  lacksRows?: boolean;
}

export interface FailedResponse {
  status: number;
  statusText: string;
  responseText?: string;
  /** Null for a missing header. */
  getResponseHeader(name: string): string | null;
}

interface ChangeRequest {
  url: string;
  $resourcePath?: string;
  $ContentID?: string;
}

const errors = {
  createError(
    response: FailedResponse,
    message: string,
    requestUrl?: string,
    resourcePath?: string,
  ): RequestError {
    const { status, statusText } = response;
    const error: RequestError = new Error(`${message}: ${status} ${statusText}`);
    Object.assign(error, { status, statusText, requestUrl, resourcePath });
    if (status === 0) {
      error.message = 'Network error';
      return error;
    }

    if (status === 412) {
      const isStrict = /^handling=strict$/.test(
        (response.getResponseHeader('Preference-Applied') ?? '').replace(/[\s"]/g, ''),
      );
      error[isStrict ? 'strictHandlingFailed' : 'isConcurrentModification'] = true;
    }
    const retryAfter = toDate(response.getResponseHeader('Retry-After'));
    if (retryAfter) {
      error.retryAfter = retryAfter;
    }
    readBody(response, error);
    return error;
  },

  /** What the log may have of a failure: nothing that stands in the body of an answer. */
  toLogText({ status, statusText, message, stack = '' }: RequestError): string {
    if (status) {
      return `Communication error: ${status} ${statusText}`;
    }
    return stack.includes(message) ? stack : `${message}\n${stack}`;
  },

  /** Ends what was overtaken or taken back; nobody shows it to the user. */
  createCanceledError(message: string): RequestError {
    return Object.assign(new Error(message), { canceled: true });
  },

  /**
   * The error of a change set as one error for each of its requests. Messages go to the request that they
   * name; those that name none go to the first, with their target in the text.
   */
  decomposeError(
    error: RequestError,
    requests: ChangeRequest[],
    serviceUrl: string,
  ): RequestError[] {
    for (const message of [error.error ?? {}, ...(error.error?.details ?? [])]) {
      forgetUnknownID(message, requests);
    }
    const named = error.error && errors.getContentID(error.error);
    const changeSet = {
      refusedUrl: requests.find(({ $ContentID: id }) => id && id === named)?.url,
    };
    return requests.map((request, index) => {
      const belongs = (message: ServerMessage | ServiceError) => {
        const contentId = errors.getContentID(message);
        return contentId === undefined ? index === 0 : contentId === request.$ContentID;
      };
      const own: RequestError = Object.assign(new Error(error.message), {
        requestUrl: serviceUrl + request.url,
        resourcePath: request.$resourcePath,
        status: error.status,
        statusText: error.statusText,
        ...(error.strictHandlingFailed && { strictHandlingFailed: true }),
        ...(requests.length > 1 && { changeSet }),
      });

      if (error.error) {
        const copy = records.clone(error.error);
        own.error = copy;
        if (belongs(copy)) {
          moveTargetToText(copy, error);
        } else {
          copy.$ignoreTopLevel = true;
        }
        if (copy.details) {
          copy.details = copy.details.filter(belongs);
          for (const detail of copy.details) {
            moveTargetToText(detail, error);
          }
        }
      }
      return own;
    });
  },

  /** The request of the batch that a message refers to. */
  getContentID(message: object): string | undefined {
    const key = serverAnnotations.getAnnotationKey(message, '.ContentID');
    return key && String((message as Record<string, unknown>)[key]);
  },

  /** An entity stands for its ETag in "If-Match"; without one there is no such header. */
  resolveIfMatchHeader<T extends Record<string, unknown> | undefined>(
    headers: T,
    ignoreETag?: boolean,
  ): T {
    const value = headers?.['If-Match'];
    if (typeof value !== 'object' || value === null) {
      return headers;
    }
    const { 'If-Match': _entity, ...others } = headers!;
    const eTag = BatchSerializer.toETag(value, !!ignoreETag);
    return (eTag ? { ...headers, 'If-Match': eTag } : others) as T;
  },
};
export default errors;

/** In seconds from now, or as a date. */
function toDate(header: string | null): Date | undefined {
  if (!header) {
    return undefined;
  }
  const seconds = Number.parseInt(header, 10);
  const date = new Date(Number.isNaN(seconds) ? header : Date.now() + seconds * 1000);
  return Number.isNaN(date.getTime()) ? undefined : date;
}

function readBody(response: FailedResponse, error: RequestError): void {
  const text = response.responseText ?? '';
  const [type] = (response.getResponseHeader('Content-Type') ?? '').split(';', 1);

  switch (type!.trim()) {
    case 'application/json':
      try {
        const body = parseJSON(text);
        if (!body?.error) {
          throw new Error('The answer has no member "error"');
        }
        // a gateway before the service may have no more than a text, also as the details
        const reason: ServiceError =
          typeof body.error === 'object'
            ? body.error
            : { message: body.error === true ? body.message : String(body.error) };
        reason.details &&= asList(reason.details).filter(
          (detail) => detail && typeof detail === 'object',
        );
        for (const message of [reason, ...(reason.details ?? [])]) {
          tidyMessage(message as ServerMessage);
        }
        error.error = reason;
        error.message = serverAnnotations.textOf(reason) || error.message;
      } catch (problem) {
        Log.warning(
          String(problem),
          error.requestUrl && withoutQuery(error.requestUrl),
          'kaw.ui.model.odata.v4.lib._Helper',
        );
      }
      break;
    case 'text/plain':
      error.message = text || error.message;
      break;
  }
}

/** Services may number requests in their own way. Nobody would hear of what belongs to none. */
function forgetUnknownID(message: Record<string, unknown>, requests: ChangeRequest[]): void {
  const id = errors.getContentID(message);
  if (id !== undefined && !requests.some(({ $ContentID }) => $ContentID === id)) {
    delete message[serverAnnotations.getAnnotationKey(message, '.ContentID')!];
  }
}

function moveTargetToText(message: ServerMessage | ServiceError, error: RequestError): void {
  if (message.target && errors.getContentID(message) === undefined) {
    const text = serverAnnotations.textOf(message) || error.message;
    message.message = `${message.target}: ${text}`;
    delete message.target;
  }
}
