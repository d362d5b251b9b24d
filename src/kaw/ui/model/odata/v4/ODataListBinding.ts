/**
 * Binds a list to a collection of a V4 service. It reads the ranges that are asked for, and knows the rows by their
 * contexts: these stay the same when the list is read again, so that what is bound to them keeps its state.
 */
import { declareClass } from '../../../base/declareClass.ts';
import type { EventHandler } from '../../../base/EventProvider.ts';
import { SyncPromise } from '../../../base/SyncPromise.ts';
import Messaging from '../../../core/Messaging.ts';
import asList from '../../asList.ts';
import type { BindingParameters } from '../../Binding.ts';
import type ChangeReason from '../../ChangeReason.ts';
import type { Context as BaseContext } from '../../Context.ts';
import { Filter } from '../../Filter.ts';
import type FilterType from '../../FilterType.ts';
import { type ContextList, ListBinding } from '../../ListBinding.ts';
import type { Filters, MaybeContext, ModelData, Sorters } from '../../Model.ts';
import type { Group } from '../../Sorter.ts';
import type { FilterNode } from '../../toFilterTree.ts';
import type { CallToken, OwnOptions, ParentContext } from './binding/ownCache.ts';
import { Context } from './Context.ts';
import type { _Cache } from './lib/_Cache.ts';
import { _GroupLock } from './lib/_GroupLock.ts';
import _Helper from './lib/_Helper.ts';
import type { Aggregation } from './lib/aggregation/Aggregation.ts';
import validation from './lib/aggregation/validation.ts';
import type { CollectionCache } from './lib/cache/CollectionCache.ts';
import type { ListCache } from './lib/cache/ListCache.ts';
import type { ChangeListener, Entity, EntityList } from './lib/cache/types.ts';
import type { RequestError } from './lib/helper/errors.ts';
import type { QueryOptions } from './lib/queryOptions.ts';
import aggregation, { type AnalyticalInfo, type AnalyticalItem } from './list/aggregation.ts';
import contextArray from './list/contextArray.ts';
import createdParts from './list/createdParts.ts';
import creation from './list/creation.ts';
import deleteRow from './list/deletion.ts';
import fetchRowsAbove from './list/fetchRowsAbove.ts';
import keepingRows from './list/keepingRows.ts';
import listOptions, { type OptionsPromise } from './list/listOptions.ts';
import listWindow from './list/listWindow.ts';
import partsAbove from './list/partsAbove.ts';
import queries from './list/queries.ts';
import refreshing from './list/refreshing.ts';
import type { ReadRows } from './list/replaceCache.ts';
import sharedRows from './list/sharedRows.ts';
import sideEffects from './list/sideEffects.ts';
import tree from './list/tree.ts';
import startAnew from './model/startAnew.ts';
import type { ODataModel } from './ODataModel.ts';
import withODataParentBinding from './ODataParentBinding.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataListBinding';
const PARAMETERS = [
  '$$aggregation',
  '$$canonicalPath',
  '$$clearSelectionOnFilter',
  '$$getKeepAliveContext',
  '$$groupId',
  '$$operationMode',
  '$$ownRequest',
  '$$patchWithoutSideEffects',
  '$$separate',
  '$$sharedRequest',
  '$$updateGroupId',
];

/** What a read has brought, and whether it is still wanted. */
interface ReadData {
  value: EntityList;
  $checkStillValid?(): void;
  /** Whether the cache has forgotten the rows since, as where a refused deletion has them read again. */
  isForgotten?(): boolean;
}

export class ODataListBinding
  extends withODataParentBinding(ListBinding)
  implements ChangeListener
{
  static {
    declareClass(this, COMPONENT);
  }

  declare mParameters: BindingParameters;
  declare oCache: ListCache | null | undefined;
  declare oCachePromise: SyncPromise<ListCache | null>;
  declare oFetchCacheCallToken: CallToken<ListCache> | undefined;
  mQueryOptions: QueryOptions = {};
  oQueryOptionsPromise: OptionsPromise | undefined;
  readonly sOperationMode: string | undefined;

  /** Created rows first, then those of the server; positions that were not read are gaps. */
  aContexts: (Context | undefined)[] = [];
  /** Stands for the whole list. */
  oHeaderContext: Context | null = null;
  mPreviousContextsByPath: Record<string, Context> = {};
  iCreatedContexts = 0;
  /** Deletions under way. */
  iDeletedContexts = 0;
  /** Without the active created rows. */
  iMaxLength = Number.POSITIVE_INFINITY;
  bLengthFinal = false;

  /** What the control was given last, as positions in the array. */
  iCurrentBegin = 0;
  iCurrentEnd = 0;
  aPreviousData: string[] | null = null;
  shownContexts: Context[] = [];
  /** For which the control has had to wait. */
  oLatestRead: SyncPromise<unknown> | undefined;
  /** Why the control will ask again; after a failure it only takes what is left. */
  sChangeReason: ChangeReason | 'AddVirtualContext' | 'Failure' | undefined;
  /** Why the rows that the control shows are none of those asked for, while no answer has come. */
  sOpenQuery: 'Change' | 'Context' | 'Filter' | 'Sort' | undefined = 'Change';
  /** One that is overtaken leaves it to the latest to go back to the former data. */
  iRefreshes = 0;
  /** While a refresh is under way. */
  rowsToGoBackTo: ReadRows | undefined;
  /** Until all have ended, also by going back to what was there before. */
  oLatestRefresh: SyncPromise<unknown> | undefined;
  /** Then the same may be asked for once more. */
  bReadFailed = false;
  /** The control is yet to take the rows that were read last: somebody may still be typing into a former one. */
  hasUnseenRows = false;
  /** Given to the control for a template. */
  oVirtualContext: Context | undefined;
  isTemplatePhase = false;

  bRefreshKeptElements = false;
  /** An analytical control has described its columns. */
  bHasAnalyticalInfo = false;
  sResumeAction: 'onChange' | 'resetCache' | undefined;
  bResetViaSideEffects: boolean | undefined;
  private fnStopWatchingValues: (() => void) | undefined;

  constructor(
    model: ODataModel,
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters: BindingParameters = {},
  ) {
    super(model, path);
    if (path.endsWith('/')) {
      throw new Error(`Invalid path: ${path}`);
    }
    const own = _Helper.clone(parameters);
    this.checkBindingParameters(own, PARAMETERS);
    this.aApplicationFilters = asList(filters);
    if (own.$$aggregation && this.aApplicationFilters[0] === Filter.NONE) {
      throw new Error('Cannot combine Filter.NONE with $$aggregation');
    }
    Filter.checkFilterNone(this.aApplicationFilters);

    this.aSorters = asList(sorters);
    this.sGroupId = own.$$groupId;
    this.sUpdateGroupId = own.$$updateGroupId;
    this.sOperationMode = own.$$operationMode ?? model.sOperationMode;
    this.bSharedRequest = own.$$sharedRequest ?? model.bSharedRequests;
    if (!this.sOperationMode && (this.aSorters.length > 0 || this.aApplicationFilters.length > 0)) {
      throw new Error(`Unsupported operation mode: ${this.sOperationMode}`);
    }
    this.getOrderby();
    this.expectTemplate(own);

    if (!this.bRelative) {
      this.oHeaderContext = Context.createNewContext(model, this, path);
    }
    this.mParameters = {};
    this.applyParameters(own);
    if (!this.bRelative || (context && !(context instanceof Context))) {
      this.createReadGroupLock(this.getGroupId(), true);
    }
    this.setContext(context);
    model.bindingCreated(this);
  }

  // coming alive, and following the context above

  override initialize(): this {
    if (!this.isResolved()) {
      return this;
    }
    this.checkDataState();
    const needsTemplate = this.sChangeReason === 'AddVirtualContext';
    if (this.isRootBindingSuspended()) {
      this.setResumeChangeReason(needsTemplate ? 'Change' : 'Refresh');
    } else if (needsTemplate) {
      this.fireTemplateRequest('Change');
    } else {
      this.sChangeReason = 'Refresh';
      this._fireRefresh({ reason: 'Refresh' });
    }
    return this;
  }

  override setContext(context?: MaybeContext): void {
    if (!this.takesOtherContext(context)) {
      return;
    }
    if (!this.bRelative) {
      this.storeContext(context);
      return;
    }

    contextArray.forget(this);
    this.resetKeepAlive();
    this.sOpenQuery = 'Context';
    if (this.isTemplatePhase) {
      // nobody knows yet what the rows need
      this.isTemplatePhase = false;
      this.sChangeReason = 'AddVirtualContext';
      this.mCanUseCachePromiseByChildPath = Object.create(null);
    }
    this.storeContext(context);
    this.fetchCache(context);
    if (context) {
      this.restoreCreated();
      this.followHeader(this.getResolvedPath()!);
      validation.setPath(this.mParameters.$$aggregation, this.getResolvedPath());
      const sharesWithParent = Object.keys(this.mChildPathsReducedToParent).length > 0;
      if (this.oModel.bAutoExpandSelect && sharesWithParent) {
        this.mCanUseCachePromiseByChildPath = Object.create(null);
        this.sChangeReason = 'AddVirtualContext';
      }
    }

    if (this.isRootBindingSuspended()) {
      this.setResumeChangeReason('Context');
      return;
    }
    this._removeValidationMessages();
    this.oDataState?.reset();
    this.checkDataState();
    if (this.sChangeReason === 'AddVirtualContext' && context) {
      this.fireTemplateRequest('Context');
    } else {
      this._fireChange({ reason: 'Context' });
    }
  }

  override forgetNeeds(): void {
    super.forgetNeeds();
    this.bReadFailed = false;
    this.oQueryOptionsPromise = undefined;
    this.expectTemplate(this.mParameters);
  }

  /** Asks the control for a template, by which the list learns what its rows need. */
  fireTemplateRequest(reason: ChangeReason): void {
    this._fireChange({ detailedReason: 'AddVirtualContext', reason });
    listWindow.endTemplatePhaseLater(this, reason);
  }

  getHeaderContext(): Context | null {
    return this.isResolved() ? this.oHeaderContext : null;
  }

  // rows

  override getContexts(
    start = 0,
    length?: number,
    prefetchLength = 0,
    keepsCurrent?: boolean,
  ): ContextList {
    const count = length || this.oModel.iSizeLimit;
    return listWindow.getContexts(this, start, count, prefetchLength, keepsCurrent);
  }

  /** What the control was given last, with gaps for rows that have gone since. */
  getCurrentContexts(): (Context | undefined)[] {
    const offset = this.isFirstCreateAtEnd() ? this.iCreatedContexts : 0;
    const start = Math.max(this.iCurrentBegin - offset, 0);
    return this.getContextsInViewOrder(start, this.iCurrentEnd - this.iCurrentBegin);
  }

  getAllCurrentContexts(): Context[] {
    return this._getAllExistingContexts();
  }

  /** Also those that are kept although the list does not show them. */
  _getAllExistingContexts(): Context[] {
    const previous = Object.values(this.mPreviousContextsByPath ?? {});
    return [
      ...(this.aContexts ?? []).filter((context) => context !== undefined),
      ...previous.filter((context) => context.isEffectivelyKeptAlive()),
    ];
  }

  /** While the length is open, there are some more than are known. */
  override getLength(): number {
    if (this.bLengthFinal) {
      return this.iMaxLength + this.iCreatedContexts;
    }
    return this.aContexts.length > 0 ? this.aContexts.length + 10 : 0;
  }

  override isLengthFinal(): boolean {
    return this.bLengthFinal;
  }

  /** Where the created rows stand; nothing while there are none. */
  isFirstCreateAtEnd(): boolean | undefined {
    return this.iCreatedContexts > 0 ? this.aContexts[0]!.isAtEnd : undefined;
  }

  getContextsInViewOrder(start: number, length: number): (Context | undefined)[] {
    return contextArray.getInViewOrder(this, start, length);
  }

  getModelIndex(viewIndex: number): number {
    return contextArray.getModelIndex(this, viewIndex);
  }

  /** Nothing for a context that a reset has taken out, though it may still be in view. */
  getPositionOf(context: Context): number | undefined {
    const position = context.getModelIndex();
    return position !== undefined && this.aContexts[position] === context ? position : undefined;
  }

  /** A promise of the contexts of a range; also where no control shows the list. */
  requestContexts(start = 0, length?: number, groupId?: string): Promise<Context[]> {
    if (!this.isResolved()) {
      throw new Error(`Unresolved binding: ${this.sPath}`);
    }
    this.checkSuspended();
    _Helper.checkGroupId(groupId);
    const count = length || this.oModel.iSizeLimit;
    const groupLock = groupId ? this.lockGroup(groupId, true) : undefined;

    return Promise.resolve(this.fetchContexts(start, count, 0, groupLock)).then(
      (hasChanged) => {
        this.oModel.messages.forgetFailureOf(this.getResolvedPath());
        if (hasChanged) {
          this._fireChange({ reason: 'Change' });
        }
        return this.getContextsInViewOrder(start, count) as Context[];
      },
      (error) => {
        const place = this.describeRead(start, count);
        this.oModel.messages.reportFailureOf(
          this.getResolvedPath(),
          `Failed to get contexts for ${place}`,
          COMPONENT,
          error,
        );
        throw error;
      },
    );
  }

  describeRead(start: number, length: number): string {
    const path = this.getResolvedPath()?.slice(1);
    return `${this.oModel.sServiceUrl}${path} with start index ${start} and length ${length}`;
  }

  /** Reads a range and makes its contexts; answers whether that has changed anything. */
  fetchContexts(
    start: number,
    length: number,
    prefetchLength: number,
    givenLock?: _GroupLock,
    isAsync?: boolean,
    onDataRequested?: () => void,
  ): SyncPromise<boolean | undefined> {
    const { oContext: context } = this;
    const findStart = () => (this.isFirstCreateAtEnd() ? start + this.iCreatedContexts : start);
    const modelStart = findStart();
    const groupLock = givenLock ?? this.takeReadGroupLock() ?? this.lockGroup();
    const reading = this.fetchData(modelStart, length, prefetchLength, groupLock, onDataRequested);

    return SyncPromise.resolve(isAsync ? Promise.resolve(reading) : reading)
      .then((data: ReadData | undefined) => {
        if (!this.aContexts) {
          throw _Helper.createCanceledError('Binding already destroyed');
        }
        if (!data) {
          return undefined;
        }
        if (!data.$checkStillValid && this.bRelative && this.oContext !== context) {
          // they are of the record that was shown before
          return undefined;
        }
        data.$checkStillValid?.();
        // created rows that have come back among the others meanwhile no longer stand before them
        const isOutdated = data.isForgotten?.() || contextArray.followNewRows(this);
        if (isOutdated || findStart() !== modelStart) {
          return this.fetchContexts(start, length, prefetchLength);
        }
        this.watchValues();
        return this.createContexts(modelStart, data.value);
      })
      .catch((error) => {
        groupLock.unlock(true);
        throw error;
      });
  }

  fetchData(
    start: number,
    length: number,
    prefetchLength: number,
    groupLock: _GroupLock,
    onDataRequested?: () => void,
  ): SyncPromise<ReadData | undefined> {
    const { oContext: context } = this;
    return this.fetchSettledCache().then((cache): SyncPromise<ReadData> | undefined => {
      if (this.bRelative && this.oContext !== context) {
        groupLock.unlock();
        return undefined;
      }
      if (cache) {
        return this.readCache(cache, start, length, prefetchLength, groupLock, onDataRequested);
      }

      groupLock.unlock();
      const rows =
        context instanceof Context && !this.mParameters.$$aggregation
          ? fetchRowsAbove(this, context, { start, length }, groupLock, onDataRequested)
          : SyncPromise.resolve([]);
      return rows.then((value) => ({ value }));
    });
  }

  /** The page may add rows as soon as it shows the record: they are in the data by then. */
  fetchSettledCache(): SyncPromise<ListCache | null> {
    const { oCachePromise } = this;
    const isOpen = this.bRelative && oCachePromise.isPending();
    return SyncPromise.resolve(isOpen ? Promise.resolve(oCachePromise) : oCachePromise);
  }

  /** Rows that are being read again keep their index, unlike those that have left. */
  override isAwaited(context: BaseContext): boolean {
    const path = context.getPath();
    const list = this.oHeaderContext?.getPath();
    return (
      this.mPreviousContextsByPath[path] === context &&
      (context as Context).iIndex !== undefined &&
      this.sOpenQuery !== 'Context' &&
      list !== undefined &&
      _Helper.getRelativePath(path, list) !== undefined &&
      !(context as Context).isDeleted()
    );
  }

  override isLast(context: BaseContext): boolean {
    return !!this.isFirstCreateAtEnd() && ((context as Context).iIndex ?? 0) < 0;
  }

  /** A list that is grouped later is yet to read the groups of the rows that stay meanwhile. */
  override getGroup(context: BaseContext): Group | undefined {
    const isUnread =
      this.isAwaited(context) && context.getProperty(this.aSorters[0]!.getPath()) === undefined;
    return isUnread ? undefined : super.getGroup(context);
  }

  override hasLost(context: BaseContext): boolean {
    const path = context.getPath();
    const isOpen = contextArray.isWaiting(this) && !this.bReadFailed;
    return (
      !this.isReading() &&
      !isOpen &&
      this.mPreviousContextsByPath[path] === context &&
      !(context as Context).isDeleted() &&
      this.aContexts.every((each) => each?.getPath() !== path)
    );
  }

  createContexts(start: number, data: EntityList, onlyCreates?: boolean): boolean {
    return contextArray.create(this, start, data, onlyCreates);
  }

  override fetchValue(
    path: string,
    listener?: ChangeListener | null,
    isCached?: boolean,
  ): SyncPromise<ModelData> {
    return this.fetchOwnCache(isCached).then((cache) => {
      const relativePath = cache ? this.getRelativePath(path) : undefined;
      if (cache && relativePath !== undefined) {
        const groupLock = isCached ? _GroupLock.$cached : this.lockGroup();
        return cache.fetchValue(groupLock, relativePath, undefined, listener);
      }
      return this.getParentContext()?.fetchValue(path, listener, isCached);
    });
  }

  /** Properties that are read apart have arrived for a range, or failed to. */
  fireSeparateReceived(property: string, start: number, end: number, error?: RequestError): void {
    const [errorMessage] = error
      ? (this.oModel.reportTransitionMessages(
          _Helper.extractMessages(error),
          error.resourcePath,
          true,
        ) ?? [])
      : [];
    const isDefault = this.fireEvent(
      'separateReceived',
      { property, start, length: end - start, ...(errorMessage && { errorMessage }) },
      true,
    );
    if (errorMessage && isDefault) {
      Messaging.updateMessages(undefined, [errorMessage]);
    }
  }

  reset(reason?: ChangeReason, groupId?: string): void {
    contextArray.reset(this, reason, groupId);
  }

  renumberContexts(): void {
    contextArray.renumber(this);
  }

  destroyPreviousContexts(paths?: string[]): void {
    contextArray.destroyPrevious(this, paths);
  }

  /** When the control has taken its new rows. */
  destroyPreviousContextsLater(paths: string[]): void {
    if (paths.length > 0) {
      this.oModel.addPrerenderingTask(() => this.destroyPreviousContexts(paths));
    }
  }

  destroyLater(context: Context): void {
    const path = context.getPath();
    this.mPreviousContextsByPath[path] = context;
    this.destroyPreviousContextsLater([path]);
  }

  /** With a context only that one has got its key, else an entity above the list. */
  override adjustPredicate(transientPredicate: string, predicate: string, context?: Context): void {
    const follow = (oldPath: string, newPath: string) => {
      const previous = this.mPreviousContextsByPath;
      if (previous[oldPath]) {
        previous[newPath] = previous[oldPath];
        delete previous[oldPath];
      }
      this.aPreviousData =
        this.aPreviousData?.map((data) =>
          data.startsWith(oldPath) ? newPath + data.slice(oldPath.length) : data,
        ) ?? null;
    };
    if (context) {
      context.adjustPredicate(transientPredicate, predicate, follow);
      return;
    }
    super.adjustPredicate(transientPredicate, predicate);
    validation.setPath(this.mParameters.$$aggregation, this.getResolvedPath());
    if (this.mCacheQueryOptions && !this.oContext?.getPath().includes('($uid=')) {
      // the rows are those of the server now
      this.fetchCache(this.oContext, true);
    }
    for (const each of [this.oHeaderContext, ...this.aContexts]) {
      each?.adjustPredicate(transientPredicate, predicate, follow);
    }
  }

  override findContextForCanonicalPath(canonicalPath: string): Context | undefined {
    // most rows tell by their keys that they are others
    const end = canonicalPath.slice(canonicalPath.lastIndexOf('('));
    return this._getAllExistingContexts().find((context) => {
      const path = context.getPath().endsWith(end) ? context.fetchCanonicalPath() : undefined;
      path?.caught();
      return path?.isFulfilled() && path.getResult() === canonicalPath;
    });
  }

  // parameters, filters and sorters

  override applyParameters(
    parameters: BindingParameters,
    reason?: ChangeReason | '',
    changedNames?: string[],
  ): void {
    listOptions.apply(this, parameters, reason, changedNames);
  }

  override fetchOrGetQueryOptionsForOwnCache(
    context: ParentContext,
    ignoresParentCache?: boolean,
  ): OwnOptions | SyncPromise<OwnOptions> {
    const ignores = ignoresParentCache || !partsAbove.canServe(this, context);
    return super.fetchOrGetQueryOptionsForOwnCache(context, ignores);
  }

  override getQueryOptionsFromParameters(): QueryOptions {
    return this.mQueryOptions;
  }

  override doFetchOrGetQueryOptions(context: ParentContext): SyncPromise<QueryOptions | undefined> {
    return listOptions.fetch(this, context);
  }

  getOrderby(staticOrder?: string): string {
    return listOptions.getOrderby(this, staticOrder);
  }

  inheritQueryOptions(options: QueryOptions, context: ParentContext): QueryOptions {
    return listOptions.inherit(this, options, context);
  }

  override doCreateCache(
    resourcePath: string,
    queryOptions: QueryOptions,
    context?: BaseContext,
    deepResourcePath?: string,
    groupId?: string,
    oldCache?: _Cache | null,
  ): _Cache {
    return listOptions.createCache(
      this,
      resourcePath,
      queryOptions,
      context,
      deepResourcePath,
      groupId,
      oldCache,
    );
  }

  /** One reset for another reason is enough to make it none that only side effects have caused. */
  setResetViaSideEffects(isViaSideEffects: boolean): void {
    this.bResetViaSideEffects = isViaSideEffects && this.bResetViaSideEffects !== false;
  }

  getQueryOptions(withSystemOptions?: boolean): QueryOptions {
    if (withSystemOptions) {
      throw new Error(`Unsupported parameter value: bWithSystemQueryOptions: ${withSystemOptions}`);
    }
    const own = Object.entries(this.mQueryOptions).filter(([name]) => !name.startsWith('$'));
    return _Helper.clone(Object.fromEntries(own));
  }

  override filter(filters?: Filters, filterType?: FilterType): this {
    return queries.filter(this, filters, filterType);
  }

  override sort(sorters?: Sorters): this {
    return queries.sort(this, sorters);
  }

  hasFilterNone(): boolean {
    return this.aFilters[0] === Filter.NONE || this.aApplicationFilters[0] === Filter.NONE;
  }

  override getFilterInfo(includeOrigin?: boolean): FilterNode | null {
    return queries.getFilterInfo(this, includeOrigin);
  }

  /** A filter for the rows that have messages; null when there are none. */
  requestFilterForMessages(
    accepts?: Parameters<typeof queries.requestFilterForMessages>[1],
  ): Promise<Filter | null> {
    return queries.requestFilterForMessages(this, accepts);
  }

  /** Where the rows can be had as a file; null where there are none. */
  fetchDownloadUrl(): SyncPromise<string | null> {
    return queries.fetchDownloadUrl(this);
  }

  getDownloadUrl(): string | null {
    return readDownloadUrl.call(this);
  }

  requestDownloadUrl(): Promise<string | null> {
    return Promise.resolve(this.fetchDownloadUrl());
  }

  override getEntryData(context: BaseContext): string {
    const path = context.getPath();
    return this.bDetectUpdates ? path + super.getEntryData(context) : path;
  }

  // aggregated data and hierarchies

  getAggregation(): Aggregation | undefined {
    const own = Object.entries(this.mParameters.$$aggregation ?? {});
    return own.length > 0
      ? _Helper.clone(Object.fromEntries(own.filter(([name]) => !name.startsWith('$'))))
      : undefined;
  }

  /** Has the service add up by group, or shows a tree; without argument the list shows entities again. */
  setAggregation(next?: Aggregation): void {
    aggregation.set(this, next);
  }

  /** From the columns of an analytical control. */
  updateAnalyticalInfo(items: AnalyticalItem[]): AnalyticalInfo | undefined {
    return aggregation.update(this, items);
  }

  whenBack(...nodes: Context[]): SyncPromise<void> | undefined {
    return this.mParameters.$$aggregation ? tree.whenBack(this, ...nodes) : undefined;
  }

  expand(node: Context, levels: number, isSilent?: boolean): SyncPromise<unknown> {
    return tree.expand(this, node, levels, isSilent);
  }

  collapse(node: Context, all?: boolean, isSilent?: boolean, count?: number): void {
    tree.collapse(this, node, all, isSilent, count);
  }

  insertGap(modelIndex: number, count: number): void {
    tree.insertGap(this, modelIndex, count);
  }

  isAncestorOf(ancestor: Context, descendant?: Context | null): boolean {
    return tree.isAncestorOf(this, ancestor, descendant);
  }

  fetchOrGetParent(
    node: Context,
    allowsRequest?: boolean,
  ): ReturnType<typeof tree.fetchOrGetParent> {
    return tree.fetchOrGetParent(this, node, allowsRequest);
  }

  fetchOrGetSibling(
    node: Context,
    offset?: number,
    allowsRequest?: boolean,
  ): ReturnType<typeof tree.fetchOrGetSibling> {
    return tree.fetchOrGetSibling(this, node, offset, allowsRequest);
  }

  move(
    child: Context,
    parent: Context | null | undefined,
    nextSibling?: Context | null,
  ): SyncPromise<unknown> {
    return tree.move(this, child, parent, nextSibling);
  }

  // creating and deleting

  /** Adds a row and has it saved. An inactive one waits until the user changes something in it. */
  create(
    initialData?: Entity,
    skipsRefresh?: boolean,
    isAtEnd?: boolean,
    isInactive?: boolean,
  ): Context {
    return creation.create(this, { initialData, skipsRefresh, isAtEnd, isInactive });
  }

  insertContext(context: Context, modelIndex?: number, isAtInnerEdge?: boolean): void {
    contextArray.insert(this, context, modelIndex, isAtInnerEdge);
  }

  /** Others may still be on their way out, or back in, with the row. */
  fireChangeLater(reason: 'Add' | 'Remove'): void {
    Promise.resolve().then(() => {
      if (this.aContexts) {
        this._fireChange({ reason });
      }
    });
  }

  removeCreated(context: Context): void {
    contextArray.removeCreated(this, context);
  }

  restoreCreated(): void {
    creation.restore(this);
  }

  checkDeepCreate(): void {
    creation.checkDeep(this);
  }

  override prepareDeepCreate(context: ParentContext, queryOptions?: QueryOptions): boolean {
    return creation.prepareDeep(this, context, queryOptions);
  }

  override updateAfterCreate(skipsRefresh?: boolean, groupId?: string): SyncPromise<unknown> {
    return creation.updateAfterParent(this, skipsRefresh, groupId, () =>
      super.updateAfterCreate(skipsRefresh, groupId),
    );
  }

  /** Answers whether the row becomes active, so that it is created. It is so in all lists that show it. */
  fireCreateActivate(context: Context): boolean {
    const isActive = this.fireEvent('createActivate', { context }, true);
    for (const twin of sharedRows.findTwins(this, context.getPath())) {
      twin.bInactive = isActive ? false : 1;
    }
    return isActive;
  }

  override delete(
    groupLock: _GroupLock | null,
    editUrl: string | undefined,
    context: Context,
    etagEntity: Entity | null,
    doNotRequestCount: boolean,
    undelete: () => void,
  ): SyncPromise<void> {
    return deleteRow(this, groupLock, editUrl, context, etagEntity, doNotRequestCount, undelete);
  }

  override isMissing(): boolean {
    return this.bReadFailed;
  }

  /** Without the metadata, all lists begin anew. */
  override retry(): void {
    if (!(this.isMissing() && startAnew(this.oModel))) {
      super.retry();
    }
  }

  override isReading(): boolean {
    return !!this.getRunningRead();
  }

  override getRunningRead(): SyncPromise<unknown> | undefined {
    return this.oLatestRead?.isPending() ? this.oLatestRead : undefined;
  }

  override get formContexts(): Context[] {
    const outside = Object.values(this.mPreviousContextsByPath ?? {});
    return outside.filter((context) => context.isKeepAlive() && !context.isDeleted());
  }

  override onDelete(canonicalPath: string): void {
    const context = this.findContextForCanonicalPath(canonicalPath);
    if (context) {
      this.delete(null, undefined, context, null, true, () => {
        context.oDeletePromise = null;
      }).catch(this.oModel.getReporter());
    }
  }

  override outdateHidden(canonicalPath: string, entity?: Entity): void {
    if (this.mParameters.$$aggregation?.hierarchyQualifier) {
      tree.outdateHidden(this, canonicalPath, entity);
    }
    // what it has shown for other contexts is read anew when it comes back to them
    const predicate = canonicalPath.slice(canonicalPath.lastIndexOf('/')).replace(/^[^(]*/, '');
    for (const [, cache] of this.getCachesBelow()) {
      const copy = (cache as ListCache).aElements.$byPredicate?.[predicate];
      cache.$isOutdated ||= cache !== this.oCache && !!copy && copy !== entity;
    }
    partsAbove.outdate(this, predicate);
  }

  // rows that stay

  checkKeepAlive(context?: Context, isKeepAlive?: boolean): void {
    keepingRows.check(this, context, isKeepAlive);
  }

  isKeepAliveBindingFor(path: string): boolean {
    return !!this.mParameters.$$getKeepAliveContext && this.getResolvedPath() === path;
  }

  getKeepAliveContext(path: string, requestsMessages?: boolean, groupId?: string): Context {
    return keepingRows.getContext(this, path, requestsMessages, groupId);
  }

  getKeepAlivePredicates(): string[] {
    return keepingRows.getPredicates(this);
  }

  getCacheAndMoveKeepAliveContexts(
    resourcePath: string,
    queryOptions: QueryOptions,
  ): _Cache | undefined {
    return keepingRows.takeCache(this, resourcePath, queryOptions);
  }

  /**
   * What is kept outside the list and no longer needed goes. Rows that are being read again have an index; who keeps
   * one of them also keeps its data, which the new rows may lack.
   */
  onKeepAliveChanged(context: Context): void {
    const path = context.getPath();
    if (this.mPreviousContextsByPath?.[path] !== context) {
      return;
    }
    if (context.isEffectivelyKeptAlive()) {
      const predicate = _Helper.getRelativePath(path, this.oHeaderContext!.getPath())!;
      this.oCachePromise.then((cache) => cache?.recoverElement(predicate)).caught();
    } else if (context.iIndex === undefined) {
      this.destroyPreviousContextsLater([path]);
    }
  }

  /** Rows of another list are not kept. */
  resetKeepAlive(): void {
    for (const context of Object.values(this.mPreviousContextsByPath)) {
      context.resetKeepAlive();
    }
  }

  doReplaceWith(context: Context, element: Entity, predicate: string): Context {
    return keepingRows.replace(this, context, element, predicate);
  }

  requestSelectedContexts(groupId?: string): Promise<Context[]> {
    return keepingRows.requestSelected(this, groupId);
  }

  // reading again

  /** Rows of the entity above can have become others with that. */
  override checkUpdateInternal(...args: unknown[]): SyncPromise<unknown> {
    return contextArray.isOutdated(this)
      ? this.refreshInternal('')
      : super.checkUpdateInternal(...args);
  }

  override refreshInternal(
    resourcePathPrefix: string,
    groupId?: string,
    _checksUpdate?: boolean,
    keepsCacheOnError?: boolean,
  ): SyncPromise<unknown> {
    const reading = createdParts.getReading(this);
    if (reading) {
      return reading;
    }
    const refresh = refreshing.refresh(this, resourcePathPrefix, groupId, keepsCacheOnError);
    this.noteRefresh(refresh);
    return refresh;
  }

  /** One can overtake another, and both have to end. */
  noteRefresh(refresh: SyncPromise<unknown>): void {
    const ends = [this.oLatestRefresh, refresh].map((each) => each?.catch(() => {}));
    this.oLatestRefresh = SyncPromise.all(ends);
  }

  refreshSingle(
    context: Context,
    groupLock: _GroupLock,
    allowsRemoval?: boolean,
    keepsCacheOnError?: boolean,
    withMessages?: boolean,
  ): SyncPromise<unknown> {
    return refreshing.refreshSingle(
      this,
      context,
      groupLock,
      allowsRemoval,
      keepsCacheOnError,
      withMessages,
    );
  }

  refreshKeptElements(groupId?: string, ignoresPendingChanges?: boolean): SyncPromise<unknown> {
    return refreshing.refreshKept(this, groupId, ignoresPendingChanges);
  }

  onChange(): void {
    refreshing.followSharedCache(this);
  }

  onRegistered(deregister: () => void): void {
    this.fnDeregisterChangeListener = deregister;
  }

  override doSuspend(): void {}

  override resumeInternal(_checksUpdate?: boolean, parentHasChanges?: boolean): void {
    refreshing.resume(this, parentHasChanges);
  }

  override requestSideEffects(
    groupId: string | undefined,
    paths: string[],
    context?: Context,
  ): SyncPromise<unknown> {
    return sideEffects.request(this, groupId, paths, context);
  }

  keepOnlyVisibleContexts(): Context[] {
    return sideEffects.keepOnlyVisible(this);
  }

  override getOwnContexts(): Context[] {
    return [
      ...(this.oHeaderContext ? [this.oHeaderContext] : []),
      ...(this.aContexts ?? []).filter((context) => context !== undefined),
      ...Object.values(this.mPreviousContextsByPath ?? {}),
    ];
  }

  isBelowAggregation(): boolean {
    return ODataListBinding.isBelowAggregation(this.oContext);
  }

  /** Whether a list above shows aggregated data or a hierarchy. */
  static isBelowAggregation(context: ParentContext): boolean {
    return contextsAbove(context).some(({ oBinding }) => oBinding?.mParameters?.$$aggregation);
  }

  /** Whether the entity or one above it was created here. */
  static isBelowCreated(context: ParentContext): boolean {
    return contextsAbove(context).some((each) => each.isTransient() !== undefined);
  }

  // events

  /**
   * Tells who shows rows without binding their properties that the same rows say something else, by the event
   * "valuesChanged". The rows may lie in the data of a binding above, and in others with each read.
   */
  private watchValues(): void {
    if (this.hasListeners('valuesChanged')) {
      const listener: ChangeListener = {
        onChange: () => this.fireEvent('valuesChanged'),
        onRegistered: (stop) => {
          this.fnStopWatchingValues = stop;
        },
      };
      this.fnStopWatchingValues?.();
      this.withCache(
        (cache) => cache.registerChangeListener(_Helper.ANY_PATH, listener),
        '',
        true,
      ).caught();
    }
  }

  fireSelectionChanged(context: Context): void {
    this.fireEvent('selectionChanged', { context });
  }

  attachSelectionChanged(handler: EventHandler, listener?: object): this {
    return this.attachEvent('selectionChanged', handler, listener);
  }

  detachSelectionChanged(handler: EventHandler, listener?: object): this {
    return this.detachEvent('selectionChanged', handler, listener);
  }

  fireCreateSent(parameters: { context: Context }): void {
    this.fireEvent('createSent', parameters);
  }

  attachCreateSent(handler: EventHandler, listener?: object): this {
    return this.attachEvent('createSent', handler, listener);
  }

  detachCreateSent(handler: EventHandler, listener?: object): this {
    return this.detachEvent('createSent', handler, listener);
  }

  fireCreateCompleted(parameters: { context: Context; success: boolean }): void {
    this.fireEvent('createCompleted', parameters);
  }

  attachCreateCompleted(handler: EventHandler, listener?: object): this {
    return this.attachEvent('createCompleted', handler, listener);
  }

  detachCreateCompleted(handler: EventHandler, listener?: object): this {
    return this.detachEvent('createCompleted', handler, listener);
  }

  attachCreateActivate(handler: EventHandler, listener?: object): this {
    return this.attachEvent('createActivate', handler, listener);
  }

  detachCreateActivate(handler: EventHandler, listener?: object): this {
    return this.detachEvent('createActivate', handler, listener);
  }

  attachSeparateReceived(handler: EventHandler, listener?: object): this {
    return this.attachEvent('separateReceived', handler, listener);
  }

  detachSeparateReceived(handler: EventHandler, listener?: object): this {
    return this.detachEvent('separateReceived', handler, listener);
  }

  override destroy(): void {
    if (!this.aContexts) {
      return;
    }
    const contexts = [...this.aContexts, this.oVirtualContext, this.oHeaderContext];
    for (const context of contexts) {
      context?.destroy();
    }
    this.destroyPreviousContexts();
    this.fnStopWatchingValues?.();
    this.oModel.bindingDestroyed(this);

    const gone = this as unknown as Record<string, unknown>;
    gone.aContexts = undefined;
    gone.mPreviousContextsByPath = undefined;
    gone.mParameters = undefined;
    gone.mQueryOptions = undefined;
    this.oHeaderContext = null;
    this.oVirtualContext = undefined;
    this.oQueryOptionsPromise = undefined;
    this.aApplicationFilters = [];
    this.aFilters = [];
    this.aSorters = [];
    this.aPreviousData = null;
    this.shownContexts = [];
    super.destroy();
  }

  private followHeader(path: string): void {
    const { oHeaderContext: header } = this;
    if (header && header.getPath() !== path) {
      header.doSetSelected(false);
      this.mPreviousContextsByPath[header.getPath()] = header;
      this.oHeaderContext = null;
    }
    this.oHeaderContext ??= Context.create(this.oModel, this, path);
  }

  private readCache(
    cache: ListCache,
    start: number,
    length: number,
    prefetchLength: number,
    groupLock: _GroupLock,
    onDataRequested?: () => void,
  ): SyncPromise<ReadData> {
    const takesCreated = !this.mParameters.$$aggregation && !cache.hasSentRequest();
    if (takesCreated && ODataListBinding.isBelowCreated(this.getParentContext())) {
      const collection = this.getParentContext()!.getAndRemoveCollection(this.sPath);
      if (collection) {
        (cache as CollectionCache).setPersistedCollection(collection);
      }
    }
    // a tree keeps its cache when it is read again, but not the cache of its first level
    const treeCache: ListCache & { oFirstLevel?: CollectionCache } = cache;
    const { oFirstLevel: firstLevel } = treeCache;
    const $checkStillValid = () => {
      this.checkSameCache(cache);
      if (treeCache.oFirstLevel !== firstLevel) {
        throw _Helper.createCanceledError(`${this} has been read again meanwhile`);
      }
    };
    return cache
      .read(start, length, prefetchLength, groupLock, onDataRequested, undefined, (...separate) =>
        this.fireSeparateReceived(...separate),
      )
      .then(({ value }) => {
        const { iResets } = cache;
        return { value, $checkStillValid, isForgotten: () => cache.iResets !== iResets };
      })
      .catch((error: RequestError & { isTreeOutdated?: boolean }) => {
        if (error.isTreeOutdated) {
          tree.readAgain(this).catch(this.oModel.getReporter());
        }
        throw error;
      });
  }

  /** The next event asks for one, unless the parameters say all that is read. */
  private expectTemplate(parameters: BindingParameters): void {
    if (this.oModel.bAutoExpandSelect && !_Helper.isDataAggregation(parameters)) {
      this.sChangeReason = 'AddVirtualContext';
    }
  }
}
export default ODataListBinding;

const readDownloadUrl = _Helper.createGetMethod<string | null>('fetchDownloadUrl', true);

function contextsAbove(context: ParentContext): Context[] {
  const contexts: Context[] = [];
  for (let each = context instanceof Context ? context : undefined; each; ) {
    contexts.push(each);
    each = each.getBinding()?.getParentContext();
  }
  return contexts;
}
