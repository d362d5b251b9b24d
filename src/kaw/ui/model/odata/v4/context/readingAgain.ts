/** Brings an entity up to date: all of it, or what a change on the server may have touched. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../Model.ts';
import type { Context } from '../Context.ts';
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import type { OutdatedError } from '../lib/cache/fetchLateProperty.ts';
import type { ListCache } from '../lib/cache/ListCache.ts';
import type { SingleCache } from '../lib/cache/SingleCache.ts';
import sideEffects from '../lib/cache/sideEffects.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import outdateHidden from '../model/outdateHidden.ts';
import sameEntity from '../model/sameEntity.ts';
import type { ODataContextBinding } from '../ODataContextBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';

/** The path of a property or of a navigation property, also as the metadata write it. */
export type PathExpression =
  string | { $PropertyPath?: string; $NavigationPropertyPath?: string; [member: string]: unknown };

/** Not that of changes, which would go along at once. */
const CONFLICT_GROUP = '$auto.conflict';

const readingAgain = {
  /** The last argument is a list, since for an entity that is no row any value is refused. */
  requestRefresh(
    context: Context,
    groupId: string | undefined,
    allowsRemoval: [boolean?],
  ): Promise<void> {
    const binding = context.getLiveBinding();
    _Helper.checkGroupId(groupId);
    if (binding.mParameters?.$$aggregation) {
      throw new Error(`Cannot refresh ${context} when using data aggregation`);
    }
    binding.checkSuspended();
    if (context.hasPendingChanges()) {
      throw new Error(`Cannot refresh entity due to pending changes: ${context}`);
    }

    const list = context.getList();
    let refresh: PromiseLike<unknown>;
    if (list) {
      const groupLock = list.lockGroup(groupId, true);
      try {
        refresh = list.refreshSingle(context, groupLock, allowsRemoval[0]);
      } catch (error) {
        groupLock.unlock(true);
        throw error;
      }
    } else {
      if (allowsRemoval.length > 0) {
        throw new Error(`Unsupported parameter bAllowRemoval: ${allowsRemoval[0]}`);
      }
      refresh =
        (binding as ODataContextBinding).refreshReturnValueContext?.(context, groupId) ??
        binding.requestRefresh(groupId);
    }
    context.oModel.withUnresolvedBindings('removeCachesAndMessages', context.getPath().slice(1));
    return Promise.resolve(refresh).then(() => undefined);
  },

  requestSideEffects(
    context: Context,
    expressions: PathExpression[],
    givenGroupId?: string,
  ): Promise<void> {
    const { oModel: model } = context;
    const binding = context.getLiveBinding();
    binding.checkSuspended();
    _Helper.checkGroupId(givenGroupId);
    if (context.isTransient() || context.isDeleted()) {
      throw new Error(`Unsupported context: ${context}`);
    }
    if (!expressions?.length) {
      throw new Error('Missing edm:(Navigation)PropertyPath expressions');
    }
    if (!binding.isResolved()) {
      throw new Error(`Cannot request side effects of unresolved binding's context: ${context}`);
    }
    const container: string | undefined = model.getMetaModel().getObject('/$EntityContainer');
    if (!container) {
      throw new Error('Missing metadata');
    }

    const paths = expressions.map(toPath);
    const absolutePaths = paths
      .filter((path) => path.startsWith('/'))
      .map((path) => withoutContainer(path, container));
    const relativePaths = findReductions(
      context,
      paths.filter((path) => !path.startsWith('/')),
    );
    const groupId = givenGroupId ?? context.getUpdateGroupId();
    if (relativePaths.length > 0) {
      // a page that can't ask here hears of it at once, also if it doesn't wait for the answer
      findOwner(context);
    }

    const reading = Promise.resolve(letChangesGoFirst(context, groupId))
      .then(
        () =>
          // its entity can have been deleted while the changes went first
          context.oModel &&
          SyncPromise.all([
            model.requestSideEffects(groupId, absolutePaths),
            context.requestSideEffectsInternal(
              _Helper.filterPaths(absolutePaths, relativePaths),
              groupId,
            ),
          ]),
      )
      .then(() => undefined);
    if (!model.isApiGroup(groupId)) {
      const forget = () => {
        if (readings.get(context) === reading) {
          readings.delete(context);
        }
      };
      readings.set(context, reading);
      reading.then(forget, forget);
    }
    return reading;
  },

  /**
   * Some services give a record a new state with each change of its parts, and would refuse an action or a deletion that
   * is based on the former one.
   */
  isSavingParts(context: Context): boolean {
    const path = context.getPath().slice(1);
    return context.oModel.oRequestor.isSavingPartsOf(path, context.getUpdateGroupId());
  },

  /** Settles when the page has what it is reading of the record, or can't have it. */
  whileRead(context: Context): Promise<void> | undefined {
    return readings.get(context)?.catch(() => {});
  },

  /**
   * Reads the record behind its changes that are under way. If that fails, the service decides what comes next. Where this
   * goes out in one request with what the page reads, only that one reads the rest of a new state.
   */
  afterSaving(context: Context): Promise<unknown> {
    const { oModel: model } = context;
    const updateGroupId = context.getUpdateGroupId();
    const groupId = model.isAutoGroup(updateGroupId) ? updateGroupId : '$auto';
    const saved = model.oRequestor
      .waitForRunningChangeRequests(updateGroupId)
      .then(() => letChangesGoFirst(context, groupId));
    return Promise.resolve(saved)
      .then(
        () =>
          context.oModel && context.requestSideEffectsInternal([`${context.getPath()}/*`], groupId),
      )
      .catch(() => {})
      .then(() => readingAgain.whileRead(context));
  },

  /**
   * Where somebody else has changed the entity, the user sees how, and can try again: until it is read, the server
   * would refuse whatever comes from here.
   */
  afterConflict(
    context: Context,
    error: Partial<RequestError>,
    entityPath = context.getPath(),
  ): SyncPromise<unknown> | undefined {
    const { oModel: model } = context;
    if (!model || error.status !== 412) {
      return undefined;
    }
    // deletions that were refused along with it have come back by then
    return SyncPromise.resolve(Promise.resolve())
      .then(() => {
        if (!context.oModel) {
          return undefined;
        }
        const [reader, path] = findReader(context, `${entityPath}/*`);
        const paths = [path, ...findListsBelow(model, entityPath)];
        outdateHidden(model, entityPath);
        return reader.requestSideEffectsInternal(paths, CONFLICT_GROUP);
      })
      .catch(model.getReporter());
  },

  /** The same where the user has gone on to another entity, and the cache alone still has the changed one. */
  afterConflictOutOfView(
    model: ODataModel,
    cache: _Cache,
    entityPath: string,
    error: Partial<RequestError>,
  ): SyncPromise<unknown> | undefined {
    return error.status === 412 && !model.bDestroyed
      ? readFromCache(model, cache, entityPath).catch(model.getReporter())
      : undefined;
  },

  /**
   * A change that has failed goes out with the next one. Where it was that of a customer, the page has had the name read
   * before that, which is the former one's, also by lists that have read the entity apart.
   */
  afterLaterTry(model: ODataModel, cache: _Cache, entityPath: string, editUrl: string): void {
    if (model.bDestroyed) {
      return;
    }
    const places = new Map([[cache, entityPath]]);
    for (const context of sameEntity.findContexts(model.getAllBindings(), `/${editUrl}`)) {
      context
        .withCache((other, path) => places.has(other) || places.set(other, path), '', true)
        .caught();
    }
    for (const [each, path] of places) {
      if (sideEffects.findLeads(each, path).length > 0) {
        readFromCache(model, each, path).catch(model.getReporter());
      }
    }
  },

  /**
   * A property that is read later than its entity can belong to another state, since others have changed the entity.
   * Then all of it is read, and the property once more. What the user has changed there stays based on the former state,
   * so that the server can refuse it.
   */
  catchUp(
    model: ODataModel,
    error: Partial<OutdatedError>,
    read: () => SyncPromise<ModelData>,
  ): SyncPromise<ModelData> {
    const { cache, entity, entityPath } = error.outdated ?? {};
    if (!cache || !entity || model.bDestroyed) {
      throw error;
    }
    const url = _Helper.buildPath(cache.sResourcePath, entityPath);
    const ownChange = cache.mEditUrl2PatchPromise[url];
    if (ownChange) {
      // it may have made the other state
      return ownChange.then(() => read().catch((next) => readingAgain.catchUp(model, next, read)));
    }
    let reading = catchingUp.get(entity);
    if (!reading) {
      reading = readFromCache(model, cache, entityPath!).finally(() => catchingUp.delete(entity));
      catchingUp.set(entity, reading);
    }
    return reading.then(read);
  },

  /** Hands absolute paths to the nearest bindings above that have data of their own. */
  requestInternal(
    context: Context,
    paths: string[],
    groupId?: string,
  ): SyncPromise<unknown> | undefined {
    if (paths.length === 0) {
      return undefined;
    }

    const owner = findOwner(context);
    if (!owner) {
      return undefined;
    }

    const { oBinding: binding, sPath: ownerPath } = owner;
    const relativePaths = _Helper.stripPathPrefix(ownerPath, paths);
    const others = paths.filter((path) => !_Helper.hasPathPrefix(path, ownerPath));
    return SyncPromise.all([
      others.length > 0
        ? binding!.getParentContext()?.requestSideEffectsInternal(others, groupId)
        : undefined,
      relativePaths.length > 0 && binding!.oCache !== undefined
        ? binding!.requestSideEffects(groupId, relativePaths, owner)
        : undefined,
    ]);
  },
};
export default readingAgain;

/** The nearest context from here upwards whose binding has data of its own. There may be none yet. */
function findOwner(context: Context): Context | undefined {
  let owner: Context | undefined;
  for (let each: Context | undefined = context; each; ) {
    const binding: ODataParentBinding = each.oBinding!;
    if (binding.oCache && (!owner || binding.oCache.hasChangeListeners())) {
      owner = each;
    }
    if (owner && binding.getPath()) {
      break;
    }
    if (each.getList()) {
      if (binding.oCache === undefined) {
        return undefined;
      }
      throw new Error(`Not a context binding: ${binding}`);
    }
    each = binding.getParentContext();
  }
  return owner;
}

/**
 * What belongs to an entity and can have changed with it, as the lines of an invoice with their total. A list can't be
 * read while the deletion of a row waits for its user.
 */
function findListsBelow(model: ODataModel, entityPath: string): string[] {
  const lists = model
    .getAllBindings()
    .filter((binding) => binding.isRelative() && 'getContexts' in binding)
    .filter(({ oCache }) => !oCache?.isDeletingInOtherGroup(CONFLICT_GROUP));
  const paths = lists.map((binding) => binding.getResolvedPath() ?? '');
  return [...new Set(paths.filter((path) => path.startsWith(`${entityPath}/`)))];
}

/** A list that has come with the record above it is read from there, and only as a whole. */
function findReader(context: Context, path: string): [reader: Context, path: string] {
  const binding = context.oBinding!;
  const above = binding.oCache === null ? binding.getParentContext() : undefined;
  if (!above) {
    return [context, path];
  }
  const listPath = binding.getResolvedPath()!;
  const isOfList = context.getList() && _Helper.hasPathPrefix(path, listPath);
  return findReader(above, isOfList ? listPath : path);
}

/** What pages are reading for side effects. */
const readings = new WeakMap<Context, Promise<void>>();

/** Several fields can find the same entity outdated. */
const catchingUp = new WeakMap<Entity, SyncPromise<unknown>>();

function readFromCache(model: ODataModel, cache: _Cache, entityPath: string): SyncPromise<unknown> {
  const [, row, path = ''] = /^(\([^/]*)?\/?(.*)$/.exec(entityPath)!;
  // of a collection all is read, and the record with it, which may have a new state
  const collection = /^[^(]+(?=\()/.exec(path)?.[0];
  const paths = collection ? [collection, '*'] : [_Helper.buildPath(path, '*')];
  const reading = SyncPromise.resolve().then(() => {
    const lock = model.lockGroup(CONFLICT_GROUP, cache);
    const all = path ? paths : [...paths, ...sideEffects.findLeads(cache)];
    return row
      ? (cache as ListCache).requestSideEffects(lock, all, [row], true)
      : (cache as SingleCache).requestSideEffects(lock, all);
  });
  return collection ? reading.then(() => showRows(model, cache)) : reading;
}

/** Lists that have come with the data of the cache learn that these have other rows now. */
function showRows(model: ODataModel, cache: _Cache): SyncPromise<unknown> | undefined {
  const owner = model.getAllBindings().find(({ oCache }) => oCache === cache);
  return (owner as ODataParentBinding | undefined)?.refreshDependentListBindingsWithoutCache?.();
}

function toPath(expression: PathExpression): string {
  if (typeof expression === 'string') {
    if (expression === '' || isPropertyPath(expression)) {
      return expression;
    }
  } else if (expression) {
    const { $PropertyPath: property, $NavigationPropertyPath: navigation } = expression;
    if (isPropertyPath(property)) {
      return property!;
    }
    if (typeof navigation === 'string' && !navigation.includes('*')) {
      return navigation;
    }
  }
  throw new Error(`Not an edm:(Navigation)PropertyPath expression: ${JSON.stringify(expression)}`);
}

/** A path may end in "*", which stands for all properties there. */
function isPropertyPath(path: unknown): boolean {
  return typeof path === 'string' && /^(\*|[^*]+(\/\*)?)$/.test(path);
}

function withoutContainer(path: string, container: string): string {
  const start = `/${container}/`;
  if (!path.startsWith(start)) {
    throw new Error(`Path must start with '${start}': ${path}`);
  }
  return path.slice(start.length - 1);
}

/** Absolute, also as those entities know the property that the path only passes through. */
function findReductions(context: Context, paths: string[]): string[] {
  const { oModel: model, oBinding: binding } = context;
  const rootPath = binding!.getRootBinding()!.getResolvedPath()!;
  const reductions = paths.flatMap((path) =>
    model.getMetaModel().getAllPathReductions(_Helper.buildPath(context.getPath(), path), rootPath),
  );
  return [...new Set(reductions)];
}

/** The server must know what was changed before it is asked for the consequences. */
function letChangesGoFirst(context: Context, groupId: string): PromiseLike<unknown> | undefined {
  const { oRequestor: requestor } = context.oModel;
  if (!context.oModel.isAutoGroup(groupId)) {
    return undefined;
  }
  const running = requestor.waitForRunningChangeRequests(groupId);
  const path = context.getPath().slice(1);
  // what leaves now takes the question along, but what has waited for an answer leaves before it
  const first = running.isPending()
    ? running.then(() => requestor.waitForChangesOf(path, groupId))
    : running;
  return first.then(() => {
    requestor.relocateAll(`$parked.${groupId}`, groupId);
  });
}
