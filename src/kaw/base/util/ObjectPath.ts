import Log from '../Log.ts';
import isForbiddenName from './isForbiddenName.ts';

/** Reads and writes members of nested objects by a path: a dotted name or the list of its parts. */

type Path = string | readonly string[];

const ObjectPath = {
  /** The value at the path from the root (the global object by default), or undefined. */
  // biome-ignore lint/suspicious/noExplicitAny: paths start and lead anywhere
  get<T = any>(path: Path, root: any = globalThis): T | undefined {
    let value = root;

    for (const part of toParts(path)) {
      if (value === null || value === undefined) {
        return undefined;
      }
      value = value[part];
    }
    return value;
  },

  /**
   * Sets the value at the path and creates the records that are missing on the way. A path that
   * reaches a shared prototype is reported and sets nothing.
   */
  // biome-ignore lint/suspicious/noExplicitAny: paths start and lead anywhere
  set(path: Path, value: unknown, root: any = globalThis): void {
    const parts = toParts(path);
    if (parts.some(isForbiddenName)) {
      Log.error(`ObjectPath.set: the path '${parts.join('.')}' is not allowed and is ignored`);
      return;
    }

    let holder = root;
    for (const part of parts.slice(0, -1)) {
      // what is only inherited belongs to other objects too
      const next = Object.hasOwn(holder, part) ? holder[part] : undefined;
      holder = next ?? (holder[part] = {});
    }
    holder[parts.at(-1)!] = value;
  },
};

function toParts(path: Path): readonly string[] {
  return typeof path === 'string' ? path.split('.') : path;
}

export default ObjectPath;
