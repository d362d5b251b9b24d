/**
 * The entities that the model knows, each once, under its key. What the server has sent and what was
 * changed here lie in two stores, and reading sees the changes over the server's values.
 */
import deepClone from '../../../../../base/util/deepClone.ts';
import isForbiddenName from '../../../../../base/util/isForbiddenName.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { Binding } from '../../../Binding.ts';
import { Context as BaseContext } from '../../../Context.ts';
import type { MaybeContext, ModelData } from '../../../Model.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { RequestRecord } from '../requests/types.ts';
import { EntityKeys } from './EntityKeys.ts';

/** The properties of an entity, with `__metadata`; others stand in it as `__ref`, `__list` or `__deferred`. */
export type Entity = Record<string, ModelData>;
export type KeySet = Record<string, true>;

export interface KeyList extends Array<string> {
  /** A read for side effects has brought it. */
  sideEffects?: boolean;
  /** The service has sent only the first page of the entities. */
  isCut?: boolean;
}

/** Levels of complex values. */
const MAX_DEPTH = 30;

export class EntityStore {
  /**
   * Lists that came with the entity above, and count no more: whoever comes back to that entity, or shows it
   * elsewhere, would miss what was added since.
   */
  readonly overtaken = new WeakSet<KeyList>();

  private readonly model: ODataModel;
  /** Keys of entities that were deleted here and have not come again. */
  private readonly removed = new Set<string>();
  /** Paths like "/Orders(1)/Customer" that may lead to another entity since "Orders(1)" was changed. */
  private readonly doubtful = new Set<string>();
  /** Keys of entities that were saved, and not read since: the server may have worked out other values for them. */
  private readonly unread = new Set<string>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  get(key: string): Entity | undefined {
    return own(this.model.oData, key);
  }

  /** Stores an entity that was made here. Answers its key. */
  add(entity: Entity): string {
    const key = this.getKeyOfData(entity)!;
    this.removed.delete(key);
    this.model.oData[key] = entity;
    return key;
  }

  isRemoved(key: string): boolean {
    return this.removed.has(key);
  }

  /** What a deleted entity has led to is nothing of its page any more, though it may be there. */
  isBelowRemoved(binding: Binding): boolean {
    const key = binding.isRelative() && binding.getContext()?.getPath().slice(1);
    return !!key && this.isRemoved(key);
  }

  /** To be called when the server has accepted a change, and has not said what it made of it. */
  noteSaved(key: string): void {
    this.unread.add(key);
  }

  isUnreadSinceSave(key: string): boolean {
    return this.unread.has(key);
  }

  remove(key: string): void {
    const { oData, mChangedEntities, mContexts, _parts: parts } = this.model;
    this.removed.add(key);
    this.unread.delete(key);
    parts.paths.forgetBelow(key);
    delete oData[key];
    delete mChangedEntities[key];
    delete mContexts[`/${key}`];
  }

  /** Of a context, or of the data of an entity. */
  getKey(subject: BaseContext | Entity | null | undefined): string | undefined {
    return subject instanceof BaseContext ? subject.getPath().slice(1) : this.getKeyOfData(subject);
  }

  getKeyOfData(entity: Entity | null | undefined): string | undefined {
    const uri = entity?.__metadata?.uri;
    return typeof uri === 'string' ? this.model._parts.keys.keyOfUri(uri) : undefined;
  }

  /** The entity of a path, and what follows it in the path. */
  findByPath(path: string): { key: string; propertyPath: string; entity: Entity } | undefined {
    const [key, ...rest] = path.slice(1).split('/');
    const entity = this.get(key);
    return entity && { key, propertyPath: rest.join('/'), entity };
  }

  /** Of the entity to which the path leads, once that is there. */
  findKey(path: string): string | undefined {
    const key = this.isDoubtful(path)
      ? undefined
      : this.model.resolve(path, undefined, true)?.slice(1);
    return key && this.get(key) ? key : undefined;
  }

  /** Of the version that was read last, which may be newer than the one that was changed here. */
  getETag(path: string, context?: MaybeContext): string | undefined {
    const { model } = this;
    const canonicalPath = model.resolve(path, context, true);
    return model._getObject(canonicalPath ?? path, context, true)?.__metadata?.etag;
  }

  /** Stores the entities of an answer, and notes their keys. Answers the key of a single one. */
  take(data: ModelData, request: RequestRecord, keys: KeySet): string | undefined {
    const { deepPath = '', sideEffects } = request;
    if (!Array.isArray(data?.results)) {
      return this.takeEntity(data, deepPath, keys, sideEffects);
    }
    for (const entity of data.results) {
      const key = this.model._getKey(entity);
      this.takeEntity(entity, key && deepPath + EntityKeys.predicateOf(key), keys);
    }
    return undefined;
  }

  /** Lays what the server says of an entity over what is known of it. */
  merge(
    key: string,
    data: Entity,
    deepPath?: string,
    keys: KeySet = {},
    sideEffects = false,
  ): void {
    const { oData } = this.model;
    const entity: Entity = (oData[key] ??= {});
    this.removed.delete(key);

    for (const [name, value] of Object.entries(data)) {
      if (isForbiddenName(name)) {
        continue;
      }
      if (name === '__metadata') {
        entity.__metadata = { ...entity.__metadata, ...value };
      } else {
        if (value?.__deferred && entity[name] === null) {
          // it has led to none, and this answer doesn't tell whether it does so still
          this.doubtful.add(`/${key}/${name}`);
        } else if (this.doubtful.size && !value?.__deferred) {
          this.doubtful.delete(`/${key}/${name}`);
        }
        entity[name] = this.toStored(
          value,
          entity[name],
          deepPath && `${deepPath}/${name}`,
          keys,
          sideEffects,
        );
      }
    }
  }

  /** The server has a change of the entity, and with it its links may lead elsewhere. Who follows one has to ask. */
  doubtLinks(key: string): void {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    for (const name of type ? oMetadata._getNavigationPropertyNames(type) : []) {
      if (oMetadata._getEntityAssociationEnd(type!, name)?.multiplicity !== '*') {
        this.doubtful.add(`/${key}/${name}`);
      }
    }
  }

  isDoubtful(path: string): boolean {
    const end = path.lastIndexOf('/');
    const ownerPath =
      this.doubtful.size > 0 && end > 0 && this.model.resolve(path.slice(0, end), undefined, true);
    return !!ownerPath && this.isDoubtfulLink(ownerPath, path.slice(end + 1));
  }

  isDoubtfulLink(ownerPath: string, name: string): boolean {
    return this.doubtful.size > 0 && this.doubtful.has(`${ownerPath}/${name}`);
  }

  /** The server says to which entity the path leads now, if to any. Where it leads was known in two places. */
  followLink(path: string, newKey: string | undefined): void {
    const { model } = this;
    const end = path.lastIndexOf('/');
    const name = path.slice(end + 1);
    const ownerPath = end > 0 && model.resolve(path.slice(0, end), undefined, true);
    if (!ownerPath) {
      return;
    }
    const owner = this.get(ownerPath.slice(1));
    this.doubtful.delete(`${ownerPath}/${name}`);
    if (!newKey) {
      delete model.mPathCache[path];
      delete model.mPathCache[`${ownerPath}/${name}`];
    }
    const link = own(owner, name);
    if (owner && (link?.__ref || (newKey && link === null))) {
      owner[name] = newKey && { __ref: newKey };
    }
  }

  /** Entities of the model, or members of them, along a path whose first segment is a key. */
  read(path: string, serverValues = false): ModelData {
    const [first, ...names] = path.slice(1).split('/');
    let [value, change] = this.lookUp(first);

    for (const segment of names) {
      const [name] = segment.split('(');
      const changed = own(change, name);
      const node = serverValues || changed === undefined ? own(value, name) : changed;
      if (node === undefined || node?.__deferred) {
        return undefined;
      }
      if (node?.__ref) {
        [value, change] = this.lookUp(node.__ref);
      } else if (node?.__list) {
        const key = segment === name ? undefined : findByPredicate(node.__list, segment);
        [value, change] = key ? this.lookUp(key) : [node.__list, undefined];
      } else {
        [value, change] = isPlainObject(changed) ? [own(value, name), changed] : [node, undefined];
      }
    }
    return serverValues || !isPlainObject(change) ? value : overlay(value, change);
  }

  /** What came with the answer to an entity's creation is for those who show it just then: others may add to it. */
  overtakeLists(key: string): void {
    for (const value of Object.values(this.get(key) ?? {})) {
      if (value?.__list) {
        this.overtaken.add(value.__list);
      }
    }
  }

  /** Takes away, on all levels, what only the model itself needs. */
  removeInternalMetadata(data: ModelData): {
    created?: ModelData;
    deepPath?: string;
    invalid?: boolean;
  } {
    const { created, deepPath, invalid, ...metadata } = data?.__metadata ?? {};
    if (data?.__metadata) {
      data.__metadata = metadata;
    }
    for (const [name, value] of Object.entries<ModelData>(data ?? {})) {
      for (const inner of name === '__metadata' ? [] : [value].flat()) {
        if (isPlainObject(inner)) {
          this.removeInternalMetadata(inner);
        }
      }
    }
    return { created, deepPath, invalid };
  }

  private lookUp(key: string): [value: unknown, change: ModelData] {
    const { oData, mChangedEntities } = this.model;
    return [own(oData, key), own(mChangedEntities, key)];
  }

  private takeEntity(
    entity: ModelData,
    deepPath: string | undefined,
    keys: KeySet,
    sideEffects?: boolean,
  ): string | undefined {
    const key = this.model._getKey(entity);
    if (!key) {
      return undefined;
    }
    this.model._parts.overtaken.compare(key, entity);
    this.merge(key, entity, deepPath, keys, sideEffects);
    this.unread.delete(key);
    keys[key] = true;
    if (deepPath) {
      this.model._writePathCache(deepPath, `/${key}`);
    }
    return key;
  }

  /** Related entities are stored on their own. What an answer leaves out is not forgotten. */
  private toStored(
    value: ModelData,
    known: ModelData,
    deepPath: string | undefined,
    keys: KeySet,
    sideEffects: boolean,
  ): unknown {
    if (Array.isArray(value?.results)) {
      const list: KeyList = value.results.flatMap((entity: ModelData) => {
        const key = this.model._getKey(entity);
        return (
          this.takeEntity(
            entity,
            key && deepPath && deepPath + EntityKeys.predicateOf(key),
            keys,
          ) ?? []
        );
      });
      if (sideEffects) {
        list.sideEffects = true;
      }
      if (value.__next) {
        list.isCut = true;
      }
      return { __list: list };
    }
    if (value?.__deferred) {
      return known?.__list || known?.__ref ? known : value;
    }
    if (value?.__metadata?.uri) {
      return { __ref: this.takeEntity(value, deepPath, keys) };
    }
    return value !== null && typeof value === 'object' ? deepClone(value, MAX_DEPTH) : value;
  }
}
export default EntityStore;

/** Members that a record only inherits are none of its data. */
function own(record: ModelData, name: string): ModelData {
  return record !== null && typeof record === 'object' && Object.hasOwn(record, name)
    ? record[name]
    : undefined;
}

function overlay(value: ModelData, change: Entity): Entity {
  const result: Entity = { ...value };
  for (const [name, changed] of Object.entries(change)) {
    const isPartial = isPlainObject(changed) && isPlainObject(result[name]) && !isLink(changed);
    result[name] = isPartial ? overlay(result[name], changed) : changed;
  }
  return result;
}

function isLink(value: Entity): boolean {
  return '__ref' in value || '__list' in value || '__deferred' in value;
}

function findByPredicate(keys: KeyList, segment: string): string | undefined {
  const predicate = EntityKeys.predicateOf(segment);
  return keys.find((key) => EntityKeys.predicateOf(key) === predicate);
}
