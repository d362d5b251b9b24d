import type DIKernel from '../kernel/DIKernel.ts';
import type { ComponentDeclaration } from '../types.ts';
import type BundleContexts from './BundleContexts.ts';
import moduleReferences from './moduleReferences.ts';

/** The service that may keep components out. Its own providers are activated first. */
const FILTER_SERVICE = 'bundleLoader.componentFilter';

interface ComponentFilter {
  isComponentEnabled(component: ComponentDeclaration): boolean;
}

interface Providers {
  components: ComponentDeclaration[];
  /** Set while its dependencies are being walked: meeting it again then is a cycle. */
  isWalked?: boolean;
  activated?: Promise<void>;
}

/** The components of one load, and their way into the kernel: each after those it depends on. */
export class Activation {
  private readonly _kernel: DIKernel;
  private readonly _contexts: BundleContexts;
  private readonly _providers = new Map<string, Providers>();

  constructor(kernel: DIKernel, contexts: BundleContexts) {
    this._kernel = kernel;
    this._contexts = contexts;
  }

  add(component: ComponentDeclaration): void {
    const providers = this._providers.get(component.provide) ?? { components: [] };
    providers.components.push(component);
    this._providers.set(component.provide, providers);
  }

  async activateAll(): Promise<void> {
    await this._activateService(FILTER_SERVICE);
    await Promise.all([...this._providers.keys()].map((name) => this._activateService(name)));
  }

  private _activateService(name: string): Promise<void> | undefined {
    const service = name.replace(/^\*/, '');
    const providers = this._providers.get(service);

    if (!providers || providers.activated) {
      return providers?.activated;
    }
    if (providers.isWalked) {
      return Promise.reject('Infinity and beyond!');
    }

    providers.isWalked = true;
    const dependencies = providers.components
      .flatMap((component) => component.dependencies ?? [])
      .filter((dependency) => dependency !== service)
      .map((dependency) => this._activateService(dependency));
    providers.isWalked = false;

    return (providers.activated = Promise.all(dependencies).then(async () => {
      for (const component of providers.components) {
        await this._activateComponent(component);
      }
    }));
  }

  private async _activateComponent(component: ComponentDeclaration): Promise<void> {
    const filter = this._kernel.getInstance<ComponentFilter>(FILTER_SERVICE);
    if (filter && !filter.isComponentEnabled(component)) {
      return;
    }
    this._contexts.log(`Activating: ${component.provide} | ${component.id}`);

    if (component.module) {
      component.instance = moduleReferences.to(component.module);
    }
    const ids = moduleReferences.collect(component.instance);
    if (ids.length > 0) {
      const values = await this._contexts.modules(component.bundleId!, ids);
      const modules = new Map(ids.map((id, index) => [id, values[index]]));
      component.instance = moduleReferences.replace(component.instance, modules);
    } else if (!component.factory && !component.instance) {
      throw new Error(
        `component ${component.id || 'unknown'} cannot be registered - ` +
          'valid module, factory, or instance not provided',
      );
    }
    this._kernel.register(component);
  }
}

export default Activation;
