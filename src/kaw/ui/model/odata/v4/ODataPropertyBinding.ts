/** Binds one value of a V4 service: a property, the number of entries of a list, or what the client notes in a row. */
import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../base/declareClass.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import type { BindingParameters } from '../../Binding.ts';
import type ChangeReason from '../../ChangeReason.ts';
import { Context as BaseContext } from '../../Context.ts';
import type { DataState } from '../../DataState.ts';
import type { MaybeContext, ModelData } from '../../Model.ts';
import { PropertyBinding } from '../../PropertyBinding.ts';
import type { SimpleType } from '../../SimpleType.ts';
import type { DateTimeOffset } from '../type/DateTimeOffset.ts';
import { Context } from './Context.ts';
import { _Cache } from './lib/_Cache.ts';
import type { SeenValue } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import entityCreation from './lib/cache/entityCreation.ts';
import type { ChangeListener, Entity } from './lib/cache/types.ts';
import clientAnnotations from './lib/clientAnnotations.ts';
import isNotFound from './lib/isNotFound.ts';
import type { QueryOptions } from './lib/queryOptions.ts';
import withODataBinding, { type CacheProcessor } from './ODataBinding.ts';
import type { ODataModel } from './ODataModel.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataPropertyBinding';
const PARAMETERS = ['$$groupId', '$$ignoreMessages', '$$noPatch'];
/** For how many milliseconds a former value may stay, so that pages don't flicker or jump on a quick link. */
const PATIENCE = 200;

export class ODataPropertyBinding extends withODataBinding(PropertyBinding) {
  static {
    declareClass(this, COMPONENT);
  }

  /** For functions that the path of an annotation names. */
  mScope: object | undefined;
  /** Changes of the value stay on the client. */
  bNoPatch = false;
  /** Only the latest check brings its value. */
  oCheckUpdateCallToken: object | undefined;
  /** Whether the application has given the type, and not the metadata. */
  bHasDeclaredType: boolean | undefined;
  /** Until the first value is there. */
  bInitial = true;
  mQueryOptions: QueryOptions;
  vValue: ModelData;
  /** Whether the value is that of the present context; there may be none. */
  private isRead = false;
  /** What a field shows, with the state of the record. */
  private shown?: SeenValue;
  /** The same from when its user began to type: others may change it meanwhile. */
  private typedOver?: SeenValue;
  /** The latest one. */
  private reading?: SyncPromise<void>;

  constructor(
    model: ODataModel,
    path: string,
    context?: MaybeContext,
    parameters?: BindingParameters,
  ) {
    super(model, path);
    if (path.endsWith('/')) {
      throw new Error(`Invalid path: ${path}`);
    }
    if (parameters) {
      const { scope, ...others } = parameters;
      const hasScope = typeof scope === 'object';
      const own = hasScope ? others : parameters;
      this.checkBindingParameters(own, PARAMETERS);
      this.mScope = hasScope ? scope : undefined;
      this.sGroupId = own.$$groupId;
      this.bNoPatch = !!own.$$noPatch;
      this.setIgnoreMessages(!!own.$$ignoreMessages);
      this.mQueryOptions = model.buildQueryOptions(_Helper.clone(own), path.endsWith('$count'));
    } else {
      this.mQueryOptions = {};
    }
    if (path === clientAnnotations.IS_SELECTED) {
      this.bNoPatch = true;
    }
    this.storeContext(context);
    model.earlyChanges.comeBack(this);
    this.fetchCache(context);
    model.bindingCreated(this);
  }

  // coming alive, and following the context

  override initialize(): this {
    if (this.isRootBindingSuspended()) {
      this.setResumeChangeReason('Change');
    } else if (this.isResolved()) {
      this.checkUpdateInternal(true).catch(this.oModel.getReporter());
    }
    return this;
  }

  override setContext(context?: MaybeContext): void {
    if (!this.takesOtherContext(context)) {
      return;
    }
    this.sResumeChangeReason = undefined;
    if (!this.bRelative) {
      this.storeContext(context);
      return;
    }

    // an input that could not be taken over does not go along
    const { earlyChanges } = this.oModel;
    const hasOwnInput = !!earlyChanges.get(this) || this.hasRefusedInput();
    earlyChanges.leave(this);
    this.deregisterChangeListener();
    this._removeValidationMessages();
    this.oDataState?.reset();
    if (context) {
      this.dropTypeOfOtherProperty(context);
      this.sReducedPath = undefined;
    }
    this.isRead = false;
    const formerPath = this.getResolvedPath();
    this.storeContext(context);
    if (formerPath !== this.getResolvedPath()) {
      this.shown = undefined;
      this.typedOver = undefined;
    }
    earlyChanges.comeBack(this);
    this.fetchCache(context);
    const reading = this.checkUpdateInternal(this.bInitial || hasOwnInput, 'Context');
    reading.catch(this.oModel.getReporter());
    if (reading.isPending() && formerPath !== this.getResolvedPath()) {
      this.forgetFormerValue();
    }
    this.checkDataState();
  }

  /** On a slow link, the value of another entity would pass for that of this one. */
  private async forgetFormerValue(): Promise<void> {
    const path = this.getResolvedPath();
    // the page may lead its user into the field right after
    await null;
    // who is there would type on in the former text, and save it with this entity
    if (!(this._composite ?? this).isTypedInto?.()) {
      await new Promise((resolve) => setTimeout(resolve, PATIENCE));
    }
    // a refresh may have asked for it once more
    if (!this.isRead && this.reading?.isPending() && this.getResolvedPath() === path) {
      // also where no value was read, since the field may show what was typed there
      this.takeValue(undefined, undefined, true, 'Context');
    }
  }

  override _followTyping(isTyping: boolean): void {
    this.noteShown();
    this.typedOver = isTyping ? this.shown : undefined;
  }

  /** To be called with each value: while the record is being read again, nobody knows the state that it had. */
  private noteShown(): void {
    const { oContext: context } = this;
    if (this.isRead && context instanceof Context && context.getBinding()) {
      const path = this.sReducedPath ?? this.sPath;
      const [ownerPath = ''] = /^.*(?=\/)/.exec(path) ?? [];
      const read: CacheProcessor<Entity> = (cache, entityPath) => cache.getValue(entityPath);
      const find = (entityPath: string) => context.withCache(read, entityPath, true).getResult();
      const owner = find(ownerPath);
      // a complex value has no state of its own
      const eTag = owner?.['@odata.etag'] ?? find('')?.['@odata.etag'];
      const unitPath = this.oModel.getMetaModel().getUnitOrCurrencyPath(this.getResolvedPath()!);
      const unit = unitPath && _Helper.drillDown(owner, unitPath);
      this.shown = eTag ? { value: this.vValue, unit, eTag } : this.shown;
    }
  }

  // the value

  /** What the user has typed stays in view while the value that it replaces is not there. */
  override getValue(): ModelData {
    const earlyChange = this.oModel?.earlyChanges.get(this);
    return earlyChange ? earlyChange.value : this.vValue;
  }

  /** Without a record, nothing is yet to come. */
  override getRawValue(): unknown {
    return this.isRead || !this.isResolved() ? super.getRawValue() : this.getValue();
  }

  /** The value, once it has been read. */
  requestValue(): Promise<unknown> {
    return Promise.resolve(this.checkUpdateInternal()).then(() => this.vValue);
  }

  /**
   * Changes the property, and sends the change unless it stays on the client. In place of a group id there may be
   * the context for which the value was entered.
   */
  override setValue(value: unknown, groupIdOrContext?: string | BaseContext | null): void {
    const isContext = groupIdOrContext instanceof BaseContext;
    const context = isContext ? groupIdOrContext : this.oContext;
    const groupId: string | undefined = isContext ? undefined : (groupIdOrContext ?? undefined);
    const isOwnContext = context === this.oContext;

    this.checkSuspended();
    if (this.bNoPatch && groupId) {
      this.refuse(`Must not specify a group ID (${groupId}) with $$noPatch`);
    }
    _Helper.checkGroupId(groupId);
    if (typeof value === 'function' || (value !== null && typeof value === 'object')) {
      this.refuse('Not a primitive value');
    }
    if (!this.bNoPatch && isOwnContext && !this.isRead) {
      const isInView = this.hasListeners('change');
      if (isInView && context instanceof Context && this.reading) {
        // the user need not wait for the value that is replaced
        this.oModel.earlyChanges.add(this, {
          value,
          groupId: groupId ?? this.getUpdateGroupId(),
          isTaken: this.changeAwaited(context, value),
        });
        this.readAgain().caught();
        return;
      }
      this.refuse('Must not change a property before it has been read');
    }
    if (isOwnContext && value === this.vValue) {
      return;
    }
    if (this.oCache || !(context instanceof Context)) {
      this.reportUpdateError(
        new Error(
          'Cannot set value on this binding as it is not relative to a kaw.ui.model.odata.v4.Context',
        ),
      );
      return;
    }
    this.change(context, value, groupId);
  }

  /** What is typed before the value is there is read in the way of its type all the same. */
  override _setExternalValue(value: unknown, context?: MaybeContext): unknown {
    if (!this.isResolved() && !context) {
      // a field without a record empties again
      Log.warning(`No record takes what was entered for '${this.sPath}'`, undefined, COMPONENT);
      return undefined;
    }
    const type = this.isRead ? undefined : this.fetchType();
    if (type?.isFulfilled() && type.getResult()) {
      this.doSetType(type.getResult());
    }
    return super._setExternalValue(value, context);
  }

  override setType(type?: SimpleType | null, internalType?: string): void {
    const { oType: oldType } = this;
    this.bHasDeclaredType = !!type;
    if (type?.getName() === 'kaw.ui.model.odata.type.DateTimeOffset') {
      (type as DateTimeOffset).setV4();
    }
    super.setType(type, internalType);
    if (!this.bInitial && oldType !== type) {
      this._reportChange({ reason: 'Change' });
    }
  }

  /** Takes the type that the metadata give; the application can still replace it. */
  doSetType(type?: SimpleType): void {
    super.setType(type, this.sInternalType);
  }

  // reading

  /** Reads the value, and tells of it if it is another one or the flag is set. */
  override checkUpdateInternal(
    isForced = false,
    reason: ChangeReason = 'Change',
    groupId?: string,
    keepsValueOnError = false,
  ): SyncPromise<void> {
    const token = {};
    const isLatest = () => this.oCheckUpdateCallToken === token;
    const listener: ChangeListener = {
      onChange: () => this.onChange(),
      onRegistered: (deregister) => {
        if (isLatest()) {
          this.deregisterChangeListener();
          this.fnDeregisterChangeListener = deregister;
        } else {
          deregister();
        }
      },
    };
    this.oCheckUpdateCallToken = token;

    const reading = SyncPromise.all([this.readValue(listener, groupId), this.fetchType()]).then(
      ([value, type]) => {
        if (isLatest()) {
          const wasRead = this.isRead;
          this.isRead = this.isResolved() && !Context.isBelowVirtual(this.oContext);
          // that there is none is news, too
          const isKnownAbsent = value === undefined && this.isRead && !wasRead;
          this.takeValue(value, type, isForced || isKnownAbsent, reason);
          this.takeEarlyChange();
        }
      },
      (error) => {
        // what another entity had must not stay in view, also where a later reading has taken over
        const isOutdated = !error.canceled || reason === 'Context';
        if (isLatest() && !keepsValueOnError && isOutdated) {
          const value = this.getValueAtHand();
          const givesUp = isNotFound(error) && !!this.oModel.earlyChanges.take(this);
          this.isRead &&= value !== undefined;
          this.takeValue(value, undefined, isForced || givesUp, reason);
        }
        throw error;
      },
    );
    if (isLatest()) {
      this.reading = reading;
    }
    return reading;
  }

  /** Unless the value is on its way. Who reads it tells why that has failed. */
  readAgain(): SyncPromise<void> {
    if (!this.reading!.isPending()) {
      // what has failed once answers the same for ever, until its owner begins anew
      (this.oContext as Context)
        .withCache(
          (_cache, _path, owner) =>
            'getHeaderContext' in owner
              ? this.checkUpdateInternal()
              : owner.refreshInternal('', '$auto', true),
          this.sPath,
        )
        .catch(this.oModel.getReporter());
    }
    return this.reading!;
  }

  override refreshInternal(
    resourcePathPrefix: string,
    groupId?: string,
    checksUpdate?: boolean,
    keepsCacheOnError?: boolean,
  ): SyncPromise<unknown> {
    if (this.isRootBindingSuspended()) {
      this.refreshSuspended(groupId);
      return SyncPromise.resolve();
    }
    return this.oCachePromise.then((cache) => {
      if (cache && this.oCache !== undefined) {
        this.removeCachesAndMessages(resourcePathPrefix);
        this.fetchCache(this.oContext, false, true, keepsCacheOnError ? groupId : undefined);
      }
      return checksUpdate
        ? this.checkUpdateInternal(false, 'Refresh', groupId, keepsCacheOnError)
        : undefined;
    });
  }

  override resumeInternal(checksUpdate?: boolean): void {
    const { sResumeChangeReason: reason } = this;
    this.sResumeChangeReason = undefined;
    // the bindings above may find their data elsewhere now
    this.fetchCache(this.oContext);
    if (checksUpdate || reason) {
      this.checkUpdateInternal(!!reason, reason).catch(this.oModel.getReporter());
    }
  }

  override doFetchOrGetQueryOptions(): QueryOptions {
    return this.mQueryOptions;
  }

  override doCreateCache(resourcePath: string, queryOptions: QueryOptions): _Cache {
    return _Cache.createProperty(this.oModel.oRequestor, resourcePath, queryOptions);
  }

  // nothing depends on a value

  override visitSideEffects(): void {}

  /** What waits for the value outlives a refresh, which may even bring it. */
  override hasPendingChangesInDependents(ignoresKeptAlive = false): boolean {
    return !ignoresKeptAlive && !!this.oModel.earlyChanges.get(this);
  }

  override resetChangesInDependents(): void {}

  /** Shows the value again in place of what could not be taken over. */
  override resetInvalidDataState(): void {
    const earlyChange = this.oModel.earlyChanges.take(this);
    if (earlyChange || this.hasRefusedInput()) {
      this._reportChange({ reason: 'Change' });
    }
  }

  /** For the value as it is or as part of another, such as an amount with its currency. */
  private hasRefusedInput(): boolean {
    const states = [this.oDataState, this._composite?.oDataState];
    return states.some((state) => state?.getInvalidValue() !== undefined);
  }

  /** Messages name an entity by the shortest way to it. */
  override _checkDataStateMessages(dataState: DataState, path?: string): void {
    super._checkDataStateMessages(dataState, path && (this.sReducedPath ?? path));
  }

  override destroy(): void {
    this.oModel?.earlyChanges.leave(this);
    this.oModel?.bindingDestroyed(this);
    this.oCheckUpdateCallToken = undefined;
    this.vValue = undefined;
    super.destroy();
  }

  private onChange(): void {
    if (!this._isReadOnce()) {
      this.checkUpdateInternal().catch(this.oModel.getReporter());
    }
  }

  private readValue(listener: ChangeListener, groupId?: string): SyncPromise<ModelData> {
    if (this.isMeta()) {
      return this.readMetadata();
    }
    return this.oCachePromise.then((cache) => {
      if (cache) {
        return this.readOwnCache(cache, listener, groupId);
      }
      return this.oContext instanceof Context
        ? this.oContext.fetchValue(this.sReducedPath ?? this.sPath, listener)
        : undefined;
    });
  }

  /** The number of rows may be known although some of them could not be read. */
  private getValueAtHand(): unknown {
    return !this.oCache && this.oContext instanceof Context
      ? this.oContext.getValue(this.sReducedPath ?? this.sPath)
      : undefined;
  }

  private readOwnCache(
    cache: _Cache,
    listener: ChangeListener,
    groupId?: string,
  ): SyncPromise<unknown> {
    const { messages } = this.oModel;
    const path = this.getResolvedPath();
    const groupLock = this.lockGroup(groupId);
    let isRequested = false;
    const onDataRequested = () => {
      isRequested = true;
      this.fireDataRequested();
    };

    return cache.fetchValue(groupLock, '', onDataRequested, listener).then(
      (value) => {
        if (isRequested) {
          messages.forgetFailureOf(path);
          this.fireDataReceived({ data: {} });
        }
        return value;
      },
      (error) => {
        groupLock.unlock(true);
        if (isRequested) {
          messages.reportFailureOf(path, `Failed to read path ${path}`, COMPONENT, error);
          this.fireDataReceived(error.canceled ? { data: {} } : { error });
        }
        throw error;
      },
    );
  }

  private readMetadata(): SyncPromise<unknown> {
    const [dataPath, metaPath = ''] = this.getResolvedPath()?.split('##') ?? [];
    const metaModel = this.oModel.getMetaModel();
    return dataPath === undefined
      ? SyncPromise.resolve(undefined)
      : metaModel.fetchObject(
          metaPath.startsWith('/') ? `.${metaPath}` : metaPath,
          metaModel.getMetaContext(dataPath),
          { scope: this.mScope },
        );
  }

  /** Nothing where the binding has a type, or none is needed. */
  private fetchType(): SyncPromise<SimpleType | undefined> {
    const path = this.getResolvedPath();
    const isNeeded =
      !this.oType && !!path && !this.isMeta() && !Context.isBelowVirtual(this.oContext);
    return isNeeded
      ? this.oModel.getMetaModel().fetchZT5Type(this.sReducedPath ?? path)
      : SyncPromise.resolve(undefined);
  }

  private takeValue(
    value: unknown,
    type: SimpleType | undefined,
    isForced: boolean,
    reason: ChangeReason,
  ): void {
    const isObject = value !== null && typeof value === 'object';
    const next = isObject ? _Helper.publicClone(value) : value;
    const hasChanged = isObject ? !_Helper.deepEqual(next, this.vValue) : next !== this.vValue;

    this.bInitial = false;
    this.vValue = next;
    if ((this._composite ?? this).isTypedInto) {
      this.noteShown();
    }
    this.oDataState?.setValue(next);
    this.oDataState?.setOriginalValue(next);
    if (type && !this.oType) {
      this.doSetType(type);
    }
    if (hasChanged || isForced) {
      this.checkDataState();
      this._reportChange({ reason });
    }
  }

  private dropTypeOfOtherProperty(context: BaseContext): void {
    if (!this.oType || this.bHasDeclaredType || !this.sReducedPath) {
      return;
    }
    const path = this.oModel.resolve(this.sPath, context)!;
    if (_Helper.getMetaPath(path) !== _Helper.getMetaPath(this.sReducedPath)) {
      this.doSetType(undefined);
    }
  }

  private takeEarlyChange(): void {
    const change = this.isRead ? this.oModel.earlyChanges.take(this) : undefined;
    if (change) {
      this.setValue(change.value, change.groupId);
    }
  }

  /** A new part goes on with its own text, wherever the field is when the record of the part has been read. */
  private changeAwaited(context: Context, value: unknown): boolean | undefined {
    return context
      .withCache(
        (cache, path) => entityCreation.changeAwaited(cache, path, value),
        this.sReducedPath ?? this.sPath,
        true,
      )
      .getResult();
  }

  private change(context: Context, value: unknown, groupId?: string): void {
    const groupLock = this.bNoPatch ? null : this.lockGroup(groupId, true, true);
    if (groupLock && context === this.oContext) {
      groupLock.typedOver = this.typedOver;
    }
    this.typedOver = undefined;
    const promise = SyncPromise.resolve().then(() =>
      context.doSetProperty(this.sPath, value, groupLock),
    );
    promise.catch((error) => {
      groupLock?.unlock(true);
      // the field can show another entity by then
      this.reportUpdateError(error, this.oModel.resolve(this.sPath, context));
    });
    if (context === this.oContext && this.vValue !== value && !promise.isRejected()) {
      // the list is being read again, and nobody has told where the value is by now
      this.checkUpdateInternal().catch(this.oModel.getReporter());
    }

    if (!promise.isRejected() && this.oModel.hasListeners('propertyChange')) {
      this.oModel.firePropertyChange({
        context,
        path: this.sPath,
        promise: promise.isPending() ? Promise.resolve(promise) : undefined,
        reason: 'Binding',
        resolvedPath: this.oModel.resolve(this.sPath, context),
        value,
      });
    }
  }

  private refuse(message: string): never {
    const error = new Error(message);
    this.reportUpdateError(error);
    throw error;
  }

  private reportUpdateError(error: Error, path = this.getResolvedPath()): void {
    this.oModel.reportError(`Failed to update path ${path}`, COMPONENT, error);
  }
}
export default ODataPropertyBinding;
