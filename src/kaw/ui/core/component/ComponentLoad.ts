/** One load of a component: its manifest, what that needs, its texts and models, and its class. */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import LoaderExtensions from '../../../base/util/LoaderExtensions.ts';
import merge from '../../../base/util/merge.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import { ManagedObject } from '../../base/ManagedObject.ts';
import ComponentHooks from '../ComponentHooks.ts';
import { ComponentMetadata } from '../ComponentMetadata.ts';
import classLoading from '../classLoading.ts';
import { type Json, Manifest } from '../Manifest.ts';
import createClassView from './createClassView.ts';
import { ModelPreload } from './ModelPreload.ts';
import manifestModels from './manifestModels.ts';
import preloads from './preloads.ts';
import type { ComponentClass, ComponentConfig, LoadOptions } from './types.ts';

/**
 * The manifest comes first, since the name, the location, the dependencies and the models can
 * depend on it; the modules, the texts and the class follow. `run` does this without blocking and
 * can also create models and call the hooks; `runSync` does neither of these two.
 */
export class ComponentLoad {
  private readonly config: ComponentConfig;
  private readonly options: LoadOptions;
  /** The one that stands in for the manifest of the class. */
  private manifest: Manifest | undefined;
  /**
   * Set by `run` alone, and only if there is a manifest.
   */
  private modelPreload: ModelPreload | undefined;
  /** Others may load components of the same name from other addresses at the same time. */
  enterHome: () => void = () => {};
  /** What is made for another component is looked for in that one's home first. */
  private readonly ownerId = ManagedObject._sOwnerId;

  constructor(config: ComponentConfig, options: LoadOptions) {
    // The terminologies of the options win over those of the config. They go into a copy, so the
    // caller's object stays as it was.
    const activeTerminologies = options.activeTerminologies ?? config.activeTerminologies;
    this.config = { ...config, activeTerminologies };
    this.options = options;
    if (config.name) {
      // Has to happen before a manifest URL is derived from the name, as that goes through the
      // loader's paths.
      preloads.resolveReference({ name: config.name, url: config.url });
    }
  }

  /** Afterwards an instance can be made without a synchronous request. */
  async run(): Promise<ComponentClass | true | undefined> {
    try {
      await this.loadManifest();
      await this.preloadModules();
      // Other loads may have entered their own homes during the waits above, so this is repeated
      // after a wait, before more is looked up.
      this.enterHome();
      await this.manifest?._processI18n(true);
      if (this.options.createModels) {
        await this.modelPreload?.createEarlyModels();
        await this.modelPreload?.createResourceModels();
      }
      await this.announce();
      // With `preloadOnly` the answer is true and the class is not loaded.
      return this.options.preloadOnly || (await this.loadClass());
    } catch (error) {
      // After a failure no component will take over the preloaded models, so they are destroyed
      // before the error goes on.
      this.modelPreload?.destroy();
      throw error;
    }
  }

  runSync(): ComponentClass | undefined {
    const manifestUrl = this.getManifestUrl();
    this.manifest = manifestUrl
      ? Manifest.load({ manifestUrl, ...this.getManifestOptions() })
      : this.wrapGivenManifest();
    this.locateByManifest();
    this.preloadComponent(false);
    if (this.manifest) {
      // The dependencies may lie below these roots, so the roots are defined before anything is
      // requested.
      this.manifest.defineResourceRoots();
      preloads.dependencies(this.getName(), this.manifest, false).unwrap();
      this.manifest._processI18n();
    }

    const found = this.checkClass(kaw.ui.requireSync(this.getClassPath()));
    // Only a manifest of this load calls for a view of the class; otherwise the class itself is
    // the answer.
    return found && this.manifest ? createClassView(found, this.manifest) : found;
  }

  private async loadManifest(): Promise<void> {
    const manifestUrl = this.getManifestUrl();
    this.manifest = manifestUrl
      ? await Manifest.load({
          manifestUrl,
          async: true,
          // The hook gets the JSON before a manifest is made of it, so everything later sees what
          // the hook answered.
          processJson: (json) => this.preprocess(json),
          ...this.getManifestOptions(),
        })
      : this.wrapGivenManifest();
    this.locateByManifest();
    // Must follow locateByManifest, which replaces `enterHome`; the preload would otherwise keep
    // the empty function.
    this.modelPreload =
      this.manifest && new ModelPreload(this.manifest, this.config, this.enterHome);
  }

  /** A component that is known by the URL of its manifest alone lies beside that. */
  private locateByManifest(): void {
    const { manifest, config } = this;
    const path = classLoading.toPath(this.getName());
    // After a wait another owner may be current, so the home is determined under the owner noted
    // when this load was made.
    this.enterHome = ManagedObject.runWithOwner(
      () => kaw.ui.loader._.rememberHome(path),
      this.ownerId,
    );
    // A given name was resolved in the constructor already. For a manifest at
    // "/apps/shop/manifest.json" the component's URL is "/apps/shop/", and its base URI becomes
    // that of the manifest.
    if (manifest && typeof config.manifest === 'string' && !config.name) {
      preloads.resolveReference({
        name: this.getName(),
        url: manifest.resolveUri('./', 'manifest'),
      });
      manifest._oBaseUri = manifest._oManifestBaseUri;
    }
  }

  /**
   * The hook gets a copy of the config. If it fails, the load fails, unlike with the hook in
   * `announce`.
   */
  private async preprocess(json: Json): Promise<Json> {
    const hook = ComponentHooks.onPreprocessManifest;
    try {
      return hook.isRegistered() ? await hook.execute(json, merge({}, this.config))! : json;
    } catch (error) {
      Log.error('Failed to execute flexibility hook for manifest preprocessing.', error);
      throw error;
    }
  }

  /**
   * The hinted components, this component and its dependencies load side by side. The resource
   * roots are defined before, since requests depend on them.
   */
  private preloadModules(): Promise<unknown> {
    const hinted = this.config.asyncHints?.components ?? [];
    this.enterHome();
    this.manifest?.defineResourceRoots();
    return Promise.all([
      ...hinted.map((reference) => preloads.component(preloads.resolveReference(reference), true)),
      this.preloadComponent(true),
      this.manifest && preloads.dependencies(this.getName(), this.manifest, true),
    ]);
  }

  private preloadComponent(async: boolean): unknown {
    if (!this.manifest?.getEntry('/kaw.app/embeddedBy')) {
      return preloads.component(this.getName(), async);
    }
    // An embedded component is expected to come with the resource around it, so none is requested
    // for it. If its class is unknown there is only a warning, and the class is still asked for
    // later.
    if (!classLoading.isKnown(this.getClassPath())) {
      Log.warning(
        `Component '${this.getName()}' is defined to be embedded in a library or another componentThe relatively given preload for the embedding resource was not loaded before hand. Please make sure to load the embedding resource containing this Component before instantiating.`,
        undefined,
        'kaw.ui.core.Component#embeddedBy',
      );
    }
    return undefined;
  }

  private async announce(): Promise<void> {
    const hook = ComponentHooks.onComponentLoaded;
    try {
      await (hook.isRegistered() && hook.execute(merge({}, this.config), this.manifest));
    } catch (cause) {
      // If this report doesn't throw, the load goes on as if the hook had succeeded.
      future.errorThrows(
        `kaw.ui.core.Component: Callback for loading the component "${this.getName()}" run into an error.`,
        { cause, suffix: 'The callback was skipped and the component loading resumed.' },
      );
    }
  }

  private async loadClass(): Promise<ComponentClass | undefined> {
    this.enterHome();
    const found = this.checkClass(await classLoading.load(this.getClassPath(), true));
    if (!found) {
      return undefined;
    }
    const metadata = found.getMetadata();
    this.enterHome();
    await this.completeClassManifests(metadata);
    await this.applyTerminologies(metadata);

    const { manifest, modelPreload } = this;
    const result = manifest ? createClassView(found, manifest, modelPreload?.models) : found;
    // Uses the result and not the class found, so that the models and routing of this load's
    // manifest count.
    await this.loadRequiredClasses(result);
    return result;
  }

  private completeClassManifests(metadata: ComponentMetadata): Promise<unknown> {
    const steps: Promise<void>[] = [];
    // The manifest loaded is the class's own here, so its JSON is used again without a second
    // request. `applyManifest` hands it to the metadata at once, before the loop below looks
    // there.
    if (this.getManifestUrl() === defaultManifestUrl(this.getName()) && !metadata._oManifest) {
      steps.push(applyManifest(metadata, this.manifest!.getRawJson()));
    }
    let link: ComponentMetadata | undefined = metadata;
    // For a class whose parent is another component, both manifests are requested in parallel; the
    // walk ends at the base class.
    for (; link && !link.isBaseClass(); link = link._getParentComponent()) {
      if (!link._oManifest) {
        steps.push(loadClassManifest(link));
      }
    }
    return Promise.all(steps);
  }

  /** The manifest of the class is shared, so other texts need a manifest of their own. */
  private async applyTerminologies(metadata: ComponentMetadata): Promise<void> {
    if (!this.manifest && this.config.activeTerminologies?.length) {
      const json = metadata.getManifestObject().getRawJson();
      // Processing is left to the next line, which does it without blocking.
      this.manifest = new Manifest(json, { ...this.getManifestOptions(), process: false });
      await this.manifest._processI18n(true);
    }
  }

  private loadRequiredClasses(componentClass: ComponentClass): Promise<unknown> {
    this.enterHome();
    const metadata = componentClass.getMetadata();
    const componentName = this.getName();
    const models = manifestModels.findClasses({
      models: metadata._getManifestEntry('/kaw.zt5/models', true),
      dataSources: metadata._getManifestEntry('/kaw.app/dataSources', true),
      componentName,
    });
    // A component class without a user interface has no such method and adds no paths. Values that
    // are no strings are filtered out below, as there is no path to load.
    const paths = Object.values(componentClass.collectRoutingClasses?.() ?? {});

    return Promise.all([
      metadata.getManifestObject().loadDependenciesAndIncludes(true),
      manifestModels.loadClasses(models, componentName),
      ...paths
        .filter((path) => typeof path === 'string')
        .map((path) =>
          classLoading.load(path, true).catch((cause) => {
            // Reported for each module by itself; if the warning doesn't throw, the other modules
            // and the component still load.
            future.warningThrows(`${componentName}: Cannot load module '${path}'.`, { cause });
          }),
        ),
    ]);
  }

  private checkClass(moduleValue: unknown): ComponentClass | undefined {
    const className = `${this.getName()}.Component`;
    // A module without a value may have set a global instead: for "my.app" that is
    // "my.app.Component". Either counts only if it is a function with component metadata.
    const found = (moduleValue ?? ObjectPath.get(className)) as ComponentClass | undefined;
    if (typeof found === 'function' && found.getMetadata?.() instanceof ComponentMetadata) {
      return found;
    }
    const message = `The specified component controller '${className}' could not be found!`;
    if (this.options.failOnError) {
      throw new Error(message);
    }
    future.warningThrows(message);
    return undefined;
  }

  /**
   * Only an object is wrapped; a URL or true is dealt with by getManifestUrl. Processing is off
   * because `run` and `runSync` do those steps themselves.
   */
  private wrapGivenManifest(): Manifest | undefined {
    const { manifest } = this.config;
    return manifest && typeof manifest === 'object'
      ? new Manifest(manifest, { ...this.getManifestOptions(), process: false })
      : undefined;
  }

  private getManifestOptions() {
    return {
      componentName: this.config.name,
      activeTerminologies: this.config.activeTerminologies,
    };
  }

  private getManifestUrl(): string | undefined {
    const { manifest } = this.config;
    // For "my.app", true means the URL of "my/app/manifest.json", so it needs a name in the
    // config. A string is the URL itself.
    if (manifest === true) {
      return defaultManifestUrl(this.getName());
    }
    return typeof manifest === 'string' ? manifest : undefined;
  }

  private getName(): string {
    const name = this.config.name ?? this.manifest?.getComponentName();
    if (!name) {
      throw new Error('The name of the component is undefined.');
    }
    return name;
  }

  private getClassPath(): string {
    return `${classLoading.toPath(this.getName())}/Component`;
  }
}

export default ComponentLoad;

function defaultManifestUrl(name: string): string {
  return kaw.ui.require.toUrl(`${classLoading.toPath(name)}/manifest.json`);
}

/**
 * A manifest that cannot be loaded is logged and replaced by an empty one, so a missing file
 * doesn't stop the component.
 */
async function loadClassManifest(metadata: ComponentMetadata): Promise<void> {
  const name = metadata.getComponentName();
  const request = { name: metadata._pathOf('manifest.json'), dataType: 'json' } as const;
  const json = await LoaderExtensions.loadResource({ ...request, async: true }).catch((error) =>
    Log.error(
      `Failed to load component manifest from "${defaultManifestUrl(name)}" (component ${name})! Reason: ${error}`,
    ),
  );
  await applyManifest(metadata, json ?? {});
}

/**
 * The JSON is applied before this returns; the promise is for the texts alone.
 */
function applyManifest(metadata: ComponentMetadata, json: Json): Promise<void> {
  metadata._applyManifest(json, true);
  return metadata.getManifestObject()._processI18n(true);
}
