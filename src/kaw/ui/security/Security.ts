import type { ConfigurationKey } from '../../base/config/keys.ts';
import config from '../../base/config.ts';

/** Settings that concern security: allow-list service, embedding in frames, token handlers. */

/** Answers nothing when it is not responsible for the service, else a promise of request headers. */
export type SecurityTokenHandler = (
  serviceUrl: string,
) => Promise<Record<string, string>> | undefined;

interface AllowlistService {
  url: string | undefined;
  /** Whether the page configured it, rather than the server through its own options. */
  globalProvider: boolean;
}

const writable = config.getWritableInstance();

const Security = {
  /** The URL of the service, if there is one. */
  getAllowlistService(): string | undefined {
    return findAllowlistService().url;
  },

  /** "allow", "trusted" or another configured value. */
  getFrameOptions(): string {
    const options = writable.get({
      name: 'kawUiFrameOptions',
      type: config.Type.String,
      defaultValue: 'default',
    });
    if (options !== 'default') {
      return options;
    }
    const { url, globalProvider } = findAllowlistService();
    return url && !globalProvider ? 'trusted' : 'allow';
  },

  /** Asked in order, with the service's URL, before a data service fetches a token itself. */
  getSecurityTokenHandlers(): SecurityTokenHandler[] {
    return writable.get({ name: 'kawUiSecurityTokenHandlers', type: config.Type.FunctionArray });
  },

  /** Replaces the configured handlers. */
  setSecurityTokenHandlers(handlers: readonly SecurityTokenHandler[]): void {
    for (const handler of handlers) {
      if (typeof handler !== 'function') {
        throw new Error(`Not a function: ${handler}`);
      }
    }
    writable.set('kawUiSecurityTokenHandlers', [...handlers]);
  },
};

function findAllowlistService(): AllowlistService {
  const read = (name: ConfigurationKey) => config.get({ name, type: config.Type.String });
  const pageUrl = read('kawUiAllowlistService') || read('kawUiWhitelistService');

  return pageUrl
    ? { url: pageUrl, globalProvider: true }
    : {
        url: read('kawAllowlistService') || read('kawWhitelistService') || undefined,
        globalProvider: false,
      };
}

export default Security;
