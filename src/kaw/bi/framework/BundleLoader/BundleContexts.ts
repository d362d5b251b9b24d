import hostLoader from '../hostLoader.ts';
import type DIKernel from '../kernel/DIKernel.ts';
import type { ContextRequire, DeclaredBundle, RequireSettings } from '../types.ts';
import bundlePaths from './bundlePaths.ts';
import CssPlugin from './CssPlugin.ts';
import ImportPlugin from './ImportPlugin.ts';
import KernelPlugin from './KernelPlugin.ts';
import ServiceMetadataPlugin from './ServiceMetadataPlugin.ts';
import ServicePlugin from './ServicePlugin.ts';

export interface LoaderConfiguration {
  baseUrl?: string;
  /** The folder of the bundles; it lies under `baseUrl` unless it begins with "http". */
  repoPath?: string;
  /** Settings for the host's module loader; their `context` names the bundle loader. */
  requireConfig?: RequireSettings;
  /** Answers requests for the resources that bundles carry as modules. */
  enableXHRInterceptor?: boolean;
}

/** The module contexts of one bundle loader: one for each bundle, at the bundle's address. */
export class BundleContexts {
  readonly loaderId: string | number;
  readonly repository: string;
  private readonly _kernel: DIKernel;
  private readonly _configuration: LoaderConfiguration;
  private readonly _requires = new Map<string, ContextRequire>();
  private readonly _bundleAt = new Map<string, string>();

  constructor(kernel: DIKernel, configuration: LoaderConfiguration) {
    const { baseUrl, repoPath = '', requireConfig } = configuration;

    this._kernel = kernel;
    this._configuration = configuration;
    this.loaderId = requireConfig?.context || Date.now();
    this.repository = repoPath.startsWith('http') ? repoPath : bundlePaths.join(baseUrl, repoPath);

    const own = this._configure({ baseUrl });
    this._definePlugins();
    own([]);
  }

  /** The loader's settings for the host's module loader, with these laid over them. */
  extendSettings(settings: RequireSettings): RequireSettings {
    return { ...this._configuration.requireConfig, context: this.loaderId, ...settings };
  }

  addressOf(bundleId: string): string {
    return bundlePaths.addressOf(bundleId, this.repository);
  }

  /** The bundle inside which the address lies. */
  bundleAt(url: string): string | undefined {
    const addresses = [...this._bundleAt.keys()].filter((address) => url.startsWith(address));
    return this._bundleAt.get(addresses.sort((a, b) => b.length - a.length)[0]);
  }

  requireOf(bundleId: string): ContextRequire | undefined {
    return this._requires.get(bundleId);
  }

  async create(bundleId: string): Promise<void> {
    if (this._requires.has(bundleId)) {
      this.log(`Shortcut creating context: ${bundleId}`);
      return;
    }
    this.log(`Creating context: ${bundleId}`);
    const baseUrl = this.addressOf(bundleId);
    this._bundleAt.set(baseUrl, bundleId);
    const require = this._configure({ baseUrl, context: this._nameOf(bundleId) });
    this._definePlugins();

    try {
      await requireAll(require, []);
    } catch (error) {
      this.log(`Error creating context: ${bundleId}`);
      throw error;
    }
    this._requires.set(bundleId, require);
    this.log(`Context created: ${bundleId}`);
  }

  modules(bundleId: string, ids: readonly string[]): Promise<unknown[]> {
    return requireAll(this._requires.get(bundleId)!, ids);
  }

  /** Lets the bundle's local paths stand for what other bundles export. */
  mapImports(bundleId: string, imports: NonNullable<DeclaredBundle['imports']>): void {
    const targets = imports.map(({ localPath, bundle, remotePath = '' }) => [
      localPath,
      `import!${bundle}:${remotePath}`,
    ]);
    this._configure({ context: this._nameOf(bundleId), map: { '*': Object.fromEntries(targets) } });
  }

  moveToHost(bundleId: string, hostId: string): void {
    const settings = { context: this._nameOf(hostId), paths: bundlePaths.inHost(bundleId) };
    this._requires.set(bundleId, this._configure(settings));
  }

  /** The text that a bundle carries for the address, as the module "resource:" and the inner path. */
  carriedResource(url: string): string | undefined {
    const start = url.indexOf(this._configuration.baseUrl ?? '');
    const address = url.slice(start).split('?')[0];
    const bundleId = start < 0 ? undefined : this.bundleAt(address);
    const context = bundleId && hostLoader.require().s.contexts[this._nameOf(bundleId)];
    if (!context) {
      return undefined;
    }

    const id = `resource:${address.slice(this.addressOf(bundleId).length + 1)}`;
    let text: string | undefined;
    if (context.require.specified?.(id)) {
      hostLoader.withImmediateTicks(context, () =>
        context.require([id], (value: string) => (text = value)),
      );
    }
    return text || undefined;
  }

  log(text: string): void {
    KernelPlugin.log(this._kernel, text);
  }

  private _nameOf(bundleId: string): string {
    return `${this.loaderId}_${bundleId}`;
  }

  private _configure(settings: RequireSettings): ContextRequire {
    return hostLoader.require().config(this.extendSettings(settings));
  }

  /** A definition serves only the context that takes it first, so each new one gets its own. */
  private _definePlugins(): void {
    const lookUp = this._configuration.enableXHRInterceptor
      ? (url: string) => this.carriedResource(url)
      : undefined;

    hostLoader.define('service', new ServicePlugin(this._kernel));
    hostLoader.define('serviceMetadata', new ServiceMetadataPlugin(this._kernel));
    hostLoader.define('import', new ImportPlugin(this._kernel));
    hostLoader.define('css', new CssPlugin(lookUp, (text) => this.log(text)));
  }
}

function requireAll(require: ContextRequire, ids: readonly string[]): Promise<unknown[]> {
  return new Promise((resolve, reject) => {
    require(ids, (...values: unknown[]) => resolve(values), reject);
  });
}

export default BundleContexts;
