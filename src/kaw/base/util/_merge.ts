import isForbiddenName from './isForbiddenName.ts';
import isPlainObject from './isPlainObject.ts';

/**
 * Copies the members of the sources onto the target, later ones winning, and answers the target.
 * Deep: records are merged member by member and lists element by element; the result shares none of
 * them with the sources. Members that reach a shared prototype are skipped.
 */
// biome-ignore lint/suspicious/noExplicitAny: records and lists of any members
function _merge(deep: boolean, skipAbsent: boolean, target: any, sources: readonly unknown[]): any {
  // biome-ignore lint/suspicious/noExplicitAny: records and lists of any members
  for (const source of sources as any[]) {
    for (const name in source) {
      const value = source[name];

      if (isForbiddenName(name) || value === target || (skipAbsent && value === undefined)) {
        continue;
      }
      if (deep && Array.isArray(value)) {
        const list = Array.isArray(target[name]) ? target[name] : [];
        target[name] = _merge(deep, skipAbsent, list, [value]);
      } else if (deep && isPlainObject(value)) {
        const record = isPlainObject(target[name]) ? target[name] : {};
        target[name] = _merge(deep, skipAbsent, record, [value]);
      } else {
        target[name] = value;
      }
    }
  }
  return target;
}

export default _merge;
