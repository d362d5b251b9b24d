/*
 * Spreads the rows of a flat table over the matrices of a cross table. checkFeeding comes first
 * and sorts the fed fields into axes and measure groups. With an axis, groupMembers gives each row
 * a position on both axes, and the measures are written into matrices by those positions; without
 * one, they become plain lists.
 */
import type {
  Cell,
  CrosstableValue,
  LabelSet,
  MeasureSet,
} from '../../../framework/chartmodel/datasetTypes.ts';
import type { CrosstableFeedDefinition } from '../../../framework/chartmodel/feed/Feed.ts';
import type FlatTableDataset from '../FlatTableDataset.ts';
import groupMembers from './groupMembers.ts';
import checkFeeding, { type CrosstableFeeding, type FlatFeeding } from './TF2CTFConvertUtil.ts';

export interface ConvertedData {
  binding: CrosstableFeeding['ctBinding'];
  crosstableDataset: CrosstableValue;
}

/** The first two dimension feeds become the axes. Undefined when the feeding names no fields. */
function toCrosstable(
  table: FlatTableDataset,
  definitions: readonly CrosstableFeedDefinition[],
  feeding: FlatFeeding,
): ConvertedData | undefined {
  const checked = checkFeeding(table.fields, definitions, feeding);
  const { ctBinding: binding, analysisAxis: axes, measureValuesGroup: groups } = checked;

  if (axes.length + groups.length === 0) {
    return undefined;
  }
  const crosstableDataset =
    axes.length > 0 ? fromRows(table, axes.slice(0, 2), groups) : fromMeasures(table, groups);
  return { binding, crosstableDataset };
}

/** Without dimensions, each measure keeps the values of all rows. */
function fromMeasures(table: FlatTableDataset, groups: readonly string[][]): CrosstableValue {
  return {
    measureValuesGroup: numbered(groups, (name): MeasureSet => {
      const column = table.columnOf(name);
      return { type: 'measure', name, values: [table._data.map((row) => row[column])] };
    }),
  };
}

/** The values of rows that share their members on both axes are added up. */
function fromRows(
  table: FlatTableDataset,
  axes: readonly string[][],
  groups: readonly string[][],
): CrosstableValue {
  // A missing second axis has no names, so all rows fall into its single member and each matrix
  // gets one line.
  const [first, second] = [axes[0], axes[1] ?? []].map((names) => {
    const columns = names.map((name) => table.columnOf(name));
    return groupMembers(table._data.map((row) => columns.map((column) => toKey(row[column]))));
  });
  const members = [first, second];

  const labelsOf = (name: string, axis: number): LabelSet => {
    const column = table.columnOf(name);
    // The label is read from the table again and not from the key, so a number stays a number.
    const values = members[axis].firstRows.map((row) => table._data[row][column] ?? null);
    return { type: 'Dimension', name, values };
  };
  const valuesOf = (name: string): MeasureSet => {
    const column = table.columnOf(name);
    // The outer array follows the second axis and the inner one the first; null stays where no row
    // has that pair. Rows (A, X, 1), (B, X, 2), (A, Y, 3) and (A, X, 4) give [[5, 2], [3, null]].
    const values = second.firstRows.map((): Cell[] => Array(first.firstRows.length).fill(null));

    for (const [row, cells] of table._data.entries()) {
      const target = values[second.positions[row]];
      target[first.positions[row]] = add(target[first.positions[row]], cells[column]);
    }
    return { type: 'Measure', name, values };
  };

  return {
    analysisAxis: numbered(axes, labelsOf),
    measureValuesGroup: numbered(groups, valuesOf),
  };
}

function numbered<Set>(lists: readonly string[][], toSet: (name: string, list: number) => Set) {
  // Counts from 1, as the indexes in the bindings do.
  return lists.map((names, list) => ({
    index: list + 1,
    data: names.map((name) => toSet(name, list)),
  }));
}

/** A number and its text are the same member. */
function toKey(label: Cell): unknown {
  return typeof label === 'number' ? String(label) : label;
}

/**
 * Until the cell holds a number, the new value replaces it; after that, text that is no number
 * counts as 0, so 3, "4" and "x" give 7.
 */
function add(sum: Cell, value: Cell): Cell {
  return typeof sum === 'number' ? sum + (Number(value) || 0) : value;
}

export default toCrosstable;
