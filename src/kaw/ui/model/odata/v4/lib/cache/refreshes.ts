/** Reads single elements of collections again. */

import isPlainObject from '../../../../../../base/util/isPlainObject.ts';
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _Cache } from '../_Cache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions, TypeMap } from '../queryOptions.ts';
import type { Entity, EntityList } from './types.ts';

export interface Refresh {
  /** Absent for an element that is not in the list. */
  index: number | undefined;
  /** Needed without index. */
  predicate?: string;
  isKeptAlive?: boolean;
  withMessages?: boolean;
  onDataRequested?: () => void;
}

interface Page {
  value: Entity[];
  '@odata.count'?: string | number;
}

const MESSAGES_PATH = '@com.kaw.vocabularies.Common.v1.Messages/$Path';
const { IS_TRANSIENT } = clientAnnotations;

const refreshes = {
  refreshSingle(
    cache: _Cache,
    groupLock: _GroupLock,
    path: string,
    { index, predicate, isKeptAlive, withMessages, onDataRequested }: Refresh,
  ): SyncPromise<Entity> {
    cache.checkSharedRequest();

    return fetchCollection(cache, path).then((collection) => {
      const key = predicateAt(collection, index, predicate);
      const options = optionsAt(cache, path, isKeptAlive);
      const messagesPath = path === '' && withMessages ? readMessagesPath(cache) : undefined;
      const addsMessages =
        !!messagesPath && !!options.$select && !options.$select.includes(messagesPath);
      if (addsMessages) {
        options.$select!.push(messagesPath);
      }
      for (const name of ['$apply', '$count', '$filter', '$orderby', '$search']) {
        delete options[name];
      }

      const resourcePath = _Helper.buildPath(cache.sResourcePath, path, key);
      const request = get(cache, resourcePath, options, groupLock, onDataRequested);
      return SyncPromise.all([request, cache.fetchTypes()]).then(([entity, types]) => {
        // some services answer without content where others have deleted the entity
        if (!isPlainObject(entity)) {
          throw new Error(`The service has sent no entity for ${resourcePath}`);
        }
        cache.replaceElement(collection, index, key, entity, types, path, addsMessages);
        return entity as Entity;
      });
    });
  },

  refreshSingleWithRemove(
    cache: _Cache,
    groupLock: _GroupLock,
    path: string,
    { index, predicate, isKeptAlive, onDataRequested }: Refresh,
    onRemove?: (isStillAlive: boolean) => void,
  ): SyncPromise<void> {
    cache.checkSharedRequest();

    return SyncPromise.all([fetchCollection(cache, path), cache.fetchTypes()]).then(
      ([collection, types]) => {
        const key = predicateAt(collection, index, predicate);
        if (index === undefined && path === '') {
          cache.recoverElement(key);
        }
        const element: Entity | undefined =
          index === undefined ? collection.$byPredicate?.[key] : collection[index];
        if (!element) {
          throw new Error('No key predicate known');
        }
        const metaPath = _Helper.buildPath(cache.sMetaPath, _Helper.getMetaPath(path));
        const keyFilter = _Helper.toKeyFilter(key, types[metaPath]);
        const options = optionsAt(cache, path, isKeptAlive);
        const { $filter, $search } = options;
        const listFilter = $filter ? `(${$filter}) and ${keyFilter}` : keyFilter;
        const resourcePath = _Helper.buildPath(cache.sResourcePath, path);
        delete options.$count;
        delete options.$orderby;

        let count: PromiseLike<Page> | undefined;
        if (isKeptAlive) {
          if (index !== undefined && (listFilter !== keyFilter || $search)) {
            const { $select, $expand, ...counted } = options;
            const countOptions = { ...counted, $filter: listFilter, $count: true, $top: 0 };
            count = get(cache, resourcePath, countOptions, groupLock.getUnlockedCopy());
          }
          delete options.$search;
        }
        options.$filter = isKeptAlive ? keyFilter : listFilter;

        const page = get(cache, resourcePath, options, groupLock, onDataRequested);
        return SyncPromise.all([page, count]).then(([answer, counted]) => {
          const { value } = answer;
          cache.oRequestor.savedChanges.takePart(answer, value[0]);
          const refreshed: Refreshed = { cache, collection, path, index, predicate: key, types };
          takeAnswer(refreshed, value, counted, onRemove);
        });
      },
    );
  },
};
export default refreshes;

interface Refreshed {
  cache: _Cache;
  collection: EntityList;
  path: string;
  index: number | undefined;
  predicate: string;
  types: TypeMap;
}

function takeAnswer(
  { cache, collection, path, index, predicate, types }: Refreshed,
  found: Entity[],
  counted: Page | undefined,
  onRemove?: (isStillAlive: boolean) => void,
): void {
  const [entity] = found;
  if (found.length > 1) {
    throw new Error('Unexpected server response, more than one entity returned.');
  }

  if (!entity) {
    // gone
    cache.removeElement(index, predicate, collection, path);
    cache.oRequestor
      .getModelInterface()
      .reportStateMessages(cache.sResourcePath, {}, [path + predicate]);
    onRemove?.(false);
  } else if (counted && Number(counted['@odata.count']) === 0) {
    // no longer in the list
    const old = collection.$byPredicate![predicate];
    _Helper.copySelected(old, entity);
    if (IS_TRANSIENT in old) {
      entity[IS_TRANSIENT] = false;
    }
    cache.removeElement(index, predicate, collection, path);
    cache.replaceElement(collection, undefined, predicate, entity, types, path);
    onRemove?.(true);
  } else {
    cache.replaceElement(collection, index, predicate, entity, types, path);
  }
}

/** The cache's own collection is there even while pages of it are being read. */
function fetchCollection(cache: _Cache, path: string): SyncPromise<EntityList> {
  return path === ''
    ? SyncPromise.resolve(cache.aElements)
    : cache.fetchValue(_GroupLock.$cached, path);
}

function predicateAt(
  collection: EntityList,
  index: number | undefined,
  predicate: string | undefined,
): string {
  const key =
    index !== undefined && index >= 0
      ? _Helper.getPrivateAnnotation<string | undefined>(collection[index] ?? {}, 'predicate')
      : predicate;
  if (!key) {
    throw new Error('No key predicate known');
  }
  return key;
}

/** A kept-alive element needs also what bindings have found later. */
function optionsAt(cache: _Cache, path: string, isKeptAlive?: boolean): QueryOptions {
  const options = _Helper.clone(_Helper.getQueryOptionsForPath(cache.mQueryOptions, path));
  if (isKeptAlive) {
    cache.addLateQueryOptions(options);
  }
  return options;
}

function readMessagesPath(cache: _Cache): string | undefined {
  const { fetchMetadata } = cache.oRequestor.getModelInterface();
  const path = fetchMetadata(`${cache.sMetaPath}/${MESSAGES_PATH}`);
  path.caught();
  return path.isFulfilled() ? path.getResult() : undefined;
}

function get(
  cache: _Cache,
  resourcePath: string,
  options: QueryOptions,
  groupLock: _GroupLock,
  onSubmit?: () => void,
): PromiseLike<ModelData> {
  cache.bSentRequest = true;
  return cache.oRequestor.send({
    method: 'GET',
    url: resourcePath + cache.buildQueryString(options),
    groupLock,
    onSubmit,
  });
}
