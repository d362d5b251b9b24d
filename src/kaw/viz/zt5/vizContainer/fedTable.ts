import type { Context } from '../../../ui/model/Context.ts';
import FeedHelper from '../controls/common/feeds/FeedHelper.ts';
import type { FeedItem } from '../controls/common/feeds/FeedItem.ts';
import buildTables from '../data/buildTables.ts';
import type { ColumnDefinition } from '../data/ColumnDefinition.ts';
import type { FlattenedDataset } from '../data/FlattenedDataset.ts';

/** Where the fields of a feed stand in a cross table. */
interface FeedPlace {
  aaIndex?: number;
  mgIndex?: number;
}

/** What a user feeds of some data: to which chart type, and from which rows. */
export interface Fed {
  type: string;
  data: FlattenedDataset;
  feeds: readonly FeedItem[];
  rows?: readonly Context[];
}

/**
 * Has only the columns that are fed, and adds up what the others would tell apart. In a cross table each
 * column stands wherever its feeds want it.
 */
function fedTable(form: 'flat' | 'cross', { type, data, feeds, rows }: Fed) {
  const definitions = FeedHelper.getFeedDefsMap(type);
  const places = new Map<string, number[]>();
  for (const feed of feeds) {
    const { aaIndex, mgIndex }: FeedPlace = definitions?.get(feed.getUid() ?? '') ?? {};
    for (const value of feed.getValues() ?? []) {
      places.set(nameOf(value), [...(places.get(nameOf(value)) ?? []), aaIndex ?? mgIndex ?? 1]);
    }
  }
  const placesOf = (column: ColumnDefinition) => places.get(column.getName() ?? '') ?? [];
  const isFed = (column: ColumnDefinition) => placesOf(column).length > 0;
  return buildTables[form]({
    dataContexts: [...(rows ?? data._getDataContexts() ?? [])].filter(Boolean),
    dimensions: data.getDimensions().filter(isFed),
    measures: data.getMeasures().filter(isFed),
    placesOf,
    addsUp: true,
  }).dataset;
}

export default fedTable;

function nameOf(value: string | { getUid(): string }): string {
  return typeof value === 'string' ? value : value.getUid();
}
