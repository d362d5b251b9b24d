/** Reads entities and lists of them from the server. */
import type { Filter } from '../../../Filter.ts';
import FilterProcessor from '../../../FilterProcessor.ts';
import type { MaybeContext } from '../../../Model.ts';
import type { Sorter } from '../../../Sorter.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { Context } from '../Context.ts';
import type { ODataListBinding } from '../ODataListBinding.ts';
import type { ODataModel } from '../ODataModel.ts';
import type {
  ErrorCallback,
  RequestHandle,
  RequestRecord,
  SuccessCallback,
} from '../requests/types.ts';
import type { Headers } from '../wire/types.ts';

/**
 * Turns a path with its options into a GET request and puts it into one of the model's queues. A
 * read first settles the group, headers and URL options, and then builds the request in a closure.
 * That closure runs at once while the model adds to the current batch; otherwise it is handed to
 * the model's own request processing. A read for side effects goes through the model with the same
 * settings, marked by a flag, and also has list bindings refreshed when their entity types are
 * named in "$expand".
 */
export interface ReadParameters {
  canonicalRequest?: boolean | undefined;
  context?: MaybeContext;
  success?: SuccessCallback | undefined;
  error?: ErrorCallback | undefined;
  filters?: Filter[] | undefined;
  sorters?: Sorter[] | undefined;
  groupId?: string | undefined;
  batchGroupId?: string | undefined;
  headers?: Headers | undefined;
  updateAggregatedMessages?: boolean | undefined;
  isOptional?: RequestRecord['isOptional'];
  /** A map, a text, or a list of texts. */
  // biome-ignore lint/suspicious/noExplicitAny: who reads it knows the form
  urlParameters?: any;
}

export interface SideEffectsParameters {
  groupId?: string;
  urlParameters?: Record<string, string>;
}

const SIDE_EFFECTS_PARAMETERS = new Set(['groupId', 'urlParameters']);

/**
 * Keeps no state of its own: queues, group settings and metadata are all taken from the model at
 * the time of the call.
 */
export class Reading {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  read(
    givenPath: string,
    parameters: ReadParameters = {},
    sideEffects = false,
    fnRequest?: RequestRecord['fnRequest'],
  ): RequestHandle {
    const { model } = this;
    const { context, success, error } = parameters;
    const isCanonical = model._isCanonicalRequestNeeded(parameters.canonicalRequest);
    // A query in the path is dropped, so "/Orders?$top=5" reads "/Orders"; options count only when
    // they come in the parameters.
    const path = givenPath.replace(/\?.*/s, '');
    // A refresh group set on the model wins over the caller's group, and groupId over
    // batchGroupId.
    const groupId = model.sRefreshGroupId ?? parameters.groupId ?? parameters.batchGroupId;
    const headers = model._getHeaders(parameters.headers, true);
    const urlParameters = ODataUtils._createUrlParamsArray(parameters.urlParameters);

    const makeRequest = (handle: RequestHandle): RequestRecord | undefined => {
      // Both paths are needed: the URL is built from the resource path, while the request keeps
      // the deep path, under which the store notes the way to the entities of the answer.
      const deepPath = model.resolveDeep(path, context);
      const resourcePath = model._getResourcePath(isCanonical, deepPath, path, context);
      // A relative path without a context ends here: the error callback is called, nothing is
      // queued, and the handle has no request to abort.
      if (!resourcePath) {
        model._parts.paths.refuse(path, error);
        return undefined;
      }
      const request = model._createRequest(
        model._createRequestUrlWithNormalizedPath(
          resourcePath,
          [...urlParameters, ...this.writeOptions(resourcePath, parameters)],
          model.bUseBatch,
        ),
        deepPath,
        'GET',
        headers,
        undefined,
        undefined,
        undefined,
        parameters.updateAggregatedMessages,
        sideEffects,
        fnRequest,
      );
      request.isOptional = parameters.isOptional;
      // a submit takes changes of other groups along, and what is read again for them goes with these
      const isSubmitted =
        model.bIncludeInCurrentBatch && String(groupId) in model.mDeferredRequests;
      const isDeferred = isSubmitted || model._isDeferred(groupId);
      model._pushToRequestQueue(
        isDeferred ? model.mDeferredRequests : model.mRequests,
        groupId,
        undefined,
        request,
        success,
        error,
        handle,
        false,
      );
      return request;
    };

    if (!model.bUseBatch || !model.bIncludeInCurrentBatch) {
      return model._processRequest(makeRequest, error);
    }
    // The handle has to exist before the request, because the queue entry receives it. Its abort
    // looks at the request only when called, and does nothing if the path was refused.
    const handle = {
      abort() {
        if (request) {
          request._aborted = true;
        }
      },
    };
    const request = makeRequest(handle);
    return handle;
  }

  /** Reads an entity again, with all that is shown of it, because something else has changed it. */
  requestSideEffects(
    context: Context,
    parameters: SideEffectsParameters = {},
  ): Promise<ODataListBinding[]> {
    const { model } = this;
    for (const name of Object.keys(parameters)) {
      // An unknown name throws at once, before anything is read, and not through the promise.
      if (!SIDE_EFFECTS_PARAMETERS.has(name)) {
        throw new Error(`Parameter '${name}' is not supported`);
      }
    }

    const { groupId, urlParameters } = parameters;
    const refreshed: ODataListBinding[] = [];
    // Settles with the read of the entity itself. If that fails, the promise is rejected and the
    // caller doesn't learn which lists were refreshed.
    const done = new Promise<void>((resolve, reject) => {
      const settings: ReadParameters = {
        context,
        groupId,
        urlParameters,
        updateAggregatedMessages: true,
        success: () => resolve(),
        error: reject,
      };
      model._read('', settings, true);
    });
    // Each path is resolved from the context, so "Items, Customer" gives the entity types of both;
    // paths without a known type are passed over. The lists are asked right after the read is
    // issued, without waiting for its answer, and with the same group.
    if (urlParameters?.$expand) {
      const types = urlParameters.$expand
        .split(',')
        .map((path) => model.oMetadata._getEntityTypeByPath(model.resolve(path.trim(), context)))
        .filter((type) => type !== undefined);
      for (const binding of model.getBindings()) {
        const list = binding as ODataListBinding;
        const isList = binding.isA('kaw.ui.model.odata.v2.ODataListBinding');
        if (isList && list._refreshForSideEffects(new Set(types), groupId)) {
          refreshed.push(list);
        }
      }
    }
    return done.then(() => refreshed);
  }

  /**
   * The entity type is looked up only if there is a filter. Options that come out undefined are
   * left out, so that they don't get into the URL.
   */
  private writeOptions(resourcePath: string, { sorters, filters }: ReadParameters): string[] {
    const { oMetadata } = this.model;
    const filter = FilterProcessor.groupFilters(filters);
    const type = filter && oMetadata._getEntityTypeByPath(resourcePath);
    return [
      ODataUtils.createSortParams(sorters),
      ODataUtils.createFilterParams(filter, oMetadata, type),
    ].filter((option) => option !== undefined);
  }
}
export default Reading;
