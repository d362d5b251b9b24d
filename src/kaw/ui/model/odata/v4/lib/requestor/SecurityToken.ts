/**
 * The token that a service wants with every change. It comes with responses, or is asked for when a request
 * was refused without it; handlers of the page can take the place of all that.
 */
import Log from '../../../../../../base/Log.ts';
import Security from '../../../../../security/Security.ts';
import _Helper from '../_Helper.ts';
import requestHeaders from './requestHeaders.ts';
import type { ServiceResponse } from './ServiceResponse.ts';

const TOKEN = 'X-CSRF-Token';

export interface TokenService {
  readonly sServiceUrl: string;
  /** Those of all requests; they get the token. */
  readonly mHeaders: Record<string, string | undefined>;
  onHttpResponse(response: ServiceResponse): void;
  /** Asks for the root of the service. */
  ping(headers: Record<string, string | undefined>): Promise<ServiceResponse>;
}

export class SecurityToken {
  /** Changes wait for it. */
  oSecurityTokenPromise: Promise<void> | null = null;
  private readonly service: TokenService;

  constructor(service: TokenService) {
    this.service = service;
  }

  /** Asks for a new token, unless the given one has been replaced since or others have asked already. */
  refreshSecurityToken(oldToken: string | undefined): Promise<void> {
    if (!this.oSecurityTokenPromise) {
      if (oldToken !== this.service.mHeaders[TOKEN]) {
        return Promise.resolve();
      }
      this.oSecurityTokenPromise = this.fetchToken();
    }
    return this.oSecurityTokenPromise;
  }

  /** The first handler that feels responsible for the service gives the headers that prove who asks. */
  processSecurityTokenHandlers(): void {
    const { mHeaders, sServiceUrl } = this.service;
    this.oSecurityTokenPromise = null;

    for (const handler of Security.getSecurityTokenHandlers()) {
      const answer = handler(sServiceUrl);
      if (answer === undefined) {
        continue;
      }
      this.oSecurityTokenPromise = Promise.resolve(answer).then((headers) => {
        requestHeaders.checkHeaderNames(headers);
        mHeaders[TOKEN] = undefined;
        Object.assign(mHeaders, headers);
        this.oSecurityTokenPromise = null;
      });
      this.oSecurityTokenPromise.catch((error) => {
        Log.error(
          `An error occurred within security token handler: ${handler}`,
          error,
          'kaw.ui.model.odata.v4.lib._Requestor',
        );
      });
      return;
    }
  }

  private async fetchToken(): Promise<void> {
    const { service } = this;
    const response = await service.ping({ ...service.mHeaders, [TOKEN]: 'Fetch' });
    this.oSecurityTokenPromise = null;

    if (response.ok) {
      const token = response.getResponseHeader(TOKEN);
      if (token) {
        service.mHeaders[TOKEN] = token;
      } else {
        delete service.mHeaders[TOKEN];
      }
      service.onHttpResponse(response);
    } else if (response.status !== 503 || !response.getResponseHeader('Retry-After')) {
      // the request that is tried again meets a pause by itself
      throw _Helper.createError(response, 'Could not refresh security token');
    }
  }
}
export default SecurityToken;
