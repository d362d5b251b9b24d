import type DIKernel from '../kernel/DIKernel.ts';
import type { ContextRequire, DeclaredBundle, RequireSettings } from '../types.ts';
import Activation from './Activation.ts';
import type { LoaderConfiguration } from './BundleContexts.ts';
import BundleContexts from './BundleContexts.ts';
import bundlePaths from './bundlePaths.ts';
import interceptRequests from './interceptRequests.ts';
import ServiceMetadataPlugin from './ServiceMetadataPlugin.ts';
import ServicePlugin from './ServicePlugin.ts';

/** The service "bundleLoader.getHelpers". */
export interface BundleHelpers {
  getBundleUrl(bundleId: string): string;
  getBundleId(url: string): string | undefined;
  /** Nothing for a bundle that is not loaded. */
  getBundlePromise(bundleId: string): Promise<DeclaredBundle | undefined>;
  getRequireContext(bundleId: string): ContextRequire | undefined;
  extendRequireConfig(settings: RequireSettings): RequireSettings;
  startsWith(text: string, prefix: string): boolean;
  endsWith(text: string, suffix: string): boolean;
  stripLeading(text: string, prefix: string): string;
  stripTrailing(text: string, suffix: string): string;
}

/**
 * Loads bundles by id, with those that they name, and hands their components to the kernel. It is
 * reached through the kernel's services "bundleLoader.…" and the functions of `kaw.bi.framework`.
 */
export class BundleLoader {
  private readonly _kernel: DIKernel;
  private readonly _contexts: BundleContexts;
  private readonly _bundles = new Map<string, Promise<DeclaredBundle | undefined>>();
  private readonly _modulePaths = new Map<string, string>();
  private _stopIntercepting?: () => void;

  private constructor(kernel: DIKernel, configuration: LoaderConfiguration) {
    const contexts = new BundleContexts(kernel, configuration);

    this._kernel = kernel;
    this._contexts = contexts;
    installEntryPoints(kernel);
    if (configuration.enableXHRInterceptor) {
      this._stopIntercepting = interceptRequests(
        (url) => contexts.carriedResource(url),
        (text) => contexts.log(text),
      );
    }
  }

  static init(kernel: DIKernel, configuration: LoaderConfiguration): void {
    const loader = new BundleLoader(kernel, configuration);
    const services = {
      loadBundles: loader.loadBundles.bind(loader),
      getMetadata: { id: loader._contexts.loaderId, repoPath: loader._contexts.repository },
      getHelpers: loader._helpers(),
      uninstallInterceptor: loader.uninstallInterceptor.bind(loader),
    };

    for (const [name, instance] of Object.entries(services)) {
      kernel.register({ id: `bundleLoader.${name}`, provide: `bundleLoader.${name}`, instance });
    }
  }

  /** A bundle whose declaration cannot be loaded is skipped; any other failure ends the load. */
  loadBundles(ids: readonly string[], done?: () => void, failed?: (reason: unknown) => void): void {
    const activation = new Activation(this._kernel, this._contexts);

    Promise.all(ids.map((id) => this._contexts.create(id)))
      .then(() => Promise.all(ids.map((id) => this._load(id, activation))))
      .then(() => activation.activateAll())
      .then(() => done?.())
      .catch(failed)
      .catch((error) =>
        setTimeout(() => {
          throw error;
        }),
      );
  }

  uninstallInterceptor(): void {
    this._stopIntercepting?.();
    this._stopIntercepting = undefined;
  }

  private _load(id: string, activation: Activation): Promise<unknown> {
    const known = this._bundles.get(id);
    this._contexts.log(`${known ? 'Shortcut loading' : 'Loading'}: ${id}`);
    const loaded = known ?? this._loadAnew(id, activation);

    this._bundles.set(id, loaded);
    return loaded;
  }

  private async _loadAnew(id: string, activation: Activation): Promise<DeclaredBundle | undefined> {
    const bundle = await this._resolve(id);
    if (!bundle) {
      return undefined;
    }
    if (bundle.hostBundle && bundle.loadAfter?.includes(bundle.hostBundle)) {
      await this._contexts.create(bundle.hostBundle);
    }
    if (bundle.hostBundle && !this._contexts.requireOf(bundle.hostBundle)) {
      throw `Bundle '${id}' specified an invalid hostBundle of '${bundle.hostBundle}'`;
    }
    if (bundle.imports) {
      this._contexts.mapImports(id, bundle.imports);
    }

    const dependents = this._loadDependents(bundle, activation);
    if (bundle.hostBundle) {
      // a host may name its guest among its own dependents, so the guest cannot wait for it
      dependents.catch(() => this._contexts.log(`Failed to load the dependents of '${id}'`));
      this._contexts.moveToHost(id, bundle.hostBundle);
      this._parse((await this._resolve(id)) ?? bundle, activation);
    } else {
      await dependents;
      this._parse(bundle, activation);
    }
    return bundle;
  }

  private async _resolve(id: string): Promise<DeclaredBundle | undefined> {
    const [bundle] = await this._contexts
      .modules(id, [bundlePaths.declarationOf(id)])
      .catch(() => []);

    if (!bundle) {
      this._contexts.log(`Failed to load bundle with id: ${id}`);
    }
    return bundle as DeclaredBundle | undefined;
  }

  private _loadDependents(bundle: DeclaredBundle, activation: Activation): Promise<unknown> {
    const { id, loadAfter = [], hostBundle } = bundle;
    const loads = loadAfter.map(async (dependent) => {
      this._contexts.log(`Loading dep '${dependent}' for '${id}'`);
      if (!this._contexts.requireOf(dependent)) {
        await this._contexts.create(dependent);
      }
      return this._load(dependent, activation);
    });

    if (hostBundle) {
      this._contexts.log(`Loading host bundle '${hostBundle}' for '${id}'`);
      loads.push(this._load(hostBundle, activation));
    }
    return Promise.all(loads);
  }

  /** A component that names no dependencies has the bundle's and the services declared before it. */
  private _parse(bundle: DeclaredBundle, activation: Activation): void {
    const bundleUrl = this._contexts.addressOf(bundle.id);
    const framework = { bundleId: bundle.id, bundleUrl, bundleVersion: bundle.version };
    const available = [...(bundle.dependencies ?? [])];

    this._registerModulePaths(bundle, bundleUrl);
    for (const component of bundle.components ?? []) {
      component.framework = framework;
      component.bundleId = bundle.id;
      component.dependencies = component.includedDependencies ?? [...available];
      component.id ||= `${bundle.id}.${component.provide}`;
      available.push(component.provide);
      activation.add(component);
    }
    if (typeof bundle.onLoaded === 'function') {
      bundle.onLoaded.call(this);
    }
  }

  /** Tells the runtime's own module loader where the bundle's modules are. */
  private _registerModulePaths({ id, zt5 }: DeclaredBundle, bundleUrl: string): void {
    const register = kaw.ui.require('kaw/base/legacyGlobals')?.registerModulePath;
    if (!register) {
      return;
    }
    const mapped = Object.entries(zt5?.moduleMapping ?? {});

    for (const [name, url] of [
      [id, bundleUrl],
      ...mapped.map(([module, path]) => [module, `${bundleUrl}/${path}`]),
    ]) {
      const former = this._modulePaths.get(name);
      if (former) {
        this._contexts.log(
          `Warning: ZT5 module '${name}' bound to path '${former}' ` +
            `is being replaced by '${url}' by bundle '${id}'`,
        );
      }
      register(name, url);
      this._modulePaths.set(name, url);
    }
  }

  private _helpers(): BundleHelpers {
    const contexts = this._contexts;

    return {
      getBundleUrl: (bundleId) => contexts.addressOf(bundleId),
      getBundleId: (url) => contexts.bundleAt(url),
      getBundlePromise: async (bundleId) => this._bundles.get(bundleId),
      getRequireContext: (bundleId) => contexts.requireOf(bundleId),
      extendRequireConfig: (settings) => contexts.extendSettings(settings),
      startsWith: (text, prefix) => text.startsWith(prefix),
      endsWith: (text, suffix) => text.endsWith(suffix),
      stripLeading: (text, prefix) => (text.startsWith(prefix) ? text.slice(prefix.length) : text),
      stripTrailing: (text, suffix) =>
        text.endsWith(suffix) ? text.slice(0, text.length - suffix.length) : text,
    };
  }
}

/** The first bundle loader of the process provides them. */
function installEntryPoints(kernel: DIKernel): void {
  const services = new ServicePlugin(kernel);
  const metadata = new ServiceMetadataPlugin(kernel);
  const framework = ((kaw.bi ??= {}).framework ??= {});

  framework.contexts ??= {};
  // callers that belong to no bundle give the service alone
  framework.getService ??= (bundle: string, service = bundle) =>
    services.getServiceForBundle(bundle, service);
  framework.getServiceMetadata ??= (service: string) => metadata.getServiceMetadata(service);
  framework.declareBundle ??= (bundle: DeclaredBundle) => bundle;
  ((framework.capabilities ??= {}).bundleLoading ??= {}).hostBundle = true;
}

export default BundleLoader;
