import type { FlatTableDataset } from '../../../../viz/framework/chartmodel/FlatTableDataset.ts';
import cardLog from '../../util/cardLog.ts';

/** These draw a point for each row. */
const SHOWS_ALL = /scatter|bubble/;

/** Of the rows that have all dimensions in common, a chart draws the first, and its reader can't know. */
function warnOfHiddenRows(chartType: string, table: FlatTableDataset | null | undefined): void {
  if (!table || SHOWS_ALL.test(chartType) || !cardLog.logsWarnings()) {
    return;
  }
  const columns = table.getDimensions().map((id) => table.columnOf(id));
  const places = table._data.map((row) => JSON.stringify(columns.map((column) => row[column])));
  const hidden = places.length - new Set(places).size;
  if (columns.length > 0 && hidden > 0) {
    cardLog.warning(
      `The chart does not show ${hidden} of ${places.length} rows: they have the same dimensions as others. Let the server add them up.`,
    );
  }
}

export default warnOfHiddenRows;
