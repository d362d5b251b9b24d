/** The requests that change something on the server: made at once, or from what was changed here. */
import deepClone from '../../../../../base/util/deepClone.ts';
import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import type { MaybeContext } from '../../../Model.ts';
import type { UrlParameters } from '../../ODataUtils.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import { Outcomes } from '../requests/Outcomes.ts';
import type {
  ErrorCallback,
  RequestHandle,
  RequestRecord,
  SuccessCallback,
} from '../requests/types.ts';
import type { Headers } from '../wire/types.ts';

export interface ChangeParameters {
  context?: MaybeContext;
  urlParameters?: UrlParameters;
  success?: SuccessCallback | undefined;
  error?: ErrorCallback | undefined;
  groupId?: string | undefined;
  batchGroupId?: string | undefined;
  changeSetId?: string | undefined;
  headers?: Headers | undefined;
  refreshAfterChange?: boolean | undefined;
  canonicalRequest?: boolean | undefined;
  eTag?: string | undefined;
}

const MAX_DEPTH = 30;

export class ChangeRequests {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  create(path: string, data: unknown, parameters: ChangeParameters = {}): RequestHandle {
    const { model } = this;
    return this.send(path, parameters, (resourcePath, deepPath, url, headers) => {
      const request = model._createRequest(url, deepPath, 'POST', headers, data);
      const type = model.oMetadata._getEntityTypeByPath(resourcePath);
      request.created = true;
      if (type) {
        request.entityTypes = { [type.entityType!]: true };
      }
      return { request, onSuccess: parameters.success };
    });
  }

  /** An entity that is being saved has another tag afterwards, and is deleted with that. */
  remove(path: string, parameters: ChangeParameters = {}): RequestHandle {
    const { model } = this;
    const { context, eTag, error, groupId = parameters.batchGroupId } = parameters;
    const key = model._parts.keys.keyOfUri(model.resolve(path, context, true) ?? '');
    const saved = key && !eTag ? model._parts.inFlight.whenLanded([key]) : undefined;
    if (!saved || model._isDeferred(groupId)) {
      return this.removeNow(path, parameters, saved);
    }

    let handle: RequestHandle | undefined;
    let isAborted = false;
    saved.then(() => {
      if (!isAborted && !model.bDestroyed) {
        // the next save may have waited as well, and be under way now
        handle = this.remove(path, parameters);
      }
    });
    return {
      abort() {
        if (!handle && !isAborted) {
          error?.(Outcomes.createAbortedError());
        }
        isAborted = true;
        handle?.abort();
      },
    };
  }

  /** What is submitted later has its tag renewed when the entity is saved. */
  private removeNow(
    path: string,
    parameters: ChangeParameters,
    saved?: Promise<unknown>,
  ): RequestHandle {
    const { model } = this;
    const { context, success } = parameters;
    const eTag = parameters.eTag ?? model._getETag(path, context);
    let key = '';
    const error: ErrorCallback = (failure) => {
      parameters.error?.(failure);
      // not before an aborted request is marked as such
      Promise.resolve().then(() => model._parts.submission.resumeAfterDeletion(key));
    };

    return this.send(path, { ...parameters, error }, (_resourcePath, deepPath, url, headers) => {
      const canonicalPath = model.resolve(path, context, true);
      key = model._parts.keys.keyOfUri(canonicalPath ?? url) ?? '';
      const entityContext = model.mContexts[`/${key}`];
      const request = model._createRequest(
        url,
        deepPath,
        'DELETE',
        headers,
        undefined,
        eTag,
        undefined,
        true,
      );
      request.deletedKey = key;
      // a change that goes out beside the deletion would make one of the two fail
      model.abortInternalRequest(model._resolveGroup(key).groupId, { requestKey: key });
      saved?.then(() => {
        const newTag = model._getETag(path, context);
        if (newTag) {
          request.headers['If-Match'] = newTag;
        }
      });
      const onSuccess: SuccessCallback = (data, response) => {
        if (entityContext?.isTransient() === false) {
          model._getCreatedContextsCache().findAndRemoveContext(entityContext);
        }
        this.finishDeletion(request);
        success?.(data, response);
      };
      return { request, onSuccess };
    });
  }

  /** The entity leaves the model, with all that was changed in it and made below it. */
  finishDeletion({ deletedKey }: RequestRecord): void {
    if (deletedKey) {
      const { changes, creation, paths } = this.model._parts;
      const keysBelow = paths.getKeysBelow(deletedKey);
      this.model._removeEntity(deletedKey);
      creation.giveUpBelow(deletedKey);
      changes.dropGone(keysBelow);
    }
  }

  /** Whether bindings read again after a change; undefined where that is decided with the submit. */
  refreshesAfter(refreshes?: boolean, groupId?: string): boolean | undefined {
    const { model } = this;
    return refreshes ?? (model._isDeferred(groupId) ? undefined : model.bRefreshAfterChange);
  }

  /** The request for the changes of an entity: a creation, or an update with the method. */
  fromChange(key: string, change: Entity, method: string): RequestRecord {
    const { model } = this;
    const { __metadata: metadata = {} } = model._getEntity(key) ?? {};
    const { created, deepPath = `/${key}`, type, uri } = metadata;
    if (created?.functionImport) {
      return model._parts.functions.toRequest(key);
    }
    if (created) {
      const payload = this.toPayload(model._getObject(`/${key}`), key);
      model._addSubEntitiesToPayload(model.mContexts[`/${key}`], payload);
      return {
        ...model._createRequest(
          model._createRequestUrlWithNormalizedPath(
            created.path,
            created.urlParameters,
            model.bUseBatch,
          ),
          deepPath,
          'POST',
          model._getHeaders(created.headers),
          { ...payload, __metadata: { type } },
        ),
        entityTypes: { [type]: true },
      };
    }

    // the server would empty whatever a whole entity lacks
    const isPart = method === 'MERGE' || model._isReloadNeeded(`/${key}`);
    const data = isPart ? change : this.toWhole(key, change);
    return model._createRequest(
      model._createRequestUrlWithNormalizedPath(`/${key}`, [], model.bUseBatch),
      change.__metadata?.deepPath ?? deepPath,
      isPart ? 'MERGE' : method,
      model._getHeaders(),
      { ...this.toPayload(data, key), __metadata: { uri, type } },
      model._parts.overtaken.findETag(key, change) ?? model._getETag(`/${key}`),
    );
  }

  /** With those links only that were changed here: others may contradict a property that was. */
  private toWhole(key: string, change: Entity): Entity {
    const { oMetadata } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    const links = type ? oMetadata._getNavigationPropertyNames(type) : [];
    const isMeant = ([name]: [string, unknown]) => name in change || !links.includes(name);
    return Object.fromEntries(
      Object.entries<unknown>(this.model._getObject(`/${key}`)).filter(isMeant),
    );
  }

  /** Complex values go as a whole, since a server would take a part for the whole. */
  private toPayload(data: Entity, key: string): Entity {
    const payload: Entity = {};
    for (const [name, value] of Object.entries(data)) {
      if (name === '__metadata' || value?.__list || value?.__deferred || value === undefined) {
        continue;
      }
      if (value?.__ref) {
        payload[name] = { __metadata: { uri: `${this.model.sServiceUrl}/${value.__ref}` } };
      } else {
        const whole = isPlainObject(value) ? this.model._getObject(`/${key}/${name}`) : value;
        payload[name] = deepClone(whole, MAX_DEPTH);
      }
    }
    return payload;
  }

  /** What both have in common: where the request belongs, and that it waits for the metadata. */
  private send(
    path: string,
    parameters: ChangeParameters,
    make: (
      resourcePath: string,
      deepPath: string,
      url: string,
      headers: Headers,
    ) => { request: RequestRecord; onSuccess: SuccessCallback | undefined },
  ): RequestHandle {
    const { model } = this;
    const { context, changeSetId, error } = parameters;
    const groupId = parameters.groupId ?? parameters.batchGroupId;
    const isDeferred = model._isDeferred(groupId);
    const isCanonical = model._isCanonicalRequestNeeded(parameters.canonicalRequest);
    const refreshes = model._getRefreshAfterChange(parameters.refreshAfterChange, groupId);
    const urlParameters = ODataUtils._createUrlParamsArray(parameters.urlParameters);
    const headers = model._getHeaders(parameters.headers);

    return model._processRequest(
      (handle) => {
        const resourcePath = model._normalizePath(path, context, isCanonical);
        const deepPath = model.resolveDeep(path, context);
        if (!resourcePath || !deepPath) {
          model._parts.paths.refuse(path, error);
          return undefined;
        }
        const url = model._createRequestUrlWithNormalizedPath(
          resourcePath,
          urlParameters,
          model.bUseBatch,
        );
        const { request, onSuccess } = make(resourcePath, deepPath, url, headers);
        model._pushToRequestQueue(
          isDeferred ? model.mDeferredRequests : model.mRequests,
          groupId,
          changeSetId,
          request,
          onSuccess,
          error,
          handle,
          refreshes,
        );
        return request;
      },
      error,
      isDeferred,
    );
  }
}
export default ChangeRequests;
