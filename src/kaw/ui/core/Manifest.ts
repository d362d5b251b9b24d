import config from '../../base/config.ts';
import future from '../../base/future.ts';
import Localization from '../../base/i18n/Localization.ts';
import { ResourceBundle } from '../../base/i18n/ResourceBundle.ts';
import Log from '../../base/Log.ts';
import deepClone from '../../base/util/deepClone.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import LoaderExtensions from '../../base/util/LoaderExtensions.ts';
import { Uri } from '../../base/util/Uri.ts';
import uid from '../../base/util/uid.ts';
import withoutQuery from '../../base/util/withoutQuery.ts';
import { BaseObject } from '../base/BaseObject.ts';
import { declareClass } from '../base/declareClass.ts';
import _UrlResolver, { type BundleSettings } from './_UrlResolver.ts';
import checkVersion from './manifest/checkVersion.ts';
import dependencies, { type Dependencies } from './manifest/dependencies.ts';
import Supportability from './Supportability.ts';

/**
 * The descriptor of an application or a card: a JSON document whose texts may come from a resource
 * bundle ("{{key}}") and whose URLs are relative to the document or to the component.
 */

// biome-ignore lint/suspicious/noExplicitAny: JSON of others
export type Json = Record<string, any>;

export interface ManifestOptions {
  componentName?: string | undefined;
  /** URL of the component; by default it follows from its name. */
  baseUrl?: string | undefined;
  /** URL of the manifest itself; by default that of the component. */
  url?: string | undefined;
  /** False: leave the texts as they are until `_processI18n` is called. */
  process?: boolean;
  async?: boolean;
  activeTerminologies?: string[] | undefined;
  _bLoadManifestRequestFailed?: boolean;
}

export interface ManifestLoadOptions {
  manifestUrl: string;
  componentName?: string;
  async?: boolean;
  /** False: a manifest that can't be read gives an empty one. */
  failOnError?: boolean;
  /** Sees the JSON first and answers what counts as such. Only when loading is asynchronous. */
  processJson?: (json: Json) => Json | Promise<Json>;
  activeTerminologies?: string[];
}

/** A text value by the record or list that holds it. */
export interface TextProperty {
  object: Json;
  key: string;
}

const DEFAULT_BUNDLE_URL = 'i18n/i18n.properties';

export class Manifest extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.core.Manifest', { metadata: { library: 'kaw.ui.core' } });
  }

  /** A text key; the captured group is the key. */
  static _rManifestTemplate = /\{\{([^{}]+)\}\}/;

  /** Marks the style sheets of this manifest. */
  declare _uid: string;
  declare _iInstanceCount: number;
  /** As handed in; only to be read. */
  declare _oRawManifest: Json;
  declare _oManifest: Json;
  declare _bProcess: boolean;
  declare _bAsync: boolean;
  declare _activeTerminologies: string[] | undefined;
  declare _bLoadManifestRequestFailed: boolean | undefined;
  declare _sComponentName: string | undefined;
  declare _oBaseUri: Uri | undefined;
  declare _oManifestBaseUri: Uri | undefined;
  declare _pDependenciesAndIncludes: Promise<unknown> | undefined;

  constructor(json: Json | null, options: ManifestOptions = {}) {
    super();

    this._uid = uid();
    this._iInstanceCount = 0;
    this._bProcess = options.process !== false;
    this._bAsync = options.async !== false;
    this._activeTerminologies = options.activeTerminologies;
    this._bLoadManifestRequestFailed = options._bLoadManifestRequestFailed;
    this._sComponentName = options.componentName;

    this._oRawManifest = json as Json;
    // cards may be nested more deeply than the usual limit of copies
    this._oManifest = deepClone(json ?? {}, Number.POSITIVE_INFINITY);

    const componentName = this.getComponentName();
    const baseUrl =
      options.baseUrl ??
      (componentName && `${kaw.ui.require.toUrl(componentName.replaceAll('.', '/'))}/`);
    this._oBaseUri = baseUrl ? absolute(baseUrl) : undefined;
    this._oManifestBaseUri = options.url ? absolute(options.url).withoutQuery() : this._oBaseUri;

    if (this._bProcess) {
      this._processI18n();
    }
  }

  /** Reads the manifest from its URL. Its texts are left as they are. */
  static load(options: ManifestLoadOptions & { async: true }): Promise<Manifest>;
  static load(options: ManifestLoadOptions & { async?: false }): Manifest;
  static load(options: ManifestLoadOptions): Manifest | Promise<Manifest> {
    const { componentName, activeTerminologies, processJson, failOnError = true } = options;
    const url = withUser(new Uri(options.manifestUrl)).toString();
    const request = {
      url,
      dataType: 'json' as const,
      headers: { 'Accept-Language': Localization.getLanguageTag().toString() },
      failOnError,
    };
    const create = (json: Json | null, _bLoadManifestRequestFailed = false) =>
      new Manifest(json, {
        componentName,
        url,
        process: false,
        activeTerminologies,
        _bLoadManifestRequestFailed,
      });

    Log.info(`Loading manifest via URL: ${withoutQuery(url)}`);
    if (!options.async) {
      Log.warning(
        `Synchronous loading of manifest, due to Manifest.load() call for '${withoutQuery(url)}'. Use parameter 'async' true to avoid this.`,
        'SyncXHR',
        null,
        () => ({ type: 'SyncXHR', name: 'Manifest' }),
      );
      return create(LoaderExtensions.loadResource({ ...request, async: false }));
    }
    return LoaderExtensions.loadResource({ ...request, async: true })
      .then((json) => (json && processJson ? processJson(json) : json))
      .then((json) => create(json, !json));
  }

  /** Calls back for every text value in the structure; the callback may replace it. */
  static processObject(
    object: Json,
    callback: (object: Json, key: string, value: string) => void,
  ): void {
    for (const key of Object.keys(object)) {
      const value = object[key];

      if (typeof value === 'string') {
        callback(object, key, value);
      } else if (typeof value === 'object' && value !== null) {
        Manifest.processObject(value, callback);
      }
    }
  }

  /** The JSON with its texts and URLs filled in. */
  getJson(): Json {
    return this._oManifest;
  }

  getRawJson(): Json {
    return this._oRawManifest;
  }

  /** The name given by the owner, else the id of the application. */
  getComponentName(): string | undefined {
    const id = valueAt(this._oManifest, ['kaw.app', 'id']);
    return this._sComponentName ?? (typeof id === 'string' ? id : undefined);
  }

  /**
   * The value of a section ("kaw.app") or of a path ("/kaw.app/id"). Keys without a namespace and
   * sections that are no records are refused with null.
   */
  // biome-ignore lint/suspicious/noExplicitAny: JSON of others
  getEntry(key: string): any {
    const component = this.getComponentName();

    if (!key || key.indexOf('.') <= 0) {
      future.warningThrows(
        `Manifest entries with keys without namespace prefix can not be read via getEntry. Key: ${key}, Component: ${component}`,
      );
      return null;
    }
    if (key.startsWith('/')) {
      return valueAt(this._oManifest, key.slice(1).split('/'));
    }

    const entry = valueAt(this._oManifest, [key]);
    if (entry !== undefined && !isPlainObject(entry)) {
      future.warningThrows(
        `Manifest entry with key '${key}' must be an object. Component: ${component}`,
      );
      return null;
    }
    return entry;
  }

  /** A URL relative to the manifest, or else to the component, as one relative to the document. */
  resolveUri(uri: string | Uri, relativeTo?: 'manifest'): string {
    const base = relativeTo === 'manifest' ? this._oManifestBaseUri : this._oBaseUri;
    return _UrlResolver._resolveUri(uri, base).toString();
  }

  /** Puts texts in place of their keys. Where there is no key, no bundle is loaded. */
  _processI18n(async: true, properties?: TextProperty[]): Promise<void>;
  _processI18n(async?: false, properties?: TextProperty[]): void;
  _processI18n(async?: boolean, properties?: TextProperty[]): Promise<void> | void {
    const found = properties ?? this._findTexts();
    if (found.length === 0) {
      return async ? Promise.resolve() : undefined;
    }
    if (async) {
      return this._loadI18n(true).then((bundle) => replaceTextKeys(found, bundle));
    }
    replaceTextKeys(found, this._loadI18n());
  }

  /** The bundle that the manifest names; none where it says something else than that. */
  _loadI18n(async: true): Promise<ResourceBundle | undefined>;
  _loadI18n(async?: false): ResourceBundle | undefined;
  _loadI18n(async = false): unknown {
    const i18n = this._oRawManifest?.['kaw.app']?.i18n || DEFAULT_BUNDLE_URL;

    if (typeof i18n === 'string') {
      return ResourceBundle.create({ url: this.resolveUri(i18n, 'manifest'), async });
    }
    if (!isPlainObject(i18n)) {
      return async ? Promise.resolve() : undefined;
    }
    const settings: BundleSettings = deepClone(i18n, Number.POSITIVE_INFINITY);
    _UrlResolver._processResourceConfiguration(settings, {
      baseURI: this._oBaseUri,
      manifestBaseURI: this._oManifestBaseUri,
      relativeTo: 'manifest',
    });
    return ResourceBundle.create({
      activeTerminologies: this._activeTerminologies,
      ...settings,
      async,
    });
  }

  /** Fills in the URLs that name modules, or collects the texts that hold keys. */
  _preprocess(options: { resolveZT5Urls?: boolean; i18nProperties?: TextProperty[] }): void {
    const { resolveZT5Urls, i18nProperties } = options;

    Manifest.processObject(this._oManifest, (object, key, value) => {
      if (resolveZT5Urls && value.startsWith('zt5:')) {
        object[key] = LoaderExtensions.resolveZT5Url(value);
      } else if (i18nProperties && Manifest._rManifestTemplate.test(value)) {
        i18nProperties.push({ object, key });
      }
    });
  }

  _findTexts(): TextProperty[] {
    const i18nProperties: TextProperty[] = [];
    this._preprocess({ i18nProperties });
    return i18nProperties;
  }

  /** Only for those who look for errors: compares the running version with the minimal one. */
  async checkZT5Version(): Promise<void> {
    const required = this._getDependencies()?.minZT5Version;

    if (required && Log.isLoggable(Log.Level.WARNING) && Supportability.isDebugModeEnabled()) {
      await checkVersion(required, String(this.getComponentName()));
    }
  }

  /** Makes module names resolve to the places that the manifest gives. */
  defineResourceRoots(): void {
    const roots: Record<string, string> = this.getEntry('/kaw.zt5/resourceRoots') ?? {};

    for (const [prefix, url] of Object.entries(roots)) {
      const uri = new Uri(url);
      if (uri.isAbsolute() || uri.authority !== undefined || uri.path.startsWith('/')) {
        future.errorThrows(
          `${this.getComponentName()}: Resource root for "${prefix}" is absolute and therefore won't be registered! "${url}"`,
        );
        continue;
      }
      kaw.ui.loader.config({ paths: { [prefix.replaceAll('.', '/')]: this.resolveUri(url) } });
    }
  }

  /**
   * Loads everything once; later calls answer the first result, whatever their flag. With the flag
   * nothing is thrown: a section of the wrong shape rejects the result, as a failed load does.
   */
  loadDependenciesAndIncludes(async?: boolean): Promise<unknown> {
    const start = (step: () => unknown) =>
      async ? new Promise((resolve) => resolve(step())) : step();

    this._pDependenciesAndIncludes ??= Promise.all([
      this.checkZT5Version(),
      start(() => {
        this.defineResourceRoots();
        this._preprocess({ resolveZT5Urls: true });
        return Promise.all([
          start(() => this._loadDependencies(async)),
          start(() => this._loadIncludes(async)),
        ]);
      }),
    ]);
    return this._pDependenciesAndIncludes;
  }

  _loadDependencies(async?: boolean): Promise<unknown> {
    const { libs, components } = this._getDependencies() ?? {};
    const owner = String(this.getComponentName());

    return Promise.all([
      ...dependencies.loadLibraries(owner, libs, async),
      ...dependencies.loadComponents(owner, components, async),
    ]);
  }

  _loadIncludes(async?: boolean): Promise<unknown> | undefined {
    const js = this.getEntry('/kaw.zt5/resources/js');

    const scripts = js && dependencies.loadScripts(String(this.getComponentName()), js, async);
    this._includeStyles();
    return scripts;
  }

  /** Does nothing while they are in the document. */
  _includeStyles(): void {
    const css: { uri?: string; id?: string }[] = this.getEntry('/kaw.zt5/resources/css') ?? [];

    if (css.length === 0 || dependencies.findStyles(this._uid).length > 0) {
      return;
    }
    const owner = String(this.getComponentName());
    for (const { uri, id } of css) {
      if (uri && hidesHost(uri)) {
        Log.error(
          `${owner}: The style sheet "${withoutQuery(uri)}" hides its host and is left out`,
        );
      } else if (uri) {
        dependencies.includeStyles(owner, this.resolveUri(uri), this._uid, id);
      }
    }
  }

  /** Takes the style sheets out of the document; scripts stay. */
  removeIncludes(): void {
    if (this.getEntry('/kaw.zt5/resources/css')) {
      dependencies.removeStyles(String(this.getComponentName()), this._uid);
    }
  }

  /** For each component that is made from the manifest: the first one needs what it declares. */
  init(_component?: object): void {
    if (this._iInstanceCount === 0) {
      this.loadDependenciesAndIncludes().catch((error) => {
        Log.error(`What "${this.getComponentName()}" needs could not be loaded`, error);
      });
      this._includeStyles();
    }
    this._iInstanceCount++;
  }

  /** After the last component the style sheets are gone; the next one brings them back. */
  exit(_component?: object): void {
    if (this._iInstanceCount > 0 && --this._iInstanceCount === 0) {
      this.removeIncludes();
    }
  }

  /** Its style sheets go with it. */
  override destroy(): void {
    this.removeIncludes();
    super.destroy();
  }

  _getDependencies(): Dependencies | undefined {
    return this.getEntry('/kaw.zt5/dependencies') ?? undefined;
  }
}

function absolute(url: string): Uri {
  return new Uri(url).absoluteTo(Uri.documentBase());
}

/** Whether it looks like a path to a reader, and leads to a host all the same. */
function hidesHost(url: string): boolean {
  return new Uri(url).authority !== undefined && !/^([a-z][\w+.-]*:)?\/\/[^/\\]|^file:/i.test(url);
}

/** Tells the server the user's language and client, unless the URL already does. */
function withUser(url: Uri): Uri {
  const parameters = {
    'kaw-language': Localization.getKAWLogonLanguage(),
    'kaw-client': config.get({ name: 'kawClient', type: config.Type.String, external: true }),
  };
  return Object.entries(parameters).reduce(
    (result, [name, value]) =>
      value && !result.hasParameter(name) ? result.addParameter(name, value) : result,
    url,
  );
}

/** Nothing when the path leads through something that has no members. */
function valueAt(root: unknown, path: string[]): unknown {
  let value = root;
  for (const segment of path) {
    if (typeof value !== 'object' || value === null || !Object.hasOwn(value, segment)) {
      return undefined;
    }
    value = (value as Json)[segment];
  }
  return value;
}

function replaceTextKeys(properties: TextProperty[], bundle: ResourceBundle | undefined): void {
  if (!bundle) {
    return;
  }
  const everyKey = new RegExp(Manifest._rManifestTemplate, 'g');
  for (const { object, key } of properties) {
    object[key] = object[key].replace(everyKey, (_: string, textKey: string) =>
      bundle.getText(textKey),
    );
  }
}

export default Manifest;
