import classicEngine from '../api/classicEngine.ts';
import ExtensionLanguage from '../extapi/env/Language.ts';
import ExtensionTemplate from '../extapi/env/Template.ts';
import installModuleLoader from '../moduleloader/installModuleLoader.ts';
import ModuleContext from '../moduleloader/ModuleContext.ts';
import startOtherEngine from '../startEngine.ts';
import core from './api/core.ts';
import serialization from './api/serialization.ts';
import chartTypes from './manifests/Viz.ts';
import modules from './modules/Manifest.ts';
import publishInterface from './publishInterface.ts';
import registrationQueue from './registrationQueue.ts';
import sharedModules from './sharedModules.ts';
import startBundles from './startBundles.ts';

let isStarted = false;

/** Makes the classic engine ready for use, beside the other one. Only the first call does anything. */
function startEngine(): void {
  if (isStarted) {
    return;
  }
  isStarted = true;

  startOtherEngine();
  publishInterface();
  shareModules();
  registrationQueue.open({
    viz: chartTypes,
    module: modules,
    template: ExtensionTemplate,
    language: ExtensionLanguage,
  });
  startBundles();
  classicEngine.start({ ...core, ...serialization });
}

/** The context "classic" of the charts' module loader finds the engine's own modules by itself. */
function shareModules(): void {
  const { s } = installModuleLoader().require.config({ context: ModuleContext.CLASSIC });
  const context = s.contexts[ModuleContext.CLASSIC];

  if (context instanceof ModuleContext) {
    for (const [id, module] of Object.entries(sharedModules)) {
      context.modules.set(id, module);
    }
  }
}

export default startEngine;
