/** Turns what is wanted of the flat list into reads of the caches behind it. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import ODataUtils from '../../../ODataUtils.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import catchUp from '../cache/catchUp.ts';
import type { Entity, EntityList } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import flatList from './flatList.ts';
import nodes from './nodes.ts';
import outOfPlace from './outOfPlace.ts';
import unsavedNodes from './unsavedNodes.ts';

/**
 * Serves a range of the flat list by finding out which rows are missing and having each read
 * through the cache it belongs to. As long as the list has no $count, a first read fetches a page
 * of the first level together with count and total, and lays out the whole list with placeholders.
 * After that, a read looks for placeholders in its range, bundles neighbours into gaps and fills
 * these in place. The answer is cut from the shared aElements once loading is done. Reads that
 * meet a running first read, or pending changes while rows are missing, wait and then start over.
 */
const { IS_EXPANDED, LEVEL } = clientAnnotations;

/**
 * Indexes count flat rows, so a total on top takes index 0. readFirst gets the same shape, but
 * there the indexes are those of the first level, without the total.
 */
export interface Range {
  start: number;
  length: number;
  prefetchLength: number;
}

type OnDataRequested = (() => void) | undefined;

const reading = {
  // Each retry enters here from the start, because the list may have changed while it waited. The
  // lock has been unlocked or used by then, so the next attempt gets an unlocked copy.
  read(
    cache: _AggregationCache,
    wanted: Range,
    groupLock: _GroupLock,
    onDataRequested: OnDataRequested,
  ): SyncPromise<{ value: EntityList }> {
    const { aElements, oGrandTotalPromise } = cache;
    const { start, length } = wanted;
    const prefetchLength = cache.bServerDrivenPaging ? 0 : wanted.prefetchLength;
    const range = { start, length, prefetchLength };
    // A total whose promise is still pending is counted on; only a promise fulfilled with nothing
    // means that there is none.
    const hasNoTotal = oGrandTotalPromise?.isFulfilled() && !oGrandTotalPromise.getResult();
    const isTotalOnTop =
      !!oGrandTotalPromise && !hasNoTotal && !cache.oAggregation.grandTotalAtBottomOnly;

    if (isTotalOnTop && start === 0 && length === 1) {
      if (prefetchLength !== 0) {
        throw new Error(`Unsupported prefetch length: ${prefetchLength}`);
      }
      // If no total has come, its promise is now fulfilled with nothing, so the retry finds
      // isTotalOnTop false and reads index 0 as an ordinary row instead of coming here again.
      return readTotal(cache, groupLock, onDataRequested).then((total) =>
        total
          ? { value: [total] }
          : reading.read(
              cache,
              wanted,
              cache.oRequestor.getUnlockedAutoCopy(groupLock),
              onDataRequested,
            ),
      );
    }

    // Waiters go on after a failure as well: oFirstRead has been cleared by then, so the next
    // attempt makes a first read of its own and reports its own error.
    if (aElements.$count === undefined && cache.oFirstRead) {
      // where the rows are that the range means is known only then
      const lock = cache.oRequestor.getUnlockedAutoCopy(groupLock);
      groupLock.unlock();
      const readAgain = () => reading.read(cache, range, lock, onDataRequested);
      return cache.oFirstRead.then(readAgain, readAgain);
    }

    // Undefined means that nothing has been laid out yet and a first read is needed; an empty
    // array means that all rows are there.
    const gaps = aElements.$count === undefined ? undefined : findGaps(cache, range);
    // Pending creations or deletions can shift ranks, so the gaps found now are thrown away and
    // looked for again afterwards. A range without gaps is answered without this wait.
    if (gaps?.length && cache.oPendingRequestsPromise) {
      const lock = cache.oRequestor.getUnlockedAutoCopy(groupLock);
      groupLock.unlock();
      return cache.oPendingRequestsPromise.then(() =>
        reading.read(cache, range, lock, onDataRequested),
      );
    }

    const loading = gaps
      ? readGaps(cache, gaps, groupLock, onDataRequested)
      : startReading(cache, range, isTotalOnTop, groupLock, onDataRequested);
    return loading.then(() => {
      // Whether the service pages by itself can turn out only with an answer. The second pass then
      // sets the prefetch length to 0 and closes what the service has left open in the range
      // itself, so there is no third pass for this reason.
      cache.bServerDrivenPaging ||= cache.oFirstLevel.bServerDrivenPaging;
      if (prefetchLength > 0 && cache.bServerDrivenPaging) {
        const lock = cache.oRequestor.getUnlockedAutoCopy(groupLock);
        return reading.read(cache, range, lock, onDataRequested);
      }
      // Cut by index after loading, so start 10 and length 5 give the rows 10 to 14 as they stand
      // now, and fewer at the end of the list.
      const value: EntityList = aElements
        .slice(start, start + length)
        .map((row) => (nodes.isPlaceholder(row) ? undefined : row));
      value.$count = aElements.$count;
      return { value };
    });
  },

  readFirst(
    cache: _AggregationCache,
    { start, length, prefetchLength }: Range,
    groupLock: _GroupLock,
    onDataRequested: OnDataRequested,
  ): SyncPromise<void> {
    const { oFirstLevel, oTreeState } = cache;
    // Reaches back by the prefetch length or the number of nodes out of place, whichever is
    // larger. With start 20, length 10, prefetch 5 and 8 nodes out of place, first is 12 and count
    // is 10 + 5 + 8 = 23, which covers the rows 12 to 34.
    const first = Math.max(0, start - Math.max(prefetchLength, oTreeState.getOutOfPlaceCount()));
    const count = length + prefetchLength + (start - first);

    const others = outOfPlace.request(cache, groupLock);
    const { savedChanges } = cache.oRequestor;
    const firstPage = oFirstLevel.read(first, count, 0, groupLock, onDataRequested).then((page) => {
      // what is saved until the others have come, too, reaches only the rows that are in view so long
      savedChanges.takeAnswer(page, savedChanges.begin(0));
      return page;
    });
    // The order matters: the handler takes the page first, the total second, and passes all
    // further responses on to outOfPlace.handle.
    const loading = SyncPromise.all([firstPage, cache.oGrandTotalPromise, ...others]);
    return unsavedNodes.afterCreations(cache, loading).then(([page, total, ...responses]) => {
      const { value } = page;
      // When the first level has been replaced meanwhile, its page must not get into the new list.
      // The error is marked as canceled, which tells it from a real failure.
      if (oFirstLevel !== cache.oFirstLevel) {
        throw Object.assign(new Error('Request is obsolete'), { canceled: true });
      }
      // Rows are laid out once. If the list has got its count in the meantime, the page is left in
      // its cache and the list stays as it is.
      if (cache.aElements.$count === undefined) {
        const missed = savedChanges.findMissed(page);
        for (const row of value) {
          catchUp(row, `${cache.sResourcePath}${nodes.getPredicate(row)}`, missed);
        }
        // This has to come before the next two steps, as it sets the length of the list anew and
        // fills it with placeholders by index. Rows moved or inserted earlier would be overwritten
        // or cut off.
        place(cache, first, value, total);
        outOfPlace.handle(cache, responses);
        unsavedNodes.bringBack(cache);
      }
    });
  },

  /** The placeholders stand side by side, also in their cache. */
  readGap(
    cache: _AggregationCache,
    { index, placeholders }: Gap,
    groupLock: _GroupLock,
    onDataRequested: OnDataRequested,
  ): SyncPromise<void> {
    const { aElements } = cache;
    const [first] = placeholders as [Entity];
    const parent = nodes.getParentCache(first);
    const rank = nodes.getRank(first);
    let loading: SyncPromise<void>;

    // Only a node that the client has created lacks a rank. findGaps puts it into a gap of its
    // own, since undefined + 1 is NaN and equals nothing.
    if (rank === undefined) {
      if (placeholders.length > 1) {
        throw new Error('Not just a single created persisted');
      }
      loading = readCreated(cache, first, groupLock, onDataRequested);
    } else {
      // The option is taken off the parent's own query options, so later reads of that cache go
      // without it, too.
      if (parent.mQueryOptions.$count) {
        const { $count, ...options } = parent.mQueryOptions;
        parent.setQueryOptions(options, true);
      }
      loading = parent
        .read(rank, placeholders.length, 0, groupLock, onDataRequested, true)
        .then(() => fill(cache, parent, index, placeholders));
    }

    const { $byPredicate = {} } = aElements;
    const pending = placeholders.map(nodes.getPredicate).filter(Boolean);
    // The promise under the predicate tells findGaps that such a row is on its way, so it is not
    // asked for twice.
    if (loading.isPending()) {
      for (const predicate of pending) {
        $byPredicate[predicate] = loading;
      }
      // After a failure the entries are removed, so that a later read tries again, but not those
      // that somebody else has replaced meanwhile. The error is silenced on this branch alone; the
      // caller still gets it from the returned promise.
      loading
        .catch(() => {
          for (const predicate of pending.filter((each) => $byPredicate[each] === loading)) {
            delete $byPredicate[predicate];
          }
        })
        .caught();
    }
    return loading;
  },
};
export default reading;

/**
 * The total comes with the first rows, if the service has one. A list that shows it apart from its rows
 * asks for both at the same time; others want the total alone.
 */
function readTotal(
  cache: _AggregationCache,
  groupLock: _GroupLock,
  onDataRequested: OnDataRequested,
): SyncPromise<Entity | undefined> {
  const isKnown = cache.aElements.$count !== undefined;
  const lock = cache.oRequestor.getUnlockedAutoCopy(groupLock);
  groupLock.unlock();
  // Waits one microtask, so that a read of rows asked for in the same task can start first and be
  // shared. Otherwise it reads two rows: a length of 1 would be taken for the total alone and lead
  // back here without end.
  const loading = isKnown
    ? SyncPromise.resolve()
    : SyncPromise.resolve(Promise.resolve()).then(
        () =>
          cache.oFirstRead ??
          reading.read(cache, { start: 0, length: 2, prefetchLength: 0 }, lock, onDataRequested),
      );
  return loading.then(() => cache.oGrandTotalPromise!);
}

/** The others wait for this first read, which tells where their rows are. */
function startReading(
  cache: _AggregationCache,
  { start, length, prefetchLength }: Range,
  isTotalOnTop: boolean,
  groupLock: _GroupLock,
  onDataRequested: OnDataRequested,
): SyncPromise<unknown> {
  cache.iReadLength = length + prefetchLength;
  // Takes the total out of the range, as the first level does not know it. Start 0 and length 10
  // become 0 and 9; start 5 and length 10 become 4 and 10.
  const rows = isTotalOnTop
    ? { start: Math.max(start - 1, 0), length: length - (start === 0 ? 1 : 0), prefetchLength }
    : { start, length, prefetchLength };
  const firstRead = SyncPromise.all([
    cache.readCount(groupLock),
    reading.readFirst(cache, rows, groupLock, onDataRequested),
  ]);
  // one that is refused at once leaves nothing to wait for
  if (firstRead.isPending()) {
    // Set before the end handlers are attached, and these come before any waiter's, so a waiter
    // finds the field cleared. The comparison keeps an old read from clearing a newer one.
    cache.oFirstRead = firstRead;
    const end = () => {
      if (cache.oFirstRead === firstRead) {
        cache.oFirstRead = undefined;
      }
    };
    firstRead.then(end, end);
  }
  return firstRead;
}

function readGaps(
  cache: _AggregationCache,
  gaps: Gap[],
  groupLock: _GroupLock,
  onDataRequested: OnDataRequested,
): SyncPromise<unknown> {
  // A failing count does not fail the rows, as it is not part of the promise returned.
  cache.readCount(groupLock)?.caught();
  // Every gap gets its own copy of the lock, and the original is unlocked after all requests have
  // been made, so the group is not sent before the last one is in it. Only the first gap reports
  // that data is requested.
  const reads = gaps.map((gap, index) =>
    reading.readGap(
      cache,
      gap,
      groupLock.getUnlockedCopy(),
      index === 0 ? onDataRequested : undefined,
    ),
  );
  groupLock.unlock();
  return SyncPromise.all(reads);
}

/**
 * Neighbouring placeholders of one parent cache with ascending ranks, so that one read can fetch
 * them. The index is that of the first one in the flat list, at the time of the search.
 */
export interface Gap {
  index: number;
  placeholders: Entity[];
}

function findGaps({ aElements }: _AggregationCache, range: Range): Gap[] {
  // One kind of placeholder is known by its predicate and counts as missing unless a promise
  // stands there. For the others the parent cache is asked by rank.
  const isMissing = (row: Entity) => {
    const kind = nodes.isPlaceholder(row);
    return kind === 1
      ? !SyncPromise.isThenable(aElements.$byPredicate?.[nodes.getPredicate(row)])
      : !!kind && nodes.getParentCache(row).isMissing(nodes.getRank(row)!);
  };
  const { start, length } = ODataUtils._getReadRange(
    aElements,
    range.start,
    range.length,
    range.prefetchLength,
    isMissing,
  );
  const gaps: Gap[] = [];
  let last: Entity | undefined;

  // The range may reach beyond the end of the list, even to Infinity, hence the minimum.
  for (let index = start; index < Math.min(start + length, aElements.length); index++) {
    const row = aElements[index];
    if (!nodes.isPlaceholder(row)) {
      last = undefined;
      continue;
    }
    // Ranks 7 and 8 of one cache make one gap; a following rank 0 from another cache starts the
    // next. A row already read in between ends a gap as well.
    const follows =
      last &&
      nodes.getParentCache(last) === nodes.getParentCache(row) &&
      nodes.getRank(row) === nodes.getRank(last)! + 1;
    if (follows) {
      gaps.at(-1)!.placeholders.push(row);
    } else {
      gaps.push({ index, placeholders: [row] });
    }
    last = row;
  }
  return gaps;
}

/** The first page says how long the list is; with it come the placeholders for all other rows. */
function place(
  cache: _AggregationCache,
  start: number,
  rows: EntityList,
  total: Entity | undefined,
): void {
  const { aElements, bUnifiedCache, oAggregation, oFirstLevel } = cache;
  const { grandTotalAtBottomOnly: isAtBottomOnly, expandTo = 1 } = oAggregation;
  const { $count: count = oFirstLevel.aElements.length } = oFirstLevel.aElements;
  const offset = total && !isAtBottomOnly ? 1 : 0;
  const copy = total && _Helper.getPrivateAnnotation<Entity | undefined>(total, 'copy');

  flatList.checkCount(cache, count);
  // With 100 rows, a total on top and its copy the length is 102: total at 0, rows at 1 to 100,
  // copy at 101.
  aElements.length = count + (total ? 1 : 0) + (copy ? 1 : 0);
  aElements.$count = aElements.length;
  if (total) {
    flatList.addElements(cache, total, isAtBottomOnly ? aElements.length - 1 : 0);
  }
  if (copy) {
    flatList.addElements(cache, copy, aElements.length - 1);
  }

  const created = oFirstLevel.aElements.$created ?? 0;
  // rows can have been created since they came
  const first = rows.length > 0 ? oFirstLevel.aElements.indexOf(rows[0]) : start;
  // Created rows stand at the front of the first level and have no rank of the service, so they
  // are subtracted. With two of them and the page found at index 2, the ranks start at 0.
  flatList.addElements(cache, rows, first + offset, oFirstLevel, Math.max(first - created, 0));
  const isLevelOpen = expandTo > 1 || bUnifiedCache;
  // Only empty places are filled. With offset 1 and two created rows, index 10 gets rank 7. Level
  // 0 says that the level is unknown, which is so when nodes of several levels share the first
  // level.
  for (let index = offset; index < count + offset; index++) {
    aElements[index] ??= nodes.createPlaceholder(
      isLevelOpen ? 0 : 1,
      index - offset - created,
      oFirstLevel,
    );
  }
  _Helper.fireChange(cache.mChangeListeners, '$count', cache.getValue('$count'));
}

/**
 * Rows may have come and gone while the gap was read. Each placeholder has followed, so that it says itself which row
 * belongs in its place. Who has asked for a range must ask again if that has moved.
 */
function fill(
  cache: _AggregationCache,
  parent: CollectionCache,
  start: number,
  placeholders: Entity[],
): void {
  const { aElements } = cache;
  const { $created = 0 } = parent.aElements;
  const filled: number[] = [];
  let firstIndex = -1;

  placeholders.forEach((placeholder, offset) => {
    const rank = nodes.getRank(placeholder)!;
    // The rank does not count the created rows in front: rank 7 is at index 9 if there are two.
    const row: Entity | undefined = parent.aElements[rank + $created];
    const guess = start + offset;
    // Tries the expected place first, where another read may already have put the row, and
    // searches the list only if that fails.
    const isInPlace = aElements[guess] === placeholder || (row && aElements[guess] === row);
    const index = isInPlace
      ? guess
      : Math.max(aElements.indexOf(placeholder), row ? aElements.indexOf(row) : -1);
    if (offset === 0) {
      firstIndex = index;
    }
    // Skips a placeholder that has left the list, a row the service has not delivered and one that
    // is still being read.
    if (index >= 0 && row && !SyncPromise.isThenable(row)) {
      flatList.addElements(cache, row, index, parent, rank);
      filled.push(index);
    }
  });

  // The rows that were found are in the list by now; just the caller's range is no longer right,
  // so it gets a canceled error.
  if (firstIndex !== start) {
    const change = firstIndex < 0 ? 'Collapse' : 'Collapse or expand';
    const error = new Error(`${change} before read has finished`);
    throw Object.assign(error, { canceled: true });
  }
  if (cache.oAggregation.hierarchyQualifier && parent === cache.oFirstLevel) {
    // One misplaced row is enough, since the tree is then read again for it.
    const misplaced = filled.find((index) => !fitsAbove(cache, index));
    if (misplaced !== undefined) {
      cache.readAgainFor(nodes.getPredicate(aElements[misplaced]));
    }
  }
}

/**
 * Whether the row is one level below the node that has it by its count. Where others have deleted nodes of the pages
 * before, so that a parent has been left out, a row of the new page is not. The first ones can fit by chance.
 */
function fitsAbove({ aElements }: _AggregationCache, index: number): boolean {
  const row: Entity = aElements[index];
  const rank = nodes.getRank(row)!;
  for (let above = index; above >= 0; above--) {
    const node: Entity = aElements[above];
    const first = nodes.getRank(node)!;
    // What an unread node counts below it is unknown, so the row gets the benefit of the doubt.
    if (nodes.isPlaceholder(node)) {
      return true;
    }
    // The nearest node whose ranks include the row must be its parent. Rank 4 with 3 nodes below
    // covers 5 to 7, so a row of rank 6 has to be one level deeper.
    if (first < rank && rank <= first + nodes.countBelow(node)) {
      return node[LEVEL] === row[LEVEL] - 1;
    }
  }
  return row[LEVEL] === aElements[0][LEVEL];
}

/** A saved row that the client has created has no place that the service could tell. */
function readCreated(
  cache: _AggregationCache,
  placeholder: Entity,
  groupLock: _GroupLock,
  onDataRequested: OnDataRequested,
): SyncPromise<void> {
  const predicate = nodes.getPredicate(placeholder);
  const parent = nodes.getParentCache(placeholder);
  const { $NodeProperty: nodeProperty } = cache.oAggregation;
  return parent
    .refreshSingle(groupLock, '', -1, predicate, false, false, onDataRequested)
    .then((row) => {
      if (nodeProperty) {
        _Helper.inheritPathValue(nodeProperty.split('/'), placeholder, row, true);
      }
      // Level and expansion state are carried over from the placeholder, as the row takes over its
      // place in the tree.
      nodes.setAnnotations(row, placeholder[IS_EXPANDED], undefined, placeholder[LEVEL]);
      // Looked up after the answer, as rows may have shifted; if the placeholder has left the
      // list, the row is not inserted.
      const index = cache.aElements.indexOf(placeholder);
      if (index >= 0) {
        flatList.addElements(cache, row, index, parent);
      }
    });
}
