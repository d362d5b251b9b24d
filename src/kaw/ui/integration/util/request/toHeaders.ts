import setHeader from '../../../../base/util/setHeader.ts';

/** The headers of a request, from its record. A value that can't be sent stays out of the error. */
function toHeaders(record: Readonly<Record<string, string>> | Headers = {}): Headers {
  const headers = new Headers();
  const entries = record instanceof Headers ? [...record] : Object.entries(record);
  for (const [name, value] of entries) {
    setHeader(name, value, headers.append.bind(headers));
  }
  return headers;
}

export default toHeaders;
