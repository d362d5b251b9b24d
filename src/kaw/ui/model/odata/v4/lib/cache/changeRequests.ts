/** Which changes of a cache have not been sent or answered yet, and how they are taken back. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import entityCreation from './entityCreation.ts';
import type { ChangeRequest, Entity, PendingRequests } from './types.ts';
import type { Update } from './updateEntity.ts';

const { IS_INACTIVE } = clientAnnotations;

export interface Change {
  /** Of the entity that is to change. */
  path: string;
  editUrl: string;
  groupLock: _GroupLock;
  /** Hands the request over to the requestor. */
  send(): PromiseLike<unknown>;
  /** Undoes the change on the client; also called by the requestor. */
  cancel(): void;
  isKeepAlive?: () => boolean;
}

const changeRequests = {
  addPending(cache: _Cache): void {
    cache.oPendingRequestsPromise ??= createPendingRequests();
    cache.oPendingRequestsPromise.$count += 1;
  },

  removePending(cache: _Cache): void {
    const pending = cache.oPendingRequestsPromise;
    if (pending) {
      pending.$count -= 1;
      if (pending.$count === 0) {
        cache.oPendingRequestsPromise = null;
        pending.$resolve();
      }
    }
  },

  hasPending(
    cache: _Cache,
    path: string,
    ignoresKeptAlive?: boolean,
    ignoresOwnCreates?: boolean,
  ): boolean {
    const isPending = ({ $isKeepAlive }: ChangeRequest) =>
      !ignoresKeptAlive || (!!$isKeepAlive && !$isKeepAlive());

    return (
      Object.entries(cache.mChangeRequests).some(
        ([entityPath, requests]) =>
          _Helper.hasPathPrefix(entityPath, path) && requests.some(isPending),
      ) ||
      Object.entries(cache.mPostRequests).some(
        ([collectionPath, entities]) =>
          _Helper.hasPathPrefix(collectionPath, path) &&
          !(ignoresOwnCreates && collectionPath === '') &&
          entities.some((entity) => entity[IS_INACTIVE] !== true),
      )
    );
  },

  /**
   * The entity has been deleted, so that no change can reach it or its parts. What was typed for an entity to which it
   * only refers, such as the customer of an order, still counts. The second path leads from the deleted entity to the
   * first one.
   */
  drop(cache: _Cache, path: string, pathFromDeleted = ''): void {
    const kept = new Set<string>();
    for (const patch of cache.patches) {
      const { entityPath } = patch.update;
      const below = _Helper.getRelativePath(entityPath, path);
      if (below !== undefined) {
        const isOther = isOfOther(patch.update, _Helper.buildPath(pathFromDeleted, below));
        patch.isPointless ||= !isOther;
        if (isOther) {
          kept.add(entityPath);
        }
      }
    }
    changeRequests.reset(cache, path, kept);
  },

  reset(cache: _Cache, path: string, kept?: ReadonlySet<string>): void {
    const { mChangeRequests, mPostRequests, oRequestor } = cache;

    for (const entityPath of Object.keys(mChangeRequests).reverse()) {
      if (_Helper.hasPathPrefix(entityPath, path) && !kept?.has(entityPath)) {
        for (const request of [...mChangeRequests[entityPath]].reverse()) {
          if (request.$withdraw) {
            request.$withdraw();
          } else {
            oRequestor.removeChangeRequest(request);
          }
        }
        delete mChangeRequests[entityPath];
      }
    }

    for (const [collectionPath, entities] of Object.entries(mPostRequests)) {
      if (path.startsWith('($uid=')) {
        resetOne(cache, collectionPath, entities, path);
      } else if (_Helper.hasPathPrefix(collectionPath, path)) {
        for (const entity of [...entities].reverse()) {
          resetCreation(cache, collectionPath, entity);
        }
      }
    }
  },

  /**
   * Sends a change of an entity. The answer to a PATCH in flight brings a new ETag, without which the
   * server would refuse the next change, so that waits. Others of its group don't: after a refusal the answer is that
   * of a read, which can need one of them.
   */
  send(cache: _Cache, change: Change): SyncPromise<ModelData> {
    const inFlight = cache.mEditUrl2PatchPromise[change.editUrl];
    if (!inFlight) {
      return whileListed(cache, change, change.send());
    }

    const { groupLock } = change;
    cache.oRequestor.letOthersGo(groupLock);
    const waiting: ChangeRequest = inFlight.then();
    waiting.$withdraw = () => {
      groupLock.cancel();
      change.cancel();
    };
    return whileListed(cache, change, waiting).then(() => changeRequests.send(cache, change));
  },
};
export default changeRequests;

/**
 * Whether the path from an entity leads to another one that outlasts it: by a reference to a single one, which is
 * changed at an address of its own.
 */
function isOfOther({ editUrl, part }: Update, path: string): boolean {
  const isReference = (segment: string) => !!segment && !/[(.]/.test(segment);
  return !part && !editUrl.includes('/') && path.split('/').some(isReference);
}

function createPendingRequests(): PendingRequests {
  let resolvePending = () => {};
  const promise = new SyncPromise<void>((resolve) => {
    resolvePending = resolve;
  });
  return Object.assign(promise, { $count: 0, $resolve: resolvePending });
}

/** Lists the request until it has ended, and answers how it ends. */
function whileListed(cache: _Cache, change: Change, request: ChangeRequest): SyncPromise<unknown> {
  const { path, isKeepAlive } = change;
  if (isKeepAlive) {
    request.$isKeepAlive = isKeepAlive;
  }
  (cache.mChangeRequests[path] ??= []).push(request);

  const remove = () => {
    const requests = cache.mChangeRequests[path]?.filter((other) => other !== request) ?? [];
    if (requests.length > 0) {
      cache.mChangeRequests[path] = requests;
    } else {
      delete cache.mChangeRequests[path];
    }
  };
  return SyncPromise.resolve(request).then(
    (response) => {
      remove();
      return response;
    },
    (error) => {
      remove();
      throw error;
    },
  );
}

/** An entity that is still inactive, though the user has changed it, gets its first data back. */
function resetOne(cache: _Cache, path: string, entities: Entity[], predicate: string): void {
  for (const entity of entities) {
    if (
      _Helper.getPrivateAnnotation(entity, 'transientPredicate') === predicate &&
      entity[IS_INACTIVE] === 1
    ) {
      _Helper.resetInactiveEntity(cache.mChangeListeners, path + predicate, entity);
    }
  }
}

function resetCreation(cache: _Cache, path: string, entity: Entity): void {
  const group = _Helper.getPrivateAnnotation(entity, 'transient');

  if (typeof group !== 'string') {
    return; // on its way, so it can't be taken back
  }
  if (group.startsWith('$inactive.')) {
    const predicate: string = _Helper.getPrivateAnnotation(entity, 'transientPredicate');
    _Helper.resetInactiveEntity(cache.mChangeListeners, path + predicate, entity);
  } else {
    entityCreation.withdraw(entity);
  }
}
