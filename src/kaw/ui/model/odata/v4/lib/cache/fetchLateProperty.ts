/**
 * Reads a property that was not asked for when the entity was read. All who ask for the same share one
 * request, which the requestor merges with those for other properties of the entity.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { QueryOptions, TypeMap } from '../queryOptions.ts';
import entityCreation from './entityCreation.ts';
import type { Entity } from './types.ts';

/** Others have changed the entity since it was read. */
export interface OutdatedError extends Error {
  outdated: { cache: _Cache; entity: Entity; entityPath: string };
}

/** False when the property can't be requested, true when there is nothing to request. */
function fetchLateProperty(
  cache: _Cache,
  groupLock: _GroupLock,
  entity: Entity,
  entityPath: string,
  requestedPath: string,
): boolean | SyncPromise<void> {
  const { mLateQueryOptions, mQueryOptions, oRequestor } = cache;
  if (!mLateQueryOptions && !mQueryOptions.$select) {
    return false;
  }

  const types = cache.fetchTypes();
  if (types.isPending()) {
    return types.then(() => {
      const late = fetchLateProperty(cache, groupLock, entity, entityPath, requestedPath);
      return typeof late === 'object' ? late : undefined;
    });
  }

  const [path, annotation] = requestedPath.split(/\/?(?=@)/, 2);
  if (!path || annotation?.startsWith(clientAnnotations.PREFIX)) {
    return true;
  }

  // services refuse a single entity that is counted or sorted, as the list that it comes from is
  const { $select, $expand } = _Helper.getQueryOptionsForPath(
    mLateQueryOptions ?? mQueryOptions,
    entityPath,
  );
  const selectable = { ...($select && { $select }), ...($expand && { $expand }) };
  const metaPath = _Helper.buildPath(cache.sMetaPath, _Helper.getMetaPath(entityPath));
  const queryOptions = _Helper.intersectQueryOptions(
    selectable,
    [path],
    oRequestor.getModelInterface().fetchMetadata,
    metaPath,
  );
  if (!queryOptions) {
    return false;
  }

  const resourcePath = _Helper.buildPath(cache.sResourcePath, entityPath);
  const key = resourcePath + oRequestor.buildQueryString(metaPath, queryOptions, false, true);
  const late: LateRequest = {
    cache,
    entity,
    entityPath,
    metaPath,
    resourcePath,
    queryOptions,
    updatedPaths: [path, ...keysBelow(cache, types.getResult(), metaPath, queryOptions)],
  };

  const running = cache.mPropertyRequestByPath[key];
  if (running) {
    return running.then((response) => takeAnswer(late, key, response));
  }
  return request(late, key, groupLock, types.getResult());
}
export default fetchLateProperty;

interface LateRequest {
  cache: _Cache;
  entity: Entity;
  entityPath: string;
  metaPath: string;
  resourcePath: string;
  queryOptions: QueryOptions;
  /** What the entity takes from the answer. */
  updatedPaths: string[];
}

/** The keys of what lies between the entity and the property. */
function keysBelow(
  cache: _Cache,
  types: TypeMap,
  entityMetaPath: string,
  queryOptions: QueryOptions,
): string[] {
  const keys: string[] = [];
  let metaPath = entityMetaPath;
  let prefix = '';
  let level: QueryOptions | undefined = queryOptions;

  while (level?.$expand) {
    const [path, nested]: [string, QueryOptions] = Object.entries(level.$expand)[0];
    metaPath = `${metaPath}/${path}`;
    prefix = _Helper.buildPath(prefix, path);
    const type = types[metaPath] ?? cache.oRequestor.fetchType(types, metaPath).getResult();
    for (const keyPath of _Helper.getKeyPaths(type)) {
      keys.push(`${prefix}/${keyPath}`);
    }
    level = nested;
  }
  return keys;
}

function request(
  late: LateRequest,
  key: string,
  groupLock: _GroupLock,
  types: TypeMap,
): SyncPromise<void> {
  const { cache, entity, entityPath, metaPath, resourcePath, queryOptions } = late;
  const { oRequestor, mPropertyRequestByPath } = cache;
  const ownedValue = entityPath ? undefined : cache.ownedValue;
  const source = ownedValue
    ? { path: ownedValue.ownerPath, metaPath: ownedValue.metaPath }
    : { path: resourcePath, metaPath };
  const model = oRequestor.getModelInterface();
  let isSent = false;

  const response = SyncPromise.resolve(
    oRequestor.send({
      method: 'GET',
      url: source.path + oRequestor.buildQueryString(source.metaPath, cache.mQueryOptions, true),
      groupLock: lockFor(cache, entity, groupLock),
      onSubmit: () => {
        isSent = true;
        model.fireDataRequested(`/${resourcePath}`);
      },
      metaPath: source.metaPath,
      queryOptions: ownedValue?.toOwnersOptions(queryOptions) ?? queryOptions,
      owner: cache,
    }),
  ).then((response: Entity) => {
    const answer = ownedValue ? ownedValue.take(response) : response;
    cache.visitResponse(answer, types, metaPath, entityPath);
    return answer;
  });
  mPropertyRequestByPath[key] = response;

  const received = (error?: Error) => {
    if (isSent) {
      model.fireDataReceived(error, `/${resourcePath}`);
    }
  };
  return response
    .then((answer) => takeAnswer(late, key, answer))
    .finally(() => {
      delete mPropertyRequestByPath[key];
    })
    .then(
      () => received(),
      (error) => {
        received(error);
        throw error;
      },
    );
}

/** A kept-alive entity that no list has read yet may have a group of its own. */
function lockFor(cache: _Cache, entity: Entity, groupLock: _GroupLock): _GroupLock {
  const groupId = _Helper.getPrivateAnnotation<string | undefined>(entity, 'groupId');
  return groupId && groupLock !== _GroupLock.$cached
    ? cache.oRequestor.lockGroup(groupId, cache)
    : groupLock.getUnlockedCopy();
}

/** The property has to belong to the entity as the cache knows it. */
function takeAnswer(late: LateRequest, key: string, answer: Entity): void {
  const { cache, entity, entityPath, updatedPaths } = late;
  const old = _Helper.getPrivateAnnotation(entity, 'predicate');
  const predicate = _Helper.getPrivateAnnotation(answer, 'predicate');
  const etag = entity['@odata.etag'];

  if (old && predicate && old !== predicate) {
    throw new Error(`GET ${key}: Key predicate changed from ${old} to ${predicate}`);
  }
  if (etag && etag !== answer['@odata.etag']) {
    const error: OutdatedError = Object.assign(new Error(`GET ${key}: ETag changed`), {
      outdated: { cache, entity, entityPath },
    });
    throw error;
  }
  _Helper.updateSelected(cache.mChangeListeners, entityPath, entity, answer, updatedPaths);
  entityCreation.addAwaited(cache);
}
