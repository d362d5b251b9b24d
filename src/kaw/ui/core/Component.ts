/**
 * The unit of an application that a manifest describes. It has the models and services declared
 * there, an event bus and commands, and it owns whatever is made while it runs as the owner.
 */
import './library.ts';
import future from '../../base/future.ts';
import Log from '../../base/Log.ts';
import merge from '../../base/util/merge.ts';
import { declareClass } from '../base/declareClass.ts';
import { ManagedObject, type Settings } from '../base/ManagedObject.ts';
import { JSONModel } from '../model/json/JSONModel.ts';
import type { Model } from '../model/Model.ts';
import { ComponentMetadata } from './ComponentMetadata.ts';
import ComponentRegistry from './ComponentRegistry.ts';
import classLoading from './classLoading.ts';
import applyCacheToken from './component/applyCacheToken.ts';
import configureModels from './component/configureModels.ts';
import factories, { type Usage } from './component/factories.ts';
import keepAlive from './component/keepAlive.ts';
import listenToWindow from './component/listenToWindow.ts';
import manifestModels from './component/manifestModels.ts';
import owners from './component/owners.ts';
import preloads from './component/preloads.ts';
import services, { type ServiceRecord } from './component/services.ts';
import type {
  CacheTokens,
  Command,
  ComponentConfig,
  CreationSettings,
  DataSourceSection,
  LoadOptions,
  ModelSection,
} from './component/types.ts';
import { EventBus } from './EventBus.ts';
import type { Json, Manifest } from './Manifest.ts';
import audiences from './message/audiences.ts';
import type { Router } from './routing/Router.ts';

/**
 * The manifest and the fields set in _create steer everything else: _initCompositeSupport starts
 * the manifest, makes the models and begins to listen, and _releaseParts and _releaseManifest undo
 * that. Both the regular end in destroy and a failed creation go through these two methods, so
 * whatever a new step acquires has to be released there.
 */
export class Component extends ManagedObject {
  declare static getMetadata: () => ComponentMetadata;

  static {
    const metadata = { stereotype: 'component', abstract: true, library: 'kaw.ui.core' };
    declareClass(this, 'kaw.ui.core.Component', { metadata }, ComponentMetadata);
    // The walk starts at the current owner and goes outwards through the owners of owners, so the
    // home of the outermost component is entered last. Without a current owner nothing happens.
    kaw.ui.loader._.setOwnHome(() => {
      for (let owner = owners.current(); owner; owner = owners.of(owner)) {
        owner._enterHome?.();
      }
    });
    kaw.ui.component = Object.assign(factories.legacy, { load: factories.legacyLoad });
  }

  static registry = ComponentRegistry;
  static get = owners.byId;
  static getComponentById = owners.byId;
  static getOwnerComponentFor = owners.of;
  static getCustomizing = owners.getCustomizing;

  /**
   * Replacing one of these on the class changes nothing for _initComponentModels, which calls the
   * imported modules directly.
   */
  static _findManifestModelClasses = manifestModels.findClasses;
  static _loadManifestModelClasses = manifestModels.loadClasses;
  static _createManifestModelConfigurations = configureModels;
  static _createManifestModels = manifestModels.create;
  static _applyCacheToken = applyCacheToken;

  /**
   * `declare` creates no property. A real class field would be set up once the inherited
   * constructor has returned, and would wipe what had been stored in it by then.
   */
  declare _oMetadataProxy: ComponentMetadata | undefined;
  /** Absent where the manifest of the class serves. */
  declare _oManifest: Manifest | undefined;
  declare _mCacheTokens: CacheTokens | undefined;
  declare _aActiveTerminologies: string[] | undefined;
  declare _componentConfig: ComponentConfig | undefined;
  declare _bSyncCreation: boolean;
  /**
   * By model name. The factory may hand in a map that is already filled; those models are used as
   * they are, and they end with the component like the ones made here.
   */
  declare _mManifestModels: Map<string, Model>;
  declare _mServices: Map<string, ServiceRecord>;
  declare _oKeepAliveConfig: { supported: boolean } | undefined;
  declare _bIsActive: boolean;
  /** Components that this one has asked for; they end with it, however late they come. */
  declare _aDestroyables: Promise<Component>[] | undefined;
  /** From now on the loader finds the modules with which the component was made. */
  declare _enterHome: (() => void) | undefined;
  declare oComponentData: Json | undefined;
  declare _oEventBus: EventBus | undefined;
  declare _mComputedCommands: Record<string, Command> | undefined;
  /** Undo what the manifest has brought into the page, and the listening to the window. */
  declare _exitManifest: (() => void) | undefined;
  declare _stopListening: (() => void) | undefined;

  onWindowError?(message: string, fileName: string, lineNumber: number): void;
  /** A text asks the user whether to stay. */
  onWindowBeforeUnload?(event: Event): unknown;
  onWindowUnload?(event: Event): void;
  onActivate?(): unknown;
  onDeactivate?(): unknown;
  /** The component whose customizing counts for this one. */
  getExtensionComponent?(): Component | undefined;
  getLocalId?(id: string): string | null;

  // creation

  /** Loads and makes a component. Its manifest is loaded first, unless `manifest` is false. */
  static create(config: ComponentConfig): Promise<Component> {
    // Only a missing or null `manifest` becomes true; false or another value stays. The spread
    // leaves the caller's object unchanged.
    return factories.create({ ...config, manifest: config.manifest ?? true });
  }

  /** The same up to the class. */
  static load(config: ComponentConfig, options: LoadOptions = { failOnError: true }) {
    return factories.load({ ...config, manifest: config.manifest ?? true }, options);
  }

  /**
   * Only `async: true` gives a promise. Where it is left out, the legacy factory runs with `async:
   * false` and the component itself comes back.
   */
  static _createComponent(config: ComponentConfig, owner?: Component) {
    if (owner && !owner.isActive()) {
      throw new Error(
        `Creation of component '${config.name}' is not possible due to inactive owner component '${owner.getId()}'`,
      );
    }
    // The creation is wrapped in a function so that it can start inside runAsOwner; started
    // before, it would not run under this owner.
    const create = () =>
      config.async === true
        ? Component.create(config)
        : factories.legacy({ ...config, async: false })!;
    return owner ? owner.runAsOwner(create) : create();
  }

  /** Makes a component that the manifest declares as a usage. It ends with this one. */
  createComponent(usage: Usage & { async: false }): Component;
  createComponent(usage: string | Usage): Promise<Component>;
  createComponent(usage: string | Usage): Component | Promise<Component> {
    const created = Component._createComponent(factories.configureUsage(this, usage), this);
    // Promise.resolve wraps a finished component and passes a promise on as it is, so that the
    // list holds one kind of entry for both ways of creation.
    this.registerForDestroy(Promise.resolve(created));
    return created;
  }

  _enhanceWithUsageConfig(usage: string, config: ComponentConfig): ComponentConfig {
    const declaration = this._getManifestEntry(`/kaw.zt5/componentUsages/${usage}`);
    if (!declaration) {
      throw new Error(
        `Component usage "${usage}" not declared in Component "${this._getComponentName()}"!`,
      );
    }
    if (declaration.activeTerminologies) {
      throw new Error("Terminologies vector can't be used in component usages");
    }
    // The empty target keeps the declaration in the manifest from being changed by the merge. The
    // caller's config comes last and so outweighs the declaration.
    return merge({}, declaration, config);
  }

  /**
   * Separates what the factory passes along from the real settings, so that the inherited method
   * gets only the latter. All fields are filled before that call, since _initCompositeSupport and
   * the methods it calls read them.
   */
  override _create(id: string | null | undefined, given?: Settings | null, scope?: object): void {
    const { _metadataProxy, _cacheTokens, _activeTerminologies, ...others }: CreationSettings =
      given ?? {};
    const { _componentConfig, _syncCreation, _manifestModels, componentData, ...settings } = others;

    // Has to come before the first look at the name or the manifest: _getComponentName and
    // _getManifestEntry both go through getMetadata, which prefers this proxy to the metadata of
    // the class.
    this._oMetadataProxy = _metadataProxy;
    this._oManifest = _metadataProxy?._oManifest;
    this._mCacheTokens = _cacheTokens;
    this._aActiveTerminologies = _activeTerminologies;
    this._componentConfig = _componentConfig;
    // Settings without this flag count as a synchronous creation, and _initComponentModels then
    // loads the model classes itself.
    this._bSyncCreation = _syncCreation ?? true;
    this._mManifestModels = _manifestModels ?? new Map();
    this._mServices = new Map();
    this.oComponentData = componentData;
    this._enterHome = kaw.ui.loader._.rememberHome(classLoading.toPath(this._getComponentName()));
    const keptAlive = this._getManifestEntry('/kaw.zt5/keepAlive');
    // A copy, so that the manifest keeps its own value while `supported` becomes a real boolean.
    // Without an entry the field stays undefined.
    this._oKeepAliveConfig = keptAlive && { ...keptAlive, supported: !!keptAlive.supported };
    this._bIsActive = true;
    this._aDestroyables = [];

    try {
      super._create(id, settings, scope);
    } catch (error) {
      // A half-made component gives back what it already holds, and the caller still gets the
      // original error. Steps that were not reached have left their undo functions undefined, and
      // the optional calls skip them.
      this._releaseParts();
      this._releaseManifest();
      throw error;
    }
  }

  override _initCompositeSupport(): void {
    const manifest = this._oManifest;
    const inEffect = manifest ?? this.getMetadata();
    inEffect.init();
    // The function holds on to the object that was started, so the exit reaches the same one
    // whatever _oManifest is by then.
    this._exitManifest = () => inEffect.exit();

    // a variant of an application has modules of its own, beside its manifest
    const name = manifest?.getEntry('/kaw.app/id');
    // With the class name "my.app" and the manifest id "my.app.variant", the variant's name is
    // tied to the folder of its manifest. With equal names there is nothing to add.
    if (manifest && name && name !== this._getComponentName()) {
      preloads.resolveReference({ name, url: manifest.resolveUri('./', 'manifest') });
    }
    this.initComponentModels();
    this._stopListening = listenToWindow(this);
  }

  initComponentModels(): void {
    const models = this._getManifestEntry('/kaw.zt5/models', true);
    const dataSources = this._getManifestEntry('/kaw.app/dataSources', true);
    // The model goes into the table before the declared ones are looked at, so a declared model of
    // the same name would be passed over. CommandExecution keeps its records in it and publishes
    // nothing where it is absent.
    if (this._getManifestEntry('/kaw.zt5/commands', true)) {
      this._mManifestModels.set('$cmd', new JSONModel({}));
    }
    this._initComponentModels(models, dataSources, this._mCacheTokens);
  }

  _initComponentModels(
    declared: ModelSection | undefined,
    dataSources?: DataSourceSection,
    cacheTokens?: CacheTokens,
  ): void {
    const table = this._mManifestModels;
    const componentName = this._getComponentName();
    // Models that are in the table already are not made a second time. If it holds "i18n" and the
    // manifest declares "i18n" and "data", only "data" remains.
    const missing = Object.entries(declared ?? {}).filter(([name]) => !table.has(name));
    const models = manifestModels.findClasses({
      models: Object.fromEntries(missing),
      dataSources,
      componentName,
    });
    if (this._bSyncCreation) {
      manifestModels.loadClasses(models, componentName, true);
    }

    const configurations = configureModels({
      models,
      dataSources,
      component: this,
      mergeParent: true,
      cacheTokens,
      activeTerminologies: this._aActiveTerminologies,
    })!;
    const manifest = this.getManifestObject();
    const created = manifestModels.create(configurations, this._componentConfig, manifest);
    // Models handed in and models just made go the same way: into the table, from which
    // _releaseParts destroys them, and onto the component.
    for (const [name, model] of [...table, ...created]) {
      table.set(name, model);
      audiences.assign(model, this.getId());
      // A model declared under an empty name is set without a name, as the default model.
      this.setModel(model, name || undefined);
    }
  }

  /** What the asynchronous factory waits for before it hands the component out. */
  _whenContentCreated(): Promise<unknown> | undefined {
    return undefined;
  }

  override register(): void {
    ComponentRegistry.register(this);
  }

  override deregister(): void {
    ComponentRegistry.deregister(this);
  }

  // what it is made from

  override getMetadata(): ComponentMetadata {
    return this._oMetadataProxy ?? (this._classMetadata as ComponentMetadata);
  }

  getManifest(): Json {
    return this.getManifestObject().getJson();
  }

  getManifestObject(): Manifest {
    return this.getMetadata().getManifestObject();
  }

  getManifestEntry(key: string): unknown {
    // Leaves out the `merged` flag, which the component itself passes when it reads models, data
    // sources and commands.
    return this._getManifestEntry(key);
  }

  // biome-ignore lint/suspicious/noExplicitAny: JSON of others
  _getManifestEntry(key: string, merged?: boolean): any {
    return this.getMetadata()._getManifestEntry(key, merged);
  }

  _getComponentName(): string {
    return this.getMetadata().getComponentName();
  }

  getComponentData(): Json | undefined {
    return this.oComponentData;
  }

  getActiveTerminologies(): string[] | undefined {
    return this._aActiveTerminologies;
  }

  // what it offers

  /** Managed objects that the function makes belong to this component. */
  runAsOwner<Result>(callback: () => Result): Result {
    return ManagedObject.runWithOwner(callback, this.getId());
  }

  getService<Service extends object = object>(name: string): Promise<Service> {
    return services.get(this, name) as Promise<Service>;
  }

  /** The component's own; it carries nothing while the component rests. */
  getEventBus(): EventBus {
    // Made at the first request. _releaseParts clears the field, so a request after that would
    // make a new bus.
    if (!this._oEventBus) {
      this._oEventBus = new EventBus();
      if (!this.isActive()) {
        this._oEventBus.suspend();
      }
    }
    return this._oEventBus;
  }

  /** As the manifest and the customizing have them at the first call. */
  getCommand(): Record<string, Command>;
  getCommand(name: string): Command | undefined;
  getCommand(name?: string): Record<string, Command> | Command | undefined {
    // Without a name the caller gets the kept record itself, so a change to it would show in every
    // later call. CommandExecution copies a definition before it keeps it.
    const commands = (this._mComputedCommands ??= this._collectCommands());
    return name === undefined ? commands : commands[name];
  }

  _collectCommands(): Record<string, Command> {
    const customized = owners.getCustomizing<Json>(this, { type: 'kaw.ui.commands' }) ?? {};
    const extension = this.getExtensionComponent?.();
    const id = this.getId();
    // For the id "shell---app" and a local id "app" the suffix is "#app"; where getLocalId finds
    // none, it is "#shell---app". Without such an extension it is empty, and both customizing
    // lookups below use the same key.
    const suffix = extension?.getLocalId ? `#${extension.getLocalId(id) || id}` : '';
    const name = this._getComponentName();
    const declared = this._getManifestEntry('/kaw.zt5/commands', true);
    // Goes from the general to the particular: the manifest, the customizing of the component,
    // then that of this one instance. The target has no prototype, so asking for a command named
    // "toString" finds no inherited function.
    return merge(Object.create(null), declared, customized[name], customized[name + suffix]);
  }

  getRouter(): Router | undefined {
    return undefined;
  }

  // rest

  isActive(): boolean {
    return this._bIsActive;
  }

  /** The manifest has to say so, and those of all components that this one owns. */
  isKeepAliveSupported(): boolean {
    return keepAlive.isSupported(this);
  }

  activate(): void {
    keepAlive.activate(this);
  }

  deactivate(): void {
    keepAlive.deactivate(this);
  }

  onOwnerActivation(): void {}

  onOwnerDeactivation(): void {}

  // end

  registerForDestroy(creation: Promise<Component>): void {
    this._getDestroyables().push(creation);
  }

  _getDestroyables(): Promise<Component>[] {
    // _create fills the list, so it is absent only where that has not run. If the report does not
    // throw, the new list lets the caller go on.
    if (!this._aDestroyables) {
      future.errorThrows(
        `${this._getComponentName()}: A sub-class of kaw.ui.core.Component which overrides the constructor must apply the super constructor as well.`,
        null,
        'kaw.ui.support',
        () => ({ type: 'missingSuperConstructor' }),
      );
      this._aDestroyables = [];
    }
    return this._aDestroyables;
  }

  /** Where it has asked for other components, answers a promise of their end. */
  override destroy(suppressInvalidate?: boolean | string): Promise<void> | undefined {
    // A further call during the ending releases nothing twice, and answers undefined rather than
    // the promise of the first call.
    if (this._bIsBeingDestroyed) {
      return undefined;
    }
    // The parts go first, but the components asked for end only after this method has returned,
    // since their promises are handled in later microtasks.
    const ending = this._releaseParts();
    super.destroy(suppressInvalidate);
    kaw.ui.require('kaw/ui/core/Messaging')?.unregisterObject(this);
    // Comes after the inherited destroy, so that code running there still finds _oManifest.
    this._releaseManifest();
    return ending;
  }

  /**
   * Also runs when _create fails, at a time when the window listening or the bus may not exist
   * yet.
   */
  _releaseParts(): Promise<void> | undefined {
    services.destroy(this);
    for (const model of this._mManifestModels.values()) {
      model.destroy();
    }
    this._mManifestModels.clear();
    this._stopListening?.();
    this._oEventBus?.destroy();
    this._oEventBus = undefined;

    // Taking the entries out of the list keeps a second run from ending them again. Without
    // entries the answer is undefined, and the caller has nothing to wait for.
    const creations = this._getDestroyables().splice(0);
    return creations.length > 0 ? this._destroyWhenCreated(creations) : undefined;
  }

  /** A creation that has failed may have left elements behind. */
  async _destroyWhenCreated(creations: Promise<Component>[]): Promise<void> {
    // Waits for every creation even if one fails, so that late components are destroyed too.
    // `void` drops the promise of each inner destroy: the components which those have asked for
    // are not waited for.
    const results = await Promise.allSettled(
      creations.map((creation) => creation.then((component) => void component.destroy())),
    );
    // An error thrown by the destroy of a component counts here as well, not just a failed
    // creation.
    if (results.some(({ status }) => status === 'rejected')) {
      this._destroyOwnedElements();
    }
  }

  /** A later component with the same id owns its elements itself. */
  _destroyOwnedElements(): void {
    if (!owners.byId(this.getId())) {
      for (const element of owners.elementsOf(this)) {
        Log.debug(`destroying ${element}, which its owner component has left behind`);
        element.destroy();
      }
    }
  }

  _releaseManifest(): void {
    // Clearing the function after the call makes a second release do nothing.
    this._exitManifest?.();
    this._exitManifest = undefined;
    this._oManifest = undefined;
  }
}

export default Component;
