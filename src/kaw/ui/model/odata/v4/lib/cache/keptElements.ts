/** Elements that stay in a list cache when the rest is forgotten or read anew. */
import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions } from '../queryOptions.ts';
import type { ListCache } from './ListCache.ts';
import positions from './positions.ts';
import type { Entity, EntityList } from './types.ts';

const { IS_DELETED } = clientAnnotations;

const keptElements = {
  /** Answers the elements with the given predicates; all others are dropped, but for transient ones. */
  keepOnly(cache: ListCache, predicates: string[]): Entity[] {
    const { aElements } = cache;
    // Predicates leave this set as their rows are met, so what remains was not found in the array.
    const missing = new Set(predicates);
    const kept: Entity[] = [];
    // One past the last row that stays. Rows keep their index, so gaps can remain before them: if
    // only the row at index 2 of four is wanted, this ends as 3, and the array is cut to that
    // length.
    let end = 0;

    for (let index = 0; index < aElements.length; index++) {
      const element = aElements[index];
      if (!element) {
        continue;
      }
      const predicate: string = _Helper.getPrivateAnnotation(element, 'predicate');
      // Tested first, so that a transient row stays in place without being asked for, and is not
      // part of the answer.
      if (_Helper.hasPrivateAnnotation(element, 'transient')) {
        end = index + 1;
      } else if (missing.delete(predicate)) {
        end = index + 1;
        kept.push(element);
      } else {
        cache.drop(index, predicate);
      }
    }
    aElements.length = end;

    // Wanted elements can be known by predicate alone, without a place in the array. They follow
    // the others, and unknown predicates are left out.
    const outside = [...missing].map((predicate) => aElements.$byPredicate?.[predicate]);
    return [...kept, ...outside.filter((element) => element !== undefined)];
  },

  /** Nothing when there is nothing to read. */
  refresh(
    cache: ListCache,
    groupLock: _GroupLock,
    onRemove: (predicate: string, index?: number) => void,
    ignoresKeptAlive?: boolean,
    dropsApply?: boolean,
  ): SyncPromise<void> | undefined {
    const byPredicate = cache.aElements.$byPredicate ?? {};
    // An element can be registered under a second key, such as its transient predicate; it counts
    // only under its own. Sorting makes the filter independent of the order of registration.
    const predicates = Object.keys(byPredicate)
      .filter((predicate) => {
        const element = byPredicate[predicate];
        return (
          _Helper.getPrivateAnnotation(element, 'predicate') === predicate &&
          Object.keys(element).length > 1 &&
          !element[IS_DELETED] &&
          !cache.hasPendingChangesForPath(predicate, ignoresKeptAlive)
        );
      })
      .sort();
    cache.checkSharedRequest();
    if (predicates.length === 0) {
      return undefined;
    }

    // Options are added, replaced and deleted below, which the cache's own query must not notice.
    const queryOptions = _Helper.clone(cache.mQueryOptions);
    cache.addLateQueryOptions(queryOptions);
    if (dropsApply) {
      delete queryOptions.$apply;
    }
    delete queryOptions.$count;
    delete queryOptions.$orderby;
    delete queryOptions.$search;
    // Replaces the list's own filter, so that a kept element is read even if it no longer matches
    // that.
    queryOptions.$filter = keyFilter(cache, predicates);
    // A single key matches one row at most and needs no limit.
    if (predicates.length > 1) {
      queryOptions.$top = predicates.length;
    }

    return get(cache, queryOptions, groupLock).then((rows) => {
      for (const predicate of predicates) {
        const element: Entity | undefined = byPredicate[predicate];
        if (!element) {
          // it has left meanwhile
          continue;
        }
        const fresh = rows.$byPredicate?.[predicate];
        if (fresh) {
          // what the user is changing stays in view
          _Helper.updateSelected(cache.mChangeListeners, predicate, element, fresh);
        } else if (_Helper.hasPrivateAnnotation(element, 'transientPredicate')) {
          // A row that was created here is taken out of the list, and the caller learns its index;
          // other elements are reported without one.
          onRemove(predicate, cache.removeElement(-1, predicate));
        } else {
          cache.removeKeptElement(predicate);
          onRemove(predicate);
        }
      }
    });
  },

  // Answers the predicates of those rows that still match the list's own filter, after putting the
  // fresh rows in place of the known ones.
  requestFiltered(
    cache: ListCache,
    predicates: string[],
    groupLock: _GroupLock,
  ): SyncPromise<string[]> {
    cache.checkSharedRequest();
    const { $count, ...queryOptions } = cache.mQueryOptions;
    const filter = keyFilter(cache, predicates);
    // "and" binds tighter than "or", so both sides need parentheses: "a or b" with the keys "k1 or
    // k2" becomes "(a or b) and (k1 or k2)".
    queryOptions.$filter = queryOptions.$filter
      ? `(${queryOptions.$filter}) and (${filter})`
      : filter;
    queryOptions.$top = predicates.length;

    return get(cache, queryOptions, groupLock, true).then((rows) =>
      rows.map((row) => {
        const predicate: string = _Helper.getPrivateAnnotation(row, 'predicate');
        replace(cache, predicate, row);
        return predicate;
      }),
    );
  },
};
export default keptElements;

/**
 * Needs the types to be loaded and at least one predicate, as an empty list gives an empty filter.
 */
function keyFilter(cache: ListCache, predicates: string[]): string {
  const type = cache.getTypes()[cache.sMetaPath];
  return predicates.map((predicate) => _Helper.toKeyFilter(predicate, type)).join(' or ');
}

function get(
  cache: ListCache,
  queryOptions: QueryOptions,
  groupLock: _GroupLock,
  sortsOptions?: boolean,
): SyncPromise<EntityList> {
  const { oRequestor, sMetaPath, sResourcePath } = cache;
  const query = oRequestor.buildQueryString(sMetaPath, queryOptions, false, true, sortsOptions);

  const read = (lock: _GroupLock): SyncPromise<{ value: EntityList }> => {
    // Marks where the read begins, and again on submit, since the request can wait in its group
    // meanwhile. If rows were saved after the mark, the response may not have them, and the read
    // is repeated with a new lock.
    let start = cache.beginRead();
    const onSubmit = () => {
      start = cache.beginRead();
    };
    const request = oRequestor.send({
      method: 'GET',
      url: sResourcePath + query,
      groupLock: lock,
      onSubmit,
    });
    return cache
      .afterChanges(request)
      .then((response) =>
        cache.hasSavedRows(start) ? read(oRequestor.getUnlockedAutoCopy(lock)) : response,
      );
  };

  return read(groupLock).then((response) => {
    // Has to come before the rows are handed on: the callers rely on their predicates and on
    // $byPredicate.
    cache.visitResponse(response, cache.getTypes(), undefined, undefined, 0);
    return response.value;
  });
}

/**
 * Unlike a refresh, which updates the known object, this puts another object in its place. Array
 * and map are changed before listeners are called, so that those who then read the cache find the
 * new element.
 */
function replace(cache: ListCache, predicate: string, element: Entity): void {
  const { aElements, mChangeListeners } = cache;
  const byPredicate = (aElements.$byPredicate ??= {});
  const old = byPredicate[predicate];
  const index = aElements.indexOf(old);

  byPredicate[predicate] = element;
  if (index >= 0) {
    aElements[index] = element;
  }
  if (old) {
    positions.inherit(old, element, byPredicate);
    _Helper.fireChanges(mChangeListeners, predicate, old, true);
  }
  _Helper.fireChanges(mChangeListeners, predicate, element);
}
