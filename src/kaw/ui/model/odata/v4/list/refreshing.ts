/** Reads a list again, or one of its rows. A list can keep what it shows until the new data are there. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { ListCache } from '../lib/cache/ListCache.ts';
import sameEntity from '../model/sameEntity.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import sharedRows from './sharedRows.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataListBinding';

const refreshing = {
  refresh(
    binding: ODataListBinding,
    resourcePathPrefix: string,
    groupId?: string,
    keepsCacheOnError = false,
  ): SyncPromise<unknown> {
    const refreshAll = (dependents: AnyBinding[]) =>
      SyncPromise.all(
        dependents.map((dependent) => {
          const context = dependent.oContext as Partial<Context> | undefined;
          const isLeftAlone =
            dependent.bIsBeingDestroyed ||
            (context?.isEffectivelyKeptAlive?.() && dependent.hasPendingChanges());
          return isLeftAlone
            ? undefined
            : dependent.refreshInternal(resourcePathPrefix, groupId, false, keepsCacheOnError);
        }),
      );

    if (binding.isRootBindingSuspended()) {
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
      const former = rememberCreated(binding);
      const { oRefreshPromise: running, iCurrentEnd } = binding;
      let { oRefreshPromise: refreshPromise } = binding as {
        oRefreshPromise?: SyncPromise<unknown> | null;
      };
      let keptElements: SyncPromise<unknown> | undefined;
      const cacheGroupId = keepsCacheOnError ? (groupId ?? binding.getGroupId()) : undefined;

      // while a new one is on its way, there is nothing that could be out of date
      if (cache && !running && binding.oCache !== undefined) {
        binding.removeCachesAndMessages(resourcePathPrefix, false, true);
        if (binding.bSharedRequest) {
          refreshPromise = binding.createRefreshPromise();
          cache.reset([]);
        } else {
          binding.fetchCache(binding.oContext, false, true, cacheGroupId);
          const { oCachePromise: nextCache } = binding;
          keptElements = binding.refreshKeptElements(groupId, keepsCacheOnError);
          if (iCurrentEnd > 0) {
            binding.iRefreshes += 1;
            const { iRefreshes: number } = binding;
            const endWatch = sameEntity.watch(binding);
            // a tree knows its former state only where it is read again as the user has made it
            const goal = binding.mParameters.$$aggregation
              ? undefined
              : findGoal(binding, cache, former);
            refreshPromise = binding
              .createRefreshPromise(keepsCacheOnError)
              .catch((error) => {
                // rows that are on their way again must not be mixed with those that were there before, and neither must
                // those of another filter
                const isOvertaken =
                  binding.iRefreshes !== number ||
                  !binding.oCache ||
                  binding.oCache !== nextCache.getResult() ||
                  (!!goal && binding.oCache.hasRows(binding.oCache.aElements.$created));
                if (error.canceled || isOvertaken) {
                  throw error;
                }
                if (!goal && !keepsCacheOnError) {
                  reviveRows(binding);
                  throw error;
                }
                return goBack(binding, goal?.cache ?? cache, goal ?? former).then(() => {
                  endWatch(true);
                  throw error;
                });
              })
              .finally(() => {
                endWatch(false);
                if (binding.iRefreshes === number) {
                  binding.rowsToGoBackTo = undefined;
                  goal?.cache.restore(false);
                  cache.restore(false);
                }
              });
          }
        }
      }

      const dependents = binding.getDependentBindings();
      if (cache) {
        binding.reset('Refresh', !keepsCacheOnError && undefined, cacheGroupId);
      } else {
        binding.reset(undefined, true);
        binding.restoreCreated();
        binding.sChangeReason = 'Refresh';
        binding._fireRefresh({ reason: 'Refresh' });
      }
      return SyncPromise.all([refreshAll(dependents), refreshPromise, keptElements]).finally(() => {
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
            const context =
              index === undefined
                ? binding.mPreviousContextsByPath[binding.getResolvedPath() + predicate]
                : binding.aContexts[index];
            context?.resetKeepAlive();
            if (context && index !== undefined) {
              binding.removeCreated(context);
            }
          },
          ignoresPendingChanges,
        ),
      )
      .catch((error) => {
        binding.oModel.reportError('Failed to refresh kept-alive elements', COMPONENT, error);
        throw error;
      });
  },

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
      SyncPromise.all(
        binding.oModel
          .getDependentBindings(context)
          .filter(({ oCache }) => (oCache !== null) === haveOwnData)
          .map((dependent) =>
            dependent.refreshInternal(
              context.getPath().slice(1),
              groupLock.getGroupId(),
              false,
              keepsCacheOnError,
            ),
          ),
      );

    return binding
      .withCache((cache, cachePath, owner) => {
        if (context.getModelIndex()! < 0) {
          throw new Error(`Cannot refresh. Hint: Side-effects refresh in parallel? ${context}`);
        }
        const index = binding.getPositionOf(context);
        const predicate = _Helper.getRelativePath(context.getPath(), headerPath);
        const isKeptAlive = context.isEffectivelyKeptAlive();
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
        return SyncPromise.all([
          refresh.then(() => {
            received({ data: {} });
            if (owner.oCache !== cache) {
              owner.checkSameCache(cache);
            }
            if (isRemoved || !context.oModel) {
              return undefined;
            }
            binding.fireValuesChanged();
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
        groupLock.unlock(true);
        received({ error });
        binding.oModel.reportError(`Failed to refresh entity: ${context}`, COMPONENT, error);
        if (!error.canceled) {
          throw error;
        }
      });
  },

  /** Others have refreshed the data that the binding shares with them. */
  followSharedCache(binding: ODataListBinding): void {
    if (binding.oRefreshPromise) {
      return;
    }
    if (binding.isRootBindingSuspended()) {
      binding.sResumeAction = 'onChange';
      return;
    }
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
    binding.sResumeAction = undefined;
    binding.sResumeChangeReason = undefined;

    if (hasChanges) {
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
      binding.reset();
      binding.fetchCache(binding.oContext, !parentHasChanges);
      if (binding.bRefreshKeptElements) {
        binding.bRefreshKeptElements = false;
        binding.refreshKeptElements(binding.getGroupId()).catch(binding.oModel.getReporter());
      }
    }

    for (const dependent of binding.getDependentBindings()) {
      const context = dependent.oContext as Partial<Context> | undefined;
      dependent.resumeInternal(!hasChanges, !!reason && !context?.isEffectivelyKeptAlive?.());
    }
    if (binding.sChangeReason === 'AddVirtualContext') {
      binding.fireTemplateRequest(reason ?? 'Change');
    } else if (reason) {
      binding.sChangeReason = reason;
      binding._fireRefresh({ reason });
    } else {
      binding.removeReadGroupLock();
    }
    binding.oHeaderContext?.checkUpdate();
  },
};
export default refreshing;

/** Controls still show the former rows, which have to hear of what is saved there, or by others who show them. */
function reviveRows(binding: ODataListBinding): void {
  const headerPath = binding.oHeaderContext!.getPath();
  for (const row of Object.values(binding.mPreviousContextsByPath)) {
    binding.oCache?.recoverElement(_Helper.getRelativePath(row.getPath(), headerPath)!);
    row.checkUpdate();
  }
}

interface FormerRows {
  created: Context[];
  isFirstCreateAtEnd: boolean | undefined;
}

function rememberCreated(binding: ODataListBinding): FormerRows {
  return {
    created: binding.aContexts.slice(0, binding.iCreatedContexts) as Context[],
    isFirstCreateAtEnd: binding.bFirstCreateAtEnd,
  };
}

export interface ReadRows extends FormerRows {
  cache: ListCache;
  /** What the service was asked for. */
  query: string;
}

/** The last rows that were read. Those that a refresh before this one still waits for are none. */
function findGoal(
  binding: ODataListBinding,
  cache: ListCache,
  former: FormerRows,
): ReadRows | undefined {
  const { sQueryString: query } = cache;
  if (cache.hasRows() && !cache.oBackup) {
    cache.remember();
    binding.rowsToGoBackTo = { ...former, cache, query };
  }
  const { rowsToGoBackTo: goal } = binding;
  return goal?.query === query ? goal : undefined;
}

/** The data that were there before are still better than none. What was created since stays, too. */
function goBack(
  binding: ODataListBinding,
  oldCache: ListCache,
  former: FormerRows,
): SyncPromise<void> {
  return binding.fetchResourcePath(binding.oContext).then((resourcePath) => {
    if (binding.bRelative && oldCache.getResourcePath() !== resourcePath) {
      return;
    }
    const { aContexts: contexts, oCache: cache } = binding;
    const headerPath = binding.oHeaderContext!.getPath();
    const since = contexts
      .slice(0, binding.iCreatedContexts)
      .filter((context) => context && !former.created.includes(context)) as Context[];
    if (cache === oldCache) {
      oldCache.restore(true);
    } else if (since.length > 0) {
      // they live in the new cache
      cache!.restoreFrom(oldCache);
    } else {
      cache?.setActive(false);
      oldCache.setActive(true);
      binding.oCache = oldCache;
      binding.oCachePromise = SyncPromise.resolve(oldCache);
    }
    if (!binding.mParameters.$$aggregation) {
      binding.oCache!.leaveOutDeleted();
    }

    for (const context of contexts) {
      if (context) {
        binding.mPreviousContextsByPath[context.getPath()] = context;
      }
    }
    const isThere = (context: Context) =>
      !!binding.oCache!.getValue(_Helper.getRelativePath(context.getPath(), headerPath)!);
    const created = [...since, ...former.created.filter(isThere)];
    binding.iActiveContexts = created.filter((context) => !context.isInactive()).length;
    binding.iCreatedContexts = created.length;
    binding.aContexts = created;
    if (created.length > 0) {
      binding.bFirstCreateAtEnd = former.isFirstCreateAtEnd ?? binding.bFirstCreateAtEnd;
    }
    for (const context of created) {
      delete binding.mPreviousContextsByPath[context.getPath()];
    }
    binding.renumberContexts();
    binding._fireChange({ reason: 'Change' });
  });
}

/** Answers whether the context has ended. */
function removeRow(binding: ODataListBinding, context: Context, isStillAlive: boolean): boolean {
  const { aContexts: contexts, mPreviousContextsByPath: previous } = binding;
  const path = context.getPath();
  const position = contexts.indexOf(context);
  const isCreated = context.iIndex !== undefined && context.iIndex < 0;
  let isRemoved = !isStillAlive;

  if (isCreated) {
    if (isStillAlive) {
      previous[path] = context;
    } else {
      context.resetKeepAlive();
    }
    binding.removeCreated(context);
  } else {
    delete previous[path];
    if (position >= 0) {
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
  if (position >= 0) {
    binding._fireChange({ reason: 'Remove' });
  }
  return isRemoved;
}
