import type { PlotPoint } from '../../data/handler/splitMeasureValuesGroups.ts';
import type MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { LabelColumn, SelectionPath } from '../../data/types.ts';
import readColors from '../legend/readColors.ts';

/** What a marker is bound to. */
export interface RadarPoint extends PlotPoint {
  series: number;
  /** The place of its category. */
  order: number;
  /** The places of its series among the colours and the shapes, as the legend has them. */
  colorIndex: number;
  shapeIndex: number;
  color?: string;
  shape?: string;
}

export interface RadarCategory {
  text: string;
  /** Which data points have it. */
  path: SelectionPath;
}

/** What one feed tells apart: members of a dimension, the measures, or each of both together. */
interface Division {
  count: number;
  placeOf(path: SelectionPath): number;
}

const FEEDS = [0, 1, 2];

/** What a radar shows: its categories, and the series across them. */
const radarPoints = {
  categories: (adapter: MultiAxesDataAdapter): RadarCategory[] =>
    readColors(columnsOf(adapter, 0), []).labels.map(({ val, ctx }) => ({
      text: String(val),
      path: ctx.path as SelectionPath,
    })),

  /** By series, which each have a colour and a shape of their own. */
  read(adapter: MultiAxesDataAdapter): RadarPoint[][] {
    const measures = adapter.getMeasureValuesGroupDataByIdx(0)?.values ?? [];
    const [categories, colors, shapes] = FEEDS.map((feed) =>
      divide(columnsOf(adapter, feed), measures.length),
    );
    const series = Array.from({ length: colors.count * shapes.count }, (): RadarPoint[] => []);

    for (const { val, ctx, info } of measures.flatMap(({ rows }) => rows.flat())) {
      const [order, colorIndex, shapeIndex] = [categories, colors, shapes].map(({ placeOf }) =>
        placeOf(ctx.path),
      );
      const place = colorIndex * shapes.count + shapeIndex;
      series[place].push({ val, ctx, info, series: place, order, colorIndex, shapeIndex });
    }
    return series.map((points) => points.sort((a, b) => a.order - b.order));
  },
};

function divide(columns: readonly LabelColumn[], measureCount: number): Division {
  const dimension = columns.find(({ type }) => type !== 'MND');
  const names = columns.findIndex(({ type }) => type === 'MND');
  const members = new Map(dimension?.rows.map(({ ctx }, place) => [ctx.path.dii, place]));
  const part = dimension?.rows[0]?.ctx.path.aa === 1 ? 'dii_a2' : 'dii_a1';
  const [memberCount, nameCount] = [dimension?.rows.length ?? 1, names < 0 ? 1 : measureCount];

  return {
    count: memberCount * nameCount,
    placeOf(path) {
      const member = members.get(path[part]!) ?? 0;
      const measure = names < 0 ? 0 : Number(path.mi);
      // what stands inside changes first
      return names === 0 ? measure * memberCount + member : member * nameCount + measure;
    },
  };
}

function columnsOf(adapter: MultiAxesDataAdapter, feed: number): LabelColumn[] {
  return adapter.getAnalysisAxisDataByIdx(feed)?.values ?? [];
}

export default radarPoints;
