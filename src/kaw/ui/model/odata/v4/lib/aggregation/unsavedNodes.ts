/** Nodes that the service does not know yet stay in the tree when it is read again. */
import type { _AggregationCache } from '../_AggregationCache.ts';
import _Helper from '../_Helper.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import nodes from './nodes.ts';

const { IS_EXPANDED, IS_TRANSIENT } = clientAnnotations;

export interface UnsavedNode {
  node: Entity;
  /** Absent for a root. */
  parentPredicate?: string;
}

const unsavedNodes = {
  /** In the order in which they were created. */
  find(cache: _AggregationCache): UnsavedNode[] {
    const { aElements, unsavedNodes } = cache;
    const shown = aElements.flatMap((node: Entity, index): UnsavedNode[] => {
      if (!node[IS_TRANSIENT]) {
        return [];
      }
      const parentIndex = cache.getParentIndex(index) ?? -1;
      const parent: Entity | undefined = aElements[parentIndex];
      return [{ node, ...(parent && { parentPredicate: nodes.getPredicate(parent) }) }];
    });
    return [...unsavedNodes.filter(({ node }) => node[IS_TRANSIENT]), ...shown.reverse()];
  },

  /** One whose parent is not in view is saved all the same. Those that were created since stay in front. */
  bringBack({ aElements, unsavedNodes }: _AggregationCache): void {
    const newer = new Set(aElements.filter((row: Entity) => row[IS_TRANSIENT]));
    for (const { node, parentPredicate } of unsavedNodes.splice(0)) {
      const parent: Entity | undefined = aElements.$byPredicate![parentPredicate ?? ''];
      const parentIndex = parent ? aElements.indexOf(parent) : -1;
      const isHidden = !!parentPredicate && (parentIndex < 0 || !parent![IS_EXPANDED]);
      if (!node[IS_TRANSIENT] || isHidden) {
        continue;
      }
      let index = parentIndex + 1;
      while (newer.has(aElements[index])) {
        index += 1;
      }
      aElements.splice(index, 0, node);
      aElements.$count! += 1;
      aElements.$byPredicate![_Helper.getPrivateAnnotation(node, 'transientPredicate')] = node;
    }
  },
};
export default unsavedNodes;
