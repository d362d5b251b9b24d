import Log from '../Log.ts';

/**
 * Whether two values have the same structure and the same contents. With `contains`, the second may
 * have more members and elements than the first. Beyond the maximum depth values count as unequal.
 */
function deepEqual(
  a: unknown,
  b: unknown,
  maxDepth?: number | boolean,
  contains?: boolean,
): boolean {
  return typeof maxDepth === 'boolean'
    ? compare(a, b, 0, 10, maxDepth)
    : compare(a, b, 0, maxDepth || 10, !!contains);
}

// biome-ignore lint/suspicious/noExplicitAny: values of any kind are compared
function compare(a: any, b: any, depth: number, maxDepth: number, contains: boolean): boolean {
  if (depth > maxDepth) {
    Log.warning(
      `deepEqual comparison exceeded maximum recursion depth of ${maxDepth}. Treating values as unequal`,
    );
    return false;
  }
  if (a === b || (Number.isNaN(a) && Number.isNaN(b))) {
    return true;
  }
  if (!a || !b || typeof a !== 'object' || typeof b !== 'object') {
    return false;
  }

  if (Array.isArray(a) && Array.isArray(b)) {
    return compareLists(a, b, depth, maxDepth, contains);
  }
  if (a.constructor !== b.constructor) {
    return false;
  }
  if (a instanceof Date) {
    return a.getTime() === b.getTime();
  }
  if (typeof a.isEqualNode === 'function') {
    return a.isEqualNode(b);
  }

  if (!contains && Object.keys(a).length !== Object.keys(b).length) {
    return false;
  }
  for (const name in a) {
    if (!(name in b) || !compare(a[name], b[name], depth + 1, maxDepth, contains)) {
      return false;
    }
  }
  return true;
}

function compareLists(
  a: unknown[],
  b: unknown[],
  depth: number,
  maxDepth: number,
  contains: boolean,
): boolean {
  if (contains ? a.length > b.length : a.length !== b.length) {
    return false;
  }
  // elements that are left out count as undefined
  for (let index = 0; index < a.length; index++) {
    if (!compare(a[index], b[index], depth + 1, maxDepth, contains)) {
      return false;
    }
  }
  return true;
}

export default deepEqual;
