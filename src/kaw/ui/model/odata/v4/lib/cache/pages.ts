/** Puts pages of a collection into its cache, and learns from them how long the collection is. */
import Log from '../../../../../../base/Log.ts';
import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { CollectionCache } from './CollectionCache.ts';
import keepKnownState from './keepKnownState.ts';
import positions from './positions.ts';
import type { Entity } from './types.ts';

export interface Page {
  '@odata.context'?: string;
  /** A text, or a number. */
  '@odata.count'?: string | number;
  '@odata.nextLink'?: string;
  value: Entity[];
}

/** How many rows of a page do not take a place there. */
export interface LeftOut {
  /** They are known as created or deleted ones. */
  changed: number;
  /** They stand elsewhere in the list, as somebody else has added or removed rows since that was read. */
  repeated: number;
}

const { IS_DELETED } = clientAnnotations;

const pages = {
  /**
   * An element that the cache knows already stays the same object, as long as the server has not
   * changed it. Created elements stay in front and deleted ones away, and rows that come twice stay where they are.
   */
  store(cache: CollectionCache, page: Page, start: number, types: TypeMap): LeftOut {
    const { aElements } = cache;
    cache.sContext = page['@odata.context'];
    cache.visitResponse(page, types, undefined, undefined, start);

    const created = new Set(aElements.slice(0, aElements.$created));
    const byPredicate = (aElements.$byPredicate ??= {});
    const leftOut: LeftOut = { changed: 0, repeated: 0 };
    const leaveOut = (reason: keyof LeftOut) => {
      leftOut[reason] += 1;
      delete aElements[start + page.value.length - leftOut.changed - leftOut.repeated];
    };
    const fresh = new Set<Entity>();

    page.value.forEach((row, rowIndex) => {
      let predicate = _Helper.getPrivateAnnotation<string | undefined>(row, 'predicate');
      let element = row;
      const known = predicate ? byPredicate[predicate] : undefined;
      const index = start + rowIndex - leftOut.changed - leftOut.repeated;

      if (known && (created.has(known) || known[IS_DELETED])) {
        leaveOut('changed');
        return;
      }

      if (known) {
        const otherIndex = aElements.indexOf(known);
        if (otherIndex >= 0 && otherIndex !== index) {
          predicate = cache.fixDuplicatePredicate?.(row, predicate!);
          if (!predicate) {
            const duplicate: string = _Helper.getPrivateAnnotation(row, 'predicate');
            if (fresh.has(known)) {
              throw new Error(`Duplicate key predicate: ${duplicate}`);
            }
            cache.onRepetition?.(duplicate);
            leaveOut('repeated');
            if (otherIndex < index) {
              cache.noteRepetition(index);
            }
            return;
          }
        } else {
          element = merge(cache, predicate!, known, row);
        }
      } else if (predicate) {
        // its parts of later pages are still in view
        _Helper.restoreUpdatingProperties(cache.mFormerElements[predicate], row);
      }
      if (predicate) {
        byPredicate[predicate] = element;
      }
      aElements[index] = element;
      fresh.add(element);
    });
    warnOfFirstPage(cache, page, start);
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
    { changed, repeated }: LeftOut,
  ): SyncPromise<number> | undefined {
    const { aElements, iActiveElements, mChangeListeners } = cache;
    const { '@odata.count': serverCount, '@odata.nextLink': nextLink, value } = page;
    const { start } = range;
    const createdCount = aElements.$created!;
    const end = range.end - changed - repeated;
    const length = value.length - changed - repeated;
    // some services answer -1 or 0 where they have not counted
    const counted = Number.parseInt(String(serverCount), 10);
    const hasServerCount = counted >= value.length;
    const others = hasServerCount ? counted - changed - cache.aRepetitions.length : undefined;
    let count: number | undefined;
    let isOpen = false;
    let counting: SyncPromise<number> | undefined;

    if (others !== undefined) {
      if (changed === sentAlong || (start === createdCount && length === others)) {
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

/** A service that begins with its first rows whatever it is asked for leaves the rest of the list unread. */
function warnOfFirstPage({ aElements, sResourcePath }: CollectionCache, page: Page, start: number) {
  const { $created = 0 } = aElements;
  const [firstOfPage, first] = [page.value[0], aElements[$created]].map(
    (row) => row && _Helper.getPrivateAnnotation<string | undefined>(row, 'predicate'),
  );
  if (start > $created && first && first === firstOfPage) {
    Log.warning(
      'The service ignores "$skip": it answers with the first rows again',
      sResourcePath,
      'kaw.ui.model.odata.v4.lib._Cache',
    );
  }
}

/** The element that goes on: the known one with what it lacked, or the new one if the server changed it. */
function merge(cache: CollectionCache, predicate: string, known: Entity, row: Entity): Entity {
  const { $byPredicate = {} } = cache.aElements;
  const etag = known['@odata.etag'];
  // it was only there for what the user has changed in it, and that goes over
  const isFormer = _Helper.hasPrivateAnnotation(known, 'former');

  if (!isFormer && (!etag || etag === row['@odata.etag'])) {
    _Helper.updateNonExisting(known, row);
    positions.forgetCreation(known, $byPredicate);
    return known;
  }
  if (!isFormer && cache.hasPendingChangesForPath(predicate)) {
    keepKnownState(cache, known, row, 'all');
    _Helper.updateSelected(cache.mChangeListeners, predicate, known, row);
    return known;
  }
  keepKnownState(cache, known, row, 'changes');
  positions.inherit(known, row, $byPredicate);
  positions.forgetCreation(row, $byPredicate);
  return row;
}
