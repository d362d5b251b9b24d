import type { BundleSource } from '../../base/i18n/ResourceBundle.ts';
import Uri from '../../base/util/Uri.ts';

/**
 * Resolves the URLs in the settings of a resource bundle, which may be relative to the manifest, to
 * the component or to any other URL. The results are relative to the document.
 */

export interface BundleSettings extends BundleSource {
  /** "manifest", "component" or a URL; also for the settings inside that don't say it themselves. */
  bundleUrlRelativeTo?: string;
  terminologies?: Record<string, BundleSettings>;
  enhanceWith?: BundleSettings[];
}

export interface ResolveOptions {
  /** The bundle URL at the top is fine already; those inside are still resolved. */
  alreadyResolvedOnRoot?: boolean;
  /** Counts where the settings have no `bundleUrlRelativeTo`. */
  relativeTo?: string | undefined;
  /** URL of the component. */
  baseURI?: Uri | string | undefined;
  manifestBaseURI?: Uri | string | undefined;
}

const _UrlResolver = {
  /** Changes the settings in place. */
  _processResourceConfiguration(settings: BundleSettings, options: ResolveOptions = {}): void {
    const { alreadyResolvedOnRoot, baseURI, manifestBaseURI } = options;
    const relativeTo = settings.bundleUrlRelativeTo || options.relativeTo;
    const base = baseOf(relativeTo, options);

    if (settings.bundleUrl && !alreadyResolvedOnRoot) {
      settings.bundleUrl = _UrlResolver._resolveUri(settings.bundleUrl, base).toString();
    }
    const inner = [...Object.values(settings.terminologies ?? {}), ...(settings.enhanceWith ?? [])];
    for (const innerSettings of inner) {
      _UrlResolver._processResourceConfiguration(innerSettings, {
        relativeTo,
        baseURI,
        manifestBaseURI,
      });
    }
  },

  /** Without a base the URL is relative to the document. */
  _resolveUri(uri: string | Uri, base?: string | Uri): Uri {
    return _UrlResolver._resolveUriRelativeTo(Uri.from(uri), Uri.from(base ?? ''));
  },

  _resolveUriRelativeTo(uri: Uri, base: Uri): Uri {
    if (uri.isAbsolute() || uri.path.startsWith('/')) {
      return uri;
    }
    const documentBase = Uri.documentBase();
    return uri.absoluteTo(base.absoluteTo(documentBase)).relativeTo(documentBase);
  },
};

function baseOf(relativeTo: string | undefined, options: ResolveOptions): string | Uri | undefined {
  if (relativeTo === 'manifest') {
    return options.manifestBaseURI;
  }
  if (relativeTo === 'component' || !relativeTo) {
    return options.baseURI;
  }
  return relativeTo;
}

export default _UrlResolver;
