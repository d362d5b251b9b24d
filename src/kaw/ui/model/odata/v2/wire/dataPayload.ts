import Log from '../../../../../base/Log.ts';
import type { ModelData } from '../../../Model.ts';
import type { EntityType } from '../metadata/types.ts';
import atomPayload from './atomPayload.ts';
import findHeader from './findHeader.ts';
import jsonPayload from './jsonPayload.ts';
import type { Headers, PayloadContext, PayloadHandler, WireResponse } from './types.ts';

const COMPONENT = 'kaw.ui.model.odata.v2.ODataModel';

/** Reads and writes entities, lists of them and single values, in the form that the headers name. */
const dataPayload: PayloadHandler = {
  accept: 'application/json,application/atom+xml,text/plain',

  read(response, context) {
    const { body, statusCode } = response;
    const isList = asksForList(context);
    if (statusCode === 204 || (!body && !isList)) {
      return;
    }
    try {
      response.data = readBody(response, context);
      if (isList && !Array.isArray(response.data?.results)) {
        throw new Error('The answer has no list in it');
      }
    } catch (error) {
      // a page to log in is no data, though it may come as a success; but what was created must not be sent again
      if (statusCode !== 201) {
        throw error;
      }
      Log.warning(
        'What the server says of an entity that it has created cannot be read',
        error,
        COMPONENT,
      );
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

function readBody({ body, headers }: WireResponse, context: PayloadContext): ModelData {
  const mediaType = mediaTypeOf(headers);
  if (/xml/.test(mediaType)) {
    return atomPayload.read(body);
  }
  return isRawValue(context, mediaType) ? body : jsonPayload.read(body, typeOf(context), context);
}

function mediaTypeOf(headers: Headers): string {
  return String(findHeader('content-type', headers) ?? '');
}

/** Only a list says that there is nothing: what else comes as a success may be anybody's. */
function asksForList(context: PayloadContext): boolean {
  const { method, deepPath, functionMetadata } = context.request ?? {};
  const isForEntities = method === 'GET' && !functionMetadata && !isRawValue(context, '');
  return isForEntities && !!deepPath && !!context.metadata?._isCollection(deepPath);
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
