import ManifestRegister from '../../manifests/util/ManifestRegister.ts';
import type { ChartType } from '../../manifests/Viz.ts';
import chartTypes from '../../manifests/Viz.ts';

/** What is bound to one feed of a chart. */
export interface FeedingItem {
  feedId: string;
  binding: readonly unknown[];
}

/** `kaw.viz.api.manifest.Viz`: the classic chart types. */
const Viz = {
  /** A list of the type, which is empty for an id that is not known. Without an id, all types. */
  get(...ids: string[]): ChartType[] {
    if (ids[0]) {
      ManifestRegister.registerViz(ids[0]);
    } else {
      ManifestRegister.registerAll();
    }
    return chartTypes.getManifest(...ids);
  },

  /**
   * Whether the feeding gives each feed of the type as many items as it takes. It has to name them all,
   * those that stay empty too.
   */
  feedAcceptable(id: string, feeding: readonly FeedingItem[]): boolean {
    const feeds = id ? Viz.get(id)[0]?.allFeeds?.(true) : undefined;

    if (!feeds || !Array.isArray(feeding) || feeding.length !== feeds.length) {
      return false;
    }
    const bindings = new Map(feeding.map((item) => [item?.feedId, item?.binding]));

    return (
      feeding.every((item) => Array.isArray(item?.binding)) &&
      feeds.every(({ id: feedId, min = 0, max = Number.POSITIVE_INFINITY }) => {
        const count = bindings.get(feedId)?.length;
        return count !== undefined && count >= min && count <= max;
      })
    );
  },
};

export default Viz;
