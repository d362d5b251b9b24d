import assert from '../assert.ts';
import Log from '../Log.ts';
import formatMessage from '../strings/formatMessage.ts';
import type { PropertyTexts } from '../util/Properties.ts';
import withoutQuery from '../util/withoutQuery.ts';
import bundleLocale from './bundleLocale.ts';
import LanguageTag from './LanguageTag.ts';
import Localization from './Localization.ts';
import textFiles from './textFiles.ts';

/**
 * Translated texts by key. A bundle is a family of files: a raw one, and one for each locale. Where a
 * locale has no text for a key, the next one of its fallback chain is asked, and the files are loaded
 * only as far as the keys need them. Bundles of terminologies and enhancements can be laid over it.
 */

/** Where a bundle is and which locales it has. */
export interface BundleSource {
  url?: string;
  bundleUrl?: string;
  /** A dotted name; its URL is that of the module with this name. */
  bundleName?: string;
  /** The raw file counts as the empty locale. Absent or empty: there may be a file for any locale. */
  supportedLocales?: string[];
  fallbackLocale?: string;
  terminologies?: Record<string, BundleSource>;
}

export interface BundleConfiguration extends BundleSource {
  locale?: string;
  /** Whether each text is a text object whose `originInfo` tells where it comes from. */
  includeInfo?: boolean;
  async?: boolean;
  activeTerminologies?: string[];
  enhanceWith?: BundleSource[];
}

/** The parts of a bundle URL. */
interface UrlInfo {
  url: string;
  /** All before the extension. */
  prefix: string;
  ext: string;
  query: string;
  hash: string;
  /** The extension and all behind it. */
  suffix: string;
}

interface BundleOptions {
  url: string;
  locale?: string;
  includeInfo?: boolean;
  async?: boolean;
  supportedLocales?: string[];
  fallbackLocale?: string;
  /** The chain ends at the language: neither the fallback locale nor the raw file counts. */
  isTerminology?: boolean;
}

const COMPONENT = 'kaw/base/i18n/ResourceBundle';
const DEFAULT_FALLBACK_LOCALE = 'en';
const EXTENSIONS = ['.properties', '.lyrtextbundle'];

export class ResourceBundle {
  declare sLocale: string;
  declare oUrlInfo: UrlInfo;
  declare bIncludeInfo: boolean;
  declare bAsync: boolean;
  /** Terminology and enhancement bundles; the last one goes first. */
  declare aCustomBundles: ResourceBundle[];
  /** The loaded files, with their URLs and locales in the lists beside. */
  declare aPropertyFiles: PropertyTexts[];
  declare aPropertyOrigins: string[];
  declare aLocales: string[];
  /** The locales still to be tried. */
  declare _aFallbackLocales: string[];
  /** A file could not be loaded, as without a network. One that doesn't exist is no loss. */
  declare _isIncomplete: boolean;
  declare _mCreateFactoryParams: BundleConfiguration | undefined;

  /** Loads nothing yet; use `create`. */
  constructor(options: BundleOptions) {
    const { url, locale, includeInfo, async } = options;

    this.sLocale =
      bundleLocale.normalize(locale) ?? bundleLocale.normalize(Localization.getLanguage())!;
    this.oUrlInfo = parseUrl(url);
    this.bIncludeInfo = !!includeInfo;
    this.bAsync = !!async;
    this.aCustomBundles = [];
    this.aPropertyFiles = [];
    this.aPropertyOrigins = [];
    this.aLocales = [];
    this._isIncomplete = false;
    this._aFallbackLocales = fallbackChain(this.sLocale, options);
  }

  /** Answers a promise of the bundle when the configuration says `async`. */
  static create(configuration: BundleConfiguration & { async: true }): Promise<ResourceBundle>;
  static create(configuration?: BundleConfiguration & { async?: false }): ResourceBundle;
  static create(configuration?: BundleConfiguration): ResourceBundle | Promise<ResourceBundle>;
  static create(configuration: BundleConfiguration = {}) {
    return configuration.async ? createAsync(configuration) : createSync(configuration);
  }

  /**
   * The text of a key, with the arguments in place of "{0}", "{1}" and so on. For a key that no file
   * has: the key itself, or undefined when `ignoreKeyFallback` is set.
   */
  getText(key: string, args?: unknown[], ignoreKeyFallback?: false): string;
  getText(key: string, args?: unknown[], ignoreKeyFallback?: boolean): string | undefined;
  getText(key: string, args?: unknown[], ignoreKeyFallback?: boolean): string | undefined {
    const text = this._getLoadedText(key, args) ?? this._getFallbackText(key, args);
    if (text !== undefined || ignoreKeyFallback) {
      return text;
    }

    assert(
      false,
      () =>
        `could not find any translatable text for key '${key}' in bundle file(s): '${this.aPropertyOrigins.map(withoutQuery).join("', '")}'`,
    );
    return this._formatText(key, key, args);
  }

  /** A new bundle from the configuration that this one was created with. */
  _recreate(): ResourceBundle | Promise<ResourceBundle> {
    if (this._mCreateFactoryParams) {
      return ResourceBundle.create(this._mCreateFactoryParams);
    }
    const error = new Error(
      "ResourceBundle instance can't be recreated as it has not been created by the ResourceBundle.create factory.",
    );
    if (this.bAsync) {
      return Promise.reject(error);
    }
    throw error;
  }

  /** The texts of the given bundle go before those of this one and of its earlier enhancements. */
  _enhance(bundle: ResourceBundle | null | undefined): void {
    if (bundle) {
      this.aCustomBundles.push(bundle);
    }
  }

  static _getUrl(bundleUrl?: string, bundleName?: string): string {
    return bundleUrl || !bundleName
      ? (bundleUrl ?? '')
      : `${kaw.ui.require.toUrl(bundleName.replaceAll('.', '/'))}.properties`;
  }

  /** A hook: the registry of libraries adds what it knows about the owner of the bundle. */
  static _enrichBundleConfig(configuration: BundleConfiguration): BundleConfiguration {
    return configuration;
  }

  _getLoadedText(key: string, args: unknown[] | undefined): string | undefined {
    return (
      firstResult(this.aCustomBundles, (bundle) => bundle._getLoadedText(key, args)) ??
      this._formatText(this.aPropertyFiles.find((file) => file.has(key))?.get(key), key, args)
    );
  }

  /** Loads one file after the other until one has the key. */
  _getFallbackText(key: string, args: unknown[] | undefined): string | undefined {
    const text = firstResult(this.aCustomBundles, (bundle) => bundle._getFallbackText(key, args));
    if (text !== undefined) {
      return text;
    }
    while (this._aFallbackLocales.length > 0) {
      const found = this._loadNextFile()?.get(key);
      if (found !== undefined) {
        return this._formatText(found, key, args);
      }
    }
    return undefined;
  }

  _formatText(text: string, key: string, args: unknown[] | undefined): string;
  _formatText(text: string | undefined, key: string, args?: unknown[]): string | undefined;
  _formatText(text: string | undefined, key: string, args?: unknown[]): string | undefined {
    if (text === undefined) {
      return undefined;
    }
    if (args && !Array.isArray(args)) {
      Log.error(`${COMPONENT}: value for parameter 'aArgs' is not of type array`);
    }
    const formatted = args ? formatMessage(text, [args].flat()) : text;
    return this.bIncludeInfo ? this._withOrigin(formatted, key) : formatted;
  }

  _withOrigin(text: string, key: string): string {
    const originInfo = {
      source: 'Resource Bundle',
      url: this.oUrlInfo.url,
      locale: this.sLocale,
      key,
    };
    // callers treat it as the text that it stands for
    return Object.assign(new String(text), { originInfo }) as unknown as string;
  }

  /** The next file of the chain, or nothing where it is missing. */
  _loadNextFile(): PropertyTexts | null {
    const locale = this._aFallbackLocales.shift()!;
    const { url, headers } = this._getFile(locale);
    try {
      return this._addFile(textFiles.getSync(url, headers), url, locale);
    } catch (error) {
      return this._reportFailure(error);
    }
  }

  async _loadNextFileAsync(): Promise<PropertyTexts | null> {
    const locale = this._aFallbackLocales.shift()!;
    const { url, headers } = this._getFile(locale);
    try {
      return this._addFile(await textFiles.get(url, headers), url, locale);
    } catch (error) {
      return this._reportFailure(error);
    }
  }

  _reportFailure(error: unknown): null {
    this._isIncomplete = true;
    Log.error('A file with texts could not be loaded and is left out', error, COMPONENT);
    return null;
  }

  _addFile(file: PropertyTexts | null, url: string, locale: string): PropertyTexts | null {
    if (file) {
      this.aPropertyFiles.push(file);
      this.aPropertyOrigins.push(url);
      this.aLocales.push(locale);
    }
    return file;
  }

  /** Where the texts of a locale are: in a file of their own, or with a server that is told the locale. */
  _getFile(locale: string): { url: string; headers?: Record<string, string> } {
    const { url, prefix, ext, suffix, query, hash } = this.oUrlInfo;
    if (ext !== '.lyrtextbundle') {
      return { url: prefix + (locale && `_${locale}`) + suffix };
    }

    const code = locale && Localization._getKAWLogonLanguage(new LanguageTag(locale));
    const languageQuery = `${query ? `${query}&` : '?'}kaw-language=${code}`;
    return {
      url: code ? prefix + ext + languageQuery + hash : url,
      headers: { 'Accept-Language': bundleLocale.toAcceptLanguage(locale) },
    };
  }
}

function createSync(given: BundleConfiguration): ResourceBundle {
  const { main, custom } = bundlesOf(given);

  for (const bundle of [main, ...custom]) {
    // the first file that exists answers most keys
    while (bundle._aFallbackLocales.length > 0 && !bundle._loadNextFile()) {}
  }
  main.aCustomBundles = custom;
  return main;
}

async function createAsync(given: BundleConfiguration): Promise<ResourceBundle> {
  const { main, custom } = bundlesOf(given);

  await Promise.all(
    [main, ...custom].map(async (bundle) => {
      while (bundle._aFallbackLocales.length > 0 && !(await bundle._loadNextFileAsync())) {}
    }),
  );
  main.aCustomBundles = custom;
  return main;
}

/** The bundles of a configuration, those that go first at the end. */
function bundlesOf(given: BundleConfiguration): { main: ResourceBundle; custom: ResourceBundle[] } {
  const located = { ...given, url: urlOf(given) };
  const configuration = ResourceBundle._enrichBundleConfig({ ...located });
  const { locale, includeInfo, async, activeTerminologies } = configuration;
  const common = { locale, includeInfo, async };

  const toBundle = (source: BundleSource) =>
    new ResourceBundle({
      ...common,
      url: urlOf(source),
      supportedLocales: source.supportedLocales,
      fallbackLocale: source.fallbackLocale,
    });

  const toTerminologies = ({ terminologies = {} }: BundleSource) =>
    (activeTerminologies ?? [])
      .filter((name) => Object.hasOwn(terminologies, name))
      .reverse()
      .map((name) => {
        const source = terminologies[name]!;
        const { supportedLocales } = source;
        return new ResourceBundle({
          ...common,
          url: urlOf(source),
          supportedLocales,
          isTerminology: true,
        });
      });

  const main = toBundle(configuration);
  // in another language, its name could stand for the texts of another card
  main._mCreateFactoryParams = located;

  const enhancements = (configuration.enhanceWith ?? []).flatMap((source) => {
    const fallbackLocale = source.fallbackLocale ?? configuration.fallbackLocale;
    const supportedLocales = source.supportedLocales ?? configuration.supportedLocales;
    return [toBundle({ ...source, fallbackLocale, supportedLocales }), ...toTerminologies(source)];
  });
  return { main, custom: [...toTerminologies(configuration), ...enhancements] };
}

function urlOf({ url, bundleUrl, bundleName }: BundleSource): string {
  return url || ResourceBundle._getUrl(bundleUrl, bundleName);
}

function parseUrl(url: string): UrlInfo {
  const [, prefix = '', ext = '', query = '', hash = ''] =
    /^((?:[^?#]*\/)?[^/?#]*)(\.[^./?#]+)(\?[^#]*)?(#.*)?$/.exec(url) ?? [];

  if (!EXTENSIONS.includes(ext)) {
    throw new Error(
      `resource URL '${withoutQuery(url)}' has unknown type (should be one of ${EXTENSIONS.join(',')})`,
    );
  }
  return { url, prefix, ext, query, hash, suffix: ext + query + hash };
}

/**
 * The locales whose files can have a text, the best one first. File names keep older language codes,
 * but a list of supported locales may use either form; then files are called as the list calls them.
 */
function fallbackChain(locale: string, options: BundleOptions): string[] {
  const supported = supportedFiles(
    options.supportedLocales ?? Localization.getSupportedLanguages(),
  );
  const fileOf = (id: string) => (supported.size > 0 ? supported.get(id) : id);

  const locales = withWiderLocales(locale);
  if (!options.isTerminology) {
    const fallback =
      bundleLocale.normalize(options.fallbackLocale ?? DEFAULT_FALLBACK_LOCALE) ?? '';
    if (fallback && fileOf(fallback) === undefined) {
      refuseFallback(fallback, supported, options);
    }
    locales.push(...withWiderLocales(fallback), '');
  }
  return [...new Set(locales.map(fileOf).filter((file) => file !== undefined))];
}

/** For "de_CH" this and "de". */
function withWiderLocales(locale: string): string[] {
  if (locale === '') {
    return [];
  }
  const wider =
    locale === 'zh_HK' ? 'zh_TW' : locale.slice(0, Math.max(locale.lastIndexOf('_'), 0));
  return [locale, ...withWiderLocales(wider)];
}

/** An error only for those who asked for the fallback locale. */
function refuseFallback(
  fallback: string,
  supported: Map<string, string>,
  { url, fallbackLocale }: BundleOptions,
): void {
  const locales = [...supported.values()].join("', '");
  const message = `The fallback locale '${fallback}' is not contained in the list of supported locales ['${locales}'] of the bundle '${withoutQuery(url)}' and will be ignored.`;
  if (fallbackLocale) {
    throw new Error(message);
  }
  Log.error(message);
}

/** The supported locales by the form that bundles use; the values are those of the list. */
function supportedFiles(locales: string[]): Map<string, string> {
  const files = new Map<string, string>();
  for (const locale of locales) {
    const key = locale === '' ? '' : bundleLocale.normalize(locale);
    if (key !== undefined && !files.has(key)) {
      files.set(key, locale === '' ? '' : bundleLocale.normalize(locale, true)!);
    }
  }
  return files;
}

/** The first result that isn't undefined, from the last bundle to the first. */
function firstResult<T>(
  bundles: ResourceBundle[],
  search: (bundle: ResourceBundle) => T | undefined,
): T | undefined {
  for (const bundle of [...bundles].reverse()) {
    const result = search(bundle);
    if (result !== undefined) {
      return result;
    }
  }
  return undefined;
}

export default ResourceBundle;
