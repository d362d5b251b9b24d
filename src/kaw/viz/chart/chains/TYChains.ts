/*
 * Picks between two sets of steps, by row or by category, from the options of the pass at hand.
 * The choice is made anew on each call, since the chain itself holds no state.
 */
import type { Chain } from '../../framework/binding/ChainRegistry.ts';
import BaseChains from './BaseChains.ts';
import type BindingPass from './BindingPass.ts';
import buildTimeSeries from './buildTimeSeries.ts';
import FeedReaders from './FeedReaders.ts';

const BY_ROW: Chain<BindingPass> = {
  ...BaseChains,
  GetMeasuresFromFlattable: (pass, binding) =>
    FeedReaders.measuresByRow(pass, binding.feed, pass.shownMeasuresOf(binding)),
  GetContext: FeedReaders.contextByRow,
  GetBindingSeries: buildTimeSeries,
};

/** Charts over time read their data row by row; those that stack it treat the times as categories. */
const TYChains: Chain<BindingPass> = {
  ...BaseChains,
  GetMeasuresFromFlattable: (pass, binding) =>
    stepsOf(pass).GetMeasuresFromFlattable(pass, binding),
  GetContext: (pass, entries) => stepsOf(pass).GetContext(pass, entries),
  GetBindingSeries: (pass, results) => stepsOf(pass).GetBindingSeries(pass, results),
};

/**
 * The three steps must agree on this choice: buildTimeSeries addresses values by row number, which
 * fits only values that were read by row.
 */
function stepsOf({ options }: BindingPass): Chain<BindingPass> {
  return options.isTimeStacked ? BaseChains : BY_ROW;
}

export default TYChains;
