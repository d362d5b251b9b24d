/**
 * What a cache stands for: a resource, and what is read of it. Bindings that use the cache register here,
 * and listen to its changes.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import _Helper from '../_Helper.ts';
import type { QueryOptions, TypeMap } from '../queryOptions.ts';
import type { OwnedValue } from './OwnedValue.ts';
import type { ChangeListener, ChangeListeners, Entity, Requestor } from './types.ts';

export class CachedResource {
  oRequestor: Requestor;
  /** Relative to the root of the service, without a query. */
  sResourcePath!: string;
  sMetaPath!: string;
  /** The path under which the messages of the resource are known. */
  sOriginalResourcePath: string;
  mQueryOptions!: QueryOptions;
  /** Empty, or with the "?" that it begins with. */
  sQueryString!: string;
  /** What bindings have found that they need after the first request. */
  mLateQueryOptions?: QueryOptions;
  bSortExpandSelect: boolean;
  /** Bindings share the cache, so nobody may change it. */
  bSharedRequest = false;
  bSentRequest = false;
  iActiveUsages = 1;
  iInactiveSince = Number.POSITIVE_INFINITY;
  mChangeListeners: ChangeListeners = Object.create(null);
  sReportedMessagesPath?: string;
  oTypePromise?: SyncPromise<TypeMap>;
  /** For a part of an entity, once it is read. */
  ownedValue?: OwnedValue;
  /** Late properties that are being read. */
  mPropertyRequestByPath!: Record<string, SyncPromise<Entity>>;
  /** The keys of entities that the client has created, by the predicates that they had at first. */
  mKeyPredicates: Record<string, string> = {};

  /** Written by the bindings. */
  declare $deepResourcePath?: string;
  declare $generation?: number;
  /** The binding has been refreshed since, and still has the cache for what is unsaved there. */
  declare $isOutdated?: boolean;

  constructor(
    requestor: Requestor,
    resourcePath: string,
    queryOptions?: QueryOptions,
    sortsExpandSelect?: boolean,
    deepResourcePath?: string,
    isShared?: boolean,
  ) {
    this.oRequestor = requestor;
    this.bSortExpandSelect = !!sortsExpandSelect;
    this.sOriginalResourcePath = deepResourcePath || resourcePath;
    this.setResourcePath(resourcePath);
    this.setQueryOptions(queryOptions);
    this.bSharedRequest = !!isShared;
  }

  // what the cache stands for

  setResourcePath(resourcePath: string): void {
    this.sResourcePath = resourcePath;
    this.sMetaPath = _Helper.getMetaPath(`/${resourcePath}`);
    this.oTypePromise = undefined;
    this.mPropertyRequestByPath = {};
  }

  getResourcePath(): string {
    return this.sResourcePath;
  }

  getQueryOptions(): QueryOptions {
    return this.mQueryOptions;
  }

  setQueryOptions(queryOptions: QueryOptions = {}, isForced = false): void {
    this.checkSharedRequest();
    if (this.bSentRequest && !isForced) {
      throw new Error('Cannot set query options: Cache has already sent a request');
    }
    this.mQueryOptions = queryOptions;
    this.sQueryString = this.buildQueryString(queryOptions);
  }

  getLateQueryOptions(): QueryOptions | undefined {
    return this.mLateQueryOptions;
  }

  setLateQueryOptions(queryOptions?: QueryOptions): void {
    this.mLateQueryOptions = queryOptions;
  }

  /** Extends the options; those that ask for all properties go on doing so. */
  addLateQueryOptions(queryOptions: QueryOptions): void {
    const { $select, $expand } = _Helper.clone(this.mLateQueryOptions ?? {});
    _Helper.aggregateExpandSelect(queryOptions, {
      ...($expand && { $expand }),
      ...($select && queryOptions.$select && { $select }),
    });
  }

  hasSentRequest(): boolean {
    return this.bSentRequest;
  }

  checkSharedRequest(): void {
    if (this.bSharedRequest) {
      throw new Error(`${this} is read-only`);
    }
  }

  toString(): string {
    return this.sResourcePath + this.sQueryString;
  }

  /** The absolute URL with which a browser gets the collection at the path. */
  getDownloadUrl(
    path: string,
    customQueryOptions?: QueryOptions,
    childQueryOptions?: QueryOptions,
  ): string {
    let options = this.mQueryOptions;
    if (path) {
      options = {
        ...customQueryOptions,
        ..._Helper.getQueryOptionsForPath(options, path),
      };
    }
    if (childQueryOptions) {
      options = _Helper.clone(options);
      _Helper.aggregateExpandSelect(options, childQueryOptions);
    }

    const query = this.oRequestor.buildQueryString(
      _Helper.buildPath(this.sMetaPath, _Helper.getMetaPath(path)),
      this.getDownloadQueryOptions(options),
      false,
      true,
      !!childQueryOptions,
    );
    const resourcePath = _Helper.buildPath(this.sResourcePath, path);
    return this.oRequestor.getServiceUrl() + resourcePath + query;
  }

  getDownloadQueryOptions(queryOptions: QueryOptions): QueryOptions {
    return queryOptions;
  }

  /** For the cache's resource; the options for its system go along. */
  buildQueryString(queryOptions: QueryOptions, sortsExpandSelect = this.bSortExpandSelect): string {
    return this.oRequestor.buildQueryString(this.sMetaPath, queryOptions, false, sortsExpandSelect);
  }

  /** What is read of the entities at the path; absent for all that they have. */
  getSelect(path: string): string[] | undefined {
    const { $select } = _Helper.getQueryOptionsForPath(this.mQueryOptions, path);
    const late = _Helper.getQueryOptionsForPath(this.mLateQueryOptions, path).$select;
    return $select && [...$select, ...(late ?? [])];
  }

  /** What the service wants with each request, for URLs that are not those of the cache. */
  getCustomQuery(): string {
    return this.oRequestor.buildQueryString(this.sMetaPath, this.mQueryOptions, true);
  }

  // who uses it

  setActive(isActive: boolean): void {
    this.iActiveUsages += isActive ? 1 : -1;
    this.iInactiveSince = this.iActiveUsages > 0 ? Number.POSITIVE_INFINITY : Date.now();
  }

  /** The listener hears of changes of the value at just this path. */
  registerChangeListener(path: string, listener?: ChangeListener | null): void {
    _Helper.registerChangeListener(this, this.withKeys(path), listener);
    listener?.onRegistered?.(() => this.deregisterChangeListener(path, listener));
  }

  deregisterChangeListener(path: string, listener: ChangeListener): void {
    const keyPath = this.withKeys(path);
    const listeners = this.mChangeListeners[keyPath] ?? [];
    const index = listeners.indexOf(listener);
    if (index >= 0) {
      listeners.splice(index, 1);
    }
    if (listeners.length === 0) {
      delete this.mChangeListeners[keyPath];
    }
  }

  hasChangeListeners(): boolean {
    return Object.values(this.mChangeListeners).some((listeners) => listeners.length > 0);
  }

  /** Where the cache has what bindings know by the path: the types that this names are no part of the data. */
  withKeys(path: string): string {
    return _Helper.withoutCasts(this.withKeysAndCasts(path));
  }

  /** Bindings may know an entity still by the predicate that it had before it was saved. */
  withKeysAndCasts(path: string): string {
    return path.includes('($uid=')
      ? path.replace(/\(\$uid=[^)]*\)/g, (predicate) => this.mKeyPredicates[predicate] ?? predicate)
      : path;
  }

  /** An entity of the client's has been saved; who listens to it goes on listening. */
  giveKey(transientPredicate: string, predicate: string): void {
    this.mKeyPredicates[transientPredicate] = predicate;
    for (const [path, listeners] of Object.entries(this.mChangeListeners)) {
      const keyPath = this.withKeys(path);
      if (keyPath !== path) {
        this.mChangeListeners[keyPath] = [...(this.mChangeListeners[keyPath] ?? []), ...listeners];
        delete this.mChangeListeners[path];
      }
    }
  }

  removeMessages(): void {
    if (this.sReportedMessagesPath !== undefined) {
      this.oRequestor.getModelInterface().reportStateMessages(this.sReportedMessagesPath, {});
      this.sReportedMessagesPath = undefined;
    }
  }

  /** The types of the resource and of all that is expanded. */
  fetchTypes(): SyncPromise<TypeMap> {
    this.oTypePromise ??= fetchTypes(this.oRequestor, this.sMetaPath, this.mQueryOptions);
    return this.oTypePromise;
  }

  /**
   * The answer to a read, with the types. Where these cannot be had the read fails, but not before it has ended:
   * whoever is told that data are requested is also told that they have come, or why not.
   */
  withTypes<Answer>(read: PromiseLike<Answer>): SyncPromise<[Answer, TypeMap]> {
    this.fetchTypes().caught();
    return SyncPromise.resolve(read).then((answer) =>
      this.fetchTypes().then((types): [Answer, TypeMap] => [answer as Answer, types]),
    );
  }

  /** For those who know that the types have been fetched. */
  getTypes(): TypeMap {
    return this.fetchTypes().getResult();
  }
}
export default CachedResource;

function fetchTypes(
  requestor: Requestor,
  metaPath: string,
  queryOptions: QueryOptions,
): SyncPromise<TypeMap> {
  const types: TypeMap = {};
  const loads = [requestor.fetchType(types, metaPath)];
  const fetchTypeOfData = (path: string) =>
    requestor.fetchType(types, path).then((type) => {
      const dataPath = _Helper.withoutCasts(path);
      if (type && !Object.hasOwn(types, dataPath)) {
        types[dataPath] = type;
      }
      return type;
    });

  const loadExpanded = (ownerPath: string, { $expand = {} }: QueryOptions) => {
    for (const [path, options] of Object.entries($expand)) {
      let expandedPath = ownerPath;
      for (const segment of path.split('/')) {
        expandedPath += `/${segment}`;
        loads.push(fetchTypeOfData(expandedPath));
      }
      loadExpanded(expandedPath, options ?? {});
    }
  };
  loadExpanded(metaPath, queryOptions);
  return SyncPromise.all(loads).then(() => types);
}
