/** Takes what the server has answered into the model. */
import type { AcceptedChange } from '../changes/InFlight.ts';
import { EntityKeys } from '../entities/EntityKeys.ts';
import type { Entity, KeySet } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { RequestRecord, WireResponse } from './types.ts';

export class Responses {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Answers the keys of the entities that may have changed with it. */
  take(request: RequestRecord, response: WireResponse, overtaking: AcceptedChange[]): KeySet {
    const { model } = this;
    const read: KeySet = {};
    const changed: KeySet = {};

    if (request.method === 'GET' && !request.functionMetadata) {
      response.mayPrecedeDeletion = overtaking.some(({ kind }) => kind === 'deletion');
      // lists that may lack a new entity are no reason to drop it
      const isComplete = overtaking.every(({ kind }) => kind !== 'creation');
      const sideEffects = !!request.sideEffects && isComplete;
      const known = overtaking.length ? this.findKnown(response.data) : new Set<string>();
      const key = model._parts.store.take(response.data, { ...request, sideEffects }, read);
      if (!Array.isArray(response.data?.results)) {
        model._parts.store.followLink(request.deepPath ?? '', key);
      }
      for (const { key } of overtaking.filter(({ kind }) => kind === 'update')) {
        model._parts.store.doubtLinks(key);
      }
      for (const { key, kind, data } of overtaking.filter((change) => read[change.key])) {
        if (kind === 'deletion') {
          model._removeEntity(key);
        } else if (kind === 'call') {
          // nobody knows which of the two answers is the newer one
          model._parts.updates.after(() => model._refreshBindings({ [key]: true }));
        } else if (data && !(data.__metadata?.etag && known.has(key))) {
          // where each save has a version, one that was known already is no older than this one's
          model._parts.store.merge(key, data);
        }
      }
      model._parts.earlyChanges.handOver();
      model._parts.lateChanges.handOver();
    } else {
      this.takeChange(request, response, read, changed);
    }
    model._parseResponse(response, request, read, changed);
    return { ...read, ...changed };
  }

  /** The keys of the entities that the answer tells in the version which is here already. */
  private findKnown(data: WireResponse['data']): Set<string> {
    const { model } = this;
    const known = new Set<string>();
    for (const entity of [data?.results ?? data ?? []].flat()) {
      const key = model._getKey(entity);
      const eTag = entity?.__metadata?.etag;
      if (key && eTag && eTag === model._parts.store.get(key)?.__metadata?.etag) {
        known.add(key);
      }
    }
    return known;
  }

  private takeChange(
    request: RequestRecord,
    response: WireResponse,
    read: KeySet,
    changed: KeySet,
  ): void {
    const { model } = this;
    const { deletedKey, key, functionMetadata } = request;
    if (key) {
      model.decreaseLaundering(`/${key}`, request.data);
    }

    if (functionMetadata) {
      const { [functionMetadata.name]: result = response.data } = response.data ?? {};
      const deepPath = request.functionTarget ?? '';
      const resultKey = model._parts.store.take(result, { ...request, deepPath }, read);
      model._parts.functions.finish(key!, resultKey);
      for (const readKey of request.method === 'GET' ? [] : Object.keys(read)) {
        model._parts.inFlight.accept({ key: readKey, kind: 'call' });
      }
      changed[key!] = true;
    } else if (deletedKey) {
      changed[deletedKey] = true;
      model._parts.inFlight.accept({ key: deletedKey, kind: 'deletion' });
    } else if (!key) {
      // made at once, without a change here
      model._parts.store.take(response.data, { ...request, deepPath: '' }, read);
    } else if (model._getEntity(key)?.__metadata?.created) {
      const newKey = model._parts.creation.take(request, response, read);
      Object.assign(changed, { [key]: true, [newKey]: true });
      model._parts.inFlight.accept({ key: newKey, kind: 'creation' });
    } else if (request.entityTypes && !model._getEntity(key)) {
      // given up here while the server made it: only that can tell which lists have it now
      model._parts.store.take(response.data, { ...request, deepPath: '' }, read);
      if (model.bRefreshAfterChange) {
        model._parts.updates.after(() => model._refreshBindings(undefined, request.entityTypes));
      }
    } else {
      const eTag = model._getHeader('etag', response.headers);
      const told = this.takeAnswer(request, response, read);
      if (!told) {
        model._parts.store.noteSaved(key);
      }
      const answer = told ?? request.data;
      const data = { ...answer, __metadata: { ...answer.__metadata, ...(eTag && { etag: eTag }) } };
      model._parts.overtaken.accept(key, request.data, data.__metadata.etag);
      model._parts.store.doubtLinks(key);
      if (model.mChangedEntities[key]) {
        model._updateChangedEntity(key, data, request.data);
      } else if (model._getEntity(key)) {
        // the user has taken it back here while it was on its way
        model._parts.store.merge(key, data);
      }
      model._parts.inFlight.accept({ key, kind: 'update', data });
      changed[key] = true;
    }
  }

  /**
   * What the server says of an entity that was saved. It may tell of another one instead, such as the
   * next version: then that is stored on its own.
   */
  private takeAnswer(
    request: RequestRecord,
    { data }: WireResponse,
    read: KeySet,
  ): Entity | undefined {
    const { model } = this;
    const key = model._getKey(data);
    if (key && EntityKeys.predicateOf(key) !== EntityKeys.predicateOf(request.key!)) {
      model._parts.store.take(data, { ...request, deepPath: '' }, read);
      return undefined;
    }
    return data?.__metadata && data;
  }
}
export default Responses;
