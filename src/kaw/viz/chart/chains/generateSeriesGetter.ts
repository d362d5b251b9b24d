/*
 * Wraps a builder that knows one plot so that it runs once for each trellis cell or frame. The
 * values are first brought to two outer levels, then slice cuts out each cell as results of its
 * own, the builder writes its series there, and these are gathered back into the whole. deepen
 * changes the whole in place, so it must run before the first slice, and once for each missing
 * level.
 */
import type {
  BindingResults,
  ContextResult,
  DimensionResult,
  MeasureResult,
  Placed,
  SeriesList,
  Tuple,
} from '../../framework/chartmodel/types.ts';
import type BindingPass from './BindingPass.ts';
import Placement from './Placement.ts';

/** Sets the series of one plot on the results that it is given. */
export type SeriesBuilder = (pass: BindingPass, results: BindingResults) => void;

const CONTEXT_RESULTS = ['context', 'additionInfo'] as const;

/** Makes a builder of one plot's series serve trellis charts and data frames too, cell by cell. */
function generateSeriesGetter(build: SeriesBuilder): SeriesBuilder {
  return (pass, results) => {
    const [row, column, frame] = ['trellisRow', 'trellisColumn', 'frame'].map((role) =>
      pass.feedWithRole(results.dimensions, role),
    );

    // A trellis goes before frames; feeds that are bound but have no tuples trigger neither.
    if (tuplesOf(results, row).length > 0 || tuplesOf(results, column).length > 0) {
      buildTrellis(pass, results, build, row, column);
    } else if (tuplesOf(results, frame).length > 0) {
      buildFrames(pass, results, build, frame!);
    } else {
      build(pass, results);
    }
  };
}

/** The series become a matrix by row and column; a trellis feed that is missing counts as one tuple. */
function buildTrellis(
  pass: BindingPass,
  results: BindingResults,
  build: SeriesBuilder,
  rowFeed?: string,
  columnFeed?: string,
): void {
  const [rows, columns] = [rowFeed, columnFeed].map((feed) =>
    feed ? tuplesOf(results, feed) : [undefined],
  );
  // The first dimension is the outermost level of the values. Without a row feed the level added
  // below is outermost, so the row index comes first again.
  const isColumnOuter = rowFeed && results.dimensions![0] === columnFeed;

  if (!rowFeed) {
    // [a, b] becomes [[a, b]]: a single row that holds all columns.
    deepen(results, (values) => [values]);
  }
  if (!columnFeed) {
    // [a, b] becomes [[a], [b]]: each row gets a single column.
    deepen(results, (values) => values.map((entry) => [entry]));
  }
  results.series = rows.map((trellisRow, y) =>
    columns.map((trellisColumn, x) => {
      const cell = slice(results, isColumnOuter ? [x, y] : [y, x], [rowFeed, columnFeed]);
      const tuples = { ...(trellisRow && { trellisRow }), ...(trellisColumn && { trellisColumn }) };

      build(pass, cell);
      for (const series of cell.series as SeriesList) {
        // The builder saw no trellis feeds, so the series, their meta and their items get the
        // tuples afterwards.
        for (const holder of [series, series.seriesMeta, ...series]) {
          Object.assign(holder ?? {}, tuples);
        }
      }
      for (const feed of results.measures!) {
        const sums = (cell[feed] as MeasureResult).categorySum;
        if (sums) {
          (((results[feed] as MeasureResult).cellSums ??= [])[y] ??= [])[x] = sums;
        }
      }
      return cell.series as SeriesList;
    }),
  );
}

/** The results show the first frame, and keep the series and the sums of all. */
function buildFrames(
  pass: BindingPass,
  results: BindingResults,
  build: SeriesBuilder,
  feed: string,
): void {
  // Frames need just one of the two levels; the other has a single entry, hence the 0 in each cell
  // address.
  deepen(results, (values) => [values]);

  const frames = tuplesOf(results, feed).map((_tuple, index) => {
    const frame = slice(results, [0, index], [feed]);
    build(pass, frame);
    return frame;
  });

  results.allSeries = frames.map(({ series }) => series as SeriesList);
  results.series = results.allSeries[0];
  // The contexts of all frames are joined in frame order, while the series shown are those of the
  // first.
  results.seriesContext = frames.flatMap(({ seriesContext }) => seriesContext ?? []);

  for (const [axis, all] of [
    ['valueAxis', 'allCategorySum'],
    ['valueAxis2', 'allCategorySum2'],
  ] as const) {
    // slice sums each frame anew where the whole has sums, so the whole can then take those of the
    // first frame.
    if (results[axis]?.categorySum) {
      results[all] = frames.map((frame) => frame[axis]!.categorySum!);
      results[axis].categorySum = results[all][0];
    }
  }
  if (results.size) {
    results.allTotalSum = frames.map(({ size }) => size!.totalSum ?? 0);
    results.size.totalSum = results.allTotalSum[0];
  }
}

function tuplesOf(results: BindingResults, feed: string | undefined): Tuple[] {
  return feed ? (results[feed] as DimensionResult).rowArray : [];
}

/** Adds a level to all placed values, so that each has two above those of one plot. */
function deepen(
  results: BindingResults,
  addLevel: <Value>(values: Placed<Value>) => Placed<Value>,
): void {
  for (const feed of results.measures!) {
    const result = results[feed] as MeasureResult;
    result.values = addLevel(result.values);
  }
  for (const name of CONTEXT_RESULTS) {
    results[name]!.values = results[name]!.values.map(addLevel);
  }
}

/** The results as the plot of one cell would have them alone. */
function slice(
  results: BindingResults,
  cell: readonly number[],
  outerFeeds: readonly (string | undefined)[],
): BindingResults {
  // A shallow copy: what the builder sets on it stays off the whole, but the dimension results are
  // shared.
  const part = {
    ...results,
    dimensions: results.dimensions!.filter((feed) => !outerFeeds.includes(feed)),
  } as BindingResults;
  const valuesOf = <Value>(values: Placed<Value>): Placed<Value> => {
    const found = Placement.at(values, cell);
    // A lone value is wrapped, so that the plot gets a list: 7 becomes [7].
    return Array.isArray(found) ? found : [found];
  };

  for (const feed of results.measures!) {
    const { metaData, range, values, categorySum } = results[feed] as MeasureResult;
    const own = valuesOf(values);
    part[feed] = {
      metaData,
      range,
      values: own,
      categorySum: categorySum && Placement.sumByCategory(own),
    };
  }
  for (const name of CONTEXT_RESULTS) {
    const { metaData, values } = results[name] as ContextResult;
    part[name] = { metaData, values: values.map(valuesOf) };
  }
  return part;
}

export default generateSeriesGetter;
