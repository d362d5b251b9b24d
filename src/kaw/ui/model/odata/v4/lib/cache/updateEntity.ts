/**
 * Changes a property of an entity and sends the change. The client shows the new value at once. An
 * entity that the server does not know yet takes the change along in its POST.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { Creation } from './Creation.ts';
import fetchEditUrl from './fetchEditUrl.ts';
import nextLinks from './nextLinks.ts';
import { type OldValue, Patch } from './Patch.ts';
import transientCollections from './transientCollections.ts';
import type { Entity } from './types.ts';

/** The cache has a complex value of an entity alone. The server still changes the entity. */
export interface EntityPart {
  path: string;
  /** As the cache above has it, if the value belongs to one. */
  getEntity(): Entity | undefined;
}

export interface Update {
  /** Within the entity, or within the part of it that the cache has. */
  propertyPath: string;
  /** From the entity on, and with the derived types whose properties the path names. */
  fullPath: string;
  part?: EntityPart;
  value: unknown;
  /**
   * Hears of each failure, after which the change is sent again. Without it a failure undoes the change. After a conflict
   * it answers a promise of the entity that is being read again, and that is all where the conflict is the user's own doing.
   */
  onError?: ((error: Error, isOwnConflict?: boolean) => unknown) | null;
  editUrl: string;
  entityPath: string;
  /** Of the property that the value belongs together with, from the record that has both. */
  unitOrCurrencyPath?: string;
  isWithoutSideEffects?: boolean;
  onPatchSent?: () => void;
  isKeepAlive?: () => boolean;
  /** What the value has replaced, if it is in view already. */
  old?: OldValue;
  /** Gets the promise of an entity that begins to exist with this change. */
  setCreated?: ((promise: SyncPromise<unknown>) => void) | null;
}

function updateEntity(cache: _Cache, groupLock: _GroupLock, update: Update): SyncPromise<void> {
  const { entityPath, propertyPath } = update;
  cache.checkSharedRequest();
  cache.recoverElement(entityPath.split('/', 1)[0]!);

  return cache
    .fetchValue(_GroupLock.$cached, entityPath, undefined, undefined, true)
    .then((entity: Entity | null | undefined) => {
      if (!entity) {
        const reading = nextLinks.readRow(cache, entityPath, groupLock);
        if (!reading) {
          throw new Error(`Cannot update '${propertyPath}': '${entityPath}' does not exist`);
        }
        return reading.then((laterLock) => updateEntity(cache, laterLock, update));
      }
      const marker = _Helper.getPrivateAnnotation(entity, 'transient');
      if (SyncPromise.isThenable(marker)) {
        // the POST has left without this change, which is in view meanwhile
        const old = update.old ?? Patch.show(cache, entity, update);
        const laterLock = lockMeanwhile(cache, groupLock);
        return marker.then(() => {
          const path = cache.withKeys(entityPath);
          // later changes have to find those that are under way
          return fetchEditUrl(cache, path).then((editUrl) =>
            updateEntity(cache, laterLock, { ...update, old, editUrl, entityPath: path }),
          );
        });
      }
      if (marker) {
        updateCreation(cache, entity, update);
        // a save that has waited for the change leaves within this call
        groupLock.unlock();
        return undefined;
      }
      return Patch.undo(cache, groupLock, update)
        ? undefined
        : new Patch(cache, groupLock, entity, update).send();
    });
}
export default updateEntity;

/** A save that begins meanwhile waits and takes the change along. What goes out by itself keeps nobody waiting. */
function lockMeanwhile(cache: _Cache, groupLock: _GroupLock): _GroupLock {
  if (cache.oRequestor.getGroupSubmitMode(groupLock.getGroupId()) === 'API') {
    return groupLock;
  }
  groupLock.unlock();
  return groupLock.getUnlockedCopy();
}

/** The change also gets a creation going that waited for it. */
function updateCreation(cache: _Cache, entity: Entity, update: Update): void {
  const { entityPath, propertyPath, fullPath, value } = update;
  const change = _Helper.makeUpdateData(propertyPath.split('/'), value);
  const topEntity: Entity = cache.getValue(transientCollections.getTopPath(entityPath));

  _Helper.updateAll(cache.mChangeListeners, entityPath, entity, change);
  _Helper.merge(
    _Helper.getPrivateAnnotation(entity, 'postBody'),
    _Helper.makeUpdateData(fullPath.split('/'), value),
  );
  _Helper.getPrivateAnnotation<Creation>(topEntity, 'creation').goOn();
}
