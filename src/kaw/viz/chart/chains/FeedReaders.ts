/*
 * Reads the columns of a pass into values with their metadata, and for measures their ranges too.
 * Values come either by row or at the positions of the grouped tuples. The placed variants go
 * through `Placement`, which looks up `pass.multiDimensionIndex`, so the dimension feeds have to
 * be grouped before them. No state is kept here; what is shared lives in the pass.
 */
import Bindings from '../../framework/binding/Bindings.ts';
import type { ChartBinding } from '../../framework/binding/types.ts';
import type { ContextEntry } from '../../framework/chartmodel/datasetTypes.ts';
import type {
  ContextResult,
  DimensionResult,
  DimensionValue,
  MeasureResult,
  Placed,
  Tuple,
  ValueRange,
} from '../../framework/chartmodel/types.ts';
import FunctionUtils from '../../framework/common/util/FunctionUtils.ts';
import type BindingPass from './BindingPass.ts';
import handleDimension from './handleDimension.ts';
import Placement, { type PlacementOptions } from './Placement.ts';

/** The ways in which a feed is read from the table, from which the families make their steps. */
const FeedReaders = {
  /** Grouped into tuples; a continuous feed row by row, unless its values are to be stacked. */
  dimensions(pass: BindingPass, binding: ChartBinding): DimensionResult | undefined {
    const isContinuous =
      pass.input.feeds.get(binding.feed)?.continuous && !pass.options.isTimeStacked;
    // A continuous feed keeps one field and adds no index level here. Without any level,
    // `Placement` leaves measures row by row, in step with these tuples.
    const entries = isContinuous ? pass.fieldsOf(binding).slice(0, 1) : pass.entriesOf(binding);
    if (entries.length === 0) {
      return undefined;
    }
    const rowArray = isContinuous
      ? handleContinuousDimension(pass, entries[0] as string)
      : handleDimension(pass, binding.feed, entries);

    // Turns tuples into columns: [[A, 1], [B, 2]] gives [[A, B], [1, 2]].
    return {
      values: entries.map((_entry, index) => rowArray.map((tuple) => tuple[index])),
      metaData: pass.buildMetaData(entries),
      rowArray,
    };
  },

  /** At the positions of the tuples. */
  placedMeasures(
    pass: BindingPass,
    ids: readonly string[],
    options?: PlacementOptions,
  ): MeasureResult | undefined {
    // `Placement.rowsOf` reads the first column, so an empty list must not get that far.
    if (ids.length === 0) {
      return undefined;
    }
    const placement = Placement.handleMeasure(
      pass,
      ids.map((id) => pass.parsedData.measureColumn(id)),
      options,
    );
    // Runs before the arrays are taken out, so sums and ranges below reflect whatever it changes
    // in the placement.
    pass.options.funMeasuresCalculator?.({ ...pass.options, ...options }, placement);
    const { measureArray, multiArray } = placement;

    return {
      values: multiArray,
      metaData: pass.buildMetaData(ids),
      categorySum: Placement.sumByCategory(multiArray),
      ...ranges(
        pass,
        ids.map((_id, index) => Placement.rangeOf(measureArray.map((row) => row[index]))),
      ),
    };
  },

  /** One list for each row. The width of a bubble has no sign, and a missing one is 0. */
  measuresByRow(
    pass: BindingPass,
    feed: string,
    ids: readonly string[],
  ): MeasureResult | undefined {
    if (ids.length === 0) {
      return undefined;
    }
    const columns = ids.map((id) => pass.parsedData.measureColumn(id));
    // Only the range uses these magnitudes: -8, null and 3 give [0, 8], while `values` keeps -8
    // and null.
    const measured = feed.includes('bubbleWidth')
      ? columns.map((column) => column.map((value) => Math.abs(Number(value))))
      : columns;

    return {
      values: Placement.rowsOf(columns),
      metaData: pass.buildMetaData(ids),
      ...ranges(pass, measured.map(Placement.rangeOf)),
    };
  },

  // Each column is placed alone and repeated for all measures. Unless duplicates are enabled, the
  // first value that is not null holds a place.
  placedContext(
    pass: BindingPass,
    entries: readonly ContextEntry[],
    enableDuplicated = false,
  ): ContextResult {
    return context(
      pass,
      entries,
      (column) =>
        Placement.handleMeasure(pass, [column], { enableDuplicated, buildContextId: true })
          .multiArray,
    );
  },

  contextByRow(pass: BindingPass, entries: readonly ContextEntry[]): ContextResult {
    // Copied because the pass caches its columns and hands the same array to every reader.
    return context(pass, entries, (column) => [...column]);
  },
};

function handleContinuousDimension({ parsedData }: BindingPass, id: string): Tuple[] {
  if (parsedData.field(id)?.semanticType !== 'Dimension') {
    FunctionUtils.error('semantic type not match');
  }
  return parsedData.column(id).map((cell) => [cell]);
}

/** Unless the colours tell the measures apart, every series shows all of them. */
function ranges(
  pass: BindingPass,
  range: ValueRange[],
): Pick<MeasureResult, 'range' | 'lineRawRange'> {
  const isByColor = Bindings.measureNamesFeed(pass.input.bindings) === 'color';
  // Ranges [1, 5] and [10, 20] become one [1, 20]; a measure without values adds nothing.
  return { range, lineRawRange: isByColor ? range : [Placement.rangeOf(range.flat())] };
}

function context(
  pass: BindingPass,
  entries: readonly ContextEntry[],
  place: (column: readonly DimensionValue[]) => Placed<DimensionValue>,
): ContextResult {
  // `buildMetaData` takes it for granted that a field exists, so unknown ids go first.
  const known = entries.filter((entry) =>
    pass.parsedData.field(typeof entry === 'string' ? entry : entry?.id),
  );
  const metaData = pass.buildMetaData(known);
  // Values follow the metadata's order, so both match index by index.
  return { values: metaData.map(({ id }) => place(pass.parsedData.column(id))), metaData };
}

export default FeedReaders;
