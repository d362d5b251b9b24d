/*
 * Waits for the other bundle, checks the path against its exports and has that bundle's own
 * require context load the module, with failures passed to `done.error`.
 */
import type { LoadCallback } from '../types.ts';
import type { BundleHelpers } from './BundleLoader.ts';
import KernelPlugin from './KernelPlugin.ts';

/** The plug-in "import": "import!bundle:path" is a module that another bundle exports. */
export class ImportPlugin extends KernelPlugin {
  load(name: string, _parent: unknown, done: LoadCallback): void {
    KernelPlugin.log(this._kernel, `ImportPlugin is loading '${name}'`);
    // `load` returns nothing to wait on, so what `_import` throws reaches the requester only
    // through here.
    this._import(name, done).catch((error) => done.error(error));
  }

  private async _import(name: string, done: LoadCallback): Promise<void> {
    const helpers = this._kernel.getInstance<BundleHelpers>('bundleLoader.getHelpers')!;
    const [bundleId, given = ''] = name.split(':');
    const path = helpers.stripLeading(given, '/');
    const bundle = await helpers.getBundlePromise(bundleId);

    if (!bundle) {
      throw new Error(`Error importing ${path} from non-existent bundle ${bundleId}`);
    }
    // Exports are prefixes: "charts/" admits "charts/Bar". A bundle that declares none refuses
    // every path.
    if (!bundle.exports?.some((prefix) => path.startsWith(prefix))) {
      throw new Error(`Attempting to import ${path} which is not exported by ${bundleId}`);
    }
    // The context answers through callbacks, outside the promise, so it needs `done.error` itself.
    helpers.getRequireContext(bundleId)!([path], done, done.error);
  }
}

export default ImportPlugin;
