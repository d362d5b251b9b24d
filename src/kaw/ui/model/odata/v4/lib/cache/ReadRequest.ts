/**
 * A page that is being read. Its place in the list moves with the elements that come and go before it.
 *
 * The URL says where the page begins among the rows of the server, and which of them to leave out. While
 * the request waits for its batch this can cease to be true; then the page is asked for once more.
 */
import Log from '../../../../../../base/Log.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ReadStart } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { CollectionCache } from './CollectionCache.ts';
import type { Page } from './pages.ts';
import type { Entity } from './types.ts';

/** A server that sends more pages without rows than that is believed to have no more. */
const MAX_EMPTY_PAGES = 50;

/** Some pass the earlier rows of the list in such pages, too. But nobody waits for more than that. */
const MAX_PASSED_PAGES = 1000;

const { IS_DELETED, IS_TRANSIENT } = clientAnnotations;

export class ReadRequest {
  iStart: number;
  iEnd: number;
  /** The list has been emptied since. */
  bObsolete = false;
  private readonly cache: CollectionCache;
  /** The predicates of created and deleted elements that the server leaves out. */
  private excluded: Set<string> = new Set();
  /** Where the rows are has changed since it was sent. */
  isOutdated = false;

  constructor(cache: CollectionCache, start: number, end: number) {
    this.cache = cache;
    this.iStart = start;
    this.iEnd = end;
  }

  load(groupLock: _GroupLock, onDataRequested?: () => void): SyncPromise<Page> {
    const { cache } = this;
    const { oRequestor } = cache;
    if (cache.mQueryOptions.$filter === 'false') {
      return SyncPromise.resolve({ '@odata.count': '0', value: [] } as Page);
    }

    const asked = this.describe();
    this.excluded = new Set(
      this.known()
        .filter((element) => !element[IS_TRANSIENT])
        .map(predicateOf),
    );
    const url = cache.getResourcePathWithQuery(this.iStart, this.iEnd);
    let start: ReadStart;
    const request = oRequestor.send({
      method: 'GET',
      url,
      groupLock,
      onSubmit: () => {
        start = cache.beginRead();
        const isBehindNewRows = this.iStart > this.created().length && this.created().some(isSent);
        this.isOutdated = isBehindNewRows || this.describe() !== asked;
        onDataRequested?.();
      },
    });
    // the entity above may have gone, and some services say so by sending nothing
    const reading = cache
      .afterChanges(request)
      .then((answer: Page | null) => this.passEmpty(answer ?? { value: [] }, groupLock));
    return reading.then((page) => {
      const isOutdated = this.isOutdated || this.hasShifted() || cache.hasSavedRows(start);
      if (isOutdated && !this.bObsolete) {
        return this.load(oRequestor.getUnlockedAutoCopy(groupLock));
      }
      cache.takeExtraRows?.(url, page);
      return page;
    });
  }

  /**
   * A server may send pages without rows before it has found the next ones. The list is no longer by then, so that only
   * the address which the server gives leads past them. It can name the server as others reach it: its query is enough.
   */
  private passEmpty(page: Page, groupLock: _GroupLock, passed = 0): Page | SyncPromise<Page> {
    if (!Array.isArray(page.value)) {
      throw new Error('The answer has no list in it');
    }
    const { '@odata.nextLink': link, ...rest } = page;
    if (!link || page.value.length > 0 || this.bObsolete) {
      return page;
    }
    const { oRequestor, sResourcePath: path } = this.cache;
    const [, query] = /\?([^#]+)/.exec(link) ?? [];
    if (!query || passed >= Math.min(this.iStart + MAX_EMPTY_PAGES, MAX_PASSED_PAGES)) {
      const message =
        'The service promises more rows, but sends only empty pages; the rest is left out';
      Log.warning(message, path, 'kaw.ui.model.odata.v4.lib._Cache');
      return rest;
    }
    const request = oRequestor.send({
      method: 'GET',
      url: `${path}?${query}`,
      groupLock: oRequestor.getUnlockedAutoCopy(groupLock),
    });
    // the rows may have been counted with the first page only
    return this.cache
      .afterChanges(request)
      .then((next: Page) => this.passEmpty({ ...rest, ...next }, groupLock, passed + 1));
  }

  /** How many created and deleted elements the server may have counted. */
  countIncluded(): number {
    return this.known().filter(
      (element) =>
        !this.excluded.has(predicateOf(element)) && (!element[IS_TRANSIENT] || isSent(element)),
    ).length;
  }

  /**
   * Nobody knows whether the server had already done what was asked for after the page, so that other rows came
   * to its place. And an element whose deletion has failed since is missing in it.
   */
  private hasShifted(): boolean {
    const known = new Set(this.known().map(predicateOf));
    const isBehindOthers = this.iStart > this.created().length;
    return (
      (isBehindOthers && this.countIncluded() > 0) ||
      [...this.excluded].some((predicate) => !known.has(predicate))
    );
  }

  private describe(): string {
    return `${this.cache.getSkip(this.iStart)} ${this.cache.getExclusiveFilter()}`;
  }

  private known(): Entity[] {
    const { $byPredicate = {} } = this.cache.aElements;
    const deleted = Object.values($byPredicate).filter((element) => element[IS_DELETED]);
    return [...new Set([...this.created(), ...deleted])];
  }

  private created(): Entity[] {
    return this.cache.aElements.slice(0, this.cache.aElements.$created);
  }
}
export default ReadRequest;

function predicateOf(element: Entity): string {
  return _Helper.getPrivateAnnotation(element, 'predicate');
}

/** A creation on its way is marked by the promise of its end. */
function isSent(element: Entity): boolean {
  return SyncPromise.isThenable(_Helper.getPrivateAnnotation(element, 'transient'));
}
