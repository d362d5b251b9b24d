/** Contexts that stay although the list no longer shows them, or does not show them yet. */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { ListCache } from '../lib/cache/ListCache.ts';
import type { Entity } from '../lib/cache/types.ts';
import type { QueryOptions } from '../lib/queryOptions.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import contextArray from './contextArray.ts';

type BeforeDestroy = (() => void) & { $original?: (this: Context) => void };

const keepingRows = {
  /** Without context only the binding is checked. */
  check(binding: ODataListBinding, context?: Context, isKeepAlive?: boolean): void {
    const { mParameters: parameters } = binding;
    if (binding.bRelative && !parameters.$$ownRequest) {
      throw new Error(`Missing $$ownRequest at ${binding}`);
    }
    if (context && context === binding.oHeaderContext) {
      throw new Error(`Unsupported header context ${context}`);
    }
    if (_Helper.isDataAggregation(parameters)) {
      throw new Error(`Unsupported $$aggregation at ${binding}`);
    }
    if (binding.bSharedRequest) {
      throw new Error(`Unsupported $$sharedRequest at ${binding}`);
    }
    const isOutside = context?.iIndex === undefined && !context?.isDeleted();
    if (!isKeepAlive && isOutside && context?.isKeepAlive() && context.hasPendingChanges()) {
      throw new Error(`Not allowed due to pending changes: ${context}`);
    }
  },

  getContext(
    binding: ODataListBinding,
    path: string,
    requestsMessages?: boolean,
    groupId?: string,
  ): Context {
    const known =
      binding.mPreviousContextsByPath[path] ??
      binding.aContexts.find((each) => each?.getPath() === path);
    keepingRows.check(binding);
    binding.checkSuspended();
    binding.checkTransient();
    _Helper.checkGroupId(groupId);

    const context = known ?? createOutside(binding, path, groupId);
    context.setKeepAlive(true, context.fnOnBeforeDestroy, requestsMessages);
    return context;
  },

  getPredicates(binding: ODataListBinding): string[] {
    const { oHeaderContext: header } = binding;
    if (!header) {
      return [];
    }
    return [...Object.values(binding.mPreviousContextsByPath), ...binding.aContexts]
      .filter((context) => context?.isEffectivelyKeptAlive())
      .map((context) => _Helper.getRelativePath(context!.getPath(), header.getPath())!);
  },

  /** Takes over what the model has kept for the collection until this list came. */
  takeCache(
    binding: ODataListBinding,
    resourcePath: string,
    queryOptions: QueryOptions,
  ): ListCache | undefined {
    if (!binding.mParameters.$$getKeepAliveContext) {
      return undefined;
    }
    const temporary = binding.oModel.releaseKeepAliveBinding(`/${resourcePath}`);
    const cache = temporary?.oCache;
    if (!temporary || !cache) {
      return undefined;
    }
    checkSameParameters(binding, temporary);

    const late = _Helper.clone(queryOptions);
    _Helper.aggregateExpandSelect(late, _Helper.clone(temporary.mLateQueryOptions ?? {}));
    binding.mLateQueryOptions = late;
    for (const context of Object.values(temporary.mPreviousContextsByPath)) {
      context.oBinding = binding;
    }
    binding.mPreviousContextsByPath = temporary.mPreviousContextsByPath;
    cache.setQueryOptions(queryOptions, true);

    temporary.oCache = null;
    temporary.oCachePromise = SyncPromise.resolve(null);
    temporary.mPreviousContextsByPath = {};
    temporary.destroy();
    return cache;
  },

  replace(binding: ODataListBinding, old: Context, element: Entity, predicate: string): Context {
    const { mPreviousContextsByPath: previous, oModel: model } = binding;
    const path = `${binding.oHeaderContext!.getPath()}${predicate}`;
    // None while the list is read anew. Who was typing into a new record then still has its former context, though the
    // list shows it with another one
    const row = binding.aContexts.find((each) => each?.getPath() === old.getPath());
    // the list has read the active record itself, without its draft or beside that
    const listed = binding.aContexts.find((each) => each !== old && each?.getPath() === path);
    const known = listed ?? previous[path];
    if (known === old) {
      return old;
    }
    const isGone = !old.getValue();
    if (row && listed) {
      takeOut(binding, row);
    }
    const place = listed ?? row;
    const index = place?.iIndex;
    const context = known ?? Context.create(model, binding, path, index);
    const cache = binding.oCache!;

    if (place) {
      const position = place.getModelIndex()!;
      delete previous[path];
      old.iIndex = undefined;
      place.iIndex = undefined;
      context.iIndex = index;
      binding.aContexts[position] = context;
      cache.doReplaceWith(position, element);
      listed?.checkUpdate();
    } else {
      previous[path] = context;
      cache.addKeptElement(element);
    }

    if (!context.isKeepAlive() && (old.isKeepAlive() || !place)) {
      context.setKeepAlive(true);
      // outside the list, it is there for a form
      context.bKeepAlive = old.bKeepAlive === true || 'shown';
    }
    // the form goes on with the new one, so the end of the old one is no longer its concern
    context.fnOnBeforeDestroy ??= bindCallback(old.fnOnBeforeDestroy, context);
    old.fnOnBeforeDestroy = undefined;
    if (isGone) {
      // the list has been read again since the action
      old.resetKeepAlive();
    }
    if (old.isKeepAlive()) {
      previous[old.getPath()] = old;
    } else {
      binding.destroyLater(old);
    }
    binding._fireChange({ reason: 'Change' });
    return context;
  },

  /** A page may have its list read again before its form goes on with the context, so the first refresh only marks it. */
  releaseUnshown({ mPreviousContextsByPath: previous, oModel: model }: ODataListBinding): void {
    for (const context of Object.values(previous)) {
      if (typeof context.bKeepAlive !== 'string') {
        continue;
      }
      const isNeeded =
        model.getDependentBindings(context).length > 0 || context.hasPendingChanges();
      if (!isNeeded && context.bKeepAlive === 'unshown') {
        context.setKeepAlive(false);
      } else {
        context.bKeepAlive = isNeeded ? 'shown' : 'unshown';
      }
    }
  },

  /** The selected rows that still belong to the list, in its order. */
  requestSelected(binding: ODataListBinding, groupId?: string): Promise<Context[]> {
    const { mParameters: parameters, oHeaderContext: header } = binding;
    if (binding.bSharedRequest) {
      throw new Error(`Unsupported $$sharedRequest at ${binding}`);
    }
    if ('$$aggregation' in parameters) {
      throw new Error(`Unsupported $$aggregation at ${binding}`);
    }
    binding.checkSuspended();
    binding.checkTransient();
    if (header?.isSelected()) {
      throw new Error(`Unsupported "Select All": ${header}`);
    }
    if (binding.hasPendingChanges()) {
      throw new Error('Unsupported pending changes');
    }
    _Helper.checkGroupId(groupId);

    const path = binding.getResolvedPath() ?? '';
    const byPredicate = new Map(
      binding
        ._getAllExistingContexts()
        .filter((context) => context.isSelected())
        .map((context) => [context.getPath().slice(path.length), context]),
    );
    if (byPredicate.size === 0) {
      return Promise.resolve([]);
    }
    return Promise.resolve(
      binding.oCachePromise.then((cache) =>
        cache!.requestFilteredOrderedPredicates(
          [...byPredicate.keys()],
          binding.lockGroup(groupId),
        ),
      ),
    ).then((predicates) => predicates.map((predicate) => byPredicate.get(predicate)!));
  },
};
export default keepingRows;

function createOutside(binding: ODataListBinding, path: string, groupId?: string): Context {
  const { oModel: model } = binding;
  const listPath = binding.getResolvedPath();
  const predicateIndex = _Helper.getPredicateIndex(path);
  if (!listPath) {
    throw new Error(`Binding is unresolved: ${binding}`);
  }
  if (path.slice(0, predicateIndex) !== listPath) {
    throw new Error(`${binding}: Not a valid context path: ${path}`);
  }

  const context = Context.create(model, binding, path);
  binding.mPreviousContextsByPath[path] = context;
  binding.oCachePromise
    .then((cache) => {
      const element: Entity = {};
      _Helper.setPrivateAnnotation(element, 'predicate', path.slice(predicateIndex));
      if (groupId) {
        _Helper.setPrivateAnnotation(element, 'groupId', groupId);
      }
      cache!.addKeptElement(element);
    })
    .caught();
  // whatever is asked for makes the entity known
  model
    .getMetaModel()
    .fetchObject(`${_Helper.getMetaPath(path)}/`)
    .then((type) => context.requestProperty(_Helper.getKeyPaths(type)))
    .catch(model.getReporter());
  return context;
}

/** The row leaves the list. Its data stay for a form that still shows them. */
function takeOut(binding: ODataListBinding, context: Context): void {
  const position = context.getModelIndex()!;
  const cache = binding.oCache!;
  const element = cache.aElements[position]!;
  cache.removeElement(position, _Helper.getPrivateAnnotation(element, 'predicate'));
  cache.addKeptElement(element);

  if (context.iIndex! < 0) {
    contextArray.removeCreated(binding, context);
  } else {
    contextArray.takeOut(binding, position, 1);
    binding.iMaxLength -= 1;
    binding.renumberContexts();
  }
}

function checkSameParameters(binding: ODataListBinding, temporary: ODataListBinding): void {
  const own = binding.mParameters;
  const other = temporary.mParameters;
  const isCompared = (name: string) =>
    !name.startsWith('$') || name === '$$patchWithoutSideEffects' || name === '$$updateGroupId';
  const different = [...Object.keys(own), ...Object.keys(other)].find(
    (name) => isCompared(name) && own[name] !== other[name],
  );
  if (different) {
    throw new Error(`${binding}: parameter does not match getKeepAliveContext: ${different}`);
  }
}

/** The callback was made for the old context, and belongs to the new one as well. */
function bindCallback(
  callback: BeforeDestroy | undefined,
  context: Context,
): BeforeDestroy | undefined {
  if (!callback) {
    return undefined;
  }
  const $original = callback.$original ?? callback;
  return Object.assign(() => $original.call(context), { $original });
}
