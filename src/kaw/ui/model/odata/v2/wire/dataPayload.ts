import type { EntityType } from '../metadata/types.ts';
import atomPayload from './atomPayload.ts';
import findHeader from './findHeader.ts';
import jsonPayload from './jsonPayload.ts';
import type { Headers, PayloadContext, PayloadHandler } from './types.ts';

/** Reads and writes entities, lists of them and single values, in the form that the headers name. */
const dataPayload: PayloadHandler = {
  accept: 'application/json,application/atom+xml,text/plain',

  read(response, context) {
    const { body, headers, statusCode } = response;
    const mediaType = mediaTypeOf(headers);
    if (statusCode === 204 || !body) {
      return;
    }
    if (/xml/.test(mediaType)) {
      response.data = atomPayload.read(body);
    } else if (isRawValue(context, mediaType)) {
      response.data = body;
    } else {
      // a page to log in is no data, though it may come as a success
      response.data = jsonPayload.read(body, typeOf(context), context);
    }
  },

  write(request, context) {
    const { data, headers } = request;
    if (data === undefined || data === null || typeof data === 'string') {
      return data ?? undefined;
    }
    const payload = /xml/.test(mediaTypeOf(headers)) ? atomPayload : jsonPayload;
    return payload.write(data, typeOf(context), context);
  },
};
export default dataPayload;

function mediaTypeOf(headers: Headers): string {
  return String(findHeader('content-type', headers) ?? '');
}

/** A value on its own has any media type, and a function may answer with a text. */
function isRawValue({ request }: PayloadContext, mediaType: string): boolean {
  return (
    /\/\$(count|value)(\?|$)/.test(request?.requestUri ?? '') ||
    (!!request?.functionMetadata && /^text\/plain/.test(mediaType))
  );
}

/** What the request is about; an entity may name a type of its own. */
function typeOf({ metadata, request }: PayloadContext): EntityType | undefined {
  return metadata?._getEntityTypeByPath(request?.deepPath);
}
