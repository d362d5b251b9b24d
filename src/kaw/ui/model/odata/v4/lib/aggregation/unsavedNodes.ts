/** Nodes that the service does not know yet stay in the tree when it is read again. */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import _Helper from '../_Helper.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import flatList from './flatList.ts';
import nodes from './nodes.ts';

const { IS_EXPANDED, IS_TRANSIENT, LEVEL } = clientAnnotations;

export interface UnsavedNode {
  node: Entity;
  /** Absent for a root. The parent can be unsaved itself. */
  parentPredicate?: string;
}

const unsavedNodes = {
  /** What is read may have nodes whose creation has not been answered yet, and these must not stand there twice. */
  afterCreations<Result>(
    cache: _AggregationCache,
    loading: SyncPromise<Result>,
  ): SyncPromise<Result> {
    return loading.then((result) => {
      const markers = cache.unsavedNodes.map(({ node }) =>
        _Helper.getPrivateAnnotation<unknown>(node, 'transient'),
      );
      return SyncPromise.all(markers.filter(SyncPromise.isThenable)).then(() => result);
    });
  },

  /**
   * Parents before their children, and siblings in the order in which they were created. With the flag also those that
   * have been saved by now.
   */
  find(cache: _AggregationCache, alsoSaved = false): UnsavedNode[] {
    const { aElements, unsavedNodes } = cache;
    const isMeant = (node: Entity) => node[IS_TRANSIENT] || (alsoSaved && IS_TRANSIENT in node);
    const shown = aElements.flatMap((node: Entity, index): UnsavedNode[] => {
      if (!isMeant(node)) {
        return [];
      }
      const parentIndex = cache.getParentIndex(index) ?? -1;
      const parent: Entity | undefined = aElements[parentIndex];
      return [{ node, ...(parent && { parentPredicate: nodes.getCurrentPredicate(parent) }) }];
    });
    const hidden = alsoSaved ? [] : findHidden(aElements, isMeant);
    const found = [
      ...unsavedNodes.filter(({ node }) => isMeant(node)),
      ...hidden.reverse(),
      ...shown.reverse(),
    ];
    return [...new Map(found.map((each) => [each.node, each])).values()].sort(
      (a, b) => a.node[LEVEL] - b.node[LEVEL],
    );
  },

  /** Whether some wait for the node to be in view, open. */
  hasBelow({ unsavedNodes }: _AggregationCache, node: Entity): boolean {
    const predicate = nodes.getCurrentPredicate(node);
    return unsavedNodes.some(({ parentPredicate }) => parentPredicate === predicate);
  },

  /**
   * One whose parent is not in view is saved all the same, and comes when that is there as the tree is read next. Those
   * that were created since stay in front. What has been read has those that are saved by now, unless the flag says
   * otherwise.
   */
  bringBack(cache: _AggregationCache, alsoSaved = false): void {
    const { aElements, unsavedNodes } = cache;
    // where the tree has gone back to its former rows, those that come back are the newer ones
    const newer = new Set(alsoSaved ? [] : aElements.filter((row: Entity) => row[IS_TRANSIENT]));
    for (const { node, parentPredicate } of unsavedNodes.splice(0)) {
      const parent: Entity | undefined =
        aElements.$byPredicate![cache.withKeys(parentPredicate ?? '')];
      const parentIndex = parent ? aElements.indexOf(parent) : -1;
      const isHidden = !!parentPredicate && (parentIndex < 0 || parent![IS_EXPANDED] === false);
      if (isHidden && node[IS_TRANSIENT]) {
        unsavedNodes.push({ node, parentPredicate });
      }
      if ((!node[IS_TRANSIENT] && !alsoSaved) || isHidden) {
        continue;
      }
      if (parent) {
        // the service knows of no other child
        parent[IS_EXPANDED] = true;
      }
      const level: number = parent ? parent[LEVEL] + 1 : 1;
      let index = parentIndex + 1;
      while (newer.has(aElements[index]) && aElements[index][LEVEL] >= level) {
        index += 1;
      }
      node[LEVEL] = level;
      aElements.splice(index, 0, node);
      flatList.changeCount(cache, 1);
      aElements.$byPredicate![_Helper.getPrivateAnnotation(node, 'transientPredicate')] = node;
      aElements.$byPredicate![nodes.getCurrentPredicate(node)] = node;
    }
  },
};
export default unsavedNodes;

/**
 * Those below closed nodes. A parent is the last row before them with a lower level, or the closed node where that has
 * moved since.
 */
function findHidden(rows: Entity[], isMeant: (node: Entity) => boolean): UnsavedNode[] {
  return rows.flatMap((row) => {
    const below = nodes.listHidden([row], false);
    const family = [row, ...below];
    const own = below.filter(isMeant).map((node): UnsavedNode => {
      const older = family.slice(0, family.indexOf(node));
      const parent = older.findLast((each) => each[LEVEL] < node[LEVEL]) ?? row;
      return { node, parentPredicate: nodes.getCurrentPredicate(parent) };
    });
    return [...own, ...findHidden(below, isMeant)];
  });
}
