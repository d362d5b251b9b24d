/**
 * A cache with elements of its own. This is what keeps a list current without reading it again from the
 * start, and what takes it back to what it was.
 */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import { _Cache } from '../_Cache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { RequestError } from '../helper/errors.ts';
import type { QueryOptions } from '../queryOptions.ts';
import keptElements from './keptElements.ts';
import positions from './positions.ts';
import type { ReadRequest } from './ReadRequest.ts';
import type { SeparateCallback, SeparateRead } from './requestSeparateProperties.ts';
import sideEffects from './sideEffects.ts';
import type { ChangeListeners, Entity, EntityList } from './types.ts';

interface Backup {
  mChangeListeners: ChangeListeners;
  sContext?: string;
  aRepetitions: number[];
  aElements: ModelData[];
  $byPredicate?: Record<string, Entity>;
  /** Of `$count`, without the created ones. */
  iOtherElements?: number;
  $created?: number;
  iLimit: number;
}

const { IS_DELETED, IS_INACTIVE, IS_TRANSIENT } = clientAnnotations;

export abstract class ListCache extends _Cache {
  /** Each position holds an element, the promise of the request that will fill it, or nothing. */
  override aElements: EntityList = Object.assign([], {
    $byPredicate: {},
    $count: undefined,
    $created: 0,
  });
  /** How many elements the server has behind the created ones, as far as known. */
  iLimit = Number.POSITIVE_INFINITY;
  /** The "@odata.context" of the last page. */
  sContext?: string;
  oBackup: Backup | null = null;
  aReadRequests: ReadRequest[] = [];
  /**
   * Where rows were left out of pages because they stand further up already. From each of these positions on the
   * server is one more row ahead of the list, until that is read anew.
   */
  aRepetitions: number[] = [];
  /** Elements that the server has deleted since it was asked for the pages. */
  aDeletedMeanwhile: string[] = [];
  /** What was there before the list was read anew: it stays in view, and can be changed, until that is done. */
  mFormerElements: Record<string, Entity> = {};
  /** Grows with each element that comes or goes. */
  iChanges = 0;
  iResets = 0;
  mSeparateProperty2ReadRequests: Record<string, SeparateRead[]> = {};
  /** Settles with all entries of the list. */
  oSyncPromiseAll?: SyncPromise<unknown>;

  /** Given by caches that add to the options of a request for side effects. */
  beforeRequestSideEffects?(queryOptions: QueryOptions): void;
  /** Given by caches that prepare the data with which an element is updated. */
  beforeUpdateSelected?(predicate: string, element: Entity): void;

  // what the server is asked for

  abstract read(
    start: number,
    length: number,
    prefetchLength: number,
    groupLock: _GroupLock,
    onDataRequested?: () => void,
    isAfterCreated?: boolean,
    onSeparateReceived?: SeparateCallback,
  ): SyncPromise<{ value: EntityList }>;

  /** Keeps what the client knows better out of reading and counting: created and deleted elements. */
  getExclusiveFilter(): string | undefined {
    const { $byPredicate = {}, $created, $deleted = [] } = this.aElements;
    const created = this.aElements.slice(0, $created).filter((element) => !element[IS_TRANSIENT]);
    const deleted = $deleted.map(({ predicate }) => $byPredicate[predicate]).filter(Boolean);

    const filters = [...created, ...deleted]
      .map((element) => _Helper.getKeyFilter(element, this.sMetaPath, this.getTypes()))
      .filter(Boolean)
      .sort();
    return filters.length > 0 ? `not (${filters.join(' or ')})` : undefined;
  }

  requestCount(groupLock: _GroupLock): SyncPromise<number> {
    if (!this.mQueryOptions.$count) {
      return SyncPromise.resolve(this.iLimit);
    }

    const { $expand, $orderby, $select, ...options } = this.mQueryOptions;
    const changes = this.iChanges;
    const exclusiveFilter = this.getExclusiveFilter();
    if (exclusiveFilter) {
      options.$filter = options.$filter
        ? `(${options.$filter}) and ${exclusiveFilter}`
        : exclusiveFilter;
    }
    options.$top = 0;
    const url = this.sResourcePath + this.buildQueryString(options);
    const request = () =>
      this.afterChanges(
        this.oRequestor.send({ method: 'GET', url, groupLock: groupLock.getUnlockedCopy() }),
      );

    return request()
      .catch((error: RequestError) => {
        // an entity may just have been deleted by somebody else
        if ((error.cause ?? error).status === 404) {
          return request();
        }
        throw error;
      })
      .then((page: ModelData) => {
        if (this.iChanges !== changes) {
          // nobody knows whether the server counted what has come or gone meanwhile
          return this.requestCount(this.oRequestor.getUnlockedAutoCopy(groupLock));
        }
        const others = Number.parseInt(page['@odata.count'], 10) - this.aRepetitions.length;
        const count = others + this.iActiveElements;
        _Helper.setCount(this.mChangeListeners, '', this.aElements, count);
        this.iLimit = count;
        return count;
      });
  }

  /** Reads properties of the elements again, and forgets the elements that are not given. */
  requestSideEffects(
    groupLock: _GroupLock,
    paths: string[],
    predicates: string[],
    isSingle?: boolean,
    withMessages?: boolean,
  ): SyncPromise<void> {
    const { $byPredicate = {} } = this.aElements;
    // the context of a row that has just been saved may still have its former key
    const keys = predicates.map((predicate): string =>
      _Helper.getPrivateAnnotation($byPredicate[predicate] ?? {}, 'predicate', predicate),
    );
    return sideEffects.request(this, groupLock, paths, keys, isSingle, withMessages);
  }

  // elements that stay

  keepOnlyGivenElements(predicates: string[]): Entity[] {
    return keptElements.keepOnly(this, predicates);
  }

  refreshKeptElements(
    groupLock: _GroupLock,
    onRemove: (predicate: string, index?: number) => void,
    ignoresKeptAlive?: boolean,
    dropsApply?: boolean,
  ): SyncPromise<void> | undefined {
    return keptElements.refresh(this, groupLock, onRemove, ignoresKeptAlive, dropsApply);
  }

  /** Those of the elements that belong to the list, in its order. */
  requestFilteredOrderedPredicates(
    predicates: string[],
    groupLock: _GroupLock,
  ): SyncPromise<string[]> {
    return keptElements.requestFiltered(this, predicates, groupLock);
  }

  /** The element stays although it need not be in the list. */
  addKeptElement(element: Entity): void {
    const predicate: string = _Helper.getPrivateAnnotation(element, 'predicate');
    (this.aElements.$byPredicate ??= {})[predicate] = element;
  }

  /** One that the list has by now, perhaps where nobody has looked yet, is still one of its rows. */
  removeKeptElement(predicate: string): void {
    const { $byPredicate = {} } = this.aElements;
    if (!this.aElements.includes($byPredicate[predicate])) {
      delete $byPredicate[predicate];
    }
  }

  takeFormerElements({ aElements, mFormerElements }: ListCache): void {
    this.mFormerElements = { ...mFormerElements, ...aElements.$byPredicate };
  }

  forgetFormerElements(): void {
    this.mFormerElements = {};
  }

  /** The user goes on with an element that has not been read again yet. */
  override recoverElement(predicate: string): void {
    const former = this.mFormerElements[predicate];
    if (former && !this.aElements.$byPredicate?.[predicate]) {
      _Helper.setPrivateAnnotation(former, 'former', true);
      (this.aElements.$byPredicate ??= {})[predicate] = former;
    }
  }

  /** What is at hand for rows that are being read again: users still see them, and press them. */
  protected getReadable(path: string, groupLock: _GroupLock): EntityList {
    const [predicate] = path.split('/');
    const isAsked = groupLock === _GroupLock.$cached && !this.aElements.$byPredicate?.[predicate!];
    const former = isAsked ? this.mFormerElements[predicate!] : undefined;

    return former ? Object.assign([], { $byPredicate: { [predicate!]: former } }) : this.aElements;
  }

  /** The element stays as it was, since the new list lacks it. Answers whether it is one of the former list. */
  settleFormer(predicate: string): boolean {
    const element = this.aElements.$byPredicate?.[predicate];
    const isFormer = !!element && _Helper.hasPrivateAnnotation(element, 'former');
    if (isFormer) {
      _Helper.deletePrivateAnnotation(element, 'former');
    }
    return isFormer;
  }

  /** Pages that are on their way may still have the element, so these have to know of it. */
  override forgetDeleted(collection: EntityList, predicate: string): void {
    if (collection === this.aElements && this.aReadRequests.length > 0) {
      this.aDeletedMeanwhile.push(predicate);
    } else {
      super.forgetDeleted(collection, predicate);
    }
  }

  /** Pages that are on their way were asked for where they are not, then. */
  noteRepetition(position: number): void {
    this.aRepetitions.push(position);
    for (const request of this.aReadRequests) {
      request.isOutdated ||= request.iStart > position;
    }
  }

  endRead(request: ReadRequest): void {
    this.aReadRequests.splice(this.aReadRequests.indexOf(request), 1);
    if (this.aReadRequests.length === 0) {
      for (const predicate of this.aDeletedMeanwhile.splice(0)) {
        super.forgetDeleted(this.aElements, predicate);
      }
    }
  }

  // the list as a whole

  /**
   * Forgets the list, but for the elements with the given predicates and created ones that are not
   * saved yet; the list of predicates grows by these. With a group id the list can be restored.
   */
  reset(predicates: string[], groupId?: string, queryOptions?: QueryOptions): void {
    const { aElements, mChangeListeners: oldListeners } = this;
    const oldByPredicate = aElements.$byPredicate ?? {};

    this.iResets += 1;
    this.takeFormerElements(this);
    if (groupId) {
      this.checkSharedRequest();
      this.remember();
    }
    if (queryOptions) {
      this.setQueryOptions(queryOptions, true);
    }

    const created = this.getLastingCreated(groupId);
    predicates.push(
      ...created.map(
        (element): string =>
          _Helper.getPrivateAnnotation(element, 'predicate') ??
          _Helper.getPrivateAnnotation(element, 'transientPredicate'),
      ),
      ...Object.keys(oldByPredicate).filter((predicate) => oldByPredicate[predicate][IS_DELETED]),
    );
    this.sContext = undefined;
    this.aRepetitions = [];
    this.iLimit = Number.POSITIVE_INFINITY;
    aElements.splice(0, aElements.length, ...created);
    aElements.$created = created.length;
    aElements.$count = undefined;
    aElements.$byPredicate = {};
    this.forgetReads();

    const changed = Object.keys(this.mChangeRequests).map((path) => path.split('/', 1)[0]!);
    const heard = new Set(['$count', ...predicates, ...changed]);
    this.mChangeListeners = Object.create(null);
    for (const [path, listeners] of Object.entries(oldListeners)) {
      if (heard.has(path.split('/', 1)[0]!)) {
        this.mChangeListeners[path] = listeners;
      }
    }
    for (const predicate of predicates) {
      if (oldByPredicate[predicate]) {
        aElements.$byPredicate[predicate] = oldByPredicate[predicate];
      }
    }
    for (const deletion of aElements.$deleted ?? []) {
      deletion.index = undefined;
    }
    for (const predicate of changed) {
      this.recoverElement(predicate);
    }
    if (oldListeners['']) {
      this.mChangeListeners[''] = oldListeners[''];
      _Helper.fireChange(this.mChangeListeners, '');
    }
  }

  /** Makes a copy to go back to. What is being read for a reset before the next one is no such state. */
  remember(): void {
    this.oBackup ??= this.backUp();
  }

  /** Forgets that copy, after going back to it if the flag is set. What the client has created since stays. */
  restore(isNeeded: boolean): void {
    const { aElements, mChangeListeners, oBackup } = this;
    const created = aElements.slice(0, aElements.$created);

    if (isNeeded) {
      this.checkSharedRequest();
      if (oBackup) {
        const { aElements: entries, $byPredicate, iOtherElements, $created, ...fields } = oBackup;
        this.forgetReads();
        Object.assign(this, fields);
        // gaps stay gaps
        aElements.length = 0;
        aElements.length = entries.length;
        entries.forEach((entry, index) => {
          // what was being read then will not arrive any more
          aElements[index] = SyncPromise.isThenable(entry) ? undefined : entry;
        });
        this.trim();
        Object.assign(aElements, { $byPredicate, $created });
        // inactive rows can have become active since
        aElements.$count =
          iOtherElements === undefined ? undefined : iOtherElements + this.iActiveElements;
        this.mChangeListeners = Object.assign(
          Object.create(null),
          mChangeListeners,
          fields.mChangeListeners,
        );
        this.followCreations(created);
        for (const element of aElements) {
          // one that was created can have got its key since
          if (element && _Helper.hasPrivateAnnotation(element, 'transientPredicate')) {
            const predicate = _Helper.getPrivateAnnotation(element, 'predicate');
            if (predicate) {
              $byPredicate![predicate] = element;
            }
          }
        }
      }
    }
    this.oBackup = null;
  }

  /** Goes back to the rows that another cache of the list has read. */
  restoreFrom(other: ListCache): void {
    this.oBackup = other.backUp();
    this.restore(true);
  }

  /** Since the copy was made, some rows can have been created, and others taken back. */
  private followCreations(present: Entity[]): void {
    const { aElements, mPostRequests } = this;
    const former = aElements.slice(0, aElements.$created);
    for (const element of former) {
      if (element[IS_TRANSIENT] && !mPostRequests['']?.includes(element)) {
        const predicate = _Helper.getPrivateAnnotation<string>(element, 'transientPredicate');
        this.removeElement(0, predicate, aElements, '');
      }
    }
    for (const element of present.toReversed()) {
      const predicate: string = _Helper.getPrivateAnnotation(element, 'transientPredicate');
      const index = positions.getElementIndex(aElements, predicate);
      if (index < 0) {
        this.restoreElement(0, element);
      } else {
        // it can have been read again since
        aElements[index] = element;
        aElements.$byPredicate![predicate] = element;
      }
    }
  }

  /** A list that has gone back to former rows can have some that were deleted meanwhile. They come back if that fails. */
  leaveOutDeleted(): void {
    const { $deleted = [] } = this.aElements;
    for (const element of this.aElements.filter((each) => each?.[IS_DELETED])) {
      const predicate = _Helper.getPrivateAnnotation<string>(element, 'predicate');
      const index = this.removeElement(0, predicate, this.aElements, '');
      const position = $deleted.findIndex((deletion) => deletion.predicate === predicate);
      if (position >= 0) {
        const [deletion] = $deleted.splice(position, 1);
        $deleted.push(Object.assign(deletion!, { index }));
      }
    }
  }

  /** Whether there are rows behind the position, such as the number of those that the client has created. */
  hasRows(position = 0): boolean {
    return this.aElements.slice(position).some((entry) => entry && !SyncPromise.isThenable(entry));
  }

  /** Of the created elements, those that are not inactive. */
  get iActiveElements(): number {
    const { aElements } = this;
    return aElements.slice(0, aElements.$created).filter((element) => !element[IS_INACTIVE]).length;
  }

  /** A list that ends in gaps need not be so long. */
  protected trim(): void {
    this.aElements.length = this.aElements.findLastIndex((entry) => entry !== undefined) + 1;
  }

  private backUp(): Backup {
    const { aElements, aRepetitions, iLimit, mChangeListeners, sContext } = this;
    const { $byPredicate, $count, $created } = aElements;
    return {
      mChangeListeners,
      sContext,
      aRepetitions,
      aElements: aElements.slice(),
      $byPredicate,
      iOtherElements: $count === undefined ? undefined : $count - this.iActiveElements,
      $created,
      iLimit,
    };
  }

  /**
   * The created rows that a reset leaves. Saved ones come back with the next reading, at their place in the order
   * of the server; so do those that are sent with the same group.
   */
  getLastingCreated(groupId?: string): Entity[] {
    return this.aElements
      .slice(0, this.aElements.$created)
      .filter((element) =>
        groupId
          ? IS_INACTIVE in element ||
            (element[IS_TRANSIENT] &&
              _Helper.getPrivateAnnotation(element, 'transient') !== groupId)
          : element[IS_TRANSIENT],
      );
  }

  /** What is still being read finds no place any more. */
  private forgetReads(): void {
    this.aElements.$tail = undefined;
    this.oSyncPromiseAll = undefined;
    for (const request of this.aReadRequests) {
      request.bObsolete = true;
    }
    for (const name of Object.keys(this.mSeparateProperty2ReadRequests)) {
      this.mSeparateProperty2ReadRequests[name] = [];
    }
  }

  // single rows

  doReplaceWith(index: number, element: Entity): void {
    const old = this.aElements[index];
    this.checkSharedRequest();

    // whoever stands among the created rows counts as one
    if (!_Helper.hasPrivateAnnotation(old, 'transientPredicate')) {
      positions.forgetCreation(element, this.aElements.$byPredicate!);
    } else if (!_Helper.hasPrivateAnnotation(element, 'transientPredicate')) {
      const predicate = _Helper.getPrivateAnnotation(element, 'predicate');
      _Helper.setPrivateAnnotation(element, 'transientPredicate', predicate);
    }
    this.aElements[index] = element;
    this.addKeptElement(element);
  }

  /** Makes the row a gap, which is read again when it is needed. */
  drop(position: number, predicate?: string, isAfterCreated?: boolean): void {
    const { aElements } = this;
    const index = isAfterCreated ? position + aElements.$created! : position;
    const element = aElements[index];
    if (element?.[IS_TRANSIENT]) {
      throw new Error('Must not drop a transient element');
    }

    const { $byPredicate = {} } = aElements;
    const transientPredicate: string | undefined =
      element && _Helper.getPrivateAnnotation(element, 'transientPredicate');
    delete aElements[index];
    delete $byPredicate[predicate ?? ''];
    if (transientPredicate) {
      delete $byPredicate[transientPredicate];
      aElements.$created! -= 1;
      this.iLimit += 1;
    }
  }
}
export default ListCache;
