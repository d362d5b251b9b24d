/** Opens and closes groups and nodes. What a collapse takes out comes back as it was. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity, EntityList } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import flatList from './flatList.ts';
import hierarchyQueries from './hierarchyQueries.ts';
import nodes, { type Spliced } from './nodes.ts';
import unsavedNodes from './unsavedNodes.ts';

const { IS_EXPANDED, IS_TRANSIENT, LEVEL } = clientAnnotations;

const expansion = {
  /**
   * Answers how many rows have come below the node, or -1 when only reading the whole tree again can show them. Where
   * they do not come, `onGiveUp` hears how many have left that were created there meanwhile.
   */
  expand(
    cache: _AggregationCache,
    groupLock: _GroupLock,
    path: string,
    levels = 1,
    onDataRequested?: () => void,
    onGiveUp?: (count: number) => void,
  ): SyncPromise<number> {
    const { oAggregation, oTreeState } = cache;
    const node: Entity = cache.getValue(path);
    const spliced = _Helper.getPrivateAnnotation<Spliced | undefined>(node, 'spliced');
    const isHierarchy = !!oAggregation.hierarchyQualifier;
    const isKnown = !!spliced?.length && !spliced.$stale;

    // the service knows nothing below a node that is not saved yet
    if (levels > 1 && !node[IS_TRANSIENT]) {
      return expansion
        .validateAndDeleteExpandInfo(cache, groupLock, node)
        .then(() => {
          oTreeState.expand(node, levels);
          return -1;
        })
        .finally(() => groupLock.unlock());
    }
    const needsTree = () =>
      !!spliced || cache.holdsBelow(node) || unsavedNodes.hasBelow(cache, node);
    if (isHierarchy && !isKnown && needsTree()) {
      groupLock.unlock();
      oTreeState.expand(node, levels);
      return SyncPromise.resolve(-1);
    }

    if (isHierarchy) {
      oTreeState.expand(node);
    }
    cache.updateNode(node, nodes.getOrCreateExpandedObject(oAggregation, node));
    if (isKnown) {
      groupLock.unlock();
      _Helper.deletePrivateAnnotation(node, 'spliced');
      return SyncPromise.resolve(bringBack(cache, node, spliced));
    }

    let below = _Helper.getPrivateAnnotation<CollectionCache | undefined>(node, 'cache');
    if (!below) {
      below = cache.createGroupLevelCache(node);
      _Helper.setPrivateAnnotation(node, 'cache', below);
    }
    const attempt = {};
    _Helper.setPrivateAnnotation(node, 'expanding', attempt);
    const isLatest = () => _Helper.getPrivateAnnotation(node, 'expanding') === attempt;
    const isWanted = () => isLatest() && cache.aElements.includes(node);
    const giveUp = () => {
      const count = expansion.collapse(cache, nodes.getPredicate(node));
      onGiveUp?.(count);
    };
    return below
      .read(0, cache.iReadLength, 0, groupLock, onDataRequested)
      .then(({ value }) => {
        if (!isWanted()) {
          if (isLatest()) {
            // a node above has been closed, and brings them along when it opens
            _Helper.setPrivateAnnotation(node, 'readBelow', value);
          }
          return 0;
        }
        if (isHierarchy && value.some((row) => isElsewhere(cache, row, below))) {
          // somebody has moved it since the tree was read
          giveUp();
          oTreeState.expand(node);
          return -1;
        }
        const count = insertChildren(cache, node, below, value);
        _Helper.deletePrivateAnnotation(node, 'expanding');
        return count;
      })
      .catch((error) => {
        if (isWanted()) {
          giveUp();
        } else if (isLatest()) {
          _Helper.deletePrivateAnnotation(node, 'expanding');
          cache.updateNode(node, nodes.getCollapsedObject(node), true);
          oTreeState.collapse(node);
        }
        throw error;
      });
  },

  /** With a lock also all nodes below are collapsed. Answers how many rows have left. */
  collapse(
    cache: _AggregationCache,
    path: string,
    groupLock?: _GroupLock,
    isSilent?: boolean,
    isNested?: boolean,
  ): number {
    const { aElements, bUnifiedCache, oAggregation, oTreeState } = cache;
    const node: Entity = cache.getValue(path);
    const index = aElements.indexOf(node);
    const collapsed = nodes.getCollapsedObject(node);
    cache.updateNode(node, collapsed, isSilent);
    if (oAggregation.hierarchyQualifier) {
      oTreeState.collapse(node, !!groupLock, isNested);
    }
    // then only what was created meanwhile is there, and the node's own cache has that
    const isBeingRead = _Helper.hasPrivateAnnotation(node, 'expanding');
    _Helper.deletePrivateAnnotation(node, 'expanding');

    const hasTotalBelow =
      !isBeingRead &&
      oAggregation.subtotalsAtBottomOnly !== undefined &&
      Object.keys(collapsed).length > 1;
    const count = expansion.countDescendants(cache, node, index) + (hasTotalBelow ? 1 : 0);
    let remaining = count;
    for (let next = index + 1; next <= index + remaining; next++) {
      const row: Entity = aElements[next];
      if (nodes.isPlaceholder(row)) {
        continue;
      }
      if (groupLock && row[IS_EXPANDED]) {
        const predicate = nodes.getCurrentPredicate(row);
        remaining -= expansion.collapse(cache, predicate, groupLock, isSilent, true);
      } else if (groupLock) {
        oTreeState.deleteExpandInfo(row);
      }
      if (!cache.isSelectionDifferent(row)) {
        forget(aElements, row);
      }
    }

    const rows: Spliced = aElements.splice(index + 1, remaining);
    flatList.changeCount(cache, -remaining);
    const { expandTo = 1 } = oAggregation;
    // then the tree is read again for the node, and needs only what the user has made there
    const isReadAgain =
      !!groupLock && !node[IS_TRANSIENT] && (bUnifiedCache || node[LEVEL] < expandTo);
    const kept: Spliced = isReadAgain ? rows.filter((row) => hasUnsaved(cache, row)) : rows;
    if (!isBeingRead && (!isReadAgain || kept.length > 0)) {
      kept.$level = node[LEVEL];
      kept.$rank = nodes.getRank(node);
      kept.$stale = isReadAgain;
      _Helper.setPrivateAnnotation(node, 'spliced', kept);
    }
    if (groupLock && !isNested && !node[IS_TRANSIENT]) {
      expansion.validateAndDeleteExpandInfo(cache, groupLock, node).caught();
    }
    return count;
  },

  /**
   * Rows of unknown level may belong to the next node. The service has said how many rows of the first level lie below
   * a node, so that these are the end of it; rows that were added since do not count there.
   */
  countDescendants(cache: _AggregationCache, node: Entity, index: number): number {
    const { aElements, bUnifiedCache, oAggregation } = cache;
    const limit = bUnifiedCache ? Number.POSITIVE_INFINITY : (oAggregation.expandTo ?? 0);
    let budget = nodes.countBelow(node);
    let next = index + 1;

    for (; next < aElements.length; next++) {
      const row: Entity = aElements[next];
      const level: number = row[LEVEL];
      const isOpen = level === 0 && !!nodes.isPlaceholder(row);
      if (!isOpen && level <= node[LEVEL]) {
        break;
      }
      if (level <= limit && nodes.getRank(row) !== undefined) {
        if (budget === 0) {
          break;
        }
        budget -= 1 + (row[IS_EXPANDED] === false ? nodes.countBelow(row) : 0);
      }
    }
    return next - index - 1;
  },

  /**
   * What is remembered of the nodes below one that is collapsed does not hold any more, also where the client does
   * not see them.
   */
  validateAndDeleteExpandInfo(
    cache: _AggregationCache,
    groupLock: _GroupLock,
    node: Entity,
  ): SyncPromise<void> {
    const { aElements, mQueryOptions, oAggregation, oTreeState } = cache;
    const filters = oTreeState.getExpandFilters(
      (predicate) => !aElements.includes(aElements.$byPredicate?.[predicate]),
    );
    if (filters.length === 0) {
      return SyncPromise.resolve();
    }

    const { $count, $expand, $orderby, ...options } = mQueryOptions;
    options.$$filterBeforeAggregate = cache.getKeyFilter(node);
    const request = hierarchyQueries.buildApply4Hierarchy(oAggregation, options, true);
    request.$filter = filters.sort().join(' or ');
    request.$select = [];
    _Helper.selectKeyProperties(request, cache.getTypes()[cache.sMetaPath]);
    request.$top = filters.length;
    return cache.get(request, cache.oRequestor.getUnlockedAutoCopy(groupLock)).then(({ value }) => {
      for (const row of value) {
        cache.calculateKeyPredicate(row, cache.getTypes(), cache.sMetaPath);
        oTreeState.deleteExpandInfo(row);
      }
    });
  },

  /** A node has been expanded in vain, or the last one below it has gone. */
  makeLeaf(cache: _AggregationCache, node: Entity): void {
    cache.updateNode(node, { [IS_EXPANDED]: undefined });
    delete node[IS_EXPANDED];
    cache.oTreeState.deleteExpandInfo(node);
  },
};
export default expansion;

/** Whether the list shows the entity, but not as a row of the level's cache. */
function isElsewhere(
  { aElements }: _AggregationCache,
  row: Entity,
  level: CollectionCache,
): boolean {
  const known: Entity | undefined = aElements.$byPredicate?.[nodes.getPredicate(row)];
  return known !== row && aElements.includes(known) && nodes.getParentCache(known!) !== level;
}

/** In the node or below it, also where that is closed. */
function hasUnsaved(cache: _AggregationCache, node: Entity): boolean {
  return [node, ...nodes.listHidden([node])].some(
    (row) =>
      !nodes.isPlaceholder(row) &&
      (row[IS_TRANSIENT] || cache.hasPendingChangesForPath(nodes.getCurrentPredicate(row))),
  );
}

function forget({ $byPredicate = {} }: EntityList, row: Entity): void {
  delete $byPredicate[nodes.getPredicate(row)];
  delete $byPredicate[_Helper.getPrivateAnnotation(row, 'transientPredicate', '')];
}

/** The node may have another place now, and with it the rows of its own cache. */
function bringBack(cache: _AggregationCache, node: Entity, rows: Spliced): number {
  const { aElements } = cache;
  const parent = nodes.getParentCache(node);
  const levels = node[LEVEL] - (rows.$level ?? node[LEVEL]);
  const ranks = (nodes.getRank(node) ?? 0) - (rows.$rank ?? 0);

  for (const row of rows) {
    const rank = nodes.getRank(row);
    if (row[LEVEL] > 0) {
      row[LEVEL] += levels;
    }
    if (rank !== undefined && nodes.getParentCache(row) === parent) {
      _Helper.setPrivateAnnotation(row, 'rank', rank + ranks);
    }
    for (const name of ['predicate', 'transientPredicate']) {
      const predicate = _Helper.getPrivateAnnotation<string | undefined>(row, name);
      if (predicate && !nodes.isPlaceholder(row)) {
        aElements.$byPredicate![predicate] = row;
      }
    }
  }
  insertRows(cache, aElements.indexOf(node) + 1, rows);
  return rows.reduce((count, row) => count + insertReadMeanwhile(cache, row), rows.length);
}

function insertReadMeanwhile(cache: _AggregationCache, node: Entity): number {
  const read = _Helper.getPrivateAnnotation<EntityList | undefined>(node, 'readBelow');
  if (!read) {
    return 0;
  }
  _Helper.deletePrivateAnnotation(node, 'readBelow');
  _Helper.deletePrivateAnnotation(node, 'expanding');
  return insertChildren(cache, node, _Helper.getPrivateAnnotation(node, 'cache'), read);
}

function insertRows(cache: _AggregationCache, index: number, rows: Entity[]): void {
  const { aElements } = cache;
  const behind = aElements.splice(index);
  for (const list of [rows, behind]) {
    for (const row of list) {
      aElements.push(row);
    }
  }
  flatList.changeCount(cache, rows.length);
}

function insertChildren(
  cache: _AggregationCache,
  node: Entity,
  below: CollectionCache,
  read: EntityList,
): number {
  const { aElements, oAggregation } = cache;
  const count = read.$count ?? read.length;
  if (count === 0 && oAggregation.hierarchyQualifier) {
    expansion.makeLeaf(cache, node);
    return 0;
  }

  flatList.checkCount(cache, count);
  const index = aElements.indexOf(node) + 1;
  const total = createTotalBelow(cache, node);
  // some may have been created while the others were being read
  let shown = 0;
  while (below.aElements.includes(aElements[index + shown])) {
    shown += 1;
  }
  const rows = [...new Array(count - shown), ...(total ? [total] : [])];
  insertRows(cache, index + shown, rows);
  try {
    flatList.addElements(cache, read, index, below, 0);
  } catch (error) {
    aElements.splice(index + shown, rows.length);
    flatList.changeCount(cache, -rows.length);
    throw error;
  }
  const created = below.aElements.$created ?? 0;
  for (let position = read.length; position < count; position++) {
    aElements[index + position] = nodes.createPlaceholder(
      node[LEVEL] + 1,
      position - created,
      below,
    );
  }
  return rows.length;
}

/** The row at the end of a group with the sums that its first row has too, or has no longer. */
function createTotalBelow(
  { aElements, oAggregation }: _AggregationCache,
  group: Entity,
): Entity | undefined {
  const collapsed = nodes.getCollapsedObject(group);
  if (oAggregation.subtotalsAtBottomOnly === undefined || Object.keys(collapsed).length < 2) {
    return undefined;
  }
  const { '@$zt5._': _own, ...data } = group;
  const total: Entity = { ...data, ...collapsed };
  const predicate = `${nodes.getPredicate(group).slice(0, -1)},$isTotal=true)`;
  _Helper.setPrivateAnnotation(total, 'predicate', predicate);
  nodes.setAnnotations(total, undefined, true, group[LEVEL]);
  aElements.$byPredicate![predicate] = total;
  return total;
}
