import future from '../../../base/future.ts';
import type { ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import LoaderExtensions from '../../../base/util/LoaderExtensions.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import LibraryTexts from './LibraryTexts.ts';
import preloadFiles, { type FileType, type ScriptOptions } from './preloadFiles.ts';
import type { Dependency, LibraryManifest, LibrarySettings } from './settings.ts';

export interface PreloadOptions {
  url?: string | undefined;
  /** Only note where the library is. */
  lazy?: boolean | undefined;
  json?: boolean | undefined;
  sync?: boolean | undefined;
}

const LISTS = ['dependencies', 'types', 'interfaces', 'controls', 'elements'] as const;

/** One library: what it declares, its manifest, its texts, and how its modules are fetched. */
export class LibraryRecord {
  declare readonly name: string;
  declare dependencies: string[];
  declare types: string[];
  declare interfaces: string[];
  declare controls: string[];
  declare elements: string[];
  declare version?: string;
  declare apiVersion?: number;
  declare noLibraryCSS?: boolean;
  declare extensions?: LibrarySettings['extensions'];

  declare oManifest?: LibraryManifest;
  /** By locale. */
  declare _resourceBundles: Record<string, ResourceBundle | Promise<ResourceBundle>>;
  /** Settles when the modules that come in one file are there. */
  declare _loadingStatus: SyncPromise<unknown> | undefined;
  declare _settingsEnhanced: boolean;
  declare _manifestFailed: boolean;
  /** For all that ask while the manifest is on its way. */
  declare _manifestRequest?: Promise<LibraryManifest | null>;

  constructor(name: string) {
    this.name = name;
    for (const list of LISTS) {
      this[list] = [];
    }
    // these don't show among the settings
    const internal = {
      _resourceBundles: {},
      _loadingStatus: undefined,
      _settingsEnhanced: false,
      _manifestFailed: false,
      _manifestRequest: undefined,
    };
    for (const [field, value] of Object.entries(internal)) {
      Object.defineProperty(this, field, { value, writable: true });
    }
  }

  isSettingsEnhanced(): boolean {
    return this._settingsEnhanced;
  }

  /** Takes over what the library declares of itself. That happens once. */
  enhanceSettings(settings: Partial<LibrarySettings>): this {
    if (this._settingsEnhanced) {
      return this;
    }
    this._settingsEnhanced = true;

    const record = this as object as Record<string, unknown>;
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
      this._setManifest(
        LoaderExtensions.loadResource({ name, dataType: 'json', failOnError: false }),
      );
    }
    return this.oManifest;
  }

  /** The same without blocking. */
  async _requestManifest(): Promise<LibraryManifest | undefined> {
    if (!this.getManifest() && !this._manifestFailed) {
      this._manifestRequest ??= LoaderExtensions.loadResource<LibraryManifest>({
        name: this._getManifestName(),
        dataType: 'json',
        async: true,
        failOnError: false,
      });
      this._setManifest(await this._manifestRequest);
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
  _completeSettings(dependencies: string[]): void {
    const { 'kaw.app': app, 'kaw.zt5': zt5 } = this.getManifest() ?? {};

    if (this.dependencies.length === 0) {
      this.dependencies = dependencies;
    }
    this.version ??= app?.applicationVersion?.version;
    this.extensions ??= zt5?.library?.extensions;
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
        http2: preloadFiles.isDepCacheEnabled(),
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

export default LibraryRecord;
