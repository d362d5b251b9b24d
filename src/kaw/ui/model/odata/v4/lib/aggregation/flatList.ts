/**
 * The list that is shown is made of rows from several caches: one for the first level, and one for each node that was
 * expanded since. A row knows its cache, and by its rank its place among those that the service has there. What was
 * not read yet has a placeholder, so that positions never change with reading.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import nodes from './nodes.ts';

const { IS_EXPANDED, LEVEL, PRIVATE } = clientAnnotations;

/** Their placeholders take half a gigabyte. */
const MAX_ROWS = 5_000_000;

const flatList = {
  /** Throws for a number of rows, as the service counts them, whose placeholders would take all memory. */
  checkCount(cache: _AggregationCache, count: number): void {
    const free = MAX_ROWS - cache.aElements.length;
    if (!(count >= 0 && count <= free)) {
      throw new Error(`The service counts ${count} rows, and the list has room for ${free} more`);
    }
  },

  /** Puts rows in the place of their placeholders. Rows that the client has created have no rank. */
  addElements(
    cache: _AggregationCache,
    rows: Entity | Entity[],
    index: number,
    parent?: CollectionCache,
    firstRank?: number,
  ): void {
    const { aElements, oAggregation: aggregation } = cache;
    if (index < 0) {
      throw new Error(`Illegal offset: ${index}`);
    }
    let rank = firstRank;

    (Array.isArray(rows) ? rows : [rows]).forEach((row, offset) => {
      const old: Entity | undefined = aElements[index + offset];
      const isCreated = _Helper.hasPrivateAnnotation(row, 'transientPredicate');
      if (old && old !== row) {
        const nodeProperty = aggregation.$NodeProperty;
        nodes.beforeOverwritePlaceholder(
          old,
          row,
          parent,
          isCreated ? undefined : rank,
          nodeProperty,
        );
      } else if (!old && index + offset >= aElements.length) {
        throw new Error(`Array index out of bounds: ${index + offset}`);
      }
      if (old !== row) {
        register(cache, row, parent);
        aElements[index + offset] = row;
        if (parent) {
          _Helper.setPrivateAnnotation(row, 'parent', parent);
        }
      }
      if (isCreated || rank === undefined) {
        _Helper.deletePrivateAnnotation(row, 'rank');
      } else {
        _Helper.setPrivateAnnotation(row, 'rank', rank);
        rank += 1;
      }
    });
  },

  /** As long as nobody has read the list, nobody knows how long it is. */
  changeCount({ aElements }: _AggregationCache, difference: number): void {
    if (aElements.$count !== undefined) {
      aElements.$count += difference;
    }
  },

  /** The position of the row that has the rank in the cache, -1 if it is not shown. */
  findIndex(cache: _AggregationCache, rank: number, parent = cache.oFirstLevel): number {
    return cache.aElements.findIndex(
      (row) => nodes.getRank(row) === rank && nodes.getParentCache(row) === parent,
    );
  },

  /** A row that was read apart takes its place in the first level. */
  insertNode(
    cache: _AggregationCache,
    row: Entity,
    rank: number,
    index: number = flatList.findIndex(cache, rank),
  ): void {
    const { oFirstLevel } = cache;
    const { $byPredicate = {}, $created = 0 } = oFirstLevel.aElements;
    flatList.addElements(cache, row, index, oFirstLevel, rank);
    oFirstLevel.aElements[rank + $created] = row;
    $byPredicate[nodes.getPredicate(row)] = row;
  },

  /** The row has been read apart, and only the client knows where it is in the tree. */
  inheritPlace(old: Entity, row: Entity): void {
    for (const name of [IS_EXPANDED, LEVEL].filter((each) => each in old)) {
      row[name] = old[name];
    }
    row[PRIVATE] = { ...old[PRIVATE], ...row[PRIVATE] };

    const { aElements } = nodes.getParentCache(row);
    const position = aElements.indexOf(old);
    if (position >= 0) {
      aElements[position] = row;
      aElements.$byPredicate![nodes.getPredicate(row)] = row;
    }
  },

  /** The row is read again when somebody looks at it. */
  turnIntoPlaceholder(cache: _AggregationCache, row: Entity, predicate: string): void {
    if (nodes.isPlaceholder(row)) {
      return;
    }
    _Helper.setPrivateAnnotation(row, 'placeholder', 1);
    nodes.markSplicedStale(row);
    delete cache.aElements.$byPredicate![predicate];
    const rank = nodes.getRank(row);
    if (rank !== undefined) {
      nodes.getParentCache(row).drop(rank, predicate, true);
    }
  },
};
export default flatList;

/** An entity that is known already, but not shown, goes on with what the client knows of it. */
function register(cache: _AggregationCache, row: Entity, parent?: CollectionCache): void {
  const { aElements, oAggregation } = cache;
  const byPredicate = (aElements.$byPredicate ??= {});
  let predicate = nodes.getPredicate(row);
  const known = byPredicate[predicate];

  if (known && known !== row && !SyncPromise.isThenable(known)) {
    if (!oAggregation.hierarchyQualifier || aElements.includes(known)) {
      const unique = parent?.fixDuplicatePredicate?.(row, predicate);
      if (!unique && oAggregation.hierarchyQualifier) {
        cache.refuseRepetition(predicate);
      }
      if (!unique) {
        throw new Error(`Duplicate key predicate: ${predicate}`);
      }
      predicate = unique;
    } else if (!known['@odata.etag'] || known['@odata.etag'] === row['@odata.etag']) {
      // first, since the marks of what the user is changing would hide what others have made of that
      _Helper.restoreUpdatingProperties(known, row);
      _Helper.updateNonExisting(row, nodes.dataOf(known));
    } else {
      _Helper.copySelected(known, row);
    }
  }

  // what the user is changing stays in view
  const isKept = known && known !== row && !SyncPromise.isThenable(known);
  _Helper.restoreUpdatingProperties(isKept ? known : cache.mFormerElements[predicate], row);
  byPredicate[predicate] = row;
  const transientPredicate = _Helper.getPrivateAnnotation(row, 'transientPredicate');
  if (transientPredicate) {
    byPredicate[transientPredicate] = row;
  }
}
