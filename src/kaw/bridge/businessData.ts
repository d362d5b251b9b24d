/** The app's business-data service, through which the resources of cards are requested. */
import type { BusinessDataResponse, FilterRequest } from '../../boot/adapter/nativeHost.ts';
import resourceUrls from './resourceUrls.ts';

const FILTER_NAME = 'card_resources';

/** The app runs for days and nobody empties the timeline, so it starts anew after so many entries. */
const MAX_TIMINGS = 250;

let timingCount = 0;

const businessData = {
  /** Lets every exchange that is answered leave an entry in the document's timeline. */
  recordTimings(): void {
    const { getBusinessData, getBusinessDataAsync } = Integration;

    Integration.getBusinessData = (...request) => {
      const record = startEntry(request[0]);
      return record(getBusinessData.apply(Integration, request));
    };
    Integration.getBusinessDataAsync = (...request) => {
      const record = startEntry(request[0]);
      return getBusinessDataAsync.apply(Integration, request).then(record);
    };
  },

  /** Requests to card resource URLs go to the real server, with the card's id in a header. */
  serveCardResources(): void {
    if (kaw.poc.existsFilter(FILTER_NAME)) {
      return;
    }
    kaw.poc.addFilter({
      name: FILTER_NAME,
      regexes: [resourceUrls.pattern],
      method: ['GET', 'HEAD', 'POST', 'PUT', 'PATCH', 'DELETE'],
      headerMatch: null,
      asyncHandler: (...request) => Integration.getBusinessDataAsync(...toRealRequest(...request)),
      syncHandler(...request) {
        const response = Integration.getBusinessData(...toRealRequest(...request));
        return {
          statusCode: response.responseCode,
          statusText: response.responseText,
          headers: response.responseHeaders,
          data: response.responseData,
        };
      },
    });
  },
};

export default businessData;

function startEntry(url: string): (response: BusinessDataResponse) => BusinessDataResponse {
  const startTime = performance.now();

  return (response) => {
    if (++timingCount > MAX_TIMINGS) {
      performance.clearResourceTimings();
      timingCount = 1;
    }
    performance.addEntry({
      name: url,
      entryType: 'resource',
      startTime,
      duration: performance.now() - startTime,
      transferSize: response.responseData?.length,
      responseStatus: response.responseCode,
    });
    return response;
  };
}

function toRealRequest(...[method, url, headers, body]: FilterRequest) {
  const { host, cardId, relativeUrl } = resourceUrls.unRewriteUrl(url)!;
  return [host + relativeUrl, method, { ...headers, 'X-KAW-CARD-ID': cardId }, body] as const;
}
