/** Makes models of a manifest while its component is still loading, so that they are there sooner. */
import Log from '../../../base/Log.ts';
import requireModule from '../../../base/util/requireModule.ts';
import { Uri } from '../../../base/util/Uri.ts';
import type { Model } from '../../model/Model.ts';
import classLoading from '../classLoading.ts';
import type { Json, Manifest } from '../Manifest.ts';
import configureModels from './configureModels.ts';
import manifestModels from './manifestModels.ts';
import type { ComponentConfig, ModelConfigurations, ModelDeclarations } from './types.ts';

/**
 * Sorts the models a manifest declares into two groups on construction and makes each group in an
 * asynchronous method of its own. Both methods turn declarations into constructor arguments
 * through configure, create the models and gather them through keep in one shared map, which
 * destroy empties. Declarations that fit neither group stay in the full list only.
 */
const COMPONENT = 'kaw.ui.core.Component';

export class ModelPreload {
  readonly declarations: ModelDeclarations;
  /** Those that ask for it, and whose class is at hand. */
  readonly afterManifest: ModelDeclarations = Object.create(null);
  /** Texts that would otherwise be requested synchronously. */
  readonly afterPreload: ModelDeclarations = Object.create(null);
  readonly models = new Map<string, Model>();

  private readonly manifest: Manifest;
  private readonly config: ComponentConfig;
  /** Whoever makes models by name after a pause calls it first, or finds another component's. */
  private readonly enterHome: () => void;

  constructor(manifest: Manifest, config: ComponentConfig, enterHome: () => void) {
    this.manifest = manifest;
    this.config = config;
    this.enterHome = enterHome;
    // With nothing declared the result falls back to an empty object, so the loop in classify
    // needs no check of its own.
    this.declarations =
      manifestModels.findClasses({
        models: manifest.getEntry('/kaw.zt5/models'),
        dataSources: manifest.getEntry('/kaw.app/dataSources'),
        componentName: manifest.getComponentName(),
      }) ?? {};
    // Must come after declarations is assigned, because the sorting reads it and fills the two
    // groups from it.
    this.classify();
  }

  async createEarlyModels(): Promise<void> {
    this.enterHome();
    await manifestModels.loadClasses(this.afterManifest, this.manifest.getComponentName());
    // The await above gives other code a turn, so the home is entered again before the models are
    // created by name.
    this.enterHome();
    this.keep(
      manifestModels.create(this.configure(this.afterManifest), this.config, this.manifest),
    );
  }

  /** A model whose texts can't be loaded is left to the component. */
  async createResourceModels(): Promise<void> {
    // With an empty group this ends before ResourceModel is required, so the module isn't fetched
    // for nothing.
    if (Object.keys(this.afterPreload).length === 0) {
      return;
    }
    const ResourceModel = await requireModule('kaw/ui/model/resource/ResourceModel');
    const configurations = this.configure(this.afterPreload);
    this.enterHome();

    // The loads start together rather than one after another. Each handles its own failure, so one
    // bad bundle doesn't reject the common wait and cost the others their models.
    const loads = Object.entries(configurations).map(async ([name, configuration]) => {
      // For this type configureModels builds a list of exactly one settings object, so the first
      // element is all there is.
      const [settings] = configuration.settings as Json[];
      try {
        // The load gets the settings whole; the model gets them without these three entries but
        // with the finished bundle. So { bundleUrl, enhanceWith } ends as { bundleUrl, bundle }.
        const { terminologies, activeTerminologies, enhanceWith, ...rest } = settings;
        const bundle = await ResourceModel.loadResourceBundle(settings, true);
        configuration.settings = [{ ...rest, bundle }];
      } catch (error) {
        Log.error(
          'Component Manifest: Could not preload ResourceBundle for ResourceModel. The model will be skipped here and tried to be created on Component initialization.',
          `["kaw.zt5"]["models"]["${name}"]`,
          this.manifest.getComponentName(),
        );
        Log.error(String(error));
        // Object.entries took its snapshot earlier, so deleting here doesn't disturb the other
        // loads, and the create call further down no longer sees this name.
        delete configurations[name];
      }
    });
    // Creation has to wait for every load, since each one replaces or deletes its entry in
    // configurations.
    await Promise.all(loads);
    this.keep(manifestModels.create(configurations));
  }

  /** For a component that will not be made. */
  destroy(): void {
    for (const model of this.models.values()) {
      model.destroy();
    }
    // Emptying the map keeps a second call from destroying the same models again.
    this.models.clear();
  }

  private classify(): void {
    const componentName = this.manifest.getComponentName();
    const parameter = `kaw-ui-xx-preload-component-models-${componentName}`;
    // The value is a list split at commas: "a,b" forces the models a and b, and a URL without the
    // parameter forces none.
    const forced = new Uri(location.href).getParameter(parameter)?.split(',') ?? [];
    const warn = (text: string) => Log.warning(text, componentName, COMPONENT);

    for (const [name, declaration] of Object.entries(this.declarations)) {
      const { type, settings } = declaration;
      if (!declaration.preload && forced.includes(name)) {
        // Set on the declaration itself, so that the branches below treat a forced model like one
        // that asked for preloading.
        declaration.preload = true;
        warn(`FOR TESTING ONLY!!! Activating preload for model "${name}" (${type})`);
      }

      // Tested first, so a ResourceModel lands here even without preload. One with async set to
      // true falls through and needs preload like any other type. As the branches exclude each
      // other, no model is in both groups.
      if (type === 'kaw.ui.model.resource.ResourceModel' && settings?.async !== true) {
        this.afterPreload[name] = declaration;
      } else if (declaration.preload && classLoading.isKnown(classLoading.toPath(type))) {
        this.afterManifest[name] = declaration;
      } else if (declaration.preload) {
        warn(`Can not preload model "${name}" as required class has not been loaded: "${type}"`);
      }
    }
  }

  /**
   * Passes the manifest and no component, so URLs resolve against this manifest alone. The result
   * is asserted because configureModels answers undefined only for missing models, and both groups
   * are objects from the start.
   */
  private configure(models: ModelDeclarations): ModelConfigurations {
    return configureModels({
      models,
      dataSources: this.manifest.getEntry('/kaw.app/dataSources'),
      manifest: this.manifest,
      cacheTokens: this.config.asyncHints?.cacheTokens,
      activeTerminologies: this.config.activeTerminologies,
    })!;
  }

  private keep(models: Map<string, Model>): void {
    for (const [name, model] of models) {
      this.models.set(name, model);
    }
  }
}

export default ModelPreload;
