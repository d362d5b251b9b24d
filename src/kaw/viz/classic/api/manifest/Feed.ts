import type { FeedSet } from '../../feeds/Manifest.ts';
import feedSets from '../../feeds/Manifest.ts';
import ManifestRegister from '../../manifests/util/ManifestRegister.ts';

/** `kaw.viz.api.manifest.Feed`: the sets of feeds. */
const Feed = {
  /** A list of the set, which is empty for an id that is not known. Without an id, all sets. */
  get(...ids: string[]): FeedSet[] {
    ManifestRegister.registerAll();
    return feedSets.getManifest(...ids);
  },
};

export default Feed;
