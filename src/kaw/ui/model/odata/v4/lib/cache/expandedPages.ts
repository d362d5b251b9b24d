/**
 * Some services send only the first rows of a collection with its entity. The next ones are read as a list reads its
 * pages, and join the others in the data of the entity, which all who show them share.
 */
import Log from '../../../../../../base/Log.ts';
import type { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions } from '../queryOptions.ts';
import { CollectionCache } from './CollectionCache.ts';
import nextLinks from './nextLinks.ts';
import type { Entity, EntityList } from './types.ts';

export interface NextPage {
  /** Of the collection. */
  resourcePath: string;
  /** Under which its messages are known. */
  deepResourcePath: string;
  /** How many rows are wanted. */
  length: number;
  groupLock: _GroupLock;
  onDataRequested?: () => void;
}

const COMPONENT = 'kaw.ui.model.odata.v4.lib._Cache';
const { IS_DELETED, IS_INACTIVE } = clientAnnotations;

const expandedPages = {
  /** Settles when there are further rows, or none at all. Those who ask at the same time share the page. */
  readNext(cache: _Cache, path: string, page: NextPage): SyncPromise<unknown> {
    const collection: EntityList = cache.getValue(path);
    const skip = collection.length - (collection.$created ?? 0);
    // the entity can be read again meanwhile, with its first rows
    const isCurrent = () => cache.getValue(path)?.$tail === reading;
    const reading = collection.$tail ?? read({ cache, path, page, isCurrent }, skip);
    collection.$tail = reading;
    return reading.finally(() => {
      if (isCurrent()) {
        collection.$tail = undefined;
      }
    });
  },
};
export default expandedPages;

interface Reading {
  cache: _Cache;
  path: string;
  page: NextPage;
  isCurrent(): boolean;
}

/**
 * The page begins with the last row that is known. If another one comes in its place, rows ahead of it have gone, and
 * others have moved up that nobody has read.
 */
function read(reading: Reading, skip: number, origin = skip): SyncPromise<unknown> {
  const { cache, path, page, isCurrent } = reading;
  const { resourcePath, deepResourcePath, length, groupLock, onDataRequested } = page;
  const collection: EntityList = cache.getValue(path);
  // rows that are deleted before the page arrives can still be in it
  const former = { ...collection.$byPredicate };
  const known = listPredicates(collection);
  const rows = new CollectionCache(
    cache.oRequestor,
    resourcePath,
    getOptions(cache, path),
    cache.bSortExpandSelect,
    deepResourcePath,
  );
  // rows of the page may be changing, or have just been created, in the data that they join
  rows.afterChanges = (request) => cache.afterChanges(request);

  const start = Math.max(skip - 1, 0);
  const count = length + skip - start;
  return rows.read(start, count, 0, groupLock, onDataRequested).then(({ value }) => {
    if (!isCurrent()) {
      return undefined;
    }
    const [first] = value;
    if (skip > 0 && !(first && known.has(_Helper.getPrivateAnnotation(first, 'predicate')))) {
      return read(reading, Math.floor(skip / 2));
    }

    const hasNews = append(collection, value, former);
    const end = start + value.length;
    // rows can come twice and push others behind them, but not more than there are
    const isRepeating = !hasNews && end - origin > known.size;
    if (isRepeating) {
      const message = 'The service sends the same rows again in place of the next ones';
      Log.warning(message, resourcePath, COMPONENT);
    }
    if (end === skip || end === value.$count || isRepeating) {
      finish(cache, path, collection);
      return undefined;
    }
    return hasNews ? undefined : read(reading, end, origin);
  });
}

/** Of all rows that the server can have. */
function listPredicates(collection: EntityList): Set<string> {
  const rows = collection.map((row: Entity) => _Helper.getPrivateAnnotation(row, 'predicate'));
  return new Set([...rows, ...(collection.$deleted ?? []).map(({ predicate }) => predicate)]);
}

/** As it is for the rows that are there, with what the service wants in each request. */
function getOptions(cache: _Cache, path: string): QueryOptions {
  const options: QueryOptions = { ...cache.mQueryOptions, ...cache.mLateQueryOptions };
  const custom = Object.entries(options).filter(([name]) => !name.startsWith('$'));
  return { ...Object.fromEntries(custom), ..._Helper.getQueryOptionsForPath(options, path) };
}

/** Answers whether there were rows in the page that the collection did not have. */
function append(collection: EntityList, page: EntityList, former: Record<string, Entity>): boolean {
  const { length, $deleted = [] } = collection;
  const byPredicate = (collection.$byPredicate ??= {});
  const present = new Set(collection);
  for (const row of page) {
    const predicate: string = _Helper.getPrivateAnnotation(row, 'predicate');
    const known = byPredicate[predicate];
    const position = $deleted.findIndex((deletion) => deletion.predicate === predicate);
    if (position >= 0 && $deleted[position].index === undefined) {
      // here it comes back if its deletion fails
      const [deletion] = $deleted.splice(position, 1);
      $deleted.push(Object.assign(deletion, { index: collection.length, created: false }));
      row[IS_DELETED] = true;
      byPredicate[predicate] = row;
    } else if (known ? !known[IS_DELETED] && !present.has(known) : !former[predicate]) {
      // somebody may have changed it before the entity was read again
      _Helper.restoreUpdatingProperties(known, row);
      byPredicate[predicate] = row;
      collection.push(row);
    }
  }
  return collection.length > length;
}

function finish(cache: _Cache, path: string, collection: EntityList): void {
  const active = collection.filter((row: Entity) => !row[IS_INACTIVE]);
  nextLinks.remove(cache, path);
  _Helper.setCount(cache.mChangeListeners, path, collection, active.length);
}
