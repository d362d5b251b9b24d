/**
 * The model of an OData V4 service. It makes the bindings, and owns what they work with: the metadata, the
 * requestor that all requests go through, and the groups in which these wait.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import { Uri } from '../../../../base/util/Uri.ts';
import { declareClass } from '../../../base/declareClass.ts';
import type { EventHandler } from '../../../base/EventProvider.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import type { Message } from '../../../core/message/Message.ts';
import type { BindingParameters } from '../../Binding.ts';
import { Context as BaseContext } from '../../Context.ts';
import { type Filters, type MaybeContext, Model, type Sorters } from '../../Model.ts';
import OperationMode from '../OperationMode.ts';
import { Context } from './Context.ts';
import type { _GroupLock } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import _MetadataRequestor from './lib/_MetadataRequestor.ts';
import { _Requestor } from './lib/_Requestor.ts';
import type { RequestError } from './lib/helper/errors.ts';
import type { TypeMap } from './lib/queryOptions.ts';
import type { BatchQueue } from './lib/requestor/batchQueue.ts';
import type { SubmitMode } from './lib/requestor/RequestGroups.ts';
import type { ModelInterface, ServerMessage } from './ModelInterface.ts';
import type { ServiceModel } from './metaModel/ServiceModel.ts';
import { BindingRegistry } from './model/BindingRegistry.ts';
import buildQueryOptions from './model/buildQueryOptions.ts';
import changeHttpHeaders, { type HeaderChanges, type Headers } from './model/changeHttpHeaders.ts';
import { DataRequests } from './model/DataRequests.ts';
import deleteEntity from './model/deleteEntity.ts';
import { EarlyChanges } from './model/EarlyChanges.ts';
import { type GroupProperties, Groups } from './model/Groups.ts';
import { KeepAliveBindings } from './model/KeepAliveBindings.ts';
import { ModelMessages } from './model/ModelMessages.ts';
import { PrerenderingTasks } from './model/PrerenderingTasks.ts';
import { RetryAfter, type RetryAfterHandler } from './model/RetryAfter.ts';
import sameEntity, { type News } from './model/sameEntity.ts';
import startAnew from './model/startAnew.ts';
import { UnsavedEntities } from './model/UnsavedEntities.ts';
import type { AnyBinding } from './ODataBinding.ts';
import { ODataContextBinding } from './ODataContextBinding.ts';
import { ODataListBinding } from './ODataListBinding.ts';
import { ODataMetaModel } from './ODataMetaModel.ts';
import { ODataPropertyBinding } from './ODataPropertyBinding.ts';

export interface ODataModelSettings {
  /** Its path ends with "/"; the query options in it go with every request. */
  serviceUrl: string;
  /** Documents with further annotations. */
  annotationURI?: string | string[];
  /** Whether lists and entities are read with just those properties that somebody binds. */
  autoExpandSelect?: boolean;
  /** Whether metadata are loaded before anybody needs them, and the first batch of the last visit is sent. */
  earlyRequests?: boolean;
  /** For reads; by default "$auto". */
  groupId?: string;
  /** For changes; by default that for reads. */
  updateGroupId?: string;
  groupProperties?: GroupProperties;
  httpHeaders?: HeaderChanges;
  /** Query options for the metadata alone. */
  metadataUrlParams?: Record<string, string>;
  operationMode?: string;
  /** Whether lists that read the same share their data, which is then read-only. */
  sharedRequests?: boolean;
  /** Whether metadata in other documents are loaded. */
  supportReferences?: boolean;
  withCredentials?: boolean;
}

type OptimisticBatchEnabler = (key: string) => boolean | Promise<boolean>;

const COMPONENT = 'kaw.ui.model.odata.v4.ODataModel';

export class ODataModel extends Model implements ServiceModel {
  static {
    declareClass(this, COMPONENT);
  }

  readonly sServiceUrl: string;
  readonly mUriParameters: Record<string, string>;
  readonly mHeaders: Headers;
  readonly mMetadataHeaders: Headers;
  readonly bAutoExpandSelect: boolean;
  readonly bSharedRequests: boolean;
  readonly bEarlyRequests: boolean;
  readonly sOperationMode: string | undefined;
  readonly oInterface: ModelInterface;
  readonly oRequestor: _Requestor;
  readonly oMetaModel: ODataMetaModel;
  fnOptimisticBatchEnabler: OptimisticBatchEnabler | null = null;

  readonly registry = new BindingRegistry();
  readonly groups: Groups;
  readonly keepAliveBindings = new KeepAliveBindings(this);
  readonly messages = new ModelMessages(this);
  readonly retryAfter = new RetryAfter(this);
  readonly prerenderingTasks = new PrerenderingTasks(COMPONENT);
  readonly dataRequests = new DataRequests();
  readonly unsavedEntities = new UnsavedEntities();
  readonly earlyChanges = new EarlyChanges(this);
  /** Of bindings that are reading again. */
  readonly missedNews = new Set<News[]>();
  /** How the sending of each queue ends, for all who have asked for it. */
  private readonly submissions = new WeakMap<BatchQueue, SyncPromise<void>>();

  constructor(settings: ODataModelSettings) {
    super();
    const url = new Uri(settings.serviceUrl ?? '');
    this.sServiceUrl = url.withoutQuery().toString();
    if (!this.sServiceUrl.endsWith('/')) {
      throw new Error('The path of the "serviceUrl" of an OData V4 model must end with "/"');
    }
    if (settings.operationMode && settings.operationMode !== OperationMode.Server) {
      throw new Error(`Unsupported operation mode: ${settings.operationMode}`);
    }
    this.mUriParameters = buildQueryOptions(
      url.getParameters(),
      false,
      true,
    ) as typeof this.mUriParameters;
    this.bAutoExpandSelect = !!settings.autoExpandSelect;
    this.bSharedRequests = !!settings.sharedRequests;
    this.bEarlyRequests = !!settings.earlyRequests;
    this.sOperationMode = settings.operationMode;
    this.groups = new Groups(settings);

    this.mHeaders = createHeaders();
    this.mMetadataHeaders = createHeaders();
    this.oInterface = this.createInterface();
    this.oRequestor = new _Requestor(
      this.sServiceUrl,
      this.mHeaders,
      this.mUriParameters,
      this.oInterface,
      settings.withCredentials,
    );
    this.changeHttpHeaders(settings.httpHeaders);
    this.oMetaModel = this.createMetaModel(settings);
    if (this.bEarlyRequests) {
      this.oMetaModel.fetchEntityContainer(true);
      this.oRequestor.sendOptimisticBatch();
    }
  }

  // the service

  getServiceUrl(): string {
    return this.sServiceUrl;
  }

  getMetaModel(): ODataMetaModel {
    return this.oMetaModel;
  }

  getODataVersion(): string {
    return '4.0';
  }

  /** Those of all requests. A session of the server belongs to this model alone. */
  getHttpHeaders(): Headers {
    const { 'KAW-ContextId': _session, ...headers } = this.mHeaders;
    return headers;
  }

  /** Adds or replaces headers of all requests; those without a value go. */
  changeHttpHeaders(changes?: HeaderChanges): void {
    changeHttpHeaders(changes, this.oRequestor, this.mHeaders, this.mMetadataHeaders);
  }

  /** Of the first visit of a page the function hears the key, and answers whether the next one may begin early. */
  setOptimisticBatchEnabler(enabler: OptimisticBatchEnabler): void {
    if (!this.bEarlyRequests) {
      throw new Error('The earlyRequests model parameter is not set');
    }
    if (this.oRequestor.isBatchSent()) {
      throw new Error('The setter is called after a non-optimistic batch is sent');
    }
    if (typeof enabler !== 'function') {
      throw new Error('The given fnOptimisticBatchEnabler parameter is not a function');
    }
    if (this.fnOptimisticBatchEnabler) {
      throw new Error('The setter is called more than once');
    }
    this.fnOptimisticBatchEnabler = enabler;
  }

  /** Hears when the server asks for a pause, and answers a promise that ends it. */
  setRetryAfterHandler(handler: RetryAfterHandler): void {
    this.retryAfter.fnRetryAfter = handler;
  }

  getOrCreateRetryAfterPromise(error?: Error): Promise<unknown> | null {
    return this.retryAfter.getOrCreate(error);
  }

  /** No application has any. */
  _requestAnnotationChanges(): SyncPromise<[]> {
    return SyncPromise.resolve([]);
  }

  // paths and contexts

  override resolve(path = '', context?: MaybeContext): string | undefined {
    if (path.startsWith('/')) {
      return withoutSlash(path);
    }
    return context ? withoutSlash(path ? context.getPath(path) : context.getPath()) : undefined;
  }

  /** Not for data: only bindings make contexts that can be read. Others make relative bindings absolute. */
  createBindingContext(path: string, context?: MaybeContext, ...others: unknown[]): BaseContext {
    if (others.length > 0) {
      throw new Error('Only the parameters sPath and oContext are supported');
    }
    if (context instanceof Context) {
      throw new Error(
        'Unsupported type: oContext must be of type kaw.ui.model.Context, but was kaw.ui.model.odata.v4.Context',
      );
    }
    const resolvedPath = this.resolve(path, context);
    if (resolvedPath === undefined) {
      throw new Error(`Cannot create binding context from relative path '${path}' without context`);
    }

    const [, dataPath = resolvedPath, behind] = /^([^#]*)#(.*)$/s.exec(resolvedPath) ?? [];
    if (behind === undefined) {
      return new BaseContext(this, resolvedPath);
    }
    const isMetadata = behind.startsWith('#');
    if (!isMetadata && dataPath.length > 1 && /^[^@/][^/]*\./s.test(behind)) {
      // an operation that the server offers for the entity
      return new BaseContext(this, resolvedPath);
    }
    const metaPath = isMetadata ? behind.slice(1) : behind;
    return this.oMetaModel.createBindingContext(
      metaPath.startsWith('/') ? `.${metaPath}` : metaPath,
      this.oMetaModel.getMetaContext(dataPath),
    )!;
  }

  /** The context of an entity that stays, whether or not a list shows it. */
  getKeepAliveContext(
    path: string,
    requestsMessages?: boolean,
    parameters?: BindingParameters,
  ): Context {
    return this.keepAliveBindings.getContext(path, requestsMessages, parameters);
  }

  waitForKeepAliveBinding(binding: AnyBinding): SyncPromise<unknown> {
    return this.keepAliveBindings.waitFor(binding);
  }

  releaseKeepAliveBinding(path: string): ODataListBinding | undefined {
    return this.keepAliveBindings.release(path);
  }

  getKeyPredicate(metaPath: string, entity: Record<string, unknown>): string | undefined {
    const types: TypeMap = {};
    this.oRequestor.fetchType(types, metaPath).caught();
    return _Helper.getKeyPredicate(entity, metaPath, types);
  }

  // bindings

  override bindList(
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ): ODataListBinding {
    this.startAnewFor(path);
    return new ODataListBinding(this, path, context, sorters, filters, parameters);
  }

  override bindContext(
    path: string,
    context?: MaybeContext,
    parameters?: BindingParameters,
  ): ODataContextBinding {
    this.startAnewFor(path);
    return new ODataContextBinding(this, path, context, parameters);
  }

  override bindProperty(
    path: string,
    context?: MaybeContext,
    parameters?: BindingParameters,
  ): ODataPropertyBinding {
    return new ODataPropertyBinding(this, path, context, parameters);
  }

  /** The next list or form that opens tries again where the metadata could not be loaded. */
  private startAnewFor(path: string): void {
    if (path.startsWith('/')) {
      startAnew(this);
    }
  }

  get aAllBindings(): AnyBinding[] {
    return this.registry.getAll();
  }

  getAllBindings(): AnyBinding[] {
    return this.registry.getAll();
  }

  bindingCreated(binding: AnyBinding): void {
    this.registry.add(binding);
  }

  bindingDestroyed(binding: AnyBinding): void {
    this.registry.remove(binding);
  }

  /** The bindings whose paths begin at the context. */
  getDependentBindings(context: BaseContext): AnyBinding[] {
    return this.registry.getDependents(context);
  }

  /** Calls the operation on the bindings that have no context at present; answers whether one answered true. */
  withUnresolvedBindings(
    operation: 'removeCachesAndMessages' | 'hasPendingChangesInCaches',
    path: string,
  ): boolean {
    return this.registry
      .getAll()
      .filter((binding) => !binding.isResolved())
      .some((binding) => binding[operation](path) === true);
  }

  buildQueryOptions = buildQueryOptions;

  // reading again

  /** Has all roots among the bindings read again, and with them what depends on them. */
  override refresh(groupId?: string | boolean): void {
    const group = typeof groupId === 'string' ? groupId : undefined;
    const roots = this.registry.getAll().filter((binding) => binding.isRoot());
    _Helper.checkGroupId(group);
    if (roots.some((binding) => binding.hasHeldChanges())) {
      throw new Error('Cannot refresh due to pending changes');
    }
    if (!startAnew(this)) {
      for (const binding of roots) {
        binding.refresh(group);
      }
    }
  }

  /** Has the bindings read what may have changed at absolute paths. */
  requestSideEffects(groupId: string | undefined, paths: string[]): SyncPromise<unknown> {
    const roots = paths.length > 0 ? this.registry.getAll().filter((each) => each.isRoot()) : [];
    return SyncPromise.all(roots.map((each) => each.requestAbsoluteSideEffects(groupId, paths)));
  }

  // groups

  getGroupId(): string {
    return this.groups.sGroupId;
  }

  getUpdateGroupId(): string {
    return this.groups.sUpdateGroupId;
  }

  getGroupProperty(groupId: string, name: string): SubmitMode {
    return this.groups.getProperty(groupId, name);
  }

  isAutoGroup(groupId: string): boolean {
    return this.getGroupProperty(groupId, 'submit') === 'Auto';
  }

  isApiGroup(groupId: string): boolean {
    return this.getGroupProperty(groupId, 'submit') === 'API';
  }

  checkBatchGroupId(groupId: string): void {
    this.groups.checkBatchGroupId(groupId);
  }

  lockGroup(
    groupId: string,
    owner: unknown,
    isLocked?: boolean,
    isModifying?: boolean,
    cancel?: () => void,
  ): _GroupLock {
    return this.oRequestor.lockGroup(groupId, owner, isLocked, isModifying, cancel);
  }

  /** Holds back the batch of an automatic group. */
  lock(groupId: string): { isLocked(): boolean; unlock(): void } {
    if (!this.isAutoGroup(groupId)) {
      throw new Error(`Group ID does not use automatic batch requests: ${groupId}`);
    }
    const lock = this.lockGroup(groupId, this, true);
    return { isLocked: () => lock.isLocked(), unlock: () => lock.unlock() };
  }

  /**
   * Sends what waits in the group, and what has failed before. What is changed after the call goes apart.
   * Who presses "Save" twice hears both times how the save has ended, though the second had nothing to send.
   */
  submitBatch(groupId: string): Promise<void> {
    this.checkBatchGroupId(groupId);
    if (this.isAutoGroup(groupId)) {
      this.oRequestor.relocateAll(`$parked.${groupId}`, groupId);
    }
    this.oRequestor.addChangeSet(groupId);
    const queue = this.oRequestor.groups.mBatchQueue[groupId]!;
    const submission = new Promise<void>((resolve) => {
      // an automatic group may be on its way by then
      this.addPrerenderingTask(() =>
        resolve(this.submissions.get(queue) ?? this._submitBatch(groupId)),
      );
    });
    const sent = this.earlyChanges.has(groupId)
      ? submission.then(() => this.submitEarlyChanges(groupId))
      : submission;
    return sent.then(async () => {
      await this.oRequestor.waitForRunningChangeRequests(groupId);
    });
  }

  /** After the others, as the values that they wait for may have to be read with the same group. */
  private async submitEarlyChanges(groupId: string): Promise<void> {
    const areRead = await this.earlyChanges.readValues(groupId);
    await this._submitBatch(groupId);
    if (!areRead) {
      throw new Error(`Changes of group '${groupId}' need data that could not be read`);
    }
  }

  /** A batch that fails as a whole is reported here, not by those whose requests were in it. */
  _submitBatch(groupId: string): SyncPromise<void> {
    const queue = this.oRequestor.groups.mBatchQueue[groupId];
    const known = queue && this.submissions.get(queue);
    if (known) {
      return known;
    }
    const submission = this.oRequestor.submitBatch(groupId).catch((error) => {
      this.reportError('$batch failed', COMPONENT, error);
      throw error;
    });
    if (queue) {
      this.submissions.set(queue, submission);
    }
    return submission;
  }

  hasPendingChanges(groupId?: string): boolean {
    if (groupId === undefined) {
      return this.earlyChanges.has() || this.oRequestor.hasPendingChanges();
    }
    this.checkBatchGroupId(groupId);
    return (
      this.earlyChanges.has(groupId) ||
      [groupId, `$parked.${groupId}`].some((id) => this.oRequestor.hasPendingChanges(id))
    );
  }

  /** Takes back the changes of the group that have not been sent. */
  resetChanges(groupId = this.getUpdateGroupId()): void {
    this.checkBatchGroupId(groupId);
    if (this.isAutoGroup(groupId)) {
      this.oRequestor.cancelChanges(`$parked.${groupId}`);
      this.oRequestor.cancelChanges(`$inactive.${groupId}`, true);
    }
    this.oRequestor.cancelChanges(groupId);
    for (const binding of this.registry.getAll()) {
      if (binding.getUpdateGroupId() === groupId) {
        binding.resetInvalidDataState();
      }
    }
    this.earlyChanges.reset(groupId);
  }

  /** An entity that is gone already counts as deleted, unless `rejectsNotFound`. */
  delete(
    entity: string | Context,
    groupId = this.getUpdateGroupId(),
    rejectsNotFound?: boolean,
  ): Promise<void> {
    if (typeof entity === 'string' && !entity.startsWith('/')) {
      throw new Error(`Invalid path: ${entity}`);
    }
    _Helper.checkGroupId(groupId, false, true);
    if (this.isApiGroup(groupId)) {
      throw new Error(`Illegal update group ID: ${groupId}`);
    }
    return deleteEntity(this, entity, groupId, rejectsNotFound);
  }

  /** The task runs once, when the present one has ended and before the next rendering. */
  addPrerenderingTask(task: () => void, isFirst?: boolean): void {
    this.prerenderingTasks.add(task, isFirst);
  }

  // messages and errors

  createZT5Message(
    message: ServerMessage,
    resourcePath?: string,
    cachePath?: string,
    originalMessage?: ServerMessage,
  ): Message {
    return this.messages.create(message, resourcePath, cachePath, originalMessage);
  }

  normalizeMessageTarget(target: string): string {
    return this.messages.normalizeTarget(target);
  }

  reportStateMessages(
    resourcePath: string,
    messages: Record<string, ServerMessage[]>,
    cachePaths?: string[],
  ): void {
    this.messages.reportState(resourcePath, messages, cachePaths);
  }

  reportTransitionMessages(
    messages: ServerMessage[],
    resourcePath?: string,
    isSilent?: boolean,
    originalResourcePath?: string,
  ): Message[] | undefined {
    return this.messages.reportTransition(messages, resourcePath, isSilent, originalResourcePath);
  }

  reportError(logMessage: string, component: string, error: RequestError): void {
    this.messages.reportError(logMessage, component, error);
  }

  /** Ends the messages that tell of the error. */
  takeBackError(error: RequestError): void {
    this.messages.takeBackError(error);
  }

  /** For failures that may have been reported where they happened. */
  getReporter(): (error: RequestError) => void {
    return (error) => {
      if (!error.$reported) {
        this.reportError(error.message, COMPONENT, error);
      }
    };
  }

  // events

  attachDataRequested(handler: EventHandler, listener?: object): this {
    return this.attachEvent('dataRequested', handler, listener);
  }

  detachDataRequested(handler: EventHandler, listener?: object): this {
    return this.detachEvent('dataRequested', handler, listener);
  }

  attachDataReceived(handler: EventHandler, listener?: object): this {
    return this.attachEvent('dataReceived', handler, listener);
  }

  detachDataReceived(handler: EventHandler, listener?: object): this {
    return this.detachEvent('dataReceived', handler, listener);
  }

  fireDataRequested(path: string): void {
    if (this.dataRequests.begin(path)) {
      this.fireEvent('dataRequested', { path });
    }
  }

  fireDataReceived(error: Error | undefined, path: string): void {
    const outcome = this.dataRequests.end(error, path);
    if (outcome) {
      this.fireEvent('dataReceived', outcome.error ? { ...outcome, path } : { data: {}, path });
    }
  }

  /** What has been changed is still sent. */
  override destroy(): void {
    this.keepAliveBindings.destroy();
    super.destroy();
    this.oMetaModel.destroy();
    this.oRequestor.destroy();
  }

  private createInterface(): ModelInterface {
    return {
      fetchMetadata: (path) => this.oMetaModel.fetchObject(path),
      fireDataReceived: (error, path) => this.fireDataReceived(error, path),
      fireDataRequested: (path) => this.fireDataRequested(path),
      getGroupProperty: (groupId, name) => this.getGroupProperty(groupId, name),
      getOptimisticBatchEnabler: () => this.fnOptimisticBatchEnabler,
      getOrCreateRetryAfterPromise: (error) => this.getOrCreateRetryAfterPromise(error),
      getReporter: () => this.getReporter(),
      isIgnoreETag: () => false,
      onHttpResponse() {},
      onQueueCreated: (groupId) => {
        if (this.isAutoGroup(groupId)) {
          this.addPrerenderingTask(() => this._submitBatch(groupId).caught());
        }
      },
      onSaved: (change) => sameEntity.takeChange(this, change),
      reportStateMessages: (...args) => this.reportStateMessages(...args),
      reportTransitionMessages: (...args) => this.reportTransitionMessages(...args) ?? [],
      takeBackError: (error) => this.takeBackError(error),
    };
  }

  private createMetaModel(settings: ODataModelSettings): ODataMetaModel {
    const requestor = _MetadataRequestor.create(
      this.mMetadataHeaders,
      '4.0',
      false,
      { ...this.mUriParameters, ...settings.metadataUrlParams },
      settings.withCredentials,
      (error) => this.getOrCreateRetryAfterPromise(error),
    );
    return new ODataMetaModel(
      requestor,
      `${this.sServiceUrl}$metadata`,
      settings.annotationURI,
      this,
      settings.supportReferences,
      settings.metadataUrlParams?.['kaw-language'],
    );
  }
}
export default ODataModel;

/** The user can change the language while the page is open. */
function createHeaders(): Headers {
  return {
    get 'Accept-Language'() {
      return Localization.getLanguageTag().toString();
    },
  };
}

/** A path into the metadata can end so, and means something else then. */
function withoutSlash(path: string): string {
  return path.length > 1 && path.endsWith('/') && !path.includes('#') ? path.slice(0, -1) : path;
}
