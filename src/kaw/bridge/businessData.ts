/** The app's business-data service, through which the resources of cards are requested. */
import type {
  BusinessDataResponse,
  FilterDefinition,
  FilterRequest,
  FilterResponse,
} from '../../boot/adapter/nativeHost.ts';
import resourceUrls from './resourceUrls.ts';

type ServiceRequest = Readonly<Parameters<typeof Integration.getBusinessData>>;

const FILTER_NAME = 'card_resources';

/** The app runs for days and nobody empties the timeline, so it starts anew after so many entries. */
const MAX_TIMINGS = 250;

let timingCount = 0;

/** Scheme and host of the manifests that the app has named. */
const cardServers = new Set<string>();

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

  /** The URL by which a card gets its manifest, so that it asks that server in its own name. */
  openCardServer(manifestUrl: string, cardId: string): string {
    const url = resourceUrls.rewriteUrl(manifestUrl, cardId);
    if (url) {
      cardServers.add(resourceUrls.unRewriteUrl(url)!.host);
    }
    return url ?? manifestUrl;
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
      ...businessData.handlersFor(toRealRequest),
    });
  },

  /** The handlers of a filter that hands each request to the service, in the form that is given it. */
  handlersFor(
    convert: (...request: FilterRequest) => ServiceRequest,
  ): Pick<FilterDefinition, 'syncHandler' | 'asyncHandler'> {
    return {
      asyncHandler: (...request) => Integration.getBusinessDataAsync(...convert(...request)),
      syncHandler: (...request) => takeOver(Integration.getBusinessData(...convert(...request))),
    };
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

/** The app's own record may live on, so it is emptied. */
function takeOver(response: BusinessDataResponse): FilterResponse {
  const { responseCode, responseText, responseHeaders, responseData } = response;

  Object.assign(response, {
    responseCode: null,
    responseText: null,
    responseHeaders: null,
    responseData: null,
  });
  return {
    statusCode: responseCode,
    statusText: responseText,
    headers: responseHeaders,
    data: responseData,
  };
}

/** Data can spell a card resource URL of any server, and the id would take the card's login there. */
function toRealRequest(...[method, url, headers, body]: FilterRequest) {
  const { host, cardId, relativeUrl } = resourceUrls.unRewriteUrl(url)!;
  const named = cardServers.has(host) ? { ...headers, 'X-KAW-CARD-ID': cardId } : headers;
  return [host + relativeUrl, method, named, body] as const;
}
