/** Reads again what an operation or a change may have changed on the server. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _Cache, ReadStart } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { KeyCheck } from '../helper/values.ts';
import type { QueryOptions } from '../queryOptions.ts';
import type { ListCache } from './ListCache.ts';
import type { Entity } from './types.ts';

export interface SideEffects {
  /** The properties that the answer has, of those that may have changed. */
  paths: string[];
  queryOptions: QueryOptions;
  /** Once they are being read. */
  start?: ReadStart;
}

const sideEffects = {
  /** Only the given rows stay in the list, unless these are some that are read once more. */
  request(
    cache: ListCache,
    groupLock: _GroupLock,
    changedPaths: string[],
    predicates: string[],
    isSingle?: boolean,
    withMessages?: boolean,
    rowsAgain?: Entity[],
  ): SyncPromise<void> {
    cache.checkSharedRequest();
    const affected = sideEffects.findAffected(cache, groupLock, changedPaths, withMessages);
    if (!affected) {
      return SyncPromise.resolve();
    }

    const { paths, queryOptions } = affected;
    cache.beforeRequestSideEffects?.(queryOptions);
    delete queryOptions.$count;
    delete queryOptions.$orderby;
    delete queryOptions.$search;

    let elements: Entity[] = [];
    if (isSingle) {
      delete queryOptions.$filter;
      // a change can wait there though a closed node hides it
      cache.recoverElement(predicates[0]!);
    } else {
      elements = rowsAgain ?? cache.keepOnlyGivenElements(predicates);
      if (elements.length === 0) {
        return SyncPromise.resolve();
      }
      selectElements(cache, queryOptions, elements);
    }

    const resourcePath = cache.sResourcePath + (isSingle ? predicates[0] : '');
    const updateElements = (rows: [predicate: string, row: Entity][]) => {
      const outdated: typeof rows = [];
      const wanted = new Set(paths);
      for (const [predicate, row] of rows.filter(([key]) => !cache.isSuperseded(key, affected))) {
        const known = cache.aElements.$byPredicate![predicate];
        const missing = sideEffects.findMissing(cache, known, row, affected);
        if (missing.length > 0 || cache.isOutdated(affected.start!, predicate)) {
          outdated.push([predicate, row]);
          for (const path of missing) {
            wanted.add(path);
          }
        } else {
          cache.noteRead(predicate, known?.['@odata.etag'], row, affected);
          updateElement(cache, predicate, row, paths);
        }
      }
      if (outdated.length === 0) {
        return undefined;
      }
      // all at once, since an action can have changed the whole list
      return sideEffects.request(
        cache,
        cache.oRequestor.getUnlockedAutoCopy(groupLock),
        [...wanted],
        outdated.map(([predicate]) => predicate),
        isSingle,
        withMessages,
        outdated.map(([, row]) => row),
      );
    };
    return SyncPromise.all([
      sideEffects.readAgain(cache, groupLock, resourcePath, affected),
      cache.fetchTypes(),
    ]).then(([response, types]) => {
      if (!response) {
        return undefined;
      }
      if (isSingle) {
        cache.visitResponse(response, types, undefined, predicates[0], undefined, true);
        return updateElements([[predicates[0], response]]);
      }

      const rows: Entity[] = response.value;
      if (rows.length !== elements.length) {
        const message = `Expected ${elements.length} row(s), but instead saw ${rows.length}`;
        throw Object.assign(new Error(message), { lacksRows: rows.length < elements.length });
      }
      // the rows come in any order, so their positions mean nothing
      cache.visitResponse(response, types, undefined, undefined, Number.NaN, true);
      return updateElements(
        rows.map((row) => [_Helper.getPrivateAnnotation(row, 'predicate'), row]),
      );
    });
  },

  /** Nothing when the cache has none of the properties. */
  findAffected(
    cache: _Cache,
    groupLock: _GroupLock,
    changedPaths: string[],
    withMessages?: boolean,
  ): SideEffects | undefined {
    const optionsFor = (paths: string[]) =>
      _Helper.intersectQueryOptions(
        { ...cache.mQueryOptions, ...cache.mLateQueryOptions },
        paths,
        cache.oRequestor.getModelInterface().fetchMetadata,
        cache.sMetaPath,
        '',
        withMessages,
      );
    if (!optionsFor(changedPaths)) {
      return undefined;
    }

    const wanted = [...new Set([...changedPaths, ...findWaiting(cache, groupLock)])];
    const queryOptions = optionsFor(wanted)!;
    // a property that is not read must not look as if it had no data
    const { $select = [], $expand = {} } = queryOptions;
    const read = [...$select, ...Object.keys($expand)];
    const paths = wanted.filter(
      (path) =>
        path.includes('*') ||
        read.some(
          (other) => _Helper.hasPathPrefix(other, path) || _Helper.hasPathPrefix(path, other),
        ),
    );
    return { paths, queryOptions };
  },

  /**
   * Nothing when the requestor has merged the request into another, which then updates the cache for the
   * paths of both.
   */
  readAgain(
    cache: _Cache,
    groupLock: _GroupLock,
    resourcePath: string,
    affected: SideEffects,
  ): SyncPromise<ModelData> {
    const { paths } = affected;
    const { ownedValue } = cache;
    const queryOptions = ownedValue?.toOwnersOptions(affected.queryOptions);
    const { $expand, $select, ...options } = queryOptions ?? affected.queryOptions;
    const metaPath = ownedValue?.metaPath ?? cache.sMetaPath;
    let isMerged = false;

    const mergeRequests = (otherPaths?: string[]) => {
      if (otherPaths) {
        paths.push(...otherPaths);
        return undefined;
      }
      isMerged = true;
      return paths;
    };
    const request = cache.oRequestor.send({
      method: 'GET',
      url:
        (ownedValue?.ownerPath ?? resourcePath) +
        cache.oRequestor.buildQueryString(metaPath, options, false, true),
      groupLock,
      onSubmit: () => {
        affected.start = cache.beginRead();
      },
      metaPath,
      queryOptions: { ...($expand && { $expand }), ...($select && { $select }) },
      owner: cache,
      mergeRequests,
    });
    return SyncPromise.resolve(request).then((response) => {
      if (isMerged) {
        return undefined;
      }
      return ownedValue ? ownedValue.take(response) : response;
    });
  },

  /**
   * What has to be read, too, where the answer has another state than the one that is known. Others may have changed the
   * rest, such as the customer, and the next change or action here would go out with the new state though its user has
   * not seen that.
   */
  findMissing(
    cache: _Cache,
    known: Entity | undefined,
    answer: Entity | null,
    { paths, queryOptions: { $expand = {} } }: SideEffects,
  ): string[] {
    const [former, latest] = [known?.['@odata.etag'], answer?.['@odata.etag']];
    const hasNewState = !!former && !!latest && former !== latest;
    const wanted = hasNewState ? ['*', ...sideEffects.findLeads(cache)] : [];
    return wanted.filter((path) => !paths.includes(path) && !(path in $expand));
  },

  /** The entities that come with one of the cache. Lists within it have rows of their own, which keep their state. */
  findLeads(
    { mLateQueryOptions, mQueryOptions, oRequestor, sMetaPath }: _Cache,
    entityPath = '',
  ): string[] {
    const options: QueryOptions = { ...mQueryOptions, ...mLateQueryOptions };
    const { $expand = {} } = _Helper.getQueryOptionsForPath(options, entityPath);
    const metaPath = _Helper.buildPath(sMetaPath, _Helper.getMetaPath(entityPath));
    const { fetchMetadata } = oRequestor.getModelInterface();
    return Object.keys($expand).filter((path) => {
      const property = fetchMetadata(`${metaPath}/${path}`);
      return property.isFulfilled() && !property.getResult()?.$isCollection;
    });
  },

  /** Only an entity whose place may lead to another now may have another key. */
  keyCheckFor(path: string, changedPaths: string[]): KeyCheck {
    return (entityPath) => {
      const relativePath = _Helper.getRelativePath(entityPath, path) ?? '';
      return !changedPaths.some((changed) => _Helper.hasPathPrefix(relativePath, changed));
    };
  },
};
export default sideEffects;

/**
 * The properties that wait to be saved with another group. The answer brings the new state of their entity, and so has to
 * tell whether others have changed them too.
 */
function findWaiting(cache: _Cache, groupLock: _GroupLock): string[] {
  const groupId = groupLock.getGroupId();
  return cache.patches
    .filter(
      ({ update, groupLock: { sGroupId } }) =>
        sGroupId !== groupId && !_Helper.getMetaPath(update.entityPath),
    )
    .map(({ update }) => update.propertyPath);
}

function selectElements(cache: ListCache, queryOptions: QueryOptions, elements: Entity[]): void {
  const type = cache.getTypes()[cache.sMetaPath];
  queryOptions.$filter = elements
    .map((element) => _Helper.toKeyFilter(_Helper.getPrivateAnnotation(element, 'predicate'), type))
    .sort()
    .join(' or ');
  if (elements.length > 1) {
    queryOptions.$top = elements.length;
  }
  _Helper.selectKeyProperties(queryOptions, type);
}

function updateElement(cache: ListCache, predicate: string, data: Entity, paths: string[]): void {
  const element = cache.aElements.$byPredicate![predicate];
  if (!element) {
    // it has left the list meanwhile
    return;
  }
  cache.beforeUpdateSelected?.(predicate, data);
  _Helper.updateSelected(
    cache.mChangeListeners,
    predicate,
    element,
    data,
    paths,
    sideEffects.keyCheckFor(predicate, paths),
  );
}
