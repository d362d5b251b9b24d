import CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import type FeedItem from '../common/feeds/FeedItem.ts';

/** What a chart shows for a member of the dimension that it is played through. */
export interface Slice {
  data: CrosstableDataset;
  dimensionMember: string;
}

export interface SlicedData {
  /** The ranges of the measures over all slices. */
  measuresInfo: { name: string; range: [least: number, most: number] }[];
  slices: Slice[];
}

/** A saved chart can hold anything. */
export interface SavedSlices {
  measuresInfo?: unknown;
  slices?: unknown;
}

type MeasureInfo = SlicedData['measuresInfo'][number];

const slicedData = {
  none: (): SlicedData => ({ measuresInfo: [], slices: [] }),

  fromJSON(saved?: SavedSlices | null): SlicedData {
    return {
      measuresInfo: listOf<MeasureInfo>(saved?.measuresInfo).filter((one): one is MeasureInfo =>
        Array.isArray(one?.range),
      ),
      slices: listOf<Slice>(saved?.slices).flatMap((slice) => {
        const data = CrosstableDataset.fromJSON(slice?.data);
        return slice && data ? { data, dimensionMember: slice.dimensionMember } : [];
      }),
    };
  },

  toJSON: ({ measuresInfo, slices }: SlicedData): object => ({
    measuresInfo,
    slices: slices.map(({ data, dimensionMember }) => ({ data: data.toJSON(), dimensionMember })),
  }),

  /** How far the measures of the feed reach over all slices. */
  rangeOf({ measuresInfo }: SlicedData, feed: FeedItem): [least: number, most: number] {
    const names = (feed.values() ?? []).map((value) => value.name());
    const ranges = measuresInfo.filter(({ name }) => names.includes(name));
    return ranges.length > 0
      ? [
          Math.min(...ranges.map(({ range: [least] }) => least)),
          Math.max(...ranges.map(({ range: [, most] }) => most)),
        ]
      : [0, 0];
  },
};

export default slicedData;

function listOf<Entry>(value: unknown): (Entry | null)[] {
  return Array.isArray(value) ? value : [];
}
