/**
 * The contexts of a list, created rows first. Every context in the array knows its index: created rows count from
 * -1 down, those of the server from 0 up. Contexts that leave are kept for a while, so that the same entity
 * gets the same context again.
 */
import type ChangeReason from '../../../ChangeReason.ts';
import type { PropertyBinding } from '../../../PropertyBinding.ts';
import { Context } from '../Context.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity, EntityList } from '../lib/cache/types.ts';
import type { AnyBinding } from '../ODataBinding.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

const contextArray = {
  /** Makes contexts for data where there are none yet. Answers whether rows or their number have changed. */
  create(
    binding: ODataListBinding,
    start: number,
    data: EntityList,
    onlyCreates?: boolean,
  ): boolean {
    const { aContexts: contexts } = binding;
    const isBeyondEnd = start > contexts.length;
    let hasChanged = false;

    for (let offset = 0; offset < data.length; offset++) {
      const element: Entity | undefined = data[offset];
      const position = start + offset;
      if (element && !contexts[position]) {
        contexts[position] = findOrCreate(binding, element, position - binding.iCreatedContexts);
        hasChanged = true;
      }
    }
    if (onlyCreates) {
      return hasChanged;
    }
    const hasNewLength = updateLength(binding, start, data, isBeyondEnd);
    if (!contextArray.isWaiting(binding)) {
      contextArray.leaveFormerRowsLater(binding);
    }
    return hasNewLength || hasChanged;
  },

  /**
   * When the control has taken its new rows. What is being typed into one that leaves is saved only then; and where the
   * list is being read once more, the control still shows them. They stay until the next time while somebody is typing
   * into a form for one of them.
   */
  leaveFormerRowsLater(binding: ODataListBinding): void {
    const paths = Object.keys(binding.mPreviousContextsByPath);
    const cache = binding.oCache;
    const former = cache?.mFormerElements;
    if (paths.length === 0 && (!former || Object.keys(former).length === 0)) {
      return;
    }
    binding.oModel.addPrerenderingTask(() => {
      const leaving = Object.values(binding.mPreviousContextsByPath ?? {});
      if (binding.getRunningRead() || binding.hasUnseenRows || areTypedInto(leaving)) {
        return;
      }
      if (cache?.mFormerElements === former) {
        cache?.forgetFormerElements();
      }
      binding.destroyPreviousContexts(paths);
    });
  },

  /** Whether the control still shows former rows where the server has ended its page early. */
  isWaiting({
    aContexts: contexts,
    iCreatedContexts: created,
    iCurrentBegin: begin,
    iCurrentEnd,
    iMaxLength,
  }: ODataListBinding): boolean {
    const end = Math.min(iCurrentEnd, iMaxLength + created, contexts.length + 1);
    return (
      contexts.slice(begin, end).length < end - begin ||
      contexts.slice(begin, end).includes(undefined)
    );
  },

  /** Of the created rows, those that the data counts. */
  countActive({ aContexts: contexts, iCreatedContexts: created }: ODataListBinding): number {
    return contexts.slice(0, created).filter((context) => !context!.isInactive()).length;
  },

  /** Whether the list shows rows that the entity above no longer has, or not all that it has now. */
  isOutdated(binding: ODataListBinding): boolean {
    const { aContexts: contexts, bLengthFinal: isFinal, iMaxLength } = binding;
    const rows = binding.getRunningRead() ? undefined : getRowsAbove(binding);
    if (!rows || binding.iCurrentEnd === 0) {
      return false;
    }
    if (contexts.length === 0 && !isFinal) {
      // its rows were not there yet when the list above was read once more
      return true;
    }
    const { $count: count } = rows;
    const isOther = (context: Context | undefined, index: number) => {
      const row: Entity | undefined = rows[index];
      const isSaved = !!context && !context.isTransient();
      return isSaved && (!row || context.getPath() !== pathOf(binding, row, index));
    };
    // where the service has ended the page, nobody has counted the rows, and more can follow
    const isOtherCount =
      count === undefined || count - contextArray.countActive(binding) !== iMaxLength;
    return (isFinal && isOtherCount) || contexts.some(isOther);
  },

  /**
   * The entity above was read again, and which of its rows are new has changed with that: some have been saved meanwhile,
   * or come back only now. Answers whether the list has followed.
   */
  followNewRows(binding: ODataListBinding): boolean {
    const { iCreatedContexts: created } = binding;
    const rows = binding.isTransient() ? undefined : getRowsAbove(binding);
    if (!rows || (rows.$created ?? 0) === created) {
      return false;
    }
    contextArray.reset(binding);
    return binding.iCreatedContexts !== created;
  },

  /** Gives the contexts from the position on the indices that belong to their places. */
  renumber(binding: ODataListBinding, from = 0, to = binding.aContexts.length): void {
    for (let position = from; position < to; position++) {
      const context = binding.aContexts[position];
      if (context) {
        context.iIndex = position - binding.iCreatedContexts;
      }
    }
  },

  /** A created row takes its place among the others: before them, or at the edge to the rows of the server. */
  insert(
    binding: ODataListBinding,
    context: Context,
    modelIndex?: number,
    isAtInnerEdge?: boolean,
  ): void {
    const { aContexts: contexts } = binding;
    if (modelIndex !== undefined) {
      contexts.splice(modelIndex, 0, context);
      contextArray.renumber(binding, modelIndex + 1);
      binding.iMaxLength += 1;
      return;
    }
    contexts.splice(isAtInnerEdge ? binding.iCreatedContexts : 0, 0, context);
    binding.iCreatedContexts += 1;
    contextArray.renumber(binding, 0, binding.iCreatedContexts);
  },

  /** The same contexts are there again if their rows come back. */
  takeOut(binding: ODataListBinding, position: number, count: number): void {
    for (const context of binding.aContexts.splice(position, count)) {
      if (context) {
        binding.mPreviousContextsByPath[context.getPath()] = context;
        context.iIndex = undefined;
      }
    }
  },

  removeCreated(binding: ODataListBinding, context: Context): void {
    const { aContexts: contexts } = binding;
    const position = contexts.indexOf(context);
    if (position < 0) {
      return;
    }
    if (binding.mParameters.$$aggregation) {
      binding.iMaxLength -= 1;
      contexts.splice(position, 1);
      contextArray.renumber(binding, position);
    } else {
      binding.iCreatedContexts -= 1;
      contexts.splice(position, 1);
      contextArray.renumber(binding, 0, binding.iCreatedContexts);
    }

    context.iIndex = undefined;
    if (!context.isEffectivelyKeptAlive()) {
      binding.destroyLater(context);
    }
  },

  /**
   * Forgets what was read. New rows belong to the data: those of the list's own stay, and those of the entity above are
   * there again if the list still shows these. Without a reason the control goes on with its window.
   */
  reset(binding: ODataListBinding, reason?: ChangeReason, groupId?: string): void {
    const { iCurrentBegin, iCurrentEnd } = binding;
    contextArray.forget(binding, findLasting(binding, groupId));
    binding.restoreCreated();
    if (!reason) {
      Object.assign(binding, { iCurrentBegin, iCurrentEnd });
    } else if (binding.isRootBindingSuspended()) {
      binding.setResumeChangeReason(reason);
    } else if (binding.isResolved() && !(iCurrentEnd === 0 && reason === 'Change')) {
      binding.sChangeReason = reason;
      binding._fireRefresh({ reason });
    }
  },

  /** All rows leave but the given created ones. */
  forget(binding: ODataListBinding, kept: Context[] = []): void {
    for (const context of binding.aContexts) {
      if (context && !kept.includes(context)) {
        binding.mPreviousContextsByPath[context.getPath()] = context;
      }
    }
    binding.aContexts = kept;
    binding.iCreatedContexts = kept.length;
    contextArray.renumber(binding);
    binding.iCurrentBegin = 0;
    binding.iCurrentEnd = 0;
    binding.iMaxLength = Number.POSITIVE_INFINITY;
    binding.bLengthFinal = false;
  },

  /** The user sees created rows behind the others, if the first of them was added there. */
  getInViewOrder(
    binding: ODataListBinding,
    start: number,
    length: number,
  ): (Context | undefined)[] {
    const { aContexts: contexts } = binding;
    if (!binding.isFirstCreateAtEnd()) {
      return contexts.slice(start, start + length);
    }
    const count = Math.min(length, binding.getLength() - start);
    return Array.from(
      { length: Math.max(count, 0) },
      (_none, offset) => contexts[binding.getModelIndex(start + offset)],
    );
  },

  getModelIndex(binding: ODataListBinding, viewIndex: number): number {
    const { iCreatedContexts: created, iMaxLength: length } = binding;
    if (!binding.isFirstCreateAtEnd()) {
      return viewIndex;
    }
    // the first one to be added comes first
    return viewIndex < length ? viewIndex + created : created - 1 - (viewIndex - length);
  },

  /** With paths, contexts stay that the application keeps alive or whose deletion may still fail. */
  destroyPrevious(binding: ODataListBinding, paths?: string[]): void {
    const { mPreviousContextsByPath: previous, oCache: cache, oHeaderContext: header } = binding;
    for (const path of paths ?? Object.keys(previous ?? {})) {
      const context = previous?.[path];
      if (!context) {
        continue;
      }
      const position = context.getModelIndex();
      if (position !== undefined && binding.aContexts?.[position] === context) {
        // its row has come back since
        delete previous[path];
        continue;
      }
      const isNeeded =
        context.isEffectivelyKeptAlive() ||
        context.isOutOfPlace() ||
        !!context.oDeletePromise?.isPending();
      if (paths && isNeeded) {
        context.iIndex = undefined;
        readIfFormer(binding, context);
        continue;
      }
      delete previous[path];
      if (!context.isTransient()) {
        if (context.iIndex === undefined && cache && header) {
          const predicate = _Helper.getRelativePath(path, header.getPath());
          // a change that still waits is sent with the state that stands there
          if (predicate && !cache.hasPendingChangesForPath(predicate)) {
            cache.removeKeptElement(predicate);
          }
        }
        context.destroy();
      }
    }
  },
};
export default contextArray;

/** Whether the user is in a field for one of the rows, or for a part of it. */
function areTypedInto(rows: Context[]): boolean {
  const isTypedInto = (binding: AnyBinding): boolean =>
    !!((binding._composite ?? binding) as Partial<PropertyBinding>).isTypedInto?.() ||
    areTypedInto((binding as Partial<ODataListBinding>).getOwnContexts?.() ?? []);
  return rows.some((row) => row.oModel?.getDependentBindings(row).some(isTypedInto));
}

/**
 * The created rows that the list's own data keep, or are still to get. What is sent together with the reading comes back
 * with it.
 */
function findLasting(binding: ODataListBinding, groupId: string | undefined): Context[] {
  const { oCache, oFetchCacheCallToken: token } = binding;
  const cache = oCache === undefined ? token?.oOldCache : oCache;
  if (cache === null) {
    return [];
  }
  const elements = cache?.getLastingCreated(groupId) ?? [];
  const lasting = elements.map((element) => _Helper.getPrivateAnnotation(element, 'context'));
  const created = binding.aContexts.slice(0, binding.iCreatedContexts) as Context[];
  return created.filter(
    (context) => lasting.includes(context) || (context.isTransient() && !context.oNewEntity),
  );
}

/** Nothing for a list that has data of its own, or while the entity above is being read again. */
function getRowsAbove({
  oCache: cache,
  oContext: parent,
  sPath: path,
  sReducedPath: reducedPath = path,
}: ODataListBinding): EntityList | undefined {
  const rows: unknown =
    cache === null && parent instanceof Context && !parent.getList()?.isAwaited(parent)
      ? parent.getValue(reducedPath)
      : undefined;
  return Array.isArray(rows) ? rows : undefined;
}

function pathOf(binding: ODataListBinding, element: Entity, index: number): string {
  const predicate: string | undefined = _Helper.getPrivateAnnotation(element, 'predicate');
  return `${binding.getResolvedPath()}${predicate ?? `/${index}`}`;
}

function findOrCreate(binding: ODataListBinding, element: Entity, index: number): Context {
  const { mPreviousContextsByPath: previous, oModel: model } = binding;
  const path = pathOf(binding, element, index);

  const former = previous[path];
  const isNode = !!binding.mParameters.$$aggregation?.hierarchyQualifier;
  if (former && (isNode || !former.isTransient())) {
    delete previous[path];
    former.iIndex = index;
    if (!isNode) {
      // a new row that is saved goes on as one of the others, also in the form where its user is typing
      former.oSyncCreatePromise = undefined;
    }
    former.checkUpdate();
    return former;
  }
  if (former) {
    // another context stands for its row now
    former.iIndex = undefined;
  }

  const creator: Context | undefined = _Helper.getPrivateAnnotation(element, 'context');
  if (creator?.getBinding() === binding) {
    creator.iIndex = index;
    if (previous[creator.getPath()] === creator) {
      delete previous[creator.getPath()];
    }
    creator.checkUpdate();
    return creator;
  }

  const context = Context.create(model, binding, path, index);
  context.doSetSelected(!!binding.oHeaderContext?.isSelected());
  return context;
}

/** Nobody has asked for a row that was kept only when the list was being read, and it may have changed or gone. */
function readIfFormer(binding: ODataListBinding, context: Context): void {
  const { mParameters: parameters, oCache: cache, oHeaderContext: header, oModel: model } = binding;
  const predicate = header && _Helper.getRelativePath(context.getPath(), header.getPath());
  if (
    predicate &&
    !parameters.$$aggregation &&
    cache?.settleFormer(predicate) &&
    !context.isDeleted() &&
    !context.hasPendingChanges()
  ) {
    binding.refreshSingle(context, binding.lockGroup(), true).catch(model.getReporter());
  }
}

/** Answers whether the list has turned out to be shorter, or its length is known now or no longer. */
function updateLength(
  binding: ODataListBinding,
  start: number,
  data: EntityList,
  isBeyondEnd: boolean,
): boolean {
  const { aContexts: contexts, bLengthFinal: wasFinal, iCreatedContexts: created } = binding;
  let isShorter = false;

  if (data.$count !== undefined) {
    binding.bLengthFinal = true;
    // created rows can be yet to come into the data
    binding.iMaxLength = Math.max(data.$count - contextArray.countActive(binding), 0);
    isShorter = shrink(binding);
  } else {
    if (data.length === 0) {
      binding.iMaxLength = start - created;
      isShorter = shrink(binding);
    } else if (contexts.length > binding.iMaxLength + created) {
      binding.iMaxLength = Number.POSITIVE_INFINITY;
    }
    if (!(isBeyondEnd && data.length === 0)) {
      binding.bLengthFinal = contexts.length === binding.iMaxLength + created;
    }
  }
  return isShorter || binding.bLengthFinal !== wasFinal;
}

function shrink(binding: ODataListBinding): boolean {
  const { aContexts: contexts } = binding;
  let end = binding.iMaxLength + binding.iCreatedContexts;
  if (contexts.length <= end) {
    return false;
  }
  for (const context of contexts.splice(end)) {
    context?.destroy();
  }
  while (end > 0 && !contexts[end - 1]) {
    end -= 1;
  }
  contexts.length = end;
  return true;
}
