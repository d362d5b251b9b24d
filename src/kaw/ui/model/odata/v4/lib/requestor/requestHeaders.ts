/** The headers that make a request one of OData 4.0, whatever its caller says. */

// biome-ignore lint/suspicious/noExplicitAny: "If-Match" can hold an entity, whose ETag is taken later
export type Headers = Record<string, any>;

const JSON_TYPE = 'application/json;odata.metadata=minimal;IEEE754Compatible=true';

const RESERVED = [
  'accept',
  'content-id',
  'content-transfer-encoding',
  'content-type',
  'if-match',
  'if-none-match',
  'kaw-contextid',
  'odata-maxversion',
  'odata-version',
  'prefer',
];

const requestHeaders = {
  /** Those of the model and the caller win over these … */
  mPredefinedRequestHeaders: {
    Accept: JSON_TYPE,
    'OData-MaxVersion': '4.0',
    'OData-Version': '4.0',
    'X-CSRF-Token': 'Fetch',
  } as Headers,

  /** … and over these of a batch's parts, */
  mPredefinedPartHeaders: { Accept: JSON_TYPE } as Headers,

  /** … but not over these. */
  mFinalHeaders: {
    'Content-Type': 'application/json;charset=UTF-8;IEEE754Compatible=true',
  } as Headers,

  /** Throws for a header that applications must not set. */
  checkHeaderNames(headers: object): void {
    for (const name of Object.keys(headers)) {
      if (RESERVED.includes(name.toLowerCase())) {
        throw new Error(`Unsupported header: ${name}`);
      }
    }
  },
};
export default requestHeaders;
