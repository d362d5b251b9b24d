import isForbiddenName from '../../../../base/util/isForbiddenName.ts';
import type { Merged } from '../../../../base/util/merge.ts';
import createDateInstance from './createDateInstance.ts';
import TypeUtils from './TypeUtils.ts';

/**
 * Merging, copying and comparing chart values. Unlike the framework's own, these skip undefined in
 * deep merges too, can take lists over whole, and know no limit of depth.
 */

type Members = Record<string, unknown>;
type Depth = 'shallow' | 'records' | 'recordsAndLists';

interface Extend {
  <T extends object, S extends unknown[]>(deep: boolean, target: T, ...sources: S): Merged<T, S>;
  <S extends unknown[]>(
    deep: boolean,
    target: null | undefined,
    ...sources: S
  ): Merged<Record<never, never>, S>;
  <T extends object, S extends unknown[]>(target: T, ...sources: S): Merged<T, S>;
}

const ObjectUtils = {
  /**
   * Copies the sources' own members onto the target, later ones winning; undefined never overwrites.
   * After a leading `true`, records are merged member by member and lists index by index.
   */
  extend: extender('recordsAndLists'),

  /** As `extend`, but a list replaces the earlier one whole and is shared with its source. */
  extendByRepalceArray: extender('records'),

  /** Visits a list by index and anything else by member, until the callback answers false. */
  each<C extends object>(
    collection: C,
    // biome-ignore lint/suspicious/noExplicitAny: called on each element, with the arguments that its caller gives
    callback: (this: any, ...args: any[]) => unknown,
    args?: readonly unknown[],
  ): C {
    const { length } = collection as ArrayLike<unknown>;
    const isList = length !== undefined && typeof collection !== 'function';

    for (const key of isList ? Array.from({ length }).keys() : Object.keys(collection)) {
      const value = (collection as Members)[key];
      if (callback.apply(value, args ? [...args] : [key, value]) === false) {
        break;
      }
    }
    return collection;
  },

  /** Null for anything but a text with content. */
  parseJSON(text: unknown): unknown {
    if (typeof text !== 'string' || !text) {
      return null;
    }
    try {
      return JSON.parse(text.trim());
    } catch {
      throw new Error(`Invalid JSON: ${text.trim()}`);
    }
  },

  /**
   * A copy that shares no record, list or date with the value; instances come back as plain records.
   * With `byElement`, lists are copied by index alone, which is faster and drops their named members.
   */
  clone,

  /** Whether both have the same own members with equal values. Null counts as having none. */
  deepEqual(a: unknown, b: unknown): boolean {
    return isEqual(a, b, true);
  },

  /** As `deepEqual`, but members that only the second has are ignored. */
  leftEqual(a: unknown, b: unknown): boolean {
    return isEqual(a, b, false);
  },
};

function extender(deep: Depth): Extend {
  return (...args: unknown[]): ReturnType<Extend> => {
    const depth = typeof args[0] === 'boolean' && args.shift() ? deep : 'shallow';
    const [target, ...sources] = args.length === 1 ? [ObjectUtils, args[0]] : args;
    const result = (Object(target) === target ? target : {}) as Members;

    for (const source of sources) {
      if (source !== null && source !== undefined) {
        mergeInto(result, source as Members, depth);
      }
    }
    return result;
  };
}

// biome-ignore lint/suspicious/noExplicitAny: records and lists, and all that they hold
function mergeInto(target: any, source: any, depth: Depth): unknown {
  for (const name of Object.keys(source)) {
    const value = source[name];

    if (value === undefined || value === target || isForbiddenName(name)) {
      continue;
    }
    if (typeof value !== 'object' || depth === 'shallow') {
      target[name] = value;
    } else if (depth === 'recordsAndLists' && Array.isArray(value)) {
      target[name] = mergeInto(Array.isArray(target[name]) ? target[name] : [], value, depth);
    } else if (TypeUtils.isPlainObject(value)) {
      target[name] = mergeInto(
        TypeUtils.isPlainObject(target[name]) ? target[name] : {},
        value,
        depth,
      );
    } else {
      target[name] = value;
    }
  }
  return target;
}

function clone<T>(value: T, byElement?: boolean): T {
  if (typeof value !== 'object' || value === null) {
    return value;
  }
  if (value instanceof Date) {
    return createDateInstance(value) as T;
  }
  if (byElement && Array.isArray(value)) {
    return value.map((element) => clone(element, true)) as T;
  }

  let copy = (Array.isArray(value) ? [] : {}) as Members;
  for (const name of Object.keys(value)) {
    const member = clone((value as Members)[name], byElement);

    if (name === '__proto__') {
      // an assignment would set the copy's prototype; a computed key makes a member like any other
      copy = Array.isArray(copy) ? copy : { ...copy, [name]: member };
    } else {
      copy[name] = member;
    }
  }
  return copy as T;
}

// biome-ignore lint/suspicious/noExplicitAny: records and lists, and all that they hold
function isEqual(a: any, b: any, bothWays: boolean): boolean {
  if (a === b || typeof a !== 'object' || typeof b !== 'object') {
    return a === b;
  }
  if (a instanceof Date || b instanceof Date) {
    return a instanceof Date && b instanceof Date && Object.is(a.getTime(), b.getTime());
  }

  const names = Object.keys(a ?? {});
  if (bothWays && names.length !== Object.keys(b ?? {}).length) {
    return false;
  }
  return names.every(
    (name) => b !== null && Object.hasOwn(b, name) && isEqual(a[name], b[name], bothWays),
  );
}

export default ObjectUtils;
