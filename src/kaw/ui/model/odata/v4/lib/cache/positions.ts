/**
 * Where the elements of a collection are. Deleted elements leave it at once and come back where they
 * were if their deletion fails, in whichever order that happens: all positions that are remembered
 * move with every element that comes or goes before them.
 */
import type { _Cache } from '../_Cache.ts';
import type { _GroupLock } from '../_GroupLock.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { CollectionCache } from './CollectionCache.ts';
import keepKnownState from './keepKnownState.ts';
import type { Deletion, Entity, EntityList } from './types.ts';

const { IS_DELETED, IS_INACTIVE, IS_TRANSIENT } = clientAnnotations;

/** What a binding and this module know of a created element, whatever the server answers. */
const LASTING_ANNOTATIONS = ['transientPredicate', 'context'];

const positions = {
  /** The search begins at the hint; -1 when the element is not in the list. */
  getElementIndex(collection: EntityList, predicate: string, hint = 0): number {
    const isIt = (element: Entity | undefined) =>
      !!element &&
      (_Helper.getPrivateAnnotation(element, 'predicate') === predicate ||
        _Helper.getPrivateAnnotation(element, 'transientPredicate') === predicate);

    for (let index = Math.max(hint, 0); index < collection.length; index++) {
      if (isIt(collection[index])) {
        return index;
      }
    }
    for (let index = Math.min(hint, collection.length) - 1; index >= 0; index--) {
      if (isIt(collection[index])) {
        return index;
      }
    }
    return -1;
  },

  addDeleted(
    collection: EntityList,
    index: number | undefined,
    predicate: string,
    groupLock: _GroupLock | null | undefined,
    created: boolean,
  ): Deletion {
    const deletion: Deletion = { created, groupId: groupLock?.getGroupId(), predicate, index };
    const deletions = (collection.$deleted ??= []);
    const next =
      index === undefined
        ? 0
        : deletions.findIndex((other) => other.index !== undefined && other.index > index);
    deletions.splice(next < 0 ? deletions.length : next, 0, deletion);
    return deletion;
  },

  /**
   * Moves what is remembered behind the index, after an element came (+1) or left (-1) there. An
   * element that comes back gives the position of its deletion: the later ones were behind it. An
   * element that is created comes before the deleted ones of the server.
   */
  adjustIndexes(
    cache: _Cache,
    path: string,
    collection: EntityList,
    index: number | undefined,
    offset: 1 | -1,
    position = Number.POSITIVE_INFINITY,
    isCreation = false,
  ): void {
    if (index === undefined) {
      return;
    }
    const { aReadRequests = [], aRepetitions = [] } = cache as Partial<CollectionCache>;
    if (path === '') {
      for (const request of aReadRequests) {
        if (request.iStart >= index) {
          request.iStart += offset;
          request.iEnd += offset;
        }
      }
      aRepetitions.forEach((position, place) => {
        aRepetitions[place] = position > index ? position + offset : position;
      });
    }
    collection.$deleted?.forEach((deletion, deletionPosition) => {
      if (
        deletion.index !== undefined &&
        (deletion.index > index ||
          deletionPosition > position ||
          (isCreation && (index === 0 || !deletion.created)))
      ) {
        deletion.index += offset;
      }
    });
  },

  removeElement(
    cache: _Cache,
    index: number | undefined,
    predicate: string | undefined,
    collection: EntityList,
    path: string,
  ): number | undefined {
    const byPredicate = collection.$byPredicate ?? {};
    const element: Entity = predicate ? byPredicate[predicate] : collection[index!];
    const current =
      predicate && index !== undefined
        ? positions.getElementIndex(collection, predicate, index)
        : index;

    if (element && !element[IS_DELETED]) {
      delete byPredicate[predicate ?? ''];
      delete byPredicate[_Helper.getPrivateAnnotation(element, 'predicate', '')];
      delete byPredicate[_Helper.getPrivateAnnotation(element, 'transientPredicate', '')];
    }
    if (current === undefined || current < 0) {
      return index;
    }

    collection.splice(current, 1);
    countElement(cache, collection, path, element, current < (collection.$created ?? 0), -1);
    positions.adjustIndexes(cache, path, collection, current, -1);
    return current;
  },

  restoreElement(
    cache: _Cache,
    index: number,
    element: Entity,
    position: number | undefined,
    collection: EntityList,
    path: string,
  ): void {
    positions.adjustIndexes(cache, path, collection, index, 1, position);
    const isCreated = _Helper.hasPrivateAnnotation(element, 'transientPredicate');
    countElement(cache, collection, path, element, isCreated, 1);
    _Helper.insert(collection, index, element);
    collection.$byPredicate ??= {};
    for (const name of ['predicate', 'transientPredicate']) {
      const predicate = _Helper.getPrivateAnnotation<string | undefined>(element, name);
      if (predicate) {
        collection.$byPredicate[predicate] = element;
      }
    }
  },

  replaceElement(
    cache: _Cache,
    collection: EntityList,
    index: number | undefined,
    predicate: string,
    element: Entity,
    types: TypeMap,
    path: string,
    keepsReportedPath?: boolean,
  ): void {
    // the parts of the old element are found by their keys
    cache.visitResponse(
      element,
      types,
      _Helper.buildPath(cache.sMetaPath, _Helper.getMetaPath(path)),
      path + predicate,
      undefined,
      keepsReportedPath,
    );
    const byPredicate = (collection.$byPredicate ??= {});
    // a list that was being read may have got the element since
    const current = positions.getElementIndex(collection, predicate, index);
    const old: Entity | undefined = current < 0 ? byPredicate[predicate] : collection[current];

    if (current >= 0) {
      collection[current] = element;
    }
    byPredicate[predicate] = element;
    if (old) {
      if (path === '') {
        keepKnownState(cache, old, element, 'changes');
      }
      positions.inherit(old, element, byPredicate);
    }
  },

  setInactive(cache: _Cache, path: string, state: false | 1): void {
    const element: Entity = cache.getValue(path);
    _Helper.updateAll(cache.mChangeListeners, path, element, { [IS_INACTIVE]: state });
    if (state === false) {
      _Helper.deletePrivateAnnotation(element, 'initialData');
      const listPath = path.slice(0, _Helper.getPredicateIndex(path));
      _Helper.addToCount(cache.mChangeListeners, listPath, cache.getValue(listPath), 1);
    }
  },

  /** A count that is being requested may or may not have what comes or goes now. */
  noteChange(cache: _Cache, path: string): void {
    if (path === '') {
      (cache as CollectionCache).iChanges += 1;
    }
  },

  /** What the client knows of an element goes over to the data that takes its place. */
  inherit(old: Entity, element: Entity, byPredicate: Record<string, Entity>): void {
    const transientPredicate = _Helper.getPrivateAnnotation(old, 'transientPredicate');
    if (transientPredicate) {
      element[IS_TRANSIENT] = false;
      byPredicate[transientPredicate] = element;
    }
    for (const name of LASTING_ANNOTATIONS) {
      if (_Helper.hasPrivateAnnotation(old, name)) {
        _Helper.setPrivateAnnotation(element, name, _Helper.getPrivateAnnotation(old, name));
      }
    }
    if (old[IS_DELETED]) {
      element[IS_DELETED] = true;
    }
    _Helper.copySelected(old, element);
    _Helper.restoreUpdatingProperties(old, element);
  },

  /** A row that the client created once takes its place among those of the server. */
  forgetCreation(element: Entity, byPredicate: Record<string, Entity>): void {
    const transientPredicate = _Helper.getPrivateAnnotation(element, 'transientPredicate');
    if (transientPredicate) {
      _Helper.deletePrivateAnnotation(element, 'transientPredicate');
      delete element[IS_TRANSIENT];
      if (transientPredicate !== _Helper.getPrivateAnnotation(element, 'predicate')) {
        delete byPredicate[transientPredicate];
      }
    }
  },
};
export default positions;

/** Counts an element that comes or leaves. Inactive rows don't count, as the server won't get them. */
function countElement(
  cache: _Cache,
  collection: EntityList,
  path: string,
  element: Entity | undefined,
  isCreated: boolean,
  offset: 1 | -1,
): void {
  if (!element?.[IS_INACTIVE]) {
    _Helper.addToCount(cache.mChangeListeners, path, collection, offset);
  }

  positions.noteChange(cache, path);
  if (isCreated) {
    collection.$created! += offset;
  } else if (path === '') {
    (cache as CollectionCache).iLimit += offset;
  }
}
