/**
 * The elements of a collection, read page by page. Only what is missing is requested, and who needs an
 * element that is being read waits for that request.
 */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import ODataUtils from '../../../ODataUtils.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions, TypeMap } from '../queryOptions.ts';
import type { Creation } from './Creation.ts';
import { ListCache } from './ListCache.ts';
import pages, { type LeftOut, type Page } from './pages.ts';
import { ReadRequest } from './ReadRequest.ts';
import requestSeparateProperties, { type SeparateCallback } from './requestSeparateProperties.ts';
import type { ChangeListener, Entity, EntityList, Requestor } from './types.ts';

export interface ReadResult {
  '@odata.context'?: string;
  /** With its `$count`, as far as it is known. */
  value: EntityList;
}

/** How many caches that nobody uses are kept for those who will ask for the same. */
const MAX_SHARED = 100;
/** A range that is longer is not noted entry by entry. */
const MAX_NOTED = 1024;

const { IS_TRANSIENT } = clientAnnotations;

export class CollectionCache extends ListCache {
  /** Navigation properties that are read by requests of their own. */
  aSeparateProperties: string[] = [];
  /** The server decides how long a page is, so reading ahead would make many requests. */
  bServerDrivenPaging = false;

  /** It waits for what the list has to know first, and has no entries until then. */
  private heldBackRead?: SyncPromise<ReadResult>;

  /** Given by caches whose elements can have the same key; answers another one for the element. */
  fixDuplicatePredicate?(element: Entity, predicate: string): string | undefined;
  /** Given by caches that must not go on where a page has a row that stands elsewhere already. */
  onRepetition?(predicate: string): void;
  /** Given by caches that ask for more than the elements; takes that out of the page of the URL. */
  takeExtraRows?(url: string, page: Page): void;
  /** What the elements have in common that a level of an aggregation shows. */
  $parentFilter?: string;

  static override create(
    requestor: Requestor,
    resourcePath: string,
    queryOptions: QueryOptions = {},
    sortsExpandSelect = false,
    deepResourcePath?: string,
    isShared = false,
  ): CollectionCache {
    const make = () =>
      new CollectionCache(
        requestor,
        resourcePath,
        queryOptions,
        sortsExpandSelect,
        deepResourcePath,
        isShared,
      );
    if (!isShared) {
      return make();
    }

    const metaPath = _Helper.getMetaPath(`/${resourcePath}`);
    const query = requestor.buildQueryString(metaPath, queryOptions, false, sortsExpandSelect);
    const key = resourcePath + query;
    const pool: Record<string, CollectionCache> = (requestor.$mSharedCollectionCacheByPath ??= {});
    if (pool[key]) {
      pool[key].setActive(true);
    } else {
      evict(pool);
      pool[key] = make();
    }
    return pool[key];
  }

  /**
   * Reads the elements from the index on, and some on both sides so that scrolling finds them there.
   * With `isAfterCreated` the index counts from the first element of the server.
   */
  read(
    index: number,
    length: number,
    prefetchLength: number,
    groupLock: _GroupLock,
    onDataRequested?: () => void,
    isAfterCreated?: boolean,
    onSeparateReceived?: SeparateCallback,
  ): SyncPromise<ReadResult> {
    if (index < 0) {
      throw new Error(`Illegal index ${index}, must be >= 0`);
    }
    if (length < 0) {
      throw new Error(`Illegal length ${length}, must be >= 0`);
    }

    const { aElements, oRequestor } = this;
    const readAgain = (start: number, lock: _GroupLock, countsFromCreated?: boolean) =>
      this.read(
        start,
        length,
        prefetchLength,
        lock,
        onDataRequested,
        countsFromCreated,
        onSeparateReceived,
      );
    const running = this.oPendingRequestsPromise ?? aElements.$tail;
    if (running) {
      if (this.oPendingRequestsPromise) {
        oRequestor.letOthersGo(groupLock);
      } else {
        // what is read to the end may leave with the same submit, and brings this along
        groupLock.letOthersGo();
      }
      this.heldBackRead = running.then(() => readAgain(index, groupLock, isAfterCreated));
      return this.heldBackRead;
    }

    const createdCount = aElements.$created!;
    const start = isAfterCreated ? index + createdCount : index;
    const groupId = groupLock.getGroupId();
    const sentAlong = this.countCreated(
      (element) =>
        _Helper.getPrivateAnnotation(element, 'transient') === groupId &&
        !_Helper.getPrivateAnnotation<Creation | undefined>(element, 'creation')?.isHeldBack(),
    );
    const gaps = ODataUtils._getReadIntervals(
      aElements,
      start,
      length,
      this.getPrefetchLength(prefetchLength, sentAlong),
      createdCount + this.iLimit,
    );

    // where rows of the server are depends on what becomes of those that are created with this batch
    if (sentAlong > 0 && (gaps.length > 1 || gaps[0]?.start > createdCount)) {
      groupLock.unlock();
      return SyncPromise.resolve(oRequestor.waitForBatchResponseReceived(groupId)).then(() =>
        readAgain(start, oRequestor.getUnlockedAutoCopy(groupLock)),
      );
    }

    gaps.forEach((gap, position) => {
      this.requestElements(
        gap.start,
        gap.end,
        groupLock.getUnlockedCopy(),
        sentAlong,
        position === 0 ? onDataRequested : undefined,
        onSeparateReceived,
      );
    });
    groupLock.unlock();

    const entries = aElements.slice(
      Math.max(0, start - prefetchLength),
      start + length + prefetchLength,
    );
    const { bServerDrivenPaging: endsEarly, aRepetitions } = this;
    const repetitions = aRepetitions.length;
    return this.waitForRange(entries, start, length).then((result) => {
      // a server that ends its pages early may not have come to the range at all
      const isCut = !endsEarly && this.bServerDrivenPaging && this.hasGap(start, 1);
      // behind rows that have come twice are others; there can't be more such than the list has
      const isPushed =
        aRepetitions.length > repetitions &&
        aRepetitions.length <= aElements.length &&
        this.hasGap(start, length);
      return isCut || isPushed
        ? readAgain(start, oRequestor.getUnlockedAutoCopy(groupLock))
        : result;
    });
  }

  private hasGap(start: number, length: number): boolean {
    const { aElements, iLimit } = this;
    const end = Math.min(start + length, aElements.$created! + iLimit, aElements.length + 1);
    for (let index = start; index < end; index++) {
      if (!aElements[index]) {
        return true;
      }
    }
    return false;
  }

  /** A deletion may have moved elements into the range meanwhile that are still being read. */
  private waitForRange(entries: unknown[], start: number, length: number): SyncPromise<ReadResult> {
    const { aElements } = this;
    return SyncPromise.all([...entries, aElements.$tail]).then(() => {
      const value: EntityList = aElements.slice(start, start + length);
      if (value.some(SyncPromise.isThenable)) {
        return this.waitForRange(value, start, length);
      }
      value.$count = aElements.$count;
      return { '@odata.context': this.sContext, value };
    });
  }

  /** Whether nobody has read the element of the server at the position, nor is about to. */
  isMissing(position: number): boolean {
    const { $created = 0, $tail } = this.aElements;
    return this.aElements[position + $created] === undefined && !$tail;
  }

  private countCreated(test: (element: Entity) => boolean): number {
    return this.aElements.slice(0, this.aElements.$created).filter(test).length;
  }

  /** Rows that are saved meanwhile come back in the page, and push as many others out of it. */
  private getPrefetchLength(prefetchLength: number, sentAlong: number): number {
    if (this.bServerDrivenPaging) {
      return 0;
    }
    const saved = this.oBackup ? this.countCreated((element) => !element[IS_TRANSIENT]) : 0;
    return Math.max(prefetchLength, sentAlong, saved);
  }

  /** `sentAlong` is the number of created rows that are sent with the same batch. */
  requestElements(
    start: number,
    end: number,
    groupLock: _GroupLock,
    sentAlong: number,
    onDataRequested?: () => void,
    onSeparateReceived?: SeparateCallback,
  ): SyncPromise<unknown> {
    let follow: (result: SyncPromise<unknown>) => void;
    const read = new SyncPromise<unknown>((resolve) => {
      follow = resolve;
    });
    // those who wait for its entries hear of a failure
    read.caught();

    this.fill(read, start, end);
    const request = new ReadRequest(this, start, end);
    this.aReadRequests.push(request);
    this.bSentRequest = true;

    const page = SyncPromise.resolve().then(() => request.load(groupLock, onDataRequested));
    this.requestSeparateProperties(start, end, read, onSeparateReceived);
    follow!(
      this.withTypes(page)
        .then(([response, types]) => {
          if (request.bObsolete) {
            throw Object.assign(new Error('Request is obsolete'), { canceled: true });
          }
          this.checkRange(read, request.iStart, request.iEnd);
          if (this.aElements.$tail === read) {
            this.aElements.$tail = undefined;
          }
          const leftOut = this.handleResponse(response, request.iStart, types);
          const { iStart, iEnd } = request;
          const included = Math.max(sentAlong, request.countIncluded());
          return this.handleCount(groupLock, included, iStart, iEnd, response, leftOut);
        })
        .catch((error) => {
          this.forget(read);
          throw error;
        })
        .finally(() => {
          this.endRead(request);
        }),
    );
    return read;
  }

  /** Entries that do not wait for the read any more have been dropped meanwhile. */
  checkRange(read: SyncPromise<unknown>, start: number, end: number): void {
    const { aElements } = this;
    for (let index = start; index < Math.min(end, aElements.length); index++) {
      if (aElements[index] !== read && aElements.$tail !== read) {
        throw Object.assign(new Error(`Unexpected element at ${index}`), { canceled: true });
      }
    }
  }

  /** The entries that still wait for the read are gaps again, so that a later one asks for them. */
  private forget(read: SyncPromise<unknown>): void {
    const { aElements } = this;
    aElements.forEach((entry, index) => {
      if (entry === read) {
        delete aElements[index];
      }
    });
    this.trim();
    if (aElements.$tail === read) {
      aElements.$tail = undefined;
    }
    this.oSyncPromiseAll = undefined;
  }

  /** A long range behind the end of the list is noted at once, as its tail: how long it is, only the service says. */
  fill(value: SyncPromise<unknown> | undefined, start: number, end: number): void {
    const { aElements } = this;
    let last = end;

    if (end > aElements.length && end - start > MAX_NOTED) {
      if (aElements.$tail && value) {
        throw new Error(
          `Cannot fill from ${start} to ${end}, $tail already in use, # of elements is ${aElements.length}`,
        );
      }
      aElements.$tail = value;
      last = aElements.length;
    }
    for (let index = start; index < last; index++) {
      aElements[index] = value;
    }
    this.oSyncPromiseAll = undefined;
  }

  /** Answers how many elements of the page it left out. */
  handleResponse(page: Page, start: number, types: TypeMap): LeftOut {
    return pages.store(this, page, start, types);
  }

  /** Answers the promise of a count that has to be requested. */
  handleCount(
    groupLock: _GroupLock,
    sentAlong: number,
    start: number,
    end: number,
    page: Page,
    leftOut: LeftOut,
  ): SyncPromise<number> | undefined {
    return pages.count(this, groupLock, sentAlong, { start, end }, page, leftOut);
  }

  // queries

  getResourcePathWithQuery(start: number, end: number, separateProperty?: string): string {
    const query = this.getQueryString(separateProperty);
    if (start < this.aElements.$created!) {
      throw new Error('Must not request created element');
    }

    const skip = this.getSkip(start);
    const isBounded = end < Number.POSITIVE_INFINITY;
    const range = [
      skip > 0 || isBounded ? `$skip=${skip}` : '',
      isBounded ? `$top=${end - start}` : '',
    ];
    return this.sResourcePath + appendToQuery(query, range.filter(Boolean).join('&'));
  }

  /** How many rows the server has before the one that belongs at the position. */
  getSkip(position: number): number {
    const { aElements, aRepetitions } = this;
    const ahead = aRepetitions.filter((repetition) => repetition <= position).length;
    return position - aElements.$created! + ahead;
  }

  /** Of the request for a separate property, or of the one for all others. */
  getQueryString(separateProperty?: string): string {
    const exclusiveFilter = this.getExclusiveFilter();
    const hasSeparate = this.aSeparateProperties.length > 0;
    const options = hasSeparate ? this.getOptionsFor(separateProperty) : { ...this.mQueryOptions };

    if (exclusiveFilter && !options.$filter && !hasSeparate) {
      return appendToQuery(this.sQueryString, `$filter=${_Helper.encode(exclusiveFilter, false)}`);
    }
    if (exclusiveFilter) {
      options.$filter = options.$filter
        ? `(${options.$filter}) and ${exclusiveFilter}`
        : exclusiveFilter;
    }
    return exclusiveFilter || hasSeparate
      ? this.oRequestor.buildQueryString(
          this.sMetaPath,
          options,
          false,
          this.bSortExpandSelect,
          hasSeparate,
        )
      : this.sQueryString;
  }

  private getOptionsFor(separateProperty?: string): QueryOptions {
    const { $count, $expand = {}, ...options }: QueryOptions = this.mQueryOptions;
    if (separateProperty) {
      const keys: QueryOptions = { $select: [] };
      _Helper.selectKeyProperties(keys, this.getTypes()[this.sMetaPath]);
      const { [separateProperty]: expanded } = $expand;
      return { ...options, ...keys, $expand: { [separateProperty]: expanded } };
    }

    const others = Object.entries($expand).filter(
      ([property]) => !this.aSeparateProperties.includes(property),
    );
    return {
      ...options,
      ...($count !== undefined && { $count }),
      ...(others.length > 0 && { $expand: Object.fromEntries(others) }),
    };
  }

  // values

  override fetchValue(
    groupLock: _GroupLock,
    path: string,
    _onDataRequested?: (() => void) | null,
    listener?: ChangeListener | null,
    createsOnDemand?: boolean,
  ): SyncPromise<ModelData> {
    groupLock.unlock();
    this.registerChangeListener(path, listener);
    const elements = this.getReadable(path, groupLock);
    const reading = elements === this.aElements ? this.waitFor(path, groupLock) : undefined;
    return SyncPromise.resolve(reading).then(() =>
      this.drillDown(elements, path, groupLock, createsOnDemand),
    );
  }

  /** The reads that may bring the value. */
  private waitFor(path: string, groupLock: _GroupLock): SyncPromise<unknown> | undefined {
    const { aElements } = this;
    const [first] = path.split('/');
    const isPosition = /^\d+$/.test(first);

    if (
      aElements.$byPredicate?.[first] ||
      (first === '$count' && groupLock === _GroupLock.$cached)
    ) {
      return undefined;
    }
    if (isPosition && aElements[Number(first)] !== undefined) {
      return aElements[Number(first)];
    }
    if (this.heldBackRead?.isPending() && groupLock !== _GroupLock.$cached) {
      return this.heldBackRead;
    }
    if (!this.oSyncPromiseAll) {
      this.oSyncPromiseAll = SyncPromise.all([...aElements, aElements.$tail]);
      this.oSyncPromiseAll.caught();
    }
    return this.oSyncPromiseAll;
  }

  /** Does not wait for what is being read elsewhere in the list. */
  override getValue(path: string): ModelData {
    const value = this.drillDown(this.aElements, path, _GroupLock.$cached);
    if (value.isFulfilled()) {
      return value.getResult();
    }
    value.caught();
    return undefined;
  }

  // what bindings give to a new cache

  setSeparate(properties?: string[]): void {
    this.aSeparateProperties = properties ?? [];
    this.mSeparateProperty2ReadRequests = Object.fromEntries(
      this.aSeparateProperties.map((property) => [property, []]),
    );
  }

  requestSeparateProperties(
    start: number,
    end: number,
    mainRead: SyncPromise<unknown>,
    onReceived?: SeparateCallback,
  ): void {
    requestSeparateProperties(this, start, end, mainRead, onReceived);
  }

  /** Goes on with the rows that came back with the created entity that they belong to. */
  setPersistedCollection(collection: EntityList): void {
    this.aElements.push(...collection);
    Object.assign(this.aElements.$byPredicate!, collection.$byPredicate);
    this.iLimit = collection.length;
    this.bSentRequest = true;
    const count = collection.length + this.iActiveElements;
    _Helper.setCount(this.mChangeListeners, '', this.aElements, count);
  }

  /** The elements that begin at `from` begin at `to` afterwards. Nothing is copied elsewhere. */
  move(from: number, to: number, count: number): void {
    if (count <= 0 || from === to) {
      return;
    }
    const start = Math.min(from, to);
    const end = Math.max(from, to) + count;
    const middle = from < to ? from + count : from;

    reverse(this.aElements, start, middle);
    reverse(this.aElements, middle, end);
    reverse(this.aElements, start, end);
  }
}
export default CollectionCache;

function appendToQuery(query: string, pairs: string): string {
  return pairs ? `${query}${query ? '&' : '?'}${pairs}` : query;
}

/** Caches that are in use stay, however many there are. */
function evict(pool: Record<string, CollectionCache>): void {
  const surplus = Object.keys(pool).length - MAX_SHARED;
  if (surplus > 0) {
    Object.entries(pool)
      .filter(([, cache]) => cache.iActiveUsages === 0)
      .sort(([, a], [, b]) => a.iInactiveSince - b.iInactiveSince)
      .slice(0, surplus)
      .forEach(([key]) => {
        delete pool[key];
      });
  }
}

function reverse(list: unknown[], start: number, end: number): void {
  for (let left = start, right = end - 1; left < right; left++, right--) {
    [list[left], list[right]] = [list[right], list[left]];
  }
}
