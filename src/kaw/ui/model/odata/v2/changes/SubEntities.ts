/**
 * Entities that were made below a new one. They go with its request; once that is answered, each of
 * them is on its own.
 */
import deepClone from '../../../../../base/util/deepClone.ts';
import deepEqual from '../../../../../base/util/deepEqual.ts';
import type { Context } from '../Context.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';

const MAX_DEPTH = 30;

export class SubEntities {
  private readonly model: ODataModel;
  /** The values that have gone with the last request. An entity without any was made after that. */
  private readonly sent = new WeakMap<Context, Entity>();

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

  /** The parent has its real key now. The server's answer may have the entities below it, too. */
  release(parent: Context, parentKey: string, answer?: Entity): void {
    const cache = this.model._getCreatedContextsCache();

    for (const [name, subs] of Object.entries(parent.getSubContexts() ?? {})) {
      const path = `/${parentKey}/${name}`;
      const results = answer?.[name]?.results;
      const entities: Entity[] = Array.isArray(results) ? results.slice() : [];
      cache.movePath(`${parent.getPath()}/${name}`, path);

      for (const sub of [subs].flat()) {
        const sent = this.sent.get(sub);
        const index = entities.findIndex((entity) => sent && isSame(sent, entity));
        const [entity] = index < 0 ? [] : entities.splice(index, 1);
        const key = this.model._getKey(entity);
        if (!sent) {
          this.adopt(sub, path);
        } else if (key) {
          this.confirm(sub, sent, key, entity);
        } else {
          this.end(sub);
        }
      }
    }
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

/** Whether the server has made the entity of these values. It may have added others. */
function isSame(sent: Entity, entity: Entity): boolean {
  return Object.entries(sent).every(
    ([name, value]) => value === undefined || deepEqual(value, entity?.[name]),
  );
}
