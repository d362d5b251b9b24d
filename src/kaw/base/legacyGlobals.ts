import jQuery from '../ui/dom/jQuery.ts';
import Log from './Log.ts';
import isForbiddenName from './util/isForbiddenName.ts';
import LoaderExtensions from './util/LoaderExtensions.ts';

/**
 * Utilities that old code expects. It finds some of them on `jQuery.kaw`, as soon as this module has
 * run.
 */

type ItemValue = string | boolean | null | undefined;

const legacyGlobals = {
  /**
   * The value under a dotted name, or undefined. With a number as second argument, missing levels are
   * created as records, except that many at the end.
   */
  // biome-ignore lint/suspicious/noExplicitAny: global names lead anywhere
  getObject(name: string, levelsNotToCreate?: number, context?: any): any {
    if (context === window && kaw.ui.loader._.getSyncCallBehavior()) {
      Log.error(`[nosync] getObject called to retrieve global name '${name}'`);
    }
    const parts = name.split('.');
    if (parts.some(isForbiddenName)) {
      return undefined;
    }

    const created = typeof levelsNotToCreate === 'number' ? parts.length - levelsNotToCreate : 0;
    let value = context ?? window;
    for (const [index, part] of parts.entries()) {
      if (index < created && !value[part]) {
        value[part] = {};
      }
      value = value?.[part];
    }
    return value;
  },

  /** Modules whose names begin with the prefix, in dots or slashes, are loaded from the address. */
  registerModulePath(prefix: string, url: string): void {
    kaw.ui.loader.config({ paths: { [prefix.replaceAll('.', '/')]: url } });
  },

  /** The text at the URL, read at once; the fallback where there is none. The data joins the query. */
  syncGetText<Fallback>(
    url: string,
    data?: Record<string, string> | null,
    fallback?: Fallback,
  ): string | Fallback | undefined {
    const query = data ? `${url.includes('?') ? '&' : '?'}${new URLSearchParams(data)}` : '';
    const text = LoaderExtensions.loadResource<string>({ url: url + query, failOnError: false });
    return text ?? fallback;
  },

  /**
   * Makes a function that answers an item of the local storage, and first changes it when it is called
   * with a value. An empty value removes the item.
   */
  fnMakeLocalStorageAccessor(
    key: string,
    type: 'string' | 'boolean',
    callback: (value: ItemValue) => void,
  ): (value?: ItemValue) => ItemValue {
    const isBoolean = type === 'boolean';

    return (value) => {
      try {
        if (value !== undefined && (value !== null || !isBoolean)) {
          if (value) {
            localStorage.setItem(key, isBoolean ? 'X' : String(value));
          } else {
            localStorage.removeItem(key);
          }
          callback(value);
        }
        const item = localStorage.getItem(key);
        return isBoolean ? item === 'X' : item;
      } catch (error) {
        Log.warning(
          `Could not access localStorage while accessing '${key}' (value: '${value}', are cookies disabled?): ${(error as Error).message}`,
        );
        return undefined;
      }
    };
  },
};

const { getObject, registerModulePath, syncGetText } = legacyGlobals;
const wrapper = jQuery as { kaw?: object };
wrapper.kaw = { ...wrapper.kaw, getObject, registerModulePath, syncGetText };

export default legacyGlobals;
