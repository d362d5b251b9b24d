/**
 * Judges the targets of links and other URLs that come from outside. Without entries, every target is
 * fine whose protocol can't run code; with entries, a URL with a host must match one of them too.
 */

export interface ListedURL {
  protocol?: string;
  /** May begin with "*." for all hosts of a domain. */
  host?: string;
  port?: string;
  /** May end with "*" for everything below a path. */
  path?: string;
}

const SAFE_PROTOCOLS = new Set(['http:', 'https:', 'ftp:', 'mailto:', 'tel:', 'sms:', 'blob:']);

let list: ListedURL[] = [];

const URLListValidator = {
  /** What is left out of the entry is not compared. */
  add(protocol?: string, host?: string, port?: string | number, path?: string): void {
    list.push({
      protocol: protocol?.replace(/:?$/, ':').toLowerCase(),
      host: host?.toLowerCase(),
      port: port === undefined ? undefined : String(port),
      path,
    });
  },

  entries(): ListedURL[] {
    return list.map((entry) => ({ ...entry }));
  },

  clear(): void {
    list = [];
  },

  validate(url: string): boolean {
    const parsed = parse(url);

    if (!parsed || !SAFE_PROTOCOLS.has(parsed.protocol)) {
      return false;
    }
    const isOwn = parsed.host === '' || parsed.origin === parse('')?.origin;
    return isOwn || list.length === 0 || list.some((entry) => matches(entry, parsed));
  },
};

function parse(url: string): URL | undefined {
  try {
    return new URL(url, document.baseURI);
  } catch {
    return undefined;
  }
}

function matches({ protocol, host, port, path }: ListedURL, url: URL): boolean {
  return (
    (!protocol || protocol === url.protocol) &&
    (!host ||
      (host.startsWith('*.') ? url.hostname.endsWith(host.slice(1)) : host === url.hostname)) &&
    (!port || port === (url.port || DEFAULT_PORTS[url.protocol])) &&
    (!path ||
      (path.endsWith('*') ? url.pathname.startsWith(path.slice(0, -1)) : path === url.pathname))
  );
}

const DEFAULT_PORTS: Record<string, string> = { 'http:': '80', 'https:': '443', 'ftp:': '21' };

export default URLListValidator;
