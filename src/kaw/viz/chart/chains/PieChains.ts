import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { BindingResults, SeriesList } from '../../framework/chartmodel/types.ts';
import assembleSeries from './assembleSeries.ts';
import BaseChains from './BaseChains.ts';
import type BindingPass from './BindingPass.ts';
import generateSeriesGetter from './generateSeriesGetter.ts';
import Placement from './Placement.ts';

/** Pies and donuts: a series for each colour, with one item or, without a value, none. */
const PieChains: Chain<BindingPass> = {
  ...BaseChains,
  GetBindingSeries: generateSeriesGetter(buildSlices),
};

function buildSlices(_pass: BindingPass, results: BindingResults): void {
  assembleSeries(results, results.dimensions!, ({ combination, createItem, hasValue }) =>
    [createItem((values) => Placement.valueAt(values, combination.positions))].filter(hasValue),
  );

  // negative values have slices only where no value is positive, which is how a category is summed
  if (results.size) {
    [results.size.totalSum] = Placement.sumByCategory([
      (results.series as SeriesList).map(([item]) => item?.size),
    ]);
  }
}

export default PieChains;
