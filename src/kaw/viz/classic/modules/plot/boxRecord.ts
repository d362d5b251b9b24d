/*
 * Turns one box into the record that its details are shown from. Dimension entries come from the
 * category's row in each label column, then from the series member whose path matches the given
 * point; measure entries take one value per statistic. The context keeps just the measure part of
 * that point's path.
 */
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type { PlotPoint } from '../../data/handler/splitMeasureValuesGroups.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { LabelColumn, SelectionPath } from '../../data/types.ts';
import legendLabels from '../legend/legendLabels.ts';
import selectionUtil from '../util/selectionUtil.ts';
import type { BoxValues } from './boxStatistics.ts';

interface BoxOrigin {
  data: MultiAxesDataAdapter;
  categories: readonly LabelColumn[];
  category: number;
  /** Any point of the series. */
  point: PlotPoint;
}

/** What the details of a box say: its members, and each value that it shows. */
function boxRecord(values: BoxValues | undefined, origin: BoxOrigin) {
  const { data, categories, category, point } = origin;
  const { mg, mi } = point.ctx.path;
  // A path without `mi` falls back to the first measure of the group.
  const measure = data.getMeasureValuesGroupDataByIdx(0)?.values[mi ?? 0]?.col;
  const series = data.getAnalysisAxisDataByIdx(1)?.values ?? [];
  const isOfSeries = ({ ctx }: LabelColumn['rows'][number]) =>
    selectionUtil.ctxEqual(
      legendLabels.toLegendContextPath(ctx.path) as SelectionPath,
      point.ctx.path,
    );

  // A label column without rows, as `boxCategories` returns for a lone dimension, yields
  // undefined, and its entry is dropped.
  return {
    dimension: [
      ...categories.map(({ col, rows }) => ({ key: col.val, value: rows[category]?.val })),
      ...series
        .filter(({ type }) => type !== 'MND')
        .map(({ col, rows }) => ({ key: col.val, value: rows.find(isOfSeries)?.val })),
    ].filter(({ value }) => value !== undefined),
    measure: Object.entries(values ?? {}).map(([name, { val }]) => ({
      key: `${name} ${measure ?? LangManager.get('IDS_ISNOVALUE')}`,
      value: val,
    })),
    context: { type: 'Measure', path: { mg, mi } },
  };
}

export default boxRecord;
