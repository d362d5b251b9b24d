/**
 * Rows that the client creates. They stand together at one end of the list until it is read anew, and are sent as
 * soon as they are active. The rows of an entity that is being created itself go along with it.
 */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ParentContext } from '../binding/ownCache.ts';
import { Context } from '../Context.ts';
import savedPart from '../context/savedPart.ts';
import { _AggregationCache } from '../lib/_AggregationCache.ts';
import { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import { Creation } from '../lib/cache/Creation.ts';
import { SingleCache } from '../lib/cache/SingleCache.ts';
import type { Entity } from '../lib/cache/types.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import contextArray from './contextArray.ts';
import createdParts, { type CreatedPart } from './createdParts.ts';
import partsAbove from './partsAbove.ts';
import sharedRows from './sharedRows.ts';
import tree from './tree.ts';

const COMPONENT = 'kaw.ui.model.odata.v4.ODataListBinding';

export interface NewRow {
  initialData?: Entity;
  /** Whether the entity is not read again when it is saved. */
  skipsRefresh?: boolean;
  isAtEnd?: boolean;
  /** Whether it waits until the user has changed something in it. */
  isInactive?: boolean;
}

const creation = {
  create(binding: ODataListBinding, row: NewRow): Context {
    const { oModel: model } = binding;
    const { initialData, isAtEnd = false, isInactive = false } = row;
    const listPath = binding.getResolvedPath();
    checkCreation(binding, listPath, row);
    if (!isInactive) {
      readOwnerAgain(binding);
    }

    const transientPredicate = `($uid=${_Helper.uid()})`;
    // those of an entity that is being created stand in the order in which they are sent
    const areAtEnd = binding.isTransient() ? false : (binding.isFirstCreateAtEnd() ?? isAtEnd);
    const isAtInnerEdge = areAtEnd !== isAtEnd;
    const updateGroupId = binding.getUpdateGroupId();
    const groupId = isInactive ? `$inactive.${updateGroupId}` : updateGroupId;
    const path = `${listPath}${transientPredicate}`;
    const isNode = !!binding.mParameters.$$aggregation;
    const modelIndex = isNode ? findPlace(binding, initialData) : undefined;
    // while the tree is being read it comes into the list with that
    const isPlaced = !isNode || modelIndex !== undefined;
    const index = isPlaced ? (modelIndex ?? -binding.iCreatedContexts - 1) : undefined;
    const context = Context.create(model, binding, path, index, undefined, isInactive);
    context.isAtEnd = areAtEnd;

    const tellOthers = sharedRows.connect(binding);
    const reading = createdParts.getReading(binding);
    const resourcePath = binding.fetchResourcePath() as SyncPromise<string>;
    const postPath = reading ? reading.catch(() => {}).then(() => resourcePath) : resourcePath;
    const groupLock = lockAfter(binding, groupId, reading);
    const saved = send(binding, context, (...callbacks) =>
      binding.createInCache(
        groupLock,
        postPath,
        listPath!,
        transientPredicate,
        initialData,
        isAtInnerEdge,
        ...callbacks,
      ),
    );
    if (saved.isRejected()) {
      saved.caught();
      groupLock.unlock(true);
      context.destroy();
      throw saved.getResult();
    }

    context.setCreated(saved);
    if (binding.isTransient()) {
      holdSave(binding, context, groupId);
    }
    annotate(context);
    saved.then(
      (entity) => {
        partsAbove.outdate(binding);
        finish(binding, context, entity, !!row.skipsRefresh);
      },
      (error) => {
        groupLock.unlock(true);
        giveUp(binding, context, error);
      },
    );
    if (isPlaced) {
      binding.insertContext(context, modelIndex, isAtInnerEdge);
      binding._fireChange({ reason: 'Add' });
      tellOthers('Change');
    }
    return context;
  },

  /** The data that the list shows say which new rows it has, and in which order. */
  restore(binding: ODataListBinding): void {
    binding
      .fetchSettledCache()
      .then((own) =>
        own || !binding.mParameters.$$aggregation
          ? binding.withCache((cache, path) => cache.getCreatedElements(path))
          : [],
      )
      .then((elements = []) => {
        if (!binding.aContexts || binding.aContexts.length > binding.iCreatedContexts) {
          return;
        }
        const known = elements.map((element) => findCreator(binding, element));
        // they wait for a record that is still being read, and come into its data before the others
        const awaited = (binding.aContexts as Context[]).filter((row) => !known.includes(row));
        for (const context of known) {
          delete binding.mPreviousContextsByPath[context.getPath()];
          // the data can be others by now
          context.checkUpdate();
        }
        binding.aContexts = [...awaited, ...known];
        binding.iCreatedContexts = binding.aContexts.length;
        binding.renumberContexts();
      })
      .catch(binding.oModel.getReporter());
  },

  // rows of an entity that is being created

  checkDeep(binding: ODataListBinding): void {
    const context = binding.oContext as Context;
    if (!binding.oModel.bAutoExpandSelect) {
      throw new Error('Deep create is only supported with autoExpandSelect');
    }
    if (isAggregated(binding)) {
      throw new Error('Deep create is not supported with data aggregation');
    }
    if (!context.isTransient()) {
      throw new Error('Unexpected ODataContextBinding in deep create');
    }
    if (binding.sPath.includes('/')) {
      throw new Error(`Invalid path '${binding.sPath}' in deep create`);
    }
  },

  /** Answers true where the binding must have no cache: its rows belong to the entity above then. */
  prepareDeep(
    binding: ODataListBinding,
    context: ParentContext,
    queryOptions?: QueryOptions,
  ): boolean {
    if (!(context instanceof Context) || !context.getPath().includes('($uid=')) {
      return !queryOptions || Context.isBelowVirtual(context);
    }

    binding.mCacheQueryOptions = queryOptions;
    // a form can go back to a new entity that has been taken back meanwhile
    const hasEnded = !context.oModel;
    if (hasEnded || !binding.oModel.bAutoExpandSelect || isAggregated(binding)) {
      return true;
    }
    context
      .withCache(
        (cache, path) => cache.addTransientCollection(path, queryOptions?.$select),
        binding.sPath,
      )
      .catch(binding.oModel.getReporter());
    return true;
  },

  /** The entity above is saved, so that the rows are now those of the server. */
  updateAfterParent(
    binding: ODataListBinding,
    skipsRefresh: boolean | undefined,
    groupId: string | undefined,
    updateDependents: () => SyncPromise<unknown>,
  ): SyncPromise<unknown> {
    const reading = createdParts.getReading(binding);
    if (reading) {
      return reading;
    }
    if (binding.iCreatedContexts === 0 || skipsRefresh) {
      return binding.refreshInternal('', groupId);
    }

    contextArray.forget(binding);
    const completed = binding
      .fetchContexts(0, Number.POSITIVE_INFINITY, 0, _GroupLock.$cached)
      .then(() => {
        binding.iCurrentEnd = binding.aContexts.length;
        return binding.withCache((cache, path) =>
          _Helper.getMissingPropertyPaths(
            cache.getValue(path),
            binding.mAggregatedQueryOptions ?? {},
          ),
        );
      })
      .then((missing) =>
        missing?.length ? binding.requestSideEffects(groupId, missing) : undefined,
      )
      .then(() => {
        binding._fireChange({ reason: 'Change' });
      });
    return SyncPromise.all([completed, updateDependents()]);
  },
};
export default creation;

/** Sums and trees come from the service, which has to know the entity. */
function isAggregated(binding: ODataListBinding): boolean {
  return !!binding.mParameters.$$aggregation || binding.isBelowAggregation();
}

type Callbacks = [onError: (error: Error) => void, onSubmit: () => void, onCancel: () => void];

/** Tells who listens what becomes of the row, which gets the key that the server has given it. */
function send(
  binding: ODataListBinding,
  context: Context,
  create: (...callbacks: Callbacks) => SyncPromise<Entity>,
): SyncPromise<Entity> {
  const path = context.getPath();
  const transientPredicate = path.slice(_Helper.getPredicateIndex(path));
  const listPath = path.slice(1, _Helper.getPredicateIndex(path));
  const tellOthers = sharedRows.connect(binding);
  return create(
    (error) => {
      binding.oModel.reportError(
        `POST on '${listPath}' failed; will be repeated automatically`,
        COMPONENT,
        error,
      );
      binding.fireCreateCompleted({ context, success: false });
    },
    () => binding.fireCreateSent({ context }),
    () => {
      remove(binding, path);
      tellOthers('Remove');
    },
  ).then((entity) => {
    const predicate: string | undefined = _Helper.getPrivateAnnotation(entity, 'predicate');
    if (predicate && context.oModel && binding.aContexts) {
      binding.adjustPredicate(transientPredicate, predicate, context);
      sharedRows.adjustOthers(binding, path, predicate);
    }
    return entity;
  });
}

/** The entity above is saved, and the row is one of those that were added to it before. */
function followPart(
  binding: ODataListBinding,
  { cache, path, collection, element, answer, reading }: CreatedPart,
): void {
  const { oModel: model } = binding;
  const context: Context = _Helper.getPrivateAnnotation(element, 'context');
  const groupId: string = _Helper.getPrivateAnnotation(element, 'transient');
  const groupLock = answer ? undefined : lockAfter(binding, groupId, reading);
  const [resolve, reject] = ['resolve', 'reject'].map((name) =>
    _Helper.getPrivateAnnotation<(result?: unknown) => void>(element, name),
  );
  const postPath = binding.fetchResourcePath() as SyncPromise<string>;
  const saved = send(binding, context, (onError, onSubmit, onCancel) => {
    const part = new Creation(cache, collection, element, {
      postPath: reading.catch(() => {}).then(() => postPath),
      path,
      transientPredicate: _Helper.getPrivateAnnotation(element, 'transientPredicate'),
      onError,
      onSubmit: answer ? undefined : onSubmit,
      onCancel,
    });
    return answer ? part.follow(answer) : part.send(groupLock!);
  });
  context.setCreated(saved);
  saved.then(
    (entity) => {
      binding.readAnewNextTime(cache);
      resolve?.();
      if (groupLock) {
        finish(binding, context, entity, false);
      } else if (context.oModel) {
        createdParts
          .takeOver(context, entity, followPart)
          .then(() => context.updateAfterCreate(true))
          .catch(model.getReporter());
      }
    },
    (error) => {
      groupLock?.unlock(true);
      reject?.(error);
      giveUp(binding, context, error);
    },
  );
}

/** A record that could not be read answers the same for ever, and the row can wait for its data. */
function readOwnerAgain(binding: ODataListBinding): void {
  binding
    .withCache(
      (cache, _path, owner) => {
        if (cache instanceof SingleCache && cache.oPromise?.isRejected()) {
          owner.refreshInternal('', '$auto', true).catch(binding.oModel.getReporter());
        }
      },
      '',
      true,
    )
    .catch(binding.oModel.getReporter());
}

/** A node comes directly below its parent. */
function findPlace(binding: ODataListBinding, initialData?: Entity): number | undefined {
  const parent: Context | null | undefined = initialData?.[clientAnnotations.PARENT_NODE];
  if (binding.oCache?.aElements.$count === undefined) {
    return undefined;
  }
  const position = parent ? binding.getPositionOf(parent) : -1;
  return position === undefined ? undefined : position + 1;
}

function checkCreation(
  binding: ODataListBinding,
  listPath: string | undefined,
  { isAtEnd, isInactive }: NewRow,
): void {
  if (!listPath) {
    throw new Error(`Binding is unresolved: ${binding}`);
  }
  binding.checkSuspended();
  if (_Helper.isDataAggregation(binding.mParameters)) {
    throw new Error(`Cannot create in ${binding} when using data aggregation`);
  }
  if (binding.mParameters.$$aggregation && (isAtEnd || isInactive)) {
    throw new Error(`Nodes are created as active first children in ${binding}`);
  }
  if (binding.bSharedRequest) {
    throw new Error(`${binding} is read-only`);
  }
  if (listPath.includes('($uid=')) {
    if (isInactive) {
      throw new Error(`Must not create an inactive row below an entity that is being created`);
    }
    binding.checkDeepCreate();
  }
  // while the first rows are still being read, a new one takes its place below them
  const isOpen =
    !binding.bLengthFinal && !binding.mQueryOptions.$count && binding.aContexts.length > 0;
  if (isAtEnd && binding.isFirstCreateAtEnd() === undefined && isOpen) {
    throw new Error('Must know the final length to create at the end. Consider setting $count');
  }
}

/** A row that was saved while the list had gone on to another parent has lost its context. */
function findCreator(binding: ODataListBinding, element: Entity): Context {
  const path = pathOf(binding, element);
  // it is not annotated where it has waited for data that could not be read
  const previous = binding.mPreviousContextsByPath[path];
  const known: Context | undefined = _Helper.getPrivateAnnotation(element, 'context', previous);
  if (known?.oModel) {
    return known.getBinding() === binding ? known : sharedRows.adopt(binding, path, known);
  }
  const saved = _Helper.getPrivateAnnotation(element, 'promise', SyncPromise.resolve());
  const context = Context.create(binding.oModel, binding, path, -1, saved);
  context.isAtEnd = !!known?.isAtEnd;
  _Helper.setPrivateAnnotation(element, 'context', context);
  return context;
}

function pathOf(binding: ODataListBinding, element: Entity): string {
  const predicate: string =
    _Helper.getPrivateAnnotation(element, 'predicate') ??
    _Helper.getPrivateAnnotation(element, 'transientPredicate');
  return `${binding.getResolvedPath()}${predicate}`;
}

/** By its data the context is found again. */
function annotate(context: Context): void {
  context
    .fetchValue('', null, true)
    .then((element: Entity | undefined) => {
      if (element) {
        context.oNewEntity = element;
        _Helper.setPrivateAnnotation(element, 'context', context);
      }
    })
    .caught();
}

function finish(
  binding: ODataListBinding,
  context: Context,
  entity: Entity,
  skipsRefresh: boolean,
): void {
  if (!context.oModel) {
    return;
  }
  const taken = createdParts.takeOver(context, entity, followPart);
  if (!binding.aContexts?.includes(context)) {
    const path = context.getPath();
    const { mPreviousContextsByPath: previous = {} } = binding;
    if (binding.aContexts && binding.mParameters.$$aggregation) {
      // the tree has been read before the node was there, which takes its place next time
      previous[path] = context;
      binding.fireCreateCompleted({ context, success: true });
      tree.readAgain(binding).catch(binding.oModel.getReporter());
    } else if (previous[path] === context && isReadAgain(binding, path)) {
      // the row stays in view until the list has been read again, and its user may be typing there
      binding.fireCreateCompleted({ context, success: true });
    } else {
      // the list shows something else by now
      if (previous[path] === context) {
        delete previous[path];
      }
      // parts that were added meanwhile are saved all the same
      taken.then(() => context.destroy()).catch(binding.oModel.getReporter());
    }
    return;
  }
  binding.fireCreateCompleted({ context, success: true });
  // where the record around was read again meanwhile, its fields have not heard of what the server has added
  for (const row of [context, ...sharedRows.findTwins(binding, context.getPath())]) {
    row.checkUpdate();
  }
  taken
    .then((partsWithin) =>
      !context.oModel || context.isDeleted() || binding.isTransient()
        ? undefined
        : update(binding, context, entity, { skipsRefresh, partsWithin }),
    )
    .catch(binding.oModel.getReporter());
}

/** Not where the list shows the rows of another record by now. */
function isReadAgain(binding: ODataListBinding, rowPath: string): boolean {
  const listPath = binding.getResolvedPath();
  return binding.isReading() && !!listPath && _Helper.hasPathPrefix(rowPath, listPath);
}

/** Reads what the server may have made of the new entity, and of what belongs to it. */
function update(
  binding: ODataListBinding,
  context: Context,
  entity: Entity,
  { skipsRefresh, partsWithin }: { skipsRefresh: boolean; partsWithin: string[] },
): SyncPromise<unknown> {
  const { oModel: model } = binding;
  const group = binding.getGroupId();
  const groupId = model.isApiGroup(group) ? '$auto' : group;
  const isDeep = _Helper.getPrivateAnnotation(entity, 'deepCreate');
  const { oCache: cache } = binding;
  if (cache instanceof _AggregationCache && cache.isAmongOthers(entity)) {
    return tree.readAgain(binding, groupId);
  }
  if (cache && !_Helper.hasPrivateAnnotation(entity, 'predicate')) {
    // the service has not said which entity it has made, and nothing can be done with one that has no key
    return binding.refreshInternal('', groupId, false, true);
  }
  if (isDeep) {
    if (!skipsRefresh) {
      readMissing(binding, context, groupId)?.catch(model.getReporter());
    }
    return context.updateAfterCreate(false, groupId);
  }
  if (skipsRefresh) {
    return context.updateAfterCreate(true, groupId);
  }
  if (cache instanceof _AggregationCache) {
    return binding.requestSideEffects(groupId, ['*'], context);
  }
  if (partsWithin.length > 0) {
    // read as a whole, it would lose those that are being created
    const { $select = ['*'], $expand = {} } = getOptions(binding);
    const paths = [...$select, ...Object.keys($expand)];
    const others = paths.filter((path) => !partsWithin.includes(path));
    return binding.requestSideEffects(groupId, others, context);
  }
  return binding.refreshSingle(context, binding.lockGroup(groupId, true));
}

function getOptions({ oCache: cache }: ODataListBinding): QueryOptions {
  return { ...cache?.mQueryOptions, ...cache?.mLateQueryOptions };
}

/** What is created with its parts is answered with them, but without the other entities that it belongs to. */
function readMissing(
  binding: ODataListBinding,
  context: Context,
  groupId: string,
): SyncPromise<unknown> | undefined {
  const { $select = [], $expand = {} } = getOptions(binding);
  const value = context.getValue();
  const missing = [...$select, ...Object.keys($expand)].filter(
    (path) => !path.includes('*') && _Helper.isMissingProperty(value, path),
  );
  return missing.length > 0 ? binding.requestSideEffects(groupId, missing, context) : undefined;
}

/** Who hears of the failure later must find the list without the row, as its data are. */
function remove(binding: ODataListBinding, path: string): void {
  const context = binding.aContexts?.find((each) => each?.getPath() === path);
  if (context) {
    context.resetKeepAlive();
    binding.removeCreated(context);
    binding.fireChangeLater('Remove');
  }
}

function giveUp(binding: ODataListBinding, context: Context, error: RequestError): void {
  if (!error.canceled) {
    const message = `Failed to create ${context.getPath()}`;
    binding.oModel.reportError(message, COMPONENT, error);
    remove(binding, context.getPath());
  }
}

/** For a row that is sent after the reading. A save waits for it, unless the reading may wait for the same save. */
function lockAfter(
  binding: ODataListBinding,
  groupId: string,
  reading: SyncPromise<unknown> | undefined,
): _GroupLock {
  const { oModel: model } = binding;
  const groupLock = model.lockGroup(groupId, binding, true, true);
  if (!reading?.isPending() || (model.isApiGroup(groupId) && binding.getGroupId() !== groupId)) {
    return groupLock;
  }
  groupLock.unlock();
  return groupLock.getUnlockedCopy();
}

/** The entity above may have left without the row. Whoever submits or takes back the changes meanwhile means the row too. */
function holdSave(binding: ODataListBinding, context: Context, groupId: string): void {
  const { oModel: model } = binding;
  const saving = model.isApiGroup(groupId) && savedPart.whileSaving(binding.oContext as Context);
  if (saving) {
    const withdraw = () =>
      context.isDeleted() ? undefined : context.delete().catch(model.getReporter());
    const groupLock = model.lockGroup(groupId, binding, true, true, withdraw);
    saving.finally(() => groupLock.unlock()).caught();
  }
}
