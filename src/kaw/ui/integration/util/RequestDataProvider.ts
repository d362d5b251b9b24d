import headersFor from '../../../base/security/headersFor.ts';
import isLoginPage from '../../../base/util/isLoginPage.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import withoutQueries from '../../../base/util/withoutQueries.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import { declareClass } from '../../base/declareClass.ts';
import isRefusal from '../../model/odata/isRefusal.ts';
import type { CsrfTokenHandler } from '../cards/data/CsrfTokenHandler.ts';
import type { HostResponse, OutgoingRequest } from '../Host.ts';
import type { DataRequest, DataSection } from '../manifest.ts';
import cardLog from './cardLog.ts';
import { DataProvider } from './DataProvider.ts';
import type { RequestFailure } from './dataTypes.ts';
import mapLeaves from './mapLeaves.ts';
import buildRequest from './request/buildRequest.ts';
import holdsOnlyErrors from './request/holdsOnlyErrors.ts';
import isDiverted from './request/isDiverted.ts';
import isValidRequest from './request/isValidRequest.ts';
import mediaTypes from './request/mediaTypes.ts';
import readAnswer from './request/readAnswer.ts';
import requestPlaceholders from './request/requestPlaceholders.ts';
import toHeaders from './request/toHeaders.ts';
import withoutSecrets from './request/withoutSecrets.ts';
import toDataError from './toDataError.ts';

interface Answer {
  response: HostResponse;
  /** Empty where it was cut off. */
  text: string;
}

const DESTROYED = 'RequestDataProvider is already destroyed before the response is received.';
const RETRY_STATUSES = [429, 503];
/** In seconds. Nobody waits longer for a card, which shows its error instead. */
const MAX_RETRY_AFTER = 60;
const STATUSES_WITHOUT_BODY = [204, 205];

/**
 * Gets its data by a request, which goes to the card's extension, else to its host, else to the
 * platform. One load tries once more when the server names a delay, and once when a token has expired.
 * Destinations and tokens are filled in only where they are sealed: see `requestPlaceholders`.
 */
export class RequestDataProvider extends DataProvider {
  static {
    declareClass(this, 'kaw.ui.integration.util.RequestDataProvider', {
      metadata: { library: 'kaw.ui.integration' },
    });
  }

  declare _csrfTokenHandler: CsrfTokenHandler | undefined;
  /** Code knows to whom it gives its secrets. Data may have filled in what a manifest says. */
  declare _isFromCode: boolean | undefined;
  declare _lastAnswer: Answer | undefined;
  /** Ends the wait for a further try, while there is one. */
  declare _cancelRetry: (() => void) | undefined;

  override exit(): void {
    super.exit();
    this._cancelRetry?.();
  }

  setCsrfTokenHandler(handler: CsrfTokenHandler | undefined): this {
    this._csrfTokenHandler = handler;
    return this;
  }

  /** Fails with a `RequestFailure` where a request went out, else with a text or an error. */
  override async getData(): Promise<unknown> {
    try {
      return await this._getDataOnce();
    } catch (failure) {
      if (!this._handleExpiredToken(failure)) {
        throw failure;
      }
    }

    await this._waitDependencies();
    try {
      return await this._getDataOnce();
    } catch (failure) {
      this._handleExpiredToken(failure);
      throw failure;
    }
  }

  override getResolvedConfiguration(): DataSection {
    return requestPlaceholders.unseal(super.getResolvedConfiguration());
  }

  override getDetails(): string {
    return `Backend request to ${withoutQuery(this.getResolvedConfiguration().request?.url ?? '')}`;
  }

  /** A text or a page in the place of data, or an error alone, is that of a login, or of a server in trouble. */
  override async _getShownData(): Promise<unknown> {
    const data = await this.getData();
    const answer = this.getLastAnswer();
    if (answer && (isForeign(data, answer) || isErrorAlone(data, answer))) {
      throw [
        'The server has answered with a text or an error in place of JSON data',
        answer.response,
      ];
    }
    return data;
  }

  /** Also one that has failed. */
  getLastResponse(): HostResponse | undefined {
    return this._lastAnswer?.response;
  }

  getLastAnswer(): Answer | undefined {
    return this._lastAnswer;
  }

  /**
   * Whether the failure is that of an expired token. The next load fetches a new one after any other refusal, too:
   * services have ways of their own to say that, and an extension may have thrown for the answer. A server in trouble
   * has refused no token, and may fail to give another one to all cards.
   */
  _handleExpiredToken(failure: unknown): boolean {
    const { response } = toDataError(failure);
    if (!response || response.status < 500) {
      this._renewTokens();
    }
    return !!this._csrfTokenHandler?.isExpiredToken(response);
  }

  /** The next load fetches them. */
  _renewTokens(): void {
    const names = requestPlaceholders.find(this.getConfiguration().request);
    this._csrfTokenHandler?.markExpiredTokens(names);
  }

  async _getDataOnce(): Promise<unknown> {
    const card = this.getCardInstance();
    const { request: given } = super.getResolvedConfiguration();
    const written = requestPlaceholders.find(given);
    const routed = (await card?.processDestinations(written)) ?? written;
    const fill = <Value>(value: Value, texts: string[]) =>
      requestPlaceholders.unseal(
        value,
        new Map(written.map((name, index) => [name, texts[index]])),
      );

    const url = fill(given?.url, routed);
    const mayHoldData = given && card && url && !this._isFromCode;
    const isChange = !/^(GET|HEAD)$/i.test(given?.method || 'GET');
    if (mayHoldData && isChange && (await isDiverted(url, card))) {
      throw `Data leads the request elsewhere: ${withoutQuery(url)}`;
    }
    const request = mayHoldData
      ? await withoutSecrets(given, this._toRuntimeUrl(url), card)
      : given;
    const mayGetSecrets = request === given;
    const tokens = mayGetSecrets ? this._csrfTokenHandler : undefined;
    const texts = (await tokens?.replacePlaceholders(routed)) ?? routed;
    return this._fetch(fill(request, texts), mayGetSecrets);
  }

  async _fetch(request: DataRequest | undefined, mayGetSecrets: boolean): Promise<unknown> {
    const outgoing = request?.url
      ? this._modifyRequestBeforeSent(this._build(request), mayGetSecrets)
      : undefined;
    if (!request || !outgoing) {
      cardLog.error('Invalid request');
      throw 'Invalid request';
    }

    const { response, text } = await this._requestWithRetry(outgoing, request);
    const contentType = response.headers.get('Content-Type');
    if (request.batch) {
      return readAnswer.batch(text, contentType, Object.keys(request.batch));
    }

    const hasBody =
      outgoing.options.method !== 'HEAD' && !STATUSES_WITHOUT_BODY.includes(response.status);
    try {
      return hasBody ? readAnswer.single(text, contentType) : text;
    } catch (error) {
      throw [String(error), undefined, undefined, outgoing] satisfies RequestFailure;
    }
  }

  _build(request: DataRequest): OutgoingRequest {
    const isAllowed = this.getAllowCustomDataType();
    if (request.dataType && !isAllowed) {
      cardLog.error(
        "To specify dataType property in the Request Configuration, first set allowCustomDataType to 'true'.",
      );
    }
    return buildRequest(
      request,
      this._toRuntimeUrl(request.url!),
      (isAllowed && request.dataType) || 'json',
    );
  }

  _toRuntimeUrl(url: string): string {
    return url.startsWith('/') ? url : (this.getCardInstance()?.getRuntimeUrl(url) ?? url);
  }

  /** The request as the host wants it; nothing where that can't be sent. */
  _modifyRequestBeforeSent(
    request: OutgoingRequest,
    mayGetSecrets: boolean,
  ): OutgoingRequest | undefined {
    const host = this.getHostInstance();
    const card = this.getCardInstance()!;

    if (host?.modifyRequestHeaders) {
      const headers = Object.fromEntries(request.options.headers as Headers);
      const section = this.getResolvedConfiguration();
      const modified = host.modifyRequestHeaders(headers, section, card);
      request.options.headers = toHeaders(
        mayGetSecrets ? modified : headersFor(request.url, document.baseURI, modified),
      );
    }
    const modified = host?.modifyRequest
      ? host.modifyRequest(request, this.getResolvedConfiguration(), card)
      : request;
    return isValidRequest(modified) ? modified : undefined;
  }

  async _requestWithRetry(outgoing: OutgoingRequest, request: DataRequest): Promise<Answer> {
    let answer = await this._request(outgoing, request);

    const delay = RETRY_STATUSES.includes(answer.response.status) && getRetryAfter(answer, request);
    if (delay) {
      if (this._cancelRetry) {
        throw toFailure(answer, outgoing, 'The retry was already scheduled.');
      }
      await this._waitForRetry(delay);
      answer = await this._request(outgoing, request);
    }

    if (!answer.response.ok) {
      throw toFailure(answer, outgoing);
    }
    // a service may refuse a former token with the status of a success
    const { response, text } = answer;
    if (isLoginPage(text) || isRefusal(response.status, text) || holdsOnlyErrors(text)) {
      this._renewTokens();
    }
    return answer;
  }

  _waitForRetry(seconds: number): Promise<void> {
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer);
        this._cancelRetry = undefined;
        resolve();
      };
      const timer = setTimeout(end, seconds * 1000);
      this._cancelRetry = end;
    });
  }

  async _request(outgoing: OutgoingRequest, request: DataRequest): Promise<Answer> {
    const fail = (error: unknown): never => {
      throw [
        withoutQueries(String(error)),
        undefined,
        undefined,
        outgoing,
      ] satisfies RequestFailure;
    };

    this._refuseWhenDestroyed();
    const response = await this._send(outgoing, request).catch(fail);
    this._refuseWhenDestroyed();
    this._lastAnswer = { response, text: '' };
    const text = await response.text().catch(fail);
    this._refuseWhenDestroyed();
    this._lastAnswer = { response, text };
    return this._lastAnswer;
  }

  async _send({ url, options }: OutgoingRequest, request: DataRequest): Promise<HostResponse> {
    const card = this.getCardInstance();
    const extension = card?.getExtension();
    const host = this.getHostInstance();
    const copy = mapLeaves(request, (leaf) => leaf) as DataRequest;

    if (extension) {
      return extension.fetch(url, options, copy);
    }
    return host ? host.fetch(url, options, copy, card!) : fetch(url, options);
  }

  _refuseWhenDestroyed(): void {
    if (this.isDestroyed()) {
      throw DESTROYED;
    }
  }
}

export default RequestDataProvider;

/** What is no JSON. A number is data, as services count in plain text, and so is no content at all. */
function isForeign(data: unknown, { response }: Answer): boolean {
  const isText = typeof data === 'string' && Number.isNaN(Number(data));
  const isJson = mediaTypes.isJson(response.headers.get('Content-Type'));
  return data instanceof Node || (isText && !isJson);
}

/**
 * Beside its text or code. What has other members may be a record that knows of an error, as that of a machine, and
 * `errors` alone can be those that a list is to show.
 */
function isErrorAlone(data: unknown, { response, text }: Answer): boolean {
  return (
    isPlainObject(data) &&
    ((Object.keys(data).every((name) => /^(error|message$)/.test(name)) &&
      isRefusal(response.status, text)) ||
      (Object.hasOwn(data, 'data') && holdsOnlyErrors(text)))
  );
}

/** In seconds; 0 where there is to be no further try. */
function getRetryAfter({ response }: Answer, request: DataRequest): number {
  const wanted = response.headers.get('Retry-After');
  const value = wanted || request.retryAfter || 0;
  const isWhole = /^\d+$/.test(String(value));
  const seconds = isWhole ? Number(value) : 0;

  if (wanted && seconds > MAX_RETRY_AFTER) {
    cardLog.warning(`The server asks for a pause of ${seconds} seconds, which is too long.`);
    return 0;
  }

  if (!isWhole) {
    const text = `Only number of seconds is supported as value of retry-after. Given '${value}'.`;
    cardLog.error(text);
  }
  if (!seconds) {
    cardLog.warning(
      'Request could be retried, but Retry-After header or configuration parameter retryAfter are missing.',
    );
  }
  return seconds;
}

function toFailure(
  { response, text }: Answer,
  outgoing: OutgoingRequest,
  message = withoutQueries(`${response.status} ${response.statusText}`),
): RequestFailure {
  return [message, response, text, outgoing];
}
