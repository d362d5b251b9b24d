/*
 * Reads measures and context so that each combination of dimension members holds a list of rows,
 * then makes an item for each entry of that list. The wrapped builder lets the same code serve
 * trellis charts and frames.
 */
import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import type { BindingResults, MeasureResult } from '../../framework/chartmodel/types.ts';
import assembleSeries from './assembleSeries.ts';
import BaseChains from './BaseChains.ts';
import type BindingPass from './BindingPass.ts';
import FeedReaders from './FeedReaders.ts';
import generateSeriesGetter from './generateSeriesGetter.ts';
import Placement from './Placement.ts';

/** Scatter and bubble charts: a series for each colour and shape, with an item for each of its rows. */
const YYChains: Chain<BindingPass> = {
  ...BaseChains,
  GetMeasuresFromFlattable: (pass, binding) =>
    FeedReaders.placedMeasures(pass, pass.shownMeasuresOf(binding), { enableDuplicated: true }),
  GetContext: (pass, entries) => FeedReaders.placedContext(pass, entries, true),
  GetBindingSeries: generateSeriesGetter(buildPointSeries),
};

function buildPointSeries(_pass: BindingPass, results: BindingResults): void {
  const first = results[results.measures![0]] as MeasureResult | undefined;

  assembleSeries(
    results,
    results.dimensions!,
    ({ combination: { positions }, createItem, hasValue }) => {
      // The first measure feed sets the number of items: if it has three rows at [2, 0], the picks
      // go to [2, 0, 0], [2, 0, 1] and [2, 0, 2]. An item whose measures are all null is dropped.
      const rows = Placement.at(first?.values, positions);

      return (Array.isArray(rows) ? rows : [])
        .map((_row, index) =>
          createItem((values) => Placement.valueAt(values, [...positions, index])),
        )
        .filter(hasValue);
    },
  );
}

export default YYChains;
