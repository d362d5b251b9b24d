/**
 * Nodes that the client has created stand at the top of their parent's children, also when the tree is read again:
 * then they are read apart, and taken from where the service has them.
 */
import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import expansion from './expansion.ts';
import flatList from './flatList.ts';
import hierarchyQueries from './hierarchyQueries.ts';
import nodes from './nodes.ts';

const { IS_EXPANDED, IS_TRANSIENT } = clientAnnotations;

interface Page {
  value: Entity[];
}

/**
 * The answers to request go to handle in the same order, places first. Handle fills nodes into the
 * list, forgets those that were not found, and then has move put the rest below their parents.
 */
const outOfPlace = {
  /** First the request for the places of all nodes and their parents, then one for the nodes of each parent. */
  request(cache: _AggregationCache, groupLock: _GroupLock): SyncPromise<Page>[] {
    // Without groups handle receives no ranks and returns at once.
    const groups = cache.oTreeState.getOutOfPlaceGroupedByParent();
    if (groups.length === 0) {
      return [];
    }
    const { mQueryOptions, oAggregation, oFirstLevel } = cache;
    return [
      hierarchyQueries.getQueryOptionsForOutOfPlaceNodesRank(
        groups,
        oAggregation,
        oFirstLevel.mQueryOptions,
      ),
      ...groups.map((group) =>
        hierarchyQueries.getQueryOptionsForOutOfPlaceNodesData(group, oAggregation, mQueryOptions),
      ),
    ].map((options) => cache.get(options, groupLock.getUnlockedCopy()));
  },

  handle(cache: _AggregationCache, [ranks, ...pages]: Page[]): void {
    if (!ranks) {
      return;
    }
    const { aElements, oTreeState } = cache;
    const { $DrillState, $LimitedRank } = cache.oAggregation;
    const read = (row: Entity, path = '') => _Helper.drillDown(row, path);
    // Holds nodes and parents alike, as both were asked for in the one request.
    const rankRows = new Map(
      ranks.value.map((row) => [
        _Helper.getKeyPredicate(row, cache.sMetaPath, cache.getTypes()),
        row,
      ]),
    );
    // Starts with all known predicates and loses each one that a page contains. What remains was
    // not found by the service.
    const gone = new Set(oTreeState.getOutOfPlacePredicates());

    for (const node of pages.flatMap(({ value }) => value)) {
      const predicate = _Helper.getKeyPredicate(node, cache.sMetaPath, cache.getTypes())!;
      const rankRow = rankRows.get(predicate);
      const { parentPredicate } = oTreeState.getOutOfPlace(predicate) ?? {};
      const parent = rankRows.get(parentPredicate);
      gone.delete(predicate);
      // A parent that is missing from the answer or collapsed hides the node; a root has no parent
      // that could hide it.
      const isHidden = parentPredicate && (!parent || read(parent, $DrillState) === 'collapsed');
      // The index by predicate can also know nodes that are not in the list at present, hence the
      // check of the list itself.
      const isShown = aElements.includes(aElements.$byPredicate?.[predicate]);
      if (!isShown && !isHidden && rankRow) {
        const index = flatList.findIndex(cache, Number.parseInt(read(rankRow, $LimitedRank), 10));
        // the page can be newer than the places
        if (nodes.isPlaceholder(aElements[index] ?? {})) {
          // The merge has to come first: takePosition reads the rank from the node and removes it,
          // and the page was requested without rank and drill state.
          _Helper.merge(node, rankRow);
          flatList.insertNode(cache, node, cache.takePosition(node, predicate), index);
        }
      }
    }

    // This must precede the grouping below, so that nodes no longer found are not moved.
    for (const predicate of gone) {
      oTreeState.deleteOutOfPlace(predicate);
    }
    for (const { parentPredicate, nodePredicates } of oTreeState.getOutOfPlaceGroupedByParent()) {
      const parent = parentPredicate && rankRows.get(parentPredicate);
      const known = aElements.$byPredicate?.[parentPredicate ?? ''];
      // The rank that a row in the list already has takes precedence over the one just read.
      const parentRank = parent
        ? (nodes.getRank(known ?? {}) ?? Number.parseInt(read(parent, $LimitedRank), 10))
        : undefined;
      // A group whose parent was not found is skipped, while roots have no parent rank and go to
      // the top of the list.
      if (parent || !parentPredicate) {
        outOfPlace.move(cache, parentRank, nodePredicates);
      }
    }
  },

  /** The last one comes first. */
  move(cache: _AggregationCache, parentRank: number | undefined, predicates: string[]): void {
    const { aElements } = cache;
    for (const predicate of predicates) {
      const node: Entity | undefined = aElements.$byPredicate?.[predicate];
      // A node that is not in the list, for example below a collapsed parent, has nothing to move.
      if (!node || !aElements.includes(node)) {
        continue;
      }
      const isExpanded = node[IS_EXPANDED];
      // Collapsing first takes the descendants out with the node, as the splice below moves a
      // single row. They return when it is expanded again at its new place.
      if (isExpanded) {
        expansion.collapse(cache, predicate);
      }
      aElements.splice(aElements.indexOf(node), 1);
      // Looked up after the node has been removed, since that can shift the parent: with the node
      // at 2 and the parent at 5, the parent is now at 4. For roots, -1 leads to index 0.
      const parentIndex = parentRank === undefined ? -1 : flatList.findIndex(cache, parentRank);
      let index = parentIndex + 1;
      // With the parent at 3 and a transient row at 4, the node goes to 5. The next predicate also
      // goes to 5 and pushes it down, because a moved node is marked false and does not stop the
      // search.
      while (aElements[index]?.[IS_TRANSIENT]) {
        // newer ones, which the service does not know yet
        index += 1;
      }
      aElements.splice(index, 0, node);
      // False rather than absent: beforeOverwritePlaceholder tests whether the annotation exists
      // and passes it on to a row that is read again.
      node[IS_TRANSIENT] = false;
      if (isExpanded) {
        expansion.expand(cache, _GroupLock.$cached, predicate);
      }
    }
  },
};
export default outOfPlace;
