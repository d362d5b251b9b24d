import Log from '../../../base/Log.ts';
import type { Context } from '../../../ui/model/odata/v4/Context.ts';
import type { ColumnDefinition } from './ColumnDefinition.ts';
import type { MeasureDefinition } from './MeasureDefinition.ts';

/**
 * A V4 model reads just what somebody has asked for, and a dataset binds no property of its rows. So it asks for
 * what its columns show: at first with the template's context, which stands for all rows, and with the rows
 * themselves for a column that comes later. Answers nothing when all paths are `known`.
 */
function requestColumns(
  rows: Context[],
  columns: ColumnDefinition[],
  modelName: string | undefined,
  known: Set<string>,
): Promise<unknown> | undefined {
  const parts = columns
    .flatMap((column) => ['value', 'displayValue'].map((name) => column.getBindingInfo(name)))
    .flatMap((info) => info?.parts ?? [])
    .filter(({ model }) => (model ?? undefined) === modelName);
  const units = columns.map((column) => (column as Partial<MeasureDefinition>)._getUnitBinding?.());
  const paths = [...parts.map(({ path }) => path), ...units].filter(
    (path) => path !== undefined && !known.has(path),
  ) as string[];
  if (paths.length === 0 || rows.length === 0) {
    return undefined;
  }
  for (const path of paths) {
    known.add(path);
  }
  return Promise.all(rows.map((row) => row.requestProperty(paths))).catch((error) => {
    Log.error('Columns could not be read', error, 'kaw.viz.zt5.data.FlattenedDataset');
  });
}

export default requestColumns;
