/*
 * Looks up a link by its id and merges the parameters that its style sheet carries into the given
 * store. Where they aren't there, can't be read or the sheet hasn't settled, `loadFile` derives
 * the JSON file's address from that of the sheet and requests it, trying up to two ways of sending
 * credentials. The way that worked is kept by origin for later calls. Both modes share one promise
 * chain and differ in the kind of fetch.
 */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import fetch, { type FetchResponse, type SyncFetchResponse } from '../../../base/util/fetch.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import parseJSON from '../../../base/util/parseJSON.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { ParameterSet, ParameterStore, ThemeValues } from './ParameterStore.ts';
import styleSheets from './styleSheets.ts';

/**
 * Reads the theme parameters of a library: from its style sheet, which can carry them in a style of its
 * link, or else from the file "library-parameters.json" beside the style sheet.
 */

const COMPONENT = 'kaw.ui.core.theming.Parameters';
/**
 * The lazy group leaves out the closing quote: `url("data:text/plain;utf-8,%7B%7D")` gives
 * `%7B%7D`.
 */
const CARRIER = /\(["']?data:text\/plain;utf-8,(.*?)['"]?\)$/is;

/** Files of the device itself. */
const LOCAL_FILES = 'file:';

/** Whether credentials were sent with the last file that an origin gave. */
const credentials = new Map<string, boolean>();

interface StyleSheetInfo {
  themeBaseUrl: string;
  styleSheetUrl: string;
}

const parameterSources = {
  /** Puts the parameters into the store. With `async` false they are there when the call returns. */
  read(store: ParameterStore, linkId: string, async: boolean): SyncPromise<void> {
    const link = styleSheets.find(linkId);
    if (!link) {
      future.warningThrows(`${COMPONENT}: Could not find stylesheet element with ID "${linkId}"`);
      return SyncPromise.resolve();
    }
    const info = { themeBaseUrl: folderOf(link.href), styleSheetUrl: link.href };

    // This call also removes the forerunners of a settled link. A link that isn't a style sheet
    // counts as settled.
    const isLoaded = styleSheets.checkAndRemoveStyle({ id: linkId });
    if (!isLoaded && !async) {
      Log.warning('Parameters have been requested but theme is not applied, yet.', null, COMPONENT);
    }
    const hasSheet = link.rel === 'stylesheet'; // else it only tells where the theme is
    if (isLoaded && hasSheet && readStyleSheet(store, link, info)) {
      return SyncPromise.resolve();
    }
    return loadFile(store, info, async);
  },
};

function readStyleSheet(
  store: ParameterStore,
  link: HTMLLinkElement,
  info: StyleSheetInfo,
): boolean {
  const carried = CARRIER.exec(getComputedStyle(link).backgroundImage)?.[1];
  if (!carried) {
    return false;
  }
  try {
    // A failure in `merge` is caught here as well, so it too leads on to the file.
    store.merge(parseJSON(decode(carried, info.styleSheetUrl)), info.themeBaseUrl);
    return true;
  } catch (cause) {
    future.warningThrows(
      `Could not parse theme parameters from ${withoutQuery(info.styleSheetUrl)}.`,
      {
        cause,
        suffix: 'Loading library-parameters.json as fallback solution.',
      },
    );
    return false;
  }
}

function decode(text: string, styleSheetUrl: string): string {
  // Plain JSON must skip the decoding, as a lone percent sign in it, as in `{"a":"50%"}`, would
  // make `decodeURIComponent` throw.
  if (text.startsWith('{') || text.endsWith('}')) {
    return text;
  }
  try {
    return decodeURIComponent(text);
  } catch (cause) {
    future.warningThrows(
      `Could not decode theme parameters URI from ${withoutQuery(styleSheetUrl)}`,
      { cause },
    );
    return text;
  }
}

function loadFile(
  store: ParameterStore,
  { themeBaseUrl, styleSheetUrl }: StyleSheetInfo,
  async: boolean,
): SyncPromise<void> {
  // Keeps the query or hash: `/x/library.css?v=1` becomes `/x/library-parameters.json?v=1`. An
  // address that doesn't match stays as it is.
  const url = styleSheetUrl.replace(
    /\/(?:css_variables|library)[^/.]*\.(?:css|less)($|[?#])/,
    '/library-parameters.json$1',
  );
  if (!async && !isAllowed(url)) {
    return SyncPromise.resolve();
  }

  const { origin } = new URL(themeBaseUrl, document.baseURI);
  const known = credentials.get(origin);
  const order = url.startsWith(LOCAL_FILES) ? [false, true] : [true, false];
  // Once the way is known for an origin, it is the only one tried, without a retry.
  return request(url, known === undefined ? order : [known], async).then((answer) => {
    if (answer) {
      credentials.set(origin, answer.withCredentials);
      for (const set of answer.sets) {
        store.merge(set, themeBaseUrl);
      }
    }
  });
}

function isAllowed(url: string): boolean {
  const behavior = kaw.ui.loader._.getSyncCallBehavior();
  if (behavior === 2) {
    Log.error('[nosync] Loading library-parameters.json ignored', withoutQuery(url), COMPONENT);
  } else if (behavior === 1) {
    Log.error(
      '[nosync] Loading library-parameters.json with sync XHR',
      withoutQuery(url),
      COMPONENT,
    );
  }
  // Behavior 1 is logged but still lets the request through; only 2 prevents it.
  return behavior !== 2;
}

interface Answer {
  sets: (ParameterSet | ThemeValues)[];
  withCredentials: boolean;
}

/** Tries one way of sending credentials after the other. */
function request(
  url: string,
  [withCredentials, ...others]: boolean[],
  async: boolean,
): SyncPromise<Answer | undefined> {
  const settings = {
    headers: {
      Accept: fetch.ContentTypes.JSON,
      ...(withCredentials && { 'X-Requested-With': 'XMLHttpRequest' }),
    },
    credentials: withCredentials ? ('include' as const) : ('omit' as const),
  };

  // Starting inside a `then` turns an exception of the synchronous fetch into a rejection, which
  // the `catch` below handles.
  return SyncPromise.resolve()
    .then<FetchResponse | SyncFetchResponse>(() =>
      async ? fetch(url, settings) : fetch.sync(url, settings),
    )
    .then((response) => {
      // An HTTP error status doesn't reject a fetch, so it has to be thrown to reach the retry.
      if (!response.ok) {
        throw new Error(response.statusText || String(response.status));
      }
      return response.json();
    })
    .then((content) => {
      // A single object becomes a list of one, while an array stays a list of its entries. An
      // empty array passes the check and merges nothing.
      const sets = [content].flat();
      if (!sets.every(isPlainObject)) {
        throw new Error('The file holds something else');
      }
      return { sets, withCredentials: !!withCredentials };
    })
    .catch<Answer | undefined>((cause) => {
      future.errorThrows(`Could not load theme parameters from: ${withoutQuery(url)}`, { cause });
      // Each retry passes a shorter list, as `[true, false]`, then `[false]`, so this ends. The
      // last failure resolves to undefined, and the store stays unchanged.
      if (others.length === 0) {
        return undefined;
      }
      Log.warning(
        `Initial library-parameters.json request failed ('withCredentials=${withCredentials}'; sUrl: '${withoutQuery(url)}').\n` +
          `Retrying with 'withCredentials=${others[0]}'.`,
        null,
        COMPONENT,
      );
      return request(url, others, async);
    });
}

function folderOf(url: string): string {
  // The query goes first because it may hold slashes: `/a/library.css?p=/b` gives `/a/`.
  return url.replace(/[?#].*/s, '').replace(/[^/]*$/, '');
}

export default parameterSources;
