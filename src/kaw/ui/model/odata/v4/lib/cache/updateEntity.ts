/**
 * Changes a property of an entity and sends the change. The client shows the new value at once. An
 * entity that the server does not know yet takes the change along in its POST.
 */
import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _Cache } from '../_Cache.ts';
import { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { Creation } from './Creation.ts';
import { Patch } from './Patch.ts';
import transientCollections from './transientCollections.ts';
import type { Entity } from './types.ts';

export interface Update {
  /** Within the entity. */
  propertyPath: string;
  value: unknown;
  /** Hears of each failure, after which the change is sent again. Without it a failure undoes the change. */
  onError?: ((error: Error) => void) | null;
  editUrl: string;
  entityPath: string;
  /** Of the property that the value belongs together with, within the entity. */
  unitOrCurrencyPath?: string;
  isWithoutSideEffects?: boolean;
  onPatchSent?: () => void;
  isKeepAlive?: () => boolean;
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
        throw new Error(`Cannot update '${propertyPath}': '${entityPath}' does not exist`);
      }
      const marker = _Helper.getPrivateAnnotation(entity, 'transient');
      if (SyncPromise.isThenable(marker)) {
        // the POST has left without this change
        return marker.then(() => {
          const path = cache.withKeys(entityPath);
          const editUrl = _Helper.buildPath(cache.sResourcePath, path);
          return updateEntity(cache, groupLock, { ...update, editUrl, entityPath: path });
        });
      }
      if (marker) {
        groupLock.unlock();
        updateCreation(cache, entity, update);
        return undefined;
      }
      return new Patch(cache, groupLock, entity, update).send();
    });
}
export default updateEntity;

/** The change also gets a creation going that waited for it. */
function updateCreation(cache: _Cache, entity: Entity, update: Update): void {
  const { entityPath, propertyPath, value } = update;
  const change = _Helper.makeUpdateData(propertyPath.split('/'), value);
  const topEntity: Entity = cache.getValue(transientCollections.getTopPath(entityPath));

  _Helper.updateAll(cache.mChangeListeners, entityPath, entity, change);
  _Helper.merge(_Helper.getPrivateAnnotation(entity, 'postBody'), change);
  _Helper.getPrivateAnnotation<Creation>(topEntity, 'creation').goOn();
}
