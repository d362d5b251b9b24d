import bundlePaths from '../../bi/framework/BundleLoader/bundlePaths.ts';
import hostLoader from '../../bi/framework/hostLoader.ts';
import type { DeclaredBundle } from '../../bi/framework/types.ts';
import BaseCustomInteraction from '../framework/customization/BaseCustomInteraction.ts';
import BaseCustomization from '../framework/customization/BaseCustomization.ts';
import BaseCustomOverlay from '../framework/customization/BaseCustomOverlay.ts';
import BaseCustomRenderer from '../framework/customization/BaseCustomRenderer.ts';
import deriveClass from '../framework/customization/deriveClass.ts';
import BaseChart from '../framework/extension/BaseChart.ts';

/** `kaw.viz.extapi.core`: the bases from which extensions derive. */
const core = {
  BaseChart: { extend: () => BaseChart.extend() },
  BaseCustomization: { extend: () => deriveClass(BaseCustomization) },
  BaseCustomRenderer: { extend: () => deriveClass(BaseCustomRenderer, 'metadata') },
  BaseCustomOverlay: { extend: () => deriveClass(BaseCustomOverlay, 'metadata') },
  BaseCustomInteraction: {
    extend: () => deriveClass(BaseCustomInteraction, 'metadata', 'triggers'),
  },

  /**
   * Defines the bundle's declaration module, for the bundle loader to find. Under the public name the
   * engine's start puts the direct registration with the kernel in its place.
   */
  registerBundle<B extends DeclaredBundle>(bundle: B): B {
    hostLoader.define(bundlePaths.declarationOf(bundle.id), bundle);
    return bundle;
  },
};

export default core;
