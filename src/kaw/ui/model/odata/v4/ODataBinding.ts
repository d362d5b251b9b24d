/**
 * What lists, entities and single values bound to a V4 model have in common: their group, their cache or the way
 * to that of the binding above, and how they are read again.
 */

import type { EventProvider } from '../../../base/EventProvider.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import type { Binding, BindingParameters } from '../../Binding.ts';
import type ChangeReason from '../../ChangeReason.ts';
import { Context as BaseContext } from '../../Context.ts';
import checkBindingParameters from './binding/checkBindingParameters.ts';
import ownCache, {
  type CallToken,
  type OwnOptions,
  type ParentContext,
} from './binding/ownCache.ts';
import { Context } from './Context.ts';
import type { _Cache } from './lib/_Cache.ts';
import type { _GroupLock } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import type { DeletionCallback } from './lib/cache/deleteEntity.ts';
import type { Entity } from './lib/cache/types.ts';
import type { QueryOptions } from './lib/queryOptions.ts';
import outdateHidden from './model/outdateHidden.ts';
import startAnew from './model/startAnew.ts';
import type { ODataModel } from './ODataModel.ts';
import type { ODataParentBinding } from './ODataParentBinding.ts';

/** Any binding of a V4 model. */
export type AnyBinding = InstanceType<ReturnType<typeof withODataBinding<typeof Binding>>>;

/** Works with the cache that has the data of a path; the second argument is the path within it. */
export type CacheProcessor<Result> = (
  cache: _Cache,
  path: string,
  binding: AnyBinding,
) => Result | PromiseLike<Result>;

// biome-ignore lint/suspicious/noExplicitAny: mixed-in classes have to take any arguments
export type AnyClass = abstract new (...args: any[]) => Binding;

/** Reasons for an update on resumption; a later one tells more than those before it. */
const RESUME_REASONS: ChangeReason[] = ['Context', 'Change', 'Refresh', 'Sort', 'Filter'];

/** Derives the V4 kind from one of the general classes of bindings. */
function withODataBinding<Base extends AnyClass>(BaseClass: Base) {
  abstract class ODataBinding extends BaseClass {
    declare oModel: ODataModel;
    declare oContext: BaseContext | Context | null | undefined;
    /** What it has shown until the deletion of that began, unless somebody has given it another context since. */
    lostContext: Context | undefined;

    sGroupId: string | undefined;
    sUpdateGroupId: string | undefined;
    bSharedRequest: boolean | undefined;
    /** Of a binding that calls an operation. */
    oOperation: object | undefined;

    /** Absent while it is open whether the binding has one; null if it has none. */
    oCache: _Cache | null | undefined = null;
    oCachePromise: SyncPromise<_Cache | null> = SyncPromise.resolve(null);
    /** Made for earlier contexts. */
    mCacheByResourcePath: Record<string, _Cache> | undefined;
    mCacheQueryOptions: QueryOptions | undefined;
    /** What was found to be needed after the cache had read. */
    mLateQueryOptions: QueryOptions | undefined;
    oFetchCacheCallToken: CallToken | undefined;
    fnDeregisterChangeListener: (() => void) | undefined;
    /** Where the data are in those of the binding above. */
    sReducedPath: string | undefined;
    /** The binding gets a cache as soon as the entity above has its key. */
    bReadsWhenCreated = false;
    sResumeChangeReason: ChangeReason | undefined;

    // what each kind of binding gives

    abstract doCreateCache(
      resourcePath: string,
      queryOptions: QueryOptions,
      context?: BaseContext,
      deepResourcePath?: string,
      groupId?: string,
      oldCache?: _Cache | null,
    ): _Cache;
    abstract doFetchOrGetQueryOptions(
      context?: ParentContext,
    ): QueryOptions | undefined | SyncPromise<QueryOptions | undefined>;
    abstract refreshInternal(
      resourcePathPrefix: string,
      groupId?: string,
      checksUpdate?: boolean,
      keepsCacheOnError?: boolean,
    ): SyncPromise<unknown>;
    abstract resumeInternal(checksUpdate?: boolean, parentHasChanges?: boolean): void;
    abstract checkUpdateInternal(...args: unknown[]): SyncPromise<unknown>;
    abstract visitSideEffects(
      groupId: string | undefined,
      paths: string[],
      context: Context | undefined,
      promises: PromiseLike<unknown>[],
      prefix?: string,
    ): void;
    abstract hasPendingChangesInDependents(
      ignoresKeptAlive?: boolean,
      resourcePathPrefix?: string,
    ): boolean;
    abstract resetChangesInDependents(
      promises: PromiseLike<unknown>[],
      resourcePathPrefix?: string,
    ): void;

    /**
     * Answers whether the binding must have no cache now. Below a template there is nothing to read, nor below an
     * entity that the server does not know yet.
     */
    prepareDeepCreate(context: ParentContext, queryOptions?: QueryOptions): boolean {
      this.bReadsWhenCreated = !!queryOptions && Context.isBelowTransient(context);
      return !queryOptions || this.bReadsWhenCreated || Context.isBelowVirtual(context);
    }

    /** Of a binding whose parameters can be changed like properties; answers nothing for other paths. */
    doSetProperty?(
      path: string,
      value: unknown,
      groupLock: _GroupLock | null,
    ): SyncPromise<unknown> | undefined;
    /** Only of bindings that others depend on. */
    fetchOwnAndChildNeeds?(
      context: ParentContext,
    ): SyncPromise<QueryOptions | undefined> | undefined;
    requestSideEffects?(
      groupId: string | undefined,
      paths: string[],
      context?: Context,
    ): PromiseLike<unknown>;

    checkBindingParameters(parameters: BindingParameters, names: readonly string[]): void {
      checkBindingParameters(this, parameters, names);
    }

    // groups

    getGroupId(): string {
      return this.sGroupId ?? this.getParentContext()?.getGroupId() ?? this.oModel.getGroupId();
    }

    getUpdateGroupId(): string {
      return (
        this.sUpdateGroupId ??
        this.getParentContext()?.getUpdateGroupId() ??
        this.oModel.getUpdateGroupId()
      );
    }

    lockGroup(
      groupId?: string,
      isLocked?: boolean,
      isModifying?: boolean,
      cancel?: () => void,
    ): _GroupLock {
      const id = groupId ?? (isModifying ? this.getUpdateGroupId() : this.getGroupId());
      return this.oModel.lockGroup(id, this, isLocked, isModifying, cancel);
    }

    // where the binding stands

    /** The context of another binding, from which the path of this one begins. One that has ended leads nowhere. */
    getParentContext(): Context | undefined {
      const { oContext: context } = this;
      return this.bRelative && context instanceof Context && context.getBinding()
        ? context
        : undefined;
    }

    isRoot(): boolean {
      return !this.bRelative || (!!this.oContext && !(this.oContext instanceof Context));
    }

    /** Nothing for a binding without context. */
    getRootBinding(): AnyBinding | undefined {
      return this.isRoot() ? this : this.getParentContext()?.getBinding()?.getRootBinding();
    }

    isRootBindingSuspended(): boolean {
      return !!this.getRootBinding()?.isSuspended();
    }

    getRootBindingResumePromise(): SyncPromise<unknown> {
      const root = this.getRootBinding() as ODataParentBinding | undefined;
      return root?.oResumePromise ?? SyncPromise.resolve();
    }

    checkSuspended(): void {
      if (this.isRootBindingSuspended()) {
        throw new Error(
          `Must not call method when the binding's root binding is suspended: ${this}`,
        );
      }
    }

    /** The binding reads again when the suspension ends, together with all others. */
    refreshSuspended(_groupId?: string): void {
      this.setResumeChangeReason('Refresh');
    }

    setResumeChangeReason(reason: ChangeReason): void {
      const rank = (each: ChangeReason | undefined) => (each ? RESUME_REASONS.indexOf(each) : -1);
      if (rank(reason) > rank(this.sResumeChangeReason)) {
        this.sResumeChangeReason = reason;
      }
    }

    /** Whether the binding shows a part of something that has yet to be created. */
    isTransient(): boolean {
      return !!this.getResolvedPath()?.includes('($uid=');
    }

    checkTransient(): void {
      if (this.isTransient()) {
        throw new Error(`Must not call method below an entity that is being created: ${this}`);
      }
    }

    /** Whether it shows metadata. */
    isMeta(): boolean {
      return this.sPath.includes('##');
    }

    isUnchangedParameter(name: string, value: unknown): boolean {
      return _Helper.deepEqual(this.mParameters?.[name], value);
    }

    /** Within the binding; nothing for an absolute path that leads elsewhere. */
    getRelativePath(path: string): string | undefined {
      const resolvedPath = this.getResolvedPath();
      return path.startsWith('/') && resolvedPath !== undefined
        ? _Helper.getRelativePath(path, resolvedPath)
        : path;
    }

    /**
     * From there on paths below the binding are shortened where they lead back to an entity above. Changes that
     * the application sends apart from those above stay with their own data.
     */
    getBaseForPathReduction(): string {
      const above = this.getParentContext()?.getBinding();
      const isApart =
        !above ||
        (above.getUpdateGroupId() !== this.getUpdateGroupId() &&
          this.oModel.isApiGroup(this.getUpdateGroupId()));
      const basePath = isApart ? this.getResolvedPath() : above.getBaseForPathReduction();
      if (!basePath) {
        // somebody still has a row of a list whose own entity is gone
        throw new Error(`The context above has ended: ${this}`);
      }
      return basePath;
    }

    override _dependsOnContext(): boolean {
      return this.bRelative;
    }

    override _readContext(): void {
      this.oModel.registry.follow(this, this.oContext);
    }

    /** Whoever sets a context, also none, means that what was lost stays away. */
    takesOtherContext(context: ParentContext): boolean {
      this.lostContext = undefined;
      return BaseContext.hasChanged(this.oContext ?? null, context ?? null);
    }

    /** Without telling anybody. */
    storeContext(context: ParentContext): void {
      this.oContext = context;
      if (this.bRelative) {
        this._readContext();
      }
    }

    /** The entity with the predicate of the client has got its key. */
    adjustPredicate(transientPredicate: string, predicate: string): void {
      this.sReducedPath = this.sReducedPath?.replace(transientPredicate, () => predicate);
      if (this.bReadsWhenCreated && !Context.isBelowTransient(this.oContext)) {
        this.fetchCache(this.oContext);
        this.checkUpdate();
      }
    }

    // the cache

    fetchOrGetQueryOptionsForOwnCache(
      context: ParentContext,
      ignoresParentCache?: boolean,
    ): OwnOptions | SyncPromise<OwnOptions> {
      return ownCache.fetchQueryOptions(this, context, ignoresParentCache);
    }

    fetchCache(
      context: ParentContext,
      ignoresParentCache?: boolean,
      keepsQueryOptions?: boolean,
      groupId?: string,
    ): void {
      ownCache.fetch(this, context, ignoresParentCache, keepsQueryOptions, groupId);
    }

    createAndSetCache(
      queryOptions: QueryOptions,
      resourcePath: string,
      context: ParentContext,
      groupId?: string,
      oldCache?: _Cache | null,
    ): _Cache {
      return ownCache.createAndSet(this, queryOptions, resourcePath, context, groupId, oldCache);
    }

    fetchResourcePath(context?: ParentContext): SyncPromise<string | undefined> {
      return ownCache.fetchResourcePath(this, context);
    }

    /**
     * Lets the processor work with the cache that has the data of the path, here or above. With `isSync` a cache
     * that is not there yet counts as none.
     */
    withCache<Result>(
      processor: CacheProcessor<Result>,
      path = '',
      isSync = false,
      alsoWithoutCache = false,
    ): SyncPromise<Result | undefined> {
      return (isSync ? SyncPromise.resolve(this.oCache) : this.oCachePromise).then((cache) => {
        const relativePath = this.getRelativePath(path);
        if (cache && relativePath !== undefined) {
          return processor(cache, relativePath, this);
        }
        if (cache === undefined) {
          return undefined;
        }
        if (!cache && this.oOperation) {
          return alsoWithoutCache
            ? processor(cache as unknown as _Cache, relativePath!, this)
            : undefined;
        }
        return this.getParentContext()?.withCache(
          processor,
          path.startsWith('/') ? path : _Helper.buildPath(this.sPath, path),
          isSync,
          alsoWithoutCache,
        );
      }) as SyncPromise<Result | undefined>;
    }

    /** With `isCached` within the call, if it is decided which cache the binding has. */
    fetchOwnCache(isCached?: boolean): SyncPromise<_Cache | null> {
      return isCached && this.oCache !== undefined
        ? SyncPromise.resolve(this.oCache)
        : this.oCachePromise;
    }

    /** What has been read from another cache meanwhile is outdated. */
    checkSameCache(cache: _Cache): void {
      if (this.oCache !== cache) {
        throw _Helper.createCanceledError(
          `${this} is ignoring response from inactive cache: ${cache.getResourcePath()}`,
        );
      }
    }

    deregisterChangeListener(): void {
      this.fnDeregisterChangeListener?.();
      this.fnDeregisterChangeListener = undefined;
    }

    /**
     * Forgets what was read for contexts at or below the path. The present cache stays in use. With the last flag, what
     * the user has left unsaved at another context is there again when the binding comes back to that. Once it is saved
     * or taken back, that context is read anew, too.
     */
    removeCachesAndMessages(
      resourcePathPrefix: string,
      keepsMessages?: boolean,
      keepsUnsaved?: boolean,
    ): void {
      if (!keepsMessages) {
        this.oCache?.removeMessages();
      }
      for (const [path, cache] of this.getCachesBelow(resourcePathPrefix)) {
        if (keepsUnsaved && cache !== this.oCache && cache.hasPendingChangesForPath('')) {
          cache.$isOutdated = true;
          continue;
        }
        if (!keepsMessages) {
          cache.removeMessages();
        }
        delete this.mCacheByResourcePath![path];
      }
    }

    /** When another context leads to these data, or the binding comes back and nothing is left unsaved there. */
    readAnewNextTime(cache: _Cache): void {
      if (cache !== this.oCache && cache.hasPendingChangesForPath('')) {
        cache.$isOutdated = true;
      } else {
        delete this.mCacheByResourcePath?.[cache.getResourcePath()];
      }
    }

    getCachesBelow(resourcePathPrefix = ''): [resourcePath: string, cache: _Cache][] {
      return Object.entries(this.mCacheByResourcePath ?? {}).filter(([, cache]) =>
        _Helper.hasPathPrefix(cache.$deepResourcePath!, resourcePathPrefix),
      );
    }

    /** The callback hears where the entity has left and come back; so does whoever had deleted it. */
    deleteFromCache(
      groupLock: _GroupLock | null,
      editUrl: string | undefined,
      path: string,
      etagEntity: Entity | null | undefined,
      callback: DeletionCallback,
    ): SyncPromise<void> {
      return this.withCache(
        (cache, cachePath) => cache._delete(groupLock, editUrl, cachePath, etagEntity, callback),
        path,
      );
    }

    /** That of the entity itself, where the binding has it. */
    findContextForCanonicalPath(_canonicalPath: string): Context | undefined {
      return undefined;
    }

    /** Of entities that are shown apart from lists. */
    get formContexts(): Context[] {
      return [];
    }

    /** The model has deleted the entity. */
    onDelete(_canonicalPath: string): void {}

    /** The entity was changed to this elsewhere, or deleted, while the binding keeps it for later without a context. */
    outdateHidden(_canonicalPath: string, _entity?: Entity): void {}

    /** Settles when the binding has what it is reading now. */
    getRunningRead(): SyncPromise<unknown> | undefined {
      return undefined;
    }

    // reading again

    /** Has the binding read again; failures are reported. */
    override refresh(groupId?: unknown): void {
      this.requestRefresh(typeof groupId === 'string' ? groupId : undefined).catch(
        this.oModel.getReporter(),
      );
    }

    requestRefresh(groupId?: string): Promise<void> {
      if (!this.isRoot() && !this.mParameters?.$$ownRequest) {
        throw new Error('Refresh on this binding is not supported');
      }
      if (this.hasHeldChanges()) {
        throw new Error('Cannot refresh due to pending changes');
      }
      _Helper.checkGroupId(groupId);
      if (this.isResolved()) {
        outdateHidden(this.oModel, this.getResolvedPath()!);
      }
      const refreshed = startAnew(this.oModel)
        ? this.oCachePromise
        : this.refreshInternal('', groupId, true);
      return Promise.resolve(refreshed).then(() => undefined);
    }

    /** The paths lead through the metadata, from the root of the service. */
    requestAbsoluteSideEffects(
      groupId: string | undefined,
      absolutePaths: string[],
    ): PromiseLike<unknown> | undefined {
      const resolvedPath = this.getResolvedPath();
      if (this.oCache === undefined || !resolvedPath) {
        return undefined;
      }
      const metaPath = _Helper.getMetaPath(resolvedPath);
      const isAbove = absolutePaths.some(
        (path) => path !== metaPath && _Helper.hasPathPrefix(metaPath, path),
      );
      const paths = isAbove ? [''] : _Helper.stripPathPrefix(metaPath, absolutePaths);
      if (paths.length === 0) {
        return undefined;
      }
      return this.requestSideEffects
        ? this.requestSideEffects(groupId, paths)
        : this.refreshInternal('', groupId, true, true);
    }

    override checkUpdate(_force?: boolean): void {
      this.checkUpdateInternal().catch(this.oModel.getReporter());
    }

    // changes that the server does not have yet

    /** With the flag, those count not that outlive a refresh of the binding. */
    hasPendingChanges(ignoresKeptAlive = false): boolean {
      return (
        this.isResolved() &&
        (this.hasPendingChangesForPath('', ignoresKeptAlive) ||
          this.hasPendingChangesInDependents(ignoresKeptAlive))
      );
    }

    /**
     * Whether changes wait for somebody to submit them, who has to decide first what becomes of them. Those that go
     * out by themselves hold nobody up: data that are read anew take them along.
     */
    hasHeldChanges(): boolean {
      return this.hasPendingChanges(true) && this.oModel.isApiGroup(this.getUpdateGroupId());
    }

    hasPendingChangesForPath(path: string, ignoresKeptAlive = false): boolean {
      const ignoresOwnCreates =
        ignoresKeptAlive && (this.isRoot() || !!this.mParameters?.$$ownRequest);
      return (
        this.withCache(
          (cache, cachePath) =>
            cache.hasPendingChangesForPath(cachePath, ignoresKeptAlive, ignoresOwnCreates),
          path,
          true,
        ).unwrap() === true
      );
    }

    /** Of a binding that depends on a context, as far as they concern what is at or below the path. */
    _hasPendingChanges(ignoresKeptAlive: boolean, resourcePathPrefix: string): boolean {
      return (
        this.hasPendingChangesForPath('', ignoresKeptAlive) ||
        this.hasPendingChangesInCaches(resourcePathPrefix.replace(/^\//, '')) ||
        this.hasPendingChangesInDependents(ignoresKeptAlive, resourcePathPrefix)
      );
    }

    hasPendingChangesInCaches(resourcePathPrefix: string): boolean {
      return this.getCachesBelow(resourcePathPrefix).some(([, cache]) =>
        cache.hasPendingChangesForPath(''),
      );
    }

    /** Takes back all changes that have not been sent, and what was typed in vain. */
    resetChanges(): Promise<void> {
      const promises: PromiseLike<unknown>[] = [];
      this.checkSuspended();
      this.resetChangesForPath('', promises);
      this.resetChangesInDependents(promises);
      this.resetInvalidDataState();
      return Promise.all(promises).then(() => undefined);
    }

    resetChangesForPath(path: string, promises: PromiseLike<unknown>[]): void {
      promises.push(
        this.withCache((cache, cachePath) => cache.resetChangesForPath(cachePath), path),
      );
    }

    _resetChanges(resourcePathPrefix: string): Promise<unknown> {
      const promises: PromiseLike<unknown>[] = [];
      this.resetChangesForPath('', promises);
      for (const [, cache] of this.getCachesBelow(resourcePathPrefix.replace(/^\//, ''))) {
        cache.resetChangesForPath('');
      }
      this.resetChangesInDependents(promises, resourcePathPrefix);
      this.resetInvalidDataState();
      return Promise.all(promises);
    }

    resetInvalidDataState(): void {}

    // events

    /** Those for loading go on to the model, unless the user need not know of it. */
    override getEventingParent(): EventProvider {
      return this.oModel;
    }

    override fireDataRequested(isSilent?: unknown): void {
      this.fireEvent('dataRequested', undefined, false, !isSilent);
    }

    override fireDataReceived(parameters?: Record<string, unknown>, isSilent?: boolean): void {
      this.fireEvent('dataReceived', parameters, false, !isSilent);
    }

    override toString(): string {
      const path = this.bRelative ? `${this.oContext}|${this.sPath}` : this.sPath;
      return `${this.getMetadata().getName()}: ${path}`;
    }

    override destroy(): void {
      this.mCacheByResourcePath = undefined;
      this.deregisterChangeListener();
      this.oCachePromise.then((cache) => cache?.setActive(false)).caught();
      this.oCache = null;
      this.oCachePromise = SyncPromise.resolve(null);
      this.mCacheQueryOptions = undefined;
      this.mLateQueryOptions = undefined;
      this.oFetchCacheCallToken = undefined;
      super.destroy();
      this.oContext = undefined;
    }
  }
  return ODataBinding;
}

export default withODataBinding;
