/**
 * The cache of a list that shows sums by group or a tree: one flat list of the rows in view, each of which can have
 * others below it. Behind it stand caches of single levels. What it can do is in aggregation/, by subject.
 */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../Model.ts';
import _AggregationHelper from './_AggregationHelper.ts';
import _ConcatHelper, { type ExtraRow } from './_ConcatHelper.ts';
import type { _GroupLock } from './_GroupLock.ts';
import _Helper from './_Helper.ts';
import _MinMaxHelper from './_MinMaxHelper.ts';
import type { Aggregation } from './aggregation/Aggregation.ts';
import checkCombination from './aggregation/checkCombination.ts';
import createLevel from './aggregation/createLevel.ts';
import expansion from './aggregation/expansion.ts';
import flatList from './aggregation/flatList.ts';
import nodeRequests from './aggregation/nodeRequests.ts';
import nodes from './aggregation/nodes.ts';
import reading from './aggregation/reading.ts';
import relatives from './aggregation/relatives.ts';
import { TreeState } from './aggregation/TreeState.ts';
import treeChanges, { type NodeMove } from './aggregation/treeChanges.ts';
import unsavedNodes, { type UnsavedNode } from './aggregation/unsavedNodes.ts';
import { CollectionCache } from './cache/CollectionCache.ts';
import { ListCache } from './cache/ListCache.ts';
import type { ChangeListener, Entity, EntityList, Requestor } from './cache/types.ts';
import clientAnnotations from './clientAnnotations.ts';
import type { QueryOptions } from './queryOptions.ts';

const { IS_EXPANDED, IS_TRANSIENT, LEVEL } = clientAnnotations;

type CountPromise = SyncPromise<number | undefined> & { $resolve?: (count: number) => void };

interface TreeBackup {
  oCountPromise?: CountPromise;
  oFirstLevel: CollectionCache;
  bUnifiedCache: boolean;
  /** Of rows that are kept although the list is read again. */
  places: [row: Entity, place: Entity][];
}

/** Its factory takes other things than that of the other caches. */
const Base = ListCache as abstract new (
  ...args: ConstructorParameters<typeof ListCache>
) => ListCache;

export class _AggregationCache extends Base {
  oAggregation: Aggregation;
  oFirstLevel: CollectionCache;
  /** How many rows there are in all, whatever is expanded; it keeps its resolver until that is asked for. */
  oCountPromise?: CountPromise;
  /** Of nothing where the service sends none. */
  oGrandTotalPromise?: SyncPromise<Entity | undefined>;
  readonly oTreeState: TreeState;
  /** Whether the first level has the whole tree. */
  bUnifiedCache: boolean;
  /** How many rows the control wanted at first. */
  iReadLength = 0;
  /** The server decides how long a page is, so one that begins before the wanted rows may not reach them. */
  bServerDrivenPaging = false;
  /** As long as it is running. */
  oFirstRead?: SyncPromise<unknown>;
  sToString: string;
  /** Nodes that were found at two places or below a wrong one, so that the tree had to be read again. */
  private readonly misplaced = new Set<string>();
  /** They take their places again when the tree has been read. */
  unsavedNodes: UnsavedNode[] = [];
  private treeBackup?: TreeBackup;

  /** For a list with the aggregation, if there is one. */
  static create(
    requestor: Requestor,
    resourcePath: string,
    deepResourcePath?: string,
    queryOptions: QueryOptions = {},
    aggregation?: Aggregation,
    sortsExpandSelect?: boolean,
    isShared?: boolean,
    isGrouped?: boolean,
  ): CollectionCache | _AggregationCache {
    const options = { ...queryOptions };
    checkCombination(options, aggregation, isShared, isGrouped);
    if (aggregation) {
      const { aggregate, groupLevels, hierarchyQualifier } = aggregation;
      const hasGrandTotal = _AggregationHelper.hasGrandTotal(aggregate);
      if (_AggregationHelper.hasMinOrMax(aggregate)) {
        return _MinMaxHelper.createCache(requestor, resourcePath, aggregation, options);
      }
      if (hasGrandTotal || groupLevels?.length || hierarchyQualifier) {
        return new _AggregationCache(requestor, resourcePath, aggregation, options, hasGrandTotal);
      }
    }

    const { $$filterBeforeAggregate: filter, ...plain } = options;
    if (filter) {
      plain.$apply = `filter(${filter})/${plain.$apply}`;
    }
    return CollectionCache.create(
      requestor,
      resourcePath,
      plain,
      sortsExpandSelect,
      deepResourcePath,
      isShared,
    );
  }

  constructor(
    requestor: Requestor,
    resourcePath: string,
    aggregation: Aggregation,
    queryOptions: QueryOptions,
    hasGrandTotal = false,
  ) {
    super(requestor, resourcePath, queryOptions, true);
    this.oAggregation = aggregation;
    this.bUnifiedCache = isWhole(aggregation);
    this.oTreeState = new TreeState(
      () => this.oAggregation.$NodeProperty ?? '',
      (node) => this.getKeyFilter(node),
    );

    const extraRows: ExtraRow[] = [];
    if (queryOptions.$count && aggregation.hierarchyQualifier) {
      this.oCountPromise = createCountPromise();
    } else if (queryOptions.$count && aggregation.groupLevels?.length) {
      queryOptions.$$leaves = true;
      this.oCountPromise = new SyncPromise((resolve) => {
        extraRows.push({
          accepts: (row) => 'ZT5__leaves' in row,
          take: (row) => resolve(row && Number.parseInt(row.ZT5__leaves, 10)),
        });
      });
    }
    this.sToString = this.describe();
    this.oFirstLevel = this.createGroupLevelCache(undefined, hasGrandTotal || extraRows.length > 0);

    if (hasGrandTotal) {
      this.oGrandTotalPromise = new SyncPromise((resolve) => {
        const units = Object.values(aggregation.aggregate ?? {}).map(({ unit }) => unit);
        const ofOthers = _AggregationHelper
          .getGroupBy(aggregation, 1)
          .filter((name) => !units.includes(name))
          .concat('ZT5__count');
        extraRows.push({
          accepts: (row) => !ofOthers.some((name) => name in row),
          take: (row) => resolve(row && this.prepareGrandTotal(row)),
        });
      });
    }
    if (extraRows.length > 0) {
      // the last row has the count, which the first level takes
      const count: ExtraRow = { accepts: (row) => 'ZT5__count' in row, take() {} };
      _ConcatHelper.enhanceCache(this.oFirstLevel, aggregation, [...extraRows, count]);
    }
  }

  override toString(): string {
    return this.sToString;
  }

  // caches of levels

  override hasSentRequest(): boolean {
    return this.oFirstLevel.hasSentRequest();
  }

  /** Controls can say what they need until the first request leaves. */
  override setQueryOptions(queryOptions?: QueryOptions, isForced?: boolean): void {
    super.setQueryOptions(queryOptions, isForced);
    if (this.oFirstLevel && !isForced) {
      this.oFirstLevel = this.createGroupLevelCache();
    }
  }

  /** Somebody else has changed the tree since its first pages were read, so that a node stands in two places. */
  refuseRepetition(predicate: string): never {
    this.readAgainFor(predicate);
    throw new Error(`Duplicate key predicate: ${predicate}`);
  }

  /** Ends the reading of a page that does not fit to the former ones. A node that never fits has that only once. */
  readAgainFor(predicate: string): void {
    if (!this.misplaced.has(predicate)) {
      this.misplaced.add(predicate);
      const error = _Helper.createCanceledError(`The tree has changed around ${predicate}`);
      throw Object.assign(error, { isTreeOutdated: true });
    }
  }

  /** For the top, or for what lies below a row. With `hasExtraRows` the requests are built page by page. */
  createGroupLevelCache(group?: Entity, hasExtraRows?: boolean): CollectionCache {
    return createLevel(this, group, hasExtraRows);
  }

  /** Whether the first level has what lies below the node, or would have it. */
  holdsBelow(node: Entity): boolean {
    return this.bUnifiedCache || node[LEVEL] < (this.oAggregation.expandTo ?? 1);
  }

  getKeyFilter(node: Entity): string {
    return _Helper.getKeyFilter(node, this.sMetaPath, this.getTypes())!;
  }

  // reading

  read(
    start: number,
    length: number,
    prefetchLength: number,
    groupLock: _GroupLock,
    onDataRequested?: () => void,
  ): SyncPromise<{ value: EntityList }> {
    return reading.read(this, { start, length, prefetchLength }, groupLock, onDataRequested);
  }

  /** Of a whole tree; sums have their count in the first page. */
  readCount(groupLock: _GroupLock): SyncPromise<void> | undefined {
    const { oCountPromise: promise } = this;
    const resolve = promise?.$resolve;
    if (!resolve) {
      return undefined;
    }
    promise.$resolve = undefined;
    const { $apply, $count, $expand, $orderby, $select, ...options } = this.mQueryOptions;
    const { search } = this.oAggregation;
    const query = this.buildQueryString({ ...options, ...(search && { $search: search }) });
    return SyncPromise.resolve(
      this.oRequestor.send({
        method: 'GET',
        url: `${this.sResourcePath}/$count${query}`,
        groupLock: groupLock.getUnlockedCopy(),
      }),
    ).then(
      (count) => {
        resolve(Number(count));
        if (this.oCountPromise === promise) {
          _Helper.fireChange(this.mChangeListeners, '$count', Number(count));
        }
      },
      (error) => {
        promise.$resolve = resolve;
        throw error;
      },
    );
  }

  /** Nodes have come or gone, with an unknown number below them. Where this fails, the next reading tries again. */
  countAgain(groupLock: _GroupLock): void {
    if (this.oCountPromise) {
      this.oCountPromise = createCountPromise();
      this.readCount(this.oRequestor.getUnlockedAutoCopy(groupLock))!.caught();
    }
  }

  get(options: QueryOptions, groupLock: _GroupLock): SyncPromise<{ value: Entity[] }> {
    const url = this.sResourcePath + this.buildQueryString(options);
    const request = this.oRequestor.send({ method: 'GET', url, groupLock });
    return this.withTypes(request).then(([response]) => {
      for (const row of response.value) {
        // each goes on without the others, and may lack what was saved meanwhile
        this.oRequestor.savedChanges.takePart(response, row);
      }
      return response;
    });
  }

  override fetchValue(
    groupLock: _GroupLock,
    path: string,
    _onDataRequested?: (() => void) | null,
    listener?: ChangeListener | null,
  ): SyncPromise<ModelData> {
    if (path === '$count') {
      this.registerChangeListener(path, listener);
      const { groupLevels, hierarchyQualifier } = this.oAggregation;
      if (this.oCountPromise) {
        groupLock.unlock();
        return this.oCountPromise;
      }
      return hierarchyQualifier || groupLevels?.length
        ? this.drillDown({}, path, groupLock)
        : this.oFirstLevel.fetchValue(groupLock, path);
    }
    groupLock.unlock();
    const first = this.aElements.$byPredicate?.[path.split('/')[0]!];
    return SyncPromise.resolve(first).then(() => {
      this.registerChangeListener(path, listener);
      return this.drillDown(this.getReadable(path, groupLock), path, groupLock);
    });
  }

  override getDownloadQueryOptions(queryOptions: QueryOptions): QueryOptions {
    const { $count, ...options } = queryOptions;
    const { oAggregation: aggregation } = this;
    return aggregation.hierarchyQualifier
      ? _AggregationHelper.buildApply4Hierarchy(aggregation, options, true)
      : _AggregationHelper.buildApply(
          aggregation,
          _AggregationHelper.filterOrderby(options, aggregation),
          Number.POSITIVE_INFINITY,
          true,
        );
  }

  // single rows

  updateNode(node: Entity, change: Entity, isSilent = false): void {
    const listeners = isSilent ? {} : this.mChangeListeners;
    _Helper.updateAll(listeners, nodes.getPredicate(node), node, change);
  }

  override replaceElement(...replacement: Parameters<ListCache['replaceElement']>): void {
    const [collection, , predicate, element] = replacement;
    const old: Entity | undefined = collection.$byPredicate?.[predicate];
    super.replaceElement(...replacement);
    if (old && collection === this.aElements && collection.includes(element)) {
      flatList.inheritPlace(old, element);
    }
  }

  takePosition(node: Entity, predicate: string): number {
    return nodeRequests.takePosition(this, node, predicate);
  }

  requestRank(node: Entity, groupLock: _GroupLock, isOfWholeView?: boolean): SyncPromise<number> {
    return nodeRequests.requestRank(this, node, groupLock, isOfWholeView);
  }

  requestProperties(
    node: Entity,
    paths: string[],
    groupLock: _GroupLock,
    inherits?: boolean,
    dropsFilter?: boolean,
    isOfWholeView?: boolean,
  ): SyncPromise<Entity | undefined> {
    const options = { inherits, dropsFilter, isOfWholeView };
    return nodeRequests.requestProperties(this, node, paths, groupLock, options);
  }

  /** A row that is selected unlike the others must not be forgotten. */
  isSelectionDifferent(row: Entity): boolean {
    const { IS_SELECTED } = clientAnnotations;
    return !!row[IS_SELECTED] !== !!(this.aElements as Entity)[IS_SELECTED];
  }

  // expanding

  expand(
    groupLock: _GroupLock,
    path: string,
    levels?: number,
    onDataRequested?: () => void,
    onGiveUp?: (count: number) => void,
  ): SyncPromise<number> {
    return expansion.expand(this, groupLock, path, levels, onDataRequested, onGiveUp);
  }

  collapse(path: string, groupLock?: _GroupLock, isSilent?: boolean): number {
    return expansion.collapse(this, path, groupLock, isSilent);
  }

  countDescendants(node: Entity, index: number): number {
    return expansion.countDescendants(this, node, index);
  }

  // changing the tree

  override create(...creation: Parameters<ListCache['create']>): SyncPromise<Entity> {
    const [groupLock, postPath, path, transientPredicate, initialData, , ...callbacks] = creation;
    if (path !== '') {
      return super.create(...creation);
    }
    const [onError, onSubmit, onCancel] = callbacks;
    return treeChanges.create(this, groupLock, {
      postPath,
      path,
      transientPredicate,
      initialData,
      onError,
      onSubmit,
      onCancel,
    });
  }

  override _delete(...deletion: Parameters<ListCache['_delete']>): SyncPromise<void> {
    const [groupLock, editUrl, path, , callback] = deletion;
    return path.includes('/')
      ? super._delete(...deletion)
      : treeChanges.delete(this, groupLock, editUrl, path, callback);
  }

  /** Whether the places of others can only be known when the tree is read again after the node was created. */
  isAmongOthers(node: Entity): boolean {
    const isFirstLevel = nodes.getParentCache(node) === this.oFirstLevel;
    return this.bUnifiedCache || (isFirstLevel && (this.oAggregation.expandTo ?? 1) > 1);
  }

  /** Rows below a node that is to be expanded as a whole are in view until the tree has been read for that. */
  override takeFormerElements(cache: ListCache): void {
    super.takeFormerElements(cache);
    for (const row of nodes.listHidden(cache.aElements)) {
      if (!nodes.isPlaceholder(row)) {
        this.mFormerElements[nodes.getCurrentPredicate(row)] ??= row;
      }
    }
  }

  override recoverElement(predicate: string): void {
    if (!this.aElements.$byPredicate?.[predicate] && !this.mFormerElements[predicate]) {
      this.takeFormerElements(this);
    }
    super.recoverElement(predicate);
  }

  /** Answers whether a closed node has the entity below it, unlike it is now. */
  outdateHidden(predicate: string, entity?: Entity): boolean {
    const isOld = (row: Entity) => row !== entity && nodes.getPredicate(row) === predicate;
    const above = this.aElements.filter((row: Entity) => nodes.listHidden([row]).some(isOld));
    above.forEach(nodes.markSplicedStale);
    return above.length > 0;
  }

  /** The tree must be read again after it. The answer tells then where the child and the sibling are. */
  move(groupLock: _GroupLock, move: NodeMove): ReturnType<typeof treeChanges.move> {
    return treeChanges.move(this, groupLock, move);
  }

  // relatives

  isAncestorOf(ancestor: number, descendant: number): boolean {
    return relatives.isAncestorOf(this, ancestor, descendant);
  }

  getParentIndex(index: number): number | undefined {
    return relatives.getParentIndex(this, index);
  }

  fetchParentIndex(index: number, groupLock: _GroupLock): SyncPromise<number> {
    return relatives.fetchParentIndex(this, index, groupLock);
  }

  getSiblingIndex(index: number, offset: 1 | -1, acceptsPlaceholder?: boolean): number | undefined {
    return relatives.getSiblingIndex(this, index, offset, acceptsPlaceholder);
  }

  requestSiblingIndex(index: number, offset: 1 | -1, groupLock: _GroupLock): SyncPromise<number> {
    return relatives.requestSiblingIndex(this, index, offset, groupLock);
  }

  get1stInPlaceChildIndex(
    parentIndex: number,
  ): ReturnType<typeof relatives.get1stInPlaceChildIndex> {
    return relatives.get1stInPlaceChildIndex(this, parentIndex);
  }

  // the list as a whole

  override beforeRequestSideEffects(queryOptions: QueryOptions): void {
    delete queryOptions.$apply;
  }

  /** All others become placeholders. */
  override keepOnlyGivenElements(predicates: string[]): Entity[] {
    const missing = new Set(predicates);
    const kept: Entity[] = [];
    for (const row of new Set(Object.values(this.aElements.$byPredicate ?? {}))) {
      const predicate = SyncPromise.isThenable(row) ? undefined : nodes.getPredicate(row);
      if (!predicate) {
        continue;
      }
      if (missing.delete(predicate)) {
        nodes.markSplicedStale(row);
        kept.push(row);
      } else {
        flatList.turnIntoPlaceholder(this, row, predicate);
      }
    }
    return kept;
  }

  override refreshKeptElements(
    groupLock: _GroupLock,
    onRemove: (predicate: string, index?: number) => void,
    ignoresKeptAlive?: boolean,
  ): SyncPromise<void> | undefined {
    return super.refreshKeptElements(groupLock, onRemove, ignoresKeptAlive, true);
  }

  /** With a group id the tree is to be read again as the user has made it. */
  override reset(
    predicates: string[],
    groupId?: string,
    queryOptions?: QueryOptions,
    aggregation: Aggregation = this.oAggregation,
    isGrouped = false,
  ): void {
    const { $byPredicate = {} } = this.aElements;
    if (isGrouped) {
      throw new Error('Unsupported grouping via sorter');
    }
    // unsaved nodes stay by themselves, with all that is known of them
    const kept = predicates.filter((predicate) => !$byPredicate[predicate]?.[IS_TRANSIENT]);
    const keptRows = kept.map((predicate) => $byPredicate[predicate]).filter(Boolean);
    if (keptRows.some((row) => nodes.isPlaceholder(row!))) {
      throw new Error('Unexpected placeholder');
    }
    const places = keptRows.map((row): [Entity, Entity] => [row!, nodes.takePlace(row!)]);

    const { bUnifiedCache, oBackup, oCountPromise, oFirstLevel } = this;
    this.unsavedNodes = unsavedNodes.find(this);
    this.oAggregation = aggregation;
    super.reset(kept, groupId, queryOptions);
    if (groupId && !oBackup) {
      this.treeBackup = { bUnifiedCache, oCountPromise, oFirstLevel, places };
    }
    if (groupId) {
      this.bUnifiedCache = true;
    } else {
      this.oTreeState.reset();
      this.misplaced.clear();
      this.bUnifiedCache = isWhole(aggregation);
    }
    aggregation.$ExpandLevels = this.oTreeState.getExpandLevels();
    this.oCountPromise = this.mQueryOptions.$count ? createCountPromise() : undefined;
    this.oFirstRead = undefined;
    this.oFirstLevel = this.createGroupLevelCache();
    this.sToString = this.describe();
    this.registerUnsavedNodes();
  }

  override restore(isNeeded: boolean): void {
    const created = unsavedNodes.find(this, true);
    super.restore(isNeeded);
    if (isNeeded && this.treeBackup) {
      const { places, ...fields } = this.treeBackup;
      Object.assign(this, fields);
      for (const [row, place] of places) {
        Object.assign(row, place);
      }
      // some can have been created since, and even saved
      const { $byPredicate = {} } = this.aElements;
      this.unsavedNodes = created.filter(
        ({ node }) => !$byPredicate[nodes.getCurrentPredicate(node)],
      );
      if (this.aElements.$count === undefined) {
        // nobody has read it before, so that they come into the list with that
        this.registerUnsavedNodes();
      } else {
        unsavedNodes.bringBack(this, true);
      }
    }
    this.treeBackup = undefined;
  }

  resetOutOfPlace(): void {
    this.oTreeState.resetOutOfPlace();
  }

  /** They can be changed while the tree is being read. */
  private registerUnsavedNodes(): void {
    const byPredicate = (this.aElements.$byPredicate ??= {});
    for (const { node } of this.unsavedNodes) {
      byPredicate[nodes.getCurrentPredicate(node)] = node;
    }
  }

  private describe(): string {
    return this.getDownloadUrl('');
  }

  private prepareGrandTotal(total: Entity): Entity {
    const { oAggregation: aggregation } = this;
    if (aggregation['grandTotal like 1.84']) {
      nodes.removeZT5grand__(total);
    }
    const properties = _AggregationHelper.getAllProperties(aggregation);
    nodes.setAnnotations(total, true, true, 0, properties);
    if (aggregation.grandTotalAtBottomOnly === false) {
      const { [IS_EXPANDED]: _isExpanded, ...copy } = total;
      _Helper.setPrivateAnnotation(copy, 'predicate', '($isTotal=true)');
      _Helper.setPrivateAnnotation(total, 'copy', copy);
    }
    _Helper.setPrivateAnnotation(total, 'predicate', '()');
    return total;
  }
}
export default _AggregationCache;

function isWhole({ createInPlace, expandTo = 1 }: Aggregation): boolean {
  return expandTo >= Number.MAX_SAFE_INTEGER || !!createInPlace;
}

function createCountPromise(): CountPromise {
  let resolveCount: ((count: number) => void) | undefined;
  const promise: CountPromise = new SyncPromise<number>((resolve) => {
    resolveCount = resolve;
  });
  promise.$resolve = resolveCount;
  return promise;
}
