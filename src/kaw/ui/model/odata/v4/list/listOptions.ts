/** Turns parameters, filters and sorters of a list into what its cache asks the service for. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { BindingParameters } from '../../../Binding.ts';
import type ChangeReason from '../../../ChangeReason.ts';
import { Sorter } from '../../../Sorter.ts';
import type { ParentContext } from '../binding/ownCache.ts';
import { _AggregationCache } from '../lib/_AggregationCache.ts';
import _AggregationHelper from '../lib/_AggregationHelper.ts';
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { Aggregation } from '../lib/aggregation/Aggregation.ts';
import type { CollectionCache } from '../lib/cache/CollectionCache.ts';
import type { ListCache } from '../lib/cache/ListCache.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import fetchFilter from './fetchFilter.ts';
import partsAbove from './partsAbove.ts';

/**
 * `$metaPath` records which context's meta path the options were made for, so that `fetch` can
 * tell whether a stored promise still fits.
 */
export type OptionsPromise = SyncPromise<QueryOptions | undefined> & { $metaPath?: string };

const listOptions = {
  // Checks come first and throw before the binding is changed. Then the new parameters are stored,
  // and at last the list is read anew, unless nothing relevant changed or the binding is
  // suspended. An empty `reason` means that a read may be skipped; an undefined one always goes
  // on.
  apply(
    binding: ODataListBinding,
    parameters: BindingParameters,
    reason?: ChangeReason | '',
    changedNames: string[] = [],
  ): void {
    const { $$aggregation, $$getKeepAliveContext, $apply } = parameters;
    if ($$getKeepAliveContext && $apply) {
      throw new Error('Cannot combine $$getKeepAliveContext and $apply');
    }
    if ($$aggregation && $apply) {
      throw new Error('Cannot combine $$aggregation and $apply');
    }
    // The former values have to be read before the binding's fields are overwritten below. On the
    // first call there are none yet.
    const { $$aggregation: oldAggregation, $$clearSelectionOnFilter: canClear } =
      binding.mParameters ?? {};
    const { $apply: oldApply } = binding.mQueryOptions ?? {};
    const queryOptions = binding.oModel.buildQueryOptions(parameters, true);
    if ($$aggregation) {
      // Both an undefined and an empty reason lead to validation; with any other reason it is
      // skipped.
      if (!reason) {
        _AggregationHelper.validateAggregationAndSetPath(
          $$aggregation,
          binding.oModel.bAutoExpandSelect,
          (path) => binding.oModel.getMetaModel().fetchObject(path),
          binding.getResolvedPath(),
        );
      }
      queryOptions.$apply = _AggregationHelper.buildApply($$aggregation).$apply;
    }

    // The former parameters decide whether clearing is wanted. A changed search within
    // `$$aggregation` counts like a changed `$search`.
    const clearsSelection =
      !!canClear &&
      (changedNames.some((name) => name === '$filter' || name === '$search') ||
        $$aggregation?.search !== oldAggregation?.search);
    binding.mQueryOptions = queryOptions;
    // The stored promise was built from the former parameters, and `fetch` would go on returning
    // it for the same meta path.
    binding.oQueryOptionsPromise = undefined;
    binding.mParameters = parameters;
    if (changedNames.length > 0) {
      // True only if nothing but order and filter changed: `$filter` together with `$search` gives
      // false.
      binding.setResetViaSideEffects(
        changedNames.every((name) => name === '$orderby' || name === '$filter'),
      );
    }
    // If the aggregation is missing before or after, comparing `$apply` is enough.
    const isSame =
      queryOptions.$apply === oldApply &&
      (!$$aggregation || !oldAggregation || isSameAggregation($$aggregation, oldAggregation));
    // After a failed read even unchanged parameters lead to a new attempt.
    if (reason === '' && isSame && !binding.bReadFailed) {
      return;
    }
    const aggregationReason = binding.bHasAnalyticalInfo ? 'Change' : 'Filter';
    const actualReason = reason === '' ? aggregationReason : reason;
    // Only the reason is remembered while suspended; no cache is made here.
    if (binding.isRootBindingSuspended()) {
      binding.setResumeChangeReason(actualReason as ChangeReason);
      return;
    }
    listOptions.readAnew(binding, actualReason, clearsSelection);
  },

  /** Another cache, without the rows of the present one. */
  readAnew(binding: ODataListBinding, reason?: ChangeReason, clearsSelection?: boolean): void {
    if (clearsSelection) {
      binding.oHeaderContext?.setSelected(false);
    }
    // This needs the old cache, so it has to come before the caches are removed.
    if (binding.oCache?.hasPendingChangesForPath('')) {
      partsAbove.outdate(binding);
    }
    // Noted now, because `fetchCache` below can give the binding a cache.
    const hasOwnRows = !!binding.oCache;
    binding.removeCachesAndMessages('');
    binding.fetchCache(binding.oContext);
    partsAbove.waitForChanges(binding);
    if (!hasOwnRows) {
      partsAbove.handOver(binding);
    }
    binding.reset(reason);
    binding.oHeaderContext?.checkUpdate();
  },

  /** All rows of a list above have the same meta path, so that their lists share the answer. */
  fetch(binding: ODataListBinding, context: ParentContext): SyncPromise<QueryOptions | undefined> {
    const { oModel: model, oQueryOptionsPromise: known } = binding;
    const metaPath = context ? _Helper.getMetaPath(context.getPath()) : undefined;
    if (known && known.$metaPath === metaPath) {
      return known;
    }

    // An unresolved path counts as an empty one.
    const listPath = _Helper.getMetaPath(model.resolve(binding.sPath, context) ?? '');
    const promise: OptionsPromise = SyncPromise.resolve(
      binding.fetchResolvedQueryOptions(context) as SyncPromise<QueryOptions>,
    )
      .then((options: QueryOptions) =>
        // what the aggregation is made of is read from the metadata at once; the list may have ended by now
        binding.mParameters?.$$aggregation
          ? model
              .getMetaModel()
              .fetchObject(`${listPath}/`)
              .then(() => options)
          : options,
      )
      .then((options: QueryOptions) =>
        fetchFilter(binding, model.getMetaModel(), listPath, options.$filter).then((filters) =>
          _Helper.mergeQueryOptions(options, binding.getOrderby(options.$orderby), filters),
        ),
      );
    // Set on the end of the chain, as each `then` returns a new promise and only this one is
    // stored.
    promise.$metaPath = metaPath;
    binding.oQueryOptionsPromise = promise;
    return promise;
  },

  // Sorters come first and the static order last, so it only decides among rows the sorters leave
  // equal: a descending sorter for `Name` and the static `ID` give `Name desc,ID`. Without either
  // the result is an empty string.
  getOrderby(binding: ODataListBinding, staticOrder?: string): string {
    const orders = binding.aSorters.map((sorter) => {
      if (!(sorter instanceof Sorter)) {
        throw new Error(`Unsupported sorter: ${sorter} - ${binding}`);
      }
      return sorter.getPath() + (sorter.isDescending() ? ' desc' : '');
    });
    return [...orders, ...(staticOrder ? [staticOrder] : [])].join(',');
  },

  /** A list without parameters goes on as the binding above has read its rows. */
  inherit(binding: ODataListBinding, options: QueryOptions, context: ParentContext): QueryOptions {
    if (!_Helper.isEmptyObject(binding.mParameters)) {
      return options;
    }
    const inherited = binding.getQueryOptionsForPath('', context);
    const own = { ...options };
    if (own.$orderby && inherited.$orderby) {
      own.$orderby = `${own.$orderby},${inherited.$orderby}`;
    }
    // Both sides get parentheses, since either may contain an `or` that would otherwise bind more
    // weakly than the `and` between them.
    if (own.$filter && inherited.$filter) {
      own.$filter = `(${own.$filter}) and (${inherited.$filter})`;
    }
    // Cloned, so that merging below does not change objects that belong to the binding above.
    const { $expand, $select } = _Helper.clone(inherited);
    // Later arguments win, so the list's own options override inherited ones. Order and filter
    // were combined beforehand for that reason.
    const merged = _Helper.merge({} as QueryOptions, inherited, own);
    _Helper.aggregateExpandSelect(merged, {
      ...($expand && { $expand }),
      ...($select && { $select }),
    });
    return merged;
  },

  // Prefers caches in this order: the old hierarchy cache after a reset, the old list cache after
  // a reset if it holds rows that must survive, a cache taken over with its kept contexts, and
  // finally a new one.
  createCache(
    binding: ODataListBinding,
    resourcePath: string,
    queryOptions: QueryOptions,
    context: ParentContext,
    deepResourcePath?: string,
    groupId?: string,
    oldCache?: _Cache | null,
  ): _Cache {
    const { bResetViaSideEffects: isViaSideEffects, bSharedRequest, oModel: model } = binding;
    const { $$aggregation } = binding.mParameters;
    const keptPredicates = binding.getKeepAlivePredicates();
    // Applies to one cache only, so it is cleared once it has been read above.
    binding.bResetViaSideEffects = undefined;
    const isSameList =
      oldCache?.getResourcePath() === resourcePath &&
      oldCache.$deepResourcePath === deepResourcePath;
    // Created, deleted, kept or changed rows would be lost with a new cache. One of these is
    // enough to keep the old one.
    const holdsRows =
      !!(oldCache as ListCache | null | undefined)?.aElements.$created ||
      binding.iDeletedContexts > 0 ||
      keptPredicates.length > 0 ||
      !!oldCache?.hasPendingChangesForPath('');
    // A hierarchy is reset in place whether or not it holds such rows.
    if (isSameList && oldCache instanceof _AggregationCache && $$aggregation?.hierarchyQualifier) {
      if (isViaSideEffects) {
        oldCache.resetOutOfPlace();
      }
      const resetGroupId = isViaSideEffects ? binding.getGroupId() : groupId;
      const isGrouped = binding.isGrouped();
      oldCache.reset(keptPredicates, resetGroupId, queryOptions, $$aggregation, isGrouped);
      return oldCache;
    }
    if (isSameList && holdsRows && !$$aggregation) {
      (oldCache as CollectionCache).reset(keptPredicates, groupId, queryOptions);
      return oldCache;
    }

    // Only from here on are options inherited from above; the resets receive the list's own.
    const options = listOptions.inherit(binding, queryOptions, context);
    const taken = binding.getCacheAndMoveKeepAliveContexts(resourcePath, options);
    if (taken && !$$aggregation) {
      return setUp(binding, taken as CollectionCache, oldCache);
    }
    // A plain cache cannot serve aggregated data. It is given up here, and its kept elements are
    // copied into the new cache below.
    taken?.setActive(false);

    const cache = _AggregationCache.create(
      model.oRequestor,
      resourcePath,
      deepResourcePath,
      options,
      $$aggregation,
      model.bAutoExpandSelect || '$$separate' in binding.mParameters,
      bSharedRequest,
      binding.isGrouped(),
    );
    // The predicates are asked for again, because taking over a cache can have brought more kept
    // contexts than `keptPredicates` holds.
    for (const predicate of taken ? binding.getKeepAlivePredicates() : []) {
      cache.addKeptElement(taken!.getValue(predicate));
    }
    return cache instanceof _AggregationCache ? cache : setUp(binding, cache, oldCache);
  },
};
export default listOptions;

function setUp(
  binding: ODataListBinding,
  cache: CollectionCache,
  oldCache: _Cache | null | undefined,
): CollectionCache {
  cache.setSeparate(binding.mParameters.$$separate);
  if (cache === oldCache) {
    // it was shared, and has been counted once more
    cache.setActive(false);
  } else if (binding.bSharedRequest) {
    cache.registerChangeListener('', binding);
  } else if (oldCache?.getResourcePath() === cache.getResourcePath()) {
    // Elements are taken over only from a cache for the same resource path, as others would belong
    // to a different collection.
    cache.takeFormerElements(oldCache as CollectionCache);
  }
  return cache;
}

/** Whatever has been found out about them. */
function isSameAggregation(first: Aggregation, second: Aggregation): boolean {
  // Entries whose names begin with `$` are left out, so two aggregations that differ only in those
  // count as the same and cause no new read.
  const given = (aggregation: Aggregation) =>
    Object.fromEntries(Object.entries(aggregation).filter(([name]) => !name.startsWith('$')));
  return _Helper.deepEqual(given(first), given(second));
}
