import isPlainObject from './isPlainObject.ts';

/**
 * A copy that shares no list, plain record or date with its source; other values, class instances
 * among them, are taken over as they are. Throws for a structure that is nested more deeply than the
 * given number of levels, as cyclic ones are.
 */
function deepClone<T>(source: T, maxDepth?: number): T {
  return clone(source, 0, maxDepth || 10) as T;
}

function clone(source: unknown, depth: number, maxDepth: number): unknown {
  if (depth > maxDepth) {
    throw new TypeError(
      `The structure depth of the source exceeds the maximum depth (${maxDepth})`,
    );
  }
  if (Array.isArray(source)) {
    return source.map((element) => clone(element, depth + 1, maxDepth));
  }
  if (source instanceof Date) {
    // dates that know a time zone or a calendar copy themselves
    const { clone: own } = source as { clone?: () => Date };
    return own ? own.call(source) : new Date(source.getTime());
  }
  if (!isPlainObject(source)) {
    return source;
  }

  const copy: Record<string, unknown> = {};
  for (const name of Object.keys(source)) {
    if (name !== '__proto__') {
      copy[name] = clone(source[name], depth + 1, maxDepth);
    }
  }
  return copy;
}

export default deepClone;
