/** Reads the body of a successful answer. */
import parseJSON from '../../../../base/util/parseJSON.ts';
import BatchSerializer from '../../../model/odata/v4/lib/BatchSerializer.ts';
import mediaTypes from './mediaTypes.ts';

const readAnswer = {
  /** JSON as its value, XML as a document, and anything else as it came. */
  single(text: string, contentType: string | null): unknown {
    if (mediaTypes.isJson(contentType)) {
      return parseJSON(text);
    }
    return mediaTypes.isXml(contentType) ? new DOMParser().parseFromString(text, 'text/xml') : text;
  },

  /** The answers of a batch by the names of its requests. The first that has failed fails all. */
  batch(text: string, contentType: string | null, names: string[]): Record<string, unknown> {
    const responses = BatchSerializer.deserializeBatchResponse(contentType ?? '', text);

    const answers = names.map((name, index) => {
      const response = responses[index];
      if (!response || Array.isArray(response)) {
        throw 'Batch responses do not match the batch requests.';
      }
      const { status, statusText, responseText } = response;
      if (!(status >= 200 && status <= 299)) {
        throw `One of batch requests fails with '${status} ${statusText}'`;
      }
      return [name, responseText ? parseJSON(responseText) : {}];
    });
    return Object.fromEntries(answers);
  },
};

export default readAnswer;
