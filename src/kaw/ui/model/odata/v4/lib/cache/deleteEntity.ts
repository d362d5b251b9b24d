/** Deletes entities: they leave the cache at once, and come back if the server refuses. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { RequestError } from '../helper/errors.ts';
import changeRequests from './changeRequests.ts';
import dataPath from './dataPath.ts';
import entityCreation from './entityCreation.ts';
import isGone from './isGone.ts';
import nextLinks from './nextLinks.ts';
import type { Entity, EntityList } from './types.ts';

/**
 * Hears where an entity left (-1) or came back (+1); without index it was not in the list. With a node so many rows
 * leave that were shown below it.
 */
export type DeletionCallback = (
  index: number | undefined,
  offset: 1 | -1,
  countBelow?: number,
) => void;

/**
 * What requestDeletion needs, whether the entity is a row of a collection or stands alone.
 * `restore` takes back just the effects on the client, and requestDeletion calls it once at most.
 */
interface Deleted {
  groupLock: _GroupLock;
  editUrl: string;
  path: string;
  /** Absent if nobody has read it. */
  entity: Entity | undefined;
  /**
   * Goes before `entity` as the source of the If-Match header.
   */
  etagEntity?: Entity | null;
  restore(): void;
  /** Gets the number of the batch. */
  onSaved?(sending: number): void;
}

const { GONE, IS_DELETED } = clientAnnotations;

/**
 * A row is taken from its list before the request is sent, while an entity outside a collection
 * stays until the server has agreed. Rows that need no request are dropped on the client.
 */
function deleteEntity(
  cache: _Cache,
  groupLock: _GroupLock | null,
  editUrl: string | undefined,
  path: string,
  etagEntity?: Entity | null,
  callback?: DeletionCallback,
): SyncPromise<void> {
  cache.checkSharedRequest();
  cache.recoverElement(path.split('/', 1)[0]!);
  const segments = dataPath.toSegments(path);
  // "Items('1')" gives the key "('1')" and the owner path "Items". An empty path has no key and
  // thus no owner, which means the cache's own root entity.
  const key = segments.pop();
  const ownerPath = _Helper.buildPath(...segments);
  const owner: Entity | EntityList | undefined = key && cache.getValue(ownerPath);

  if (key && Array.isArray(owner)) {
    const { $byPredicate = {} }: EntityList = owner;
    const isUnread = !!groupLock && key.startsWith('(') && !$byPredicate[key];
    const reading = isUnread ? nextLinks.readRow(cache, path, groupLock) : undefined;
    if (reading) {
      // Starts over with the lock that the reading hands on, as the row's place can be looked up
      // only now.
      return reading.then((laterLock) =>
        deleteEntity(cache, laterLock, editUrl, path, etagEntity, callback),
      );
    }
    const place = findPlace(owner, ownerPath, key);
    // Without a group lock, or for a row still marked transient, no request is made.
    if (groupLock && !_Helper.hasPrivateAnnotation(place.element, 'transient')) {
      return deleteElement(cache, place, groupLock, editUrl!, etagEntity, callback);
    }
    // No request will use this lock, so it is released here.
    groupLock?.unlock();
    return dropElement(cache, place, callback);
  }

  const entity: Entity | undefined = cache.getValue(path);
  // Nothing has been removed at this point, so there is no data to put back, and only the callback
  // is told.
  const restore = () => callback?.(undefined, 1);
  return requestDeletion(cache, {
    groupLock: groupLock!,
    editUrl: editUrl!,
    path,
    entity,
    etagEntity,
    restore,
  }).then(() => {
    changeRequests.drop(cache, path);
    if (key?.startsWith('(')) {
      // its list is being read again, and hears of the deletion then
    } else if (path) {
      cache.removeEntity(path);
    } else if (entity) {
      entity[GONE] = true;
    }
  });
}
export default deleteEntity;

// elements of collections

interface Place {
  collection: EntityList;
  collectionPath: string;
  element: Entity;
  /** Absent for a kept-alive element that is not in the list. */
  index: number | undefined;
  predicate: string;
}

/**
 * The key is a predicate such as "('1')" or an index such as "3". A kept-alive element is found by
 * predicate though indexOf gives -1, which becomes undefined.
 */
function findPlace(collection: EntityList, collectionPath: string, key: string): Place {
  const isPredicate = key.startsWith('(');
  const element: Entity = isPredicate ? collection.$byPredicate![key] : collection[Number(key)];
  const index = collection.indexOf(element);
  // A created entity that has no key predicate yet is known by its transient one.
  const predicate: string =
    _Helper.getPrivateAnnotation(element, 'predicate') ??
    _Helper.getPrivateAnnotation(element, 'transientPredicate');
  return { collection, collectionPath, element, index: index < 0 ? undefined : index, predicate };
}

/** What the server does not know, or need not know of, is forgotten without a request. */
function dropElement(cache: _Cache, place: Place, callback?: DeletionCallback): SyncPromise<void> {
  const { collection, collectionPath, element, index, predicate } = place;
  const marker = _Helper.getPrivateAnnotation(element, 'transient');

  // A string names the group in which the creation still waits and can be withdrawn. Any other
  // truthy marker means that it is on its way.
  if (marker && typeof marker !== 'string') {
    throw new Error("No 'delete' allowed while waiting for server response");
  }
  if (Array.isArray(collection.$postBodyCollection)) {
    collection.$postBodyCollection.splice(index!, 1);
  }
  cache.removeElement(index, predicate, collection, collectionPath);
  callback?.(index, -1);
  entityCreation.withdraw(element);
  return SyncPromise.resolve();
}

function deleteElement(
  cache: _Cache,
  place: Place,
  groupLock: _GroupLock,
  editUrl: string,
  etagEntity?: Entity | null,
  callback?: DeletionCallback,
): SyncPromise<void> {
  const { collection, collectionPath, element, index, predicate } = place;
  const isCreated = _Helper.hasPrivateAnnotation(element, 'transientPredicate');
  // Records the row's index before it leaves the list. With rows ('1'), ('2') and ('3'), deleting
  // ('2') records 1 and calls back with (1, -1); if refused with the index unchanged, the row
  // returns at 1 and the callback gets (1, 1).
  const deletion = cache.addDeleted(collection, index, predicate, groupLock, isCreated);
  const deletions = collection.$deleted!;
  const path = _Helper.buildPath(collectionPath, predicate);

  element[IS_DELETED] = true;
  cache.removeElement(index, predicate, collection, collectionPath);
  callback?.(index, -1);

  const restore = () => {
    // it may have been read again since
    const latest: Entity = collection.$byPredicate?.[predicate] ?? element;
    delete latest[IS_DELETED];
    if (deletion.index !== undefined) {
      // Looked up while the deletion is still listed, so the splice has to come after
      // restoreElement.
      const position = deletions.indexOf(deletion);
      cache.restoreElement(deletion.index, latest, position, collection, collectionPath);
    }
    deletions.splice(deletions.indexOf(deletion), 1);
    callback?.(deletion.index, 1);
  };
  return requestDeletion(cache, {
    groupLock,
    editUrl,
    path,
    entity: element,
    etagEntity,
    restore,
    onSaved: (sending) => cache.noteSavedRow(collectionPath, sending),
  }).then(() => {
    deletions.splice(deletions.indexOf(deletion), 1);
    changeRequests.drop(cache, path);
    cache.forgetDeleted(collection, predicate);
    // Reports an empty set of messages for the path of the deleted row.
    cache.oRequestor
      .getModelInterface()
      .reportStateMessages(cache.sOriginalResourcePath, {}, [path]);
  });
}

// requests

function requestDeletion(cache: _Cache, deleted: Deleted): SyncPromise<void> {
  const { groupLock, editUrl, path, entity, etagEntity } = deleted;
  // Set once the deletion has succeeded or been undone. Both a cancellation and a failed answer
  // can call restore, and a second call must not insert the row twice.
  let isOver = false;
  // A request cancelled before it was submitted was never counted as pending, so `land` must not
  // count it down.
  let isSent = false;
  let sending = 0;

  const restore = () => {
    if (!isOver) {
      isOver = true;
      deleted.restore();
    }
  };
  const land = () => {
    if (isSent) {
      cache.removePendingRequest();
    }
  };
  // The custom query belongs to the request alone. Waiting for a PATCH in flight goes by the plain
  // edit URL.
  const url = editUrl + cache.getCustomQuery();
  const send = () =>
    cache.oRequestor.send({
      method: 'DELETE',
      url,
      groupLock,
      headers: { 'If-Match': etagEntity ?? entity },
      onSubmit: () => {
        isSent = true;
        // Taken at submission, since the counter may have moved on by the time the answer comes.
        sending = cache.oRequestor.iSendings;
        cache.addPendingRequest();
      },
      onCancel: restore,
      resourcePath: _Helper.buildPath(cache.sOriginalResourcePath, path),
    });

  // `send` is a function because changeRequests may first wait for a PATCH of the same entity, and
  // the request must be built after that. `cancel` serves a deletion withdrawn during this wait.
  const change = { path, editUrl, groupLock, send, cancel: restore };
  const answered = changeRequests.send(cache, change).then(
    () => {
      // The sending is noted before the request stops counting as pending.
      deleted.onSaved?.(sending);
      land();
    },
    (error: RequestError) => {
      land();
      // A failure may still mean that the entity no longer exists. Then the deletion counts as
      // done; otherwise the entity is restored and the caller gets the error.
      return isGone.afterDeletion(cache.oRequestor, error, url).then((gone) => {
        if (!gone) {
          restore();
          throw error;
        }
      });
    },
  );
  return cache.oRequestor.deletions.untilKeyIsTaken(editUrl, answered).then(() => {
    // From here on a late cancellation can't bring the entity back.
    isOver = true;
  });
}
