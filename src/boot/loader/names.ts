/**
 * Module names, resource names and URLs. Modules are addressed by path without ending
 * ("kaw/m/Button"), kept under their resource name ("kaw/m/Button.js"), and found under the URL
 * that the longest matching path prefix gives.
 */

export const SCRIPT = '.js';

const prefixes = new Map<string, string>([['', 'resources/']]);

/** The modules that bring all others below a path. */
const bundles = new Map<string, string>();

/** No URL means the folder of the document. */
export function setUrlPrefix(prefix: string, url: string): void {
  prefixes.set(withoutSlash(prefix), toFolder(url));
}

export function toFolder(url: string): string {
  const folder = url || '.';
  return folder.endsWith('/') ? folder : `${folder}/`;
}

export function getUrlPrefixes(): Record<string, string> {
  return Object.fromEntries(prefixes);
}

/** Resolves "./x" and "../x" against the folder of the module that asks. */
export function resolveRelative(name: string, context?: string): string {
  if (!name.startsWith('./') && !name.startsWith('../')) {
    return name;
  }
  const path = context ? context.split('/').slice(0, -1) : [];

  for (const step of name.split('/')) {
    if (step === '..') {
      path.pop();
    } else if (step !== '.' && step !== '') {
      path.push(step);
    }
  }
  return path.join('/');
}

export function toUrl(path: string): string {
  const prefix = longestPrefix(path, prefixes);
  return joinUrl(prefixes.get(prefix)!, path.slice(prefix.length));
}

/** The path stays on the host of the folder: after "/", one more slash would begin another host. */
export function joinUrl(folder: string, path: string): string {
  const rest = path.replace(/^[\s/\\]+/, '');
  return rest ? folder + rest : withoutSlash(folder);
}

/** The same for single modules. */
const bundleByModule = new Map<string, string>();

export function setBundle(prefix: string, name: string): void {
  bundles.set(prefix, name);
}

export function setBundledModules(bundle: string, names: string[]): void {
  for (const name of names) {
    bundleByModule.set(name, bundle);
  }
}

/** Whether a bundle is known to bring just this module. */
export function isBundled(name: string): boolean {
  return bundleByModule.has(name);
}

/** The name of the module that brings the given one, by its name without ending. */
export function bundleOf(name: string): string | undefined {
  return bundleByModule.get(name) ?? bundles.get(longestPrefix(name, bundles));
}

/** The resource behind a URL, or undefined when the URL lies under none of the prefixes. */
export function guessResourceName(url: string): string | undefined {
  const file = absolute(url).replace(/[?#].*$/, '');
  let best: string | undefined;
  let bestLength = -1;

  for (const [prefix, prefixUrl] of prefixes) {
    const folder = absolute(prefixUrl);
    if (folder.length > bestLength && file.startsWith(folder)) {
      bestLength = folder.length;
      best = (prefix ? `${prefix}/` : '') + file.slice(folder.length);
    }
  }
  return best;
}

/** The same file may be given relative to the document, or not. */
function absolute(url: string): string {
  return new URL(url, document.baseURI).href;
}

function longestPrefix(path: string, known: ReadonlyMap<string, string>): string {
  let prefix = path;
  while (prefix && !known.has(prefix)) {
    prefix = prefix.slice(0, Math.max(prefix.lastIndexOf('/'), 0));
  }
  return prefix;
}

function withoutSlash(text: string): string {
  return text.replace(/\/$/, '');
}
