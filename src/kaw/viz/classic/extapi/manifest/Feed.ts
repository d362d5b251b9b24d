/*
 * Forwards to the engine's registry of feed sets, which takes several sets in one call;
 * unregistering with an id that is no string ends in warnOfMisuse.
 */
import warnOfMisuse from '../../../api/warnOfMisuse.ts';
import feedSets from '../../feeds/Manifest.ts';
import type { FeedsManifest } from '../../manifests/types.ts';

/** `kaw.viz.extapi.manifest.Feed`: sets of feeds from outside. */
const Feed = {
  register: (...sets: FeedsManifest[]): object => feedSets.register(...sets),

  unregister(id: string): FeedsManifest | undefined {
    return typeof id === 'string' ? feedSets.unregister(id) : warnOfMisuse();
  },
};

export default Feed;
