/*
 * Decides for each request whether a registered filter answers it or the network does. Both ways
 * of sending take the same path: the first filter that fits the method and URL has its handler
 * called, and the answer is turned into a network response. A request that a filter answers never
 * reaches the network.
 */
import type { Network, NetworkRequest, NetworkResponse } from './Network.ts';

type Handler = (
  method: string,
  url: string,
  headers: Record<string, string>,
  body: NetworkRequest['body'],
  filterResult: RegExpMatchArray,
) => any;

export interface FilterDefinition {
  name: string;
  regexes: RegExp[];
  method: string[];
  headerMatch: null;
  syncHandler: Handler;
  asyncHandler: Handler;
}

/**
 * The way of the document's requests: filters that scripts registered answer some of them, the
 * rest goes over the network.
 */
export class RequestFilters {
  private readonly filters: FilterDefinition[] = [];
  private readonly network: Network;

  constructor(network: Network) {
    this.network = network;
  }

  addFilter(definition: FilterDefinition): void {
    this.filters.push(definition);
  }

  existsFilter(name: string): boolean {
    return this.filters.some((filter) => filter.name === name);
  }

  async send(request: NetworkRequest): Promise<NetworkResponse> {
    const answer = this.callFilter(request, 'asyncHandler');
    // The choice falls before the await: any promise counts as an answer, whatever it resolves to,
    // and only a handler that returns nothing leaves the request to the network.
    return answer ? toResponse(request, await answer) : this.network.send(request);
  }

  sendSync(request: NetworkRequest): NetworkResponse {
    const answer = this.callFilter(request, 'syncHandler');
    return answer ? toResponse(request, answer) : this.network.sendSync(request);
  }

  private callFilter(request: NetworkRequest, handler: 'syncHandler' | 'asyncHandler'): any {
    const { method, url, headers, body } = request;
    // The order of registration decides, and the first match ends the search even if its handler
    // returns nothing.
    for (const filter of this.filters) {
      const match = filter.method.includes(method) && findMatch(url, filter.regexes);
      if (match) {
        return filter[handler](method, url, headers, body, match);
      }
    }
    return undefined;
  }
}

function findMatch(url: string, regexes: RegExp[]): RegExpMatchArray | undefined {
  for (const { source, flags } of regexes) {
    // With `g` a match would lack its groups, and `y` would tie it to one position, so `gi`
    // becomes `i` and the handler gets the groups.
    const match = url.match(new RegExp(source, flags.replace(/[gy]/g, '')));
    if (match) {
      return match;
    }
  }
  return undefined;
}

/** A handler answers with a response of its own kind or with one of the business-data service. */
function toResponse({ url }: NetworkRequest, answer: any): NetworkResponse {
  return {
    url,
    status: answer.statusCode ?? answer.responseCode,
    statusText: answer.statusText ?? answer.responseText ?? '',
    headers: answer.headers ?? answer.responseHeaders ?? {},
    body: new TextEncoder().encode(answer.data ?? answer.responseData ?? ''),
  };
}
