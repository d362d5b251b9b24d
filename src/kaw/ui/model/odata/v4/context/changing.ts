/**
 * Changes properties of an entity. The client shows the new value at once; with a group lock it also goes to the
 * server. The first change of an inactive row makes it one that is created.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import type { _Cache } from '../lib/_Cache.ts';
import type { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { SingleCache } from '../lib/cache/SingleCache.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';
import isNotFound from '../lib/isNotFound.ts';
import type { UpdateData } from '../metaModel/fetchUpdateData.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';
import readingAgain from './readingAgain.ts';
import savedPart from './savedPart.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.Context';

const changing = {
  /** With null as group the change stays here. */
  setProperty(
    context: Context,
    path: string,
    value: unknown,
    groupId?: string | null,
    retries?: boolean,
  ): Promise<void> {
    const binding = context.getLiveBinding();
    binding.checkSuspended();
    if (typeof value === 'function' || (value !== null && typeof value === 'object')) {
      throw new Error('Not a primitive value');
    }
    if (groupId !== null) {
      _Helper.checkGroupId(groupId);
    }

    const { oModel: model } = context;
    const groupLock = groupId === null ? null : binding.lockGroup(groupId, true, true);
    const resolvedPath = model.resolve(path, context);
    let change: SyncPromise<unknown>;
    try {
      change = context.doSetProperty(path, value, groupLock, !retries);
    } catch (error) {
      groupLock?.unlock(true);
      throw error;
    }
    return Promise.resolve(
      change.then(
        () => undefined,
        (error) => {
          groupLock?.unlock(true);
          model.reportError(`Failed to update path ${resolvedPath}`, COMPONENT, error);
          throw error;
        },
      ),
    );
  },

  doSetProperty(
    context: Context,
    path: string,
    value: unknown,
    groupLock: _GroupLock | null,
    skipsRetry?: boolean,
    isUpdating?: boolean,
  ): SyncPromise<unknown> {
    // a control can still have the row in view
    context.getLiveBinding();
    const { oModel: model } = context;
    if (context.isDeleted()) {
      groupLock?.unlock();
      throw new Error(`Must not modify a deleted entity: ${context}`);
    }
    if (path === clientAnnotations.IS_SELECTED) {
      context.setSelected(!!value);
      groupLock?.unlock();
      return SyncPromise.resolve();
    }

    const saving = groupLock && savedPart.findMeanwhile(context);
    if (saving) {
      // the value is in view meanwhile
      context.doSetProperty(path, value, null, skipsRetry, true).catch(model.getReporter());
      return changeLater(context, saving, path, value, groupLock, skipsRetry);
    }

    const resolvedPath = model.resolve(path, context)!;
    const reducedPath = context.reducePath(resolvedPath);
    let isFound = false;
    return context
      .withCache(
        (cache, cachePath, binding) => {
          isFound = true;
          // the user still sees what is being read again; an operation has no cache before its first call
          (cache as _Cache | null)?.recoverElement(cachePath.split('/', 1)[0]!);
          return (
            binding.doSetProperty?.(cachePath, value, groupLock) ??
            findTarget(context, reducedPath, groupLock)
              .then((data) => {
                const place = findPlace(binding, data);
                const change = { context, cache, path, value, resolvedPath, data, ...place };
                return groupLock
                  ? send(change, groupLock, skipsRetry)
                  : cache.setProperty(place.propertyPath, value, place.entityPath, isUpdating);
              })
              .catch((error) => {
                const isUnread = (cache as Partial<SingleCache>).oPromise?.isRejected();
                const hasEnded = !context.getBinding();
                if (isUnread && hasEnded && groupLock && !skipsRetry && !isNotFound(error)) {
                  // its user has gone on to another record
                  groupLock.unlock();
                  const groupId = groupLock.getGroupId();
                  return model.earlyChanges.keep(resolvedPath, { value, groupId });
                }
                if (!isUnread || hasEnded || binding.oCache === cache) {
                  throw error;
                }
                // a refresh has failed, and the binding goes on with other data
                const target = SyncPromise.resolve(context);
                return changeLater(context, target, path, value, groupLock, skipsRetry);
              })
          );
        },
        reducedPath,
        false,
        true,
      )
      .then((result) => {
        if (!isFound) {
          throw new Error(`There is no data to change at ${resolvedPath}`);
        }
        return result;
      });
  },
};
export default changing;

/** The keys may still be on their way, with a request that waits for this very change. */
function findTarget(
  context: Context,
  path: string,
  groupLock: _GroupLock | null,
): SyncPromise<UpdateData> {
  const { oModel: model } = context;
  const target = model.getMetaModel().fetchUpdateData(path, context, !groupLock);
  if (groupLock && target.isPending()) {
    model.oRequestor.letOthersGo(groupLock);
  }
  return target;
}

/** Until then the change counts as one that waits for its submit, unless that would keep the target from being read. */
function changeLater(
  context: Context,
  target: SyncPromise<Context>,
  path: string,
  value: unknown,
  groupLock: _GroupLock | null,
  skipsRetry: boolean | undefined,
): SyncPromise<unknown> {
  const groupId = groupLock?.getGroupId();
  const isHeld =
    !!groupId && context.oModel?.isApiGroup(groupId) && context.getGroupId() !== groupId;
  let laterLock = groupLock;
  if (groupLock && !isHeld) {
    laterLock = groupLock.getUnlockedCopy();
    groupLock.unlock();
  }
  return target.then((row) => row.doSetProperty(path, value, laterLock, skipsRetry));
}

/** Where the cache has the entity, and where the property is from there. */
interface Place {
  entityPath: string;
  propertyPath: string;
  /** The way from the entity to the data of the cache, where these are but a part of it. */
  part?: string;
}

interface Change extends Place {
  context: Context;
  cache: _Cache;
  path: string;
  value: unknown;
  resolvedPath: string;
  data: UpdateData;
}

function findPlace(binding: AnyBinding, { entityPath, propertyPath }: UpdateData): Place {
  const { oReturnValueContext } = binding as Partial<{ oReturnValueContext: Context | null }>;
  const root = oReturnValueContext?.getPath() ?? binding.getResolvedPath()!;
  const path = _Helper.getRelativePath(entityPath, root);
  if (path !== undefined) {
    return { entityPath: path, propertyPath };
  }
  const part = _Helper.getRelativePath(root, entityPath)!;
  return { entityPath: '', propertyPath: _Helper.getRelativePath(propertyPath, part)!, part };
}

/** A row that has been created since the change has another path by now. */
function findEntityPath({ context, path, data }: Change): string {
  const resolvedPath = context.reducePath(context.oModel.resolve(path, context)!);
  return resolvedPath.slice(0, -data.propertyPath.length - 1);
}

/** Another binding may have the whole entity, and know its state on the server. */
function findOwner(model: ODataModel, { data, part }: Change): Context | undefined {
  for (const binding of model.getAllBindings()) {
    const owner = binding.findContextForCanonicalPath(`/${data.editUrl}`);
    if (owner && !_Helper.hasPathSuffix(owner.getPath(), part!)) {
      return owner;
    }
  }
  return undefined;
}

function send(
  change: Change,
  groupLock: _GroupLock,
  skipsRetry: boolean | undefined,
): SyncPromise<void> {
  const { context, cache, value, resolvedPath, data, entityPath, propertyPath, part } = change;
  const { oModel: model } = context;
  const owner = context.oBinding as ODataParentBinding;
  let isSent = false;
  let hasFailed = false;

  if (context.isInactive() && !context.bFiringCreateActivate) {
    activate(change);
  }
  const complete = (isSuccess: boolean) => {
    if (isSent) {
      isSent = false;
      owner.firePatchCompleted(isSuccess);
    }
  };
  const followConflict = (error: Error) => {
    if (!context.oModel || isLeftBehind(context)) {
      return readingAgain.afterConflictOutOfView(model, cache, entityPath, error);
    }
    if (part === undefined) {
      return readingAgain.afterConflict(context, error, findEntityPath(change));
    }
    // the state of the entity stands with its owner
    const owner = findOwner(model, change);
    const readings = [context, owner].map(
      (each) => each && readingAgain.afterConflict(each, error),
    );
    return readings[0] && SyncPromise.all(readings);
  };
  const onError = (error: Error, isOwnConflict?: boolean) => {
    hasFailed = true;
    if (!isOwnConflict) {
      model.reportError(`Failed to update path ${resolvedPath}`, COMPONENT, error);
      complete(false);
    }
    return followConflict(error);
  };

  return cache
    .update(
      groupLock,
      propertyPath,
      value,
      skipsRetry ? undefined : onError,
      data.editUrl!,
      entityPath,
      model.getMetaModel().getUnitOrCurrencyPath(resolvedPath),
      owner.isPatchWithoutSideEffects(),
      () => {
        if (!isSent) {
          isSent = true;
          owner.firePatchSent();
        }
      },
      () => context.isEffectivelyKeptAlive(),
      data.entityPath === context.getPath() ? (promise) => context.setCreated(promise) : null,
      part === undefined
        ? undefined
        : {
            path: part,
            // one of a form is read again with that; any other may be older than what is known elsewhere
            getEntity: () =>
              owner.isRelative() ? findOwner(model, change)?.getValue() : undefined,
          },
    )
    .then(
      () => {
        complete(true);
        if (hasFailed) {
          readingAgain.afterLaterTry(model, cache, entityPath, data.editUrl!);
        }
      },
      (error) => {
        complete(false);
        followConflict(error);
        throw error;
      },
    );
}

/** Whether the row's list shows the rows of another record by now, or of none. */
function isLeftBehind(context: Context): boolean {
  const list = context.getList();
  const listPath = list?.getResolvedPath();
  return !!list && (!listPath || !_Helper.hasPathPrefix(context.getPath(), listPath));
}

/** Listeners see the new value, and may decide that the row is not to be created yet. */
function activate({ context, cache, value, entityPath, propertyPath }: Change): void {
  const reporter = context.oModel.getReporter();
  cache.setProperty(propertyPath, value, entityPath).catch(reporter);
  context.bFiringCreateActivate = true;
  try {
    context.bInactive = context.getList()!.fireCreateActivate(context) ? false : 1;
  } finally {
    context.bFiringCreateActivate = false;
  }
  cache.setInactive(entityPath, context.bInactive);
}
