import assert from '../../base/assert.ts';
import config from '../../base/config.ts';
import type { EventWith } from '../../base/Event.ts';
import Eventing from '../../base/Eventing.ts';
import future from '../../base/future.ts';
import { type BundleConfiguration, ResourceBundle } from '../../base/i18n/ResourceBundle.ts';
import Log from '../../base/Log.ts';
import LoaderExtensions from '../../base/util/LoaderExtensions.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import { DataType } from '../base/DataType.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import { ElementMetadata } from './ElementMetadata.ts';
import LibraryTexts from './lib/LibraryTexts.ts';
import loadLibraries, { type LoadOptions } from './lib/loadLibraries.ts';
import namespaceGuard from './lib/namespaceGuard.ts';
import preloadFiles, { type FileType, type ScriptOptions } from './lib/preloadFiles.ts';
import type { Dependency, LibraryManifest, LibrarySettings } from './lib/settings.ts';
import Supportability from './Supportability.ts';

/** Where a library comes from, when that isn't where the module loader would look. */
export interface LibraryDescription {
  name: string;
  url?: string | undefined;
  /** Whether its modules come in the JSON format. */
  json?: boolean | undefined;
}

export interface PreloadOptions {
  url?: string | undefined;
  /** Only note where the library is. */
  lazy?: boolean | undefined;
  json?: boolean | undefined;
  sync?: boolean | undefined;
}

/** A library or a class of elements has become known. */
export interface LibraryChange {
  name: string;
  stereotype: string;
  operation: 'add';
  metadata: LibrarySettings | ElementMetadata;
}

type ChangeListener = (event: EventWith<LibraryChange>) => void;

/** Only this module makes records. */
const INTERNAL = Symbol('internal');

const LISTS = ['dependencies', 'types', 'interfaces', 'controls', 'elements'] as const;

const records = new Map<string, Lib>();
const eventing = new Eventing<{ libraryChanged: LibraryChange }>();

/**
 * The libraries of the runtime: named sets of modules with their own texts, manifest and theme. There
 * is one record for each library, which holds what the library declares; the static operations find,
 * load and declare libraries.
 */
export class Lib {
  declare readonly name: string;
  declare dependencies: string[];
  declare types: string[];
  declare interfaces: string[];
  declare controls: string[];
  declare elements: string[];
  declare version?: string;
  declare apiVersion?: number;
  declare noLibraryCSS?: boolean;
  declare extensions?: Record<string, any>;

  declare oManifest?: LibraryManifest;
  /** By locale. */
  declare _resourceBundles: Record<string, ResourceBundle | Promise<ResourceBundle>>;
  /** Settles when the modules that come in one file are there. */
  declare _loadingStatus: SyncPromise<unknown> | undefined;
  declare _settingsEnhanced: boolean;
  declare _manifestFailed: boolean;

  constructor(settings: { name: string }, key?: symbol) {
    assert(
      typeof settings === 'object',
      'A settings object must be given to the constructor of kaw/ui/core/Lib',
    );
    assert(
      typeof settings?.name === 'string' && settings.name,
      "The settings object that is given to the constructor of kaw/ui/core/Lib must contain a 'name' property which is a non-empty string",
    );
    if (key !== INTERNAL) {
      throw new Error(
        `The constructor of kaw/ui/core/Lib is restricted to the internal usage. To get an instance of Library with name '${settings?.name}', use the static method 'get' from kaw/ui/core/Lib instead.`,
      );
    }

    this.name = settings.name;
    for (const list of LISTS) {
      this[list] = [];
    }
    // these don't show among the settings
    const internal = {
      _resourceBundles: {},
      _loadingStatus: undefined,
      _settingsEnhanced: false,
      _manifestFailed: false,
    };
    for (const [name, value] of Object.entries(internal)) {
      Object.defineProperty(this, name, { value, writable: true });
    }
  }

  // finding libraries

  static get(name: string): Lib | undefined {
    return records.get(name);
  }

  static _get(name: string, create: true): Lib;
  static _get(name: string, create?: boolean): Lib | undefined;
  static _get(name: string, create?: boolean): Lib | undefined {
    let library = records.get(name);
    if (!library && create) {
      library = new Lib({ name }, INTERNAL);
      records.set(name, library);
    }
    return library;
  }

  static all(): Record<string, Lib> {
    return Object.fromEntries(records);
  }

  /** Whether the library has declared itself. */
  static isLoaded(name: string): boolean {
    return !!records.get(name)?.isSettingsEnhanced();
  }

  /** The libraries that have a theme. */
  static getAllInstancesRequiringCss(): Lib[] {
    return [...records.values()].filter(
      (library) => library.isSettingsEnhanced() && !library.noLibraryCSS,
    );
  }

  /** The libraries whose theme is wanted from the start. A "*" stands for all that are known. */
  static _getPreloadedCss(): string[] {
    const names = config.get({
      name: 'kawUiPreloadLibCss',
      type: config.Type.StringArray,
      external: true,
    });
    const [first = '', ...others] = names;
    const given = first.replace(/^!/, '');
    if (given !== '*') {
      return given ? [given, ...others] : others;
    }
    const known = [...records.keys()].filter((name) => !others.includes(name));
    return [...known.reverse(), ...others];
  }

  // texts

  /** The texts of a library, in the current language by default. */
  static getResourceBundleFor(name: string, locale?: string): ResourceBundle {
    return Lib._get(name, true)._loadResourceBundle(locale, true);
  }

  static _getByBundleUrl(url: string | undefined): Lib | undefined {
    return LibraryTexts.findOwner(url, records.values()) as Lib | undefined;
  }

  // loading

  /** Loads a library with all that it needs. */
  static async load(library: string | LibraryDescription): Promise<Lib> {
    const { name, url } = typeof library === 'string' ? { name: library, url: undefined } : library;
    const [loaded] = await Lib._load({ name, url });
    return loaded!;
  }

  /**
   * Loads libraries with all that they need, and answers those that were asked for. With `preloadOnly`
   * their modules are fetched but don't run.
   */
  static _load(libraries: Libraries, options: LoadOptions & { sync: true }): Lib[];
  static _load(libraries: Libraries, options?: LoadOptions & { sync?: false }): Promise<Lib[]>;
  static _load(libraries: Libraries, options?: LoadOptions): Lib[] | Promise<Lib[]>;
  static _load(libraries: Libraries, options: LoadOptions = {}): Lib[] | Promise<Lib[]> {
    const descriptions = [libraries]
      .flat()
      .map((entry) => (typeof entry === 'string' ? { name: entry } : entry));
    const loading = loadLibraries(Lib, descriptions, options);
    return options.sync ? loading.unwrap() : Promise.resolve(loading);
  }

  /** Whether the modules of a library are fetched in one file, and how: "sync", "async" or not at all. */
  static getPreloadMode(): string {
    if (Supportability.isDebugModeEnabled() === true) {
      return '';
    }
    const mode = config.get({
      name: 'kawUiPreload',
      type: config.Type.String,
      defaultValue: 'auto',
      external: true,
    });
    if (mode !== 'auto') {
      return mode;
    }
    if (!window['kaw-ui-optimized']) {
      return '';
    }
    return kaw.ui.loader.config().async ? 'async' : 'sync';
  }

  /** Whether files are preloaded that leave out what libraries share. */
  static isDepCacheEnabled(): boolean {
    return config.get({ name: 'kawUiXxDepCache', type: config.Type.Boolean, external: true });
  }

  // declaring libraries and classes

  /** Called by the "library" module of each library. Answers its namespace, for its enumerations. */
  static init(settings: LibrarySettings): Record<string, any> {
    assert(settings && typeof settings === 'object', 'Lib.init: the settings must be an object');
    const { name, interfaces = [], apiVersion = 1 } = settings;

    Log.debug(`Analyzing Library ${name}`, null, 'kaw.ui.core.Lib');
    Lib._get(name, true).enhanceSettings(settings);
    DataType.registerInterfaceTypes(interfaces);
    const namespace = namespaceOf(name);
    Lib.fireLibraryChanged({ name, stereotype: 'library', operation: 'add', metadata: settings });
    return apiVersion < 2 ? namespaceGuard(namespace, name) : namespace;
  }

  /** Puts a class of elements on the lists of its library. */
  static _registerElement(metadata: ElementMetadata): void {
    const className = metadata.getName();
    const libraryName = metadata.getLibraryName() || '';
    if (!libraryName && !className.includes('.')) {
      return;
    }

    if (!records.has(libraryName) && libraryName) {
      namespaceOf(libraryName);
    }
    const library = Lib._get(libraryName, true);
    const list = metadata.isA('kaw.ui.core.Control') ? library.controls : library.elements;
    if (!list.includes(className)) {
      list.push(className);
      Log.debug(`Class ${className} registered for library ${libraryName}`);
      Lib.fireLibraryChanged({
        name: className,
        stereotype: metadata.getStereotype(),
        operation: 'add',
        metadata,
      });
    }
  }

  static attachLibraryChanged(listener: ChangeListener): void {
    eventing.attachEvent('libraryChanged', listener);
  }

  static detachLibraryChanged(listener: ChangeListener): void {
    eventing.detachEvent('libraryChanged', listener);
  }

  static fireLibraryChanged(change: LibraryChange): void {
    eventing.fireEvent('libraryChanged', change);
  }

  // one library

  isSettingsEnhanced(): boolean {
    return this._settingsEnhanced;
  }

  /** Takes over what the library declares of itself. That happens once. */
  enhanceSettings(settings: Partial<LibrarySettings>): this {
    if (this._settingsEnhanced) {
      return this;
    }
    this._settingsEnhanced = true;

    const record = this as any;
    for (const [key, value] of Object.entries(settings)) {
      const current = record[key];

      if (value === undefined || value === null) {
        continue;
      }
      if (Array.isArray(current)) {
        record[key] = [...new Set(current.concat(value))];
      } else if (current === undefined) {
        record[key] = value;
      } else if (key !== 'name') {
        future.warningThrows(`library info setting ignored: ${key}=${value}`);
      }
    }
    return this;
  }

  /** The manifest, unless it would have to be requested. With `sync` that is done, once. */
  getManifest(sync?: boolean): LibraryManifest | undefined {
    const name = this._getManifestName();
    const isAtHand = kaw.ui.loader._.getModuleState(name) !== 0;

    if (!this.oManifest && (isAtHand || (sync && !this._manifestFailed))) {
      try {
        const manifest = LoaderExtensions.loadResource<LibraryManifest>({
          name,
          dataType: 'json',
          failOnError: !this.isSettingsEnhanced(),
        });
        this._setManifest(manifest);
      } catch {
        this._manifestFailed = true;
      }
    }
    return this.oManifest;
  }

  /** The same without blocking. */
  async _requestManifest(): Promise<LibraryManifest | undefined> {
    if (!this.getManifest() && !this._manifestFailed) {
      const manifest = await LoaderExtensions.loadResource<LibraryManifest>({
        name: this._getManifestName(),
        dataType: 'json',
        async: true,
        failOnError: false,
      });
      this._setManifest(manifest);
    }
    return this.oManifest;
  }

  _setManifest(manifest: LibraryManifest | null): void {
    this.oManifest ??= manifest ?? undefined;
    this._manifestFailed = !this.oManifest;
  }

  _getManifestName(): string {
    return `${this._getPath()}/manifest.json`;
  }

  /** The folder of its modules. */
  _getPath(): string {
    return this.name.replaceAll('.', '/');
  }

  /** The libraries that have to be there before this one. Lazy ones load when they are used. */
  _getDependencies(): Dependency[] {
    const libraries = this.getManifest()?.['kaw.zt5']?.dependencies?.libs ?? {};
    return Object.keys(libraries)
      .filter((name) => !libraries[name]?.lazy)
      .map((name) => ({ name }));
  }

  /** What the "library" module has left to the manifest. */
  _completeSettings(): void {
    const { 'kaw.app': app, 'kaw.zt5': zt5 } = this.getManifest() ?? {};

    if (this.dependencies.length === 0) {
      this.dependencies = this._getDependencies().map(({ name }) => name);
    }
    const version = this.version ?? app?.applicationVersion?.version;
    const extensions = this.extensions ?? zt5?.library?.extensions;
    Object.assign(this, { ...(version && { version }), ...(extensions && { extensions }) });
  }

  _normalizeI18nSettings(i18n: unknown): unknown {
    return LibraryTexts.normalizeSettings(i18n);
  }

  _loadResourceBundle(locale: string | undefined, sync: true): ResourceBundle;
  _loadResourceBundle(locale?: string, sync?: false): Promise<ResourceBundle>;
  _loadResourceBundle(locale?: string, sync = false): unknown {
    return LibraryTexts.load(this, locale, sync);
  }

  /** Fetches the modules of the library ahead of need. */
  preload(settings: PreloadOptions & { async?: boolean } = {}): SyncPromise<unknown> {
    const { url, lazy } = settings;
    if (settings.async !== undefined || settings.sync !== undefined) {
      future.errorThrows(
        "The 'preload' function of class kaw/ui/core/Lib only supports preloading a library asynchronously.",
        { suffix: "The given 'async' or 'sync' setting is ignored." },
      );
    }
    if (settings.json !== undefined) {
      future.errorThrows(
        "The 'preload' function of class kaw/ui/core/Lib only supports preloading in JS Format.",
        { suffix: "The given 'json' setting is ignored." },
      );
    }
    return this._preload({ url, lazy });
  }

  /** Answers the dependencies, where the file names them. Sends no request for what is there. */
  _preload({ url, lazy, json, sync }: PreloadOptions = {}): SyncPromise<unknown> {
    this._setUrl(url);
    if (lazy) {
      return SyncPromise.resolve();
    }
    const underWay = this._loadingStatus;
    if (underWay && !(sync && underWay.isPending())) {
      return underWay;
    }

    const fileType = this._getFileType(json);
    if (fileType === 'none' || this._isAtHand()) {
      this._loadingStatus = SyncPromise.resolve();
    } else if (fileType === 'json') {
      this._loadingStatus = this._preloadJSONFormat({ sync });
    } else {
      const fallbackToJSON = fileType === 'both';
      this._loadingStatus = this._preloadJSFormat({
        http2: Lib.isDepCacheEnabled(),
        sync,
        fallbackToJSON,
      });
    }
    return this._loadingStatus;
  }

  /** Tells the module loader where the library is, unless it is being loaded already. */
  _setUrl(url: string | undefined): void {
    if (url && !this._loadingStatus) {
      kaw.ui.loader.config({ paths: { [this._getPath()]: url } });
    }
  }

  _isAtHand(): boolean {
    return kaw.ui.loader._.getModuleState(`${this._getPath()}/library.js`) !== 0;
  }

  _getFileType(json?: boolean): FileType {
    return preloadFiles.getType(this.name, json);
  }

  _preloadJSFormat(options?: ScriptOptions): SyncPromise<unknown> {
    return preloadFiles.loadScript(this._getPath(), options);
  }

  _preloadJSONFormat({ sync }: { sync?: boolean | undefined } = {}): SyncPromise<unknown> {
    return preloadFiles.loadJson(this._getPath(), sync);
  }
}

type Libraries = string | LibraryDescription | (string | LibraryDescription)[];

/** The object under the dotted name of a library, from the global object. */
function namespaceOf(name: string): Record<string, any> {
  if (!ObjectPath.get(name)) {
    ObjectPath.set(name, {});
  }
  return ObjectPath.get(name) ?? {};
}

ElementMetadata.forwardTo((metadata) => Lib._registerElement(metadata));
ResourceBundle._enrichBundleConfig = (configuration: BundleConfiguration) =>
  LibraryTexts.enrich(configuration, records.values());

export default Lib;
