/** Reads a list again, or one of its rows. A list can keep what it shows until the new data are there. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import keepingRows from './keepingRows.ts';
import queries from './queries.ts';
import replaceCache, { type Reading } from './replaceCache.ts';
import sharedRows from './sharedRows.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataListBinding';

/**
 * Reading again comes in three sizes: the whole list, its kept-alive rows, or a single row, each
 * followed by an update of the bindings below. While the root binding is suspended, refresh and
 * followSharedCache only leave a note in the binding's resume fields, and resume later turns these
 * into one reading. A running refresh is shared rather than started twice, for which
 * oRefreshPromise is the sign.
 */
const refreshing = {
  refresh(
    binding: ODataListBinding,
    resourcePathPrefix: string,
    groupId?: string,
    keepsCacheOnError = false,
  ): SyncPromise<unknown> {
    // A dependent is left alone if it is ending, if its row is deleted, or if it has pending
    // changes below a kept-alive row, where a refresh would endanger the user's input. The context
    // may be one without these methods, hence the optional calls.
    const refreshAll = (dependents: AnyBinding[]) =>
      SyncPromise.all(
        dependents.map((dependent) => {
          const context = dependent.oContext as Partial<Context> | undefined;
          const isLeftAlone =
            dependent.bIsBeingDestroyed ||
            context?.isDeleted?.() ||
            (context?.isEffectivelyKeptAlive?.() && dependent.hasPendingChanges());
          return isLeftAlone
            ? undefined
            : dependent.refreshInternal(resourcePathPrefix, groupId, false, keepsCacheOnError);
        }),
      );

    if (binding.isRootBindingSuspended()) {
      // With a shared request the cache stays and is only reset on resume. Otherwise the
      // kept-alive rows need a request of their own then, which the flag remembers.
      if (binding.bSharedRequest) {
        binding.sResumeAction = 'resetCache';
      } else {
        binding.refreshSuspended(groupId);
        binding.bRefreshKeptElements = true;
      }
      return refreshAll(binding.getDependentBindings());
    }

    binding.createReadGroupLock(groupId, binding.isRoot());
    return binding.oCachePromise.then((cache) => {
      const cacheGroupId = keepsCacheOnError ? (groupId ?? binding.getGroupId()) : undefined;
      // Begins with the refresh that may be under way, so that a second call waits for the first
      // one.
      let reading: Reading = [binding.oRefreshPromise];
      // while a new one is on its way, there is nothing that could be out of date
      if (cache && !binding.oRefreshPromise && binding.oCache !== undefined) {
        binding.removeCachesAndMessages(resourcePathPrefix, false, true);
        if (binding.bSharedRequest) {
          // The promise has to exist before the reset: followSharedCache does nothing while there
          // is one, so the list does not follow its own reset as if others had caused it.
          reading = [binding.createRefreshPromise()];
          cache.reset([]);
        } else {
          keepingRows.releaseUnshown(binding);
          reading = replaceCache(binding, cache, groupId, cacheGroupId);
        }
      }

      // Collected before the reset, so that a dependent is not missed because its row goes away
      // with it.
      const dependents = binding.getDependentBindings();
      binding.reset('Refresh', cacheGroupId);
      return SyncPromise.all([refreshAll(dependents), ...reading]).finally(() => {
        // the number of rows comes from another cache now, also when the first read of that has failed; where nobody
        // shows the list, it only comes with the next read
        binding.oHeaderContext?.checkUpdateInternal().catch(binding.oModel.getReporter());
      });
    });
  },

  /** Contexts end whose entities are gone. */
  refreshKept(
    binding: ODataListBinding,
    groupId?: string,
    ignoresPendingChanges?: boolean,
  ): SyncPromise<unknown> {
    return binding.oCachePromise
      .then((cache) =>
        cache?.refreshKeptElements(
          binding.lockGroup(groupId),
          (predicate, index) => {
            // Without an index the row is not among those in the list, and is found by its path:
            // /Orders and ('7') give /Orders('7').
            const context =
              index === undefined
                ? binding.mPreviousContextsByPath[binding.getResolvedPath() + predicate]
                : binding.aContexts[index];
            // A context that awaits its replacement stays kept alive although its entity is gone.
            if (!context?.bAwaitsReplacement) {
              context?.resetKeepAlive();
            }
            // A row in the list is taken out of it. One outside is destroyed only if no read is
            // under way, as that read may still deal with it.
            if (context && index !== undefined) {
              binding.removeCreated(context);
            } else if (context && !binding.isReading()) {
              // the list has been faster, and has left it to whoever keeps it
              binding.destroyLater(context);
            }
          },
          ignoresPendingChanges,
        ),
      )
      .then(() => {
        // lists of their parts may have taken the former ones, where the rows have come first
        const kept = binding.getOwnContexts().filter((context) => context.isEffectivelyKeptAlive());
        return SyncPromise.all(kept.map((context) => context.checkUpdateInternal()));
      })
      .catch((error) => {
        // Reported here and thrown on, so that the caller learns of the failure too.
        binding.oModel.reportError('Failed to refresh kept-alive elements', COMPONENT, error);
        throw error;
      });
  },

  // With allowsRemoval the row may turn out to be gone from the list, or altogether; without it,
  // the row is only updated where it is.
  refreshSingle(
    binding: ODataListBinding,
    context: Context,
    groupLock: _GroupLock,
    allowsRemoval = false,
    keepsCacheOnError = false,
    withMessages = false,
  ): SyncPromise<unknown> {
    if (context === binding.oHeaderContext) {
      throw new Error(`Unsupported header context: ${context}`);
    }
    if (allowsRemoval && withMessages) {
      throw new Error('Unsupported: bAllowRemoval && bWithMessages');
    }

    const headerPath = binding.oHeaderContext!.getPath();
    let isRequested = false;
    let isRemoved = false;
    // With keepsCacheOnError neither of the two data events is fired. Otherwise dataReceived
    // follows only where dataRequested has gone before.
    const onDataRequested = () => {
      if (!keepsCacheOnError) {
        isRequested = true;
        binding.fireDataRequested();
      }
    };
    const received = (parameters: Record<string, unknown>) => {
      if (isRequested) {
        binding.fireDataReceived(parameters);
      }
    };
    const refreshDependents = (haveOwnData: boolean) =>
      refreshBelow(binding, context, haveOwnData, groupLock.getGroupId(), keepsCacheOnError);

    return binding
      .withCache((cache, cachePath, owner) => {
        // A kept-alive context outside the list has no index and passes, since undefined is not
        // less than 0.
        if (context.getModelIndex()! < 0) {
          throw new Error(`Cannot refresh. Hint: Side-effects refresh in parallel? ${context}`);
        }
        const index = binding.getPositionOf(context);
        // Relative to the header's path /Orders, the row /Orders('7') has the predicate ('7').
        const predicate = _Helper.getRelativePath(context.getPath(), headerPath);
        const isKeptAlive = context.isEffectivelyKeptAlive();
        // Connected before the request, but told only once the row has left this list.
        const tellOthers = sharedRows.connect(binding);

        const refresh: SyncPromise<unknown> = allowsRemoval
          ? cache.refreshSingleWithRemove(
              groupLock,
              cachePath,
              index,
              predicate,
              isKeptAlive,
              onDataRequested,
              (isStillAlive) => {
                isRemoved = removeRow(binding, context, isStillAlive);
                tellOthers('Remove');
              },
            )
          : cache.refreshSingle(
              groupLock,
              cachePath,
              index,
              predicate,
              context.isKeepAlive(),
              withMessages,
              onDataRequested,
            );
        // Dependents with data of their own are refreshed at the same time if the row is sure to
        // stay. If it can go, they wait for the answer, so that nothing is read below an entity
        // that no longer exists. Those that show the row's data wait in either case.
        return SyncPromise.all([
          refresh.then(() => {
            received({ data: {} });
            if (owner.oCache !== cache) {
              owner.checkSameCache(cache);
            }
            // A context that has ended, here or by other means while the request ran, has nothing
            // left to update.
            if (isRemoved || !context.oModel) {
              return undefined;
            }
            return SyncPromise.all([
              context.checkUpdateInternal(),
              refreshDependents(false),
              allowsRemoval ? refreshDependents(true) : undefined,
            ]);
          }),
          allowsRemoval ? undefined : refreshDependents(true),
        ]);
      })
      .catch((error) => {
        // The failure can come before the cache has used the lock, as with the negative index
        // above, and a lock left behind would hold back its group.
        groupLock.unlock(true);
        received({ error });
        binding.oModel.reportError(`Failed to refresh entity: ${context}`, COMPONENT, error);
        // A cancellation is reported as well, but the caller's promise is fulfilled.
        if (!error.canceled) {
          throw error;
        }
      });
  },

  /** Others have refreshed the data that the binding shares with them. */
  followSharedCache(binding: ODataListBinding): void {
    // The list's own refresh is under way and brings the rows anyway.
    if (binding.oRefreshPromise) {
      return;
    }
    if (binding.isRootBindingSuspended()) {
      binding.sResumeAction = 'onChange';
      return;
    }
    // As in refresh, the dependents are collected before the reset and read after it. The header
    // context comes last.
    const dependents = binding.getDependentBindings();
    binding.reset('Refresh');
    SyncPromise.all(dependents.map((dependent) => dependent.refreshInternal('')))
      .then(() => binding.oHeaderContext?.checkUpdateInternal())
      .catch(binding.oModel.getReporter());
  },

  /** Does once what has been put off, however often it was asked for. */
  resume(binding: ODataListBinding, parentHasChanges?: boolean): void {
    const { sResumeAction: action, sResumeChangeReason: reason } = binding;
    const hasChanges = !!parentHasChanges || !!action || !!reason;
    // Cleared before anything is done, so that notes made by the calls below are kept for the next
    // time.
    binding.sResumeAction = undefined;
    binding.sResumeChangeReason = undefined;

    if (hasChanges) {
      // A filter set while suspended has not touched the selection yet, so that is made up for
      // here.
      if (binding.mParameters.$$clearSelectionOnFilter && reason === 'Filter') {
        binding.oHeaderContext?.setSelected(false);
      }
      binding.removeCachesAndMessages('');
      if (action === 'onChange') {
        binding.onChange();
        return;
      }
      if (action === 'resetCache') {
        binding.oCache?.reset([]);
        return;
      }
      // The order matters: the old rows go, then the new cache is set up, and only then is the
      // group path added for its first request.
      binding.reset();
      binding.fetchCache(binding.oContext, !parentHasChanges);
      queries.selectGroupPath(binding);
      if (binding.bRefreshKeptElements) {
        binding.bRefreshKeptElements = false;
        binding.refreshKeptElements(binding.getGroupId()).catch(binding.oModel.getReporter());
      }
    }

    // Dependents are resumed before the list fires its own event. Those below a kept-alive row are
    // not told of a change, because their row outlives it.
    for (const dependent of binding.getDependentBindings()) {
      const context = dependent.oContext as Partial<Context> | undefined;
      dependent.resumeInternal(!hasChanges, !!reason && !context?.isEffectivelyKeptAlive?.());
    }
    // The template has to be asked for first. The reason is handed on, for it decides which event
    // ends that phase.
    if (binding.sChangeReason === 'AddVirtualContext') {
      binding.fireTemplateRequest(reason ?? 'Change');
    } else if (reason) {
      // Set before the event, because a control that asks for rows in answer to it has them read
      // as a refresh for this reason.
      binding.sChangeReason = reason;
      binding._fireRefresh({ reason });
    } else {
      // No event means no read, so the lock that was held for one is given up.
      binding.removeReadGroupLock();
    }
    binding.oHeaderContext?.checkUpdate();
  },
};
export default refreshing;

/** Those that are bound to the row, and either have data of their own or show its data. */
function refreshBelow(
  { oModel: model }: ODataListBinding,
  row: Context,
  haveOwnData: boolean,
  groupId: string,
  keepsCacheOnError: boolean,
): SyncPromise<unknown> {
  // The leading slash is cut off, as /Orders('7') becomes Orders('7') to serve as a resource path.
  // Among the dependents, only an oCache of null marks one that shows the row's data; one still
  // undefined counts as having its own.
  const path = row.getPath().slice(1);
  return SyncPromise.all(
    model
      .getDependentBindings(row)
      .filter(({ oCache }) => (oCache !== null) === haveOwnData)
      .map((dependent) => dependent.refreshInternal(path, groupId, false, keepsCacheOnError)),
  );
}

/** Answers whether the context has ended. */
function removeRow(binding: ODataListBinding, context: Context, isStillAlive: boolean): boolean {
  const { aContexts: contexts, mPreviousContextsByPath: previous } = binding;
  const path = context.getPath();
  const position = contexts.indexOf(context);
  // Created rows have negative indexes, and removeCreated does the bookkeeping for them. A context
  // without an index is not in the list.
  const isCreated = context.iIndex !== undefined && context.iIndex < 0;
  let isRemoved = !isStillAlive;

  if (isCreated) {
    // The context is noted as a former one, or loses its keep-alive, before removeCreated is
    // called.
    if (isStillAlive) {
      previous[path] = context;
    } else {
      context.resetKeepAlive();
    }
    binding.removeCreated(context);
  } else {
    delete previous[path];
    if (position >= 0) {
      // If the third of four rows goes, iMaxLength falls from 4 to 3 and the fourth gets the index
      // 2. An unknown length is infinite and stays so. The removed context loses its index after
      // the others are renumbered.
      contexts.splice(position, 1);
      binding.iMaxLength -= 1;
      binding.renumberContexts();
      context.iIndex = undefined;
      if (isStillAlive) {
        previous[path] = context;
      }
    } else if (isStillAlive) {
      previous[path] = context;
    }
    if (!isStillAlive) {
      context.destroy();
      isRemoved = true;
    }
  }
  // The position is the one from before the removal. If the row was not in the list, what the
  // control shows is unchanged, and no event is fired.
  if (position >= 0) {
    binding._fireChange({ reason: 'Remove' });
  }
  return isRemoved;
}
