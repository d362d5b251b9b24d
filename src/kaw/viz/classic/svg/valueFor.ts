import type { Callback, Given } from './groups.ts';

/** The value of a node, whether all share it or a function gives each its own. */
function valueFor<E, D, V>(
  given: Given<E, D, V>,
  datum: D,
  index: number,
  group: number,
  node: E,
): V {
  return typeof given === 'function'
    ? (given as Callback<E, D, V>).call(node, datum, index, group, node)
    : given;
}

export default valueFor;
