import type { FieldDefinition } from '../../framework/chartmodel/datasetTypes.ts';
import type { DimensionValue, Tuple } from '../../framework/chartmodel/types.ts';
import FunctionUtils from '../../framework/common/util/FunctionUtils.ts';
import type BindingPass from './BindingPass.ts';
import type { DimensionEntry, IndexLevel } from './BindingPass.ts';
import Members from './Members.ts';
import TupleOrder from './TupleOrder.ts';

/** What a tuple has at one position: a field, or with no field the measure names. */
export interface TupleColumn {
  field: FieldDefinition | undefined;
  cells: readonly DimensionValue[];
}

/**
 * The distinct combinations of a dimension feed's members, in their order. Adds a level to the index of
 * the pass, which says for each row where it has landed. One walk over the rows, and one sort.
 */
function handleDimension(
  pass: BindingPass,
  feed: string,
  entries: readonly DimensionEntry[],
): Tuple[] {
  const { groupData, respectOrderInGroup, legendOrder } = pass.input.groupOption;
  const columns = entries.map((entry) => columnOf(pass, entry));
  const hasDomain = columns.some(({ field }) => field?.domain);
  const respectsOrder = (!groupData || respectOrderInGroup === true) && !hasDomain;
  const hasLegendOrder = Boolean(legendOrder) && (feed === 'color' || feed === 'shape');

  let tuples = tuplesOf(pass, columns, groupRows(columns, pass.parsedData.rowCount), respectsOrder);
  if (!respectsOrder) {
    tuples = TupleOrder.byDomain(tuples, columns);
  } else if (groupData) {
    tuples = TupleOrder.byGroup(tuples);
  }
  if (!hasLegendOrder) {
    tuples = TupleOrder.bySorters(tuples, columns);
  }
  if (feed === 'timeAxis' && pass.options.isTimeStacked) {
    tuples = TupleOrder.byTime(tuples);
  }

  const hasNames = columns.some(({ field }) => !field);
  pass.multiDimensionIndex.push(
    levelOf(tuples, pass.parsedData.rowCount, hasNames ? pass.measureNames.length : 1),
  );
  return tuples;
}

function columnOf({ parsedData, measureNames }: BindingPass, entry: DimensionEntry): TupleColumn {
  if (typeof entry !== 'string') {
    return { field: undefined, cells: measureNames };
  }
  const field = parsedData.field(entry);
  if (field?.semanticType !== 'Dimension') {
    FunctionUtils.error('semantic type not match');
  }
  return { field, cells: parsedData.column(entry) };
}

/** The rows of each combination of the fields, in the order of first appearance. */
function groupRows(columns: readonly TupleColumn[], rowCount: number): number[][] {
  // after each field, two rows have the same number exactly if they agree in all fields so far
  const groupOf = new Int32Array(rowCount);

  for (const { cells } of columns.filter(({ field }) => field)) {
    const members = new Members();
    const groups = new Map<number, number>();

    for (let row = 0; row < rowCount; row++) {
      const pair = groupOf[row] * rowCount + members.add(cells[row]);
      if (!groups.has(pair)) {
        groups.set(pair, groups.size);
      }
      groupOf[row] = groups.get(pair)!;
    }
  }

  const rows: number[][] = [];
  for (let row = 0; row < rowCount; row++) {
    (rows[groupOf[row]] ??= []).push(row);
  }
  return rows;
}

/** With the measure names, a tuple for each measure: side by side if they come last, else in blocks. */
function tuplesOf(
  pass: BindingPass,
  columns: readonly TupleColumn[],
  groups: number[][],
  respectsOrder: boolean,
): Tuple[] {
  const toTuple = (reference: number[], mndIndex: number | null) => {
    const tuple: Tuple = columns.map(({ field, cells }) => cells[field ? reference[0] : mndIndex!]);
    tuple.reference = reference;
    tuple.mndIndex = mndIndex;
    return tuple;
  };

  if (columns.every(({ field }) => field)) {
    return groups.map((rows) => toTuple(rows, null));
  }
  const measures = [...pass.measureNames.keys()];
  return respectsOrder && !columns.at(-1)!.field
    ? groups.flatMap((rows) => measures.map((measure) => toTuple(rows, measure)))
    : measures.flatMap((measure) => groups.map((rows) => toTuple(rows, measure)));
}

function levelOf(tuples: readonly Tuple[], rowCount: number, measureCount: number): IndexLevel {
  const width = Math.max(measureCount, 1);
  const positions = new Int32Array(rowCount * width).fill(-1);

  for (const [position, { reference, mndIndex }] of tuples.entries()) {
    for (const row of reference!) {
      positions[row * width + (mndIndex ?? 0)] = position;
    }
  }
  return { size: tuples.length, width, positions };
}

export default handleDimension;
