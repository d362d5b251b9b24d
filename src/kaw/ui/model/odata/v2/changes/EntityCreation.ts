/** Entities that are made here: they have a key of their own until the server gives them theirs. */
import assert from '../../../../../base/assert.ts';
import Log from '../../../../../base/Log.ts';
import deepClone from '../../../../../base/util/deepClone.ts';
import deepEqual from '../../../../../base/util/deepEqual.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import uid from '../../../../../base/util/uid.ts';
import type { MaybeContext } from '../../../Model.ts';
import type { UrlParameters } from '../../ODataUtils.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { Context } from '../Context.ts';
import type { Entity, KeySet } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ErrorCallback, RequestRecord, SuccessCallback } from '../requests/types.ts';
import type { Headers, WireResponse } from '../wire/types.ts';

/** What the entity's request needs, and who waits for it. It stands in the entity's metadata. */
export interface CreationRecord {
  /** The collection that is to have the entity. */
  path: string;
  groupId?: string | undefined;
  changeSetId?: string | undefined;
  success?: SuccessCallback | undefined;
  error?: ErrorCallback | undefined;
  headers?: Headers | undefined;
  urlParameters?: string[];
  /** Navigation properties to read once the entity is there. */
  expand?: string | undefined;
  refreshAfterChange?: boolean | undefined;
  /** The answer to its request was lost, or tells nothing of it: the service may have made it all the same. */
  mayExist?: boolean;
  abort?: (error: unknown) => void;
  /** These are the parameters of a function, and no entity. */
  functionImport?: boolean;
}

export interface CreateEntryParameters {
  properties?: Entity | string[] | undefined;
  groupId?: string | undefined;
  batchGroupId?: string | undefined;
  changeSetId?: string | undefined;
  context?: MaybeContext;
  success?: SuccessCallback | undefined;
  error?: ErrorCallback | undefined;
  created?: (context: Context) => void;
  headers?: Headers | undefined;
  urlParameters?: UrlParameters;
  refreshAfterChange?: boolean | undefined;
  canonicalRequest?: boolean | undefined;
  expand?: string | undefined;
  inactive?: boolean | undefined;
}

/** The data of an entity below a new one goes with the request of that. */
const DEEP_PARAMETERS = new Set(['context', 'created', 'properties']);

const MAX_DEPTH = 30;

export class EntityCreation {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  createEntry(path: string, parameters: CreateEntryParameters = {}): Context | undefined {
    const { model } = this;
    const parent = path.startsWith('/') ? undefined : (parameters.context as Context | undefined);
    const isDeep = !!parent?.isTransient?.();

    if (parameters.expand && !model.bUseBatch) {
      throw new Error("The 'expand' parameter is only supported if batch mode is used");
    }
    if (isDeep) {
      checkDeepParameters(parameters, parent!);
    }
    const create = () => this.create(path, parameters, isDeep ? parent : undefined);
    const { created } = parameters;
    if (created) {
      model._whenMetadataLoaded(() => created(create()));
      return undefined;
    }
    if (!model.oMetadata.isLoaded()) {
      Log.error('Tried to use createEntry without created-callback, before metadata is available!');
      return undefined;
    }
    return create();
  }

  /** The entity has its real key now, and everybody who knows its context follows. */
  cleanUp(request: Pick<RequestRecord, 'data' | 'deepPath' | 'key'>, newKey: string): void {
    const { model } = this;
    const oldKey = request.key!;
    const predicate = newKey.slice(newKey.indexOf('('));
    const deepPath = request.deepPath?.endsWith(')')
      ? request.deepPath.replace(/\([^(]*\)$/, () => predicate)
      : request.deepPath;
    const context = model.mContexts[`/${oldKey}`];
    const stored = model._getEntity(newKey);
    delete stored?.__metadata?.created;

    const change = model.mChangedEntities[oldKey];
    if (change) {
      const open = this.withoutSent(change, request.data, newKey);
      if (Object.keys(open).length) {
        open.__metadata = { ...stored?.__metadata, deepPath };
        model.mChangedEntities[newKey] = open;
      }
      model.abortInternalRequest(model._resolveGroup(oldKey).groupId, { requestKey: oldKey });
      delete model.mChangedEntities[oldKey];
    }
    model._parts.keys.replace(oldKey, newKey);
    if (context) {
      // what lies below it is the server's now, and lists read that when they follow
      context.finishCreation();
      model._updateContext(context, `/${newKey}`, deepPath);
    }
    model._writePathCache(deepPath, `/${newKey}`, true);
  }

  /** Takes over the server's answer to a creation. Answers the new key. */
  take(request: RequestRecord, response: WireResponse, keys: KeySet): string {
    const { model } = this;
    const oldKey = request.key!;
    const location = model._getHeader('location', response.headers);
    const eTag = model._getHeader('etag', response.headers);
    const isTold = isPlainObject(response.data);
    const data = { ...(isTold ? response.data : request.data), ...response.below };
    const newKey = this.findKey(request, response);
    const context = model.mContexts[`/${oldKey}`];

    const uri = `${model.sServiceUrl}/${newKey}`;
    model._parts.store.take(
      { ...data, __metadata: { uri, ...(eTag && { etag: eTag }), ...data.__metadata } },
      { ...request, deepPath: '' },
      keys,
    );
    if (context) {
      model._parts.subEntities.release(context, newKey, data);
    }
    this.cleanUp(request, newKey);
    if (newKey !== oldKey) {
      delete model.oData[oldKey];
      if (!isTold && location) {
        this.readUnlessRead(newKey);
      }
    }
    return newKey;
  }

  /** The key that the server has given to a new entity. */
  findKey(request: RequestRecord, { data, headers }: WireResponse): string {
    const { model } = this;
    const location = model._getHeader('location', headers);
    return (
      model._getKey(data) ??
      (location && model._parts.keys.keyOfUri(location)) ??
      this.toKey(request.key!, isPlainObject(data) ? data : request.data)
    );
  }

  /** The server has only told the entity's address: neither what it made of it, nor the tag with which it can be changed. */
  private readUnlessRead(key: string): void {
    const { store, updates } = this.model._parts;
    store.noteSaved(key);
    // the answers that have come along may have it
    updates.after(() => {
      if (store.isUnreadSinceSave(key)) {
        this.model.read(`/${key}`, { isOptional: true });
      }
    });
  }

  /** What to do when the server has the entity: where it was asked for, reading what is around it. */
  toSuccess({ expand, success }: CreationRecord, context?: Context): SuccessCallback | undefined {
    if (!expand || !context) {
      return success;
    }
    return (data, response) => {
      const finish = () => success?.(data, response);
      if (context.isTransient()) {
        // given up here while the server made it: its key is not that of the context
        finish();
        return;
      }
      const urlParameters = { $expand: expand };
      const parameters = { context, urlParameters, isOptional: true };
      this.model._read('', { ...parameters, success: finish, error: finish });
    };
  }

  /** From now on, the entity takes part in submits with all that it has. */
  activate(key: string): void {
    const { _parts: parts, mChangedEntities } = this.model;
    mChangedEntities[key] = { ...this.model._getEntity(key), ...mChangedEntities[key] };
    parts.submission.sendUnlessDeferred(key);
  }

  /** Gives up an entity that the server doesn't have. */
  delete(context?: Context): void {
    if (context) {
      this.model._discardEntityChanges(context.getPath().slice(1), true);
    }
  }

  /** The server can't make entities below one that is deleted. */
  giveUpBelow(key: string): void {
    const { model } = this;
    for (const changedKey of Object.keys(model.mChangedEntities)) {
      const created: CreationRecord | undefined = model._getEntity(changedKey)?.__metadata?.created;
      if (created?.path.startsWith(`/${key}/`)) {
        model._discardEntityChanges(changedKey, true);
      }
    }
  }

  /** The values of its principal that a new entity below a navigation property has to repeat. */
  getForeignKeys(path: string): Entity {
    const { oMetadata } = this.model;
    const { pathBeforeLastNavigationProperty: ownerPath, lastNavigationProperty } =
      oMetadata._splitByLastNavigationProperty(path);
    const type = lastNavigationProperty && oMetadata._getEntityTypeByPath(ownerPath);
    const owner = type && this.model._getObject(ownerPath);
    if (!type || !owner) {
      return {};
    }
    const [name] = lastNavigationProperty.slice(1).split('(');
    const mapping = oMetadata._getReferentialConstraintsMapping(type, name);
    const given = Object.entries(mapping).filter(([principal]) => (owner[principal] ?? '') !== '');
    return Object.fromEntries(given.map(([principal, dependent]) => [dependent, owner[principal]]));
  }

  /**
   * From the values of the key properties, where the server doesn't name the entity. Without them it
   * stays under its temporary key: it must not be made again.
   */
  private toKey(temporaryKey: string, data: Entity): string {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${temporaryKey}`);
    const names = type ? oMetadata._getKeyPropertyNames(type) : [];
    if (!names.length || names.some((name) => (data[name] ?? undefined) === undefined)) {
      return temporaryKey;
    }
    const values = names.map((name) => {
      const property = oMetadata._getPropertyMetadata(type, name);
      return `${name}=${ODataUtils.formatValue(data[name], property?.type ?? '')}`;
    });
    const [entitySet] = temporaryKey.split('(');
    return this.model._normalizeKey(`${entitySet}(${values.join(',')})`);
  }

  private create(path: string, parameters: CreateEntryParameters, parent?: Context): Context {
    const { model } = this;
    const { context, inactive = false } = parameters;
    const collection = model._normalizePath(path, context, parameters.canonicalRequest)!;
    const type = model.oMetadata._getEntityTypeByPath(collection);
    if (parent) {
      this.checkDeepPath(path, parent);
    }
    assert(type, `No entity type found for path '${path}'`);

    const temporaryKey = `${model.oMetadata._getEntitySetByPath(collection)?.name}('${uid()}')`;
    const predicate = temporaryKey.slice(temporaryKey.indexOf('('));
    const deepPath = model.resolveDeep(path, context) + predicate;
    let made: Context;
    const created: CreationRecord = {
      path: collection,
      groupId:
        parameters.groupId ??
        parameters.batchGroupId ??
        model._parts.queues.groupOfType(collection)?.groupId,
      changeSetId: parameters.changeSetId ?? uid(),
      success: parameters.success,
      error: parameters.error,
      headers: parameters.headers,
      urlParameters: ODataUtils._createUrlParamsArray(parameters.urlParameters),
      expand: parameters.expand,
      refreshAfterChange: parameters.refreshAfterChange,
      abort: (error) => made.abortCreation(error),
    };
    const data: Entity = {
      ...this.getForeignKeys(collection),
      // what is typed must not get into values that the page gives to the next one, too
      ...deepClone(toValues(parameters.properties), MAX_DEPTH),
      __metadata: {
        type: type?.entityType,
        uri: `${model.sServiceUrl}/${temporaryKey}`,
        created,
        deepPath,
      },
    };

    const key = model._addEntity(deepClone(data, MAX_DEPTH));
    if (!inactive) {
      model.mChangedEntities[key] = data;
    }
    model._writePathCache(deepPath, `/${key}`, true);
    made = model.getContext(`/${key}`, deepPath);
    made.startCreation({ inactive, parent, navigationProperty: parent && path });
    model._parts.submission.sendUnlessDeferred(key);
    return made;
  }

  private checkDeepPath(path: string, parent: Context): void {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(parent.getPath())!;
    if (!oMetadata._getNavigationProperty(type, path)) {
      throw new Error(
        `Cannot create entity; path '${path}' is not a navigation property of '${type.name}'`,
      );
    }
    if (oMetadata._getEntityAssociationEnd(type, path)?.multiplicity !== '*') {
      throw new Error(
        `Cannot create entity; deep create on navigation property '${path}' with single cardinality is not supported`,
      );
    }
  }

  /** What was typed while the request was under way. A property without a value has gone with none. */
  private withoutSent(change: Entity, sent: Entity, newKey: string): Entity {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${newKey}`);
    const isOpen = ([name, value]: [string, unknown]) =>
      name !== '__metadata' &&
      value !== undefined &&
      !(type && oMetadata._getNavigationProperty(type, name)) &&
      !(Object.hasOwn(sent ?? {}, name) && deepEqual(value, sent[name]));
    return Object.fromEntries(Object.entries(change).filter(isOpen));
  }
}
export default EntityCreation;

function checkDeepParameters(parameters: CreateEntryParameters, parent: Context): void {
  for (const [name, value] of Object.entries(parameters)) {
    if (value !== undefined && !DEEP_PARAMETERS.has(name)) {
      throw new Error(`deep create, unsupported parameter: ${name}`);
    }
  }
  if (parent.isInactive()) {
    throw new Error('deep create, context must not be inactive');
  }
}

/** A list names properties that have no value yet. */
function toValues(properties: Entity | string[] | undefined): Entity {
  if (Array.isArray(properties)) {
    return Object.fromEntries(properties.map((name) => [name, undefined]));
  }
  return isPlainObject(properties) ? properties : {};
}
