import _merge from './_merge.ts';

/**
 * Merges the sources deeply into the target, later ones winning, and answers the target. Records are
 * merged member by member, lists element by element; the sources are copied and never shared.
 */
function merge<T extends object, S extends unknown[]>(target: T, ...sources: S): Merged<T, S> {
  return _merge(true, false, target, sources);
}

/** The target with the members of all sources. */
export type Merged<T, S extends unknown[]> = S extends [infer First, ...infer Rest]
  ? Merged<First extends object ? T & First : T, Rest>
  : T;

export default merge;
