/** Binds a managed object to an entity, which is read if something of it is missing. */
import { declareClass } from '../../../base/declareClass.ts';
import type { BindingParameters } from '../../Binding.ts';
import { Context as BaseContext } from '../../Context.ts';
import { ContextBinding } from '../../ContextBinding.ts';
import type { MaybeContext } from '../../Model.ts';
import type { Context } from './Context.ts';
import isNotFound from './changes/isNotFound.ts';
import type { KeySet } from './entities/EntityStore.ts';
import type { ODataModel } from './ODataModel.ts';
import isOutage from './requests/isOutage.ts';
import { LatestRead } from './requests/LatestRead.ts';
import type { ErrorInfo } from './requests/types.ts';

export interface ContextParameters extends BindingParameters {
  select?: string;
  expand?: string;
  /** Further query options. */
  custom?: Record<string, string>;
  groupId?: string;
  batchGroupId?: string;
  /** Whether what lies below may go on before the entity is there. */
  createPreliminaryContext?: boolean;
  usePreliminaryContext?: boolean;
  canonicalRequest?: boolean;
}

export class ODataContextBinding extends ContextBinding {
  static {
    declareClass(this, 'kaw.ui.model.odata.v2.ODataContextBinding');
  }

  declare oModel: ODataModel;
  declare oElementContext: Context | null;
  declare mParameters: ContextParameters | undefined;

  bInitial = true;
  bPendingRefresh = false;
  sGroupId: string | undefined;
  sRefreshGroupId: string | undefined;
  bUsePreliminaryContext: boolean;
  bCreatePreliminaryContext: boolean;
  private readonly _latest: LatestRead;
  /** What could not be read there would fail again with each save of the entity above. */
  private _refusedPath: string | undefined;
  _mayFailurePass = false;
  /** The entity above has been deleted. It may come again. */
  _isOrphan = false;

  constructor(
    model: ODataModel,
    path: string,
    context?: MaybeContext,
    parameters: ContextParameters = {},
  ) {
    super(model, path, context, parameters);
    this._latest = new LatestRead(model);
    this.sGroupId = parameters.groupId ?? parameters.batchGroupId;
    this.bUsePreliminaryContext = parameters.usePreliminaryContext ?? model.bPreliminaryContext;
    this.bCreatePreliminaryContext =
      parameters.createPreliminaryContext ?? model.bPreliminaryContext;
  }

  override getBoundContext(): Context | null {
    return this.oElementContext;
  }

  /** Does its work once the metadata is there; the model calls it again then. */
  override initialize(): this {
    if (!this.oModel._isReady()) {
      this.oModel._parts.documents.reportFailureTo(this);
    } else if (this.bInitial) {
      this.bInitial = false;
      this._follow();
      if (!this.isRelative()) {
        this.oModel._parts.updates.readAfterOutage();
      }
    }
    return this;
  }

  _onMetadataFailed(error: object): void {
    if (this.bInitial) {
      this.fireDataRequested();
      this.fireDataReceived({ error });
    }
  }

  override setContext(context?: MaybeContext): void {
    const isIgnored =
      context?.isPreliminary() &&
      !this.bUsePreliminaryContext &&
      !this.oModel._parts.earlyChanges.has(this.oModel.resolve(this.sPath, context));
    if (isIgnored || !BaseContext.hasChanged(this.oContext, context)) {
      return;
    }
    this.oContext = context;
    if (this.isRelative() && !this.bInitial) {
      this._follow();
    }
  }

  /** The entity that is there tells of its own changes. One that is missing may have come on another way. */
  override checkUpdate(force?: boolean): void {
    if (this.bInitial || this._isReading()) {
      return;
    }
    const { store } = this.oModel._parts;
    const path = this.getResolvedPath() ?? '';
    const isMissing = !this.oElementContext || this.oElementContext.isPreliminary();
    const hasCome = isMissing && !!path && !this.oModel._isReloadNeeded(path, this.mParameters);
    if (hasCome || store.isBelowRemoved(this) !== this._isOrphan) {
      this._follow();
    } else if (!this._isOrphan && store.isDoubtful(path) && path !== this._refusedPath) {
      // nobody else asks where the link leads after a change that refreshes nothing
      this._refresh();
    } else if (!this.oElementContext?.isPreliminary() && this._leadsElsewhere(path)) {
      this._followLink(path);
    } else if (force) {
      this._fireChange({ reason: 'Context' });
    }
  }

  /**
   * Whether the record has come again, as by the `expand` of its form, with another entity there or with none. One
   * that could not be read isn't asked for with each update.
   */
  private _leadsElsewhere(path: string): boolean {
    const shown = this.oElementContext?.getPath();
    if (!isLink(path) || (!shown && path === this._refusedPath)) {
      return false;
    }
    const entity = this.oModel._getObject(path);
    const key = this.oModel._parts.store.getKeyOfData(entity);
    return key
      ? `/${key}` !== shown
      : !!shown && entity === null && !!this.oModel.oMetadata._getEntityTypeByPath(path);
  }

  /** What has come with the record may lack something that is shown here, and has to be read. */
  private _followLink(path: string): void {
    const isComplete = !this.oModel._isReloadNeeded(path, this.mParameters);
    const key = isComplete && this.oModel._parts.store.getKeyOfData(this.oModel._getObject(path));
    this._moveTo(key ? this._toContext(`/${key}`) : null);
    if (!isComplete) {
      this._refresh();
    }
  }

  override _expectEntry(context?: MaybeContext): void {
    if (this.isRelative()) {
      this.oContext = context;
    }
    const { oModel: model } = this;
    const path = this.getResolvedPath();
    const { store } = model._parts;
    const isGone =
      !path ||
      store.isRemoved(path.slice(1)) ||
      store.isBelowRemoved(this) ||
      isBelowNew(model, path);
    if (!isGone && !this.oElementContext && model._isReloadNeeded(path, this.mParameters)) {
      this._expect(path);
    }
  }

  _isReading(): boolean {
    return this._latest.isRunning();
  }

  override refresh(force?: boolean, groupId?: string): void {
    this.sRefreshGroupId = groupId;
    this._refresh(force);
    this.sRefreshGroupId = undefined;
  }

  /**
   * With keys or types, only if the binding shows one of these entities, or entities of these types. A link may
   * lead to another entity when the one with which it begins has changed.
   */
  _refresh(force?: boolean, changedKeys?: KeySet, entityTypes?: KeySet): void {
    const path = this.getResolvedPath() ?? '';
    const type = this.oModel.oMetadata._getEntityTypeByPath(path)?.entityType;
    const isRefused = !this.oElementContext && path === this._refusedPath;
    const isFollowed = !!type && isLink(path) && !isRefused;
    const keys = [
      this.oElementContext?.getPath().slice(1),
      ...(isFollowed ? this.oModel._parts.paths.getKeysOnTheWay(path) : []),
    ];
    const isConcerned =
      (!changedKeys && !entityTypes) ||
      keys.some((key) => !!key && !!changedKeys && key in changedKeys) ||
      (!!type && !!entityTypes && type in entityTypes);
    if (this.bInitial || !path || isBelowNew(this.oModel, path) || !(force || isConcerned)) {
      return;
    }
    if (this.oElementContext && !type && isLink(path)) {
      // a value of several parts comes with its entity; alone it would have no key by which to find it
      return;
    }
    if (this.bSuspended && !force) {
      this.bPendingRefresh = true;
    } else if (!this.oElementContext?.isTransient()) {
      this._read();
    }
  }

  /** Where an outage has kept it from being read, it has seemed to lead to none. */
  _readAfterOutage(): void {
    if (this._mayFailurePass && !this.oElementContext && !this._isOrphan) {
      this._refresh();
    }
  }

  override resume(): void {
    this.bSuspended = false;
    if (this.bPendingRefresh) {
      this.bPendingRefresh = false;
      this._read();
    }
  }

  override destroy(): void {
    this._latest.abort();
    super.destroy();
  }

  /** Goes to the entity to which path and context lead now. */
  _follow(): void {
    const { oModel: model } = this;
    const path = this.getResolvedPath();
    this._latest.abort();
    this._isOrphan = model._parts.store.isBelowRemoved(this);

    if (!path || this._isOrphan) {
      this._setElementContext(null);
    } else if (!model._isReloadNeeded(path, this.mParameters)) {
      const canonicalPath = model.resolve(this.sPath, this.oContext, true);
      const isEmpty = model._getObject(path) === null;
      this._setElementContext(isEmpty ? null : this._toContext(canonicalPath ?? path));
    } else if (isBelowNew(model, path)) {
      // it can get a value of several parts, but leads to no entity yet
      const isValue = !model.oMetadata._getEntityTypeByPath(path);
      this._setElementContext(isValue ? this._toContext(path) : null);
    } else {
      if (this.bCreatePreliminaryContext || model._parts.earlyChanges.has(path)) {
        this._expect(path);
      } else if (this.oElementContext) {
        this._setElementContext(null);
      }
      this._read();
    }
  }

  _read(): void {
    const { oModel: model, mParameters: parameters } = this;
    const path = this.getResolvedPath() ?? '';
    this._latest.abort();
    this._refusedPath = undefined;
    this._mayFailurePass = false;
    this.fireDataRequested();

    this._latest.start(this.sPath, {
      context: this.oContext,
      groupId: this.sRefreshGroupId ?? this.sGroupId,
      urlParameters: model.createCustomParams(parameters),
      canonicalRequest: parameters?.canonicalRequest,
      updateAggregatedMessages: true,
      success: (data) => {
        const key = model.getKey(data);
        if (!key) {
          model._parts.earlyChanges.giveUp(path);
        }
        this._moveTo(key ? this._toContext(`/${key}`) : null);
        model.callAfterUpdate(() => this.fireDataReceived({ data }));
      },
      error: (error: ErrorInfo) => {
        if (error.aborted) {
          this.fireDataReceived();
        } else {
          // a link that leads to none may lead somewhere after the next save, and is no error until then
          this._refusedPath = isNotFound(error) ? undefined : path;
          this._mayFailurePass = isOutage(error);
          if (isLink(path) && isNotFound(error)) {
            // some services say so of a link that leads to none now
            model._parts.store.followLink(path, undefined);
            if (!this.oElementContext?.isPreliminary()) {
              this._moveTo(null);
            }
          }
          model.callAfterUpdate(() => this.fireDataReceived({ error }));
        }
      },
    });
  }

  /** What lies below may go on before the entity is there. */
  _expect(path: string): void {
    const context = this._toContext(path);
    // a list can have the entity already, and the same context
    const isKnown = !!this.oModel._parts.store.findKey(path);
    context.setPreliminary(this.bCreatePreliminaryContext || !isKnown);
    this._setElementContext(context);
  }

  _toContext(path: string): Context {
    return this.oModel.getContext(path, this.oModel.resolveDeep(this.sPath, this.oContext));
  }

  /** The server has said where the path leads now. */
  _moveTo(context: Context | null): void {
    const { updates } = this.oModel._parts;
    const outer = updates.isFollowingLink;
    updates.isFollowingLink ||= !!this.oElementContext && !this.oElementContext.isPreliminary();
    try {
      this._setElementContext(context);
    } finally {
      updates.isFollowingLink = outer;
    }
  }

  /** What follows a preliminary context has to look again when the entity is there. */
  _setElementContext(context: Context | null): void {
    if (this.oElementContext !== context) {
      this.oElementContext = context;
      this._fireChange({ reason: 'Context' });
    } else if (context?.isPreliminary()) {
      context.setPreliminary(false);
      context.setUpdated(true);
      this._fireChange({ reason: 'Context' });
      context.setUpdated(false);
    }
  }
}
export default ODataContextBinding;

/** Whether the path can lead to another entity than before, as it names none itself. */
function isLink(path: string): boolean {
  return toOwnerPath(path) !== path && !path.endsWith(')');
}

/** Of the entity with which the path begins. */
function toOwnerPath(path: string): string {
  return path.replace(/^(.[^/]*).*/s, '$1');
}

/** Whether the path leads on from an entity that the server doesn't have yet. */
function isBelowNew(model: ODataModel, path: string): boolean {
  const ownerPath = toOwnerPath(path);
  const created = model._getEntity(ownerPath.slice(1))?.__metadata?.created;
  return ownerPath !== path && !!created && !created.functionImport;
}
