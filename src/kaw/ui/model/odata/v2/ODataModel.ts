/**
 * The model of an OData V2 service. It keeps what it has read by the key of each entity, and changes
 * apart from that until the server has them. Others do the work: this class holds what they share.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import Log from '../../../../base/Log.ts';
import { Uri } from '../../../../base/util/Uri.ts';
import uid from '../../../../base/util/uid.ts';
import withoutQuery from '../../../../base/util/withoutQuery.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { EventHandler } from '../../../base/EventProvider.ts';
import type { SyncPromise } from '../../../base/SyncPromise.ts';
import type { Message } from '../../../core/message/Message.ts';
import type { BindingParameters } from '../../Binding.ts';
import type { Context as BaseContext } from '../../Context.ts';
import { type Filters, type MaybeContext, Model, type Sorters } from '../../Model.ts';
import CountMode from '../CountMode.ts';
import MessageScope from '../MessageScope.ts';
import { ODataMessageParser } from '../ODataMessageParser.ts';
import { type LoadFailure, ODataMetadata } from '../ODataMetadata.ts';
import { ODataMetaModel } from '../ODataMetaModel.ts';
import ODataUtils, { type UrlParameters } from '../ODataUtils.ts';
import OperationMode from '../OperationMode.ts';
import { _CreatedContextsCache } from './_CreatedContextsCache.ts';
import { Context } from './Context.ts';
import { type ChangeParameters, ChangeRequests } from './changes/ChangeRequests.ts';
import { EntityChanges, type SubmitParameters } from './changes/EntityChanges.ts';
import { type CreateEntryParameters, EntityCreation } from './changes/EntityCreation.ts';
import {
  FunctionCalls,
  type FunctionHandle,
  type FunctionParameters,
} from './changes/FunctionCalls.ts';
import { InFlight } from './changes/InFlight.ts';
import { EntityKeys } from './entities/EntityKeys.ts';
import { type CachedPath, EntityPaths } from './entities/EntityPaths.ts';
import { type Entity, EntityStore, type KeySet } from './entities/EntityStore.ts';
import { MetadataValues } from './entities/MetadataValues.ts';
import { Reading, type ReadParameters, type SideEffectsParameters } from './entities/Reading.ts';
import { type ReadOptions, SelectExpand } from './entities/SelectExpand.ts';
import { ODataContextBinding } from './ODataContextBinding.ts';
import { ODataListBinding } from './ODataListBinding.ts';
import { ODataPropertyBinding } from './ODataPropertyBinding.ts';
import { Dispatcher } from './requests/Dispatcher.ts';
import { RequestFactory } from './requests/RequestFactory.ts';
import { type Group, RequestQueues, type RequestSelector } from './requests/RequestQueues.ts';
import { Responses } from './requests/Responses.ts';
import { RetryAfter, type RetryAfterError, type RetryAfterHandler } from './requests/RetryAfter.ts';
import { SecurityToken, type SharedData } from './requests/SecurityToken.ts';
import { ServiceAccess } from './requests/ServiceAccess.ts';
import type {
  ChangeGroup,
  ErrorCallback,
  ErrorInfo,
  RequestHandle,
  RequestQueue,
  RequestRecord,
  SuccessCallback,
  WireError,
  WireResponse,
} from './requests/types.ts';
import {
  type AddedAnnotations,
  type Annotations,
  ServiceAnnotations,
} from './ServiceAnnotations.ts';
import type { ODataModelSettings } from './types.ts';
import type { BatchPart } from './wire/batchPayload.ts';
import dataPayload from './wire/dataPayload.ts';
import type { Headers, PayloadHandler } from './wire/types.ts';

const COMPONENT = 'kaw.ui.model.odata.v2.ODataModel';

/** Changes wait in this group until somebody submits them. */
const DEFAULT_GROUP = 'changes';

export class ODataModel extends Model {
  static {
    declareClass(this, COMPONENT);
  }

  // the service
  sServiceUrl: string;
  aUrlParams: string[];
  mMetadataUrlParams: Record<string, string>;
  oMetadata: ODataMetadata;
  oMetaModel: ODataMetaModel | undefined;
  bMetaModelLoaded = false;
  pAnnotationsLoaded: Promise<void>;
  _hasAnnotations = false;
  bLoadAnnotationsJoined: boolean;
  sAnnotationURI: string | string[] | undefined;
  bSkipMetadataAnnotationParsing: boolean;
  bIgnoreAnnotationsFromMetadata: boolean;
  bUseCache: boolean;
  mCodeListModelParams: ODataModelSettings;

  // how requests are sent
  bUseBatch: boolean;
  bJSON: boolean;
  bWithCredentials: boolean | undefined;
  sUser: string | undefined;
  sPassword: string | undefined;
  mCustomHeaders: Headers = {};
  /** The model's own headers, which nobody else can set. */
  oHeaders: Headers;
  bWarmup: boolean;
  bSequentializeRequests: boolean;
  bDisableSoftStateHeader: boolean;
  bCanonicalRequests: boolean;
  sDefaultUpdateMethod: string;

  // the security token
  bTokenHandling: boolean;
  bDisableHeadRequestForToken: boolean;
  pSecurityToken: SyncPromise<string | undefined> | undefined;
  oSharedServiceData: SharedData;
  oSharedServerData: SharedData | undefined;

  // a busy server
  fnRetryAfter: RetryAfterHandler | undefined;
  pRetryAfter: PromiseLike<unknown> | undefined;
  oRetryAfterError: RetryAfterError | undefined;

  // requests that wait
  mRequests: RequestQueue = {};
  mDeferredRequests: RequestQueue = {};
  mDeferredGroups: Record<string, string> = { [DEFAULT_GROUP]: DEFAULT_GROUP };
  mChangeGroups: Record<string, ChangeGroup> = { '*': { groupId: DEFAULT_GROUP, single: true } };
  iPendingDeferredRequests = 0;
  /** While set, all reads join this group. */
  sRefreshGroupId: string | undefined;
  /** While set, reads join a batch that is being put together. */
  bIncludeInCurrentBatch = false;
  _queueTimers = new Map<RequestQueue, ReturnType<typeof setTimeout>>();

  // data
  declare mContexts: Record<string, Context>;
  mChangedEntities: Record<string, Entity> = Object.create(null);
  mPathCache: Record<string, CachedPath> = Object.create(null);
  oCreatedContextsCache = new _CreatedContextsCache();
  bRefreshAfterChange: boolean;
  bPreliminaryContext: boolean;
  bLegacySyntax = false;
  sDefaultCountMode: CountMode;
  sDefaultOperationMode: OperationMode;
  _changedKeys: KeySet | undefined;
  _afterUpdate: (() => void)[] = [];

  // messages
  oMessageParser: ODataMessageParser | undefined;
  bPersistTechnicalMessages: boolean | undefined;
  sMessageScope: MessageScope;
  bIsMessageScopeSupported = false;

  // who does the work
  readonly _keys: EntityKeys;
  readonly _paths = new EntityPaths(this);
  readonly _store = new EntityStore(this);
  readonly _metadataValues = new MetadataValues(this);
  readonly _selection = new SelectExpand(this);
  readonly _reading = new Reading(this);
  readonly _changes = new EntityChanges(this);
  readonly _changeRequests = new ChangeRequests(this);
  readonly _creation = new EntityCreation(this);
  readonly _functions = new FunctionCalls(this);
  readonly _inFlight = new InFlight();
  readonly _factory = new RequestFactory(this);
  readonly _queues = new RequestQueues(this);
  readonly _dispatcher = new Dispatcher(this);
  readonly _responses = new Responses(this);
  readonly _access = new ServiceAccess(this);
  readonly _token = new SecurityToken(this);
  readonly _retryAfter = new RetryAfter(this);
  readonly _annotations = new ServiceAnnotations(this);

  /** The URL of the service may also stand among the settings. */
  constructor(serviceUrl: string | ODataModelSettings, others: ODataModelSettings = {}) {
    super();
    const settings = typeof serviceUrl === 'string' ? { ...others, serviceUrl } : serviceUrl;
    const url = new Uri(settings.serviceUrl ?? '');
    if (!settings.serviceUrl) {
      throw new Error('An OData model needs the URL of its service: "serviceUrl" is missing');
    }

    this.oData = Object.create(null);
    this.mUnsupportedFilterOperators = { Any: true, All: true };
    this.sServiceUrl = url.withoutQuery().toString().replace(/\/$/, '');
    this.aUrlParams = [
      ...url._parameters(),
      ...ODataUtils._createUrlParamsArray(settings.serviceUrlParams),
    ];
    this.mMetadataUrlParams = { ...readQuery(url), ...settings.metadataUrlParams };

    this.bUseBatch = settings.useBatch ?? true;
    this.bJSON = settings.json ?? true;
    this.bWithCredentials = settings.withCredentials;
    this.sUser = settings.user;
    this.sPassword = settings.password;
    this.bWarmup = !!settings.warmupUrl;
    this.bSequentializeRequests = !!settings.sequentializeRequests;
    this.bDisableSoftStateHeader = !!settings.disableSoftStateHeader;
    this.bCanonicalRequests = !!settings.canonicalRequests;
    this.bTokenHandling = settings.tokenHandling ?? true;
    this.bDisableHeadRequestForToken = !!settings.disableHeadRequestForToken;
    this.oSharedServiceData = SecurityToken.getSharedData(this.sServiceUrl);

    this.bRefreshAfterChange = settings.refreshAfterChange ?? true;
    this.bPreliminaryContext = !!settings.preliminaryContext;
    this.sDefaultUpdateMethod = settings.defaultUpdateMethod ?? 'MERGE';
    this.sDefaultCountMode = settings.defaultCountMode ?? CountMode.Request;
    this.sDefaultOperationMode = settings.defaultOperationMode ?? OperationMode.Default;
    this.setDefaultBindingMode(settings.defaultBindingMode ?? 'OneWay');
    this.sMessageScope = settings.messageScope ?? MessageScope.RequestedObjects;
    this.bPersistTechnicalMessages = settings.persistTechnicalMessages;

    this.sAnnotationURI = settings.annotationURI;
    this.bLoadAnnotationsJoined = !!settings.loadAnnotationsJoined;
    this.bSkipMetadataAnnotationParsing = !!settings.skipMetadataAnnotationParsing;
    this.bIgnoreAnnotationsFromMetadata = !!settings.ignoreAnnotationsFromMetadata;
    this.bUseCache = !!settings.useCache;
    this.mCodeListModelParams = this.createCodeListModelParameters(settings);

    this.oHeaders = this._createOwnHeaders();
    this.setHeaders(settings.headers);
    this.oMetadata = new ODataMetadata(this._createMetadataUrl('/$metadata'), {
      headers: this.mCustomHeaders,
      user: this.sUser,
      password: this.sPassword,
      withCredentials: this.bWithCredentials,
      metadata: settings.metadata,
    });
    this._keys = new EntityKeys(this.oMetadata);
    this.pAnnotationsLoaded = this._load(settings.warmupUrl);
  }

  // the service and its metadata

  getServiceMetadata() {
    return this.oMetadata.getServiceMetadata();
  }

  /** Nothing until they have been loaded. */
  getServiceAnnotations(): Annotations | undefined {
    return this.oMetadata.isLoaded() ? this._annotations.data : undefined;
  }

  addAnnotationUrl(url: string): Promise<AddedAnnotations> {
    return this._annotations.addUrl(url);
  }

  /** Settles when the model can answer; with the flag it rejects when the metadata can't be loaded. */
  metadataLoaded(rejects?: boolean): Promise<any> {
    const loaded = this.oMetadata.loaded(rejects);
    if (!this.bLoadAnnotationsJoined) {
      return loaded;
    }
    return rejects
      ? Promise.all([loaded, this.pAnnotationsLoaded])
      : this.pAnnotationsLoaded.then(
          () => loaded,
          () => loaded,
        );
  }

  getMetaModel(): ODataMetaModel {
    if (!this.oMetaModel) {
      const metaModel = new ODataMetaModel(this.oMetadata, this._annotations, this);
      this.oMetaModel = metaModel;
      metaModel.loaded().then(
        () => {
          this.bMetaModelLoaded = true;
          this.checkUpdate(false, false, undefined, true);
        },
        (error) => {
          const { reason, srcText } = error?.xmlDoc?.parseError ?? {};
          Log.error(
            `error in ODataMetaModel.loaded(): ${error?.message ?? reason}`,
            srcText,
            COMPONENT,
          );
        },
      );
    }
    return this.oMetaModel;
  }

  getMetadataUrl(): string {
    return this.oMetadata.sUrl;
  }

  _createMetadataUrl(url: string): string {
    const path = url.startsWith('/') ? url : `/${url}`;
    const full = new Uri(url.includes(this.sServiceUrl) ? url : this.sServiceUrl + path);
    const own = new Map(
      full
        ._parameters()
        .reverse()
        .map((parameter) => [parameter.split('=')[0], parameter]),
    );
    const others = Object.entries(this.mMetadataUrlParams).filter(([name]) => !own.has(name));
    return this._addUrlParams(full.withoutQuery().toString(), [
      ...ODataUtils._createUrlParamsArray(Object.fromEntries(others)),
      ...[...own.values()].reverse(),
    ]);
  }

  /** Under what the annotations may be kept; nothing where nothing is kept. */
  _getAnnotationCacheKey(metadataUrl: string): string | undefined {
    if (!this.bUseCache) {
      return undefined;
    }
    const skipsMetadata =
      this.bSkipMetadataAnnotationParsing || this.bIgnoreAnnotationsFromMetadata;
    const urls = [...(skipsMetadata ? [] : [metadataUrl]), ...[this.sAnnotationURI ?? []].flat()];
    return urls.length ? urls.map((url) => `${url}#annotations`).join('_') : undefined;
  }

  /** Scheme, host and port. */
  _getServerUrl(): string {
    return new URL(this.sServiceUrl, document.baseURI).origin;
  }

  /** For the model that reads the service's code lists. */
  createCodeListModelParameters(settings: ODataModelSettings = {}): ODataModelSettings {
    const { headers, metadataUrlParams, serviceUrlParams } = settings;
    return {
      defaultCountMode: CountMode.None,
      disableSoftStateHeader: true,
      ...(headers && { headers: { ...headers } }),
      json: settings.json,
      ...(metadataUrlParams && { metadataUrlParams: { ...metadataUrlParams } }),
      persistTechnicalMessages: settings.persistTechnicalMessages,
      serviceUrl: this.sServiceUrl,
      ...(serviceUrlParams && { serviceUrlParams: { ...serviceUrlParams } }),
      tokenHandling: false,
      useBatch: false,
      warmupUrl: settings.warmupUrl,
    } as ODataModelSettings;
  }

  getCodeListModelParameters(): ODataModelSettings {
    return this.mCodeListModelParams;
  }

  // bindings

  override bindProperty(path: string, context?: MaybeContext, parameters?: BindingParameters) {
    return new ODataPropertyBinding(this, path, context, parameters);
  }

  override bindList(
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ) {
    return new ODataListBinding(this, path, context, sorters, filters, parameters);
  }

  override bindContext(path: string, context?: MaybeContext, parameters?: BindingParameters) {
    return new ODataContextBinding(this, path, context, parameters);
  }

  /**
   * With keys, only entities under these have changed. With `metaModelLoaded` the only news is the
   * meta model, so that only what is bound to it looks for a change.
   */
  override checkUpdate(
    force = false,
    asynchronous = false,
    changedKeys?: KeySet,
    metaModelLoaded = false,
  ): void {
    const isPending = this.sUpdateTimer !== undefined;
    const keys =
      isPending && !(this._changedKeys && changedKeys)
        ? undefined
        : changedKeys && { ...this._changedKeys, ...changedKeys };
    if (asynchronous) {
      this._changedKeys = keys;
      this.bForceUpdate = this.bForceUpdate || force;
      this.sUpdateTimer ??= setTimeout(() =>
        this.checkUpdate(this.bForceUpdate, false, this._changedKeys),
      );
      return;
    }

    const isForced = force || !!this.bForceUpdate;
    clearTimeout(this.sUpdateTimer);
    this.sUpdateTimer = undefined;
    this.bForceUpdate = undefined;
    this._changedKeys = undefined;
    const callbacks = this._afterUpdate.splice(0);
    try {
      this._updateEach((binding) => {
        if (!metaModelLoaded || isPending || this.isMetaModelPath(binding.getPath() ?? '')) {
          (binding as ODataListBinding).checkUpdate(isForced, keys);
        }
      });
    } finally {
      for (const callback of callbacks) {
        callback();
      }
    }
  }

  /** Runs the function when the bindings have been updated next. */
  callAfterUpdate(callback: () => void): void {
    this._afterUpdate.push(callback);
  }

  /** Has all bindings read their data from the server again. */
  override refresh(force?: boolean, groupId?: string): void {
    this.sRefreshGroupId = groupId;
    this._refreshBindings(undefined, undefined, force);
    this.sRefreshGroupId = undefined;
  }

  /** Those that show one of the entities, or entities of one of the types. */
  _refreshBindings(keys?: KeySet, entityTypes?: KeySet, force = false): void {
    for (const binding of this.getBindings().slice()) {
      (binding as Partial<ODataListBinding>)._refresh?.(force, keys, entityTypes);
    }
  }

  // reading

  read(path: string, parameters?: ReadParameters): RequestHandle {
    return this._read(path, parameters);
  }

  _read(
    path: string,
    parameters?: ReadParameters,
    sideEffects?: boolean,
    fnRequest?: RequestRecord['fnRequest'],
  ): RequestHandle {
    return this._reading.read(path, parameters, sideEffects, fnRequest);
  }

  requestSideEffects(
    context: Context,
    parameters?: SideEffectsParameters,
  ): Promise<ODataListBinding[]> {
    return this._reading.requestSideEffects(context, parameters);
  }

  override getProperty(path?: string, context?: MaybeContext): any {
    return this._getObject(path, context);
  }

  /** The value on the server, whatever was changed here. */
  getOriginalProperty(path?: string, context?: MaybeContext): any {
    return this._getObject(path, context, true);
  }

  override getObject(path?: string, context?: MaybeContext, parameters?: ReadOptions): any;
  override getObject(path?: string, parameters?: ReadOptions): any;
  override getObject(
    path = '',
    context?: MaybeContext | ReadOptions,
    parameters?: ReadOptions,
  ): any {
    const isContext = !context || 'getPath' in context;
    return isContext
      ? this._selection.getObject(path, context as MaybeContext, parameters)
      : this._selection.getObject(path, undefined, context as ReadOptions);
  }

  _getObject(
    path = '',
    context?: MaybeContext,
    serverValues = false,
    absentInsteadOfNull = false,
  ): any {
    const fallback = this.isLegacySyntax() ? this.oData : absentInsteadOfNull ? undefined : null;
    const canonicalPath = this.bCanonicalRequests ? this.resolve(path, context, true) : undefined;
    const resolvedPath = canonicalPath ?? this.resolve(path, context);

    if (!resolvedPath) {
      return fallback;
    }
    if (path.startsWith('@$zt5.')) {
      return this._getInstanceAnnotationValue(path, context);
    }
    if (this._isMetadataPath(resolvedPath)) {
      return this._metadataValues.read(resolvedPath, fallback);
    }
    return resolvedPath === '/' ? this.oData : this._store.read(resolvedPath, serverValues);
  }

  _getInstanceAnnotationValue(path: string, context?: MaybeContext): unknown {
    return this._metadataValues.readOfContext(path, context as Context | undefined);
  }

  _isReloadNeeded(path: string, parameters?: ReadOptions): boolean {
    return this._selection.isReloadNeeded(path, parameters);
  }

  _isMetadataPath(path: string): boolean {
    return path.includes('/#');
  }

  isMetaModelPath(path: string): boolean {
    return path.includes('##');
  }

  /** Whether relative paths without a context start at the root. */
  isLegacySyntax(): boolean {
    return this.bLegacySyntax;
  }

  setLegacySyntax(isLegacy: boolean): void {
    this.bLegacySyntax = isLegacy;
  }

  // entities and their paths

  _getEntity(key: string): Entity | undefined {
    return Object.hasOwn(this.oData, key) ? this.oData[key] : undefined;
  }

  _addEntity(entity: Entity): string {
    const key = this._getKey(entity)!;
    this.oData[key] = entity;
    return key;
  }

  _removeEntity(key: string): void {
    delete this.oData[key];
    delete this.mChangedEntities[key];
    delete this.mContexts[`/${key}`];
  }

  /** Of the data of an entity, or of a context. */
  getKey(subject: BaseContext | Entity | null | undefined): string | undefined {
    return subject instanceof Context
      ? subject.getPath().slice(1)
      : this._getKey(subject as Entity);
  }

  _getKey(entity: Entity | null | undefined): string | undefined {
    const uri = entity?.__metadata?.uri;
    return uri && this._keys.keyOfUri(uri);
  }

  _normalizeKey(key: string): string {
    return this._keys.normalize(key);
  }

  /** The entity of a path, and what follows it in the path. */
  getEntityByPath(path: string): { key: string; propertyPath: string; entity: Entity } | undefined {
    const [key, ...rest] = path.slice(1).split('/');
    const entity = this._getEntity(key);
    return entity && { key, propertyPath: rest.join('/'), entity };
  }

  override getContext(path: string, deepPath?: string): Context {
    return this._getContext(path, deepPath);
  }

  _getContext(path: string, deepPath?: string): Context {
    if (!path.startsWith('/')) {
      throw new Error(`Model.getContext: the path "${path}" must start with "/"`);
    }
    const normalized = this._normalizeKey(path);
    const context = (this.mContexts[normalized] ??= new Context(this, normalized, deepPath));
    if (deepPath) {
      context.setDeepPath(deepPath);
    }
    return context;
  }

  /** Points a context to another path, and has what depends on it follow. */
  _updateContext(context: Context, path: string, deepPath?: string): void {
    delete this.mContexts[context.getPath()];
    this.mContexts[path] = context;
    context.sPath = path;
    context.setDeepPath(deepPath ?? path);
    context.setUpdated(true);
    this.callAfterUpdate(() => context.setUpdated(false));

    for (const binding of this.getBindings().slice()) {
      if (binding.getContext() === context && !(binding instanceof ODataPropertyBinding)) {
        binding.setContext(context);
      }
    }
  }

  /** The absolute path, or the canonical one if that is known. */
  override resolve(
    path?: string,
    context?: MaybeContext,
    isCanonical?: boolean,
  ): string | undefined {
    return this._paths.resolve(path, context, isCanonical);
  }

  resolveDeep(path?: string, context?: MaybeContext): string | undefined {
    return this._paths.resolveDeep(path, context);
  }

  resolveFromCache(deepPath: string): string | undefined {
    return this.mPathCache[deepPath]?.canonicalPath;
  }

  _writePathCache(
    deepPath?: string,
    canonicalPath?: string,
    keep?: boolean,
    updatesShortened?: boolean,
  ): void {
    this._paths.write(deepPath, canonicalPath, keep, updatesShortened);
  }

  _getResourcePath(
    isCanonical: boolean,
    deepPath: string | undefined,
    path: string,
    context?: MaybeContext,
  ): string | undefined {
    return this._paths.getResourcePath(isCanonical, deepPath, path, context);
  }

  getDeepPathForCanonicalPath(canonicalPath: string): string | undefined {
    return this._paths.findDeepPath(canonicalPath);
  }

  _normalizePath(path: string, context?: MaybeContext, isCanonical?: boolean): string | undefined {
    return (isCanonical && this.resolve(path, context, true)) || this.resolve(path, context);
  }

  _isCanonicalRequestNeeded(isCanonical?: boolean): boolean {
    return isCanonical ?? this.bCanonicalRequests;
  }

  // changes

  override setProperty(
    path: string,
    value: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    return this._changes.setProperty(path, value, context, asyncUpdate);
  }

  create(path: string, data: unknown, parameters?: ChangeParameters): RequestHandle {
    return this._changeRequests.create(path, data, parameters);
  }

  remove(path: string, parameters?: ChangeParameters): RequestHandle {
    return this._changeRequests.remove(path, parameters);
  }

  /** Makes an entity here. The server gets it when the changes of its group are submitted. */
  createEntry(path: string, parameters?: CreateEntryParameters): Context | undefined {
    return this._creation.createEntry(path, parameters);
  }

  callFunction(name: string, parameters?: FunctionParameters): FunctionHandle {
    return this._functions.call(name, parameters);
  }

  submitChanges(parameters?: Omit<SubmitParameters, 'changeHeaders'>): RequestHandle {
    return this.submitChangesWithChangeHeaders({ ...parameters });
  }

  /** One of the two callbacks is called: `error` as soon as one of the changes has failed. */
  submitChangesWithChangeHeaders(parameters: SubmitParameters = {}): RequestHandle {
    return this._changes.submit(parameters);
  }

  hasPendingChanges(): boolean {
    return Object.keys(this.getPendingChanges()).length > 0;
  }

  getPendingChanges(): Record<string, Entity> {
    return this._changes.getPending();
  }

  /** Takes back all changes, or those at the paths. Entities that were made here stay unless told otherwise. */
  resetChanges(
    paths?: string[],
    abortsRequests?: boolean,
    deletesCreated?: boolean,
  ): Promise<unknown> {
    return this._resetChanges(paths, abortsRequests, deletesCreated);
  }

  _resetChanges(
    paths?: string[],
    abortsRequests?: boolean,
    deletesCreated?: boolean,
    forceUpdate?: boolean,
  ): Promise<unknown> {
    return this._changes.reset(paths, abortsRequests, deletesCreated, forceUpdate);
  }

  _discardEntityChanges(key: string, deletesEntity?: boolean): Promise<unknown> {
    return this._changes.discard(key, deletesEntity);
  }

  _updateChangedEntity(key: string, data: Entity): void {
    this._changes.confirm(key, data);
  }

  _processChange(key: string, change: Entity, method: string): RequestRecord {
    return this._changeRequests.fromChange(key, change, method);
  }

  _cleanupAfterCreate(request: RequestRecord, newKey: string): void {
    this._creation.cleanUp(request, newKey);
  }

  /** An activated entity takes part in submits with all that it has. */
  _addCreatedChange(key: string): void {
    this.mChangedEntities[key] = { ...this._getEntity(key), ...this.mChangedEntities[key] };
  }

  deleteCreatedEntry(context?: Context): void {
    if (!context) {
      return;
    }
    const key = context.getPath().slice(1);
    const messages = this.getMessagesByEntity(key);
    this._whenMetadataLoaded(() => {
      this.abortInternalRequest(this._resolveGroup(key).groupId, { requestKey: key });
    });
    this.oCreatedContextsCache.findAndRemoveContext(context);
    this._removeEntity(key);
    this.fireMessageChange({ oldMessages: messages });
  }

  getForeignKeysFromReferentialConstraints(path: string): Entity {
    return this._creation.getForeignKeys(path);
  }

  _addSubEntitiesToPayload(context: Context | undefined, payload: Entity): void {
    this._creation.addSubEntities(context, payload);
  }

  _createFunctionImportParameters(
    name: string,
    method: string,
    values: Entity,
  ): Record<string, any> | undefined {
    return this._functions.toUrlValues(name, method, values);
  }

  _getCreatedContextsCache(): _CreatedContextsCache {
    return this.oCreatedContextsCache;
  }

  _getRefreshAfterChange(refreshes?: boolean, groupId?: string): boolean | undefined {
    const isDeferred = groupId !== undefined && Object.hasOwn(this.mDeferredGroups, groupId);
    return refreshes ?? (isDeferred ? undefined : this.bRefreshAfterChange);
  }

  _getETag(path: string, context?: MaybeContext): string | undefined {
    return this._getObject(this.resolve(path, context, true) ?? path, context)?.__metadata?.etag;
  }

  /** Takes away, on all levels, what only the model itself needs. */
  removeInternalMetadata(data: any): { created?: any; deepPath?: string; invalid?: boolean } {
    const { created, deepPath, invalid } = data?.__metadata ?? {};
    if (data?.__metadata) {
      for (const name of ['created', 'deepPath', 'invalid']) {
        delete data.__metadata[name];
      }
    }
    for (const [name, value] of Object.entries<any>(data ?? {})) {
      if (name !== '__metadata' && value !== null && typeof value === 'object') {
        for (const inner of Array.isArray(value) ? value : [value]) {
          if (inner !== null && typeof inner === 'object' && !(inner instanceof Date)) {
            this.removeInternalMetadata(inner);
          }
        }
      }
    }
    return { created, deepPath, invalid };
  }

  /** Whether the value at the path is on its way to the server. */
  isLaundering(path: string): boolean {
    return this._inFlight.has(path);
  }

  decreaseLaundering(path: string, payload: unknown): void {
    this._inFlight.add(path, payload, -1);
  }

  // groups

  /** Their requests wait until somebody submits the changes. */
  setDeferredGroups(groupIds: string[]): void {
    this.mDeferredGroups = Object.fromEntries(groupIds.map((id) => [id, id]));
  }

  getDeferredGroups(): string[] {
    return Object.keys(this.mDeferredGroups);
  }

  /** Where the changes of each entity type go; "*" stands for all others. */
  setChangeGroups(groups: Record<string, ChangeGroup>): void {
    this.mChangeGroups = groups;
  }

  getChangeGroups(): Record<string, ChangeGroup> {
    return this.mChangeGroups;
  }

  _resolveGroup(key: string): Group {
    return this._queues.resolveGroup(key);
  }

  // requests

  setUseBatch(useBatch: boolean): void {
    this.bUseBatch = useBatch;
  }

  setRefreshAfterChange(refreshes: boolean): void {
    this.bRefreshAfterChange = refreshes;
  }

  setHeaders(headers?: Headers | null): void {
    this.mCustomHeaders = this._factory.withoutPrivate(headers);
    if (this.oMetadata) {
      // documents with annotations are requested like the metadata
      this.oMetadata.mHeaders = this.mCustomHeaders;
    }
  }

  getHeaders(): Headers {
    return { ...this.mCustomHeaders, ...this.oHeaders };
  }

  _getHeaders(headers?: Headers | null, cancelOnClose?: boolean): Headers {
    return this._factory.assembleHeaders(headers, cancelOnClose);
  }

  _getHeader(name: string, headers: Headers): any {
    return this._factory.getHeader(name, headers);
  }

  _isHeaderPrivate(name: string): boolean {
    return this._factory.isPrivate(name);
  }

  _createRequest(...args: Parameters<RequestFactory['create']>): RequestRecord {
    return this._factory.create(...args);
  }

  _createBatchRequest(parts: BatchPart[]): RequestRecord {
    return this._factory.createBatch(parts);
  }

  _createRequestID(): string {
    return uid();
  }

  _createRequestUrl(
    path: string,
    context?: MaybeContext,
    urlParameters?: UrlParameters,
    useBatch = false,
  ): string {
    return this._createRequestUrlWithNormalizedPath(
      this._normalizePath(path, context) ?? path,
      this._toUrlParameters(urlParameters),
      useBatch,
    );
  }

  /** In a batch, URLs are relative to the service. */
  _createRequestUrlWithNormalizedPath(
    path: string,
    urlParameters: string[] = [],
    useBatch = false,
  ): string {
    const url = useBatch ? path.replace(/^\//, '') : this.sServiceUrl + path;
    return this._addUrlParams(url, [...this.aUrlParams, ...urlParameters]);
  }

  _addUrlParams(url: string, urlParameters: string[]): string {
    const query = urlParameters.filter(Boolean).join('&');
    return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url;
  }

  _toUrlParameters(urlParameters?: UrlParameters): string[] {
    return ODataUtils._createUrlParamsArray(urlParameters);
  }

  /** The query options that a binding's own parameters stand for. */
  createCustomParams(parameters?: BindingParameters): string | undefined {
    const { expand, select, custom } = parameters ?? {};
    const options = Object.entries<any>({ ...custom, $expand: expand, $select: select })
      .filter(([, value]) => value !== undefined && value !== null && value !== '')
      .map(([name, value]) => {
        const isOwn = /^\$(expand|select)$/.test(name);
        return `${name}=${isOwn ? encodeList(value) : encodeURIComponent(value)}`;
      });
    return options.length ? options.join('&') : undefined;
  }

  _pushToRequestQueue(...args: Parameters<RequestQueues['push']>): void {
    this._queues.push(...args);
  }

  _processRequest(...args: Parameters<RequestQueues['process']>): RequestHandle {
    return this._queues.process(...args);
  }

  abortInternalRequest(groupId: string | undefined, selector?: RequestSelector): void {
    this._queues.abort(groupId, selector);
  }

  _processRequestQueue(...args: Parameters<Dispatcher['process']>): RequestHandle[] {
    return this._dispatcher.process(...args);
  }

  /** Requests that come within one task go out together. */
  _processRequestQueueAsync(queue: RequestQueue): void {
    if (!this._queueTimers.has(queue)) {
      const timer = setTimeout(() => {
        this._queueTimers.delete(queue);
        this._processRequestQueue(queue);
      });
      this._queueTimers.set(queue, timer);
    }
  }

  _decreaseDeferredRequestCount({ deferred }: RequestRecord): void {
    if (deferred) {
      this.iPendingDeferredRequests -= 1;
    }
  }

  _request(...args: Parameters<ServiceAccess['send']>): RequestHandle {
    return this._access.send(...args);
  }

  // token and retry

  refreshSecurityToken(
    success?: SuccessCallback,
    error?: (error: WireError) => void,
    async?: boolean,
  ): RequestHandle {
    return this._token.refresh(success, error, async);
  }

  /** Settles with the token that changes need, or with nothing where the service has none. */
  securityTokenAvailable(): SyncPromise<string | undefined> {
    return this._token.get();
  }

  resetSecurityToken(): void {
    this._token.reset();
  }

  _setSessionContextIdHeader(id: string | undefined): void {
    if (id && !this.bDisableSoftStateHeader) {
      this.oHeaders['kaw-contextid'] = id;
    }
  }

  /** Decides what happens when the server is too busy. */
  setRetryAfterHandler(handler?: RetryAfterHandler): void {
    this.fnRetryAfter = handler;
  }

  checkAndProcessRetryAfterError(
    request: RequestRecord,
    failure: WireError,
    success: Parameters<ServiceAccess['send']>[1],
    error: (error: WireError) => void,
    handler: PayloadHandler,
    httpClient: Parameters<ServiceAccess['send']>[4],
    metadata: ODataMetadata | undefined,
    handle: RequestHandle,
    atOnce?: boolean,
  ): boolean {
    return this._retryAfter.take(failure, error, () => {
      const next = this._request(request, success, error, handler, httpClient, metadata, atOnce);
      handle.abort = () => next.abort();
    });
  }

  createRetryAfterError(error: WireError): RetryAfterError {
    return this._retryAfter.createError(error);
  }

  onRetryAfterRejected(
    onError: ((error: WireError) => void) | undefined,
    error?: WireError,
    reason?: unknown,
  ): void {
    this._retryAfter.reject(onError, error, reason);
  }

  _refuseAbortWhileWaiting(): void {
    if (this.pRetryAfter) {
      throw new Error("abort() during HTTP 503 'Retry-after' processing not supported");
    }
  }

  // outcomes

  static _createAbortedError(): ErrorInfo {
    return {
      message: 'Request aborted',
      statusCode: 0,
      statusText: 'abort',
      headers: {},
      responseText: '',
      aborted: true,
    };
  }

  _createAbortedError(): ErrorInfo {
    return ODataModel._createAbortedError();
  }

  _toErrorInfo({ message, response }: WireError): ErrorInfo {
    return {
      message,
      ...(response && {
        statusCode: response.statusCode,
        statusText: response.statusText,
        headers: response.headers,
        responseText: response.body,
      }),
    };
  }

  /** Takes the messages out of a failure, or logs it; only the first time that it comes here. */
  _handleError(error: WireError, request: RequestRecord, component = COMPONENT): ErrorInfo {
    const { response } = error;
    if (!error.$reported) {
      if (response) {
        this._parseResponse(response, request);
        if (this.bTokenHandling && SecurityToken.isRequiredBy(response)) {
          this.resetSecurityToken();
        }
      } else {
        Log.error(`The following problem occurred: ${error.message}`, error.stack, component);
      }
    }
    error.$reported = true;
    return this._toErrorInfo(error);
  }

  _processError(
    request: RequestRecord,
    error: WireError,
    onError?: ErrorCallback,
    isBatch = false,
    parts?: RequestRecord[],
  ): ErrorInfo {
    if (request.functionMetadata) {
      request.deepPath = request.functionTarget;
    }
    const info = this._handleError(error, request);
    if (!isBatch) {
      this._endChange(request);
    }
    onError?.(info);

    const event = this._createEventInfo(request, info, parts);
    if (isBatch) {
      this.fireBatchRequestCompleted(event);
      this.fireBatchRequestFailed(event);
    } else {
      this.fireRequestCompleted(event);
      this.fireRequestFailed(event);
    }
    return info;
  }

  _processAborted(request: RequestRecord, reports?: boolean, isBatch = false): void {
    if (!isBatch) {
      this._endChange(request);
    }
    if (reports) {
      const event = {
        ...this._createEventInfo(request, this._createAbortedError()),
        success: false,
      };
      if (isBatch) {
        this.fireBatchRequestCompleted(event);
      } else {
        this.fireRequestCompleted(event);
      }
    }
  }

  _endChange(request: RequestRecord): void {
    const key = request.key ?? this._getKey(request.data);
    if (key) {
      this.decreaseLaundering(`/${key}`, request.data);
    }
    this._decreaseDeferredRequestCount(request);
  }

  /** Relative paths need a context to start from. */
  _refusePath(path: string, onError?: ErrorCallback): void {
    const message = `The path "${path}" is relative, and there is no context for it`;
    Log.error(message, undefined, COMPONENT);
    onError?.({ message });
  }

  _createEventInfo(
    request: RequestRecord,
    outcome?: WireResponse | ErrorInfo,
    parts?: RequestRecord[],
  ): Record<string, any> {
    const { requestID, requestUri, method, headers, async } = request;
    const isFailed = !!outcome && 'message' in outcome;
    return {
      ID: requestID,
      url: requestUri,
      method,
      headers,
      async,
      ...(outcome && {
        success: !isFailed,
        response: {
          statusCode: outcome.statusCode,
          statusText: outcome.statusText,
          headers: outcome.headers,
          responseText: 'body' in outcome ? outcome.body : (outcome as ErrorInfo).responseText,
          ...(isFailed && { message: outcome.message }),
        },
      }),
      ...(parts && { requests: parts.map((part) => this._createEventInfo(part)) }),
    };
  }

  attachBatchRequestSent(handler: EventHandler, listener?: object): this {
    return this.attachEvent('batchRequestSent', handler, listener);
  }

  attachBatchRequestCompleted(handler: EventHandler, listener?: object): this {
    return this.attachEvent('batchRequestCompleted', handler, listener);
  }

  attachBatchRequestFailed(handler: EventHandler, listener?: object): this {
    return this.attachEvent('batchRequestFailed', handler, listener);
  }

  attachMetadataLoaded(handler: EventHandler, listener?: object): this {
    return this.attachEvent('metadataLoaded', handler, listener);
  }

  attachMetadataFailed(handler: EventHandler, listener?: object): this {
    return this.attachEvent('metadataFailed', handler, listener);
  }

  fireBatchRequestSent(parameters: Record<string, any>): void {
    this.fireEvent('batchRequestSent', parameters);
  }

  fireBatchRequestCompleted(parameters: Record<string, any>): void {
    this.fireEvent('batchRequestCompleted', parameters);
  }

  fireBatchRequestFailed(parameters: Record<string, any>): void {
    this.fireEvent('batchRequestFailed', parameters);
  }

  // messages

  setMessageScope(scope: MessageScope): void {
    this.sMessageScope = scope;
  }

  setPersistTechnicalMessages(persists?: boolean): void {
    const value = !!persists;
    if (this.bPersistTechnicalMessages === value) {
      return;
    }
    if (this.bPersistTechnicalMessages !== undefined) {
      Log.warning(
        `The flag whether technical messages should always be treated as persistent has been overwritten to ${value}`,
        undefined,
        COMPONENT,
      );
    }
    this.bPersistTechnicalMessages = value;
    this.oMessageParser?._setPersistTechnicalMessages(value);
  }

  /** Trouble with messages is no reason to fail a request. */
  _parseResponse(
    response: WireResponse,
    request: RequestRecord,
    readKeys: KeySet = {},
    changedKeys: KeySet = {},
  ): void {
    try {
      this.oMessageParser ??= new ODataMessageParser(
        this.sServiceUrl,
        this.oMetadata,
        !!this.bPersistTechnicalMessages,
      ).setProcessor(this) as ODataMessageParser;
      this.oMessageParser.parse(
        response,
        request,
        readKeys,
        changedKeys,
        this.bIsMessageScopeSupported,
      );
    } catch (error) {
      Log.error(`Error parsing OData messages: ${error}`, undefined, COMPONENT);
    }
  }

  /** With `prefixMatch` also those about anything below the path, on whatever way it was reached. */
  override getMessagesByPath(path: string, prefixMatch?: boolean): Message[] {
    if (!prefixMatch) {
      return super.getMessagesByPath(path);
    }
    const messages = new Set(Object.values(this.mMessages ?? {}).flat());
    return [...messages].filter((message) =>
      [...message.getTargets(), ...message.aFullTargets].some((target) => target.startsWith(path)),
    );
  }

  /** Those about the entity or anything in it. */
  getMessagesByEntity(subject: string | Entity, _includesPersistent = true): Message[] {
    const key = typeof subject === 'string' ? subject.replace(/^\//, '') : this._getKey(subject);
    const isMeant = (target: string) => target === `/${key}` || target.startsWith(`/${key}/`);
    const messages = new Set(Object.values(this.mMessages ?? {}).flat());
    return [...messages].filter((message) => message.getTargets().some(isMeant));
  }

  _getLogComponent(): string {
    return COMPONENT;
  }

  /** Takes the reason of a failure that has no other listener. */
  getReporter(component: string): (error: any) => void {
    return (error) => {
      if (!error?.aborted) {
        Log.error(error?.message ?? String(error), error?.stack, component);
      }
    };
  }

  override destroy(): void {
    for (const timer of this._queueTimers.values()) {
      clearTimeout(timer);
    }
    this._queueTimers.clear();
    this.bDestroyed = true;
    this._access.abortAll();
    this.oMetadata.destroy();
    this.oMetaModel?.destroy();
    super.destroy();
  }

  /** Runs the first function as soon as the model can make requests: at once, if it can already. */
  _whenMetadataLoaded(run: () => void, fail?: (failure: LoadFailure) => void): void {
    if (this._isReady()) {
      run();
      return;
    }
    const guarded = (callback: () => void) => () => {
      if (!this.bDestroyed) {
        callback();
      }
    };
    this.metadataLoaded().then(guarded(run)).catch(this.getReporter(COMPONENT));
    this.oMetadata.loaded(true).catch((failure) => guarded(() => fail?.(failure))());
  }

  /** Settles when the annotations are there. */
  _load(warmupUrl?: string): Promise<void> {
    const send = this._request.bind(this);
    if (warmupUrl) {
      const request = this._createRequest(warmupUrl, '', 'GET', this._getHeaders());
      send(request, () => {}, this.getReporter(COMPONENT), dataPayload);
      return new Promise(() => {});
    }

    this.oMetadata.attachEvent('loaded', () => {
      const [container] = this.oMetadata._getContainers();
      const isSupported = this.oMetadata._getOwnExtension(container, 'message-scope-supported');
      this.bIsMessageScopeSupported = isSupported?.value === 'true';
    });
    this.oMetadata.attachEvent('failed', (event) => {
      const { message } = event.getParameters();
      const url = withoutQuery(this.oMetadata.sUrl);
      Log.error(`The metadata ${url} could not be loaded: ${message}`, undefined, COMPONENT);
      this.fireEvent('metadataFailed', event.getParameters());
      for (const binding of this.getBindings().slice()) {
        (binding as Partial<ODataListBinding>)._onMetadataFailed?.(event.getParameters());
      }
    });
    const readsMetadata =
      !this.bSkipMetadataAnnotationParsing && !this.bIgnoreAnnotationsFromMetadata;
    const annotationsLoaded = this._annotations.load(
      [this.sAnnotationURI ?? []].flat(),
      readsMetadata,
    );
    annotationsLoaded
      .catch((error) => {
        // without metadata there is more to report than this
        if (this.oMetadata.isLoaded()) {
          this.getReporter(COMPONENT)(error);
        }
      })
      .finally(() => {
        this._hasAnnotations = true;
        this._initializeBindings();
      });
    this.oMetadata._loadMetadata(undefined, false, send).then(
      () => this._initializeBindings(),
      // whoever waits for the metadata hears of its failure
      () => {},
    );
    return annotationsLoaded;
  }

  /** Whether requests can be made and metadata be asked. */
  _isReady(): boolean {
    return this.oMetadata.isLoaded() && (!this.bLoadAnnotationsJoined || this._hasAnnotations);
  }

  _initializeBindings(): void {
    if (this._isReady() && !this.bDestroyed) {
      for (const binding of this.getBindings().slice()) {
        binding.initialize();
      }
    }
  }

  _createOwnHeaders(): Headers {
    return {
      'Accept-Language': Localization.getLanguageTag().toString(),
      Accept: this.bJSON ? 'application/json' : 'application/atom+xml,application/xml',
      MaxDataServiceVersion: '2.0',
      DataServiceVersion: '2.0',
      ...(!this.bDisableSoftStateHeader && { 'kaw-contextid-accept': 'header' }),
    };
  }
}
export default ODataModel;

function readQuery(url: Uri): Record<string, string> {
  const names = url._parameters().map((parameter) => decodeURIComponent(parameter.split('=')[0]));
  return Object.fromEntries(names.map((name) => [name, url.getParameter(name)!]));
}

/** Entries keep their commas and slashes, which separate them. */
function encodeList(value: string): string {
  return encodeURIComponent(value).replace(/%2C/g, ',').replace(/%2F/g, '/');
}
