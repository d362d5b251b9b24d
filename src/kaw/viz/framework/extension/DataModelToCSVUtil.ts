/*
 * Turns either kind of dataset into an array of records keyed by field name, each with a context
 * function, and hangs functions for the field names on the array as its meta. A flat table already
 * has such records and only gains the contexts, while a crosstable is unrolled cell by cell. An
 * optional mapper then replaces each row, and an optional callback receives the result.
 */
import type { ChartBinding } from '../binding/types.ts';
import type { ChartDataset, CrosstableValue } from '../chartmodel/datasetTypes.ts';
import LangManager from '../common/lang/LangManager.ts';
import Logger from '../common/log/Logger.ts';
import ContextUtils from '../common/util/ContextUtils.ts';

/** Without an argument all names, with one those of that set, with two the one at that place. */
type Names = (set?: number, index?: number) => string[] | string | undefined;

export interface CSVMeta {
  dimensions: Names;
  measures: Names;
}

export interface CSVRow {
  /** What identifies the row's data point of a measure. */
  context(measure: string): { ctx: unknown[] };
  [field: string]: unknown;
}

export type CSVModel<Row = CSVRow> = Row[] & { meta?: CSVMeta };

type Bindings = readonly ChartBinding[] | null | undefined;
type RowMapper<Row> = (row: CSVRow, meta: CSVMeta | undefined) => Row;
type Dataset = ChartDataset | null | undefined;

/**
 * A dataset as one list of records, for extension charts that ask for "csv". Answers the model, or what
 * the callback makes of it; nothing when the dataset has no type or cannot be read.
 */
function DataModelToCSVUtil(dataset: Dataset, bindings?: Bindings): CSVModel | undefined;
function DataModelToCSVUtil<Result>(
  dataset: Dataset,
  bindings: Bindings,
  callback: (model: CSVModel) => Result,
): Result | undefined;
function DataModelToCSVUtil<Row, Result = CSVModel<Row>>(
  dataset: Dataset,
  bindings: Bindings,
  mapRow: RowMapper<Row> | undefined,
  callback: ((model: CSVModel<Row>) => Result) | undefined,
): Result | undefined;
function DataModelToCSVUtil(
  dataset: Dataset,
  bindings?: Bindings,
  ...functions: unknown[]
): unknown {
  // Counted from the end, a single function is the callback and leaves the mapper undefined; of
  // two, the first is the mapper.
  const mapRow = functions.at(-2) as RowMapper<unknown> | undefined;
  const callback = functions.at(-1) as ((model: CSVModel<unknown>) => unknown) | undefined;
  let model: CSVModel<unknown>;

  if (!dataset?.type) {
    return undefined;
  }
  // Reading and mapping are guarded, so an error in either is logged and answers undefined. The
  // callback runs outside, and its errors reach the caller.
  try {
    const isFlat = dataset.type === 'kaw.viz.api.data.FlatTableDataset';
    const rows = isFlat ? fromFlatTable(dataset, bindings) : fromCrosstable(dataset, bindings);
    // Mapping yields a new array without the meta, which is therefore attached again.
    model = mapRow
      ? Object.assign(
          rows.map((row) => mapRow(row, rows.meta)),
          { meta: rows.meta },
        )
      : rows;
  } catch {
    Logger.error(LangManager.get('IDS_ERROR_WRONG_TYPE'));
    return undefined;
  }
  return callback ? callback(model) : model;
}

/** The rows are the dataset's own records. */
function fromFlatTable(dataset: ChartDataset, bindings: Bindings): CSVModel {
  const table = dataset._FlatTableD!;
  const contexts = ContextUtils.flatTableContext(dataset, bindings, true);
  const rows: Record<string, unknown>[] = table.getTable();
  const oneSet =
    (names: string[]): Names =>
    (_set, index) =>
      index === undefined ? names : names[index];

  for (const [index, row] of rows.entries()) {
    // Contexts and rows are matched by position. Each context gives up its _mea, which becomes the
    // key for the look-up. The function is stored on the record itself and replaces a field called
    // "context".
    row.context = lookUp(contexts[index].map(({ _mea, ...context }) => [_mea, context]));
  }
  return Object.assign(rows as CSVRow[], {
    meta: { dimensions: oneSet(table.getDimensions()), measures: oneSet(table.getMeasures()) },
  });
}

/** One row for each cell, with the measures of the groups on the value axis. */
function fromCrosstable(dataset: ChartDataset, bindings: Bindings): CSVModel {
  const { analysisAxis: axes = [], measureValuesGroup = [] }: CrosstableValue =
    dataset._CrosstableD!.data() ?? {};
  const bound = bindings?.flatMap(({ feed, source }) => (feed === 'valueAxis' ? source : []));
  // Bound items count groups from 1, so an item with index 2 keeps the group at position 1.
  // Without bindings every group stays; with bindings but none for the value axis, none does. Each
  // group keeps its original position for the contexts.
  const groups = [...measureValuesGroup.entries()].filter(
    ([mg]) =>
      bound?.some((item) => typeof item === 'object' && 'index' in item && item.index === mg + 1) ??
      true,
  );
  const measures = groups.flatMap(([mg, { data }]) =>
    data.map(({ name, values }, mi) => ({ name, values, mg, mi })),
  );
  if (measures.length === 0) {
    // This empty model has no meta, so readers must allow for its absence.
    return [];
  }

  // The first measure sets the shape: 2 outer lists of 3 cells give 6 rows, the last with dii_a2 =
  // 1 and dii_a1 = 2. An axis with index 2 takes its value by the outer position, any other by the
  // inner one. Where names collide, the later entry wins: a measure over a dimension, and the
  // context over both.
  const rows = measures[0].values.flatMap((cells, dii_a2) =>
    cells.map((_cell, dii_a1) => ({
      ...Object.fromEntries([
        ...axes.flatMap(({ index, data }) =>
          data.map(({ name, values }) => [name, values[index === 2 ? dii_a2 : dii_a1]]),
        ),
        ...measures.map(({ name, values }) => [name, values[dii_a2][dii_a1]]),
      ]),
      context: lookUp(measures.map(({ name, mg, mi }) => [name, { mg, mi, dii_a1, dii_a2 }])),
    })),
  );
  const meta = {
    dimensions: namesOf(axes, 'IDS_ERROR_DIMENSION_NOT_FOUND'),
    measures: namesOf(
      groups.map(([, group]) => group),
      'IDS_ERROR_NOT_FIND_MEASURE_GROUP',
    ),
  };
  return Object.assign(rows, { meta });
}

function lookUp(contexts: [measure: unknown, context: unknown][]): CSVRow['context'] {
  // The answer is a list even for an unknown measure, when it is empty. Measures that share a name
  // all contribute their contexts.
  return (measure) => ({
    ctx: contexts.filter(([id]) => id === measure).map(([, context]) => context),
  });
}

function namesOf(
  entries: readonly { data: readonly { name: string }[] }[],
  errorKey: string,
): Names {
  const sets = entries.map(({ data }) => data.map(({ name }) => name));

  // Sets are numbered among the given entries, so after filtering, set 0 is the first group kept.
  // A missing set is logged only when it is asked for as a whole; with an index the answer is just
  // undefined.
  return (set, index) => {
    if (set === undefined) {
      return sets.flat();
    }
    if (index === undefined && !sets[set]) {
      Logger.error(LangManager.getLogMessage(errorKey, set, 'valueAxis'));
    }
    return index === undefined ? sets[set] : sets[set]?.[index];
  };
}

export default DataModelToCSVUtil;
