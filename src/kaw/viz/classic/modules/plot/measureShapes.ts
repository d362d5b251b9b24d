import type { SeriesGroups } from '../../data/handler/splitMeasureValuesGroups.ts';
import MultiAxesDataAdapter from '../../data/MultiAxesDataAdapter.ts';
import type { MeasureColumn } from '../../data/types.ts';
import axisSeries from './axisSeries.ts';

export type MeasureShape = 'bar' | 'line';

/** For each value axis the shapes of its measures. Those beyond the list are lines. */
export interface DataShape {
  primaryAxis?: readonly string[];
  secondaryAxis?: readonly string[];
}

/** Which measures of a combination are bars, and which are lines. */
const measureShapes = {
  of(shapes: DataShape | null | undefined, group: number, measure: number): MeasureShape {
    const list = group === 0 ? shapes?.primaryAxis : shapes?.secondaryAxis;
    return list?.[measure] === 'bar' ? 'bar' : 'line';
  },

  /**
   * The part of the data that is drawn in the shape; null if there is none. Where the categories name the
   * measures, all of them stay, and those of the other shape are empty.
   */
  shareOf(
    data: MultiAxesDataAdapter,
    shapes: DataShape | null | undefined,
    shape: MeasureShape,
  ): MultiAxesDataAdapter | null {
    const share = new MultiAxesDataAdapter(data.getBindingInfo());
    const isByCategory = data
      .getAnalysisAxisDataByIdx(0)
      ?.values.some(({ type }) => type === 'MND');
    let hasMeasures = false;

    for (const axis of data.getAnalysisAxisDataByIdx()) {
      share.addAnalysisAxis(axis);
    }
    for (const { index, values } of data.getMeasureValuesGroupDataByIdx()) {
      const isOfShape = (measure: number) => measureShapes.of(shapes, index, measure) === shape;

      hasMeasures ||= values.some((_column, measure) => isOfShape(measure));
      share.addMeasureValuesGroup({
        index,
        values: isByCategory
          ? values.map((column, measure) => (isOfShape(measure) ? column : emptied(column)))
          : values.filter((_column, measure) => isOfShape(measure)),
      });
    }
    return hasMeasures ? share : null;
  },

  /** For each series, first those of the first value axis. Series that have both shapes are bars. */
  ofSeries(
    { MG1, MG2, color }: SeriesGroups,
    shapes: DataShape | null | undefined,
  ): MeasureShape[] {
    return [MG1, MG2 ?? []].flatMap((series, group) =>
      series.map((points) => {
        const found = points.map(({ ctx }) =>
          measureShapes.of(shapes, color ? Number(ctx.path.mg) : group, Number(ctx.path.mi)),
        );
        return found.includes('bar') ? 'bar' : 'line';
      }),
    );
  },
};

function emptied({ rows, ...column }: MeasureColumn): MeasureColumn {
  return { ...column, rows: rows.map((cells) => cells.map(() => axisSeries.GAP)) };
}

export default measureShapes;
