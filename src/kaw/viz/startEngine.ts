import isPlainObject from '../base/util/isPlainObject.ts';
import ObjectPath from '../base/util/ObjectPath.ts';
import startBundleFramework from '../bi/framework/startBundleFramework.ts';
import installGlobalization from '../common/globalization/installGlobalization.ts';
import bridgeTemplateListeners from './api/env/bridgeTemplateListeners.ts';
import installCharts from './chart/installCharts.ts';
import installModuleLoader from './moduleloader/installModuleLoader.ts';
import publish from './moduleloader/publish.ts';
import publicInterface from './publicInterface.ts';

let isStarted = false;

/** Makes the chart engine ready for use. Only the first call does anything. */
function startEngine(): void {
  if (isStarted) {
    return;
  }
  isStarted = true;

  offerModuleLoader();
  installGlobalization();
  publishInterface();
  bridgeTemplateListeners();
  startBundleFramework({
    id: 'kaw.viz.core',
    version: 'buildnumreplace',
    components: [
      { id: 'kaw.viz.api', provide: 'kaw.viz.api', instance: kaw.viz.api },
      { id: 'kaw.viz.extapi', provide: 'kaw.viz.extapi', instance: kaw.viz.extapi },
    ],
  });
  installCharts();
}

/** The charts' own loader serves as the host's where the host has none. */
function offerModuleLoader(): void {
  const { require } = installModuleLoader();

  if (!globalThis.requirejs) {
    globalThis.requirejs = require;
    require.s.contexts._!.nextTick = (work) => void setTimeout(work);
  }
}

/**
 * Another engine adds to what stands under `kaw.viz` and overwrites members there, so records are
 * published as copies. `__kaw_v3` keeps this engine's own.
 */
function publishInterface(): void {
  const own = {};

  for (const [name, value] of Object.entries(publicInterface)) {
    publish(`kaw.viz.${name}`, isPlainObject(value) ? { ...value } : value);
    ObjectPath.set(name, value, own);
  }
  Object.assign(globalThis, { __kaw_v3: own });
  kaw.viz.extapi.env.Resource = kaw.viz.api.env.Resource;
}

export default startEngine;
