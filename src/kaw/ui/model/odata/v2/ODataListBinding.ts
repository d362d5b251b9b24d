/**
 * Binds a list to a collection of the service. Rows are read as they are needed, filtered and sorted by
 * the server or, where all of them are here, by the binding itself.
 */
import Log from '../../../../base/Log.ts';
import { declareClass } from '../../../base/declareClass.ts';
import asList from '../../asList.ts';
import type { BindingParameters } from '../../Binding.ts';
import type ChangeReason from '../../ChangeReason.ts';
import { Context as BaseContext } from '../../Context.ts';
import { Filter } from '../../Filter.ts';
import type { NormalizeCache } from '../../FilterProcessor.ts';
import type FilterType from '../../FilterType.ts';
import { type ContextList, ListBinding } from '../../ListBinding.ts';
import type { Filters, MaybeContext, Sorters } from '../../Model.ts';
import type { Sorter } from '../../Sorter.ts';
import CountMode from '../CountMode.ts';
import ODataUtils from '../ODataUtils.ts';
import OperationMode from '../OperationMode.ts';
import type { Context } from './Context.ts';
import type { Entity, KeyList, KeySet } from './entities/EntityStore.ts';
import { ClientRows } from './list/ClientRows.ts';
import { CreatedRows, type CreationParameters } from './list/CreatedRows.ts';
import { Criteria } from './list/Criteria.ts';
import { FormerRows } from './list/FormerRows.ts';
import findRowsWithMessages from './list/findRowsWithMessages.ts';
import isCollection from './list/isCollection.ts';
import { RowCount } from './list/RowCount.ts';
import { RowReader } from './list/RowReader.ts';
import { RowWindow, type SkipAndTop } from './list/RowWindow.ts';
import type { EntityType } from './metadata/types.ts';
import type { ODataModel } from './ODataModel.ts';

export interface ListParameters extends BindingParameters {
  countMode?: CountMode;
  operationMode?: OperationMode;
  /** Up to how many rows the mode "Auto" works on them here. */
  threshold?: number;
  usePreliminaryContext?: boolean;
  groupId?: string;
  batchGroupId?: string;
  /** Further query options. */
  custom?: Record<string, string>;
  select?: string;
  expand?: string;
  /** Tells apart lists of the same collection that make entities. */
  createdEntitiesKey?: string;
  transitionMessagesOnly?: boolean;
  /** A failed read is no error, but an empty answer. */
  faultTolerant?: boolean;
  bCanonicalRequest?: boolean;
}

const COMPONENT = 'kaw.ui.model.odata.v2.ODataListBinding';

export class ODataListBinding extends ListBinding {
  static {
    declareClass(this, COMPONENT);
  }

  declare oModel: ODataModel;
  declare oContext: Context | null | undefined;
  declare mParameters: ListParameters | undefined;

  /** The keys of the server's rows by position, with gaps where nothing was read yet. */
  aKeys: string[] = [];
  /** All rows before filters and sorters, where they are worked on here. */
  aAllKeys: string[] | null = null;
  /** Without the entities that were made here. */
  iLength = 0;
  bLengthFinal = false;
  bLengthRequested = false;
  sFilterParams: string | null | undefined = null;
  sSortParams: string | null | undefined = null;
  sCustomParams: string | undefined;
  mCustomParams: Record<string, string> | undefined;
  oEntityType: EntityType | undefined;
  mNormalizeCache: NormalizeCache = new Map();

  sCountMode: CountMode;
  sOperationMode: OperationMode;
  iThreshold: number;
  /** There are too many rows to work on them here. */
  bThresholdRejected: boolean;
  bUsePreliminaryContext: boolean;
  bCanonicalRequest: boolean | undefined;
  bTransitionMessagesOnly: boolean;
  bFaultTolerant: boolean;
  sGroupId: string | undefined;
  sRefreshGroupId: string | undefined;
  sDeepPath: string | undefined;

  bInitial = true;
  bDataAvailable = false;
  bPendingRequest = false;
  bPendingRefresh = false;
  /** The next window answers a refresh, so a change is reported even if nothing is read for it. */
  bRefresh = false;
  bNeedsUpdate = false;
  /** Lets one update pass though the binding is suspended. */
  bIgnoreSuspend = false;
  bSkipDataEvents = false;
  _bReadFailed = false;
  _mayFailurePass = false;
  /** The last page was short, and the count is to tell whether that was the end. */
  _bAwaitsCount = false;
  /** The entity above has been deleted. It may come again. */
  _isOrphan = false;
  sChangeReason: ChangeReason | undefined;

  iLastEndIndex = 0;
  aLastContexts: Context[] | null = null;
  aLastContextData: string[] | null = null;

  /** The rows are those with which the entity above was read. */
  bUseExpandedList = false;
  aExpandRefs: KeyList | undefined;
  sCreatedEntitiesKey: string;
  /** Keys of saved entities to let go of when the binding resumes. */
  oCreatedPersistedToRemove = new Set<string>();
  /** Set while a refresh runs: its answer has all saved entities in their places. */
  bRemovePersistedCreatedAfterRefresh = false;
  /** Holds the last examined path, if it leads to a collection. */
  _mPathType: Record<string, true> = {};

  private readonly _criteria = new Criteria(this);
  private readonly _window = new RowWindow(this);
  readonly _count = new RowCount(this);
  private readonly _reader = new RowReader(this, this._count);
  private readonly _clientRows = new ClientRows(this);
  private readonly _createdRows = new CreatedRows(this);
  readonly _formerRows = new FormerRows(this);

  constructor(
    model: ODataModel,
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters: ListParameters = {},
  ) {
    super(model, path, context, sorters, filters, parameters);
    this.mCustomParams = parameters.custom;
    this.sCustomParams = model.createCustomParams(parameters);
    this.sCountMode = parameters.countMode ?? model.sDefaultCountMode;
    this.sOperationMode = parameters.operationMode ?? model.sDefaultOperationMode;
    this.iThreshold = parameters.threshold ?? 0;
    this.bThresholdRejected = this.sCountMode === CountMode.None;
    this.bUsePreliminaryContext = parameters.usePreliminaryContext ?? model.bPreliminaryContext;
    this.bCanonicalRequest = parameters.bCanonicalRequest;
    this.bTransitionMessagesOnly = !!parameters.transitionMessagesOnly;
    this.bFaultTolerant = !!parameters.faultTolerant;
    this.sGroupId = parameters.groupId ?? parameters.batchGroupId;
    this.sCreatedEntitiesKey = parameters.createdEntitiesKey ?? '';

    if (!this.bUsePreliminaryContext && this.oContext?.isPreliminary()) {
      this.oContext = undefined;
    }
    this.sDeepPath = model.resolveDeep(path, this.oContext);
    model.checkFilter(this.aApplicationFilters);
    if (!this.checkExpandedList()) {
      this._removePersistedCreatedContexts();
      this.resetData();
    }
    this._reassignCreateActivate();
  }

  // coming alive

  /** Does its work once the metadata is there; the model calls it again then. */
  override initialize(): this {
    if (!this.oModel._isReady()) {
      this.oModel._parts.documents.reportFailureTo(this);
      return this;
    }
    if (!this.bInitial || this._hasTransientParentWithoutSubContexts()) {
      return this;
    }
    this._reportWrongPath();
    this.bInitial = false;
    this._initSortersFilters();

    if (this.bSuspended) {
      this.bPendingRefresh = true;
    } else if (this.bDataAvailable) {
      this._fireChange({ reason: 'Change' });
    } else {
      this.resetData();
      this._requestRefresh('Refresh');
    }
    this.checkDataState();
    return this;
  }

  /** Without metadata there will be no rows. Whoever waits for them hears of it. */
  _onMetadataFailed(error: object): void {
    if (this.bInitial) {
      this.bLengthFinal = true;
      this.fireDataRequested();
      this.fireDataReceived({ error });
    }
  }

  override setContext(context?: MaybeContext): void {
    const isIgnored = context?.isPreliminary() && !this.bUsePreliminaryContext;
    if (isIgnored || !this.isRelative()) {
      return;
    }
    if (this.bInitial) {
      this._takeContext(context);
      this.initialize();
      return;
    }
    const isExpected = this.bUsePreliminaryContext && this.oContext === context;
    // a new entity was expected by nobody: its list has nothing until it is saved, and is read then
    if (isExpected && context?.isUpdated() && this.oContext?.isTransient?.() !== false) {
      this._fireChange({ reason: 'Context' });
      return;
    }
    if (!BaseContext.hasChanged(this.oContext, context)) {
      return;
    }

    const hadRows = this.isResolved() && !this._hasTransientParentWithoutSubContexts();
    this._takeContext(context);
    this._reportWrongPath();
    this.checkDataState();

    if (!this.isResolved() || this._hasTransientParentWithoutSubContexts()) {
      this._empty(hadRows);
      return;
    }
    this._initSortersFilters();
    if (this.checkExpandedList() && !context?.isRefreshForced()) {
      this.abortPendingRequest(false);
      this._fireChange({ reason: 'Context' });
    } else {
      this._leaveFormerRows();
      this._removePersistedCreatedContexts();
      this._refresh();
    }
  }

  override resume(): void {
    this.bSuspended = false;
    if (this.bPendingRefresh) {
      this._refresh();
    } else {
      this.checkUpdate();
    }
  }

  /** There is no entity above, or nothing below it, so that nothing is to be read either. */
  _empty(hadRows: boolean): void {
    this.aAllKeys = [];
    this.aKeys = [];
    this.iLength = 0;
    this.bLengthFinal = true;
    // what came with the former entity says nothing of a new one, which can get parts
    this.bUseExpandedList = false;
    this.aExpandRefs = undefined;
    this._formerRows.forget();
    this.abortPendingRequest(true, true);
    if (hadRows) {
      this._fireChange({ reason: 'Context' });
    }
  }

  _takeContext(context: MaybeContext): void {
    const formerPath = this.getResolvedPath();
    this._isOrphan = false;
    this._formerRows.forget();
    this.oContext = context as Context;
    this.sDeepPath = this.oModel.resolveDeep(this.sPath, this.oContext);
    if (this.getResolvedPath() !== formerPath) {
      // the rows that are here belong to another entity, and must not come back
      this.bDataAvailable = false;
    }
  }

  /**
   * What belongs to another entity goes before the server answers: until then the user could change or delete it,
   * and believe it to be of the entity that is shown now.
   */
  _leaveFormerRows(): void {
    if (!this.bDataAvailable && this.aLastContexts?.length) {
      this.abortPendingRequest(true);
      this.resetData();
      // nothing is to be read for this change alone
      this.aAllKeys = [];
      this.bLengthFinal = true;
      this._fireChange({ reason: 'Context' });
    }
  }

  /** Whether the path leads to a collection. */
  _checkPathType(): boolean {
    const path = this.getResolvedPath();
    if (!path) {
      return true;
    }
    if (!this._mPathType[path]) {
      this._mPathType = isCollection(this.oModel.oMetadata, path) ? { [path]: true } : {};
    }
    return !!this._mPathType[path];
  }

  // rows

  override getContexts(
    start?: number,
    length?: number,
    threshold?: number,
    keepCurrent?: boolean,
  ): ContextList {
    return this._window.getContexts(start, length, threshold, keepCurrent);
  }

  _getContexts(start = 0, length?: number): Context[] {
    return this._window.at(start, length || this._getMaximumLength());
  }

  /** What to read next for a window. */
  _getSkipAndTop(start: number, length: number, threshold = 0): SkipAndTop | undefined {
    return this._window.getSkipAndTop(start, length, threshold);
  }

  /** With the entities that were made here. While the length is open, what is loaded counts. */
  override getLength(): number {
    return this.iLength + this._getCreatedContexts().length;
  }

  override isLengthFinal(): boolean {
    return this.bLengthFinal;
  }

  override isMissing(): boolean {
    return this._bReadFailed && !this.aKeys.length;
  }

  override allowRetry(): void {
    if (this.isMissing()) {
      this.resetData();
    }
    this._bReadFailed = false;
  }

  _getMaximumLength(): number {
    return this.oModel.iSizeLimit;
  }

  _isExpectingMoreContexts(contexts: unknown[], start: number, length: number): boolean {
    const end = this.bLengthFinal ? Math.min(start + length, this.getLength()) : start + length;
    return start + contexts.length < end;
  }

  /** Whether filters and sorters are applied here, and not by the server. */
  useClientMode(): boolean {
    return (
      this.bUseExpandedList ||
      this.sOperationMode === OperationMode.Client ||
      (this.sOperationMode === OperationMode.Auto && !this.bThresholdRejected)
    );
  }

  loadData(skip?: number, top?: number): void {
    this._reader.load(skip, top);
  }

  _getLength(): void {
    this._count.request();
  }

  resetData(): void {
    this.aKeys = [];
    this.aAllKeys = null;
    this.iLength = 0;
    this.bLengthFinal =
      this.oCombinedFilter === Filter.NONE ||
      this._hasTransientParentContext() ||
      !this.isResolved();
    this.bDataAvailable = false;
    this.bLengthRequested = false;
    this.bThresholdRejected = this.sCountMode === CountMode.None;
    this._bReadFailed = false;
    this._reader.forgetPages();
    // it would be the number for another filter
    this._count.abort();
  }

  override isReading(): boolean {
    return this.bPendingRequest;
  }

  /** Ends the reads of rows. A count, which may come after them, ends only if that is asked for. */
  abortPendingRequest(abortsCount?: boolean, keepsDataEvents?: boolean): void {
    if (abortsCount) {
      this._count.abort();
    }
    if (this.bPendingRequest) {
      this.bSkipDataEvents = !keepsDataEvents;
      this._reader.abort();
      this.bSkipDataEvents = false;
      this.bPendingRequest = false;
    }
  }

  _addFilterQueryOption(urlParameters: string[], includesFilter: boolean): void {
    this._reader.addFilterOption(urlParameters, includesFilter);
  }

  _getCreatedPersistedExcludeFilter(): string | undefined {
    return this._reader.getExclusion();
  }

  _getFilterForPredicate(predicate: string): Filter {
    return this._reader.toFilter(predicate);
  }

  /** Where the rows can be had as a file. Null where there are none. */
  getDownloadUrl(format?: string): string | null | undefined {
    return this._criteria.getDownloadUrl(format);
  }

  // keeping up with the data

  /** With a text in the first place, that is the group for the reads, and the refresh isn't forced. */
  override refresh(force?: boolean | string, groupId?: string): void {
    const isGroup = typeof force === 'string';
    this._formerRows.releaseSaved();
    this.sRefreshGroupId = isGroup ? force : groupId;
    this.bRemovePersistedCreatedAfterRefresh = true;
    this._refresh(!isGroup && force);
    this.sRefreshGroupId = undefined;
    this.bRemovePersistedCreatedAfterRefresh = false;
  }

  /**
   * With keys or types, only if the binding shows one of these entities, or entities of these types. One
   * whose rows could not be read may have any of them, and one that is being read anew those from before.
   */
  _refresh(force?: boolean, changedKeys?: KeySet, entityTypes?: KeySet): void {
    if (this.bInitial || this._hasTransientParentWithoutSubContexts()) {
      return;
    }
    const type = entityTypes && this._getEntityType()?.entityType;
    const shownKeys = this._formerRows.getKeys() ?? this.aKeys;
    const isConcerned =
      this._bReadFailed ||
      (!changedKeys && !entityTypes) ||
      (!!type && type in entityTypes) ||
      (!!changedKeys && shownKeys.some((key) => key in changedKeys));
    if (force || (!this.bSuspended && (changedKeys || isConcerned))) {
      this._createdRows.readAgain(changedKeys);
    }
    if (!force && !isConcerned) {
      return;
    }
    if (this.bSuspended && !this.bIgnoreSuspend && !force) {
      this.bPendingRefresh = true;
      return;
    }
    this.bPendingRefresh = false;
    this._formerRows.keep();
    this.abortPendingRequest(true);
    this._leaveExpandedList();
    this.resetData();
    this._requestRefresh('Refresh');
  }

  /** Where an outage has kept it from being read, it has seemed to be empty. */
  _readAfterOutage(): void {
    if (this._bReadFailed && this._mayFailurePass && !this.aKeys.length && !this._isOrphan) {
      this._refresh();
    }
  }

  /** Answers whether the binding reads again because something of these types has changed. */
  _refreshForSideEffects(types: Set<EntityType>, groupId?: string): boolean {
    if (this.bInitial || this.bUseExpandedList || !types.has(this._getEntityType()!)) {
      return false;
    }
    this.refresh(true, groupId);
    return true;
  }

  override checkUpdate(force?: boolean, changedKeys?: KeySet): void {
    const reason = this.sChangeReason ?? 'Change';
    // a row may have been read before its creation was answered
    const hasJoined = this._joinCreated((this.useClientMode() && this.aAllKeys) || this.aKeys);
    const isCleaned = this._cleanupCreatedPersisted() || hasJoined;
    if (this.bSuspended && !this.bIgnoreSuspend && !force) {
      return;
    }
    if (this.oModel._parts.store.isBelowRemoved(this)) {
      const hasSaved = this._removePersistedCreatedContexts().length > 0;
      // while it is read anew, it has no rows but shows the former ones
      this._empty(hasSaved || !!this.aLastContexts?.length || this.aKeys.length > 0);
      this._isOrphan = true;
      return;
    }
    if (this._isOrphan) {
      this._isOrphan = false;
      this._refresh();
      return;
    }
    if (this.bPendingRequest) {
      // a search has no rows to show yet, and leaves the former ones in view
      const hasRows = this.aKeys.length > 0 || !!this._formerRows.getKeys();
      if (hasRows && this._window.hasLostRows()) {
        this._fireChange({ reason: 'Change' });
      }
      return;
    }
    if (this.bInitial) {
      if (this.oContext?.isUpdated()) {
        this.initialize();
      }
      return;
    }
    if (this._clientRows.isCutAnew()) {
      this._refresh();
      return;
    }
    this.bIgnoreSuspend = false;
    const mayAllDiffer = force || this.bNeedsUpdate;
    if (mayAllDiffer || this._window.hasChanged(changedKeys) || isCleaned) {
      this.bNeedsUpdate = false;
      this._window.report(mayAllDiffer || isCleaned ? undefined : changedKeys, () =>
        this._fireChange({ reason }),
      );
    }
    this.sChangeReason = undefined;
  }

  _joinCreated(keys: string[]): boolean {
    return this._createdRows.join(keys);
  }

  _cleanupCreatedPersisted(): boolean {
    return this._createdRows.cleanUp();
  }

  checkExpandedList(skipsReloadCheck?: boolean): boolean {
    return this._clientRows.checkExpandedList(skipsReloadCheck);
  }

  _dropDeletedRows(position?: number): number {
    return this._clientRows.dropDeleted(position);
  }

  _leaveExpandedList(): void {
    this._clientRows.leaveExpandedList();
  }

  _compareExpandedList(rows?: string[]): void {
    this._clientRows.compareExpandedList(rows);
  }

  // sorting and filtering

  override sort(sorters?: Sorters, returnsSuccess?: false): this;
  override sort(sorters: Sorters | undefined, returnsSuccess: true): boolean;
  override sort(sorters?: Sorters, returnsSuccess = false): this | boolean {
    const isDone = this._criteria.sort(asList(sorters));
    return returnsSuccess ? isDone : this;
  }

  override filter(filters?: Filters, filterType?: FilterType, returnsSuccess?: false): this;
  override filter(
    filters: Filters | undefined,
    filterType: FilterType | undefined,
    returnsSuccess: true,
  ): boolean;
  override filter(
    filters?: Filters,
    filterType?: FilterType,
    returnsSuccess = false,
  ): this | boolean {
    const isDone = this._criteria.filter(filters, filterType);
    return returnsSuccess ? isDone : this;
  }

  /** Prepares sorters and filters for the type of the rows. */
  _initSortersFilters(): void {
    this._criteria.prepare();
  }

  addComparators(entries: (Filter | Sorter)[], isSorting?: boolean): void {
    if (entries.length) {
      this._clientRows.addComparators(entries, isSorting);
    }
  }

  createSortParams(sorters: Sorter[]): string | undefined {
    this.sSortParams = ODataUtils.createSortParams(sorters);
    return this.sSortParams;
  }

  createFilterParams(filter?: Filter | null): string | undefined {
    const { oMetadata } = this.oModel;
    this.sFilterParams = ODataUtils.createFilterParams(filter, oMetadata, this.oEntityType);
    return this.sFilterParams;
  }

  applyFilter(): void {
    this._clientRows.applyFilter();
  }

  applySort(): void {
    this._clientRows.applySort();
  }

  /** A filter for the rows that have messages; null if none has, `Filter.NONE` if only new ones have. */
  async requestFilterForMessages(
    isWanted?: Parameters<typeof findRowsWithMessages>[1],
  ): Promise<Filter | null> {
    return findRowsWithMessages(this, isWanted);
  }

  // entities that are made here

  /** Adds a row. The server gets it when the changes are submitted. */
  create(data?: Entity, isAtEnd = false, parameters: CreationParameters = {}): Context {
    return this._createdRows.create(data, isAtEnd, parameters);
  }

  fireCreateActivate(context: Context): void {
    this._createdRows.fireActivate(context);
  }

  _reassignCreateActivate(): void {
    this._createdRows.adopt();
  }

  _getCreatedContexts(): Context[] {
    const path = this.getResolvedPath();
    return path
      ? this.oModel._getCreatedContextsCache().getContexts(path, this.sCreatedEntitiesKey)
      : [];
  }

  override hasLost(context: BaseContext): boolean {
    const { store } = this.oModel._parts;
    const shown = context as Context;
    const key = shown.getKey();
    const isPresent = this.aKeys.includes(key) || this._getCreatedContexts().includes(shown);
    return !this.bPendingRequest && !isPresent && !store.isRemoved(key);
  }

  /** Undefined while there are none. */
  isFirstCreateAtEnd(): boolean | undefined {
    const cache = this.oModel._getCreatedContextsCache();
    return cache.isAtEnd(this.getResolvedPath() ?? '', this.sCreatedEntitiesKey);
  }

  _getCreatedPersistedContexts(): Context[] {
    return this._getCreatedContexts().filter((context) => context.isTransient() === false);
  }

  _removePersistedCreatedContexts(): Context[] {
    return this._createdRows.releaseSaved();
  }

  _moveCreatedPersistedToAllKeys(): boolean {
    return this._createdRows.moveToAllKeys();
  }

  _hasTransientParentContext(): boolean {
    return this.isRelative() && !!this.oContext?.isTransient?.();
  }

  _hasTransientParentWithoutSubContexts(): boolean {
    return this._hasTransientParentContext() && !this.oContext!.getSubContexts()?.[this.sPath];
  }

  override destroy(): void {
    if (!this.bIsBeingDestroyed) {
      this.abortPendingRequest(true);
    }
    super.destroy();
  }

  /** By the data as it stands in the store: a copy for each row would cost more. */
  override getEntryData(context: BaseContext): string {
    return JSON.stringify(this.oModel._getObject(context.getPath())) ?? '';
  }

  _getEntityType(): EntityType | undefined {
    return this.oModel.oMetadata._getEntityTypeByPath(this.getResolvedPath());
  }

  _getComponent(): string {
    return COMPONENT;
  }

  _requestRefresh(reason: ChangeReason): void {
    this.bRefresh = true;
    this._fireRefresh({ reason });
  }

  _reportWrongPath(): void {
    if (!this._checkPathType()) {
      Log.error(
        `List Binding is not bound against a list for ${this.getResolvedPath()}`,
        undefined,
        COMPONENT,
      );
    }
  }
}
export default ODataListBinding;
