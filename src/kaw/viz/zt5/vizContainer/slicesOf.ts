/*
 * Splits the fed rows by the members of one dimension and builds a cross table from the rows of
 * each member, then reads from the finished tables how far their measures reach. The ranges come
 * last because they are taken from the added-up cells, not from single rows. Without that
 * dimension in the data there is no result.
 */
import type CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import type { SlicedData } from '../../controls/playcontrol/slicedData.ts';
import groupBy from '../../framework/common/util/groupBy.ts';
import rowReader from '../data/rowReader.ts';
import fedTable, { type Fed } from './fedTable.ts';

/** What a chart shows for each member of a dimension that it is played through. */
function slicesOf(fed: Fed, name: string): SlicedData | undefined {
  const dimension = fed.data.getDimensions().find((one) => one.getName() === name);
  if (!dimension) {
    return undefined;
  }
  const [readValue, readText] = [dimension._getAdapter(), rowReader(dimension, 'displayValue')];
  // Rows are told apart by display text, else by value, else by an empty string, so two values
  // with the same text share a slice.
  const members = groupBy((fed.data._getDataContexts() ?? []).filter(Boolean), (row) =>
    String(readText(row) ?? readValue(row) ?? ''),
  );
  const slices = Array.from(members, ([dimensionMember, rows]) => ({
    dimensionMember,
    data: fedTable('cross', { ...fed, rows }) as CrosstableDataset,
  }));
  return { slices, measuresInfo: rangesOf(slices.map(({ data }) => data)) };
}

export default slicesOf;

/** How far each measure reaches over all slices. */
function rangesOf(tables: readonly CrosstableDataset[]): SlicedData['measuresInfo'] {
  const ranges = new Map<string, [least: number, most: number]>();
  const columns = tables.flatMap((table) =>
    (table.data()?.measureValuesGroup ?? []).flatMap((group) => group.data),
  );
  for (const { name, values } of columns) {
    // Null cells go before the conversion: Number(null) is 0 and would stretch a range of 5 to 40
    // down to 0.
    for (const value of values
      .flat()
      .filter((cell) => cell !== null)
      .map(Number)) {
      const [least, most] = ranges.get(name) ?? [value, value];
      ranges.set(name, [Math.min(least, value), Math.max(most, value)]);
    }
  }
  return Array.from(ranges, ([name, range]) => ({ name, range }));
}
