import type FlatTableDataset from '../api/data/FlatTableDataset.ts';
import type { ChartFeedDefinition } from '../manifests/types.ts';
import type { FlatFeeding } from './utils/TF2CTFConvertUtil.ts';
import checkFeeding from './utils/TF2CTFConvertUtil.ts';

const NAMES = 'measureNamesDimension';

/** The feeding of charts that read flat tables as they are. */
const flatFeeding = {
  /** Whether several measures are fed, and nothing tells them apart. */
  checkNeedAutoMNDFeed(
    feeds: readonly ChartFeedDefinition[],
    feeding?: FlatFeeding | null,
  ): boolean {
    const fed = Object.entries(feeding ?? {});
    const isMeasure = (id: string) => feeds.find((feed) => feed.id === id)?.type === 'Measure';
    const hasNames = fed.some(([, fields]) => fields.includes(NAMES));

    return (
      !hasNames &&
      fed.some(([id, { length }]) => isMeasure(id) && length > 1) &&
      takersOf(feeds).length > 0
    );
  },

  /** Gives the measures' names to the last feed that takes them, of those without fields if there are any. */
  autoMNDFeed(feeding: FlatFeeding, feeds: readonly ChartFeedDefinition[]): FlatFeeding {
    const takers = takersOf(feeds);
    const { id } = takers.find((feed) => !feeding[feed.id]?.length) ?? takers[0];
    return { ...feeding, [id]: [...(feeding[id] ?? []), NAMES] };
  },

  /** Refuses what the feeds do not take. */
  checkFlatTableFeedingAcceptable(
    dataset: FlatTableDataset,
    feeding: FlatFeeding | null | undefined,
    feeds: readonly ChartFeedDefinition[],
  ): void {
    checkFeeding(dataset._FlatTableD.fields, feeds, feeding ?? {});
  },
};

function takersOf(feeds: readonly ChartFeedDefinition[]): ChartFeedDefinition[] {
  return feeds
    .filter(({ type, acceptMND = -1 }) => type === 'Dimension' && acceptMND >= 0)
    .sort((a, b) => b.acceptMND! - a.acceptMND!);
}

export default flatFeeding;
