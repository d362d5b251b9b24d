import _merge from './_merge.ts';
import type { Merged } from './merge.ts';

/**
 * Copies the members of the sources onto the target, one level deep and later ones winning, and
 * answers the target. A member whose value is undefined leaves the target as it is.
 */
function extend<T extends object, S extends unknown[]>(target: T, ...sources: S): Merged<T, S> {
  return _merge(false, true, target, sources);
}

export default extend;
