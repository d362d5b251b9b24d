/**
 * Has a list read again by a new cache. The former one is remembered meanwhile, for the case that the new rows can't
 * be had.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import _Helper from '../lib/_Helper.ts';
import type { ListCache } from '../lib/cache/ListCache.ts';
import type { Entity } from '../lib/cache/types.ts';
import sameEntity from '../model/sameEntity.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

export interface ReadRows {
  cache: ListCache;
  /** What the service was asked for. */
  query: string;
}

/** The promises of what is on its way for a refresh. */
export type Reading = (SyncPromise<unknown> | null | undefined)[];

/** The former cache is kept until the new one is read if the refresh has a group for that. */
function replaceCache(
  binding: ODataListBinding,
  cache: ListCache,
  groupId: string | undefined,
  cacheGroupId: string | undefined,
): Reading {
  const isInView = binding.iCurrentEnd > 0;
  const keepsCacheOnError = cacheGroupId !== undefined;

  binding.fetchCache(binding.oContext, false, true, cacheGroupId);
  const nextCache = binding.oCachePromise;
  const keptElements = binding.refreshKeptElements(groupId, keepsCacheOnError);
  return isInView
    ? [awaitRows(binding, cache, nextCache, keepsCacheOnError), keptElements]
    : [keptElements];
}

export default replaceCache;

/** Waits for the rows of the new cache. Where they can't be read, the list goes back to those that it had. */
function awaitRows(
  binding: ODataListBinding,
  cache: ListCache,
  nextCache: SyncPromise<ListCache | null>,
  keepsCacheOnError: boolean,
): SyncPromise<unknown> {
  binding.iRefreshes += 1;
  const { iRefreshes: number } = binding;
  const endWatch = sameEntity.watch(binding);
  // a tree knows its former state only where it is read again as the user has made it
  const isTree = !!binding.mParameters.$$aggregation?.hierarchyQualifier;
  const goal = isTree ? undefined : findGoal(binding, cache);

  // rows that are on their way again must not be mixed with those that were there before, and neither must those of
  // another filter, which the same cache reads where it holds changes
  const query = nextCache.then((next) => next?.sQueryString);
  query.caught();
  const isOvertaken = () =>
    binding.iRefreshes !== number ||
    !binding.oCache ||
    binding.oCache !== nextCache.getResult() ||
    binding.oCache.sQueryString !== query.getResult() ||
    (!!goal && binding.oCache.hasRows(binding.oCache.aElements.$created));

  return binding
    .createRefreshPromise(keepsCacheOnError)
    .catch((error) => {
      if (error.canceled || isOvertaken()) {
        throw error;
      }
      if (!goal && !keepsCacheOnError) {
        reviveRows(binding);
        throw error;
      }
      return goBack(binding, goal?.cache ?? cache).then(() => {
        endWatch(true);
        throw error;
      });
    })
    .finally(() => {
      endWatch(false);
      if (binding.iRefreshes === number) {
        binding.rowsToGoBackTo = undefined;
        goal?.cache.restore(false);
        cache.restore(false);
      }
    });
}

/** Controls still show the former rows, which have to hear of what is saved there, or by others who show them. */
function reviveRows(binding: ODataListBinding): void {
  const headerPath = binding.oHeaderContext!.getPath();
  for (const row of Object.values(binding.mPreviousContextsByPath)) {
    binding.oCache?.recoverElement(_Helper.getRelativePath(row.getPath(), headerPath)!);
    row.checkUpdate();
  }
}

/** The last rows that were read. Those that a refresh before this one still waits for are none. */
function findGoal(binding: ODataListBinding, cache: ListCache): ReadRows | undefined {
  const { sQueryString: query } = cache;
  if (cache.hasRows() && !cache.oBackup) {
    cache.remember();
    binding.rowsToGoBackTo = { cache, query };
  }
  const { rowsToGoBackTo: goal } = binding;
  return goal?.query === query ? goal : undefined;
}

/** The data that were there before are still better than none. What was created since stays, too. */
function goBack(binding: ODataListBinding, oldCache: ListCache): SyncPromise<void> {
  return binding.fetchResourcePath(binding.oContext).then((resourcePath) => {
    if (binding.bRelative && oldCache.getResourcePath() !== resourcePath) {
      return;
    }
    const { oCache: cache } = binding;
    const headerPath = binding.oHeaderContext!.getPath();
    const kept = binding.getKeepAlivePredicates().map((predicate) => ({
      predicate,
      element: cache?.getValue(predicate) as Entity | undefined,
    }));
    if (cache === oldCache) {
      oldCache.restore(true);
    } else if (!binding.mParameters.$$aggregation) {
      // rows that were created since, or are being deleted, live in the new cache
      cache!.restoreFrom(oldCache);
    } else {
      cache?.setActive(false);
      oldCache.setActive(true);
      binding.oCache = oldCache;
      binding.oCachePromise = SyncPromise.resolve(oldCache);
    }
    if (!binding.mParameters.$$aggregation) {
      binding.oCache!.leaveOutDeleted();
    }
    for (const { predicate, element } of kept) {
      // such as the draft that an action has made since, and that its user is editing
      if (element && !binding.oCache!.getValue(predicate)) {
        binding.oCache!.addKeptElement(element);
        binding.mPreviousContextsByPath[headerPath + predicate]?.checkUpdate();
      }
    }

    binding.reset();
    if (!binding.mParameters.$$aggregation) {
      // they are in view also where the place of a deleted one can't be filled
      binding.createContexts(0, binding.oCache!.aElements, true);
    }
    binding.renumberContexts();
    binding._fireChange({ reason: 'Change' });
  });
}
