import type { AnalysisAxisData, LabelColumn, SelectionPath } from '../../data/types.ts';
import readColors from '../legend/readColors.ts';

/** What an axis shows: one label for each category or series, whatever dimensions these have. */
export interface DimensionRecord {
  key: string;
  values: LabelColumn[];
}

const KEY = 'kaw.viz.modules.column3d.dimension';

/** Members of several dimensions are written as one label: "Germany / 2020". */
function dimensionRecord(axis: AnalysisAxisData | null): DimensionRecord {
  const columns = axis?.values ?? [];
  const { title, labels } = readColors(columns, []);
  const isNames = columns.length > 0 && columns.every(({ type }) => type === 'MND');

  return {
    key: KEY,
    values: [
      {
        col: { val: title },
        ...(isNames && { type: 'MND' }),
        rows: labels.map(({ val, ctx }) => ({
          val: val ?? null,
          ctx: { path: { ...(ctx.path as SelectionPath) } },
        })),
      },
    ],
  };
}

export default dimensionRecord;
