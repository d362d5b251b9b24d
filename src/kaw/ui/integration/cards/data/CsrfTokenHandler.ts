import withoutQuery from '../../../../base/util/withoutQuery.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import type { Host, HostResponse } from '../../Host.ts';
import type { CsrfTokenDefinition, DataSection } from '../../manifest.ts';
import { RequestDataProvider } from '../../util/RequestDataProvider.ts';
import typedText from '../../util/request/typedText.ts';
import resolveSection from '../../util/resolveSection.ts';
import Utils from '../../util/Utils.ts';
import type { Card } from '../../widgets/Card.ts';
import { CsrfToken, type TokenFetch } from './CsrfToken.ts';

const PLACEHOLDER = /\{\{csrfTokens\.([^.{}]+)\}\}/g;
const HEADER = 'X-CSRF-Token';

/** Puts the tokens that a card defines into its requests, in place of "{{csrfTokens.NAME}}". */
export class CsrfTokenHandler {
  readonly #card: Card;
  readonly #tokens = new Map<string, CsrfToken>();
  readonly #values = new Map<string, string>();
  #host: Host | null | undefined;

  constructor(definitions: Record<string, CsrfTokenDefinition>, card: Card, host?: Host | null) {
    this.#card = card;
    this.#host = host;
    for (const [name, definition] of Object.entries(definitions)) {
      this.#tokens.set(name, new CsrfToken(name, definition, this));
    }
  }

  setHost(host: Host | null | undefined): void {
    this.#host = host;
  }

  /** The texts with the tokens that they name, once those are there. Only for texts of the manifest. */
  async replacePlaceholders(texts: string[]): Promise<string[]> {
    await Promise.all(this.#findTokens(texts).map((token) => token.load()));

    return texts.map((text) =>
      text.replace(PLACEHOLDER, (placeholder, name) => this.#values.get(name) ?? placeholder),
    );
  }

  isExpiredToken(response: HostResponse | undefined): boolean {
    return response?.status === 403 && response.headers.get(HEADER)?.toLowerCase() === 'required';
  }

  markExpiredTokens(texts: string[]): void {
    for (const token of this.#findTokens(texts)) {
      token.markExpired();
    }
  }

  destroy(): void {
    for (const token of this.#tokens.values()) {
      token.destroy();
    }
  }

  // for the tokens

  async fetchValueByHost(definition: CsrfTokenDefinition): Promise<string | null | undefined> {
    return this.#host?.getCsrfToken?.(definition);
  }

  /** Other cards may be waiting for the same value, so the request can outlive this card. */
  fetchValue(definition: CsrfTokenDefinition): TokenFetch {
    const provider = new RequestDataProvider({ card: this.#card, host: this.#host });
    return startFetch(provider.setConfiguration(this.#resolve(definition)));
  }

  /**
   * What the token is shared by: its URL in full, since a relative one means another server for each
   * card. One that was fetched with a card's login is for no card that asks there without.
   */
  getUrl(definition: CsrfTokenDefinition): string {
    const url = this.#resolve(definition).request?.url ?? '';
    const full = url.startsWith('/') ? url : (this.#card.getRuntimeUrl(url) ?? url);
    const real = this.#host?.getRealUrl?.(full) ?? full;
    return real === full ? full : `login ${real}`;
  }

  onTokenFetched(name: string, value: string): void {
    this.#values.set(name, value);
  }

  #resolve({ data = {} }: CsrfTokenDefinition): DataSection {
    const { request } = data;
    const filters = this.#card._processing.getConfiguration().filters;
    const section = request
      ? { ...data, request: typedText.encodeBindings(request, filters) }
      : data;
    return resolveSection(section, this.#card);
  }

  #findTokens(texts: string[]): CsrfToken[] {
    const names = new Set(Array.from(texts.join().matchAll(PLACEHOLDER), ([, name]) => name));
    return [...names].flatMap((name) => this.#tokens.get(name) ?? []);
  }
}

export default CsrfTokenHandler;

/** The outcome is kept for all cards, so it holds on to none. */
function startFetch(provider: RequestDataProvider): TokenFetch {
  const cancel = () => provider.destroy();
  return { fetchPromise: readToken(provider).catch(explain(provider)).finally(cancel), cancel };
}

/** The card tells of the data that wanted the token, so the failure has to tell of the token itself. */
function explain(provider: RequestDataProvider): (failure: unknown) => never {
  const url = withoutQuery(provider.getResolvedConfiguration().request?.url ?? '');
  return (failure) => {
    const [reason, ...rest] = Array.isArray(failure) ? failure : [Utils.messageOf(failure)];
    throw [`The request for a CSRF token to ${url} has failed: ${reason}`, ...rest];
  };
}

async function readToken(provider: RequestDataProvider): Promise<string> {
  const { path } = provider.getConfiguration();
  const data = await provider.getData();
  const value = path ? readAt(data, path) : provider.getLastResponse()?.headers.get(HEADER);
  if (!value) {
    throw 'The answer holds no token.';
  }
  return String(value);
}

function readAt(data: unknown, path: string): unknown {
  const model = new JSONModel();
  model.setData(data);
  const value = model.getProperty(path);
  model.destroy();
  return value;
}
