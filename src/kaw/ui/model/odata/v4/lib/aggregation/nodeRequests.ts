/** Reads single nodes: where they are in the tree, and what nobody has needed before. */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity } from '../cache/types.ts';
import hierarchyQueries from './hierarchyQueries.ts';

interface PropertyOptions {
  /** Whether the node takes the values over; else the answer has them. */
  inherits?: boolean;
  /** Also nodes that the list does not let through. */
  dropsFilter?: boolean;
  /** In the tree as it is to be shown when it is read again, and not as it was read. */
  isOfWholeView?: boolean;
}

const nodeRequests = {
  /** What the node knows of its place becomes annotations. Answers its rank. */
  takePosition(cache: _AggregationCache, node: Entity, predicate: string): number {
    const segments = (cache.oAggregation.$LimitedRank ?? '').split('/');
    const name = segments.pop()!;
    const owner = _Helper.drillDown(node, segments);
    const rank = Number.parseInt(owner?.[name], 10);
    delete owner?.[name];
    const types = cache.getTypes();
    cache.oFirstLevel.visitResponse(node, types, cache.sMetaPath, predicate, undefined, true);
    return rank;
  },

  requestRank(
    cache: _AggregationCache,
    node: Entity,
    groupLock: _GroupLock,
    isOfWholeView?: boolean,
  ): SyncPromise<number> {
    const { $LimitedRank: path = '' } = cache.oAggregation;
    return nodeRequests
      .requestProperties(cache, node, [path], groupLock, { isOfWholeView })
      .then((row) => Number.parseInt(_Helper.drillDown(row, path), 10));
  },

  requestProperties(
    cache: _AggregationCache,
    node: Entity,
    paths: string[],
    groupLock: _GroupLock,
    { inherits, dropsFilter, isOfWholeView }: PropertyOptions,
  ): SyncPromise<Entity | undefined> {
    const { mQueryOptions, oAggregation, oFirstLevel, oTreeState } = cache;
    const parent: CollectionCache = _Helper.getPrivateAnnotation(node, 'parent', oFirstLevel);
    let source = parent.mQueryOptions;
    if (isOfWholeView) {
      const $ExpandLevels = oTreeState.getExpandLevels();
      const current = { ...oAggregation, $ExpandLevels };
      source = hierarchyQueries.buildApply4Hierarchy(current, mQueryOptions);
    } else if (dropsFilter) {
      source = hierarchyQueries.dropFilter(oAggregation, mQueryOptions, parent.$parentFilter);
    }
    const { $count, $expand, $select, ...options } = source;
    options.$filter = cache.getKeyFilter(node);

    const request = cache.oRequestor.send({
      method: 'GET',
      url: cache.sResourcePath + cache.buildQueryString(options),
      groupLock: groupLock.getUnlockedCopy(),
      metaPath: cache.sMetaPath,
      queryOptions: { $select: paths },
      owner: cache,
    });
    return SyncPromise.resolve(request).then(({ value: [row] }: { value: Entity[] }) => {
      if (!row || !inherits) {
        return row;
      }
      for (const path of paths) {
        _Helper.inheritPathValue(path.split('/'), row, node, true);
      }
      return undefined;
    });
  },
};
export default nodeRequests;
