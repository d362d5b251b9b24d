/**
 * The model of an OData V2 service. It keeps what it has read by the key of each entity, and changes
 * apart from that until the server has them. Its parts do the work; this class holds what they share.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import Log from '../../../../base/Log.ts';
import { Uri } from '../../../../base/util/Uri.ts';
import uid from '../../../../base/util/uid.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { EventHandler } from '../../../base/EventProvider.ts';
import type { SyncPromise } from '../../../base/SyncPromise.ts';
import type { Message } from '../../../core/message/Message.ts';
import type { BindingParameters } from '../../Binding.ts';
import {
  type Filters,
  type MaybeContext,
  Model,
  type ModelData,
  type Sorters,
} from '../../Model.ts';
import CountMode from '../CountMode.ts';
import MessageScope from '../MessageScope.ts';
import type { ODataMessageParser } from '../ODataMessageParser.ts';
import { ODataMetadata } from '../ODataMetadata.ts';
import type { ODataMetaModel } from '../ODataMetaModel.ts';
import ODataUtils from '../ODataUtils.ts';
import OperationMode from '../OperationMode.ts';
import { _CreatedContextsCache } from './_CreatedContextsCache.ts';
import { Context } from './Context.ts';
import type { SubmitParameters } from './changes/Submission.ts';
import createParts from './createParts.ts';
import type { CachedPath } from './entities/EntityPaths.ts';
import type { Entity, KeySet } from './entities/EntityStore.ts';
import type { ReadParameters } from './entities/Reading.ts';
import type { ReadOptions } from './entities/SelectExpand.ts';
import { ODataContextBinding } from './ODataContextBinding.ts';
import { ODataListBinding } from './ODataListBinding.ts';
import { ODataPropertyBinding } from './ODataPropertyBinding.ts';
import forwardOperations from './operations.ts';
import { Outcomes } from './requests/Outcomes.ts';
import type { RetryAfterError, RetryAfterHandler } from './requests/RetryAfter.ts';
import { SecurityToken, type SharedData } from './requests/SecurityToken.ts';
import type { ChangeGroup, ErrorCallback, RequestHandle, RequestQueue } from './requests/types.ts';
import type { Annotations } from './ServiceAnnotations.ts';
import type { ODataModelSettings } from './types.ts';
import type { Headers } from './wire/types.ts';

/**
 * Names the class where it is declared and is also what `_getLogComponent` answers.
 */
const COMPONENT = 'kaw.ui.model.odata.v2.ODataModel';

/** Changes wait in this group until somebody submits them. */
const DEFAULT_GROUP = 'changes';

/**
 * The constructor turns the settings into fields, makes the metadata object and starts loading.
 * The parts are given the model itself, so these fields are their shared state. Reads of values
 * meet in `_getObject`, which resolves the path and then picks an annotation, the metadata, the
 * root or the entity store. Contexts are kept one per normalized path, and bindings compare them
 * by identity, so they have to come from `getContext`.
 */
export class ODataModel extends Model {
  static {
    declareClass(this, COMPONENT);
    // Runs once, when the class is evaluated. What it does to the prototype is therefore shared by
    // all models and in place before the first one is constructed.
    forwardOperations(this.prototype);
  }

  // the service
  sServiceUrl: string;
  aUrlParams: string[];
  mMetadataUrlParams: Record<string, string>;
  oMetadata: ODataMetadata;
  oMetaModel: ODataMetaModel | undefined;
  bMetaModelLoaded = false;
  pAnnotationsLoaded: Promise<void>;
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

  // the security token, and a busy server
  bTokenHandling: boolean;
  bDisableHeadRequestForToken: boolean;
  pSecurityToken: SyncPromise<string | undefined> | undefined;
  oSharedServiceData: SharedData;
  oSharedServerData: SharedData | undefined;
  fnRetryAfter: RetryAfterHandler | undefined;
  pRetryAfter: PromiseLike<unknown> | undefined;
  oRetryAfterError: RetryAfterError | undefined;

  // requests that wait
  mRequests: RequestQueue = {};
  mDeferredRequests: RequestQueue = {};
  /**
   * Maps the name of a group to itself, so that a lookup by name tells whether the group is
   * deferred.
   */
  mDeferredGroups: Record<string, string> = { [DEFAULT_GROUP]: DEFAULT_GROUP };
  mChangeGroups: Record<string, ChangeGroup> = { '*': { groupId: DEFAULT_GROUP, single: true } };
  iPendingDeferredRequests = 0;
  /** While set, all reads join this group. */
  sRefreshGroupId: string | undefined;
  /** While set, reads join a batch that is being put together. */
  bIncludeInCurrentBatch = false;

  // data
  declare mContexts: Record<string, Context>;
  /**
   * Has no prototype, so a key such as "constructor" is not found unless it was really put in. The
   * same goes for `mPathCache` and `oData`.
   */
  mChangedEntities: Record<string, Entity> = Object.create(null);
  mPathCache: Record<string, CachedPath> = Object.create(null);
  oCreatedContextsCache = new _CreatedContextsCache();
  bRefreshAfterChange: boolean;
  bPreliminaryContext: boolean;
  bLegacySyntax = false;
  sDefaultCountMode: CountMode;
  sDefaultOperationMode: OperationMode;

  // messages
  oMessageParser: ODataMessageParser | undefined;
  bPersistTechnicalMessages: boolean | undefined;
  sMessageScope: MessageScope;
  bIsMessageScopeSupported = false;

  /** Who does the work. */
  readonly _parts = createParts(this);

  static _createAbortedError = Outcomes.createAbortedError;

  /** The URL of the service may also stand among the settings. */
  constructor(serviceUrl: string | ODataModelSettings, others: ODataModelSettings = {}) {
    // The field initializers run directly after this call and before the next line. The parts are
    // therefore created while `sServiceUrl`, `oMetadata` and the other fields without an
    // initializer are still undefined, and can only read them later, when they are put to work.
    super();
    // Where the URL is a string, it wins over a `serviceUrl` in `others`, because it is spread
    // last. Where the first argument is an object, `others` is not looked at.
    const settings = typeof serviceUrl === 'string' ? { ...others, serviceUrl } : serviceUrl;
    const url = new Uri(settings.serviceUrl ?? '');
    // An empty string is refused like an absent URL.
    if (!settings.serviceUrl) {
      throw new Error('An OData model needs the URL of its service: "serviceUrl" is missing');
    }

    this.oData = Object.create(null);
    // OData V2 has no counterpart to these two operators, which came with later versions of the
    // protocol.
    this.mUnsupportedFilterOperators = { Any: true, All: true };
    // Paths in the model start with a slash, so the one at the end goes, or joining them would
    // give two. "/shop/odata/?lang=en" becomes "/shop/odata", and "lang=en" moves on to the URL
    // parameters below. Just one slash is removed.
    this.sServiceUrl = url.withoutQuery().toString().replace(/\/$/, '');
    // The two lists are joined, not merged: a name that stands both in the URL and in the settings
    // is in the list twice, the one from the URL first.
    this.aUrlParams = [
      ...url._parameters(),
      ...ODataUtils._createUrlParamsArray(settings.serviceUrlParams),
    ];
    // Here a name can stand only once, and the settings win over the query of the service URL.
    // What is given as `serviceUrlParams` is not included.
    this.mMetadataUrlParams = { ...url.getParameters(), ...settings.metadataUrlParams };

    // The default takes the place of undefined and null only, so an explicit false is kept. The
    // options read with `!!` are off unless they are set.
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
    // Needs the URL as cleaned above: models whose URLs differ only in the query or in a slash at
    // the end ask with the same key.
    this.oSharedServiceData = SecurityToken.getSharedData(this.sServiceUrl);

    this.bRefreshAfterChange = settings.refreshAfterChange ?? true;
    this.bPreliminaryContext = !!settings.preliminaryContext;
    this.sDefaultUpdateMethod = settings.defaultUpdateMethod ?? 'MERGE';
    // A list binding copies this and the operation mode when it is constructed, unless its own
    // parameters name one. A later change reaches new bindings only.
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

    // The language is a getter, evaluated whenever the header is read. A copy made by spreading
    // this object would hold on to the language of that moment. `Accept` is fixed here and needs
    // `bJSON` to be set before. With the soft state header disabled, spreading false adds nothing.
    this.oHeaders = {
      // the user can change it while the page is open
      get 'Accept-Language'() {
        return Localization.getLanguageTag().toString();
      },
      Accept: this.bJSON ? 'application/json' : 'application/atom+xml,application/xml',
      MaxDataServiceVersion: '2.0',
      DataServiceVersion: '2.0',
      ...(!this.bDisableSoftStateHeader && { 'kaw-contextid-accept': 'header' }),
    };
    // Has to come before the metadata object, which is handed `mCustomHeaders` as it stands at
    // that moment.
    this.setHeaders(settings.headers);
    this.oMetadata = new ODataMetadata(this._createMetadataUrl('/$metadata'), {
      headers: this.mCustomHeaders,
      user: this.sUser,
      password: this.sPassword,
      withCredentials: this.bWithCredentials,
      metadata: settings.metadata,
    });
    // Comes last, since the parts start to work here and find the settings, the headers and
    // `oMetadata` in place. With a warm-up URL, `warmUp` runs in place of the plain `load`, and
    // its promise is the one that others wait for.
    this.pAnnotationsLoaded = settings.warmupUrl
      ? this._parts.documents.warmUp(settings.warmupUrl)
      : this._parts.documents.load();
  }

  // the service and its metadata

  getServiceMetadata() {
    return this.oMetadata.getServiceMetadata();
  }

  /** Nothing until they have been loaded. */
  getServiceAnnotations(): Annotations | undefined {
    // The metadata decides, not the annotations: as long as it isn't loaded, the answer is
    // undefined even if the part already holds some.
    return this.oMetadata.isLoaded() ? this._parts.annotations.data : undefined;
  }

  getMetadataUrl(): string {
    return this.oMetadata.sUrl;
  }

  /** Scheme, host and port. */
  _getServerUrl(): string {
    // A relative service URL is resolved against the base of the page, so "/shop/odata" gives the
    // origin of that base. A default port, such as 443 for https, is left out. Needs a `document`.
    return new URL(this.sServiceUrl, document.baseURI).origin;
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
    // Absent parameters are passed on as undefined, which lets the binding use its own default, an
    // empty object.
    return new ODataListBinding(this, path, context, sorters, filters, parameters);
  }

  override bindContext(path: string, context?: MaybeContext, parameters?: BindingParameters) {
    return new ODataContextBinding(this, path, context, parameters);
  }

  /**
   * With keys, only entities under these have changed. With `onlyMetaModel` the only news is the
   * metadata, so that only what is bound to it looks for a change.
   */
  override checkUpdate(
    force = false,
    asynchronous = false,
    changedKeys?: KeySet,
    onlyMetaModel?: boolean,
  ): void {
    this._parts.updates.check(force, asynchronous, changedKeys, onlyMetaModel);
  }

  /** Has all bindings read their data from the server again. */
  override refresh(force?: boolean, groupId?: string): void {
    // Set only for the duration of the call below. Reads that start within it join the group; one
    // that a binding starts later, after this method has returned, does not.
    this.sRefreshGroupId = groupId;
    this._refreshBindings(undefined, undefined, force);
    this.sRefreshGroupId = undefined;
  }

  // reading

  read(path: string, parameters?: ReadParameters): RequestHandle {
    return this._read(path, parameters);
  }

  override getProperty(path?: string, context?: MaybeContext): ModelData {
    return this._getObject(path, context);
  }

  /** The value on the server, whatever was changed here. */
  getOriginalProperty(path?: string, context?: MaybeContext): ModelData {
    return this._getObject(path, context, true);
  }

  override getObject(path?: string, context?: MaybeContext, parameters?: ReadOptions): ModelData;
  override getObject(path?: string, parameters?: ReadOptions): ModelData;
  override getObject(
    path = '',
    context?: MaybeContext | ReadOptions,
    parameters?: ReadOptions,
  ): ModelData {
    // The second argument may be a context or the options, and `getPath` tells them apart.
    // Undefined and null count as a context, so that options in the third place are still used:
    // `getObject(path, undefined, options)` takes the first branch, `getObject(path, options)` the
    // second.
    const isContext = !context || 'getPath' in context;
    return isContext
      ? this._parts.selection.getObject(path, context as MaybeContext, parameters)
      : this._parts.selection.getObject(path, undefined, context as ReadOptions);
  }

  /**
   * The order of the checks matters: a path that can't be resolved ends with the fallback, then
   * come instance annotations, then metadata, and only what is left is looked up among the
   * entities.
   */
  _getObject(
    path = '',
    context?: MaybeContext,
    serverValues = false,
    absentInsteadOfNull = false,
  ): ModelData {
    // With legacy syntax the fallback is the whole data object, and `absentInsteadOfNull` has no
    // effect.
    const fallback = this.isLegacySyntax() ? this.oData : absentInsteadOfNull ? undefined : null;
    // The canonical path is tried only if the model is set to use such paths. Where it isn't
    // known, the next line falls back to the ordinary one.
    const canonicalPath = this.bCanonicalRequests ? this.resolve(path, context, true) : undefined;
    const resolvedPath = canonicalPath ?? this.resolve(path, context);

    // Happens, for example, with a relative path that has no context.
    if (!resolvedPath) {
      return fallback;
    }
    // Tests the path as it was passed, because in the resolved one the path of the context stands
    // in front of the prefix.
    if (path.startsWith('@$zt5.')) {
      return this._getInstanceAnnotationValue(path, context as Context);
    }
    if (this._isMetadataPath(resolvedPath)) {
      return this._parts.metadataValues.read(resolvedPath, fallback);
    }
    // The root gives the data object itself and not a copy, and pays no heed to `serverValues`.
    return resolvedPath === '/' ? this.oData : this._parts.store.read(resolvedPath, serverValues);
  }

  _isMetadataPath(path: string): boolean {
    return path.includes('/#');
  }

  /**
   * Not the same as `_isMetadataPath`: "/Orders##x" passes only this test, "/Orders/#x" only the
   * other, and "/Orders/##x" both.
   */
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

  // entities and their contexts

  override getContext(path: string, deepPath?: string): Context {
    if (!path.startsWith('/')) {
      throw new Error(`Model.getContext: the path "${path}" must start with "/"`);
    }
    const normalized = this._normalizeKey(path);
    // The same object is handed out for a path each time, which identity checks rely on, such as
    // the one for an expected context in the list binding.
    const context = (this.mContexts[normalized] ??= new Context(this, normalized, deepPath));
    // A context that exists already takes over the new deep path, for everybody who holds it.
    // Without one, the former deep path stays.
    if (deepPath) {
      context.setDeepPath(deepPath);
    }
    return context;
  }

  /** The absolute path, or the canonical one if that is known. */
  override resolve(
    path?: string,
    context?: MaybeContext,
    isCanonical?: boolean,
  ): string | undefined {
    return this._parts.paths.resolve(path, context, isCanonical);
  }

  // changes

  override setProperty(
    path: string,
    value: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    return this._parts.changes.setProperty(path, value, context, asyncUpdate);
  }

  /** One of the two callbacks is called: `error` when any of the changes has failed. */
  submitChanges(parameters?: Omit<SubmitParameters, 'changeHeaders'>): RequestHandle {
    // The copy turns absent parameters into an empty object and keeps the caller's own object from
    // being passed on.
    return this.submitChangesWithChangeHeaders({ ...parameters });
  }

  hasPendingChanges(): boolean {
    return Object.keys(this.getPendingChanges()).length > 0;
  }

  /** Takes back all changes, or those at the paths. Entities that were made here stay unless told otherwise. */
  resetChanges(
    paths?: string[],
    abortsRequests?: boolean,
    deletesCreated?: boolean,
  ): Promise<unknown> {
    return this._resetChanges(paths, abortsRequests, deletesCreated);
  }

  _getCreatedContextsCache(): _CreatedContextsCache {
    return this.oCreatedContextsCache;
  }

  // requests

  /** Where the changes of each entity type go; "*" stands for all others. */
  setChangeGroups(groups: Record<string, ChangeGroup>): void {
    // Replaces the whole map, the initial entry for "*" included, so the new one has to bring its
    // own if other types are to have a group. The object is kept, not copied, and
    // `getChangeGroups` hands out the same one.
    this.mChangeGroups = groups;
  }

  getChangeGroups(): Record<string, ChangeGroup> {
    return this.mChangeGroups;
  }

  setUseBatch(useBatch: boolean): void {
    this.bUseBatch = useBatch;
  }

  setRefreshAfterChange(refreshes: boolean): void {
    this.bRefreshAfterChange = refreshes;
  }

  _createRequestID(): string {
    return uid();
  }

  _setSessionContextIdHeader(id: string | undefined): void {
    // An absent or empty id leaves the header as it was; nothing here removes an id once set.
    if (id && !this.bDisableSoftStateHeader) {
      this.oHeaders['kaw-contextid'] = id;
    }
  }

  /** Decides what happens when the server is too busy. */
  setRetryAfterHandler(handler?: RetryAfterHandler): void {
    // Called without a handler, it takes away the one set before.
    this.fnRetryAfter = handler;
  }

  // messages and events

  setMessageScope(scope: MessageScope): void {
    this.sMessageScope = scope;
  }

  /** With `prefixMatch` also those about anything below the path, on whatever way it was reached. */
  override getMessagesByPath(path: string, prefixMatch?: boolean): Message[] {
    return prefixMatch ? this._parts.messages.findBelow(path) : super.getMessagesByPath(path);
  }

  /** Takes the reason of a failure that has no other listener. */
  getReporter(component: string): ErrorCallback {
    return (error) => {
      // A request that was aborted is passed over in silence. Anything else is logged, even if it
      // is no error object: a plain text has no `message` and is logged as it is.
      if (!error?.aborted) {
        Log.error(error?.message ?? String(error), error?.stack, component);
      }
    };
  }

  _getLogComponent(): string {
    return COMPONENT;
  }

  attachMetadataFailed(handler: EventHandler, listener?: object): this {
    return this.attachEvent('metadataFailed', handler, listener);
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

  fireBatchRequestSent(parameters: object): void {
    this.fireEvent('batchRequestSent', parameters);
  }

  fireBatchRequestCompleted(parameters: object): void {
    this.fireEvent('batchRequestCompleted', parameters);
  }

  fireBatchRequestFailed(parameters: object): void {
    this.fireEvent('batchRequestFailed', parameters);
  }

  override destroy(): void {
    // The flag is set first, so that whatever runs during the steps below can already see that the
    // model is going.
    this.bDestroyed = true;
    this._parts.dispatcher.stop();
    this._parts.access.abortAll();
    this.oMetadata.destroy();
    // There may be no meta model, hence the optional call.
    this.oMetaModel?.destroy();
    super.destroy();
  }
}
export default ODataModel;
