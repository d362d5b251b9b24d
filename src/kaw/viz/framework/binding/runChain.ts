/*
 * Drives the steps of a chain over one pass input and gathers their answers in a single results
 * object, keyed by feed id. What `OnBindingStart` returns is handed to each later step of the
 * chain. The order matters, because the size checks read what earlier steps have stored in the
 * results.
 */
import type { BindingResults, SeriesType } from '../chartmodel/types.ts';
import Bindings from './Bindings.ts';
import type { Chain, PassInput } from './ChainRegistry.ts';
import sizeLimits from './sizeLimits.ts';
import type { ChartBinding } from './types.ts';

/** One binding pass: the dimensions, then the measures, the context fields, and last the series. */
function runChain(
  chain: Chain,
  input: PassInput,
  seriesType: SeriesType | undefined,
): BindingResults {
  const pass = chain.OnBindingStart(input);
  const results: BindingResults = seriesType ? { seriesType } : {};

  /** Answers the feeds that have a result. */
  const read = (feeds: readonly string[], step: (binding: ChartBinding) => object | undefined) =>
    input.bindings.flatMap((binding) => {
      // A feed outside the list or without a result is left out, and the answer follows the order
      // of the bindings, not that of `feeds`.
      const result = feeds.includes(binding.feed) && step(binding);
      if (!result) {
        return [];
      }
      results[binding.feed] = result;
      return [binding.feed];
    });

  results.dimensions = read(input.dimensions, (binding) =>
    chain.GetDimensionsFromFlattable(pass, binding),
  );
  sizeLimits.checkDimensions(results, input);
  results.measures = read(input.measures, (binding) =>
    chain.GetMeasuresFromFlattable(pass, binding),
  );
  results.context = chain.GetContext(pass, input.table.contextEntries);
  results.additionInfo = chain.GetContext(pass, unboundMeasures(input));
  chain.GetBindingSeries(pass, results);
  sizeLimits.checkSeries(results);
  return results;
}

/** They are not drawn, but rules may ask for them. */
function unboundMeasures({ table, bindings, options }: PassInput): string[] {
  // While one value axis is parsed, `allBinding` keeps measures bound elsewhere from counting as
  // unbound.
  const bound = (options.allBinding ?? bindings).flatMap(({ source }) => Bindings.fieldIds(source));
  return table.getMeasures().filter((id) => !bound.includes(id));
}

export default runChain;
