/** Finds the parent and the siblings of a node: in what is shown if that tells, else by a small request. */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions } from '../queryOptions.ts';
import flatList from './flatList.ts';
import nodes from './nodes.ts';

/**
 * Answers where the parent or a sibling of a node stands, as an index in the flat list. The get
 * methods work on the rows at hand and return undefined where unread rows leave the answer open;
 * the fetch and request methods then ask the service for a single node. Such a node is put in
 * place of its placeholder if there is one, so that the result is an index like any other. Level 0
 * marks a row whose level is unknown, and -1 says that there is no such node in the list.
 */
const { IS_TRANSIENT, LEVEL } = clientAnnotations;

const relatives = {
  // Descendants follow their ancestor directly: a node at index 3 with 4 rows below it has 4 to 7.
  // A placeholder of level 0 is ancestor of nothing.
  isAncestorOf(cache: _AggregationCache, ancestor: number, descendant: number): boolean {
    const { aElements } = cache;
    const node: Entity = aElements[ancestor];
    return (
      descendant > ancestor &&
      node[LEVEL] > 0 &&
      descendant <= ancestor + cache.countDescendants(node, ancestor)
    );
  },

  /** -1 for a root, nothing where rows hide the parent that have not been read. */
  getParentIndex(cache: _AggregationCache, index: number): number | undefined {
    const { aElements } = cache;
    const level: number = aElements[index][LEVEL];
    let isOpen = false;
    if (level === 1) {
      return -1;
    }
    // Walks up to the nearest row of a lower level. If unread rows were passed, it is the parent
    // only if its descendants reach as far as the index, because the real parent could be among
    // the unread ones. A level lower by two or more shows that the parent is still hidden.
    for (let next = index; next >= 0; next--) {
      const row: Entity = aElements[next];
      if (row[LEVEL] === 0) {
        isOpen = true;
      } else if (row[LEVEL] < level) {
        const isParent = row[LEVEL] === level - 1 && (!isOpen || cache.isAncestorOf(next, index));
        return isParent ? next : undefined;
      }
    }
    return undefined;
  },

  /** Siblings that stand together share the request. */
  fetchParentIndex(
    cache: _AggregationCache,
    index: number,
    groupLock: _GroupLock,
  ): SyncPromise<number> {
    const { aElements } = cache;
    // Goes up to the nearest unread row and takes the topmost row of the same level as key for the
    // shared request. This relies on getParentIndex having found nothing: with a row of a lower
    // level in between, the two could have different parents.
    let first: Entity = aElements[index];
    for (let next = index - 1; next >= 0 && aElements[next][LEVEL] !== 0; next--) {
      if (aElements[next][LEVEL] === first[LEVEL]) {
        first = aElements[next];
      }
    }

    const known = _Helper.getPrivateAnnotation<SyncPromise<number> | undefined>(
      first,
      'parentIndexPromise',
    );
    if (known) {
      groupLock.unlock();
      return known;
    }
    const promise = requestParent(cache, first, groupLock).finally(() => {
      _Helper.deletePrivateAnnotation(first, 'parentIndexPromise');
    });
    // A promise already settled may have run its cleanup above, and storing it now would leave it
    // on the node for good.
    if (promise.isPending()) {
      _Helper.setPrivateAnnotation(first, 'parentIndexPromise', promise);
    }
    return promise;
  },

  /** -1 where there is none, nothing where only the service can tell. */
  getSiblingIndex(
    cache: _AggregationCache,
    index: number,
    offset: 1 | -1,
    acceptsPlaceholder = false,
  ): number | undefined {
    const node: Entity = cache.aElements[index];
    const parent = nodes.getParentCache(node);
    // Decides what a rank means here: the position among siblings, or the position in a whole
    // tree, where a neighbour can belong to any level.
    const hasPositions = holdsSiblings(cache, parent);
    let rank: number | undefined = nodes.getRank(node)!;

    // Runs again for siblings that the client has created, going on from the rank of the one just
    // skipped.
    for (;;) {
      rank =
        offset < 0 ? findPrevious(parent, rank, hasPositions) : findNext(cache, parent, rank, node);
      // Undefined and -1 are handed on as they are: the first leaves it to the service, the second
      // is final.
      if (rank === undefined || rank < 0) {
        return rank;
      }
      const siblingIndex = flatList.findIndex(cache, rank, parent);
      const sibling: Entity | undefined = cache.aElements[siblingIndex];
      if (!sibling) {
        return -1;
      }
      // An unread row is surely a sibling only where ranks count siblings, and even then the
      // caller must be able to deal with a placeholder.
      if (nodes.isPlaceholder(sibling) && !(hasPositions && acceptsPlaceholder)) {
        return undefined;
      }
      if (!(IS_TRANSIENT in sibling)) {
        return siblingIndex;
      }
    }
  },

  requestSiblingIndex(
    cache: _AggregationCache,
    index: number,
    offset: 1 | -1,
    groupLock: _GroupLock,
    start = index,
  ): SyncPromise<number> {
    // A different start means that a created sibling has been skipped, so the search by rank goes
    // on from there without looking at the rows at hand again.
    const known =
      start === index ? relatives.getSiblingIndex(cache, index, offset, true) : undefined;
    if (known !== undefined) {
      groupLock.unlock();
      return SyncPromise.resolve(known);
    }

    const { oAggregation, oFirstLevel } = cache;
    const node: Entity = cache.aElements[index];
    const { $LimitedRank: rankPath = '', $DistanceFromRoot: distancePath } = oAggregation;
    const { $count, ...options } = oFirstLevel.mQueryOptions;
    const comparison = offset > 0 ? 'gt' : 'lt';
    // LEVEL starts at 1 and the distance from the root at 0, so for a node of level 3 "lt 3"
    // admits the levels 1 to 3. The nearest hit is thus a sibling or a node further up, which
    // shows that no sibling is left on that side.
    options.$filter = `${rankPath} ${comparison} ${nodes.getRank(cache.aElements[start])} and ${distancePath} lt ${node[LEVEL]}`;
    // Backwards the nearest node is the one with the highest rank, so $top = 1 needs the
    // descending order.
    if (offset < 0) {
      options.$orderby = `${rankPath} desc`;
    }
    // takePosition needs the rank, which the list itself may not select.
    options.$select = [...(options.$select ?? []), rankPath];
    options.$top = 1;

    return cache.get(options, groupLock).then(({ value: [sibling] }) => {
      checkSameTree(cache, oFirstLevel);
      if (!sibling) {
        return -1;
      }
      const predicate = _Helper.getKeyPredicate(sibling, cache.sMetaPath, cache.getTypes())!;
      const rank = cache.takePosition(sibling, predicate);
      const siblingIndex = flatList.findIndex(cache, rank);
      // The node is put in even if it proves to be no sibling, since it has been read anyway.
      if (siblingIndex >= 0 && nodes.isPlaceholder(cache.aElements[siblingIndex])) {
        flatList.insertNode(cache, sibling, rank, siblingIndex);
      }
      if (sibling[LEVEL] !== node[LEVEL]) {
        return -1;
      }
      // one that the client has created is not where the service has it
      return IS_TRANSIENT in (cache.aElements[siblingIndex] ?? {})
        ? relatives.requestSiblingIndex(
            cache,
            index,
            offset,
            cache.oRequestor.getUnlockedAutoCopy(groupLock),
            siblingIndex,
          )
        : siblingIndex;
    });
  },

  /** Behind the nodes that the client has created: the index, whether it is not read yet, and its level. */
  get1stInPlaceChildIndex(
    { aElements }: _AggregationCache,
    parentIndex: number,
  ): [index: number, isPlaceholder?: boolean, level?: number] {
    // A parent index of -1 stands for the root level, so the search starts at index 0 with level
    // 1.
    const level = parentIndex < 0 ? 1 : aElements[parentIndex][LEVEL] + 1;
    let index = parentIndex + 1;
    // Skips created nodes and everything deeper than a child, such as what is below them. With the
    // parent at 4 on level 2, a created node at 5, a row of level 4 at 6 and one of level 3 at 7,
    // the result is 7.
    while (
      index < aElements.length &&
      (IS_TRANSIENT in aElements[index] || aElements[index][LEVEL] > level)
    ) {
      index += 1;
    }
    const child: Entity | undefined = aElements[index];
    // Level 0 is accepted as an unread child. A lower level or the end of the list means that
    // there is none.
    return child && (child[LEVEL] === level || child[LEVEL] === 0)
      ? [index, !!nodes.isPlaceholder(child), level]
      : [-1];
  },
};
export default relatives;

/** Where the tree has been read again meanwhile, places mean something else. */
function checkSameTree(cache: _AggregationCache, firstLevel: CollectionCache): void {
  if (cache.oFirstLevel !== firstLevel) {
    throw _Helper.createCanceledError('The tree has been read again');
  }
}

/** Whether the ranks of the cache count siblings, and not all nodes of a tree. */
function holdsSiblings(cache: _AggregationCache, parent: CollectionCache): boolean {
  const { $ExpandLevels, expandTo = 1 } = cache.oAggregation;
  // Caches of single nodes hold just their children. The first level does so only if nothing but
  // the roots is expanded into it.
  return parent !== cache.oFirstLevel || (expandTo === 1 && !$ExpandLevels);
}

function findPrevious(
  parent: CollectionCache,
  rank: number,
  hasPositions: boolean,
): number | undefined {
  // Rank 0 gives -1, so the first sibling has none before it. In a tree the rows are searched for
  // the level, which can end in undefined at an unread one.
  return hasPositions
    ? Math.max(rank - 1, -1)
    : nodes.findPreviousSiblingIndex(serverRows(parent), rank);
}

function findNext(
  cache: _AggregationCache,
  parent: CollectionCache,
  rank: number,
  node: Entity,
): number {
  const rows = serverRows(parent);
  const current = cache.aElements[flatList.findIndex(cache, rank, parent)];
  // Jumps over the whole subtree: rank 4 with 3 nodes below leads to 8.
  const next = rank + 1 + nodes.countBelow(current);
  const count = parent.iLimit;
  const row = rows[next];
  // A row of a lower level ends the siblings. An unread one cannot be judged here, so its rank is
  // returned and the caller looks at what stands there.
  return next >= count || (row && !SyncPromise.isThenable(row) && row[LEVEL] < node[LEVEL])
    ? -1
    : next;
}

/** By rank. */
function serverRows({ aElements }: CollectionCache): (Entity | undefined)[] {
  // Cutting off the created rows makes index and rank the same; rows still being read become
  // undefined.
  return aElements
    .slice(aElements.$created)
    .map((row) => (SyncPromise.isThenable(row) ? undefined : row));
}

/**
 * The node must not be a root, as the answer is expected to contain a parent.
 */
function requestParent(
  cache: _AggregationCache,
  node: Entity,
  groupLock: _GroupLock,
): SyncPromise<number> {
  const { aElements, mQueryOptions, oAggregation, oFirstLevel } = cache;
  const { $path = '', hierarchyQualifier, $NodeProperty } = oAggregation;
  const filter = `filter(${cache.getKeyFilter(node)})`;
  // The last argument limits the ancestors to a distance of 1, which leaves the direct parent.
  const options: QueryOptions = {
    ...mQueryOptions,
    $apply: `ancestors($root${$path},${hierarchyQualifier},${$NodeProperty},${filter},1)`,
  };
  delete options.$count;

  return cache.get(options, groupLock).then(({ value: [parent] }) => {
    const predicate = _Helper.getKeyPredicate(parent!, cache.sMetaPath, cache.getTypes())!;
    const known: Entity | undefined = aElements.$byPredicate?.[predicate];
    // A parent that is known with its rank needs no further requests, and its present index is the
    // answer.
    if (known && !SyncPromise.isThenable(known) && nodes.getRank(known) !== undefined) {
      return aElements.indexOf(known);
    }

    const { $DistanceFromRoot, $DrillState, $LimitedDescendantCount } = oAggregation;
    const paths = [$DistanceFromRoot, $DrillState, $LimitedDescendantCount, $NodeProperty];
    _Helper.setPrivateAnnotation(parent!, 'parent', oFirstLevel);
    // Rank and tree properties are requested side by side, and both must be there before the node
    // can take its place.
    return SyncPromise.all([
      cache.requestRank(parent!, groupLock),
      cache.requestProperties(
        parent!,
        paths.filter((path) => path !== undefined),
        groupLock,
        true,
      ),
    ]).then(([rank]) => {
      // Has to come before the rank is used, since that rank counts in the first level the request
      // began with.
      checkSameTree(cache, oFirstLevel);
      const index = flatList.findIndex(cache, rank);
      cache.takePosition(parent!, predicate);
      if (index >= 0 && nodes.isPlaceholder(aElements[index])) {
        flatList.insertNode(cache, parent!, rank, index);
      }
      return index;
    });
  });
}
