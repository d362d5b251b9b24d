import startBundleFramework from '../../bi/framework/startBundleFramework.ts';
import installModuleLoader from '../moduleloader/installModuleLoader.ts';

/**
 * The last step of the engine's start: joins it to the kernel that all chart engines share, and lets
 * bundles from outside name it among their modules.
 */
function startBundles(): void {
  const { define } = installModuleLoader();

  startBundleFramework({ id: 'kaw.viz.aio', version: 'buildnumreplace', components: [] });
  define('kaw.viz.aio', {});
  define('kaw.viz.aio-bundleloader', null);
}

export default startBundles;
