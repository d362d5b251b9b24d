/**
 * What bindings have in common whose contexts others depend on: they read for them, can be suspended with them,
 * and know their changes.
 */

import type { EventHandler } from '../../../base/EventProvider.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import type { Binding, BindingParameters } from '../../Binding.ts';
import type ChangeReason from '../../ChangeReason.ts';
import type { ModelData } from '../../Model.ts';
import changeParameters from './binding/changeParameters.ts';
import childNeeds, { type Decision } from './binding/childNeeds.ts';
import createReadGroupLock from './binding/createReadGroupLock.ts';
import createRefreshPromise, { type RefreshPromise } from './binding/createRefreshPromise.ts';
import type { ParentContext } from './binding/ownCache.ts';
import resolveSelect from './binding/resolveSelect.ts';
import sideEffects from './binding/sideEffects.ts';
import type { Context } from './Context.ts';
import type { _GroupLock } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import type { ChangeListener, Entity } from './lib/cache/types.ts';
import type { QueryOptions } from './lib/queryOptions.ts';
import withODataBinding, { type AnyBinding, type AnyClass } from './ODataBinding.ts';

/** A list or an entity of a V4 model. */
export type ODataParentBinding = InstanceType<
  ReturnType<typeof withODataParentBinding<typeof Binding>>
>;

/** What a cache needs to create an entity; the path of the collection is absolute here. */
export type Creation = [
  groupLock: _GroupLock,
  postPath: string | PromiseLike<string>,
  collectionPath: string,
  transientPredicate: string,
  initialData?: Entity,
  isAtEnd?: boolean,
  onError?: (error: Error) => void,
  onSubmit?: () => void,
  onCancel?: () => void,
];

/** Derives the V4 kind from one of the general classes of bindings. */
function withODataParentBinding<Base extends AnyClass>(BaseClass: Base) {
  // Much of the work lies in functions under `./binding`, which get the binding itself as their
  // first argument. The fields here are therefore public, and a change to what one of them means
  // has to be followed up in those functions too.
  abstract class ODataParentBinding extends withODataBinding(BaseClass) {
    /** What the binding reads: its own options and what its children need. */
    mAggregatedQueryOptions: QueryOptions | undefined = {};
    /** Until the first child has asked. */
    bAggregatedQueryOptionsInitial = true;
    /**
     * Has no prototype, so a child path such as "constructor" finds no inherited member. Undefined
     * only once the binding is destroyed.
     */
    mCanUseCachePromiseByChildPath: Record<string, SyncPromise<Decision>> | undefined =
      Object.create(null);
    aChildCanUseCachePromises: PromiseLike<unknown>[] = [];
    /** Paths of children whose data a binding above has. */
    mChildPathsReducedToParent: Record<string, true> = {};
    /** How many decisions about the cache wait for the children. */
    iCollecting = 0;
    /** Let children go on who wait for the cache, as another one is being decided about. */
    aWaitingDecisions: (() => void)[] = [];

    /**
     * Changes sent and not yet completed. It goes up in `firePatchSent` and down in
     * `firePatchCompleted`, which throws rather than let it fall below 0.
     */
    iPatchCounter = 0;
    /**
     * Turns false with the first failure among overlapping changes, and true again when the last
     * of them has completed.
     */
    bPatchSuccess = true;
    /** For the next read. */
    oReadGroupLock: _GroupLock | undefined;
    /**
     * Null while no refresh waits for a read, undefined after `destroy`.
     */
    oRefreshPromise: RefreshPromise | null | undefined = null;
    /**
     * Set by `suspend`, and gone once a resume has done its work or the binding is destroyed.
     * `_resume` relies on this to see whether there is still something to do.
     */
    oResumePromise: (SyncPromise<void> & { $resolve(): void }) | undefined;

    abstract applyParameters(
      parameters: BindingParameters,
      reason?: ChangeReason | '',
      changedNames?: string[],
    ): void;
    abstract getQueryOptionsFromParameters(): QueryOptions;
    abstract doSuspend(): void;
    abstract fetchValue(
      path: string,
      listener?: ChangeListener | null,
      isCached?: boolean,
    ): SyncPromise<ModelData>;
    abstract override requestSideEffects(
      groupId: string | undefined,
      paths: string[],
      context?: Context,
    ): SyncPromise<unknown>;
    abstract delete(
      groupLock: _GroupLock | null,
      editUrl: string | undefined,
      context: Context,
      etagEntity: Entity | null,
      doNotRequestCount: boolean,
      undelete: () => void,
    ): SyncPromise<void>;
    /** All on which others can depend. */
    abstract getOwnContexts(): Context[];

    getParameterContext?(): Context | null;

    // what the binding reads

    fetchIfChildCanUseCache(
      context: Context,
      childPath: string,
      childOptions?: QueryOptions | SyncPromise<QueryOptions | undefined>,
      isProperty?: boolean,
    ): SyncPromise<string | undefined> {
      return childNeeds.fetchIfChildCanUseCache(this, context, childPath, childOptions, isProperty);
    }

    override fetchOwnAndChildNeeds(
      context: ParentContext,
    ): SyncPromise<QueryOptions | undefined> | undefined {
      // Undefined, not a promise, tells that the children have no say: needs are collected only
      // with `autoExpandSelect`, and not where the parameters ask for data aggregation.
      return this.oModel.bAutoExpandSelect && !_Helper.isDataAggregation(this.mParameters)
        ? childNeeds.fetchOwnAndChildNeeds(this, context)
        : undefined;
    }

    /** The children will ask again. */
    forgetNeeds(): void {
      // The three belong together: with old decisions left in the map, a child that asks again
      // could get an answer based on options that are no longer collected. New objects are set
      // instead of emptying the old ones, so whoever still holds those sees no change.
      this.mAggregatedQueryOptions = {};
      this.bAggregatedQueryOptionsInitial = true;
      this.mCanUseCachePromiseByChildPath = Object.create(null);
    }

    aggregateQueryOptions(
      childOptions: QueryOptions,
      metaPath: string,
      isCacheImmutable?: boolean,
      isProperty?: boolean,
    ): boolean {
      return childNeeds.aggregate(this, childOptions, metaPath, isCacheImmutable, isProperty);
    }

    updateAggregatedQueryOptions(ownOptions: QueryOptions): void {
      childNeeds.update(this, ownOptions);
    }

    fetchResolvedQueryOptions(context: ParentContext): QueryOptions | SyncPromise<QueryOptions> {
      const options = this.getQueryOptionsFromParameters();
      // The result may be plain or a promise, so callers have to cope with both. Without a
      // `$select` of its own the binding has nothing to resolve.
      return this.oModel.bAutoExpandSelect && options.$select
        ? resolveSelect(this, context, options)
        : options;
    }

    /** What applies there: of the binding itself, or else of the one above. */
    getQueryOptionsForPath(path: string, context: ParentContext = this.oContext): QueryOptions {
      // Own parameters win as a whole and are not merged with those from above, even if they say
      // nothing about the path.
      if (!_Helper.isEmptyObject(this.mParameters ?? {})) {
        return _Helper.getQueryOptionsForPath(this.getQueryOptionsFromParameters(), path);
      }
      // A binding without parameters asks on behalf of its child: with the path "Partner", a
      // question for "Address" goes up as "Partner/Address". An absolute binding has nothing above
      // it, and a context that is not of V4 lacks the method; both end with empty options.
      const above = this.bRelative ? (context as Partial<Context> | null | undefined) : undefined;
      return above?.getQueryOptionsForPath?.(_Helper.buildPath(this.sPath, path)) ?? {};
    }

    /** What an operation that is called on the binding's entity asks for as well. */
    getInheritableQueryOptions(): QueryOptions {
      if (this.mLateQueryOptions) {
        // `aggregateExpandSelect` writes into its first argument. The clones keep the late needs
        // out of the options that the present cache was made with.
        const options = _Helper.clone(this.mCacheQueryOptions ?? {});
        _Helper.aggregateExpandSelect(options, _Helper.clone(this.mLateQueryOptions));
        return options;
      }
      // Without options of its own the binding takes the part of its parent's that lies at its
      // path, and the parent may in turn ask further up. The cache's options are handed out as
      // they are, not as a copy, so callers must not change them.
      return (
        this.mCacheQueryOptions ??
        _Helper.getQueryOptionsForPath(
          this.getParentContext()?.getBinding()?.getInheritableQueryOptions(),
          this.sPath,
        )
      );
    }

    changeParameters(parameters: BindingParameters): void {
      // The bare name is the imported function, not this method, so nothing calls itself here. The
      // same holds for `createReadGroupLock` and `createRefreshPromise` below.
      changeParameters(this, parameters);
    }

    // dependents

    getDependentBindings(): AnyBinding[] {
      return this.getOwnContexts().flatMap((context) => this.oModel.getDependentBindings(context));
    }

    refreshDependentBindings(
      ...refresh: Parameters<Context['refreshDependentBindings']>
    ): SyncPromise<unknown> {
      const contexts = this.getOwnContexts();
      return SyncPromise.all(contexts.map((each) => each.refreshDependentBindings(...refresh)));
    }

    /** After side effects: lists whose rows came with the data of this binding follow them. */
    refreshDependentListBindingsWithoutCache(): SyncPromise<unknown> {
      return SyncPromise.all(
        this.getDependentBindings().map((binding) => {
          // Lists are told by their `filter` method. The search ends at a list, whether or not it
          // is refreshed, and goes on below other bindings; those without dependents lack the
          // method and are passed over.
          const isList = 'filter' in binding;
          return isList
            ? binding.oCache === null && binding.refreshInternal('')
            : (binding as ODataParentBinding).refreshDependentListBindingsWithoutCache?.();
        }),
      );
    }

    /** Has the dependents look for changes; where the binding now stands for another resource, it reads that. */
    override checkUpdateInternal(...args: unknown[]): SyncPromise<unknown> {
      // An explicit undefined passes. Anything else throws at once instead of rejecting the
      // promise.
      if (args.length > 0 && args[0] !== undefined) {
        throw new Error(
          'Unsupported operation: kaw.ui.model.odata.v4.ODataParentBinding#checkUpdateInternal must not be called with parameters',
        );
      }
      const updateDependents = () => {
        // rows that are being read again look at their data once that has come
        const contexts = this.getOwnContexts().filter((each) => !each.getList()?.isAwaited(each));
        return SyncPromise.all(contexts.map((context) => context.checkUpdateInternal()));
      };

      // A relative binding can keep its cache while its context comes to stand for another entity.
      // If the cache was read from "Orders('1')/Items" and the path is now "Orders('2')/Items",
      // its data are of no use to the dependents, so the binding reads again instead of updating
      // them. An absolute binding, or one without a cache, has no such path to compare.
      return this.oCachePromise.then((cache) =>
        cache && this.bRelative
          ? this.fetchResourcePath(this.oContext).then((path) =>
              path === cache.getResourcePath() ? updateDependents() : this.refreshInternal(''),
            )
          : updateDependents(),
      );
    }

    override visitSideEffects(
      groupId: string | undefined,
      paths: string[],
      context: Context | undefined,
      promises: PromiseLike<unknown>[],
      prefix = '',
    ): void {
      sideEffects.visit(this, groupId, paths, context, promises, prefix);
    }

    /** The entity above, or the one that the binding's rows belong to, has been created. */
    updateAfterCreate(skipsRefresh?: boolean, groupId?: string): SyncPromise<unknown> {
      // Only passes the news on to the dependents; those that have no such method are skipped.
      return SyncPromise.all(
        this.getDependentBindings().map((binding) =>
          (binding as ODataParentBinding).updateAfterCreate?.(skipsRefresh, groupId),
        ),
      );
    }

    // changes

    /** Creates an entity in the collection at an absolute path, in the cache that has it. */
    createInCache(...creation: Creation): SyncPromise<Entity> {
      return this.oCachePromise.then((cache) => {
        // Climbs until a binding has a cache. One without a cache must have a parent binding,
        // otherwise the promise is rejected with a type error.
        if (!cache) {
          return this.getParentContext()!
            .getBinding()!
            .createInCache(...creation);
        }
        // The collection path stays absolute on the way up, so that the binding that has the cache
        // can make it relative to itself: for a binding at "/Orders('1')", "/Orders('1')/Items"
        // becomes "Items".
        const [groupLock, postPath, collectionPath, ...others] = creation;
        const path = _Helper.getRelativePath(collectionPath, this.getResolvedPath()!)!;
        return cache.create(groupLock, postPath, path, ...others).then((entity) => {
          // Reached only if the creation succeeds; a failure goes straight to the caller.
          this.readAnewNextTime(cache);
          return entity;
        });
      });
    }

    isPatchWithoutSideEffects(): boolean {
      // One setting anywhere up the chain is enough. A false value here does not overrule a true
      // one above.
      return (
        !!this.mParameters?.$$patchWithoutSideEffects ||
        !!this.getParentContext()?.getBinding()?.isPatchWithoutSideEffects()
      );
    }

    firePatchSent(): void {
      this.iPatchCounter += 1;
      if (this.iPatchCounter === 1) {
        this.fireEvent('patchSent');
      }
    }

    /** Once for all changes that were under way at the same time. */
    firePatchCompleted(isSuccess: boolean): void {
      // Each call needs an earlier `firePatchSent`. Two overlapping changes, of which the first
      // fails, count 1, 2, 1, 0: there is one "patchSent", and one "patchCompleted" with `success`
      // false, although the last change went well.
      if (this.iPatchCounter === 0) {
        throw new Error('Completed more PATCH requests than sent');
      }
      this.iPatchCounter -= 1;
      this.bPatchSuccess &&= isSuccess;
      if (this.iPatchCounter === 0) {
        // The outcome is copied and the state reset before the event, so a handler that changes
        // data again starts a new round with a clean state.
        const success = this.bPatchSuccess;
        this.bPatchSuccess = true;
        this.fireEvent('patchCompleted', { success });
      }
    }

    override hasPendingChangesInDependents(
      ignoresKeptAlive = false,
      resourcePathPrefix = '',
    ): boolean {
      // The keys of `mCacheByResourcePath` are compared without a leading slash. The recursion
      // below gets the prefix as it came, and each level strips it for itself. An empty prefix
      // matches all keys.
      const prefix = resourcePathPrefix.replace(/^\//, '');
      const hasChanges = (binding: AnyBinding) => {
        const context = binding.oContext as Context;
        // Changes below a context that is effectively kept alive do not count if the caller
        // ignores those. Contexts that are not of V4 lack the method.
        if (ignoresKeptAlive && context.isEffectivelyKeptAlive?.()) {
          return false;
        }
        // The exemption is handed down only through contexts without an index. Below a row that
        // has one, kept-alive contexts count again.
        const stillIgnores = ignoresKeptAlive && context.iIndex === undefined;
        const { oCache: cache } = binding;
        const ownRequest = !!binding.mParameters?.$$ownRequest;
        // Looks in three places: the present cache, the caches kept for other resource paths, and
        // the dependents further down. While the cache is undecided, the binding itself is asked.
        // With null it has no data of its own, and its changes lie in a cache above. The present
        // cache is left out of the second step, as the first has dealt with it.
        return (
          (cache
            ? cache.hasPendingChangesForPath('', false, stillIgnores && ownRequest)
            : cache === undefined && binding.hasPendingChangesForPath('')) ||
          Object.entries(binding.mCacheByResourcePath ?? {}).some(
            ([path, other]) =>
              other !== cache && path.startsWith(prefix) && other.hasPendingChangesForPath(''),
          ) ||
          binding.hasPendingChangesInDependents(stillIgnores, resourcePathPrefix)
        );
      };

      const path = this.getResolvedPath();
      // A binding without a context depends on nobody and is missed by the first search, yet it
      // can still keep caches with changes. These are found by the path without its slash.
      return (
        this.getDependentBindings().some(hasChanges) ||
        (!!path && this.oModel.withUnresolvedBindings('hasPendingChangesInCaches', path.slice(1)))
      );
    }

    override resetChangesInDependents(
      promises: PromiseLike<unknown>[],
      resourcePathPrefix = '',
    ): void {
      const prefix = resourcePathPrefix.replace(/^\//, '');
      for (const binding of this.getDependentBindings()) {
        // The present cache may still be undecided, so its reset waits and the caller has to await
        // `promises`. Kept caches are reset at once. All levels of the recursion add to the same
        // array.
        promises.push(
          binding.oCachePromise.then((cache) => {
            cache?.resetChangesForPath('');
            binding.resetInvalidDataState();
          }),
        );
        for (const [path, cache] of Object.entries(binding.mCacheByResourcePath ?? {})) {
          if (path.startsWith(prefix)) {
            cache.resetChangesForPath('');
          }
        }
        binding.resetChangesInDependents(promises, resourcePathPrefix);
      }
    }

    // when the binding reads

    createReadGroupLock(groupId?: string, isLocked = false, extraPasses?: number): void {
      createReadGroupLock(this, groupId, isLocked, extraPasses);
    }

    removeReadGroupLock(): void {
      // For a lock that no read has used. The field is cleared too, so that `takeReadGroupLock`
      // cannot hand out a lock that is already released.
      this.oReadGroupLock?.unlock(true);
      this.oReadGroupLock = undefined;
    }

    /** The prepared lock serves one read. */
    takeReadGroupLock(): _GroupLock | undefined {
      // The lock is not released here: whoever takes it has to use or unlock it.
      const lock = this.oReadGroupLock;
      this.oReadGroupLock = undefined;
      return lock;
    }

    /** Settles as the next read does. */
    createRefreshPromise(isSilent?: boolean): RefreshPromise {
      this.oRefreshPromise = createRefreshPromise(isSilent);
      return this.oRefreshPromise;
    }

    resolveRefreshPromise<Read extends PromiseLike<unknown>>(read: Read): Read {
      // The refresh promise follows the read, including its failure. It is then forgotten, so a
      // later read cannot settle it again. The read comes back unchanged, which lets callers wrap
      // it in place, whether or not a refresh is waiting.
      this.oRefreshPromise?.$resolve(read);
      this.oRefreshPromise = null;
      return read;
    }

    isRefreshWithoutBubbling(): boolean {
      return !!this.oRefreshPromise?.$isSilent;
    }

    override suspend(): void {
      // All checks come before the first change, so a call that throws leaves the binding as it
      // was.
      this.checkSuspendable('suspend');
      if (this.bSuspended) {
        throw new Error(`Cannot suspend a suspended binding: ${this}`);
      }
      if (this.hasPendingChanges(true)) {
        throw new Error(`Cannot suspend a binding with pending changes: ${this}`);
      }
      // The empty function is only a start value: the promise calls its executor at once, so the
      // real one is in place when it is attached below.
      let $resolve = () => {};
      const promise = new SyncPromise<void>((resolve) => {
        $resolve = resolve;
      });
      // Set before `doSuspend`, which therefore finds the binding already suspended. The lock goes
      // as well, since no read will use it now and it could hold back its group; `_resume` makes a
      // new one.
      this.bSuspended = true;
      this.oResumePromise = Object.assign(promise, { $resolve });
      this.removeReadGroupLock();
      this.doSuspend();
    }

    /** Ends a suspension; the binding does now what it has put off. */
    override resume(): void {
      this._resume(false);
    }

    /** The same before the next rendering, so that controls can still be made until then. */
    resumeAsync(): Promise<void> {
      // The task has not run when this returns, so `oResumePromise` is still set and can be handed
      // out. It is turned into a native promise.
      this._resume(true);
      return Promise.resolve(this.oResumePromise);
    }

    _resume(isAsync?: boolean): void {
      this.checkSuspendable('resume');
      if (!this.bSuspended) {
        throw new Error(`Cannot resume a not suspended binding: ${this}`);
      }
      const resume = () => {
        // The flag falls first, so that `resumeInternal` works on a binding that is no longer
        // suspended. Those who wait are told last and find everything done. If the binding has
        // been destroyed before a delayed resume runs, the promise is gone and nothing is resumed.
        this.bSuspended = false;
        const promise = this.oResumePromise;
        if (promise) {
          this.resumeInternal(true);
          this.oResumePromise = undefined;
          promise.$resolve();
        }
      };

      // Locked now and not in `resume`, so that the group cannot be sent before the binding has
      // added its read. A delayed resume asks for one extra pass, as its read comes later. Until
      // then the binding still counts as suspended.
      this.createReadGroupLock(this.getGroupId(), true, isAsync ? 1 : 0);
      if (isAsync) {
        this.oModel.addPrerenderingTask(resume);
      } else {
        resume();
      }
    }

    // events

    attachPatchSent(handler: EventHandler, listener?: object): this {
      return this.attachEvent('patchSent', handler, listener);
    }

    detachPatchSent(handler: EventHandler, listener?: object): this {
      return this.detachEvent('patchSent', handler, listener);
    }

    attachPatchCompleted(handler: EventHandler, listener?: object): this {
      return this.attachEvent('patchCompleted', handler, listener);
    }

    detachPatchCompleted(handler: EventHandler, listener?: object): this {
      return this.detachEvent('patchCompleted', handler, listener);
    }

    override destroy(): void {
      this.mAggregatedQueryOptions = undefined;
      this.aChildCanUseCachePromises = [];
      this.mChildPathsReducedToParent = {};
      this.mCanUseCachePromiseByChildPath = undefined;
      this.removeReadGroupLock();
      // No read will come to settle it any more, so it is cancelled before it is dropped.
      this.oRefreshPromise?.$cancel();
      this.oRefreshPromise = undefined;
      this.oResumePromise = undefined;
      super.destroy();
    }

    private checkSuspendable(action: 'suspend' | 'resume'): void {
      // An operation is checked for first, so that it gets its own message even if the binding is
      // relative as well. Other relative bindings are suspended and resumed through their root,
      // not by themselves.
      if (this.oOperation) {
        throw new Error(`Cannot ${action} an operation binding: ${this}`);
      }
      if (!this.isRoot()) {
        throw new Error(`Cannot ${action} a relative binding: ${this}`);
      }
    }
  }
  return ODataParentBinding;
}

export default withODataParentBinding;
