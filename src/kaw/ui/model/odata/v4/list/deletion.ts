/*
 * Deletes a row of a list binding and keeps the binding's contexts, counters and deletion marks in
 * step with the cache. The place of the row is worked out first, because the later steps change
 * it; then the context's own deletion runs with a callback that reports each move of the row, a
 * negative offset for leaving and a positive one for coming back. That callback mirrors the move
 * in the binding, or has the count requested where the row had no index. The final success or
 * failure settles what the moves leave open: contexts are destroyed, or marks are cleared and the
 * error is passed on.
 */
import type { SyncPromise } from '../../../../base/SyncPromise.ts';
import { Context } from '../Context.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { DeletionCallback } from '../lib/cache/deleteEntity.ts';
import type { ListCache } from '../lib/cache/ListCache.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import contextArray from './contextArray.ts';
import sharedRows from './sharedRows.ts';

/** Takes a row out at once; where its deletion fails it comes back to its place. */
function deleteRow(
  binding: ODataListBinding,
  groupLock: _GroupLock | null,
  editUrl: string | undefined,
  context: Context,
  etagEntity: Entity | null,
  doNotRequestCount: boolean,
  undeleteContext: () => void,
): SyncPromise<void> {
  // A second call for the same row shares the running deletion, so nothing is counted or sent
  // twice.
  if (context.isDeleted()) {
    return context.oDeletePromise!;
  }
  const path = context.getPath();
  const position = binding.getPositionOf(context);
  const isNode = !!binding.mParameters.$$aggregation && position !== undefined;
  const wasExpanded = isNode && !!context.isExpanded();
  if (wasExpanded) {
    binding.collapse(context);
  }
  // Must be read before the deletion starts, since moveRow clears iIndex. A negative index marks a
  // row that is counted in iCreatedContexts.
  const isCreated = position !== undefined && context.iIndex! < 0;
  const listPath = binding.oHeaderContext!.getPath();
  // rows of the entity above can be in view before their page has come again
  const ownPosition = binding.oCache ? position : undefined;
  const cachePath = ownPosition ?? _Helper.getRelativePath(path, listPath);
  const tellOthers = sharedRows.connect(binding);
  const twins = sharedRows.findTwins(binding, path);
  const undelete = () => {
    undeleteContext();
    for (const twin of twins) {
      twin.oDeletePromise = null;
    }
  };
  let isBackOutside = false;

  const onMove: DeletionCallback = (index, offset, countBelow = 0) => {
    if (binding.oHeaderContext?.getPath() !== listPath) {
      // the list has gone on to another parent while the deletion waited, and has other rows now
      if (offset > 0) {
        undelete();
      }
    } else if (index === undefined && offset > 0) {
      // The row is back but has no index to be inserted at, so the failure handler below resets
      // cache and list instead of only firing a change.
      isBackOutside = true;
      undelete();
    } else if (index === undefined) {
      if (binding.oCache && binding.bLengthFinal && !doNotRequestCount) {
        updateCount(binding, groupLock);
      }
    } else {
      moveRow(binding, context, index, offset, isCreated, countBelow);
      if (offset > 0) {
        undelete();
      }
    }
    tellOthers(offset > 0 ? 'Add' : 'Remove');
  };

  // Both outcomes below take this back exactly once, even if the binding has lost its contexts by
  // then.
  binding.iDeletedContexts += 1;
  const deletion = context.doDelete(
    groupLock,
    editUrl,
    String(cachePath),
    etagEntity,
    binding,
    onMove,
  );
  // Twins count as deleted for as long as this promise is set; undelete clears it again.
  for (const twin of twins) {
    twin.oDeletePromise = deletion;
  }
  return deletion.then(
    () => {
      for (const twin of twins.filter(({ oModel }) => oModel)) {
        (twin.getBinding() as ODataListBinding).destroyLater(twin);
      }
      binding.iDeletedContexts -= 1;
      if (!binding.aContexts) {
        return;
      }
      context.resetKeepAlive();
      context.iIndex = Context.VIRTUAL;
      binding.destroyLater(context);
    },
    (error) => {
      binding.iDeletedContexts -= 1;
      undelete();
      // Only a node that was collapsed above for the deletion is expanded again.
      if (binding.aContexts && wasExpanded && context.isExpanded() === false) {
        binding.expand(context, 1).catch(binding.oModel.getReporter());
      }
      if (binding.aContexts && isBackOutside) {
        binding.oCache?.reset(binding.getKeepAlivePredicates());
        binding.reset('Change');
      } else if (binding.aContexts) {
        binding._fireChange({ reason: 'Add' });
      }
      throw error;
    },
  );
}

export default deleteRow;

/** The cache has taken the row out of the list, or put it back there. */
function moveRow(
  binding: ODataListBinding,
  context: Context,
  index: number,
  offset: 1 | -1,
  isCreated: boolean,
  countBelow: number,
): void {
  const { aContexts: contexts, mPreviousContextsByPath: previous } = binding;
  if (!contexts) {
    return;
  }
  if (offset > 0) {
    delete previous[context.getPath()];
    _Helper.insert(contexts, index, context);
  } else {
    previous[context.getPath()] = context;
    contextArray.takeOut(binding, index, 1 + countBelow);
    context.iIndex = undefined;
    binding.fireChangeLater('Remove');
  }

  if (isCreated) {
    binding.iCreatedContexts += offset;
  } else {
    // Taking out a node with 2 rows below it gives -1 - 2, so the length falls by 3, matching the
    // 1 + 2 contexts taken out above.
    binding.iMaxLength += offset - countBelow;
  }
  binding.renumberContexts();
}

/** The list may have counted the row although it has not shown it. */
function updateCount(binding: ODataListBinding, groupLock: _GroupLock | null): void {
  const { oModel: model } = binding;
  const isOwnGroup = groupLock && !model.isApiGroup(groupLock.getGroupId());
  const lock = isOwnGroup ? groupLock.getUnlockedCopy() : binding.lockGroup('$auto');
  binding
    .withCache((cache) => (cache as ListCache).requestCount(lock))
    .then((count) => {
      if (!binding.aContexts) {
        return;
      }
      // iMaxLength leaves out the created rows: a count of 12 with 2 active ones gives 10.
      const length = (count ?? 0) - contextArray.countActive(binding);
      if (length !== binding.iMaxLength) {
        binding.iMaxLength = length;
        binding._fireChange({ reason: 'Remove' });
      }
    })
    .catch(model.getReporter());
}
