/**
 * Entities that were made below a new one. They go with its request; once that is answered, each of
 * them is on its own.
 */
import deepClone from '../../../../../base/util/deepClone.ts';
import deepEqual from '../../../../../base/util/deepEqual.ts';
import type { Context } from '../Context.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ReadParameters } from '../entities/Reading.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { RequestHandle, RequestRecord } from '../requests/types.ts';
import type { PartAnswer } from '../wire/batchPayload.ts';
import edmValues from '../wire/edmValues.ts';

interface WholeRead extends Pick<ReadParameters, 'error' | 'isOptional'> {
  success(results: Entity[]): void;
}

const MAX_DEPTH = 30;
/** How many milliseconds a save waits for the entities below a new one. */
const PATIENCE = 10_000;

export class SubEntities {
  private readonly model: ODataModel;
  /** The values that have gone with the last request. An entity without any was made after that. */
  private readonly sent = new WeakMap<Context, Entity>();
  /** The lists of those whose keys the server has not told. */
  private readonly unnamed = new WeakMap<Context, string>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  addToPayload(parent: Context | undefined, payload: Entity): void {
    const toPayload = (sub: Context): Entity => {
      const { __metadata, ...data } = this.model._getObject(sub.getPath());
      this.sent.set(sub, deepClone(data, MAX_DEPTH));
      const own = deepClone<Entity>(data, MAX_DEPTH);
      this.addToPayload(sub, own);
      return own;
    };
    for (const [name, subs] of Object.entries(parent?.getSubContexts() ?? {})) {
      payload[name] = Array.isArray(subs) ? subs.map(toPayload) : toPayload(subs);
    }
  }

  /**
   * Many services answer a new entity without those below it. They are asked for these before anybody hears of the answer:
   * until then all stay what they are, and what is done to them meanwhile reaches them under their real keys.
   */
  readUnnamed(
    requests: RequestRecord[],
    answers: PartAnswer[],
    take: () => void,
  ): RequestHandle | undefined {
    const handles: RequestHandle[] = [];
    const reads = requests
      .flatMap((request, index) => this.findUnnamed(request, answers[index]))
      .map(({ path, name, answer }) => {
        return new Promise<void>((resolve) => {
          const success = (results: Entity[]) => {
            if (results.length) {
              answer.below = { ...answer.below, [name]: { results } };
            }
            resolve();
          };
          const error = () => resolve();
          handles.push(this.readAll(path, { isOptional: true, success, error }));
        });
      });
    if (!reads.length) {
      take();
      return undefined;
    }
    const abort = () => {
      for (const handle of handles) {
        handle.abort();
      }
    };
    // a link that has broken since must not hold up the next save
    const patience = setTimeout(abort, PATIENCE);
    Promise.all(reads).then(() => {
      clearTimeout(patience);
      take();
    });
    return { abort };
  }

  /** The parent has its real key now. The server's answer may have the entities below it, too. */
  release(parent: Context, parentKey: string, answer?: Entity): void {
    const cache = this.model._getCreatedContextsCache();

    for (const [name, subs] of Object.entries(parent.getSubContexts() ?? {})) {
      const path = `/${parentKey}/${name}`;
      const results = answer?.[name]?.results;
      const made = this.findMade([subs].flat(), Array.isArray(results) ? results : []);
      const late = new Map<Context, Entity>();
      cache.movePath(`${parent.getPath()}/${name}`, path);

      for (const sub of [subs].flat()) {
        const sent = this.sent.get(sub);
        const entity = made.get(sub);
        const key = this.model._getKey(entity);
        if (!sent) {
          this.adopt(sub, path);
        } else if (entity && key) {
          this.confirm(sub, sent, key, entity);
        } else {
          late.set(sub, this.findOpen(sub, sent));
          this.unnamed.set(sub, path);
          this.end(sub);
        }
      }
      this.model._parts.lateChanges.add(path, late);
    }
    const { store, updates } = this.model._parts;
    updates.after(() => store.overtakeLists(parentKey));
  }

  /** Those that the server has as they were sent come first, the fullest before all: an empty one is found in any. */
  findMade(subs: Context[], entities: Entity[]): Map<Context, Entity> {
    const made = new Map<Context, Entity>();
    const open = new Set(entities);
    const sent = subs
      .filter((sub) => this.sent.has(sub))
      .map((sub) => ({ sub, values: this.sent.get(sub)! }))
      .sort((a, b) => Object.keys(b.values).length - Object.keys(a.values).length);
    const pair = (find: typeof findNearest) => {
      for (const { sub, values } of sent.filter((one) => !made.has(one.sub))) {
        const entity = find(values, [...open]);
        if (entity) {
          made.set(sub, entity);
          open.delete(entity);
        }
      }
    };
    pair(findSame);
    if (open.size === sent.length - made.size) {
      // none was left out or added, so that the others were changed
      pair(findNearest);
    }
    return made;
  }

  /** What to delete once the server has the entity. If its answer has not named that, the values have to tell it apart. */
  findSaved(sub: Context): Context | Promise<Context> {
    const { model } = this;
    const path = this.unnamed.get(sub);
    if (!path) {
      return sub;
    }
    return new Promise((resolve, reject) => {
      const success = (results: Entity[]) => {
        const sent = this.sent.get(sub)!;
        const [found, ...others] = results.filter((entity) => isSame(sent, entity));
        if (found && !others.length) {
          resolve(model.getContext(`/${model._getKey(found)}`));
        } else {
          reject(new Error(`The new entity can't be told from others of '${path}'`));
        }
      };
      this.readAll(path, { success, error: reject });
    });
  }

  /** The service may send a list in pages, and what was made here may stand on any of them. */
  readAll(path: string, parameters: WholeRead, earlier: Entity[] = []): RequestHandle {
    const { model } = this;
    const known = new Set(earlier.map((entity) => model._getKey(entity)));
    let handle = model.read(path, {
      ...parameters,
      ...(earlier.length && { urlParameters: { $skip: String(earlier.length) } }),
      success: (data?: { results?: Entity[]; __next?: string }) => {
        const next = (data?.results ?? []).filter((entity) => !known.has(model._getKey(entity)));
        const results = [...earlier, ...next];
        if (data?.__next && next.length) {
          handle = this.readAll(path, parameters, results);
        } else {
          parameters.success(results);
        }
      },
    });
    return { abort: () => handle.abort() };
  }

  /** The lists that the answer lacks, or of which it has only the first page. */
  private findUnnamed(request: RequestRecord, answer: PartAnswer | undefined) {
    const { model, sent } = this;
    if (!answer || 'message' in answer) {
      return [];
    }
    const isUnnamed = ([name, subs]: [string, Context | Context[]]) => {
      const { results = [], __next: next } = answer.data?.[name] ?? {};
      return (!results.length || !!next) && [subs].flat().some((sub) => sent.has(sub));
    };
    return Object.entries(model.mContexts[`/${request.key}`]?.getSubContexts() ?? {})
      .filter(isUnnamed)
      .map(([name]) => {
        const path = `/${model._parts.creation.findKey(request, answer)}/${name}`;
        return { path, name, answer };
      });
  }

  /** What was typed while the request was under way. */
  private findOpen(sub: Context, sent: Entity): Entity {
    const { __metadata, ...data } = this.model._getObject(sub.getPath()) ?? {};
    return Object.fromEntries(
      Object.entries(data).filter(([name, value]) => !deepEqual(value, sent[name])),
    );
  }

  /** It was made after the request, so it will have one of its own. */
  private adopt(sub: Context, path: string): void {
    const { model } = this;
    const key = sub.getPath().slice(1);
    const foreignKeys = model.getForeignKeysFromReferentialConstraints(path);
    const entity = model._getEntity(key);
    if (entity) {
      entity.__metadata.created.path = path;
      Object.assign(entity, foreignKeys);
    }
    sub.removeFromTransientParent();
  }

  private confirm(sub: Context, data: Entity, newKey: string, answer: Entity): void {
    const { model } = this;
    const key = sub.getPath().slice(1);
    this.release(sub, newKey, answer);
    // a change that is there was typed below a deleted entity, whose number the new one above has got
    delete model.mChangedEntities[newKey];
    model._cleanupAfterCreate({ key, data, deepPath: sub.getDeepPath() }, newKey);
    delete model.oData[key];
  }

  /** The server has it under a key that only the next read tells. */
  private end(sub: Context): void {
    const { model } = this;
    for (const inner of Object.values(sub.getSubContexts() ?? {}).flat()) {
      this.end(inner);
    }
    model._getCreatedContextsCache().findAndRemoveContext(sub);
    model._removeEntity(sub.getPath().slice(1));
    sub.finishCreation();
  }
}
export default SubEntities;

function findSame(sent: Entity, entities: Entity[]): Entity | undefined {
  return entities.find((entity) => isSame(sent, entity));
}

/** Where the server has rounded or emptied values, the entity that has most of them is meant, if there is just one. */
function findNearest(sent: Entity, entities: Entity[]): Entity | undefined {
  const differences = entities.map((entity) => countDifferences(sent, entity));
  const least = Math.min(...differences);
  const [nearest, ...others] = entities.filter((_entity, index) => differences[index] === least);
  return others.length ? undefined : nearest;
}

/** Whether the server has made the entity of these values. */
function isSame(sent: Entity, entity: Entity): boolean {
  return !countDifferences(sent, entity);
}

/** The server may have added values, and writes decimals with all their places: "20" comes back as "20.00". */
function countDifferences(sent: Entity, entity: Entity): number {
  return Object.entries(sent).filter(([name, value]) => {
    const type = typeof value === 'string' ? 'Edm.Decimal' : undefined;
    return value !== undefined && !edmValues.isSame(value, entity?.[name], type);
  }).length;
}
