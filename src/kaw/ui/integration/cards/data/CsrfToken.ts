import type { CsrfTokenDefinition } from '../../manifest.ts';
import type { CsrfTokenHandler } from './CsrfTokenHandler.ts';

export interface TokenFetch {
  fetchPromise: Promise<string>;
  /** Ends the request, and any wait for another try. */
  cancel(): void;
}

interface SharedFetch extends TokenFetch {
  expired: boolean;
  /** The tokens that wait for the answer. */
  waiting: Set<CsrfToken>;
}

/** The latest fetch of each token URL, for all cards. */
const registry = new Map<string, SharedFetch>();

/** One token of one card. Tokens that name the same URL share one request until its value expires. */
export class CsrfToken {
  value: string | undefined;

  readonly #name: string;
  readonly #definition: CsrfTokenDefinition;
  readonly #handler: CsrfTokenHandler;
  /** Where the value came from, unless from the host. */
  #source: SharedFetch | undefined;
  #awaited: SharedFetch | undefined;

  constructor(name: string, definition: CsrfTokenDefinition, handler: CsrfTokenHandler) {
    this.#name = name;
    this.#definition = definition;
    this.#handler = handler;
  }

  async load(): Promise<void> {
    const value =
      (await this.#handler.fetchValueByHost(this.#definition)) || (await this.#loadShared());
    this.#handler.onTokenFetched(this.#name, value);
    this.value = value;
  }

  /** Where somebody has fetched again since, the newer value stays: one expiry costs one request. */
  markExpired(): void {
    if (this.#source) {
      this.#source.expired = true;
    }
  }

  /** A request goes on for as long as some card waits for it. */
  destroy(): void {
    const shared = this.#awaited;
    if (shared?.waiting.delete(this) && shared.waiting.size === 0) {
      shared.expired = true;
      shared.cancel();
    }
  }

  async #loadShared(): Promise<string> {
    const url = this.#handler.getUrl(this.#definition);
    let shared = registry.get(url);

    if (!shared || shared.expired) {
      shared = {
        ...this.#handler.fetchValue(this.#definition),
        expired: false,
        waiting: new Set(),
      };
      registry.set(url, shared);
    }

    this.#awaited = shared;
    shared.waiting.add(this);
    try {
      const value = await shared.fetchPromise;
      this.#source = shared;
      return value;
    } catch (failure) {
      // the next load asks again
      shared.expired = true;
      throw failure;
    } finally {
      shared.waiting.delete(this);
    }
  }
}

export default CsrfToken;
