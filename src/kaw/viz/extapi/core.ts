import bundlePaths from '../../bi/framework/BundleLoader/bundlePaths.ts';
import hostLoader from '../../bi/framework/hostLoader.ts';
import type { DeclaredBundle } from '../../bi/framework/types.ts';
import BaseChart from '../framework/extension/BaseChart.ts';

/** `kaw.viz.extapi.core`: the bases from which extensions derive. */
const core = {
  BaseChart: { extend: () => BaseChart.extend() },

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
