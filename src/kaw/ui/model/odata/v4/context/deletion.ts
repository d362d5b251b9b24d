/** Deletes the entity of a context. It leaves its list at once, and comes back if the server refuses. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import nodes from '../lib/aggregation/nodes.ts';
import changeRequests from '../lib/cache/changeRequests.ts';
import type { DeletionCallback } from '../lib/cache/deleteEntity.ts';
import entityCreation from '../lib/cache/entityCreation.ts';
import type { Entity } from '../lib/cache/types.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';
import isNotFound from '../lib/isNotFound.ts';
import deleteEntity from '../model/deleteEntity.ts';
import sameEntity from '../model/sameEntity.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';
import readingAgain from './readingAgain.ts';
import savedPart from './savedPart.ts';

const deletion = {
  delete(
    context: Context,
    givenGroupId: string | null | undefined,
    doNotRequestCount = false,
  ): Promise<void> {
    if (context.isDeleted()) {
      throw new Error(`Must not delete twice: ${context}`);
    }
    const binding = context.getLiveBinding();
    const { mParameters: parameters } = binding;
    if (_Helper.isDataAggregation(parameters)) {
      throw new Error(`Cannot delete ${context} when using data aggregation`);
    }
    binding.checkSuspended();
    const waiting = context.getList()?.whenBack(context);
    if (waiting) {
      return Promise.resolve(
        waiting.then(() => deletion.delete(context, givenGroupId, doNotRequestCount)),
      );
    }

    const savedRow = savedPart.findMeanwhile(context);
    if (savedRow) {
      const isHeld = readsElsewhere(context, givenGroupId);
      return deleteAfter(context, savedRow, givenGroupId, isHeld, () => savedRow.getResult());
    }

    const isTransient = !!context.isTransient();
    const isOutside = context.iIndex === undefined;
    if (isTransient ? !context.getList() : givenGroupId === null && !isForgettable(context)) {
      throw new Error(`Cannot delete ${context}`);
    }
    if (isTransient && isOutside) {
      return Promise.resolve();
    }
    if (isTransient && withdrawAwaited(context)) {
      return Promise.resolve();
    }
    const saving = isTransient ? getSaving(context) : undefined;
    if (saving) {
      const { oSyncCreatePromise: creation } = context;
      const saved = saving.then((isSaved): unknown => (isSaved ? creation : undefined));
      return deleteAfter(context, saved, givenGroupId);
    }
    if (isTransient && context.oNewEntity && !context.getValue()) {
      entityCreation.withdraw(context.oNewEntity);
      return Promise.resolve();
    }
    const reading =
      isTransient || givenGroupId === null
        ? undefined
        : (readState(context) ?? afterPartsAreSaved(context, givenGroupId));
    if (reading) {
      return deleteAfterReading(context, reading, givenGroupId!);
    }
    const groupId = isTransient ? null : givenGroupId;
    if (parameters?.$$aggregation) {
      checkInHierarchy(context, groupId);
    }

    if (groupId === null) {
      return end(start(context, null, undefined, true), null);
    }
    _Helper.checkGroupId(groupId, false, true);
    const groupLock = binding.lockGroup(groupId, true, true);
    return end(
      context
        .fetchCanonicalPath()
        .then((path) => start(context, groupLock, path.slice(1), doNotRequestCount)),
      groupLock,
    );
  },

  doDelete(
    context: Context,
    groupLock: _GroupLock | null,
    editUrl: string | undefined,
    path: string,
    etagEntity: Entity | null | undefined,
    binding: AnyBinding,
    callback: DeletionCallback,
  ): SyncPromise<void> {
    const { oModel: model } = context;
    const isWaiting = !!groupLock && model.isApiGroup(groupLock.getGroupId());
    const dependents = isWaiting ? model.getDependentBindings(context) : [];
    const contextPath = context.getPath();
    const node: Entity | undefined = context.getValue();
    const isParent = !!node && clientAnnotations.IS_EXPANDED in node;
    const canonicalPath = context.fetchCanonicalPath();
    canonicalPath.caught();

    const deletion = `DELETE ${contextPath}`;
    const result = binding.deleteFromCache(groupLock, editUrl, path, etagEntity, callback).then(
      () => {
        model.messages.forgetFailureOf(deletion);
        // what was read below the entity has gone with it, and what was typed there could never be saved
        for (const each of model.getAllBindings()) {
          for (const [, cache] of each.getCachesBelow(contextPath.slice(1))) {
            const path = _Helper.getRelativePath(cache.$deepResourcePath!, contextPath.slice(1));
            changeRequests.drop(cache, '', path);
          }
          each.removeCachesAndMessages(contextPath.slice(1), true);
        }
        if (editUrl) {
          sameEntity.forget(model, `/${editUrl}`);
        }
        if (isParent && canonicalPath.isFulfilled()) {
          const [collection, below] = listBelow(canonicalPath.getResult(), node!);
          sameEntity.forgetAll(model, below);
          sameEntity.forgetGone(model, collection);
        }
      },
      (error) => {
        const message = `Failed to delete ${contextPath}`;
        model.messages.reportFailureOf(deletion, message, COMPONENT, error);
        if (context.oModel) {
          const isLeftAlone = (each: AnyBinding) =>
            each.lostContext === context && !each.bIsBeingDestroyed;
          for (const dependent of dependents.filter(isLeftAlone)) {
            dependent.setContext(context);
          }
          context.checkUpdate();
          readingAgain.afterConflict(context, error);
        }
        throw error;
      },
    );
    context.oDeletePromise = result;
    for (const dependent of dependents) {
      dependent.setContext(undefined);
      dependent.lostContext = context;
    }
    return result;
  },
};
export default deletion;

const COMPONENT = 'kaw.ui.model.odata.v4.Context';

/** The collection of a tree, and the entities that are known below the node, which is closed or has just been deleted. */
function listBelow(canonicalPath: string, node: Entity): [collection: string, below: string[]] {
  const collection = canonicalPath.slice(0, _Helper.getPredicateIndex(canonicalPath));
  const predicates = nodes.listHidden([node]).map(nodes.getPredicate).filter(Boolean);
  return [collection, predicates.map((predicate) => collection + predicate)];
}

/** Without a request only what is kept here although its list does not show it. */
function isForgettable(context: Context): boolean {
  return context.iIndex === undefined && context.isKeepAlive();
}

function checkInHierarchy(context: Context, groupId: string | null | undefined): void {
  if (context.iIndex === undefined) {
    throw new Error(`Unsupported kept-alive context: ${context}`);
  }
  const group = groupId ?? context.getUpdateGroupId();
  if (groupId !== null && context.oModel.isApiGroup(group)) {
    throw new Error(`Unsupported group ID: ${group}`);
  }
}

/** The record that the entity belongs to may still be being read. */
function withdrawAwaited(context: Context): boolean | undefined {
  return context
    .withCache((cache, path) => entityCreation.withdrawAwaited(cache, path), '', true)
    .getResult();
}

/** A new row is still in the data of its record when its list has gone on to another one. */
function getEntity(context: Context): Entity | undefined {
  return context.getValue() ?? context.oNewEntity;
}

/**
 * While the POST is under way, or waits to hear where the entity belongs, a promise of whether it has created the entity.
 */
function getSaving(context: Context): SyncPromise<boolean> | undefined {
  const entity = getEntity(context);
  const reading = entity ? undefined : context.fetchValue('');
  if (reading?.isPending()) {
    return reading.then(() => false);
  }
  const marker = _Helper.getPrivateAnnotation<unknown>(entity ?? {}, 'transient');
  return SyncPromise.isThenable(marker) ? (marker as SyncPromise<boolean>) : undefined;
}

/**
 * The service has to hear which state is to go, or it would delete what others have changed unseen. Answers nothing
 * if that is known, or if there is nothing to read. What could not be read is not deleted.
 */
function readState(context: Context): SyncPromise<unknown> | undefined {
  const list = context.getList();
  const entity: Entity | undefined = context.getValue();
  if (entity || (list && list.oCache !== null)) {
    // a row that its own list reads again still knows the state
    return list && isUnread(entity) ? readKept(context) : undefined;
  }
  const binding = context.getBinding() as ODataParentBinding;
  if (context.oModel.isApiGroup(binding.getGroupId())) {
    // what nobody has asked for yet would wait for the batch that is to delete it
    binding.createReadGroupLock('$auto');
  }
  const reading = context.fetchValue('').catch((error) => {
    if (!isNotFound(error)) {
      throw error;
    }
  });
  // a list takes its rows from the record only then
  return reading.isFulfilled() ? undefined : SyncPromise.resolve(Promise.resolve(reading));
}

/** The key alone is known of an entity that is kept outside its list until the first of its values comes. */
function isUnread(entity: Entity | undefined): boolean {
  return !!entity && !entity['@odata.etag'] && Object.keys(entity).every((name) => name[0] === '@');
}

function readKept(context: Context): SyncPromise<unknown> {
  return SyncPromise.resolve(
    context.requestSideEffectsInternal([`${context.getPath()}/*`], '$auto'),
  ).then(() => {
    if (isUnread(context.getValue())) {
      throw new Error(`Cannot delete ${context} without its data`);
    }
  });
}

/** What waits for a submit takes the state that the record has then. */
function afterPartsAreSaved(
  context: Context,
  givenGroupId: string | undefined,
): SyncPromise<unknown> | undefined {
  if (context.oModel.isApiGroup(getGroupId(context, givenGroupId))) {
    return undefined;
  }
  const reading = readingAgain.isSavingParts(context)
    ? readingAgain.afterSaving(context)
    : readingAgain.whileRead(context);
  return reading && SyncPromise.resolve(reading);
}

function deleteAfterReading(
  context: Context,
  reading: SyncPromise<unknown>,
  givenGroupId: string | undefined,
): Promise<void> {
  const { oModel: model } = context;
  const isHeld = readsElsewhere(context, givenGroupId);
  const result = deleteAfter(context, reading, givenGroupId, isHeld);
  reading.catch((error) => {
    model.reportError(`Failed to delete ${context.getPath()}`, COMPONENT, error);
  });
  return result;
}

/** Else a lock for the deletion would keep the read that this waits for from leaving. */
function readsElsewhere(context: Context, givenGroupId: string | null | undefined): boolean {
  return context.getLiveBinding().getGroupId() !== getGroupId(context, givenGroupId);
}

function getGroupId(context: Context, givenGroupId: string | null | undefined): string {
  return givenGroupId ?? context.getUpdateGroupId();
}

/**
 * The entity is being saved, and the server may have it by the time that it would hear of the deletion, or read. Whoever
 * submits or takes back the changes meanwhile means the deletion too.
 */
function deleteAfter(
  context: Context,
  ready: SyncPromise<unknown>,
  givenGroupId: string | null | undefined,
  isHeld = true,
  findRow = () => context,
): Promise<void> {
  const { oModel: model } = context;
  const entity = getEntity(context);
  const forgetPart = connectToData(context);
  const groupId = getGroupId(context, givenGroupId);
  const forget = () => {
    context.oDeletePromise = null;
    context.fnWithdrawDeletion = undefined;
  };
  const groupLock =
    isHeld && model.isApiGroup(groupId)
      ? context.getLiveBinding().lockGroup(groupId, true, true, forget)
      : undefined;

  const result = ready
    .finally(() => {
      if (groupLock?.isCanceled()) {
        throw _Helper.createCanceledError(`Request canceled: DELETE ${context}; group: ${groupId}`);
      }
      forget();
    })
    .then(() => {
      if (entity && _Helper.hasPrivateAnnotation(entity, 'creation') && _Helper.isUnsent(entity)) {
        // the server has refused it
        return entityCreation.withdraw(entity);
      }
      const row = findRow();
      if (entity && _Helper.isUnsent(entity) && !row.getValue()) {
        // refused as well, but the list has gone on to another record
        return forgetPart();
      }
      return row.oModel ? row.delete(groupId) : deleteLeft(model, row, groupId, entity);
    }) as SyncPromise<void>;
  result.caught();
  ready.finally(() => groupLock?.unlock()).caught();
  if (ready.isPending()) {
    context.oDeletePromise = result;
    context.fnWithdrawDeletion = groupLock && (() => groupLock.cancel());
  }
  return Promise.resolve(result);
}

/** Takes a new entity out of the data of its record, also when that is out of view by then. */
function connectToData(context: Context): () => SyncPromise<void> | undefined {
  const connect = context.withCache(
    (cache, path) => () => cache._delete(null, undefined, path),
    '',
    true,
  );
  return () => connect.getResult()?.();
}

/** The page has gone on to something else, and has ended the context. */
function deleteLeft(
  model: ODataModel,
  context: Context,
  groupId: string,
  entity: Entity = {},
): Promise<void> {
  const predicate: string | undefined = _Helper.getPrivateAnnotation(entity, 'predicate');
  if (!predicate) {
    return Promise.reject(new Error(`${context.getPath()} was saved, but its key is not known`));
  }
  const path = context.getPath().replace(/\(\$uid=[^)]*\)$/, predicate);
  return deleteEntity(model, path, groupId);
}

function start(
  context: Context,
  groupLock: _GroupLock | null,
  editUrl: string | undefined,
  doNotRequestCount: boolean,
): SyncPromise<void> {
  return context.oBinding!.delete(groupLock, editUrl, context, null, doNotRequestCount, () => {
    context.oDeletePromise = null;
  });
}

function end(result: PromiseLike<void>, groupLock: _GroupLock | null): Promise<void> {
  return Promise.resolve(result).then(
    () => undefined,
    (error) => {
      groupLock?.unlock(true);
      throw error;
    },
  );
}
