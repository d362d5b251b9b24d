/**
 * Sends requests to the service one by one: with the security token and the server's session, and not before
 * the end of a pause that the server has asked for.
 */

import Log from '../../../../../../base/Log.ts';
import isBelow from '../../../../../../base/security/isBelow.ts';
import parseJSON from '../../../../../../base/util/parseJSON.ts';
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import type { ModelData } from '../../../../Model.ts';
import type { ModelInterface } from '../../ModelInterface.ts';
import _Helper from '../_Helper.ts';
import readCreated from './readCreated.ts';
import requestHeaders, { type Headers } from './requestHeaders.ts';
import { SecurityToken, type TokenService } from './SecurityToken.ts';
import { ServerSession } from './ServerSession.ts';
import type { ServiceResponse } from './ServiceResponse.ts';
import send from './send.ts';

export interface Answer {
  /** A record where the service sends JSON; with an ETag it carries that of the response. */
  body: ModelData;
  contentType: string | null;
  /** The header with messages. */
  messages: string | null;
  resourcePath: string;
}

export interface ConnectionSettings {
  serviceUrl: string;
  /** Of every request; the token and the session's id are added to them. */
  headers: Record<string, string | undefined>;
  /** Begins with "?", or is empty. */
  queryParams: string;
  model: ModelInterface;
  withCredentials: boolean;
}

export class Connection implements TokenService {
  readonly sServiceUrl: string;
  readonly mHeaders: Record<string, string | undefined>;
  readonly token: SecurityToken;
  readonly session: ServerSession;
  private readonly settings: ConnectionSettings;

  constructor(settings: ConnectionSettings) {
    this.settings = settings;
    this.sServiceUrl = settings.serviceUrl;
    this.mHeaders = settings.headers;
    this.token = new SecurityToken(this);
    this.session = new ServerSession(settings.headers, (headers) => this.ping(headers));
  }

  /** Rejects with an error that tells what the server has said. */
  async sendRequest(
    method: string,
    resourcePath: string,
    headers: Headers = {},
    body?: string,
    originalResourcePath?: string,
  ): Promise<Answer> {
    const { model } = this.settings;
    const url = this.sServiceUrl + resourcePath;
    if (!isBelow(url, this.sServiceUrl)) {
      throw new Error('The request would leave the service');
    }
    const pause = model.getOrCreateRetryAfterPromise();
    if (pause) {
      await pause;
    } else if (method !== 'GET' && this.token.oSecurityTokenPromise) {
      await this.token.oSecurityTokenPromise;
    }

    for (let isRetry = false; ; ) {
      const token = this.mHeaders['X-CSRF-Token'];
      const response = await this.send(method, url, this.headersFor(headers), body);
      if (response.ok) {
        return this.accept(response, method, resourcePath);
      }

      const { status } = response;
      if (status === 403 && !isRetry && wantsToken(response)) {
        await this.token.refreshSecurityToken(token);
        isRetry = true;
      } else if (status === 503 && this.pauses(response)) {
        await model.getOrCreateRetryAfterPromise();
        isRetry = false;
      } else {
        const message = this.checkSession(response);
        throw _Helper.createError(response, message, url, originalResourcePath);
      }
    }
  }

  ping(headers: Headers): Promise<ServiceResponse> {
    return this.send('HEAD', this.sServiceUrl + this.settings.queryParams, headers);
  }

  onHttpResponse(response: ServiceResponse): void {
    this.settings.model.onHttpResponse(response.headers);
  }

  /** Throws when the service speaks another version of the protocol. */
  doCheckVersionHeader(
    getHeader: (name: string) => string | null,
    resourcePath: string,
    isOptional?: boolean,
  ): void {
    const version = getHeader('OData-Version');
    if (version !== '4.0' && !(isOptional && !version)) {
      const url = withoutQuery(this.sServiceUrl + resourcePath);
      throw new Error(
        `Expected 'OData-Version' header with value '4.0' but received ${version ? `'${version}'` : 'none'} in response for ${url}`,
      );
    }
  }

  /** Ends the pings; what is under way still settles. */
  close(): void {
    this.session.clearSessionContext();
  }

  private send(method: string, url: string, headers: Headers, body?: string) {
    return send(method, url, headers, body, this.settings.withCredentials);
  }

  private headersFor(headers: Headers): Headers {
    return {
      ...requestHeaders.mPredefinedRequestHeaders,
      ...this.mHeaders,
      ..._Helper.resolveIfMatchHeader(headers, this.settings.model.isIgnoreETag()),
    };
  }

  private accept(response: ServiceResponse, method: string, resourcePath: string): Answer {
    const { responseText, status } = response;
    const getHeader = response.getResponseHeader;

    this.onHttpResponse(response);
    this.doCheckVersionHeader(getHeader, resourcePath, !responseText || status === 201);
    const token = getHeader('X-CSRF-Token');
    if (token) {
      this.mHeaders['X-CSRF-Token'] = token;
    }
    this.session.setSessionContext(
      getHeader('KAW-ContextId'),
      getHeader('KAW-Http-Session-Timeout'),
    );

    const contentType = getHeader('Content-Type');
    const eTag = getHeader('ETag');
    const body = readBody(response, contentType, method);
    if (eTag && typeof body === 'object' && body !== null) {
      body['@odata.etag'] = eTag;
    }
    return { body, contentType, messages: getHeader('kaw-messages'), resourcePath };
  }

  /** Whether the model waits, as the server has asked, before the request is sent again. */
  private pauses(response: ServiceResponse): boolean {
    return (
      response.getResponseHeader('Retry-After') !== null &&
      !!this.settings.model.getOrCreateRetryAfterPromise(_Helper.createError(response, ''))
    );
  }

  /** A server that has lost the session no longer names it. Answers how the error begins. */
  private checkSession(response: ServiceResponse): string {
    const contextId = response.getResponseHeader('KAW-ContextId');
    if (contextId) {
      this.session.setSessionContext(
        contextId,
        response.getResponseHeader('KAW-Http-Session-Timeout'),
      );
    } else if (this.session.hasSession()) {
      const message = 'Session not found on server';
      Log.error(message, undefined, 'kaw.ui.model.odata.v4.lib._Requestor');
      this.session.clearSessionContext(true);
      return message;
    }
    return 'Communication error';
  }
}
export default Connection;

function wantsToken(response: ServiceResponse): boolean {
  return response.getResponseHeader('X-CSRF-Token')?.toLowerCase() === 'required';
}

function readBody(
  { responseText: text, status }: ServiceResponse,
  contentType: string | null,
  method: string,
): ModelData {
  if (!text) {
    return method === 'GET' ? null : {};
  }
  if (status === 201 && !/^multipart\//i.test(contentType ?? '')) {
    return readCreated(text);
  }
  return /^application\/json\b/i.test(contentType ?? '') ? parseJSON(text) : text;
}
