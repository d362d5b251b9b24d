/*
 * Builds ordinary series first, then hands them to runningTotals as ordered steps. Over categories
 * a step is one category with the items of all series; over time each item is a step of its own.
 * The stacked form differs from the plain one in how it reads dimensions, and hands its segments
 * on through the pass.
 */
import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { ChartBinding } from '../../framework/binding/types.ts';
import type {
  BindingResults,
  DimensionResult,
  SeriesList,
} from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import BaseChains from './BaseChains.ts';
import BindingPass from './BindingPass.ts';
import FeedReaders from './FeedReaders.ts';
import runningTotals from './runningTotals.ts';
import TYChains from './TYChains.ts';

/** The stacked forms keep here what they have split off the categories. */
class WaterfallPass extends BindingPass {
  /**
   * Set while categoryAxis is read and used when the series are built; stays undefined where
   * nothing is split off.
   */
  segments: DimensionResult | undefined;
}

/** Waterfalls over categories. The type feed says something of each category, and makes no series. */
const plain: Chain<WaterfallPass> = {
  ...BaseChains,

  OnBindingStart: (input) => new WaterfallPass(input),

  GetDimensionsFromFlattable(pass, binding) {
    if (binding.feed !== 'waterfallType') {
      return FeedReaders.dimensions(pass, binding);
    }
    // Just the first field counts. The tuples stay empty until readTypes fills them, which needs
    // the finished category tuples.
    const metaData = pass.buildMetaData(pass.fieldsOf(binding).slice(0, 1));
    return metaData.length > 0 ? { metaData, values: [], rowArray: [] } : undefined;
  },

  GetBindingSeries(pass, results) {
    // Both changes to the dimensions must precede the base step, which builds the series from
    // these results.
    results.dimensions = results.dimensions!.filter((feed) => feed !== 'waterfallType');
    if (pass.segments) {
      results.color = pass.segments;
      results.dimensions.push('color');
    }
    BaseChains.GetBindingSeries(pass, results);

    const types = readTypes(pass, results);
    const topFirst = results.series as SeriesList;
    const steps = (results.categoryAxis?.rowArray ?? []).map((_, category) => ({
      type: types?.[category],
      items: topFirst
        .map((series) => series[category])
        .filter((item) => item !== undefined)
        .reverse(),
    }));
    runningTotals(steps, results.valueAxis);
  },
};

/** Without a colour feed, the last entry of the categories gives the segments. */
const stacked: Chain<WaterfallPass> = {
  ...plain,

  GetDimensionsFromFlattable(pass, binding) {
    // The measure names, the one entry that is no string, count only with several measures. Take
    // A, B and the names: with one measure A stays a category and B gives the segments; with two,
    // A and B both stay and the names give them.
    const entries = pass
      .entriesOf(binding)
      .filter((entry) => typeof entry === 'string' || pass.measureNames.length > 1);
    const hasColor = pass.input.bindings.some(
      (one) => one.feed === 'color' && pass.entriesOf(one).length > 0,
    );
    if (binding.feed !== 'categoryAxis' || hasColor || entries.length < 2) {
      return plain.GetDimensionsFromFlattable(pass, binding);
    }

    const read = (feed: string, source: ChartBinding['source']) =>
      FeedReaders.dimensions(pass, { feed, source });
    const categories = read('categoryAxis', entries.slice(0, -1));
    pass.segments = read('color', entries.slice(-1));
    return categories;
  },
};

/** The total runs through the times, and within one time through the series. */
const overTime: Chain<BindingPass> = {
  ...TYChains,

  GetBindingSeries(pass, results) {
    TYChains.GetBindingSeries(pass, results);
    // The sort below is stable, so equal times keep the order of the series: A at 2 and 1 with B
    // at 1 gives A1, B1, A2. Ignored items take no part.
    const steps = (results.series as SeriesList)
      .flat()
      .flatMap((item) =>
        item && !item.ignore
          ? { time: Number(DataUtils.getDimensionParsedValue(item.timeAxis![0])), items: [item] }
          : [],
      );
    runningTotals(
      steps.sort((a, b) => a.time - b.time),
      results.valueAxis,
    );
  },
};

/** Gives the type feed a tuple for each category: the first type that one of its rows has. */
function readTypes(pass: BindingPass, { waterfallType, categoryAxis }: BindingResults) {
  // Cells with a falsy value are passed over, and a category without a type gets null.
  if (waterfallType) {
    const cells = pass.parsedData.column(waterfallType.metaData[0].id);
    const types = (categoryAxis?.rowArray ?? []).map(
      ({ reference = [] }) =>
        reference.map((row) => cells[row]).find((cell) => DataUtils.getDimensionValue(cell)) ??
        null,
    );
    waterfallType.values = [types];
    waterfallType.rowArray = types.map((type) => [type]);
  }
  return waterfallType?.rowArray;
}

const WaterfallChains = { plain, stacked, overTime };

export default WaterfallChains;
