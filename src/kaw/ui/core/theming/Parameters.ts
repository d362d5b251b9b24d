import { BaseObject } from '../../base/BaseObject.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { Control } from '../Control.ts';
import type { Element as ControlElement } from '../Element.ts';
import { Lib } from '../Lib.ts';
import { ParameterStore } from './ParameterStore.ts';
import parameterSources from './parameterSources.ts';
import ThemeManager from './ThemeManager.ts';

/** Looks up the values of the current theme that code needs: colours, sizes, fonts and images. */

/** A value, or a record of values by name. What the theme doesn't have is undefined. */
export type ParameterValues = string | Record<string, string | undefined> | undefined;

export interface ParameterRequest {
  name: string | string[];
  /** Gets the answer later when it is not at hand. Without it, what is missing is loaded at once. */
  // biome-ignore lint/suspicious/noExplicitAny: a text or a record, by the request
  callback?: (values: any) => void;
}

const Parameters = {
  /**
   * One name gives its value, as does a list of one; other lists give a record, and no request gives
   * one of all values. With an element, the parts of the theme that count for it go first.
   */
  // biome-ignore lint/suspicious/noExplicitAny: a text or a record, by the request
  get(request?: ParameterRequest | string | string[], element?: ControlElement): any {
    if (request === undefined) {
      loadPending(false).unwrap();
      return ParameterStore.getCurrent().getAll();
    }
    const { name, callback } = toRequest(request);
    const names = [name].flat();
    const lookUp = () => names.map((each) => find(each, element));

    // any library can have a better value for the part of the page in which an element is
    const values = lookUp();
    if ((!element && !values.includes(undefined)) || getPending().length === 0) {
      return inFormOf(name, values);
    }
    const loading = loadPending(!!callback);
    if (!callback || !loading.isPending()) {
      loading.unwrap();
      return inFormOf(name, lookUp());
    }
    loading.then(() => callback(inFormOf(name, lookUp())));
    return values.some((value) => value !== undefined) ? inFormOf(name, values) : undefined;
  },

  /** The scopes of the theme that count for an element: a list for each level, the nearest first. */
  getActiveScopesFor(element: unknown, async?: boolean): string[][] {
    if (!BaseObject.isObjectA(element, 'kaw.ui.core.Element')) {
      return [];
    }
    const known = Parameters._getScopes(false, async);
    return known.length > 0 ? collectScopes(element as ControlElement, known) : [];
  },

  /** Settles when no request would have to wait for a file any more. */
  _load(): SyncPromise<unknown> {
    return loadPending(true);
  },

  /** The URL of an image, or null. With the fallback, an empty image stands in. */
  _getThemeImage(name = 'kawUiGlobalLogo', useFallback = false): string | null {
    const value: string | undefined = Parameters.get(name);
    if (value && value !== "''" && value !== 'none') {
      const [, inQuotes, inOthers, bare] = URL_VALUE.exec(value) ?? [];
      return inQuotes ?? inOthers ?? bare ?? value;
    }
    return useFallback ? kaw.ui.require.toUrl('kaw/ui/core/themes/base/img/1x1.gif') : null;
  },

  /** The names of all scopes. Unless asked otherwise, what is still missing is loaded at once. */
  _getScopes(avoidLoading?: boolean, async?: boolean): string[] {
    if (!avoidLoading) {
      loadPending(!!async);
    }
    return ParameterStore.getCurrent().getScopes();
  },
};

const URL_VALUE = /url\(\s*(?:"([^"]*)"|'([^']*)'|([^\s"')]+))\s*\)/i;

function toRequest(request: ParameterRequest | string | string[]): ParameterRequest {
  return typeof request === 'string' || Array.isArray(request) ? { name: request } : request;
}

function inFormOf(name: string | string[], values: (string | undefined)[]): ParameterValues {
  return typeof name === 'string' || name.length === 1
    ? values[0]
    : Object.fromEntries(name.map((each, index) => [each, values[index]]));
}

function find(name: string, element: ControlElement | undefined): string | undefined {
  const store = ParameterStore.getCurrent();
  const scopes = new Set(element ? collectScopes(element, store.getScopes()).flat() : []);
  for (const scope of scopes) {
    const value = store.get(name, scope);
    if (value) {
      return value;
    }
  }
  return store.get(name);
}

/** Goes by the document where the element is rendered, else by its parents. */
function collectScopes(element: ControlElement, known: string[]): string[][] {
  const levels: string[][] = [];
  const collect = (hasClass: (name: string) => boolean) => {
    const scopes = known.filter(hasClass);
    if (scopes.length > 0) {
      levels.push(scopes);
    }
  };

  const domRef = element.getDomRef();
  if (domRef) {
    for (let node: Element | null = domRef; node; node = node.parentElement) {
      const { classList } = node;
      collect((name) => classList.contains(name));
    }
    return levels;
  }
  // biome-ignore lint/suspicious/noExplicitAny: asked for members that only some of them have
  for (let object: any = element; object; object = object.getParent?.()) {
    collect((name) => !!(object as Control).hasStyleClass?.(name));
  }
  return levels;
}

/** The libraries whose parameters are not there yet. */
function getPending(): Lib[] {
  const { readings } = ParameterStore.getCurrent();
  return Lib.getAllInstancesRequiringCss().filter(
    ({ name }) => readings.get(name)?.isPending() ?? true,
  );
}

function loadPending(async: boolean): SyncPromise<unknown> {
  const store = ParameterStore.getCurrent();

  return SyncPromise.all(
    getPending().map(({ name }) => {
      const underWay = store.readings.get(name);
      if (underWay && async) {
        return underWay;
      }
      ThemeManager._includeLibraryThemeAndEnsureThemeRoot(name);
      const reading = parameterSources.read(store, `kaw-ui-theme-${name}`, async);
      store.readings.set(name, reading);
      return reading;
    }),
  );
}

export default Parameters;
