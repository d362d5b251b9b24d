import assertSuccess from './assertSuccess.ts';
import fetch, { type FetchSettings } from './fetch.ts';
import parseJSON from './parseJSON.ts';
import syncFetch from './syncFetch.ts';
import withoutQuery from './withoutQuery.ts';

/** Reads data files the way the module loader reads modules. */

export interface ResourceRequest {
  /** The name of the file, like that of a module. No request is sent if a preload brought it along. */
  name?: string;
  url?: string;
  /** "json" answers the value that the file holds. */
  dataType?: 'text' | 'json';
  headers?: Record<string, string>;
  /** Answer a promise. */
  async?: boolean;
  /** Without it, a file that can't be read gives null. */
  failOnError?: boolean;
}

const ZT5_URL = /^zt5:\/*/;

const LoaderExtensions = {
  loadResource,

  /** The URL of a text like "zt5://my/app/data.json", which names a file as modules are named. */
  resolveZT5Url(url: string): string {
    return ZT5_URL.test(url) ? kaw.ui.require.toUrl(url.replace(ZT5_URL, '')) : url;
  },
};

// biome-ignore lint/suspicious/noExplicitAny: JSON of others
function loadResource<T = any>(request: ResourceRequest & { async: true }): Promise<T | null>;
// biome-ignore lint/suspicious/noExplicitAny: JSON of others
function loadResource<T = any>(request: ResourceRequest & { async?: false }): T | null;
function loadResource(request: ResourceRequest): unknown;
function loadResource(request: ResourceRequest): unknown {
  const { name = '', headers, failOnError = true } = request;
  const isJson = request.dataType === 'json';
  const url = request.url ?? kaw.ui.require.toUrl(name);
  const settings = { headers: { Accept: isJson ? fetch.ContentTypes.JSON : '*/*', ...headers } };
  const preloaded = request.url ? undefined : preloadedText(name);

  const toValue = (text: string) => (isJson ? parseJSON(text, withoutQuery(url)) : text);
  const giveUp = (error: unknown) => {
    if (failOnError) {
      throw error;
    }
    return null;
  };

  if (request.async) {
    return Promise.resolve(preloaded ?? loadText(url, settings))
      .then(toValue)
      .catch(giveUp);
  }
  try {
    return toValue(preloaded ?? loadTextSync(url, settings));
  } catch (error) {
    return giveUp(error);
  }
}

function preloadedText(name: string): string | undefined {
  const module = kaw.ui.loader._.peekModule(name) as { data?: unknown } | undefined;
  return typeof module?.data === 'string' ? module.data : undefined;
}

async function loadText(url: string, settings: FetchSettings): Promise<string> {
  const response = await fetch(url, settings);
  assertSuccess(response, url);
  return response.text();
}

function loadTextSync(url: string, settings: FetchSettings): string {
  const response = syncFetch(url, settings);
  assertSuccess(response, url);
  return response.text();
}

export default LoaderExtensions;
