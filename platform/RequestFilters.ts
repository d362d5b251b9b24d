import type { NetworkRequest } from './Network.ts';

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

/** What a handler answers: a filter's own response, or one of the business-data service. */
export interface FilterResponse {
  statusCode: number;
  statusText: string;
  headers: Record<string, string>;
  data: string;
}

/** The native app's request interception: scripts answer some of the document's requests. */
export class RequestFilters {
  private readonly filters: FilterDefinition[] = [];

  addFilter(definition: FilterDefinition): void {
    this.filters.push(definition);
  }

  existsFilter(name: string): boolean {
    return this.filters.some((filter) => filter.name === name);
  }

  /** The handler call that answers a request, or undefined when the request is free to go. */
  match(
    { method, url, headers, body }: NetworkRequest,
    handler: 'syncHandler' | 'asyncHandler',
  ): (() => any) | undefined {
    for (const filter of this.filters) {
      const match = filter.method.includes(method) && findMatch(url, filter.regexes);
      if (match) {
        return () => filter[handler](method, url, headers, body, match);
      }
    }
    return undefined;
  }
}

function findMatch(url: string, regexes: RegExp[]): RegExpMatchArray | undefined {
  for (const { source, flags } of regexes) {
    const match = url.match(new RegExp(source, flags.replace(/[gy]/g, '')));
    if (match) {
      return match;
    }
  }
  return undefined;
}
