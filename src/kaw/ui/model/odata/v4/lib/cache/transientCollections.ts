/**
 * Collections of an entity that is being created. Their elements travel in its POST, and come back with
 * its answer.
 */
import type { _Cache } from '../_Cache.ts';
import _Helper from '../_Helper.ts';
import clientAnnotations from '../clientAnnotations.ts';
import type { Entity, EntityList } from './types.ts';

const { IS_TRANSIENT } = clientAnnotations;

const transientCollections = {
  /** For a list that shows the collection, with the `$select` that it reads its rows with. */
  add(cache: _Cache, path: string, select?: string[]): EntityList {
    const slash = path.lastIndexOf('/');
    const name = path.slice(slash + 1);
    const parentPath = path.slice(0, slash);
    const topPath = transientCollections.getTopPath(path);
    const metaPath = _Helper.getMetaPath(path);
    cache.checkSharedRequest();

    const parent: Entity | undefined = cache.getValue(parentPath);
    if (!parent) {
      throw _Helper.createCanceledError(`${parentPath} is no longer being created`);
    }
    const collection: EntityList = (parent[name] ??= []);
    recordSelect(cache.getValue(topPath), topPath, metaPath, select);
    if (collection.$postBodyCollection) {
      // another list shows it, or has done so: its rows are known by the predicates that they have
      return collection;
    }
    collection.$count = collection.length;
    collection.$created = collection.length;
    collection.$byPredicate = {};

    const parentBody: Entity = _Helper.getPrivateAnnotation(parent, 'postBody');
    const bodyList: Entity[] = parentBody[name] ?? [];
    // a list without elements stays out of the body, so that the server may fill it
    const link = () => {
      parentBody[name] = bodyList;
      collection.$postBodyCollection = bodyList;
    };
    if (collection.length > 0) {
      link();
    } else {
      collection.$postBodyCollection = link;
    }

    collection.forEach((element: Entity, index) => {
      makeTransient(element, parent, bodyList[index], collection);
    });
    if (cache.oTypePromise) {
      const { oRequestor, oTypePromise, sMetaPath } = cache;
      oTypePromise
        .then((types) => oRequestor.fetchType(types, _Helper.buildPath(sMetaPath, metaPath)))
        .caught();
    }
    return collection;
  },

  /** Hands over the collection that came back with a created entity, if nobody has taken it yet. */
  take(cache: _Cache, path: string): EntityList | undefined {
    const slash = path.lastIndexOf('/');
    const name = path.slice(slash + 1);
    const parent: Entity | null = cache.getValue(path.slice(0, Math.max(slash, 0)));
    cache.checkSharedRequest();

    const collection: EntityList | undefined = _Helper.drillDown(parent, [name]);
    if (collection === undefined) {
      return undefined;
    }
    if (!Array.isArray(collection)) {
      throw new Error(`${path} must point to a collection`);
    }
    if (!collection.$transfer) {
      return undefined;
    }
    delete collection.$transfer;
    delete parent![name];
    return collection;
  },

  /** Of the entity whose POST takes all others along, on the way to a transient one. */
  getTopPath(path: string): string {
    return /^.*?\(\$uid=[^)]*\)/.exec(path)![0];
  },

  /** What makes an element wait for the creation of the entity that it belongs to. */
  makeTransient,
};
export default transientCollections;

/** Tells later whether the answer has all that the lists show. */
function recordSelect(top: Entity, topPath: string, metaPath: string, select?: string[]): void {
  const selects = _Helper.getPrivateAnnotation<Record<string, string[] | undefined>>(
    top,
    'select',
    {},
  );
  const relativePath = _Helper.getRelativePath(metaPath, _Helper.getMetaPath(topPath))!;
  selects[relativePath] = [...new Set([...(selects[relativePath] ?? []), ...(select ?? [])])];
  _Helper.setPrivateAnnotation(top, 'select', selects);
}

function makeTransient(
  element: Entity,
  parent: Entity,
  body: Entity,
  collection: EntityList,
  transientPredicate = `($uid=${_Helper.uid()})`,
): void {
  element[IS_TRANSIENT] = true;
  _Helper.setPrivateAnnotation(element, 'postBody', body);
  _Helper.setPrivateAnnotation(
    element,
    'transient',
    _Helper.getPrivateAnnotation(parent, 'transient'),
  );
  _Helper.setPrivateAnnotation(element, 'transientPredicate', transientPredicate);
  _Helper.addPromise(element);
  collection.$byPredicate![transientPredicate] = element;
}
