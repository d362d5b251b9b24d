/**
 * A URI reference, absolute or relative, taken apart as RFC 3986 describes it. It never changes: what
 * sounds like a change answers a new one. Parts that nobody touches keep their spelling.
 */

const PARTS =
  /^(?:([a-z][a-z0-9+.-]*):)?(?:[/\\]{2}([^/\\?#]*))?([^?#]*)(?:\?([^#]*))?(?:#(.*))?$/is;

/** Browsers skip these, and take backslashes for slashes: a host could hide behind them. */
const SKIPPED = /^[\0- ]+|[\t\n\r]+/g;

interface UriParts {
  scheme?: string | undefined;
  authority?: string | undefined;
  path: string;
  query?: string | undefined;
  fragment?: string | undefined;
}

export class Uri implements UriParts {
  declare readonly scheme: string | undefined;
  declare readonly authority: string | undefined;
  declare readonly path: string;
  declare readonly query: string | undefined;
  declare readonly fragment: string | undefined;

  constructor(text: string) {
    const [, scheme, authority, written = '', query, fragment] = PARTS.exec(
      text.replace(SKIPPED, ''),
    )!;
    const hasFolders = scheme === undefined || authority !== undefined;
    const path = hasFolders ? written.replaceAll('\\', '/') : written;
    Object.assign(this, { scheme, authority, path, query, fragment });
  }

  static from(uri: string | Uri): Uri {
    return uri instanceof Uri ? uri : new Uri(uri);
  }

  /** The URL that relative ones in the document refer to, without its query. */
  static documentBase(): Uri {
    return new Uri(document.baseURI).withoutQuery();
  }

  /** Whether it has a scheme. */
  isAbsolute(): boolean {
    return this.scheme !== undefined;
  }

  /** What it refers to when it stands in a document with the base URI. */
  absoluteTo(base: string | Uri): Uri {
    const from = Uri.from(base);
    const { scheme, authority, path, query } = from;
    const { path: ownPath, fragment } = this;

    if (this.isAbsolute()) {
      return this;
    }
    if (this.authority !== undefined) {
      return make({ ...this, scheme });
    }
    if (ownPath === '') {
      return make({ scheme, authority, path, query: this.query ?? query, fragment });
    }
    const whole = ownPath.startsWith('/') ? ownPath : folderOf(from) + ownPath;
    return make({ ...this, scheme, authority, path: withoutDots(whole) });
  }

  /** The shortest way from the base URI to this one; with another scheme or host, this URI itself. */
  relativeTo(base: string | Uri): Uri {
    const from = Uri.from(base);
    const isNear = from.scheme === this.scheme && from.authority === this.authority;
    if (!isNear || !this.path.startsWith('/')) {
      return this;
    }

    const start = folderOf(from).split('/').slice(0, -1);
    const end = this.path.split('/');
    let shared = 0;
    while (shared < start.length && shared < end.length - 1 && start[shared] === end[shared]) {
      shared++;
    }
    const way = '../'.repeat(start.length - shared) + end.slice(shared).join('/');

    // neither nothing nor something that looks like a scheme or a host
    const isAmbiguous = way === '' || way.startsWith('/') || /^[^/]*:/.test(way);
    return make({
      path: isAmbiguous ? `./${way}` : way,
      query: this.query,
      fragment: this.fragment,
    });
  }

  withoutQuery(): Uri {
    return make({ ...this, query: undefined });
  }

  hasParameter(name: string): boolean {
    return this.getParameter(name) !== undefined;
  }

  /** The first value of a query parameter. */
  getParameter(name: string): string | undefined {
    const parameter = this._parameters().find((text) => nameOf(text) === name);
    return parameter && decode(parameter.slice(`${parameter}=`.indexOf('=') + 1));
  }

  /** All query parameters; of those with the same name, the first. */
  getParameters(): Record<string, string> {
    const names = new Set(this._parameters().map(nameOf));
    return Object.fromEntries([...names].map((name) => [name, this.getParameter(name)!]));
  }

  addParameter(name: string, value: string): Uri {
    const parameter = `${encodeURIComponent(name)}=${encodeURIComponent(value)}`;
    return make({ ...this, query: [...this._parameters(), parameter].join('&') });
  }

  withoutParameter(name: string): Uri {
    const kept = this._parameters().filter((text) => nameOf(text) !== name);
    return make({ ...this, query: kept.join('&') || undefined });
  }

  toString(): string {
    const { scheme, authority, path, query, fragment } = this;
    return [
      scheme === undefined ? '' : `${scheme}:`,
      authority === undefined ? '' : `//${authority}`,
      path,
      query === undefined ? '' : `?${query}`,
      fragment === undefined ? '' : `#${fragment}`,
    ].join('');
  }

  /** As they are written. */
  _parameters(): string[] {
    return this.query ? this.query.split('&') : [];
  }
}

function make(parts: UriParts): Uri {
  return Object.assign(Object.create(Uri.prototype), parts);
}

function folderOf({ authority, path }: Uri): string {
  return authority !== undefined && path === '' ? '/' : path.slice(0, path.lastIndexOf('/') + 1);
}

function withoutDots(path: string): string {
  const kept: string[] = [];
  const segments = path.split('/');

  for (const [index, segment] of segments.entries()) {
    if (segment === '..' && kept.length > 1) {
      kept.pop();
    } else if (segment !== '.' && segment !== '..') {
      kept.push(segment);
      continue;
    }
    // a path that ends in dots is that of a folder
    if (index === segments.length - 1) {
      kept.push('');
    }
  }
  return kept.join('/');
}

function nameOf(parameter: string): string {
  return decode(parameter.split('=', 1)[0]!);
}

function decode(text: string): string {
  const withBlanks = text.replaceAll('+', ' ');
  try {
    return decodeURIComponent(withBlanks);
  } catch {
    return withBlanks;
  }
}

export default Uri;
