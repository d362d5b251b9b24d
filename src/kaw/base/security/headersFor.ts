import sameServer from './sameServer.ts';

/** They tell of format and language. Any other header of an application may prove who asks. */
const OPEN = new Set([
  'accept',
  'accept-language',
  'content-language',
  'content-type',
  'dataserviceversion',
  'kaw-cancel-on-close',
  'maxdataserviceversion',
  'odata-maxversion',
  'odata-version',
  'prefer',
]);

/** The headers that were meant for one server, for a request that may lead to another: that gets no secret. */
function headersFor<Value>(
  url: string,
  meantFor: string,
  headers: Readonly<Record<string, Value>>,
): Record<string, Value> {
  const isOwn = sameServer(url, meantFor);
  return Object.fromEntries(
    Object.entries(headers).filter(([name]) => isOwn || OPEN.has(name.toLowerCase())),
  );
}

export default headersFor;
