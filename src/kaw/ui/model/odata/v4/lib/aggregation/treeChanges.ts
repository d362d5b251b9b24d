/** Creates, deletes and moves nodes, and keeps the places right that the client knows of the others. */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { _AggregationCache } from '../_AggregationCache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import type { CollectionCache } from '../cache/CollectionCache.ts';
import type { NewEntity } from '../cache/Creation.ts';
import changeRequests from '../cache/changeRequests.ts';
import type { DeletionCallback } from '../cache/deleteEntity.ts';
import entityCreation from '../cache/entityCreation.ts';
import { Flight } from '../cache/Flight.ts';
import isGone from '../cache/isGone.ts';
import positions from '../cache/positions.ts';
import type { Entity } from '../cache/types.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { RequestError } from '../helper/errors.ts';
import expansion from './expansion.ts';
import flatList from './flatList.ts';
import nodes from './nodes.ts';

const { IS_EXPANDED, IS_TRANSIENT, LEVEL } = clientAnnotations;

export interface NodeMove {
  /** Canonical paths without leading "/". */
  child: string;
  /** Null makes the node a root. */
  parent: string | null;
  /** Null places it last; absent leaves that to the service. */
  sibling?: string | null;
  /** The path in the list, which the action on the order wants. */
  ownPath?: string;
}

const treeChanges = {
  /**
   * The node comes directly below its parent, which is expanded for that. Where the parent is new itself, the service
   * hears of the node as soon as it knows the parent.
   */
  create(
    cache: _AggregationCache,
    groupLock: _GroupLock,
    newEntity: NewEntity,
  ): SyncPromise<Entity> {
    const { aElements, oAggregation, oFirstLevel, oTreeState } = cache;
    const { initialData, transientPredicate, onCancel, onError, onSubmit } = newEntity;
    const place = findPlace(cache, initialData);
    const { parent, parentPredicate, isBeingRead, parentSaving } = place;
    const binding = `${oAggregation.$ParentNavigationProperty}@odata.bind`;
    const body = parent
      ? { ...initialData, [binding]: cache.sResourcePath + parentPredicate }
      : initialData;
    const postPath = parentSaving
      ? parentSaving.then(() => {
          const predicate = nodes.getPredicate(parent!);
          _Helper.getPrivateAnnotation(node, 'postBody')[binding] = cache.sResourcePath + predicate;
          if (parent![IS_EXPANDED]) {
            oTreeState.expand(parent!);
          }
          return newEntity.postPath;
        })
      : newEntity.postPath;
    const hasOwnCache = parent && (isBeingRead || !cache.holdsBelow(parent));
    const owner = hasOwnCache ? getOwnCache(cache, parent) : oFirstLevel;
    let isPending = false;
    const land = () => {
      if (isPending) {
        isPending = false;
        cache.removePendingRequest();
      }
    };

    const creation = entityCreation.create(
      owner,
      parentSaving ? releaseUntilLater(cache, groupLock) : groupLock,
      {
        postPath,
        ownerProperty: binding,
        path: '',
        transientPredicate,
        initialData: body,
        retryGroupId: groupLock.getGroupId(),
        onKey(predicate) {
          cache.giveKey(transientPredicate, predicate);
          aElements.$byPredicate![predicate] = node;
        },
        onError(error) {
          land();
          onError?.(error);
        },
        onSubmit() {
          isPending = true;
          cache.addPendingRequest();
          onSubmit?.();
        },
        onCancel() {
          remove(cache, node);
          if (parent && !hasChildren(cache, parent)) {
            expansion.makeLeaf(cache, parent);
          }
          onCancel?.();
        },
      },
    );
    const node: Entity = owner.aElements.$byPredicate![transientPredicate]!;
    delete node[binding];
    _Helper.setPrivateAnnotation(node, 'saving', creation);
    _Helper.setPrivateAnnotation(node, 'parent', owner);
    aElements.$byPredicate![transientPredicate] = node;
    addBelow(cache, place, node);

    return creation
      .then((entity) => {
        const predicate = nodes.getPredicate(entity);
        _Helper.deletePrivateAnnotation(entity, 'saving');
        if (!oAggregation.createInPlace) {
          oTreeState.setOutOfPlace(entity, parent);
        }
        _Helper.fireChanges(cache.mChangeListeners, predicate, entity);
        cache.countAgain(groupLock);
        return entity;
      })
      .finally(land);
  },

  /** What lies below the node goes with it. It stays in view until the service has deleted it. */
  delete(
    cache: _AggregationCache,
    groupLock: _GroupLock | null,
    editUrl: string | undefined,
    path: string,
    callback?: DeletionCallback,
  ): SyncPromise<void> {
    const { aElements, sResourcePath } = cache;
    const start = Number.parseInt(path, 10);
    if (Number.isNaN(start) && !groupLock) {
      // the service has deleted it for somebody else, while it was kept outside the tree
      cache.removeKeptElement(path);
      callback?.(undefined, -1);
      return SyncPromise.resolve();
    }
    if (Number.isNaN(start)) {
      throw new Error(`Unsupported kept-alive entity: ${sResourcePath}${path}`);
    }
    const node: Entity = aElements[start];
    const predicate = nodes.getPredicate(node);
    const parent = nodes.getParentCache(node);
    if (node[IS_EXPANDED]) {
      throw new Error(`Unsupported expanded node: ${sResourcePath}${predicate}`);
    }
    if (node[IS_TRANSIENT]) {
      const transientPredicate: string = _Helper.getPrivateAnnotation(node, 'transientPredicate');
      return parent._delete(groupLock, editUrl, transientPredicate);
    }
    if (!groupLock) {
      // the service has deleted it for somebody else who shows it
      treeChanges.leave(cache, node, callback);
      cache.countAgain(cache.oRequestor.lockGroup('$auto', cache));
      return SyncPromise.resolve();
    }

    // nobody knows yet where the rows will be that are read meanwhile
    cache.addPendingRequest();
    let isSent = false;
    const url = editUrl + cache.getCustomQuery();
    const request = () =>
      cache.oRequestor.send({
        method: 'DELETE',
        url,
        groupLock,
        headers: { 'If-Match': node },
        onSubmit: () => {
          isSent = true;
          parent.addPendingRequest();
        },
        resourcePath: sResourcePath + predicate,
      });
    const answered = SyncPromise.resolve(cache.mEditUrl2PatchPromise[editUrl!])
      .then(request)
      .catch((error: RequestError) =>
        isGone.afterDeletion(cache.oRequestor, error, url).then((gone) => {
          if (!gone) {
            throw error;
          }
        }),
      );
    return cache.oRequestor.deletions
      .untilKeyIsTaken(editUrl!, answered)
      .then(() => {
        for (const read of [...parent.aReadRequests, ...cache.oFirstLevel.aReadRequests]) {
          read.isOutdated = true;
        }
        for (const row of [node, ...nodes.listHidden([node])]) {
          changeRequests.drop(cache, nodes.getCurrentPredicate(row) ?? predicate);
        }
        treeChanges.leave(cache, node, callback);
      })
      .finally(() => {
        if (isSent) {
          parent.removePendingRequest();
        }
        cache.removePendingRequest();
      })
      .then(() => cache.countAgain(groupLock));
  },

  /** The service has deleted the entity, which can have another row since the tree was read again. */
  leave(cache: _AggregationCache, node: Entity, callback?: DeletionCallback): void {
    const { aElements, oFirstLevel, oTreeState } = cache;
    const current: Entity | undefined = aElements.$byPredicate?.[nodes.getPredicate(node)];
    const row = aElements.includes(current) ? current! : node;
    const parent: CollectionCache | undefined = nodes.getParentCache(row);
    const index = aElements.indexOf(row);
    // it can have been expanded since
    const shownBelow =
      index >= 0 && row[IS_EXPANDED] ? expansion.collapse(cache, nodes.getPredicate(row)) : 0;
    oTreeState.delete(row);
    const below = nodes.countBelow(row);
    if (parent) {
      removeFrom(parent, row, below);
    }
    if (!parent || index < 0) {
      // the tree is being read again, or a node above has been closed and would bring it back
      for (const above of aElements.filter((each) => nodes.listHidden([each]).includes(row))) {
        nodes.markSplicedStale(above);
      }
      return;
    }

    if (parent === oFirstLevel) {
      treeChanges.adjustDescendantCount(cache, row, index, -(below + 1));
    }
    treeChanges.shiftRank(cache, index, -(below + 1));
    const above = aElements[index - 1];
    remove(cache, row);
    if (parent !== oFirstLevel && parent.aElements.$count === 0) {
      expansion.makeLeaf(cache, above);
    }
    callback?.(index, -1, shownBelow);
  },

  /**
   * The service alone knows where the node is then, so the tree has to be read again after that. The answer tells where
   * the child and the sibling are then. A change of the node that is on its way comes first.
   */
  move(
    cache: _AggregationCache,
    groupLock: _GroupLock,
    nodeMove: NodeMove,
  ): SyncPromise<() => (number | undefined)[]> {
    const changing = cache.mEditUrl2PatchPromise[nodeMove.child];
    return changing
      ? changing
          .then(() => treeChanges.move(cache, groupLock, nodeMove))
          .finally(() => groupLock.unlock(true))
      : startMove(cache, groupLock, nodeMove);
  },

  // places and numbers

  /** Of all nodes above the one at the index, which belongs to the first level. */
  adjustDescendantCount(
    cache: _AggregationCache,
    node: Entity,
    index: number,
    difference: number,
  ): void {
    const { aElements } = cache;
    let level: number = node[LEVEL];
    let current = index;
    let isOpen = false;

    for (let next = index - 1; next >= 0 && level > 1; next--) {
      const row: Entity = aElements[next];
      if (row[LEVEL] === 0) {
        isOpen = true;
      } else if (row[LEVEL] < level) {
        if (!isOpen || cache.isAncestorOf(next, current)) {
          const count = nodes.countBelow(row) + difference;
          _Helper.setPrivateAnnotation(row, 'descendants', count);
          if (count === 0) {
            expansion.makeLeaf(cache, row);
          }
          current = next;
          isOpen = false;
        }
        level = row[LEVEL];
      }
    }
  },

  /** Of the rows behind the one at the index, in the same cache. */
  shiftRank(cache: _AggregationCache, index: number, difference: number): void {
    const { aElements, oFirstLevel } = cache;
    const node: Entity = aElements[index];
    const rank = nodes.getRank(node);
    const parent = nodes.getParentCache(node);
    if (rank === undefined) {
      return;
    }

    const isFirstLevel = parent === oFirstLevel;
    for (let next = isFirstLevel ? 0 : index + 1; next < aElements.length; next++) {
      const row: Entity = aElements[next];
      const rowRank = nodes.getRank(row);
      if (!isFirstLevel && row[LEVEL] < node[LEVEL]) {
        break;
      }
      if (
        row !== node &&
        nodes.getParentCache(row) === parent &&
        rowRank !== undefined &&
        rowRank >= rank
      ) {
        _Helper.setPrivateAnnotation(row, 'rank', rowRank + difference);
      }
    }
  },
};
export default treeChanges;

/** Where a new node belongs. */
interface Place {
  /** Absent for a root. */
  parent?: Entity;
  parentPredicate?: string;
  /** Then the node takes its place when the tree has been read. */
  isBeingRead: boolean;
  /** Where the parent is new itself, and not saved yet. */
  parentSaving?: SyncPromise<Entity>;
}

function findPlace(cache: _AggregationCache, initialData: Entity | undefined): Place {
  const { aElements } = cache;
  const parentPath: string | undefined = initialData?.[clientAnnotations.PARENT_NODE]?.getPath();
  if (!parentPath) {
    return { isBeingRead: false };
  }
  const parentPredicate = parentPath.slice(_Helper.getPredicateIndex(parentPath));
  const isBeingRead = aElements.$count === undefined || !aElements.$byPredicate![parentPredicate];
  if (isBeingRead && !cache.mFormerElements[parentPredicate]) {
    cache.takeFormerElements(cache);
  }
  const parent: Entity | undefined =
    aElements.$byPredicate![parentPredicate] ?? cache.mFormerElements[parentPredicate];
  if (!parent) {
    throw new Error(`Not in the list: ${parentPredicate}`);
  }
  if (parent[IS_EXPANDED] === false) {
    throw new Error(`Unsupported collapsed parent: ${parentPredicate}`);
  }

  const parentSaving: SyncPromise<Entity> | undefined = parent[IS_TRANSIENT]
    ? _Helper.getPrivateAnnotation(parent, 'saving')
    : undefined;
  if (parentSaving?.isRejected()) {
    throw new Error(`Not created: ${parentPredicate}`);
  }
  return { parent, parentPredicate, isBeingRead, parentSaving };
}

/** Has the list show the node as the first child of its parent. */
function addBelow(cache: _AggregationCache, place: Place, node: Entity): void {
  const { aElements, oTreeState } = cache;
  const { parent, parentPredicate, isBeingRead, parentSaving } = place;
  node[LEVEL] = parent ? parent[LEVEL] + 1 : 1;
  if (isBeingRead) {
    cache.unsavedNodes.push({ node, parentPredicate });
  } else {
    aElements.splice(parent ? aElements.indexOf(parent) + 1 : 0, 0, node);
  }
  flatList.changeCount(cache, 1);
  if (parent && !(IS_EXPANDED in parent)) {
    cache.updateNode(parent, { [IS_EXPANDED]: true });
    if (!parentSaving) {
      oTreeState.expand(parent);
    }
  }
}

function startMove(
  cache: _AggregationCache,
  groupLock: _GroupLock,
  { child, parent, sibling, ownPath }: NodeMove,
): SyncPromise<() => (number | undefined)[]> {
  const { oAggregation, oRequestor, oTreeState } = cache;
  const { ChangeNextSiblingAction: action } = oAggregation.$Actions ?? {};
  if (groupLock.isCanceled()) {
    return SyncPromise.reject(_Helper.createCanceledError(`Not moved: ${child}`));
  }
  const node = findNode(cache, child);
  const newParent = parent === null ? null : findNode(cache, parent);
  const next = sibling ? findNode(cache, sibling) : null;
  if (sibling !== undefined && !action) {
    throw new Error(`The service cannot order the nodes of ${cache.sResourcePath}`);
  }

  const restore = oTreeState.remember(node, ...(newParent ? [newParent] : []));
  oTreeState.deleteOutOfPlace(nodes.getPredicate(node));
  if (newParent && !newParent[IS_EXPANDED]) {
    oTreeState.expand(newParent);
  }
  let flight: Flight | undefined;
  let formerETag: unknown;
  // what can be canceled counts as a change that waits for the user to save, and can be taken back
  const onCancel = () => undefined;
  // who waits for the lock sends the group as soon as that is unlocked, and all of this belongs to one batch
  const placing = oRequestor.send({
    method: 'PATCH',
    url: child + cache.getCustomQuery(),
    groupLock: groupLock.getUnlockedCopy(),
    headers: { 'If-Match': node, Prefer: 'return=minimal' },
    body: { [`${oAggregation.$ParentNavigationProperty}@odata.bind`]: parent },
    onSubmit: () => {
      flight = new Flight(cache, child);
      formerETag = node['@odata.etag'];
    },
    onCancel,
  });
  const ordering =
    sibling !== undefined &&
    oRequestor.send({
      method: 'POST',
      url: `${ownPath}/${action}${cache.getCustomQuery()}`,
      groupLock: groupLock.getUnlockedCopy(),
      headers: { 'If-Match': node },
      body: { NextSibling: next && keysOf(cache, next) },
      onCancel,
    });
  // without it the node has moved all the same, and is found if it comes into view
  const rank = cache.requestRank(node, groupLock.getUnlockedCopy(), true).catch(() => undefined);
  groupLock.unlock();

  return SyncPromise.all([rank, ordering || placing, placing])
    .then(
      ([childRank, answer]) => {
        // where the service doesn't tell the new state, only reading the tree again will
        const etag = answer?.['@odata.etag'] ?? '*';
        oRequestor.ownChanges.note(child, formerETag, etag);
        // whoever has collapsed a node above it meanwhile sees it where it is now once the tree has been read again
        const moved = lookUp(cache, child);
        if (moved) {
          cache.updateNode(moved, { '@odata.etag': etag });
        }
        return () => [
          findMoved(cache, child, childRank),
          sibling ? findMoved(cache, sibling) : undefined,
        ];
      },
      (error) => {
        restore();
        throw error;
      },
    )
    .finally(() => flight?.land()());
}

/** By its canonical path. While the tree is read again it is the one that was there before. */
function lookUp(
  { aElements, mFormerElements }: _AggregationCache,
  path: string,
): Entity | undefined {
  const predicate = path.slice(_Helper.getPredicateIndex(path));
  return aElements.$byPredicate?.[predicate] ?? mFormerElements[predicate];
}

function findNode(cache: _AggregationCache, path: string): Entity {
  const node = lookUp(cache, path);
  if (!node) {
    throw new Error(`No longer in the tree: ${path}`);
  }
  return node;
}

/** A lock that waits for the parent would keep that from being sent with the same group. */
function releaseUntilLater({ oRequestor }: _AggregationCache, groupLock: _GroupLock): _GroupLock {
  groupLock.unlock();
  return oRequestor.getUnlockedAutoCopy(groupLock);
}

/** For the children of the node alone. A leaf is known to have none. */
function getOwnCache(cache: _AggregationCache, node: Entity): CollectionCache {
  let own = _Helper.getPrivateAnnotation<CollectionCache | undefined>(node, 'cache');
  if (!own) {
    own = cache.createGroupLevelCache(node);
    own.setPersistedCollection([]);
    _Helper.setPrivateAnnotation(node, 'cache', own);
  }
  return own;
}

function keysOf(cache: _AggregationCache, node: Entity): Entity {
  const paths = _Helper.getKeyPaths(cache.getTypes()[cache.sMetaPath]);
  return _Helper.merge(
    {},
    ...paths.map((path) => _Helper.makeUpdateData(path.split('/'), _Helper.drillDown(node, path))),
  );
}

/** Its rank tells where it is if it was not read. */
function findMoved(cache: _AggregationCache, path: string, rank?: number): number | undefined {
  const { aElements } = cache;
  const predicate = path.slice(_Helper.getPredicateIndex(path));
  const known = aElements.indexOf(aElements.$byPredicate?.[predicate]);
  const index = known < 0 && rank !== undefined ? flatList.findIndex(cache, rank) : known;
  return index < 0 ? undefined : index;
}

/** Of one that is expanded. */
function hasChildren({ aElements }: _AggregationCache, node: Entity): boolean {
  const next: Entity | undefined = aElements[aElements.indexOf(node) + 1];
  return (
    !node[IS_EXPANDED] ||
    _Helper.hasPrivateAnnotation(node, 'expanding') ||
    next?.[LEVEL] === 0 ||
    next?.[LEVEL] > node[LEVEL]
  );
}

/** Out of the list that is shown, and of all that may come back into it. */
function remove(cache: _AggregationCache, node: Entity): void {
  const { aElements, unsavedNodes } = cache;
  const { $byPredicate = {} } = aElements;
  delete $byPredicate[_Helper.getPrivateAnnotation(node, 'predicate', '')];
  delete $byPredicate[_Helper.getPrivateAnnotation(node, 'transientPredicate', '')];
  const index = aElements.indexOf(node);
  if (index < 0) {
    nodes.removeSpliced(aElements, node);
    cache.unsavedNodes = unsavedNodes.filter((each) => each.node !== node);
    return;
  }
  aElements.splice(index, 1);
  flatList.changeCount(cache, -1);
}

/** Out of its own cache, with what that has below it. */
function removeFrom(parent: CollectionCache, node: Entity, below: number): void {
  const rank = nodes.getRank(node);
  const { $created = 0 } = parent.aElements;
  const index =
    rank === undefined
      ? positions.getElementIndex(parent.aElements, nodes.getPredicate(node))
      : rank + $created;
  for (let count = 0; count <= below; count++) {
    parent.removeElement(index);
  }
}
