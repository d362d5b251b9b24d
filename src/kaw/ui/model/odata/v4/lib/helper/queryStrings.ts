/** Writes query options as the query of a URL. */
import toWellFormed from '../../../../../../base/strings/toWellFormed.ts';

/** A value that can end neither its pair nor the query. */
const READABLE: Record<string, string> = {
  '%24': '$',
  '%2C': ',',
  '%2F': '/',
  '%3A': ':',
  '%40': '@',
  '%3B': ';',
  '%3D': '=',
};

const queryStrings = {
  /**
   * The query with its "?", or the empty text. Sorted, the service's own options come first and the
   * system's in the order of their names, so that equal options give equal texts.
   */
  buildQuery(options?: Record<string, unknown> | null, isSorted?: boolean): string {
    const names = Object.keys(options ?? {});
    if (!options || names.length === 0) {
      return '';
    }

    const pairs = (isSorted ? sort(names) : names).flatMap((name) => {
      const value = options[name];
      return Array.isArray(value)
        ? value.map((element) => queryStrings.encodePair(name, element))
        : [queryStrings.encodePair(name, value)];
    });
    return `?${pairs.join('&')}`;
  },

  encodePair(name: string, value: unknown): string {
    return `${queryStrings.encode(name, true)}=${queryStrings.encode(String(value), false)}`;
  },

  /** Leaves readable what cannot be mistaken; a name must not hold "=" either. */
  encode(text: string, isName: boolean): string {
    return encodeURIComponent(toWellFormed(text)).replace(/%(?:24|2C|2F|3A|40|3B|3D)/g, (code) =>
      isName && code === '%3D' ? code : READABLE[code]!,
    );
  },
};
export default queryStrings;

function sort(names: string[]): string[] {
  const isSystemOption = (name: string) => name.startsWith('$');
  return [...names.filter((name) => !isSystemOption(name)), ...names.filter(isSystemOption).sort()];
}
