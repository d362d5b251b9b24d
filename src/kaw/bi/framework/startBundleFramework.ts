import ObjectPath from '../../base/util/ObjectPath.ts';
import CssPlugin from '../../viz/libs/CssPlugin.ts';
import BundleLoader from './BundleLoader/BundleLoader.ts';
import hostLoader from './hostLoader.ts';
import DIKernel from './kernel/DIKernel.ts';
import registerBundle from './registerBundle.ts';
import type { DeclaredBundle } from './types.ts';

/**
 * The last step of a chart engine's start: joins the engine's own bundle to the process's kernel. The
 * first engine to start makes the kernel and the bundle loader.
 */
function startBundleFramework(core: DeclaredBundle): void {
  const kernel = DIKernel.ofProcess();

  if (!kaw.bi?.framework?.getService) {
    BundleLoader.init(kernel, {});
  }
  for (const component of core.components ?? []) {
    component.instance ||= {};
    kernel.register(component);
  }
  ObjectPath.set('kaw.viz.extapi.core.registerBundle', registerBundle);
  hostLoader.define('css', new CssPlugin());
}

export default startBundleFramework;
