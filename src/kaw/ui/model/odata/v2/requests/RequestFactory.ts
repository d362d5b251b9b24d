/** Makes the records of requests, with their headers. */
import Log from '../../../../../base/Log.ts';
import toWellFormed from '../../../../../base/strings/toWellFormed.ts';
import uid from '../../../../../base/util/uid.ts';
import type { BindingParameters } from '../../../Binding.ts';
import type { MaybeContext, ModelData } from '../../../Model.ts';
import MessageScope from '../../MessageScope.ts';
import type { UrlParameters } from '../../ODataUtils.ts';
import ODataUtils from '../../ODataUtils.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { BatchPart } from '../wire/batchPayload.ts';
import findHeader from '../wire/findHeader.ts';
import type { Headers } from '../wire/types.ts';
import type { RequestRecord } from './types.ts';

/** The model decides on these alone. */
const PRIVATE = new Set([
  'accept',
  'accept-language',
  'dataserviceversion',
  'maxdataserviceversion',
]);
/**
 * Private only while bDisableSoftStateHeader is off. The names are in lower case because isPrivate
 * converts a header to that before it looks here.
 */
const SOFT_STATE = new Set(['kaw-contextid', 'kaw-contextid-accept']);

/**
 * The factory holds nothing but the model and reads its settings anew at each call, so a changed
 * header or URL parameter counts from the next request on. URLs and headers are made first, by
 * createUrl and assembleHeaders for instance, and create then turns them into a record.
 * createBatch wraps finished records into one more.
 */
export class RequestFactory {
  private readonly model: ODataModel;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /**
   * Writes into the headers it is given and keeps that same object in the record, so two requests
   * must not share one.
   */
  create(
    requestUri: string,
    deepPath: string | undefined,
    method: string,
    headers: Headers = {},
    data?: unknown,
    eTag?: string | null,
    async?: boolean,
    updateAggregatedMessages?: boolean,
    sideEffects?: boolean,
    fnRequest?: RequestRecord['fnRequest'],
  ): RequestRecord {
    const { model } = this;
    const isRead = method === 'GET' || method === 'HEAD';
    // A header that the caller has set stays, however its name is spelt. The value is a function
    // so that an ID is made only when it is needed.
    const setDefault = (name: string, value: () => string) => {
      if (this.getHeader(name, headers) === undefined) {
        headers[name] = value();
      }
    };

    // With If-Match the service refuses the change if the entity has another version by now.
    // Without an ETag the change goes out unconditionally.
    if (eTag && method !== 'GET') {
      headers['If-Match'] = eTag;
    }
    if (method !== 'GET' && method !== 'DELETE') {
      setDefault('Content-Type', () => (model.bJSON ? 'application/json' : 'application/atom+xml'));
    }
    // A count comes as plain text, not as JSON or XML. "$inlinecount" doesn't contain "$count", so
    // such reads keep their Accept header.
    if (requestUri.includes('$count')) {
      headers.Accept = 'text/plain, */*;q=0.5';
    }
    // MERGE is no standard HTTP method, so on its own it travels as POST and names the real method
    // in a header. Within a batch it is only text in the body and can stay.
    const isTunnelled = method === 'MERGE' && !model.bUseBatch;
    if (isTunnelled) {
      headers['x-http-method'] = method;
    }
    const isScoped = this.addMessageScope(headers);
    if (model.bUseBatch && !isRead) {
      setDefault('Content-ID', uid);
    }

    // Only undefined counts as no data, so null, 0 and an empty string are kept. Likewise async is
    // true unless it is explicitly false.
    return {
      headers,
      requestUri,
      method: isTunnelled ? 'POST' : method,
      user: model.sUser,
      password: model.sPassword,
      async: async !== false,
      deepPath,
      updateAggregatedMessages: !!updateAggregatedMessages && isScoped,
      requestID: model._createRequestID(),
      ...(sideEffects && { sideEffects }),
      ...(fnRequest && { fnRequest }),
      ...(data !== undefined && { data }),
      ...(model.bWithCredentials && { withCredentials: true }),
    };
  }

  createBatch(parts: BatchPart[]): RequestRecord {
    const { model } = this;
    // A batch may be cancelled only if each of its parts may. One change set, or one read whose
    // header isn't 'true', makes the whole batch 'false'.
    const isOpenEnded = parts.some(
      (part) =>
        '__changeRequests' in part ||
        (part.headers && this.getHeader('kaw-cancel-on-close', part.headers) !== 'true'),
    );
    const query = model.aUrlParams.length ? `?${model.aUrlParams.join('&')}` : '';
    // Content-Type is taken out because shared headers describe single requests, while a batch has
    // a multipart body. Accept and the cancel flag come last to win over shared values.
    const { 'Content-Type': _own, ...headers } = {
      ...model.mCustomHeaders,
      ...model.oHeaders,
      Accept: 'multipart/mixed',
      'kaw-cancel-on-close': String(!isOpenEnded),
    } as Headers;

    return {
      headers,
      requestUri: `${model.sServiceUrl}/$batch${query}`,
      method: 'POST',
      data: { __batchRequests: parts },
      user: model.sUser,
      password: model.sPassword,
      async: true,
      withCredentials: model.bWithCredentials,
    };
  }

  /** The query options "$expand" and "$select", and those that are the caller's own. */
  writeOptions({ expand, select, custom }: BindingParameters = {}): string | undefined {
    // $expand and $select replace entries of these names in custom, even when they are not given.
    // Empty values are dropped, but 0 and false are written.
    const options = Object.entries<ModelData>({ ...custom, $expand: expand, $select: select })
      .filter(([, value]) => value !== undefined && value !== null && value !== '')
      .map(([name, value]) => {
        // encodeURIComponent throws on half a surrogate pair, hence the step before it.
        const text = encodeURIComponent(toWellFormed(String(value)));
        // commas and slashes separate the entries of a list
        const isList = name === '$expand' || name === '$select';
        // 'Items/Product,Partner' stays readable as $expand, while a custom option with that value
        // becomes 'Items%2FProduct%2CPartner'.
        return `${name}=${isList ? text.replace(/%2C/g, ',').replace(/%2F/g, '/') : text}`;
      });
    return options.length ? options.join('&') : undefined;
  }

  createUrl(
    path: string,
    context?: MaybeContext,
    urlParameters?: UrlParameters,
    useBatch = false,
  ): string {
    const { model } = this;
    // If the path can't be resolved with the context, it is used as it was given.
    const resourcePath = model._normalizePath(path, context) ?? path;
    return this.createUrlOfPath(
      resourcePath,
      ODataUtils._createUrlParamsArray(urlParameters),
      useBatch,
    );
  }

  /** In a batch, URLs are relative to the service. */
  createUrlOfPath(path: string, urlParameters: string[] = [], useBatch = false): string {
    const { sServiceUrl, aUrlParams } = this.model;
    // '/Orders' becomes 'Orders' in a batch. Otherwise it is appended to the service URL as it is,
    // so it has to start with a slash.
    const url = useBatch ? path.replace(/^\//, '') : sServiceUrl + path;
    return this.addParameters(url, [...aUrlParams, ...urlParameters]);
  }

  addParameters(url: string, urlParameters: string[]): string {
    // The parameters have to be encoded already. '/A?x=1' with ['', 'y=2'] gives '/A?x=1&y=2'.
    const query = urlParameters.filter(Boolean).join('&');
    return query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url;
  }

  /** Replaces the headers that the application has set for all requests. */
  setCustom(headers?: Headers | null): void {
    const { model } = this;
    // Null or nothing leaves no custom headers at all.
    model.mCustomHeaders = this.withoutPrivate(headers);
    if (model.oMetadata) {
      // documents with annotations are requested like the metadata
      model.oMetadata.mHeaders = model.mCustomHeaders;
    }
  }

  getShared(): Headers {
    return { ...this.model.mCustomHeaders, ...this.model.oHeaders };
  }

  /** The model's headers win over those of the caller, and these over the custom ones. */
  assembleHeaders(given?: Headers | null, cancelOnClose?: boolean): Headers {
    // The cancel flag comes first as a mere default, so a custom or given header of that name
    // replaces it.
    return {
      'kaw-cancel-on-close': String(!!cancelOnClose),
      ...this.model.mCustomHeaders,
      ...this.withoutPrivate(given),
      ...this.model.oHeaders,
    };
  }

  withoutPrivate(headers?: Headers | null): Headers {
    // A private header is left out with a warning and the others still count. The object of the
    // caller stays unchanged.
    const allowed = Object.entries(headers ?? {}).filter(([name]) => {
      const isPrivate = this.isPrivate(name);
      if (isPrivate) {
        Log.warning(`${this.model} - modifying private header: '${name}' not allowed!`);
      }
      return !isPrivate;
    });
    return Object.fromEntries(allowed);
  }

  isPrivate(header: string): boolean {
    const name = header.toLowerCase();
    // The token header is open to the application while the model doesn't handle tokens itself.
    return (
      PRIVATE.has(name) ||
      (name === 'x-csrf-token' && this.model.bTokenHandling) ||
      (SOFT_STATE.has(name) && !this.model.bDisableSoftStateHeader)
    );
  }

  /** The case of the name doesn't matter. */
  getHeader(name: string, headers: Headers): ModelData {
    return findHeader(name, headers);
  }

  /** Answers whether the service gives the messages of whole business objects. */
  private addMessageScope(headers: Headers): boolean {
    const { model } = this;
    const isAsked =
      model.sMessageScope === MessageScope.BusinessObject &&
      this.getHeader('kaw-messages', headers) !== 'transientOnly';

    if (isAsked && model.bIsMessageScopeSupported) {
      headers['kaw-message-scope'] = MessageScope.BusinessObject;
    } else if (isAsked) {
      // The request goes out all the same, without the header.
      Log.error(
        `Message scope 'kaw.ui.model.odata.MessageScope.BusinessObject' is not supported by the service: ${model.sServiceUrl}`,
        undefined,
        model._getLogComponent(),
      );
    }
    // Also true for a request with 'transientOnly', which gets no scope header: the answer depends
    // on the model and the service alone.
    return model.sMessageScope === MessageScope.BusinessObject && model.bIsMessageScopeSupported;
  }
}
export default RequestFactory;
