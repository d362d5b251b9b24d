import type MultiAxesDataAdapter from '../MultiAxesDataAdapter.ts';
import type { FeedValueCell, MeasureColumn, ValueCell } from '../types.ts';

/** A value as a plot draws it. The record is the plot's own; `ctx` and `info` belong to the data. */
export type PlotPoint = FeedValueCell<number | null>;

/** The points of one colour, by category. */
export type Series = PlotPoint[];

/**
 * The series of the two value axes, in the order in which the legend has them. Where the measure names
 * stand among the categories and both axes have measures, the first group holds the series of both.
 */
export interface SeriesGroups {
  MG1: Series[];
  MG2?: Series[];
  /** How many measures each group has. */
  MG1Number: number;
  MG2Number?: number;
  hasMND: boolean;
  MNDOnColor: boolean;
  /** The measure names follow the members: A - sales, A - costs, B - sales, B - costs. */
  MNDInner: boolean;
  /** By category 0 for the first value axis, 1 for the second. */
  color?: number[];
}

/** What a plot with categories, colours and one or two value axes draws. */
function splitMeasureValuesGroups(adapter: MultiAxesDataAdapter): SeriesGroups {
  const [first, second] = [0, 1].map(
    (index) => adapter.getMeasureValuesGroupDataByIdx(index)?.values ?? [],
  );
  const [category, color] = [0, 1].map((index) => placeOfNames(adapter, index));
  const shared = {
    MG1Number: first.length,
    ...(second.length > 0 && { MG2Number: second.length }),
    hasMND: Boolean(category ?? color),
    MNDOnColor: color !== undefined,
    MNDInner: (category ?? color) === 'inner',
  };

  if (!category) {
    const seriesOf = (measures: MeasureColumn[]) =>
      cross(measures, rowsOf(measures), color).map(([{ rows }, row]) => rows[row].map(toPoint));
    return {
      ...shared,
      MG1: seriesOf(first),
      ...(second.length > 0 && { MG2: seriesOf(second) }),
    };
  }

  const measures = [...first, ...second];
  const categories = cross(measures, cellsOf(measures), category);
  const axisOf = ([measure]: [MeasureColumn, number]) => (first.includes(measure) ? 0 : 1);
  return {
    ...shared,
    MG1: rowsOf(measures).map((row) =>
      categories.map(([{ rows }, cell]) => toPoint(rows[row][cell])),
    ),
    ...(second.length > 0 && { color: categories.map(axisOf) }),
  };
}

/** Where the measure names stand among the dimensions of an axis, if they do. */
function placeOfNames(adapter: MultiAxesDataAdapter, index: number): 'inner' | 'outer' | undefined {
  const columns = adapter.getAnalysisAxisDataByIdx(index)?.values ?? [];
  const place = columns.findIndex(({ type }) => type === 'MND');

  if (place < 0) {
    return undefined;
  }
  return place > 0 ? 'inner' : 'outer';
}

/** Each measure with each member; what stands inside changes first. */
function cross(
  measures: readonly MeasureColumn[],
  members: readonly number[],
  place: 'inner' | 'outer' | undefined,
): [MeasureColumn, number][] {
  return place === 'inner'
    ? members.flatMap((member) =>
        measures.map((measure): [MeasureColumn, number] => [measure, member]),
      )
    : measures.flatMap((measure) =>
        members.map((member): [MeasureColumn, number] => [measure, member]),
      );
}

function rowsOf([measure]: readonly MeasureColumn[]): number[] {
  return [...(measure?.rows ?? []).keys()];
}

function cellsOf([measure]: readonly MeasureColumn[]): number[] {
  return [...(measure?.rows[0] ?? []).keys()];
}

function toPoint({ val, ctx, info }: ValueCell): PlotPoint {
  return { val, ctx, info };
}

export default splitMeasureValuesGroups;
