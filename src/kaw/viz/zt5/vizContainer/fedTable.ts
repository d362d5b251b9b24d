import type { Context } from '../../../ui/model/Context.ts';
import groupBy from '../../framework/common/util/groupBy.ts';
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
  /** Some of the rows. The others' members keep their places, and with these all have their colours. */
  rows?: readonly Context[];
}

/**
 * Has only the columns that are fed, in the order in which they are, and adds up what the others would tell
 * apart. In a cross table each column stands wherever its feeds want it.
 */
function fedTable(form: 'flat' | 'cross', { type, data, feeds, rows }: Fed) {
  const definitions = FeedHelper.getFeedDefsMap(type);
  const fed = feeds.flatMap((feed) => {
    const { aaIndex, mgIndex }: FeedPlace = definitions?.get(feed.getUid() ?? '') ?? {};
    const place = aaIndex ?? mgIndex ?? 1;
    return (feed.getValues() ?? []).map((value) => ({ name: nameOf(value), place }));
  });
  const [dimensions, measures] = [
    fedColumns(data.getDimensions(), fed),
    fedColumns(data.getMeasures(), fed),
  ];
  const allRows = (data._getDataContexts() ?? []).filter(Boolean);
  return buildTables[form]({
    dataContexts: [...(rows ?? allRows)],
    allRows,
    dimensions: dimensions.all,
    measures: measures.all,
    layout: { axes: dimensions.byPlace, groups: measures.byPlace },
    addsUp: true,
  }).dataset;
}

export default fedTable;

function nameOf(value: string | { getUid(): string }): string {
  return typeof value === 'string' ? value : value.getUid();
}

/** Each column once, altogether and in each place. */
function fedColumns<Column extends ColumnDefinition>(
  columns: readonly Column[],
  fed: readonly { name: string; place: number }[],
) {
  const found = fed.flatMap(({ name, place }) => {
    const column = columns.find((one) => one.getName() === name);
    return column ? [{ column, place }] : [];
  });
  const distinct = (entries: typeof found) => [...new Set(entries.map(({ column }) => column))];
  const places = groupBy(found, ({ place }) => place);
  return {
    all: distinct(found),
    byPlace: new Map(Array.from(places, ([place, entries]) => [place, distinct(entries)])),
  };
}
