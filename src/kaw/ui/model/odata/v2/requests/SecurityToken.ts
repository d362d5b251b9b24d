/**
 * The token that a service wants to see with each change, so that no other page can send it in the
 * user's name. Models of the same service share theirs.
 */
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ODataModel } from '../ODataModel.ts';
import dataPayload from '../wire/dataPayload.ts';
import findHeader from '../wire/findHeader.ts';
import type {
  RequestHandle,
  RequestRecord,
  SuccessCallback,
  WireError,
  WireResponse,
} from './types.ts';

export interface SharedData {
  securityToken?: string | undefined;
}

const HEADER = 'x-csrf-token';

/** Each card has URLs of its own, so the oldest services have to make room. Models keep theirs. */
const MAX_SERVICES = 100;

/** By the service's absolute URL: under a relative one another page would find another service. */
const services = new Map<string, SharedData>();

export class SecurityToken {
  private readonly model: ODataModel;
  /** Whether the service had no token to give, or no answer worth the name. */
  private isGivenUp = false;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** The record that the models of the service share. */
  static getSharedData(serviceUrl: string): SharedData {
    const { href } = new URL(serviceUrl, document.baseURI);
    let data = services.get(href);
    if (!data) {
      data = {};
      services.set(href, data);
      if (services.size > MAX_SERVICES) {
        const [oldest] = services.keys();
        services.delete(oldest);
      }
    }
    return data;
  }

  /** Whether the service refuses a request for want of a valid token. */
  static isRequiredBy(response: WireResponse | undefined): boolean {
    return (
      String(response?.statusCode) === '403' &&
      /^required$/i.test(findHeader(HEADER, response!.headers) ?? '')
    );
  }

  /** Settles with the token, or with nothing where the service has none to give. */
  get(): SyncPromise<string | undefined> {
    const { model } = this;
    const shared = model.oSharedServiceData.securityToken;

    if (!model.pSecurityToken && shared) {
      this.hold(shared);
    }
    model.pSecurityToken ??= new SyncPromise<string | undefined>((resolve) => {
      const answer = () => resolve(model.oHeaders[HEADER]);
      model.refreshSecurityToken(answer, answer, true);
    });
    return model.pSecurityToken;
  }

  /**
   * For a request that was refused for want of a token: answers whether it may be tried with the next one. A service
   * that asks for a token has one, though it had none when it was down or the user's session had ended.
   */
  renew(): boolean {
    const { model } = this;
    model.bTokenHandling ||= this.isGivenUp;
    if (model.bTokenHandling) {
      model.resetSecurityToken();
    }
    return model.bTokenHandling;
  }

  reset(): void {
    const { model } = this;
    delete model.oHeaders[HEADER];
    model.pSecurityToken = undefined;
    model.oSharedServiceData.securityToken = undefined;
    if (model.oSharedServerData) {
      model.oSharedServerData.securityToken = undefined;
    }
  }

  refresh(
    success?: SuccessCallback,
    error?: (error: WireError) => void,
    async?: boolean,
  ): RequestHandle {
    const { model } = this;
    const url = model._createRequestUrlWithNormalizedPath('/', [], false);
    let current: RequestHandle;

    const send = (method: string, fail: (error: WireError, request: RequestRecord) => void) => {
      const headers = { ...model._getHeaders(undefined, true), [HEADER]: 'Fetch' };
      const request = model._createRequest(url, '', method, headers, undefined, undefined, !!async);
      return model._request(
        request,
        (data, response) => {
          this.take(response);
          success?.(data, response);
        },
        (failure) => fail(failure, request),
        dataPayload,
        undefined,
        model.oMetadata,
        true,
      );
    };
    const giveUp = (failure: WireError, request: RequestRecord) => {
      this.reset();
      if (!failure.$rejected) {
        // a lost connection says nothing of the service
        if (failure.response) {
          this.stop();
        }
        model._handleError(failure, request);
      }
      error?.(failure);
    };
    const sendGet = () => send('GET', giveUp);

    current = model.bDisableHeadRequestForToken
      ? sendGet()
      : send('HEAD', (failure, request) => {
          if (failure.$rejected) {
            giveUp(failure, request);
          } else {
            current = sendGet();
          }
        });
    return {
      abort() {
        model._parts.retryAfter.refuseAbort();
        current.abort();
      },
    };
  }

  private take(response: WireResponse | undefined): void {
    if (!response) {
      return;
    }
    const { model } = this;
    const token = findHeader(HEADER, response.headers);
    model._setSessionContextIdHeader(model._getHeader('kaw-contextid', response.headers));
    if (token) {
      this.hold(token);
    } else {
      this.reset();
      this.stop();
    }
  }

  /** Until the service asks for a token. */
  private stop(): void {
    this.isGivenUp ||= this.model.bTokenHandling;
    this.model.bTokenHandling = false;
  }

  private hold(token: string): void {
    const { model } = this;
    if (model.oSharedServerData) {
      model.oSharedServerData.securityToken = token;
    }
    model.oSharedServiceData.securityToken = token;
    model.pSecurityToken = SyncPromise.resolve(token);
    model.oHeaders[HEADER] = token;
  }
}
export default SecurityToken;
