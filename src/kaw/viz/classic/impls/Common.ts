import type { ManifestBundle } from '../manifests/types.ts';

/** Joins bundles of manifests into one, in their order. */
function Common(...bundles: readonly Partial<ManifestBundle>[]): ManifestBundle {
  return {
    viz: bundles.flatMap(({ viz = [] }) => viz),
    module: bundles.flatMap(({ module = [] }) => module),
    feeds: bundles.flatMap(({ feeds = [] }) => feeds),
  };
}

export default Common;
