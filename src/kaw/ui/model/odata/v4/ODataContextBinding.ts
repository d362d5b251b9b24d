/**
 * Binds a control to one entity of a V4 service: what lies below the control becomes relative to it. The entity is
 * read by the binding itself, or comes with the data of the binding above.
 */
import { declareClass } from '../../../base/declareClass.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import type { BindingParameters } from '../../Binding.ts';
import type ChangeReason from '../../ChangeReason.ts';
import type { Context as BaseContext } from '../../Context.ts';
import { ContextBinding } from '../../ContextBinding.ts';
import type { MaybeContext, ModelData } from '../../Model.ts';
import type { ParentContext } from './binding/ownCache.ts';
import sideEffects from './binding/sideEffects.ts';
import { Context } from './Context.ts';
import { _Cache } from './lib/_Cache.ts';
import { _GroupLock } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import entityCreation from './lib/cache/entityCreation.ts';
import type { SingleCache } from './lib/cache/SingleCache.ts';
import type { ChangeListener, ChangeListeners, Entity } from './lib/cache/types.ts';
import isNotFound from './lib/isNotFound.ts';
import type { QueryOptions } from './lib/queryOptions.ts';
import sameEntity from './model/sameEntity.ts';
import type { UnsavedEntity } from './model/UnsavedEntities.ts';
import type { ODataModel } from './ODataModel.ts';
import withODataParentBinding, { type ODataParentBinding } from './ODataParentBinding.ts';
import call, { type CallOptions, type ConfirmationCallback } from './operation/call.ts';
import expandForDependents from './operation/expandForDependents.ts';
import parameters from './operation/parameters.ts';
import returnValue from './operation/returnValue.ts';

/** The call of an operation, whose path ends with "(...)". */
interface Operation {
  /** Absent before the first call, and when parameters have changed since. */
  bAction?: boolean;
  /** Whether the answer tells through which entity the returned one is reached. */
  bAdditionalQueryOptionsForRVC?: boolean;
  /** By the paths of parameters. */
  mChangeListeners: ChangeListeners;
  mParameters: Record<string, unknown>;
  /** Of the last call. */
  mRefreshParameters: Record<string, unknown>;
  oLastError?: Error;
}

const COMPONENT = 'kaw.ui.model.odata.v4.ODataContextBinding';
/**
 * The constructor copies the two group ids and $$inheritExpandSelect to fields of their own; the
 * others stay within mParameters, which holds the whole clone.
 */
const PARAMETERS = [
  '$$canonicalPath',
  '$$groupId',
  '$$inheritExpandSelect',
  '$$ownRequest',
  '$$patchWithoutSideEffects',
  '$$updateGroupId',
];
const DEFERRED = '(...)';

/**
 * Reads go through fetchValue: parameters of an operation come first, then the binding's own
 * cache, then the binding above. A null oCache means that the binding has no data of its own. Up
 * to three contexts belong to the binding, for the entity, the parameters and the returned entity.
 * They are created and destroyed here, so code that drops one must also clear its field, or
 * getOwnContexts goes on listing it.
 */
export class ODataContextBinding extends withODataParentBinding(ContextBinding) {
  static {
    declareClass(this, COMPONENT);
  }

  /**
   * These fields are declared without a value on purpose: an initializer would run after super()
   * and overwrite what the base constructors have stored there.
   */
  declare oElementContext: Context | null;
  declare oOperation: Operation | undefined;
  declare mParameters: BindingParameters;
  declare oCache: SingleCache | null | undefined;
  declare oCachePromise: SyncPromise<SingleCache | null>;
  mQueryOptions: QueryOptions = {};
  oParameterContext: Context | null = null;
  oReturnValueContext: Context | null = null;
  bInheritExpandSelect: boolean | undefined;
  /** Whether the binding above has been asked for what this one's parameters name. */
  bHasFetchedExpandSelectProperties = false;
  /** Until those who have made the binding are done. */
  bInitial = true;
  /** What another binding has left here; only the first cache can come from there. */
  private unsaved: UnsavedEntity | undefined;
  /** Goes on with such data, and hasn't told so yet: pages wait for that as for an answer. */
  private hasComeBack = false;

  /**
   * The order matters. Group ids and unsaved data must be in place before applyParameters, which
   * can already create the cache, and the lock for the first read must exist before setContext
   * lets anybody ask for data.
   */
  constructor(
    model: ODataModel,
    path: string,
    context?: MaybeContext,
    given: BindingParameters = {},
  ) {
    super(model, path);
    if (path.endsWith('/')) {
      throw new Error(`Invalid path: ${path}`);
    }
    // The marker must be the very end of the path. "/Orders(...)" has 12 characters and the marker
    // at 7, which is 12 - 5, so it passes. "/Orders(...)/Name" has 17 and would need the marker at
    // 12, so it throws. As the first marker counts, a path with two of them throws as well.
    const deferredIndex = path.indexOf(DEFERRED);
    if (deferredIndex >= 0) {
      if (deferredIndex !== path.length - DEFERRED.length) {
        throw new Error(`The path must not continue after a deferred operation: ${path}`);
      }
      // The listeners' object has no prototype, so a parameter path such as "constructor" finds
      // nothing inherited. bAction stays absent, which keeps applyParameters and refreshInternal
      // from calling the operation before invoke has.
      this.oOperation = {
        mChangeListeners: Object.create(null) as ChangeListeners,
        mParameters: {},
        mRefreshParameters: {},
      };
      // A relative binding has no full path yet; setContext creates its parameter context as soon
      // as there is one.
      if (!this.bRelative) {
        this.oParameterContext = Context.create(model, this, `${path}/$Parameter`);
      }
    }

    // The binding keeps this clone as mParameters, so the caller's object isn't shared with it.
    const own = _Helper.clone(given);
    this.checkBindingParameters(own, PARAMETERS);
    this.sGroupId = own.$$groupId;
    this.bInheritExpandSelect = own.$$inheritExpandSelect;
    this.sUpdateGroupId = own.$$updateGroupId;
    // This has to come before applyParameters: doCreateCache looks into the field when it makes
    // the first cache, and would start with an empty one otherwise. Relative bindings don't ask.
    const unsaved = this.bRelative ? undefined : model.unsavedEntities.comeBack(path);
    this.unsaved = unsaved;
    this.applyParameters(own);

    if (!this.bRelative) {
      this.oElementContext = Context.createNewContext(model, this, path, unsaved?.generation);
    }
    // A relative binding below a V4 context gets no lock here, nor does one without context. One
    // below a context of another kind has no V4 binding above to read for it, so it counts as
    // reading itself.
    const readsItself = !this.bRelative || (context && !(context instanceof Context));
    if (!this.oOperation && readsItself) {
      this.createReadGroupLock(this.getGroupId(), true);
    }
    this.setContext(context);
    model.bindingCreated(this);
    // The flag falls in a microtask, so code that runs synchronously after the constructor still
    // sees true.
    Promise.resolve().then(() => {
      this.bInitial = false;
    });
  }

  // coming alive, and following the context above

  /** The control takes its context with this change. */
  override initialize(): this {
    // While suspended, the reason is just noted; resumeInternal fires it later, unless the binding
    // is for an operation. An unresolved binding fires nothing here and reports its change from
    // setContext.
    if (this.isRootBindingSuspended()) {
      this.setResumeChangeReason('Change');
    } else if (this.isResolved()) {
      this._fireChange({ reason: 'Change' });
    }
    return this;
  }

  override setContext(context?: MaybeContext): void {
    if (!this.takesOtherContext(context)) {
      return;
    }
    // An absolute path doesn't depend on the context, so the entity's context and the cache stay
    // as they are.
    if (!this.bRelative) {
      this.storeContext(context);
      return;
    }

    // The contexts are destroyed before the fields are cleared, since getOwnContexts finds them
    // through these fields.
    for (const own of this.getOwnContexts()) {
      own.destroy();
    }
    this.oElementContext = null;
    this.oReturnValueContext = null;
    this.oParameterContext = null;
    // The new context must be stored before getResolvedPath is asked below, or the new contexts
    // would get the path of the old one.
    this.storeContext(context);
    this.fetchCache(context);
    // Without a context, all three fields stay null and the binding is unresolved until the next
    // call.
    if (context) {
      const path = this.getResolvedPath()!;
      this.oElementContext = Context.create(this.oModel, this, path);
      if (this.oOperation) {
        this.oParameterContext = Context.create(this.oModel, this, `${path}/$Parameter`);
      }
    }
    // The new context may belong to another binding, which hasn't been asked for the $expand and
    // $select paths yet.
    this.bHasFetchedExpandSelectProperties = false;

    this._removeValidationMessages();
    this.oDataState?.reset();
    this.checkDataState();
    this._reportChange({ reason: 'Context' });
  }

  override getBoundContext(): Context | null {
    return this.oElementContext;
  }

  override getParameterContext(): Context | null {
    return this.oParameterContext;
  }

  override getOwnContexts(): Context[] {
    return [this.oElementContext, this.oParameterContext, this.oReturnValueContext].filter(
      (context) => context !== null,
    );
  }

  // parameters

  override applyParameters(next: BindingParameters, reason?: ChangeReason | ''): void {
    this.mQueryOptions = this.oModel.buildQueryOptions(next, true);
    this.mParameters = next;
    if (this.oOperation) {
      // Exactly false counts: the operation has been called and is a function, which can be
      // repeated because it changes nothing. An action would have its effect twice, and with
      // bAction absent there is no valid answer to renew; both wait for the next invoke.
      if (this.oOperation.bAction === false) {
        this.invoke().catch(this.oModel.getReporter());
      }
      return;
    }
    // No cache is made for now; the noted reason makes resumeInternal create one with the new
    // parameters.
    if (this.isRootBindingSuspended()) {
      this.setResumeChangeReason('Change');
      return;
    }
    this.fetchCache(this.oContext);
    // The constructor gives no reason, so it gets a cache without a refresh. Later changes do give
    // one, and the data are then read again.
    if (reason) {
      this.refreshInternal('', undefined, true).catch(this.oModel.getReporter());
    }
  }

  override getQueryOptionsFromParameters(): QueryOptions {
    if (!this.bInheritExpandSelect) {
      return this.mQueryOptions;
    }
    // Both the options and $select are copied, because addToSelect writes into the array; without
    // the copies, mQueryOptions would grow by what is inherited. With an own $select of ID and an
    // inherited one of Name, the result has both, while mQueryOptions keeps ID alone.
    const options = { ...this.mQueryOptions };
    const inherited = this.getParentContext()?.getBinding()?.getInheritableQueryOptions() ?? {};
    if ('$select' in inherited) {
      options.$select = [...(options.$select ?? [])];
      _Helper.addToSelect(options, inherited.$select!);
    }
    // An inherited $expand takes the place of the own one, whereas $select is merged.
    if ('$expand' in inherited) {
      options.$expand = inherited.$expand!;
    }
    return options;
  }

  override doFetchOrGetQueryOptions(
    context: ParentContext,
  ): QueryOptions | SyncPromise<QueryOptions> {
    return this.fetchResolvedQueryOptions(context);
  }

  override doCreateCache(
    resourcePath: string,
    queryOptions: QueryOptions,
    _context?: BaseContext,
    deepResourcePath?: string,
  ): _Cache {
    // The field is cleared even if nothing was taken, so a later cache with other query options is
    // created in the normal way. A cache that was taken sets hasComeBack, which makes readCache
    // fire the data events although no request may be needed.
    const unsaved = this.unsaved?.takeCache(queryOptions);
    this.unsaved = undefined;
    if (unsaved) {
      this.hasComeBack = true;
      return unsaved;
    }
    return _Cache.createSingle(
      this.oModel.oRequestor,
      resourcePath,
      queryOptions,
      this.oModel.bAutoExpandSelect,
      this.oModel.bSharedRequests,
      deepResourcePath,
    );
  }

  // reading

  /** The data of the entity, or of a part of it. */
  requestObject(path?: string): Promise<ModelData> {
    this.checkSuspended();
    // Without an entity the promise resolves with undefined instead of being rejected.
    return this.oElementContext
      ? this.oElementContext.requestObject(path)
      : Promise.resolve(undefined);
  }

  override fetchValue(
    path: string,
    listener?: ChangeListener | null,
    isCached?: boolean,
  ): SyncPromise<ModelData> {
    if (this.isRootBindingSuspended()) {
      // it says nothing new to anybody
      const error = new Error('Suspended binding provides no value');
      // This is thrown at once, not returned as a rejected promise, so a catch on the result
      // doesn't see it.
      throw Object.assign(error, { canceled: 'noDebugLog' });
    }
    return this.fetchOwnCache(isCached).then((cache): ModelData => {
      // The path is compared with undefined and not tested for truth, because an empty relative
      // path is valid: it stands for the entity itself. A path outside of this binding gives
      // undefined and is passed on to the binding above.
      const relativePath = cache || this.oOperation ? this.getRelativePath(path) : undefined;
      if (this.oOperation && relativePath !== undefined && parameters.isParameter(relativePath)) {
        return parameters.read(this, relativePath, listener);
      }
      if (cache && relativePath !== undefined) {
        return this.readCache(cache, relativePath, listener, isCached);
      }
      // An operation without an answer gives undefined for its own paths; the binding above must
      // not be asked for the result of a call it knows nothing of.
      if (this.oOperation && relativePath !== undefined) {
        return undefined;
      }
      // With isCached nothing may be requested, so the wishes of this binding aren't sent up
      // either.
      if (!isCached && !this.oOperation) {
        this.doFetchExpandSelectProperties();
      }
      return this.getParentContext()?.fetchValue(path, listener, isCached);
    });
  }

  /** Has the binding above read what the parameters of this one name. */
  doFetchExpandSelectProperties(): void {
    const { $expand, $select } = this.mParameters;
    const isNeeded =
      !this.bHasFetchedExpandSelectProperties &&
      this.oModel.bAutoExpandSelect &&
      ($expand || $select);
    if (!isNeeded) {
      return;
    }
    // The flag is set before the loop, so that a read started by it cannot begin the same round
    // again. setContext and refreshInternal reset it.
    this.bHasFetchedExpandSelectProperties = true;
    const options = this.oModel.buildQueryOptions(this.mParameters, true);
    // Each path is requested below this binding's own: for a binding at /Orders(1) with $select of
    // Name, the binding above is asked for /Orders(1)/Name. Failures are reported and don't stop
    // the other paths.
    for (const path of _Helper.convertExpandSelectToPaths(options)) {
      this.getParentContext()
        ?.fetchValue(_Helper.buildPath(this.getResolvedPath(), path))
        .catch(this.oModel.getReporter());
    }
  }

  override adjustPredicate(transientPredicate: string, predicate: string): void {
    for (const own of this.getOwnContexts()) {
      own.adjustPredicate(transientPredicate, predicate);
    }
    super.adjustPredicate(transientPredicate, predicate);
  }

  override findContextForCanonicalPath(canonicalPath: string): Context | undefined {
    // For an operation, the entity in question is the returned one. Data without a key predicate
    // can't be identified, so they never match.
    const context = this.oOperation ? this.oReturnValueContext : this.oElementContext;
    const entity = context?.getValue();
    if (!entity || !_Helper.hasPrivateAnnotation(entity, 'predicate')) {
      return undefined;
    }
    // The answer is needed synchronously, so a canonical path that is still pending or has failed
    // counts as no match.
    const path = context!.fetchCanonicalPath();
    path.caught();
    return path.isFulfilled() && path.getResult() === canonicalPath ? context! : undefined;
  }

  // reading again

  override refreshInternal(
    resourcePathPrefix: string,
    groupId?: string,
    checksUpdate?: boolean,
    keepsCacheOnError = false,
  ): SyncPromise<unknown> {
    const refreshDependents = () =>
      this.refreshDependentBindings(resourcePathPrefix, groupId, checksUpdate, keepsCacheOnError);
    // An action, or an operation without a valid call, isn't repeated by a refresh; its dependents
    // are left alone too.
    if (this.oOperation && this.oOperation.bAction !== false) {
      return SyncPromise.resolve();
    }
    this.bHasFetchedExpandSelectProperties = false;
    if (this.isRootBindingSuspended()) {
      this.refreshSuspended(groupId);
      return refreshDependents();
    }

    // The lock is taken before waiting for the cache, so that the group is held from the moment of
    // the refresh, even if the cache comes later.
    this.createReadGroupLock(groupId, this.isRoot());
    return this.oCachePromise.then((cache): SyncPromise<unknown> => {
      const path = this.getResolvedPath();
      // The context may be gone after a deletion; a refresh gives the control a new one, provided
      // that the path is resolved.
      if (!this.oElementContext && path) {
        this.oElementContext = Context.create(this.oModel, this, path);
        if (!cache) {
          this._fireChange({ reason: 'Refresh' });
        }
      }
      // A function is read again by calling it with the parameters of its last call.
      if (this.oOperation) {
        const groupLock = this.takeReadGroupLock() ?? this.lockGroup(groupId);
        return SyncPromise.resolve(this._invoke(groupLock, this.oOperation.mRefreshParameters));
      }
      // A refresh that is already running is joined instead of starting a second one.
      let refreshPromise: SyncPromise<unknown> | null | undefined = this.oRefreshPromise;
      if (cache && !refreshPromise) {
        refreshPromise = this.replaceCache(cache, resourcePathPrefix, groupId, keepsCacheOnError);
        // Nobody else is going to check for updates in this case, so the read is triggered here.
        if (!checksUpdate) {
          this.fetchValue(path!).catch(this.oModel.getReporter());
        }
      }
      return SyncPromise.all([refreshPromise, refreshDependents()]);
    });
  }

  override doSuspend(): void {}

  override resumeInternal(checksUpdate?: boolean, parentHasChanges?: boolean): void {
    // The reason is cleared before anything else runs, so a second resume doesn't fire the same
    // change again.
    const { sResumeChangeReason: reason } = this;
    this.sResumeChangeReason = undefined;

    if (!this.oOperation && (parentHasChanges || reason)) {
      this.forgetNeeds();
      this.removeCachesAndMessages('');
      this.fetchCache(this.oContext);
    }
    // Dependents learn whether this binding had a reason of its own. They are resumed after the
    // new cache is prepared and before the control hears of the change.
    for (const dependent of this.getDependentBindings()) {
      dependent.resumeInternal(checksUpdate, !!reason);
    }
    if (!this.oOperation && reason) {
      this._fireChange({ reason });
    }
  }

  override requestSideEffects(
    groupId: string | undefined,
    paths: string[],
    context?: Context,
  ): SyncPromise<unknown> {
    // An empty path means the whole entity, which amounts to a refresh. For other paths, the try
    // catches just what is thrown synchronously; a request that fails later rejects the returned
    // promise and doesn't lead to a refresh.
    if (!paths.includes('')) {
      try {
        return this.requestForEntity(groupId, paths, context);
      } catch (error) {
        // a part of a collection cannot be read apart from the rest
        const { message } = error as Error;
        if (!message.startsWith('Unsupported collection-valued navigation property ')) {
          throw error;
        }
      }
    }
    // The returned entity is refreshed alone if the context is the right one for that; null leads
    // on to the whole binding. In both cases the old data may be kept if the read fails.
    return (
      (context && this.refreshReturnValueContext(context, groupId, true)) ??
      this.refreshInternal('', groupId, true, true)
    );
  }

  // operations

  /** Also what lies below the entity that the operation has answered. */
  override getRelativePath(path: string): string | undefined {
    // If the answer's context is at /Orders(2), the path /Orders(2)/Name lies outside of the
    // operation's own path, yet gives "Name" here and is so read from this binding's cache.
    const relativePath = super.getRelativePath(path);
    return relativePath === undefined && this.oReturnValueContext
      ? _Helper.getRelativePath(path, this.oReturnValueContext.getPath())
      : relativePath;
  }

  setParameter(name: string, value: unknown): this {
    parameters.set(this, name, value);
    return this;
  }

  override doSetProperty(
    path: string,
    value: unknown,
    groupLock?: _GroupLock | null,
  ): SyncPromise<void> | undefined {
    return parameters.change(this, path, value, groupLock);
  }

  /**
   * Calls the operation with its parameters. An action that the service has warned about runs if the callback's
   * promise says so. The answer has a context if it belongs to the set that the operation was called on; it can take
   * the place of the entity there.
   */
  invoke(
    groupId?: string,
    ignoresETag?: boolean,
    onStrictHandlingFailed?: ConfirmationCallback,
    replacesParent?: boolean,
  ): Promise<Context | undefined> {
    this.checkSuspended();
    _Helper.checkGroupId(groupId, false, true);
    call.check(this, replacesParent);
    // If parameters must be read first, the call starts over with all its checks afterwards, since
    // the binding may have changed while waiting.
    const reading = parameters.readAgain(this);
    if (reading) {
      return reading.then(
        () => this.invoke(groupId, ignoresETag, onStrictHandlingFailed, replacesParent),
        (error) => call.fail(this, this.getResolvedPath()!, error),
      );
    }
    // The parameters are cloned before earlier changes are saved, so setting one during that time
    // doesn't alter this call.
    const given = _Helper.publicClone(this.oOperation!.mParameters, true);
    // The group is locked when the call really starts, not while earlier changes are still being
    // saved.
    const start = () =>
      this._invoke(this.lockGroup(groupId, true), given, {
        ignoresETag,
        confirm: onStrictHandlingFailed,
        replacesParent,
      });
    // The path is remembered now because the binding may have another context by the time that
    // saving fails.
    const path = this.getResolvedPath()!;
    const run = () => {
      const saving = call.saveEarlierChanges(this, groupId ?? this.getGroupId(), replacesParent);
      return saving ? saving.then(start, (error) => call.fail(this, path, error)) : start();
    };
    // Saving and calling run together within whileKept, so the context above is covered for the
    // whole time if the answer is to replace it.
    return replacesParent ? call.whileKept(this.getParentContext()!, run) : run();
  }

  _invoke(
    groupLock: _GroupLock,
    given: Record<string, unknown>,
    options: CallOptions = {},
  ): Promise<Context | undefined> {
    return call.invoke(this, groupLock, given, options);
  }

  /** Until it is known what the binding above reads. */
  ready2Inherit(): SyncPromise<unknown> {
    // Without inheritance there is nothing to wait for, and the promise is resolved at once.
    const above = this.bInheritExpandSelect ? this.getParentContext()?.getBinding() : undefined;
    return SyncPromise.resolve(above?.oCachePromise);
  }

  /** What the answer shall have; the path leads to its type. */
  computeOperationQueryOptions(metaPath?: string): QueryOptions {
    // Later entries win: an option of the binding overrides a URI parameter of the model that has
    // the same name.
    return {
      ...this.oModel.mUriParameters,
      ...(metaPath
        ? expandForDependents(this, metaPath, this.getQueryOptionsFromParameters())
        : this.getQueryOptionsFromParameters()),
    };
  }

  /** Without cache the binding has nothing to show. */
  useCache(cache: SingleCache | null, queryOptions?: QueryOptions): void {
    // The old cache is deactivated before it is let go. oCache and oCachePromise must change
    // together, as some methods use the field directly and others wait for the promise.
    this.oCache?.setActive(false);
    this.oCache = cache;
    this.oCachePromise = SyncPromise.resolve(cache);
    this.mCacheQueryOptions = queryOptions;
  }

  refreshReturnValueContext(
    context: Context,
    groupId?: string,
    keepsCacheOnError?: boolean,
  ): SyncPromise<unknown> | null {
    return returnValue.refresh(this, context, groupId, keepsCacheOnError);
  }

  // deleting

  override delete(
    groupLock: _GroupLock | null,
    editUrl: string | undefined,
    context: Context,
    _etagEntity: Entity | null,
    doNotRequestCount: boolean,
    undelete: () => void,
  ): SyncPromise<void> {
    // With empty paths in between, the owner can be another context than the given one, so both
    // have to be restored if the deletion is taken back. The undelete function passed in is the
    // caller's; the owner's promise is cleared here.
    const owner = this._findEmptyPathParentContext(this.oElementContext!);
    const ownerBinding = owner.getBinding()!;
    const undeleteBoth = () => {
      undelete();
      owner.oDeletePromise = null;
    };
    // If the entity is a row of a list, the list's binding deletes it, together with the entity's
    // data.
    if (!(ownerBinding instanceof ODataContextBinding)) {
      const entity: Entity = context.getValue();
      context.oDeletePromise = ownerBinding.delete(
        groupLock,
        editUrl,
        owner,
        entity,
        doNotRequestCount,
        undeleteBoth,
      );
      return context.oDeletePromise;
    }

    // Both contexts are remembered and removed before the service answers, so the control is empty
    // at once. They aren't destroyed yet, because a failure puts the same objects back.
    const { oContext: parentContext, oReturnValueContext: returnValueContext } = ownerBinding;
    ownerBinding.oElementContext = null;
    ownerBinding.oReturnValueContext = null;
    this._fireChange({ reason: 'Remove' });

    context.oDeletePromise = owner
      .doDelete(groupLock, editUrl, '', null, this, (_index, offset) => {
        if (offset > 0) {
          undeleteBoth();
        }
      })
      .then(
        () => {
          owner.destroy();
          returnValueContext?.destroy();
        },
        (error) => {
          undeleteBoth();
          // While the request was running, a relative binding may have moved to another entity.
          // The old contexts return only if its context is still the one remembered above; an
          // absolute binding has nothing to move to.
          if (!ownerBinding.isRelative() || ownerBinding.oContext === parentContext) {
            ownerBinding.oElementContext = owner;
            ownerBinding.oReturnValueContext = returnValueContext;
            this._fireChange({ reason: 'Add' });
            // what was taken back together with the deletion could not be read before
            returnValueContext?.checkUpdate();
          }
          throw error;
        },
      );
    return context.oDeletePromise;
  }

  /** Where bindings just pass the entity on, the context of the one that has it. */
  _findEmptyPathParentContext(context: Context): Context {
    const binding = context.getBinding() as ODataParentBinding;
    // With two bindings of empty path below one for /Orders(1), the search climbs two steps and
    // ends at that one's context. A context whose binding has a path, or no context above, is its
    // own result.
    const above = binding.getPath() === '' ? binding.getParentContext() : undefined;
    return above ? this._findEmptyPathParentContext(above) : context;
  }

  override getRunningRead(): SyncPromise<unknown> | undefined {
    const reading = this.oCache?.oPromise;
    return reading?.isPending() ? reading : undefined;
  }

  override get formContexts(): Context[] {
    return this.oElementContext ? [this.oElementContext] : [];
  }

  override onDelete(canonicalPath: string): void {
    const context = this.findContextForCanonicalPath(canonicalPath);
    // The context of an operation's answer can be found as well, but isn't removed here. For the
    // entity's context, the field is cleared before the event, so a listener already finds the
    // binding empty.
    if (context && context === this.oElementContext) {
      this.oElementContext = null;
      this._fireChange({ reason: 'Remove' });
      context.destroy();
    }
  }

  override destroy(): void {
    if (this.bIsBeingDestroyed) {
      return;
    }
    // Unsaved data are handed over first, while the contexts and the cache are still there.
    this.oModel.unsavedEntities.leave(this);
    for (const own of this.getOwnContexts()) {
      own.destroy();
    }
    this.oElementContext = null;
    this.oParameterContext = null;
    this.oReturnValueContext = null;
    this.oModel.bindingDestroyed(this);
    this.oOperation = undefined;
    this.mParameters = {};
    this.mQueryOptions = {};
    super.destroy();
  }

  private readCache(
    cache: _Cache,
    path: string,
    listener?: ChangeListener | null,
    isCached?: boolean,
  ): SyncPromise<unknown> {
    const groupLock = isCached
      ? _GroupLock.$cached
      : (this.takeReadGroupLock() ?? this.lockGroup());
    const { messages } = this.oModel;
    const ownPath = this.getResolvedPath();
    const isSilent = this.isRefreshWithoutBubbling();
    // The two data events go in pairs: received is fired only after requested, and requested at
    // most once per read, however often the cache calls back.
    let isRequested = false;
    const onDataRequested = () => {
      if (!isRequested) {
        isRequested = true;
        this.fireDataRequested(isSilent);
      }
    };
    // The flag is reset before the event, so the data that came back are announced once. A read
    // with isCached leaves it for the next real one.
    if (this.hasComeBack && !isCached) {
      this.hasComeBack = false;
      onDataRequested();
    }

    return this.resolveRefreshPromise(
      cache.fetchValue(groupLock, path, onDataRequested, listener),
    ).then(
      (value) => {
        // The cache may have been replaced while the value was on its way; a late value must not
        // pass for one of the new cache.
        this.checkSameCache(cache);
        if (isRequested) {
          messages.forgetFailureOf(ownPath);
          this.fireDataReceived({ data: {} }, isSilent);
        }
        return value;
      },
      (error) => {
        // The read may have failed before the lock was used up; left locked, it would hold back
        // the group's other requests.
        groupLock.unlock(true);
        if (isRequested) {
          const message = `Failed to read path ${ownPath}`;
          messages.reportFailureOf(ownPath, message, COMPONENT, error);
          // A canceled read ends with empty data instead of an error, so listeners don't take it
          // for a failure.
          this.fireDataReceived(error.canceled ? { data: {} } : { error }, isSilent);
        }
        throw error;
      },
    );
  }

  private replaceCache(
    oldCache: SingleCache,
    resourcePathPrefix: string,
    groupId: string | undefined,
    keepsCacheOnError: boolean,
  ): SyncPromise<unknown> | undefined {
    if (oldCache.hasPendingChangesForPath('')) {
      // the changes live in this cache
      const groupLock = this.takeReadGroupLock() ?? this.lockGroup(groupId);
      const read = oldCache.requestSideEffects(groupLock, ['']);
      return sideEffects.finish(this, [read], COMPONENT);
    }
    // This must be asked before the cache is removed; afterwards it could no longer tell whether
    // anybody had been listening.
    const hasListeners = oldCache.hasChangeListeners();
    this.removeCachesAndMessages(resourcePathPrefix, false, true);
    // Wishes that came too late for the old cache can go into the new one from the start.
    if (this.mLateQueryOptions) {
      this.mAggregatedQueryOptions = this.mLateQueryOptions;
      this.mLateQueryOptions = undefined;
    }
    this.fetchCache(this.oContext, false, false, keepsCacheOnError ? groupId : undefined);
    // With no listeners nothing is read now, so the lock prepared for the read is removed again.
    if (!hasListeners) {
      this.removeReadGroupLock();
      return undefined;
    }

    // what could not be read, or is still on its way, is nothing to go back to
    const formerCache = oldCache.oPromise?.isFulfilled() ? oldCache : oldCache.formerCache;
    // Suppose that cache A has been read and its successor B is still loading when a third, C, is
    // made: C gets A as its former cache, not B. If C fails, the data of A can be shown again.
    let nextCache: SingleCache | null | undefined;
    this.oCachePromise
      .then((cache) => {
        nextCache = cache && Object.assign(cache, { formerCache });
      })
      .caught();
    const endWatch = sameEntity.watch(this);
    return this.createRefreshPromise(keepsCacheOnError)
      .catch((error) => {
        // Going back needs all of this: the failed cache is still the current one, both caches are
        // for the same resource path, and the entity wasn't reported as missing. If it was, its
        // old data return only when keepsCacheOnError asks for that.
        const isOvertaken = !nextCache || this.oCache !== nextCache;
        const isSame = formerCache?.getResourcePath() === nextCache?.getResourcePath();
        const isGone = isNotFound(error) && !keepsCacheOnError;
        if (formerCache && isSame && !isOvertaken && !isGone) {
          this.goBack(formerCache);
          endWatch(true);
          SyncPromise.all([
            this.refreshDependentListBindingsWithoutCache(),
            this.checkUpdateInternal(),
          ]).catch(this.oModel.getReporter());
        }
        // The caller still gets the error, even though the old data are shown again.
        throw error;
      })
      .finally(() => {
        endWatch(false);
        // The link is dropped once the refresh is over, or each cache would keep its predecessor
        // in memory.
        delete nextCache?.formerCache;
      });
  }

  /** The data that were there before are still better than none. */
  private goBack(cache: SingleCache): void {
    this.oCache!.setActive(false);
    cache.setActive(true);
    entityCreation.addAwaited(this.oCache!, cache);
    this.oCache = cache;
    this.oCachePromise = SyncPromise.resolve(cache);
    // Otherwise the next lookup by resource path would find the cache that failed.
    if (this.mCacheByResourcePath) {
      this.mCacheByResourcePath[cache.getResourcePath()] = cache;
    }
  }

  private requestForEntity(
    groupId: string | undefined,
    paths: string[],
    context?: Context,
  ): SyncPromise<unknown> {
    const promises: PromiseLike<unknown>[] = [];
    // An operation that has returned no entity has nothing of its own to request, but its
    // dependents are visited all the same.
    if (!this.oOperation || this.oReturnValueContext) {
      // Resource paths have no leading slash: /Orders(1) becomes Orders(1). Without a context it
      // stays undefined.
      const resourcePath = context?.getPath().slice(1);
      promises.push(this.oCache!.requestSideEffects(this.lockGroup(groupId), paths, resourcePath));
    }
    this.visitSideEffects(groupId, paths, context, promises);

    return sideEffects.finish(this, promises, COMPONENT);
  }
}
export default ODataContextBinding;
