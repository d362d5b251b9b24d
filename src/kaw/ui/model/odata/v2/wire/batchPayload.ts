/** The multipart payload of "$batch": reads, and change sets that succeed or fail as a whole. */
import BatchSerializer, {
  type BatchRequest,
  type BatchResponse,
} from '../../v4/lib/BatchSerializer.ts';
import dataPayload from './dataPayload.ts';
import type { PayloadContext, PayloadHandler, WireRequest, WireResponse } from './types.ts';

export interface ChangeSet<Part> {
  __changeRequests: Part[];
}
export type BatchPart = WireRequest | ChangeSet<WireRequest>;

/** An answer, or why there is none. */
export type PartAnswer = WireResponse | { message: string; response?: WireResponse };

/** A change set has an answer for each of its requests. */
export interface BatchAnswers {
  __batchResponses: (PartAnswer | { __changeResponses: PartAnswer[] })[];
}

const batchPayload: PayloadHandler = {
  accept: 'multipart/mixed',

  write(request, context) {
    const parts: BatchPart[] = request.data.__batchRequests;
    // A change set is handed over as an array and a read as a single object; reading the answer
    // uses the same nesting.
    const { headers, body } = BatchSerializer.serializeBatchRequest(
      parts.map((part) =>
        '__changeRequests' in part
          ? part.__changeRequests.map((one) => toBatchRequest(one, context))
          : toBatchRequest(part, context),
      ),
    );
    // The headers that belong to the multipart body must go out with it. They are put into the
    // object that WireClient has passed in and reads again after this call.
    Object.assign(request.headers, headers);
    return body;
  },

  read(response, context) {
    // Answers are matched to requests by position alone, so the list must be the same, in the same
    // order, as when it was written.
    const parts: BatchPart[] = context.request!.data.__batchRequests;
    const answers = BatchSerializer.deserializeBatchResponse(
      response.headers['content-type'] ?? '',
      response.body,
      parts.map((part) => ('__changeRequests' in part ? part.__changeRequests : part)),
    );

    const __batchResponses = parts.map((part, index) => {
      const answer = answers[index];
      if (!('__changeRequests' in part)) {
        return readPart(part, [answer].flat()[0], context);
      }
      // With three changes, a single answer of 400 is given to all three, whereas answers of 201,
      // 204 and 204 go to the change at the same position. If the set has no answer, each change
      // gets the message of readPart.
      const list = [answer].flat();
      // one failure stands for all that it has undone
      const isWhole =
        !Array.isArray(answer) || (list.length === 1 && !BatchSerializer.isSuccess(list[0]));
      // Made once for each change set, so that failures of one set hold the same object and can be
      // told by identity from those of another.
      const changeSet = {};
      return {
        __changeResponses: part.__changeRequests.map((one, position) => {
          const result = readPart(one, list[isWhole ? 0 : position], context);
          return 'message' in result ? { ...result, changeSet } : result;
        }),
      };
    });
    response.data = { __batchResponses } satisfies BatchAnswers;
  },
};
export default batchPayload;

/**
 * The context names the single request and not the batch, since its deep path decides the entity
 * type of the payload.
 */
function toBatchRequest(request: WireRequest, { metadata }: PayloadContext): BatchRequest {
  const { method, requestUri: url, headers } = request;
  return { method, url, headers, body: dataPayload.write!(request, { metadata, request }) };
}

function readPart(
  request: WireRequest,
  answer: BatchResponse | undefined,
  { metadata }: PayloadContext,
): PartAnswer {
  // Covers a part that the server has left out, as well as an answer without a status.
  if (!answer?.status) {
    return { message: 'The batch has no answer for this request' };
  }
  const response: WireResponse = {
    statusCode: answer.status,
    statusText: answer.statusText,
    headers: Object.fromEntries(
      Object.entries(answer.headers).map(([name, value]) => [name.toLowerCase(), value]),
    ),
    body: answer.responseText,
  };
  // Failures are returned and not thrown, so that one failed part leaves the answers of the others
  // untouched.
  if (!BatchSerializer.isSuccess(answer)) {
    return { message: 'HTTP request failed', response };
  }
  // A payload that cannot be read makes a failure of this part only. It keeps the response, whose
  // status may still be a success.
  try {
    dataPayload.read(response, { metadata, request });
    return response;
  } catch (error) {
    return { message: (error as Error).message, response };
  }
}
