/** Puts pages of a collection into its cache, and learns from them how long the collection is. */
import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { CollectionCache } from './CollectionCache.ts';
import positions from './positions.ts';
import type { Entity } from './types.ts';

export interface Page {
  '@odata.context'?: string;
  /** A text, or a number. */
  '@odata.count'?: string | number;
  '@odata.nextLink'?: string;
  value: Entity[];
}

const { IS_DELETED } = clientAnnotations;

const pages = {
  /**
   * An element that the cache knows already stays the same object, as long as the server has not
   * changed it. Created elements stay in front and deleted ones away: how many such the page has is
   * the answer.
   */
  store(cache: CollectionCache, page: Page, start: number, types: TypeMap): number {
    const { aElements } = cache;
    cache.sContext = page['@odata.context'];
    cache.visitResponse(page, types, undefined, undefined, start);

    const created = new Set(aElements.slice(0, aElements.$created));
    const byPredicate = (aElements.$byPredicate ??= {});
    let leftOut = 0;

    page.value.forEach((row, rowIndex) => {
      let predicate = _Helper.getPrivateAnnotation<string | undefined>(row, 'predicate');
      let element = row;
      const known = predicate ? byPredicate[predicate] : undefined;

      if (known && (created.has(known) || known[IS_DELETED])) {
        leftOut += 1;
        delete aElements[start + page.value.length - leftOut];
        return;
      }

      const index = start + rowIndex - leftOut;
      if (known) {
        const otherIndex = aElements.indexOf(known);
        if (otherIndex >= 0 && otherIndex !== index) {
          predicate = cache.fixDuplicatePredicate?.(row, predicate!);
          if (!predicate) {
            const duplicate = _Helper.getPrivateAnnotation(row, 'predicate');
            throw new Error(`Duplicate key predicate: ${duplicate}`);
          }
        } else {
          element = merge(cache, predicate!, known, row);
        }
      }
      if (predicate) {
        byPredicate[predicate] = element;
      }
      aElements[index] = element;
    });
    return leftOut;
  },

  /**
   * `leftOut` is what `store` answered; `sentAlong` the number of created elements that the server may
   * have counted. If all of these came back it has, else it is asked.
   */
  count(
    cache: CollectionCache,
    groupLock: _GroupLock,
    sentAlong: number,
    range: { start: number; end: number },
    page: Page,
    leftOut: number,
  ): SyncPromise<number> | undefined {
    const { aElements, iActiveElements, mChangeListeners } = cache;
    const { '@odata.count': serverCount, '@odata.nextLink': nextLink, value } = page;
    const { start } = range;
    const createdCount = aElements.$created!;
    const end = range.end - leftOut;
    const length = value.length - leftOut;
    const hasServerCount = serverCount !== undefined && serverCount !== null && serverCount !== '';
    const others = hasServerCount ? Number.parseInt(String(serverCount), 10) - leftOut : undefined;
    let count: number | undefined;
    let isOpen = false;
    let counting: SyncPromise<number> | undefined;

    if (others !== undefined) {
      if (leftOut === sentAlong || (start === createdCount && length === others)) {
        cache.iLimit = others;
        count = others;
      } else {
        counting = cache.requestCount(cache.oRequestor.getUnlockedAutoCopy(groupLock));
      }
    }

    if (nextLink) {
      // the server ended the page, not the collection
      cache.bServerDrivenPaging = true;
      if (range.end < aElements.length) {
        for (let index = start + length; index < range.end; index++) {
          delete aElements[index];
        }
      } else {
        aElements.length = start + length;
      }
    } else if (length < end - start) {
      const old = aElements.$count && aElements.$count - iActiveElements;
      count = Math.min(
        count ?? old ?? others ?? Number.POSITIVE_INFINITY,
        start - createdCount + length,
      );
      aElements.length = createdCount + count;
      cache.iLimit = count;
      // behind a gap at its end the collection may be shorter still
      isOpen = !hasServerCount && count > 0 && !aElements[createdCount + count - 1];
    }

    if (count !== undefined) {
      const total = isOpen ? undefined : count + iActiveElements;
      _Helper.setCount(mChangeListeners, '', aElements, total);
    }
    return counting;
  },
};
export default pages;

/** The element that goes on: the known one with what it lacked, or the new one if the server changed it. */
function merge(cache: CollectionCache, predicate: string, known: Entity, row: Entity): Entity {
  const { $byPredicate = {} } = cache.aElements;
  const etag = known['@odata.etag'];
  const takeOver = () => {
    positions.inherit(known, row, $byPredicate);
    positions.forgetCreation(row, $byPredicate);
    return row;
  };

  if (_Helper.hasPrivateAnnotation(known, 'former')) {
    // it was only there for what the user has changed in it, and that goes over
    return takeOver();
  }
  if (!etag || etag === row['@odata.etag']) {
    _Helper.updateNonExisting(known, row);
    positions.forgetCreation(known, $byPredicate);
    return known;
  }
  if (cache.hasPendingChangesForPath(predicate)) {
    throw new Error(`Modified on client and on server: ${cache.sResourcePath}${predicate}`);
  }
  return takeOver();
}
