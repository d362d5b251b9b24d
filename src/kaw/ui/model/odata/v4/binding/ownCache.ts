/**
 * Decides whether a binding has data of its own or reads those of the binding above it, and makes its cache.
 * While that is open, `oCache` is absent. Decisions can overtake each other; only the latest one counts.
 */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context as BaseContext } from '../../../Context.ts';
import { Context } from '../Context.ts';
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { SingleCache } from '../lib/cache/SingleCache.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { AnyBinding } from '../ODataBinding.ts';

export type ParentContext = BaseContext | Context | null | undefined;

/** Marks the latest decision. */
export interface CallToken<Cache = _Cache> {
  /** The cache that will be replaced. */
  oOldCache?: Cache | null;
}

export interface OwnOptions {
  /** Absent when the binding gets no cache. */
  mQueryOptions?: QueryOptions;
  /** Where the binding finds its data in those of the binding above. */
  sReducedPath?: string;
}

/** Of an entity that is known by its position, or by a predicate of the client. */
const NOT_CANONICAL = /\/-?\d+(?=\/|$)|\(\$uid=/;

const ownCache = {
  fetchQueryOptions(
    binding: AnyBinding,
    context: ParentContext,
    ignoresParent?: boolean,
  ): OwnOptions | SyncPromise<OwnOptions> {
    const { oModel: model, sPath: path, mParameters: parameters } = binding;
    const resolvedPath = model.resolve(path, context);
    const answer = (mQueryOptions?: QueryOptions, sReducedPath = resolvedPath): OwnOptions => ({
      ...(mQueryOptions && { mQueryOptions }),
      ...(sReducedPath && { sReducedPath }),
    });
    // controls may still have a context that has ended
    const hasEnded = context instanceof Context && !context.getBinding();
    if (binding.oOperation || !resolvedPath || hasEnded || binding.isMeta()) {
      return answer();
    }

    const own = SyncPromise.resolve(
      binding.fetchOwnAndChildNeeds?.(context) ?? binding.doFetchOrGetQueryOptions(context),
    ) as SyncPromise<QueryOptions | undefined>;
    // what is being created is sent as a whole, so that parts of it share its data
    const isBelowTransient = Context.isBelowTransient(context);
    const hasParameters = !!parameters && Object.keys(parameters).length > 0 && !isBelowTransient;
    let options: SyncPromise<OwnOptions>;

    if (ignoresParent || !binding.bRelative || !(context instanceof Context)) {
      options = own.then((queryOptions) => answer(queryOptions ?? {}));
    } else if (!model.bAutoExpandSelect) {
      options = own.then((queryOptions) =>
        answer(
          hasParameters || !_Helper.isEmptyObject(queryOptions ?? {})
            ? (queryOptions ?? {})
            : undefined,
        ),
      );
    } else if (
      !isBelowTransient &&
      Object.keys(parameters ?? {}).some((name) => !/^\$[^$]/.test(name))
    ) {
      options = own.then((queryOptions) => answer(queryOptions ?? {}));
    } else {
      options = context
        .getBinding()!
        .fetchIfChildCanUseCache(context, path, own, !parameters)
        .then((reducedPath) =>
          reducedPath
            ? answer(undefined, reducedPath)
            : own.then((queryOptions) => answer(queryOptions ?? {})),
        );
    }
    return options.isFulfilled() ? options.getResult() : options;
  },

  fetch(
    binding: AnyBinding,
    givenContext: ParentContext,
    ignoresParent?: boolean,
    keepsOptions?: boolean,
    groupId?: string,
  ): void {
    const { oModel: model, oCache: currentCache } = binding;
    const context = binding.bRelative ? givenContext : undefined;
    const oldCache =
      currentCache === undefined ? binding.oFetchCacheCallToken?.oOldCache : currentCache;
    if (keepsOptions && !currentCache) {
      if (currentCache === undefined) {
        throw new Error('Unsupported bKeepQueryOptions while oCachePromise is pending');
      }
      return;
    }

    const token: CallToken = { oOldCache: oldCache };
    const ifLatest = <T>(goOn: () => T | SyncPromise<T>) =>
      binding.oFetchCacheCallToken === token ? goOn() : followLatest(binding, oldCache);
    const install = (queryOptions: QueryOptions, resourcePath: string) => {
      binding.oFetchCacheCallToken = undefined;
      return binding.createAndSetCache(queryOptions, resourcePath, context, groupId, oldCache);
    };
    binding.oCache = undefined;
    binding.oFetchCacheCallToken = token;

    if (keepsOptions) {
      const { mCacheQueryOptions } = binding;
      binding.oCachePromise = SyncPromise.resolve(Promise.resolve()).then(() =>
        ifLatest(() => install(mCacheQueryOptions!, oldCache!.getResourcePath())),
      );
    } else {
      binding.mCacheQueryOptions = undefined;
      binding.oCachePromise = SyncPromise.all([
        binding.fetchOrGetQueryOptionsForOwnCache(context, ignoresParent),
        model.oRequestor.ready(),
      ]).then(([{ mQueryOptions, sReducedPath }]) =>
        ifLatest<_Cache | null>(() => {
          binding.sReducedPath = sReducedPath;
          if (binding.prepareDeepCreate(context, mQueryOptions)) {
            binding.oFetchCacheCallToken = undefined;
            if (oldCache) {
              binding.deregisterChangeListener();
              leave(binding, oldCache);
            }
            binding.oCache = null;
            return null;
          }
          return binding
            .fetchResourcePath(context)
            .then((resourcePath) =>
              ifLatest(() =>
                model
                  .waitForKeepAliveBinding(binding)
                  .then(() => ifLatest(() => install(mQueryOptions!, resourcePath!))),
              ),
            );
        }),
      );
    }
    binding.oCachePromise.catch(model.getReporter());
  },

  createAndSet(
    binding: AnyBinding,
    queryOptions: QueryOptions,
    resourcePath: string,
    context: ParentContext,
    groupId?: string,
    oldCache?: _Cache | null,
  ): _Cache {
    const { oModel: model, mLateQueryOptions } = binding;
    const options: QueryOptions = { ...model.mUriParameters, ...queryOptions };
    const stopListening = binding.fnDeregisterChangeListener;
    binding.fnDeregisterChangeListener = undefined;
    binding.mCacheQueryOptions = options;

    const cache = binding.bRelative
      ? getOrCreateForContext(binding, options, resourcePath, context!, groupId, oldCache)
      : binding.doCreateCache(resourcePath, options, undefined, undefined, groupId, oldCache);
    if (oldCache === cache) {
      binding.fnDeregisterChangeListener = stopListening;
    } else {
      stopListening?.();
      leave(binding, oldCache);
    }
    if (mLateQueryOptions) {
      cache.setLateQueryOptions(mLateQueryOptions);
    }
    binding.oCache = cache;
    return cache;
  },

  /** An entity has one path in the service, whatever way the binding has come to it. */
  fetchResourcePath(
    binding: AnyBinding,
    context: ParentContext = binding.oContext,
  ): SyncPromise<string | undefined> {
    if (!binding.bRelative) {
      return SyncPromise.resolve(binding.sPath.slice(1));
    }
    if (!context) {
      return SyncPromise.resolve(undefined);
    }
    const path = context.getPath();
    const needsCanonicalPath =
      context instanceof Context &&
      (binding.mParameters?.$$canonicalPath ||
        (!binding.isTransient() && NOT_CANONICAL.test(path)));
    return SyncPromise.resolve(needsCanonicalPath ? context.fetchCanonicalPath() : path).then(
      (basePath) => _Helper.buildPath(basePath, binding.sPath).slice(1),
    );
  },
};
export default ownCache;

/**
 * What is unsaved there is in view again when the binding comes back, and is taken back with all changes, also if the
 * cache was to be forgotten since something in it had been saved.
 */
function leave(binding: AnyBinding, cache: _Cache | null | undefined): void {
  cache?.setActive(false);
  if (binding.mCacheByResourcePath && cache?.hasPendingChangesForPath('')) {
    binding.mCacheByResourcePath[cache.getResourcePath()] ??= cache;
  }
}

/** For a decision that has been overtaken. */
function followLatest(
  binding: AnyBinding,
  oldCache: _Cache | null | undefined,
): SyncPromise<_Cache> {
  return binding.oCachePromise.then((cache) => {
    if (!cache || cache !== oldCache) {
      throw _Helper.createCanceledError('Cache discarded as a new cache has been created');
    }
    return cache;
  });
}

/** A binding that comes back to a context goes on with what it has read there. */
function getOrCreateForContext(
  binding: AnyBinding,
  options: QueryOptions,
  resourcePath: string,
  context: BaseContext,
  groupId?: string,
  oldCache?: _Cache | null,
): _Cache {
  const generation = context instanceof Context ? context.getGeneration() : 0;
  const known = binding.mCacheByResourcePath?.[resourcePath];
  const isUnread = (known as Partial<SingleCache> | undefined)?.oPromise?.isRejected();
  const isOutdated = isUnread || (known?.$isOutdated && !known.hasPendingChangesForPath(''));
  if (known && !isOutdated && known.$generation! >= generation) {
    if (known !== oldCache) {
      known.setActive(true);
    }
    return known;
  }

  const deepResourcePath = binding.oModel.resolve(binding.sPath, context)!.slice(1);
  const cache = binding.doCreateCache(
    resourcePath,
    options,
    context,
    deepResourcePath,
    groupId,
    oldCache,
  );
  if (!binding.bSharedRequest) {
    binding.mCacheByResourcePath ??= Object.create(null) as Record<string, _Cache>;
    binding.mCacheByResourcePath[resourcePath] = cache;
  }
  cache.$deepResourcePath = deepResourcePath;
  cache.$generation = generation;
  return cache;
}
