import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { SyncPromise } from '../../base/SyncPromise.ts';
import Theming from '../Theming.ts';

export type ThemeValues = Record<string, string>;

export interface ParameterSet {
  default: ThemeValues;
  /** By the style class that marks a part of the page. */
  scopes?: Record<string, ThemeValues>;
}

/** A theme that comes back finds what has been read of it. */
const stores = new Map<string, ParameterStore>();

/** The parameters of one theme that have been read, for the whole page and for parts of it. */
export class ParameterStore {
  readonly _default = new Map<string, string>();
  readonly _scopes = new Map<string, Map<string, string>>();
  /** By library: settles when its parameters are in here, or can't be had. */
  readonly readings = new Map<string, SyncPromise<void>>();

  /** Each theme has a store of its own, so that what comes late doesn't mix with another one. */
  static getCurrent(): ParameterStore {
    const theme = Theming.getTheme();
    let store = stores.get(theme);
    if (!store) {
      stores.set(theme, (store = new ParameterStore()));
    }
    return store;
  }

  /** A set is a record of parameters, or has these as its member "default". */
  merge(set: ParameterSet | ThemeValues, themeBaseUrl: string): void {
    const { default: values, scopes = {} } = isSet(set) ? set : { default: set };

    addAll(this._default, values, themeBaseUrl);
    for (const [scope, scopeValues] of Object.entries(scopes)) {
      if (!this._scopes.has(scope)) {
        this._scopes.set(scope, new Map());
      }
      addAll(this._scopes.get(scope)!, scopeValues, themeBaseUrl);
    }
  }

  /** A name may have its library in front: "kaw.m:name". */
  get(name: string, scope?: string): string | undefined {
    const values = scope === undefined ? this._default : this._scopes.get(scope);
    return values?.get(name) || values?.get(name.slice(name.indexOf(':') + 1));
  }

  /** Those that count for the whole page. */
  getAll(): ThemeValues {
    return Object.fromEntries(this._default);
  }

  getScopes(): string[] {
    return [...this._scopes.keys()];
  }
}

function isSet(set: ParameterSet | ThemeValues): set is ParameterSet {
  return isPlainObject(set.default);
}

function addAll(target: Map<string, string>, values: ThemeValues, themeBaseUrl: string): void {
  for (const [name, value] of Object.entries(values)) {
    target.set(name, resolveUrl(String(value), themeBaseUrl));
  }
}

/** Resources of the theme are given relative to its folder. What is no URL stays as it is. */
function resolveUrl(value: string, themeBaseUrl: string): string {
  const [, quote = '', url] = /^url\((['"]?)(.+)\1\)$/.exec(value) ?? [];
  if (!url) {
    return value;
  }
  try {
    const base = new URL(themeBaseUrl, document.baseURI);
    return `url(${quote}${new URL(url, base).href}${quote})`;
  } catch {
    return value;
  }
}

export default ParameterStore;
