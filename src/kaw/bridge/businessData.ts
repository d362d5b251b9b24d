/** The app's business-data service, through which the resources of cards are requested. */
import type {
  BusinessDataResponse,
  FilterDefinition,
  FilterRequest,
  FilterResponse,
} from '../../boot/adapter/nativeHost.ts';
import withoutQuery from '../base/util/withoutQuery.ts';
import bridgeLog from './bridgeLog.ts';
import resourceUrls from './resourceUrls.ts';

type ServiceRequest = Readonly<Parameters<typeof Integration.getBusinessData>>;

const FILTER_NAME = 'card_resources';
const CARD_ID = 'X-KAW-CARD-ID';

/** The app runs for days and nobody empties the timeline, so it starts anew after so many entries. */
const MAX_TIMINGS = 250;

let timingCount = 0;

const businessData = {
  /** Lets every exchange that is answered leave an entry in the document's timeline, if it takes any. */
  recordTimings(): void {
    if (!performance.addEntry) {
      return;
    }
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

  /**
   * The URL by which a card gets its manifest, so that it asks that server in its own name, and no other
   * that it has had.
   */
  openCardServer(manifestUrl: string, cardId: string): string {
    const url = resourceUrls.rewriteUrl(manifestUrl, cardId);
    resourceUrls.revoke(cardId, url);
    return url ?? manifestUrl;
  },

  /** Nothing more is asked in the name of that card. */
  closeCardServer(cardId: string): void {
    resourceUrls.revoke(cardId);
  },

  /** Requests to card resource URLs go to the card's server, with the card's id in a header. */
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

  /**
   * The handlers of a filter that hands each request to the service, in the form that is given it. One
   * without a form is refused.
   */
  handlersFor(
    convert: (...request: FilterRequest) => ServiceRequest | undefined,
  ): Pick<FilterDefinition, 'syncHandler' | 'asyncHandler'> {
    return {
      async asyncHandler(...request) {
        const converted = convert(...request);
        return converted ? Integration.getBusinessDataAsync(...converted) : refuse();
      },
      syncHandler(...request) {
        const converted = convert(...request);
        return takeOver(converted ? Integration.getBusinessData(...converted) : refuse());
      },
    };
  },

  /** The headers with the id under which the app finds the login, in place of any that was given. */
  withCardId(headers: Record<string, string> | null, cardId: string): Record<string, string> {
    return { ...businessData.withoutCardId(headers), [CARD_ID]: cardId };
  },

  hasCardId(headers: Record<string, string> | null): boolean {
    return Object.keys(headers ?? {}).some((name) => name.toUpperCase() === CARD_ID);
  },

  withoutCardId(headers: Record<string, string> | null): Record<string, string> {
    const others = Object.entries(headers ?? {}).filter(([name]) => name.toUpperCase() !== CARD_ID);
    return Object.fromEntries(others);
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

/**
 * Nothing for a URL that data has made up, and for a card that has ended or moved to another server:
 * the id would take its login there.
 */
function toRealRequest(...[method, url, headers, body]: FilterRequest): ServiceRequest | undefined {
  const resource = resourceUrls.unRewriteUrl(url);
  if (!resource) {
    bridgeLog.warning(`No card has the resource ${resourceUrls.resolveUrlsIn(withoutQuery(url))}`);
    return undefined;
  }
  const { host, cardId, relativeUrl } = resource;
  const { withoutKeys } = resourceUrls;
  const open = Object.entries(headers ?? {}).map(([name, value]) => [name, withoutKeys(value)]);
  return [
    host + withoutKeys(relativeUrl),
    method,
    businessData.withCardId(Object.fromEntries(open), cardId),
    typeof body === 'string' ? withoutKeys(body) : body,
  ];
}

function refuse(): BusinessDataResponse {
  return { responseCode: 403, responseText: 'Forbidden', responseHeaders: {}, responseData: '' };
}
