/** Reads and writes the hashes that address applications: "#Object-action~context?name=value&/route". */
import Log from '../../base/Log.ts';
import type from './type.ts';

export type IntentParameters = Record<string, string | string[]>;

export interface IntentTarget {
  semanticObject?: string;
  action?: string;
  /** As it stands in the hash. */
  contextRaw?: string;
  /** A finished shell part, in place of the others. */
  shellHash?: string;
}

export interface Intent extends Omit<IntentTarget, 'shellHash'> {
  target?: IntentTarget;
  params?: IntentParameters;
  appStateKey?: string;
  /** With its leading "&/". */
  appSpecificRoute?: string;
}

export interface ShellHash extends Omit<Intent, 'target' | 'appStateKey'> {
  params: Record<string, string[]>;
}

const SHELL_PART = /^([^?]+?)-([^~?]*)(?:~([^?]*))?(?:\?(.*))?$/s;
const ROUTE_START = '&/';

const UrlParsing = {
  /** Empty where the hash begins with something that is no shell part. */
  splitHash(hash?: string | null): { shellPart?: string; appSpecificRoute?: string } {
    const text = withoutHashSign(hash ?? '');
    const end = text.indexOf(ROUTE_START);
    const shellPart = end < 0 ? text : text.slice(0, end);

    if (!text || (shellPart && !SHELL_PART.test(shellPart))) {
      return {};
    }
    return { shellPart, appSpecificRoute: end < 0 ? undefined : text.slice(end) };
  },

  parseShellHash(hash?: string | null): ShellHash | undefined {
    const { shellPart = '', appSpecificRoute } = UrlParsing.splitHash(hash);
    const [match, semanticObject, action, contextRaw, query] = SHELL_PART.exec(shellPart) ?? [];
    if (!match && !appSpecificRoute) {
      return undefined;
    }
    const params = UrlParsing.parseParameters(query);
    return { semanticObject, action, contextRaw, params, appSpecificRoute };
  },

  /** Names are decoded twice, values once. Empty for a text whose names don't allow that. */
  parseParameters(query = ''): Record<string, string[]> {
    const lists = new Map<string, string[]>();
    try {
      for (const [encoded, value] of new URLSearchParams(query)) {
        const name = decodeURIComponent(encoded);
        const values = lists.get(name) ?? [];
        lists.set(name, values);
        values.push(value);
      }
    } catch {
      Log.error('URL parsing - malformed URL parameters string:', query);
      return {};
    }
    return Object.fromEntries(lists);
  },

  /** Without the leading "#". An intent that has no target gets one. */
  constructShellHash(intent?: Intent | null): string {
    if (!intent) {
      return '';
    }
    const { semanticObject, action, contextRaw, appSpecificRoute: route } = intent;
    intent.target ??= { semanticObject, action, contextRaw };

    const start = route && !route.startsWith(ROUTE_START) ? ROUTE_START : '';
    return toShellPart(intent.target, intent) + start + (route ?? '');
  },

  /** In the order of the names, with one pair for each value of a list. */
  paramsToString(params: IntentParameters, separator = '&', sign = '='): string {
    return Object.keys(params)
      .sort()
      .flatMap((name) =>
        [params[name]].flat().map((value) => [name, value].map(encodeURIComponent).join(sign)),
      )
      .join(separator);
  },

  /** Whether the URL or hash addresses an intent of the current page. */
  _isIntentUrl(url: unknown, currentUrl: string): boolean {
    if (typeof url !== 'string' || !url.includes('#')) {
      return false;
    }
    if (!url.startsWith('#') && !isSamePage(url, currentUrl)) {
      return false;
    }
    const hash = UrlParsing.parseShellHash(url.slice(url.indexOf('#')));
    return !!hash?.semanticObject && !!hash.action;
  },
};

export default UrlParsing;

function withoutHashSign(hash: string): string {
  return hash.replace(/^#/, '');
}

function toShellPart(target: IntentTarget, { params, appStateKey }: Intent): string {
  const { semanticObject, action, contextRaw, shellHash } = target;
  if (typeof shellHash === 'string') {
    return withoutHashSign(shellHash);
  }
  if (!semanticObject || !action) {
    return '';
  }

  const all = appStateKey ? { ...params, 'kaw-xapp-state': appStateKey } : { ...params };
  for (const value of Object.values(all)) {
    if (type.isArray(value) && value.length > 1) {
      Log.error(
        'Array startup parameters violate the designed intent of the Corvane Intent, use only single-valued parameters!',
      );
    }
  }
  const query = UrlParsing.paramsToString(all);
  const context = contextRaw ? `~${contextRaw}` : '';
  return `${semanticObject}-${action.split('?')[0]}${context}${query && `?${query}`}`;
}

function isSamePage(url: string, currentUrl: string): boolean {
  const pageOf = ({ protocol, host, pathname }: URL) => `${protocol}//${host}${pathname}`;
  try {
    return pageOf(new URL(url, currentUrl)) === pageOf(new URL(currentUrl));
  } catch {
    return false;
  }
}
