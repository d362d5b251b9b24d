import assert from '../../../base/assert.ts';
import Localization from '../../../base/i18n/Localization.ts';
import { type BundleConfiguration, ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import deepClone from '../../../base/util/deepClone.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import _UrlResolver, { type BundleSettings } from '../_UrlResolver.ts';
import type { LibraryRecord } from './LibraryRecord.ts';
import type { LibraryManifest } from './settings.ts';

const DEFAULT_BUNDLE_URL = 'messagebundle.properties';

type TextSettings = BundleSettings & { bundleUrl: string };

/** Owners of bundles by URL. */
const owners = new Map<string, LibraryRecord>();

/**
 * The texts of libraries: one resource bundle for each library and locale. Where a bundle lies and
 * which locales it has is in the manifest of the library.
 */
const LibraryTexts = {
  /** Answers undefined for a library without texts. */
  load(
    library: LibraryRecord,
    givenLocale: string | undefined,
    sync: boolean,
  ): ResourceBundle | Promise<ResourceBundle | undefined> | undefined {
    const manifest = library.getManifest(sync);
    assert(
      givenLocale === undefined || typeof givenLocale === 'string',
      'sLocale must be a string or omitted',
    );
    const locale = givenLocale ?? Localization.getLanguage();

    // without the manifest, the bundle may be the wrong one
    const bundles = library._resourceBundles;
    const preliminaryKey = `${locale}/manifest-not-available`;
    const key = manifest ? locale : preliminaryKey;
    if (manifest) {
      delete bundles[preliminaryKey];
    }

    if (!bundles[key] || (sync && bundles[key] instanceof Promise)) {
      const settings = getSettings(manifest);
      if (settings) {
        bundles[key] = createBundle(library, settings, locale, !sync);
        keepWhenLoaded(bundles, key);
      }
    }
    return sync ? (bundles[key] as ResourceBundle | undefined) : Promise.resolve(bundles[key]);
  },

  /** The library to which a bundle belongs, by the URL of its properties file. */
  findOwner(
    url: string | undefined,
    libraries: Iterable<LibraryRecord>,
  ): LibraryRecord | undefined {
    if (!url || owners.has(url)) {
      return owners.get(url!);
    }

    const resource = kaw.ui.loader._.guessResourceName(url);
    for (const library of libraries) {
      const path = library.name.replaceAll('.', '/');
      if (!library.isSettingsEnhanced() || !path || !resource?.startsWith(`${path}/`)) {
        continue;
      }
      const settings = getSettings(library.getManifest());
      const { toUrl } = kaw.ui.require;
      if (settings && toUrl(`${path}/${settings.bundleUrl}`) === toUrl(resource)) {
        owners.set(url, library);
        return library;
      }
    }
    return undefined;
  },

  /** Adds what the manifest says of the locales and terminologies of a library's own bundle. */
  enrich(
    configuration: BundleConfiguration,
    libraries: Iterable<LibraryRecord>,
  ): BundleConfiguration {
    if (configuration.terminologies && configuration.enhanceWith) {
      return configuration;
    }
    const library = LibraryTexts.findOwner(configuration.url, libraries);
    const settings = library && getSettings(library.getManifest());
    if (!settings) {
      return configuration;
    }

    // resolving changes the settings, and the manifest is read again the next time
    const resolved = deepClone(settings, Number.POSITIVE_INFINITY);
    _UrlResolver._processResourceConfiguration(resolved, {
      alreadyResolvedOnRoot: true,
      relativeTo: rootUrlOf(library),
    });
    configuration.fallbackLocale ??= resolved.fallbackLocale;
    configuration.supportedLocales ??= resolved.supportedLocales;
    configuration.terminologies ??= resolved.terminologies;
    configuration.enhanceWith ??= resolved.enhanceWith;
    configuration.activeTerminologies ??= Localization.getActiveTerminologies();
    return configuration;
  },

  /** The short forms stand for a record. Any other value, such as false, means that there are no texts. */
  normalizeSettings(i18n: unknown): unknown {
    if (i18n === undefined || i18n === null || i18n === true) {
      return { bundleUrl: DEFAULT_BUNDLE_URL };
    }
    if (typeof i18n === 'string') {
      return { bundleUrl: i18n };
    }
    return isPlainObject(i18n) ? { ...i18n } : i18n;
  },
};

function getSettings(manifest: LibraryManifest | undefined): TextSettings | undefined {
  const settings = LibraryTexts.normalizeSettings(manifest?.['kaw.zt5']?.library?.i18n);
  return isPlainObject(settings) ? { bundleUrl: DEFAULT_BUNDLE_URL, ...settings } : undefined;
}

function createBundle(
  library: LibraryRecord,
  { bundleUrl, supportedLocales, fallbackLocale }: TextSettings,
  locale: string,
  async: boolean,
): ResourceBundle | Promise<ResourceBundle> {
  const url = rootUrlOf(library) + bundleUrl;
  owners.set(url, library);

  return ResourceBundle.create({
    bundleUrl: url,
    supportedLocales,
    fallbackLocale,
    locale,
    async,
    activeTerminologies: Localization.getActiveTerminologies(),
  });
}

/** A bundle that is still being loaded gives way to itself, or to nothing when that fails. */
function keepWhenLoaded(bundles: LibraryRecord['_resourceBundles'], key: string): void {
  const loading = bundles[key];
  if (!(loading instanceof Promise)) {
    renewWhenOnline(bundles, key);
    return;
  }
  const settle = (bundle?: ResourceBundle) => {
    if (bundles[key] !== loading) {
      return;
    }
    if (bundle) {
      bundles[key] = bundle;
      renewWhenOnline(bundles, key);
    } else {
      delete bundles[key];
    }
  };
  loading.then(settle, () => settle());
}

/** Without that, who opens the first calendar in a tunnel would see keys in place of texts all day. */
function renewWhenOnline(bundles: LibraryRecord['_resourceBundles'], key: string): void {
  const bundle = bundles[key];
  if (bundle instanceof ResourceBundle && bundle._isIncomplete) {
    const forget = () => bundles[key] === bundle && delete bundles[key];
    window.addEventListener('online', forget, { once: true });
  }
}

function rootUrlOf({ name }: LibraryRecord): string {
  return `${kaw.ui.require.toUrl(name.replaceAll('.', '/'))}/`;
}

export default LibraryTexts;
