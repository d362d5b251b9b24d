/**
 * With automatic `$expand` and `$select` a binding reads what those below it need. Each of them asks once whether
 * the data of the binding can serve it; its needs are then part of the request, or of a later one when that is
 * out. Rows of a list share the answer, as they ask for the same paths.
 */
import Log from '../../../../../base/Log.ts';
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { MetadataValue, QueryOptions } from '../lib/queryOptions.ts';
import type { ODataParentBinding } from '../ODataParentBinding.ts';
import type { ParentContext } from './ownCache.ts';

/** Whether a path can be read from the binding's data. */
export interface Decision {
  canUse: boolean;
  /** The path leads back to where it came from, and is shortened. */
  hasDetour?: boolean;
}

type Options = QueryOptions | undefined | SyncPromise<QueryOptions | undefined>;

const YES: Decision = { canUse: true };
const NO: Decision = { canUse: false };

const childNeeds = {
  /** Answers where the child finds its data; nothing when it has to read them itself. */
  fetchIfChildCanUseCache(
    binding: ODataParentBinding,
    context: Context,
    childPath: string,
    childOptions: Options,
    isProperty?: boolean,
  ): SyncPromise<string | undefined> {
    const { oModel: model } = binding;
    const resolvedPath = model.resolve(childPath, context)!;
    const parentContext = binding.getParentContext();
    const isAnswer = 'oReturnValueContext' in binding && binding.oReturnValueContext === context;
    const takesAll =
      !model.bAutoExpandSelect ||
      (!!binding.oOperation && !isAnswer) ||
      binding.isRootBindingSuspended() ||
      _Helper.isDataAggregation(binding.mParameters);
    if (takesAll) {
      return SyncPromise.resolve(resolvedPath);
    }
    if (readsThroughParent(binding)) {
      const path = _Helper.getRelativePath(resolvedPath, parentContext!.getPath())!;
      return parentContext!
        .getBinding()!
        .fetchIfChildCanUseCache(parentContext!, path, childOptions, isProperty);
    }

    // the entity that an operation has answered has a path of its own
    const basePath = isAnswer ? context.getPath() : binding.getBaseForPathReduction();
    const bindingPath = isAnswer ? context.getPath() : binding.getResolvedPath()!;
    const decision = SyncPromise.all([
      childOptions,
      binding.doFetchOrGetQueryOptions(binding.oContext),
    ]).then(([options, own]) => {
      const needs: Needs = {
        binding,
        context,
        metaPath: _Helper.getMetaPath(childPath),
        options: (options as QueryOptions | undefined) ?? {},
        own: own as QueryOptions | undefined,
        isProperty: !!isProperty,
        bindingPath,
        resolvedPath,
        basePath,
      };
      return getOrMakeDecision(needs);
    });
    binding.aChildCanUseCachePromises.push(decision.catch(() => {}));

    return decision.then(({ canUse, hasDetour }) => {
      if (!canUse) {
        return undefined;
      }
      return hasDetour ? model.getMetaModel().getReducedPath(resolvedPath, basePath) : resolvedPath;
    });
  },

  /** The binding's own options together with what its children have asked for by then. */
  fetchOwnAndChildNeeds(
    binding: ODataParentBinding,
    context: ParentContext,
  ): SyncPromise<QueryOptions | undefined> {
    const own = SyncPromise.resolve(binding.doFetchOrGetQueryOptions(context) as Options);
    const waitForChildren = (): SyncPromise<unknown> => {
      const { aChildCanUseCachePromises: promises } = binding;
      const count = promises.length;
      return SyncPromise.all(promises).then(() =>
        promises.length > count ? waitForChildren() : undefined,
      );
    };

    binding.iCollecting += 1;
    for (const goOn of binding.aWaitingDecisions.splice(0)) {
      goOn();
    }
    // all who are made together with the binding get their say
    const children = SyncPromise.resolve(Promise.resolve()).then(waitForChildren);
    return SyncPromise.all([own, children])
      .finally(() => {
        binding.iCollecting -= 1;
        binding.aChildCanUseCachePromises = [];
      })
      .then(([queryOptions]) => {
        binding.updateAggregatedQueryOptions((queryOptions as QueryOptions | undefined) ?? {});
        selectKeys(binding, context);
        return binding.mAggregatedQueryOptions;
      });
  },

  /** Answers false, and changes nothing, when the needs contradict what is read for others. */
  aggregate(
    binding: ODataParentBinding,
    childOptions: QueryOptions,
    metaPath: string,
    isCacheImmutable?: boolean,
    isProperty?: boolean,
  ): boolean {
    const { mLateQueryOptions: late, mAggregatedQueryOptions: aggregated } = binding;
    const isCollection = (path: string) =>
      !!binding.oModel.getMetaModel().getObject(path)?.$isCollection;
    const merge = (target: QueryOptions, isLate: boolean) =>
      mergeLevel(target, childOptions, metaPath, {
        isProperty: !!isProperty,
        refuses: isLate ? isCollection : undefined,
      });

    const target = _Helper.clone((isCacheImmutable && late) || aggregated || {});
    if (!merge(target, !!isCacheImmutable)) {
      return false;
    }
    if (isCacheImmutable) {
      binding.mLateQueryOptions = target;
    } else {
      binding.mAggregatedQueryOptions = target;
      if (late) {
        merge(late, false);
      }
    }
    return true;
  },

  /** Replaces what the binding itself has asked for, but keeps what its children have selected. */
  update(binding: ODataParentBinding, own: QueryOptions): void {
    const { mAggregatedQueryOptions: aggregated, bAggregatedQueryOptionsInitial: isInitial } =
      binding;
    if (!aggregated) {
      return;
    }
    for (const name of new Set([...Object.keys(aggregated), ...Object.keys(own)])) {
      if (!isInitial && (name === '$select' || name === '$expand')) {
        continue;
      }
      if (own[name] === undefined) {
        delete aggregated[name];
      } else {
        aggregated[name] = _Helper.clone(own[name]);
      }
    }

    if (aggregated.$select?.length === 0) {
      const [first] = Object.keys(aggregated.$expand ?? {});
      if (first) {
        // an empty selection would mean everything
        aggregated.$select = [first];
      } else {
        delete aggregated.$select;
      }
    }
  },
};
export default childNeeds;

interface Needs {
  binding: ODataParentBinding;
  /** The one that the child depends on. */
  context: Context;
  /** From the context to what the child shows. */
  metaPath: string;
  options: QueryOptions;
  isProperty: boolean;
  /**
   * What the binding reads for itself, and where it was when it was asked: before the metadata are there, it may go to
   * another context, and end if it belongs to a template.
   */
  own: QueryOptions | undefined;
  bindingPath: string;
  resolvedPath: string;
  basePath: string;
}

/** What is being created has no data on the server; until it has, the children are served here. */
function readsThroughParent(binding: ODataParentBinding): boolean {
  return (
    binding.oCache === null &&
    binding.iCollecting === 0 &&
    !!binding.getParentContext() &&
    !binding.isTransient()
  );
}

function getOrMakeDecision(needs: Needs): SyncPromise<Decision> {
  const { binding, metaPath, options } = needs;
  const { mCanUseCachePromiseByChildPath: decisions } = binding;
  const key = _Helper.isEmptyObject(options) ? metaPath : metaPath + JSON.stringify(options);
  const known = decisions?.[key];
  if (known) {
    return known;
  }

  const decision = decide(needs);
  if (decisions) {
    decisions[key] = decision;
    decision.catch(() => {
      delete decisions[key];
    });
  }
  return decision;
}

function decide(needs: Needs): SyncPromise<Decision> {
  const { binding, context, metaPath, options, own, bindingPath, resolvedPath, basePath } = needs;
  const { oModel: model } = binding;
  const metaModel = model.getMetaModel();
  const fetchMetadata = (path: string) => metaModel.fetchObject(path);
  const contextMetaPath = _Helper.getMetaPath(context.getPath());

  // annotations come with what they belong to; those of the client are here
  const selectedPath = metaPath.replace(/\/?@.*$/s, '');
  if (metaPath === '$count' || (selectedPath === '' && metaPath !== '')) {
    return SyncPromise.resolve(YES);
  }
  return SyncPromise.all([
    fetchMetadata(`${contextMetaPath}/`),
    selectedPath
      ? _Helper.fetchPropertyAndType(
          fetchMetadata,
          `${contextMetaPath}/${selectedPath.replace(/\/\$count$/, '')}`,
        )
      : true,
  ]).then(([type, property]) => {
    const reducedPath = metaModel.getReducedPath(resolvedPath, basePath);
    const hasDetour = reducedPath !== resolvedPath;
    if (!_Helper.hasPathPrefix(reducedPath, bindingPath)) {
      return askAbove(needs, reducedPath);
    }

    beginAggregation(binding, own, type);
    if (selectedPath.endsWith('/$count')) {
      const { $expand = {} } = binding.mAggregatedQueryOptions ?? {};
      return { canUse: selectedPath.slice(0, -'/$count'.length) in $expand, hasDetour };
    }
    if (!property && !selectedPath.endsWith('*')) {
      Log.error(
        `The path '${selectedPath}' leads to no property, so that it cannot be selected`,
        contextMetaPath,
        'kaw.ui.model.odata.v4.ODataParentBinding',
      );
      return NO;
    }

    const childMetaPath = hasDetour
      ? _Helper.getRelativePath(_Helper.getMetaPath(reducedPath), contextMetaPath)
      : selectedPath;
    const wrapped =
      childMetaPath === undefined
        ? undefined
        : _Helper.wrapChildQueryOptions(contextMetaPath, childMetaPath, options, fetchMetadata);
    return wrapped
      ? merge(needs, wrapped, contextMetaPath).then((canUse) => ({ canUse, hasDetour }))
      : NO;
  });
}

/** The path leads back above the binding, so that another one has the data. */
function askAbove(
  { binding, context, metaPath, options, isProperty }: Needs,
  reducedPath: string,
): SyncPromise<Decision> {
  let above = binding.getParentContext();
  while (above && !_Helper.hasPathPrefix(reducedPath, above.getPath())) {
    above = above.getBinding()!.getParentContext();
  }
  if (!above) {
    return SyncPromise.resolve(NO);
  }
  const path = _Helper.getRelativePath(reducedPath, above.getPath())!;
  const relativeContextPath = binding.getRelativePath(context.getPath())!;
  binding.mChildPathsReducedToParent[
    _Helper.buildPath(_Helper.getMetaPath(relativeContextPath), metaPath)
  ] = true;
  return above
    .getBinding()!
    .fetchIfChildCanUseCache(above, path, options, isProperty)
    .then((found) => ({ canUse: !!found, hasDetour: true }));
}

/** Without their keys, entities could not be told apart. */
function selectKeys(binding: ODataParentBinding, context: ParentContext): void {
  const { oModel: model, mAggregatedQueryOptions: options } = binding;
  const path = model.resolve(binding.sPath, context);
  if (options?.$select && path) {
    const type = model.getMetaModel().getObject(`${_Helper.getMetaPath(path)}/`);
    _Helper.selectKeyProperties(options, type);
  }
}

function beginAggregation(
  binding: ODataParentBinding,
  own: QueryOptions | undefined,
  type: MetadataValue,
): void {
  if (binding.bAggregatedQueryOptionsInitial) {
    const aggregated = _Helper.clone(own ?? {});
    _Helper.selectKeyProperties(aggregated, type);
    binding.mAggregatedQueryOptions = aggregated;
    binding.bAggregatedQueryOptionsInitial = false;
  }
}

/** Adds the needs to the request that is still to come, or to what is read later. */
function merge(needs: Needs, wrapped: QueryOptions, metaPath: string): SyncPromise<boolean> {
  const { binding, context, options, isProperty, resolvedPath } = needs;
  const { oCache: cache, oModel: model } = binding;
  if (cache === undefined && binding.iCollecting === 0) {
    return waitForCache(binding).then(() => merge(needs, wrapped, metaPath));
  }
  if (readsThroughParent(binding)) {
    return binding
      .fetchIfChildCanUseCache(context, resolvedPath, options, isProperty)
      .then((path) => !!path);
  }

  const isImmutable = !!cache && (cache.hasSentRequest() || cache.bSharedRequest);
  const isMerged = binding.aggregateQueryOptions(wrapped, metaPath, isImmutable, isProperty);
  if (isMerged && isImmutable) {
    cache.setLateQueryOptions(binding.mLateQueryOptions);
  } else if (isMerged && cache) {
    const options = { ...model.mUriParameters, ...binding.mAggregatedQueryOptions };
    binding.mCacheQueryOptions = options;
    cache.setQueryOptions(options);
  }
  return SyncPromise.resolve(isMerged);
}

/** Or for the next decision about the cache: that one waits for the children itself. */
function waitForCache(binding: ODataParentBinding): SyncPromise<unknown> {
  return new SyncPromise((resolve, reject) => {
    binding.aWaitingDecisions.push(() => resolve(undefined));
    binding.oCachePromise.then(resolve, reject);
  });
}

// merging options

interface MergeRules {
  isProperty: boolean;
  /** For the path of a navigation property that the target does not expand yet. */
  refuses?: (metaPath: string) => boolean;
}

function mergeLevel(
  target: QueryOptions,
  child: QueryOptions,
  metaPath: string,
  rules: MergeRules,
  isNested = false,
  isNew = false,
): boolean {
  const isMissing = (name: string) =>
    !Object.hasOwn(child, name) && !['$count', '$expand', '$select'].includes(name);
  if (isNested && !rules.isProperty && Object.keys(target).some(isMissing)) {
    return false;
  }

  return Object.entries(child).every(([name, value]) => {
    switch (name) {
      case '$count':
        if (value) {
          target.$count = true;
        }
        return true;
      case '$select':
        _Helper.addToSelect(target, value as string[]);
        return true;
      case '$expand':
        return mergeExpand(target, value as Record<string, QueryOptions>, metaPath, rules);
      default:
        if (isNew) {
          target[name] = value;
        }
        return value === target[name];
    }
  });
}

function mergeExpand(
  target: QueryOptions,
  expanded: Record<string, QueryOptions>,
  metaPath: string,
  rules: MergeRules,
): boolean {
  const known = (target.$expand ??= {});
  return Object.entries(expanded).every(([path, options]) => {
    const expandedPath = `${metaPath}/${path}`;
    const isNew = !Object.hasOwn(known, path);
    if (isNew) {
      if (rules.refuses?.(expandedPath)) {
        return false;
      }
      known[path] = {};
    }
    return mergeLevel(known[path]!, options, expandedPath, rules, true, isNew);
  });
}
