import assert from '../../base/assert.ts';
import config from '../../base/config.ts';
import type { EventWith } from '../../base/Event.ts';
import Eventing from '../../base/Eventing.ts';
import { type BundleConfiguration, ResourceBundle } from '../../base/i18n/ResourceBundle.ts';
import Log from '../../base/Log.ts';
import ObjectPath from '../../base/util/ObjectPath.ts';
import { DataType } from '../base/DataType.ts';
import { ElementMetadata } from './ElementMetadata.ts';
import { LibraryRecord } from './lib/LibraryRecord.ts';
import LibraryTexts from './lib/LibraryTexts.ts';
import loadLibraries, { type LoadOptions } from './lib/loadLibraries.ts';
import namespaceGuard from './lib/namespaceGuard.ts';
import preloadFiles from './lib/preloadFiles.ts';
import type { LibrarySettings } from './lib/settings.ts';
import Supportability from './Supportability.ts';

/** Where a library comes from, when that isn't where the module loader would look. */
export interface LibraryDescription {
  name: string;
  url?: string | undefined;
  /** Whether its modules come in the JSON format. */
  json?: boolean | undefined;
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

const records = new Map<string, Lib>();
const eventing = new Eventing<{ libraryChanged: LibraryChange }>();

/**
 * The libraries of the runtime: named sets of modules with their own texts, manifest and theme. There
 * is one record for each; the static operations find, load and declare them.
 */
export class Lib extends LibraryRecord {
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
    super(settings.name);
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
   * their modules are fetched but don't run; where that is done by asynchronous preloads, the answer
   * is what those have given.
   */
  static _load(libraries: Libraries, options: LoadOptions & { sync: true }): Lib[];
  static _load(
    libraries: Libraries,
    options?: { sync?: false; preloadOnly?: false },
  ): Promise<Lib[]>;
  static _load(libraries: Libraries, options: LoadOptions): unknown[] | Promise<unknown[]>;
  static _load(libraries: Libraries, options: LoadOptions = {}): unknown[] | Promise<unknown[]> {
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
    return preloadFiles.isDepCacheEnabled();
  }

  // declaring libraries and classes

  /** Called by the "library" module of each library. Answers its namespace, for its enumerations. */
  // biome-ignore lint/suspicious/noExplicitAny: a namespace that the library fills itself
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
}

type Libraries = string | LibraryDescription | (string | LibraryDescription)[];

/** The object under the dotted name of a library, from the global object. */
function namespaceOf(name: string): Record<string, unknown> {
  if (!ObjectPath.get(name)) {
    ObjectPath.set(name, {});
  }
  return ObjectPath.get(name) ?? {};
}

ElementMetadata.forwardTo((metadata) => Lib._registerElement(metadata));
ResourceBundle._enrichBundleConfig = (configuration: BundleConfiguration) =>
  LibraryTexts.enrich(configuration, records.values());

export default Lib;
