import type { ContextRequire, LoadCallback } from '../../bi/framework/types.ts';

/** The style text that a bundle carries for an address, if it does. */
export type ResourceLookup = (url: string) => string | undefined;

const RELATIVE_URL = /url ?\(['"]?([a-zA-Z0-9./_-]+)['"]?\)/g;

/** A loader plug-in that turns the name of a style sheet into a link in the document. */
export class CssPlugin {
  readonly pluginBuilder = 'cssBuilder';
  private readonly _lookUp?: ResourceLookup;
  private readonly _log?: (text: string) => void;

  constructor(lookUp?: ResourceLookup, log?: (text: string) => void) {
    this._lookUp = lookUp;
    this._log = log;
  }

  normalize(name: string, normalize: (name: string) => string): string {
    return normalize(name.endsWith('.css') ? name : `${name}.css`);
  }

  /** Answers the link's style sheet once it is in place. */
  load(name: string, parent: Pick<ContextRequire, 'toUrl'>, done: LoadCallback): void {
    const url = parent.toUrl ? parent.toUrl(name) : name;
    const carried = this._carriedSheet(url);
    const link = document.createElement('link');
    const settle = (report: () => void) => () => {
      link.onload = link.onerror = null;
      if (carried) {
        URL.revokeObjectURL(carried);
      }
      report();
    };

    Object.assign(link, { type: 'text/css', rel: 'stylesheet', href: carried ?? url });
    if (carried) {
      link.setAttribute('bundle_cache_src', url);
    }
    link.onload = settle(() => done(link.sheet));
    link.onerror = settle(() => done.error(new Error(`Failed to load ${link.href}`)));
    this._append(link);
  }

  protected _append(link: HTMLLinkElement): void {
    (document.head ?? document.querySelector('head') ?? document.documentElement).appendChild(link);
  }

  /** The object URL of the carried text, whose references then still lead to the sheet's own folder. */
  private _carriedSheet(url: string): string | undefined {
    if (!this._lookUp) {
      return undefined;
    }
    const text = this._lookUp(url);
    if (!text) {
      this._log?.(`CssPlugin.load() loading from network for url: ${url}`);
      return undefined;
    }

    const absolute = /^https?:\/\//.test(url)
      ? url
      : Object.assign(document.createElement('a'), { href: url }).href;
    const folder = absolute.slice(0, absolute.lastIndexOf('/') + 1);
    const rewritten = text.replace(RELATIVE_URL, (_, path) => {
      this._log?.(`Converting ${path} to ${folder}${path}`);
      return `url(${folder}${path})`;
    });

    this._log?.(`CssPlugin.load() returning cached content for url: ${url}`);
    return URL.createObjectURL(
      new Blob([`${rewritten}\n/*# sourceURL=${absolute} */`], { type: 'text/css' }),
    );
  }
}

export default CssPlugin;
