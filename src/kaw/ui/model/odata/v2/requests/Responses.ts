/** Takes what the server has answered into the model. */
import type { KeySet } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { RequestRecord, WireResponse } from './types.ts';

export class Responses {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Answers the keys of the entities that may have changed with it. */
  take(request: RequestRecord, response: WireResponse): KeySet {
    const { model } = this;
    const read: KeySet = {};
    const changed: KeySet = {};

    if (request.method === 'GET' && !request.functionMetadata) {
      model._parts.store.take(response.data, request, read);
    } else {
      this.takeChange(request, response, read, changed);
    }
    model._parseResponse(response, request, read, changed);
    return { ...read, ...changed };
  }

  private takeChange(
    request: RequestRecord,
    response: WireResponse,
    read: KeySet,
    changed: KeySet,
  ): void {
    const { model } = this;
    const { key, functionMetadata } = request;
    if (key) {
      model.decreaseLaundering(`/${key}`, request.data);
    }

    if (functionMetadata) {
      const { [functionMetadata.name]: result = response.data } = response.data ?? {};
      const deepPath = request.functionTarget ?? '';
      const resultKey = model._parts.store.take(result, { ...request, deepPath }, read);
      model._parts.functions.finish(key!, resultKey);
      changed[key!] = true;
    } else if (!key) {
      // made or removed at once, without a change here
      model._parts.store.take(response.data, { ...request, deepPath: '' }, read);
    } else if (model._getEntity(key)?.__metadata?.created) {
      const newKey = model._parts.creation.take(request, response, read);
      Object.assign(changed, { [key]: true }, newKey && { [newKey]: true });
    } else {
      const eTag = model._getHeader('etag', response.headers);
      const data = response.data?.__metadata ? response.data : request.data;
      model._updateChangedEntity(key, {
        ...data,
        __metadata: { ...data.__metadata, ...(eTag && { etag: eTag }) },
      });
      changed[key] = true;
    }
  }
}
export default Responses;
