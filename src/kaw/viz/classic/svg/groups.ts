/** What a selection consists of: one group of nodes for each node that was searched. */
import type { DrawnElement } from '../../framework/common/svg/Selection.ts';

export interface Group<E extends DrawnElement = DrawnElement> {
  parent: Element | null;
  /** By position. One that has no node yet, or none any more, is left out of every operation. */
  nodes: (E | undefined)[];
}

/**
 * Called on the node, which is also the last argument, with its datum, its position in its group and
 * that of the group in the whole selection.
 */
export type Callback<E, D, Result> = (
  this: E,
  datum: D,
  index: number,
  group: number,
  node: E,
) => Result;

/** A value for all nodes, or a function that gives each its own. */
export type Given<E, D, V> = V | Callback<E, D, V>;
