/**
 * The parts of an entity that the client has created. Until it is saved, they are among its data. From then on their list
 * has data of its own, where each part is a created row as any other, with the context that it has had from the start.
 * What has left with the entity is on its way until the server's row for it is there, with the answer or by reading them.
 * What was added since is created now.
 */

import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { Context } from '../Context.ts';
import type { _Cache } from '../lib/_Cache.ts';
import _Helper from '../lib/_Helper.ts';
import { CollectionCache } from '../lib/cache/CollectionCache.ts';
import entityCreation from '../lib/cache/entityCreation.ts';
import type { Entity, EntityList } from '../lib/cache/types.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import isNotFound from '../lib/isNotFound.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';

/** Where the parts are from now on. */
interface Place {
  cache: _Cache;
  /** Within the cache. */
  path: string;
  collection: EntityList;
}

export interface CreatedPart extends Place {
  element: Entity;
  /** What the server has made of it, if it has left with the entity above. */
  answer?: SyncPromise<Entity>;
  /** Ends when those that have left are known, so that the row can't be taken for one of them. */
  reading: SyncPromise<unknown>;
}

/** Has the row followed until it is saved. */
type Follow = (list: ODataListBinding, part: CreatedPart) => void;

/** How many milliseconds pass before the parts are read again that could not be read. */
const PAUSES = [1000, 3000, 6000];

/** By collection, since a list can go on to another one meanwhile. */
const readings = new WeakMap<EntityList, SyncPromise<unknown>>();

const takeOvers = new WeakMap<Context, SyncPromise<string[]>>();

const createdParts = {
  /** The entity has got its key. Answers the paths of the parts that stay among its data, as no list has them apart. */
  takeOver(owner: Context, entity: Entity, follow: Follow): SyncPromise<string[]> {
    const known = takeOvers.get(owner);
    if (known) {
      // its own list and the one that has followed it as a part both tell
      return known;
    }
    const parts = _Helper.getPrivateAnnotation<Record<string, EntityList>>(entity, 'parts', {});
    _Helper.deletePrivateAnnotation(entity, 'parts');
    const places = Object.entries(parts).map(([path, elements]) => {
      const list = findList(owner, path, elements);
      const answer = list && owner.getAndRemoveCollection(path);
      return list?.withCache((cache, cachePath) => {
        const collection = entityCreation.takeOver(cache, cachePath, elements);
        goOn(list, { cache, path: cachePath, collection }, elements, answer, follow);
        return cachePath && path;
      });
    });
    const paths = SyncPromise.all(places).then((found) => found.filter(Boolean) as string[]);
    takeOvers.set(owner, paths);
    return paths;
  },

  /** Settles when the parts of the entity, which is saved, are created rows. */
  whenTakenOver(owner: Context): SyncPromise<unknown> | undefined {
    return takeOvers.get(owner);
  },

  /** While the list learns what the server has made of its rows, there is nothing that could be out of date. */
  getReading(list: ODataListBinding): SyncPromise<unknown> | undefined {
    const { oCache: cache, oContext, sPath, sReducedPath = sPath } = list;
    // a record that is about to be read again has no rows yet, and must not be asked for them
    const rows = cache
      ? cache.aElements
      : (oContext as Partial<Context>)
          ?.withCache?.((above, path) => above.getValue(path), sReducedPath, true)
          .getResult();
    return cache === undefined ? undefined : readings.get(rows);
  },
};
export default createdParts;

/** Where no list shows the parts, there has to be one only for what the server does not know yet. */
function findList(owner: Context, path: string, elements: Entity[]): ODataListBinding | undefined {
  const { oModel: model } = owner;
  const shown = model
    .getDependentBindings(owner)
    .find((each) => each.getPath() === path && !each.mParameters?.$$aggregation);
  if (shown || !elements.some(hasNews)) {
    return shown as ODataListBinding | undefined;
  }
  const names = elements.flatMap((element) => Object.keys(getBody(element)));
  return model.bindList(path, owner, [], [], { $select: [...new Set(names)] }) as ODataListBinding;
}

function hasNews(element: Entity): boolean {
  const isTyped = Object.keys(element).some((name) => name.endsWith('@$zt5.updating'));
  const isDeleted = _Helper
    .getPrivateAnnotation<Context | undefined>(element, 'context')
    ?.isDeleted();
  const below = Object.values(_Helper.getNestedCreates(element)).flat();
  return _Helper.isUnsent(element) || isTyped || !!isDeleted || below.some(hasNews);
}

function getBody(element: Entity): Entity {
  return _Helper.getPrivateAnnotation(element, 'postBody');
}

function goOn(
  list: ODataListBinding,
  place: Place,
  elements: Entity[],
  answer: EntityList | undefined,
  follow: Follow,
): void {
  const { cache, collection } = place;
  const isOther = (element: Entity, index: number) => {
    const predicate: string = _Helper.getPrivateAnnotation(element, 'transientPredicate');
    return !list.aContexts[index]?.getPath().endsWith(predicate);
  };
  if (list.aContexts.length !== elements.length || elements.some(isOther)) {
    // it was still to learn what its rows need
    list.reset();
    list.fireChangeLater('Add');
  }
  elements.forEach((element, index) => {
    // another list may have created it
    _Helper.setPrivateAnnotation(element, 'context', list.aContexts[index]);
  });
  // what else the server has comes behind them
  Object.assign(list, { bLengthFinal: true, iMaxLength: 0 });

  const sent = elements.filter((element) => !_Helper.isUnsent(element));
  const pairs = (answer ? SyncPromise.resolve(answer) : readRows(list, place)).then((rows) => {
    const found = pair(sent, rows);
    const others = rows.filter((row) => ![...found.values()].includes(row));
    return addOthers(place, others).then(() => ({ found, others }));
  });
  const findRow = (element: Entity) =>
    pairs
      .catch(() => undefined)
      .then((known) => {
        const row = known?.found.get(element);
        if (!row) {
          throw _Helper.createCanceledError('The server has no row for a part that it has created');
        }
        return row;
      });

  cache.addPendingRequest();
  for (const element of elements) {
    const row = sent.includes(element) ? findRow(element) : undefined;
    follow(list, { ...place, element, answer: row, reading: pairs });
  }
  const end = pairs
    .then(({ others }) => {
      if (others.length > 0) {
        list._fireChange({ reason: 'Change' });
      }
    })
    .finally(() => cache.removePendingRequest());
  // who hears that the entity is saved may still want to have its lists read
  const reading = SyncPromise.resolve(Promise.resolve(end)).finally(() => {
    readings.delete(collection);
  });
  readings.set(collection, reading);
  // those that could not be found have left, unless the list has been closed
  reading
    .catch(() => (list.aContexts ? list.refreshInternal('') : undefined))
    .catch(list.oModel.getReporter());
  for (const row of list.aContexts) {
    row?.checkUpdate();
  }
}

/** The user goes on meanwhile, and would lose what is typed then. So it is tried again where the link is broken. */
function readRows(
  list: ODataListBinding,
  place: Place,
  [pause, ...pauses] = PAUSES,
): SyncPromise<Entity[]> {
  const { cache, path } = place;
  const { $select, $expand } = _Helper.getQueryOptionsForPath(cache.mQueryOptions, path);
  const resourcePath = _Helper.buildPath(cache.getResourcePath(), path);
  const rows = CollectionCache.create(cache.oRequestor, resourcePath, {
    ...($select && { $select }),
    ...($expand && { $expand }),
  });
  return readPages(list, rows, 0).catch((error: RequestError) => {
    if (pause === undefined || isNotFound(error)) {
      throw error;
    }
    return SyncPromise.resolve(new Promise((resolve) => setTimeout(resolve, pause))).then(() =>
      readRows(list, place, pauses),
    );
  });
}

function readPages(
  list: ODataListBinding,
  rows: CollectionCache,
  start: number,
): SyncPromise<Entity[]> {
  const { oModel: model } = list;
  const group = list.getGroupId();
  const groupLock = model.lockGroup(model.isApiGroup(group) ? '$auto' : group, list);
  return rows
    .read(start, Number.POSITIVE_INFINITY, 0, groupLock)
    .then(({ value }) =>
      value.length === 0 || value.$count !== undefined
        ? rows.aElements
        : readPages(list, rows, start + value.length),
    );
}

/** The server has made them itself. */
function addOthers({ cache, path, collection }: Place, others: Entity[]): SyncPromise<void> {
  return cache.fetchTypes().then((types) => {
    const $byPredicate: Record<string, Entity> = {};
    for (const row of others) {
      cache.visitResponse(row, types, metaPathOf(cache, path), `${path}()`);
      $byPredicate[_Helper.getPrivateAnnotation<string>(row, 'predicate')] = row;
    }
    if (path) {
      collection.push(...others);
      Object.assign(collection.$byPredicate!, $byPredicate);
      _Helper.addToCount(cache.mChangeListeners, path, collection, others.length);
    } else {
      (cache as CollectionCache).setPersistedCollection(Object.assign(others, { $byPredicate }));
    }
  });
}

function metaPathOf(cache: _Cache, path: string): string {
  return _Helper.buildPath(cache.sMetaPath, _Helper.getMetaPath(path));
}

/** The server may answer in another order, and with values of its own: those that have most in common belong together. */
function pair(elements: Entity[], rows: Entity[]): Map<Entity, Entity> {
  const pairs = elements.flatMap((element, index) => {
    const sent = Object.entries(getBody(element));
    return rows.map((row, position) => ({
      element,
      row,
      common: sent.filter(([name, value]) => row[name] === value).length,
      distance: Math.abs(index - position),
    }));
  });
  pairs.sort((a, b) => b.common - a.common || a.distance - b.distance);

  const found = new Map<Entity, Entity>();
  const taken = new Set<Entity>();
  for (const { element, row } of pairs) {
    if (!found.has(element) && !taken.has(row)) {
      found.set(element, row);
      taken.add(row);
    }
  }
  return found;
}
