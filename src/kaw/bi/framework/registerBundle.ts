import DIKernel from './kernel/DIKernel.ts';
import type { DeclaredBundle } from './types.ts';

/** Hands the components of a bundle that is at hand to the process's kernel, and answers the bundle. */
function registerBundle<B extends DeclaredBundle>(bundle: B): B {
  for (const component of bundle.components ?? []) {
    component.framework ??= { bundleId: bundle.id, bundleVersion: bundle.version };
    DIKernel.ofProcess().register(component);
  }
  return bundle;
}

export default registerBundle;
