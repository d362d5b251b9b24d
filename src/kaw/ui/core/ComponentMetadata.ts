/**
 * Describes a class of components: beside its settings, its manifest. Entries of that can be read
 * merged with those of the base classes.
 */
import future from '../../base/future.ts';
import Log from '../../base/Log.ts';
import isPlainObject from '../../base/util/isPlainObject.ts';
import LoaderExtensions from '../../base/util/LoaderExtensions.ts';
import merge from '../../base/util/merge.ts';
import type { ClassInfo } from '../base/classInfo.ts';
import { ManagedMetadata } from '../base/ManagedMetadata.ts';
import classLoading from './classLoading.ts';
import convertLegacyMetadata from './component/convertLegacyMetadata.ts';
import { type Json, Manifest } from './Manifest.ts';

const COMPONENT = 'kaw.ui.core.ComponentMetadata';

export class ComponentMetadata extends ManagedMetadata {
  /** The metadata block of the class. */
  declare _oStaticInfo: Json;
  /**
   * The class name without its last segment: 'my.app.Component' gives 'my.app'. Paths and the
   * default app id are derived from it.
   */
  declare _sComponentName: string;
  /**
   * True from the first init() until the exit() that matches the last one.
   */
  declare _bInitialized: boolean;
  /**
   * Counts the init() calls that no exit() has balanced yet.
   */
  declare _iInstanceCount: number;
  declare _oManifest: Manifest | undefined;
  declare _aLegacyIncludes: string[] | undefined;
  declare _oLegacyModels: Json | undefined;
  /** Set on a view of the metadata that answers from another manifest. */
  declare isProxy?: boolean;
  declare _oMetadata?: ComponentMetadata;

  override applySettings(classInfo: ClassInfo): void {
    const info = classInfo.metadata as Json;
    this._oStaticInfo = info;
    this._sComponentName = this.getName().replace(/\.[^.]*$/, '');
    if (info._src) {
      future.errorThrows(
        `Component Metadata must not be a string. Please use "metadata: { manifest: 'json' }" instead.`,
      );
      const path = this._pathOf('component.json');
      Log.info(`The metadata of the component ${this.getName()} is loaded from file ${path}.`);
      // Merges into the metadata block itself, and before the super call, so that the base class
      // already gets the settings from the file.
      merge(info, this._readFile(path, 'metadata'));
    }

    super.applySettings(classInfo);
    this._bInitialized = false;
    this._iInstanceCount = 0;
    // Has to be set before _applyManifest(), which asks for the version to decide whether the
    // manifest is processed. The text 'json' counts as a declared manifest too, so it gives 2.
    info.__metadataVersion = info.manifest ? 2 : 1;
    // With 'json' nothing is read yet: _oManifest stays unset until getManifestObject() is first
    // called or somebody applies a manifest before that.
    if (info.manifest !== 'json') {
      this._applyManifest(info.manifest || {});
    }
  }

  getComponentName(): string {
    return this._sComponentName;
  }

  isBaseClass(): boolean {
    return /^kaw\.ui\.core\.(UI)?Component$/.test(this.getName());
  }

  /** 2 for a class that declares a manifest. */
  getMetadataVersion(): number {
    return this._oStaticInfo.__metadataVersion;
  }

  /** For each instance without a manifest of its own. What the base classes need comes first. */
  init(): void {
    // Only the step from 0 to 1 does the work. With three instances the count goes to 3, but the
    // manifest and the parent are initialized once, so a parent counts each subclass in use once,
    // not its instances.
    if (this._iInstanceCount++ === 0) {
      this._getParentComponent()?.init();
      this.getManifestObject().init();
      this._bInitialized = true;
    }
  }

  exit(): void {
    // The first test keeps a surplus exit() from making the count negative, which would make a
    // later init() skip its work. The release runs in the reverse order of init(): the own
    // manifest first, then the parent.
    if (this._iInstanceCount > 0 && --this._iInstanceCount === 0) {
      this.getManifestObject().exit();
      this._getParentComponent()?.exit();
      this._bInitialized = false;
    }
  }

  // the manifest

  /** Reads "manifest.json" at once if nobody has brought it. */
  getManifestObject(): Manifest {
    if (!this._oManifest) {
      this._applyManifest(this._readManifest());
    }
    // Set in any case by now, since a manifest that could not be read is applied as an empty
    // record.
    return this._oManifest!;
  }

  getManifest(): Json {
    return this._getManifest();
  }

  _getManifest(): Json {
    return this.getManifestObject().getJson();
  }

  getManifestEntry(key: string, merged?: boolean): unknown {
    return this._getManifestEntry(key, merged);
  }

  // biome-ignore lint/suspicious/noExplicitAny: JSON of others
  _getManifestEntry(key: string, merged?: boolean): any {
    return this._getEntryOf(this.getManifestObject(), key, merged);
  }

  /** Records are merged over those of the base classes; anything else replaces them. */
  _getEntryOf(manifest: Manifest, key: string, merged?: boolean): unknown {
    const own = manifest.getEntry(key);
    const parent = merged && this._getParentComponent();
    // Only undefined counts as missing. An own null, text or array is returned as it stands and
    // hides the inherited value.
    if (!parent || (own !== undefined && !isPlainObject(own))) {
      return own;
    }
    const inherited = parent._getManifestEntry(key, true);
    if (!isPlainObject(inherited)) {
      // Here the own entry is a record or undefined. A record wins over an inherited text or
      // array; undefined lets the inherited value through.
      return own ? merge({}, own) : inherited;
    }
    // The own entry comes last and wins: { a: 1 } over an inherited { a: 0, b: 2 } gives { a: 1,
    // b: 2 }. Merging into a new object keeps the inherited record unchanged.
    return merge({}, inherited, own);
  }

  /** Only the first one counts. With `skipProcessing` the caller fills in the texts. */
  _applyManifest(given: Json, skipProcessing = false): void {
    if (this._oManifest) {
      Log.info(
        "Can't apply manifest to ComponentMetadata as it has already been created.",
        this.getName(),
        COMPONENT,
      );
      return;
    }

    // The defaults below are filled into a new object, so that the caller's manifest doesn't gain
    // a name or an app section.
    const json: Json = merge({}, given);
    json.name ||= this.getName();
    json['kaw.app'] ||= { id: this._sComponentName };
    json['kaw.zt5'] ||= {};
    if (!this.isBaseClass()) {
      json['kaw.zt5'].extends ||= {};
    }
    // Must run before the Manifest is constructed, which is given this same json.
    convertLegacyMetadata(this._oStaticInfo, json);

    this._oManifest = new Manifest(json, {
      componentName: this._sComponentName,
      baseUrl: `${kaw.ui.require.toUrl(classLoading.toPath(this._sComponentName))}/`,
      process: !skipProcessing && this.getMetadataVersion() === 2,
    });
  }

  // what components of old ask for

  /** A copy of a record in the metadata block whose key has a namespace. */
  getCustomEntry(key: string, merged?: boolean): Json | null {
    // The dot may not come first: 'my.key' passes, while 'key' and '.key' are refused.
    if (!key || key.indexOf('.') <= 0) {
      Log.warning(
        `Component Metadata entries with keys without namespace prefix can not be read via getCustomEntry. Key: ${key}, Component: ${this.getName()}`,
      );
      return null;
    }
    // A missing entry counts as an empty record, so null is the answer only to a bad key or an
    // entry that isn't a record.
    const own = this._oStaticInfo[key] ?? {};
    if (!isPlainObject(own)) {
      Log.warning(
        `Custom Component Metadata entry with key '${key}' must be an object. Component: ${this.getName()}`,
      );
      return null;
    }
    return merge({}, merged ? this._getParentComponent()?.getCustomEntry(key, true) : {}, own);
  }

  getIncludes(): string[] | null {
    Log.warning(
      'Usage of ComponentMetadata#getIncludes is deprecated. Read the manifest section "/kaw.zt5/resources/css" instead.',
      'Deprecation',
      null,
      () => ({ type: COMPONENT, name: this.getName() }),
    );
    // Collected on the first call and kept. Style sheets come before scripts, and entries without
    // a URI are left out. Callers receive the kept array itself, so changing it would change later
    // answers.
    if (!this._aLegacyIncludes) {
      const { css = [], js = [] } = this._getManifestEntry('/kaw.zt5/resources') ?? {};
      this._aLegacyIncludes = [...css, ...js].map(({ uri }) => uri).filter(Boolean);
    }
    return this._aLegacyIncludes.length > 0 ? this._aLegacyIncludes : null;
  }

  getModels(ownOnly?: boolean): Json {
    // Keeps just the models of this class, because the entry is read unmerged. Type and URI move
    // in beside the settings and win over settings of the same name: { type: 'T', uri: '/a',
    // settings: { b: 1 } } becomes { b: 1, type: 'T', uri: '/a' }.
    this._oLegacyModels ??= Object.fromEntries(
      Object.entries<Json>(this._getManifestEntry('/kaw.zt5/models') ?? {}).map(
        ([name, { settings, type, uri }]) => [
          name,
          { ...settings, ...(type && { type }), ...(uri && { uri }) },
        ],
      ),
    );
    return merge({}, ownOnly ? {} : this._getParentComponent()?.getModels(), this._oLegacyModels);
  }

  /**
   * Undefined once the parent is no component class, which ends the recursion of init(), exit()
   * and the merged reads.
   */
  _getParentComponent(): ComponentMetadata | undefined {
    const parent = this.getParent();
    return parent instanceof ComponentMetadata ? parent : undefined;
  }

  _pathOf(file: string): string {
    return `${classLoading.toPath(this._sComponentName)}/${file}`;
  }

  _readManifest(): Json {
    const path = this._pathOf('manifest.json');
    const subject = `manifest of the component ${this.getName()}`;
    // A manifest whose module the loader already knows needs no synchronous request, so the
    // strictness is taken as 0 and no complaint is logged.
    const isPreloaded = kaw.ui.loader._.getModuleState(path) !== 0;
    const strictness = isPreloaded ? 0 : kaw.ui.loader._.getSyncCallBehavior();

    // Strictness 2 refuses the request. The empty record returned here is then applied like any
    // manifest and stays, as only the first one counts.
    if (strictness === 2) {
      Log.error(`[nosync] Loading ${subject} ignored.`, path, COMPONENT);
      return {};
    }
    // Strictness 1 merely logs an error; the file is read all the same.
    if (strictness === 1) {
      Log.error(`[nosync] The ${subject} is loaded with sync XHR.`, path, COMPONENT);
    } else {
      Log.info(`The ${subject} is loaded from file ${path}.`);
    }
    return this._readFile(path, 'manifest');
  }

  /**
   * A failure is logged and answered with an empty record, as is a file without content, so
   * callers carry on with their defaults and never see an exception from loading.
   */
  _readFile(path: string, kind: 'manifest' | 'metadata'): Json {
    try {
      return LoaderExtensions.loadResource<Json>({ name: path, dataType: 'json' }) ?? {};
    } catch (error) {
      Log.error(
        `Failed to load component ${kind} from "${path}" (component ${this.getName()})! Reason: ${error}`,
      );
      return {};
    }
  }
}

export default ComponentMetadata;
