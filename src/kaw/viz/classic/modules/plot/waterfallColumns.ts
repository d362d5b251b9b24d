import type { PlotPoint, Series } from '../../data/handler/splitMeasureValuesGroups.ts';
import type { FeedValueCell, SelectionContext, SelectionPath } from '../../data/types.ts';
import NumberUtils from '../../util/NumberUtils.ts';

type Name = FeedValueCell['val'];

/** The part of a column that a series has. */
export interface WaterfallItem {
  /** Of the series. */
  index: number;
  val: number | null;
  /** Where it begins and ends on the value axis. */
  before: number;
  after: number;
  ctx: SelectionContext;
  info?: PlotPoint['info'];
  /** Of a total: what its values have in common. */
  totalOf?: SelectionPath;
  fillColor?: string;
}

export interface WaterfallColumn {
  /** Of its values. */
  total: number;
  /** The level of the value axis at which it stands. */
  start: number;
  items: WaterfallItem[];
}

/** A column with what it stands for: a category, the sum of a group of them, or that of all. */
export interface WaterfallStep {
  column: WaterfallColumn;
  category?: number;
  /** The member that the categories of the group share. */
  group?: Name;
}

/** Columns from one level to the next, and those that sum up others. */
const waterfallColumns = {
  /** A column for each category, in order. Each group, if there are any, and the whole end in a total. */
  steps(
    series: readonly Series[],
    groups: readonly Name[] | null,
    hasTotal: boolean,
  ): WaterfallStep[] {
    const steps: WaterfallStep[] = [];
    const changes: WaterfallColumn[] = [];
    let [level, first] = [0, 0];

    for (const category of (series[0] ?? []).keys()) {
      const column = waterfallColumns.stack(
        level,
        series.map((points) => points[category]),
      );
      changes.push(column);
      steps.push({ column, category });
      level = NumberUtils.precise(level + column.total);

      if (groups && (category + 1 === groups.length || groups[category] !== groups[category + 1])) {
        const sum = waterfallColumns.total(changes[first].start, changes.slice(first));
        steps.push({ column: sum, group: groups[category] });
        first = changes.length;
      }
    }
    return hasTotal && changes.length > 0
      ? [...steps, { column: waterfallColumns.total(0, changes) }]
      : steps;
  },

  /** Positive values lead upwards from the start, one after the other, and all others downwards. */
  stack(start: number, points: readonly Omit<WaterfallItem, 'index' | 'before' | 'after'>[]) {
    const tips = { positive: start, negative: start };
    const items = points.map((point, index): WaterfallItem => {
      const value = point.val ?? 0;
      const side = value > 0 ? 'positive' : 'negative';
      const before = tips[side];

      tips[side] = NumberUtils.precise(before + value);
      return { ...point, index, before, after: tips[side] };
    });
    return { total: sum(points.map(({ val }) => val)), start, items };
  },

  /** Of several columns. Its contexts name no data point. */
  total(start: number, columns: readonly WaterfallColumn[]): WaterfallColumn {
    const series = (columns[0]?.items ?? []).map((_, index) =>
      columns.map(({ items }) => items[index]),
    );
    const points = series.map((items, index) => {
      const val = sum(items.map((item) => item.val));
      return { val, ctx: { path: { mi: index, mg: val } }, totalOf: sharedPath(items) };
    });
    return waterfallColumns.stack(start, points);
  },
};

function sum(values: readonly (number | null)[]): number {
  return NumberUtils.precise(values.reduce<number>((all, value) => all + (value ?? 0), 0));
}

/** Parts in which the values differ stand for no member. */
function sharedPath(items: readonly WaterfallItem[]): SelectionPath {
  const [first, ...others] = items.map(({ ctx }) => ctx.path);
  const shared = Object.entries(first).map(([part, value]) => [
    part,
    others.every((path) => path[part as keyof SelectionPath] === value) ? value : -1,
  ]);
  return Object.fromEntries(shared);
}

export default waterfallColumns;
