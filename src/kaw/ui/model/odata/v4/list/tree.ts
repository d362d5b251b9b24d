/**
 * A list of rows that have others below them. Expanding makes room in the array of contexts, collapsing takes them
 * out; the cache knows the tree, and both always agree on what stands where.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import type { _AggregationCache } from '../lib/_AggregationCache.ts';
import { _GroupLock } from '../lib/_GroupLock.ts';
import _Helper from '../lib/_Helper.ts';
import type { Entity } from '../lib/cache/types.ts';
import clientAnnotations from '../lib/clientAnnotations.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import contextArray from './contextArray.ts';

type Found = Context | null | undefined;

const tree = {
  /** Also where nobody shows the list, as the cache has to know what is expanded. */
  readAgain(binding: ODataListBinding, groupId?: string): SyncPromise<unknown> {
    if (!binding.aContexts) {
      return SyncPromise.reject(_Helper.createCanceledError('Binding already destroyed'));
    }
    const group = groupId ?? binding.getGroupId();
    const reading =
      binding.iCurrentEnd === 0
        ? binding.refreshInternal('', group, false, true)
        : binding.requestSideEffects(group, ['']);
    binding.noteRefresh(reading);
    return reading;
  },

  /**
   * While the tree is read again its nodes have no place, though the user still sees them. What is to be done with
   * some then waits for this; nothing is the answer where it need not. A reading that has failed is tried again.
   */
  whenBack(binding: ODataListBinding, ...nodes: Context[]): SyncPromise<void> | undefined {
    const reading = findReading(binding);
    const findMissing = () => nodes.find((node) => !node.oModel || !isInList(binding, node));
    if (!(reading || binding.bReadFailed) || !findMissing()) {
      return undefined;
    }
    const goOn = () => {
      const waiting = binding.aContexts && tree.whenBack(binding, ...nodes);
      const missing = waiting ? undefined : findMissing();
      if (missing) {
        throw _Helper.createCanceledError(`No longer in view: ${missing}`);
      }
      return waiting;
    };
    if (reading) {
      return reading.then(goOn, goOn);
    }
    binding.bReadFailed = false;
    return tree.readAgain(binding).then(goOn);
  },

  expand(
    binding: ODataListBinding,
    node: Context,
    levels: number,
    isSilent = false,
  ): SyncPromise<unknown> {
    binding.checkSuspended();
    checkInList(binding, node, 'Not currently part of the hierarchy: ');
    if (levels > 1) {
      checkHierarchy(binding);
    }
    let isRequested = false;
    const received = (parameters: Record<string, unknown>) => {
      if (isRequested) {
        binding.fireDataReceived(parameters);
      }
    };

    const onDataRequested = () => {
      isRequested = true;
      binding.fireDataRequested();
    };
    const cache = cacheOf(binding);
    const onGiveUp = (count: number) => {
      if (binding.oCache === cache) {
        removeBelow(binding, node, count, isSilent);
      }
    };
    const row: Entity = cache.getValue(predicateOf(binding, node));
    const restoreState = cache.oTreeState.remember(row);
    const expansion = cache
      .expand(binding.lockGroup(), predicateOf(binding, node), levels, onDataRequested, onGiveUp)
      .then(
        (count) => {
          if (binding.oCache !== cache) {
            // the list has been read anew since, and shows the node collapsed
            received({});
            return undefined;
          }
          if (count < 0) {
            return tree.readAgain(binding).catch((error) => {
              // another reading may go on from there
              if (!error.canceled) {
                restoreState();
              }
              throw error;
            });
          }
          if (count > 0) {
            binding.insertGap(findGap(binding, row), count);
            if (!isSilent) {
              binding._fireChange({ reason: 'Change' });
            }
          }
          received({});
          return undefined;
        },
        (error) => {
          received({ error });
          if (levels > 1) {
            // the node has been collapsed for it
            binding._fireChange({ reason: 'Change' });
          }
          throw error;
        },
      );
    if (levels > 1) {
      binding.noteRefresh(expansion);
    }
    return expansion;
  },

  collapse(
    binding: ODataListBinding,
    node: Context,
    all = false,
    isSilent = false,
    knownCount?: number,
  ): void {
    binding.checkSuspended();
    checkInList(binding, node, 'Not currently part of the hierarchy: ');
    if (all) {
      checkHierarchy(binding);
    }
    const keepRows = findKeptRows(binding);
    const count =
      knownCount ??
      cacheOf(binding).collapse(
        predicateOf(binding, node),
        all ? binding.lockGroup() : undefined,
        isSilent,
      );
    keepRows();
    removeBelow(binding, node, count, isSilent);
  },

  insertGap(binding: ODataListBinding, index: number, count: number): void {
    const { aContexts: contexts } = binding;
    if (index >= contexts.length) {
      throw new Error(`Array index out of bounds: ${index}`);
    }
    const behind = contexts.splice(index + 1);
    contexts.length += count;
    for (const context of behind) {
      contexts.push(context);
    }
    binding.renumberContexts();
    binding.iMaxLength += count;
  },

  isAncestorOf(binding: ODataListBinding, ancestor: Context, descendant?: Context | null): boolean {
    checkHierarchy(binding);
    if (!descendant) {
      return false;
    }
    for (const context of [ancestor, descendant]) {
      checkInList(binding, context, 'Not currently part of a recursive hierarchy: ');
    }
    return cacheOf(binding).isAncestorOf(ancestor.getModelIndex()!, descendant.getModelIndex()!);
  },

  /** What was changed elsewhere, or without entity deleted, must not come back as it was when a node above is opened. */
  outdateHidden(binding: ODataListBinding, canonicalPath: string, entity?: Entity): void {
    const cache = binding.oCache as _AggregationCache | null | undefined;
    const listPath = binding.getResolvedPath() ?? '';
    const isNode = canonicalPath.startsWith(`${listPath}(`);
    if (!cache || (/^\/\w+$/.test(listPath) && !isNode)) {
      // an entity of another kind can have the same key
      return;
    }
    const predicate = canonicalPath.slice(canonicalPath.lastIndexOf('/')).replace(/^[^(]*/, '');
    const wasHidden = cache.outdateHidden(predicate, entity);
    // nodes that the tree has never read are counted, too; where it has deleted the node itself, it is counting already
    const isCounted = isNode && cache.oCountPromise?.isFulfilled();
    const isUnknown = isCounted && !binding.findContextForCanonicalPath(canonicalPath);
    if (!entity && (wasHidden || isUnknown)) {
      cache.countAgain(binding.lockGroup('$auto'));
    }
  },

  /** Null for a root; nothing where only a request could tell. */
  fetchOrGetParent(
    binding: ODataListBinding,
    node: Context,
    allowsRequest = false,
  ): Found | SyncPromise<Found> {
    checkHierarchy(binding);
    checkInList(binding, node, 'Not currently part of a recursive hierarchy: ');
    const cache = cacheOf(binding);
    const nodeIndex = node.getModelIndex()!;
    const index = cache.getParentIndex(nodeIndex);

    if (index === -1) {
      return null;
    }
    if (!allowsRequest) {
      return index === undefined ? undefined : binding.aContexts[index];
    }
    const parentIndex =
      index === undefined
        ? cache.fetchParentIndex(nodeIndex, binding.lockGroup())
        : SyncPromise.resolve(index);
    return parentIndex.then((found) => requestContext(binding, found));
  },

  fetchOrGetSibling(
    binding: ODataListBinding,
    node: Context,
    offset = 1,
    allowsRequest = false,
  ): Found | Promise<Found> {
    checkHierarchy(binding);
    if (offset !== 1 && offset !== -1) {
      throw new Error(`Unsupported offset: ${offset}`);
    }
    if (node.isDeleted() || node.isTransient() || !isInList(binding, node)) {
      throw new Error(`Unsupported context: ${node}`);
    }
    binding.checkSuspended();
    const cache = cacheOf(binding);
    const nodeIndex = node.getModelIndex()!;
    if (isCreated(node)) {
      return offset < 0 ? null : findBehindCreated(binding, node, allowsRequest);
    }

    const index = cache.getSiblingIndex(nodeIndex, offset);
    if (index === undefined) {
      return allowsRequest
        ? Promise.resolve(cache.requestSiblingIndex(nodeIndex, offset, binding.lockGroup())).then(
            (found) => (found < 0 ? null : requestContext(binding, found)),
          )
        : undefined;
    }
    if (index < 0) {
      return null;
    }
    binding.fetchContexts(index, 1, 0, _GroupLock.$cached).caught();
    return binding.aContexts[index];
  },

  move(
    binding: ODataListBinding,
    child: Context,
    parent: Context | null | undefined,
    nextSibling?: Context | null,
  ): SyncPromise<unknown> {
    checkHierarchy(binding);
    binding.checkSuspended();
    if (parent === undefined) {
      throw new Error(`Cannot move ${child} without a parent`);
    }
    // these may throw, and a lock that is left keeps its group from ever being sent
    const pathOf = (context: Context | null) =>
      context === null ? null : context.getCanonicalPath().slice(1);
    const move = {
      child: pathOf(child)!,
      parent: pathOf(parent),
      ...(nextSibling !== undefined && {
        sibling: pathOf(nextSibling),
        ownPath: child.getPath().slice(1),
      }),
    };
    const groupId = binding.getUpdateGroupId();
    const groupLock = binding.lockGroup(groupId, true, true);

    let moving: SyncPromise<() => (number | undefined)[]>;
    try {
      moving = cacheOf(binding).move(groupLock, move);
    } catch (error) {
      groupLock.unlock(true);
      throw error;
    }
    const waitsForUser = binding.oModel.isApiGroup(groupId);
    // a batch can overtake another, so that the tree is read when the service has the change for sure
    const reading = moving.then((getIndexes) => {
      child.bOutOfPlace = true;
      const rereading = tree.readAgain(binding, waitsForUser ? '$auto' : groupId);
      return readMoved(binding, child, rereading).then(() => {
        const [childIndex, siblingIndex] = getIndexes();
        if (nextSibling?.isEffectivelyKeptAlive()) {
          nextSibling.iIndex = siblingIndex;
        }
        // who has moved the node goes on with its context, also when it has left the view
        return childIndex === undefined || binding.aContexts.includes(child)
          ? undefined
          : binding.fetchContexts(childIndex, 1, 0);
      });
    });
    if (!waitsForUser) {
      binding.noteRefresh(reading);
    }
    return reading.finally(() => {
      child.bOutOfPlace = false;
      const isGone = binding.aContexts && !binding.aContexts.includes(child);
      // where the tree is being read once more the user still sees the node, and may type into it
      if (isGone && !findReading(binding)) {
        binding.destroyPreviousContextsLater([child.getPath()]);
      }
    });
  },
};
export default tree;

function cacheOf(binding: ODataListBinding): _AggregationCache {
  return binding.oCache as _AggregationCache;
}

function findReading(binding: ODataListBinding): SyncPromise<unknown> | null | undefined {
  const { oLatestRead, oLatestRefresh, oRefreshPromise } = binding;
  return [oLatestRefresh, oRefreshPromise, oLatestRead].find((each) => each?.isPending());
}

/**
 * The service has the move, so that only a tree that is read after it is true. Another reading may overtake the one that
 * is given, and one that fails is tried once more.
 */
function readMoved(
  binding: ODataListBinding,
  child: Context,
  reading: SyncPromise<unknown>,
  isLast = false,
): SyncPromise<unknown> {
  return reading.catch((error: RequestError) => {
    if (!binding.aContexts) {
      throw error;
    }
    const { oLatestRead, oRefreshPromise } = binding;
    const next = error.canceled && [oRefreshPromise, oLatestRead].find((each) => each?.isPending());
    if (next) {
      return readMoved(binding, child, next, isLast);
    }
    if (isLast) {
      // that others were faster tells the user nothing
      const reason = error.canceled ? '' : `: ${error.message}`;
      const message = `${child.getPath()} has moved, but the tree cannot be read${reason}`;
      throw Object.assign(new Error(message, { cause: error }), { $reported: error.$reported });
    }
    return readMoved(binding, child, tree.readAgain(binding), true);
  });
}

function predicateOf(binding: ODataListBinding, node: Context): string {
  return _Helper.getRelativePath(node.getPath(), binding.oHeaderContext!.getPath())!;
}

function isInList(binding: ODataListBinding, node: Context): boolean {
  const index = node.getModelIndex();
  return index !== undefined && binding.aContexts[index] === node;
}

function checkInList(binding: ODataListBinding, node: Context, message: string): void {
  if (!isInList(binding, node)) {
    throw new Error(message + node);
  }
}

function checkHierarchy({ mParameters }: ODataListBinding): void {
  if (!mParameters.$$aggregation?.hierarchyQualifier) {
    throw new Error('Missing recursive hierarchy');
  }
}

/** A form may show a row that leaves the view. Answers how to keep its data. */
function findKeptRows(binding: ODataListBinding): () => void {
  const cache = cacheOf(binding);
  const byPredicate: Record<string, Entity> = cache.aElements.$byPredicate ?? {};
  const kept = binding
    .getKeepAlivePredicates()
    .map((predicate): [string, Entity | undefined] => [predicate, byPredicate[predicate]]);
  return () => {
    for (const [predicate, row] of kept) {
      if (row && !byPredicate[predicate]) {
        cache.addKeptElement(row);
      }
    }
  };
}

function removeBelow(
  binding: ODataListBinding,
  node: Context,
  count: number,
  isSilent: boolean,
): void {
  if (count === 0) {
    return;
  }
  contextArray.takeOut(binding, node.getModelIndex()! + 1, count);
  binding.renumberContexts();
  binding.iMaxLength -= count;
  if (!isSilent) {
    binding._fireChange({ reason: 'Change' });
  }
}

/** Whether the client has put the node in front of its siblings. */
function isCreated(node: Context): boolean {
  return clientAnnotations.IS_TRANSIENT in (node.getValue() ?? {});
}

function requestContext(binding: ODataListBinding, index: number): Promise<Found> {
  return binding.requestContexts(index, 1).then(([context]) => context);
}

function findBehindCreated(
  binding: ODataListBinding,
  node: Context,
  allowsRequest: boolean,
): Found | Promise<Found> {
  const cache = cacheOf(binding);
  const index = node.getModelIndex()!;
  const parentIndex = cache.getParentIndex(index);
  if (parentIndex !== undefined) {
    return findFirstInPlace(binding, parentIndex, allowsRequest);
  }
  return allowsRequest
    ? Promise.resolve(cache.fetchParentIndex(index, binding.lockGroup())).then((found) =>
        findFirstInPlace(binding, found, true),
      )
    : undefined;
}

function findFirstInPlace(
  binding: ODataListBinding,
  parentIndex: number,
  allowsRequest: boolean,
): Found | Promise<Found> {
  const cache = cacheOf(binding);
  if (parentIndex >= 0 && clientAnnotations.IS_TRANSIENT in cache.aElements[parentIndex]) {
    return null;
  }
  const [index, isPlaceholder, level] = cache.get1stInPlaceChildIndex(parentIndex);
  if (index < 0) {
    return null;
  }
  if (!isPlaceholder) {
    binding.fetchContexts(index, 1, 0, _GroupLock.$cached).caught();
    return binding.aContexts[index];
  }
  return allowsRequest
    ? requestContext(binding, index).then((found) =>
        found?.getProperty(clientAnnotations.LEVEL) === level ? found : null,
      )
    : undefined;
}

/**
 * Nodes that were created below the node while it was being expanded stand in front of the others. Its context may be
 * another one by now, where a node above was closed and opened.
 */
function findGap(binding: ODataListBinding, node: Entity): number {
  const { aContexts: contexts } = binding;
  const levelOf = (context: Context): number => context.getValue()?.[clientAnnotations.LEVEL];
  let index = cacheOf(binding).aElements.indexOf(node);
  for (let next = contexts[index + 1]; next; next = contexts[index + 1]) {
    if (!isCreated(next) || levelOf(next) <= node[clientAnnotations.LEVEL]) {
      break;
    }
    index += 1;
  }
  return index;
}
