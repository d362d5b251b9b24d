import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { BindingResults, DimensionResult, Series } from '../../framework/chartmodel/types.ts';
import assembleSeries from './assembleSeries.ts';
import BindingPass from './BindingPass.ts';
import FeedReaders from './FeedReaders.ts';
import generateSeriesGetter from './generateSeriesGetter.ts';
import Placement from './Placement.ts';

/** The chain of charts with a category axis; every other family is this one with some steps replaced. */
const BaseChains: Chain<BindingPass> = {
  OnBindingStart: (input) => new BindingPass(input),
  GetDimensionsFromFlattable: FeedReaders.dimensions,
  GetMeasuresFromFlattable: (pass, binding) =>
    FeedReaders.placedMeasures(pass, pass.shownMeasuresOf(binding)),
  GetContext: FeedReaders.placedContext,
  GetBindingSeries: generateSeriesGetter(buildCategorySeries),
};

/**
 * Each series has a place for every category, and a hole where it has no value. Stacked times are such
 * categories; their items carry the time.
 */
function buildCategorySeries(pass: BindingPass, results: BindingResults): void {
  const axis = pass.feedWithRole(results.dimensions, 'layout');
  const categories = axis ? (results[axis] as DimensionResult).rowArray : [[]];
  const feeds = results.dimensions!.filter((feed) => feed !== axis);

  assembleSeries(results, feeds, ({ combination, createItem, hasValue }) => {
    const series: Series = new Array(categories.length);
    const positions = axis ? [0, ...combination.positions] : combination.positions;

    for (const [position, category] of categories.entries()) {
      if (axis) {
        positions[0] = position;
      }
      const item = createItem((values) => Placement.valueAt(values, positions));
      if (!hasValue(item)) {
        continue;
      }
      if (axis === 'timeAxis') {
        item.timeAxis = category;
      }
      if (pass.options.breakOnEmptyMeasure && position > 0 && !series[position - 1]) {
        item._break = true;
      }
      series[position] = item;
    }
    return series;
  });
}

export default BaseChains;
