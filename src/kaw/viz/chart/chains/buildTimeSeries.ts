import type { BindingResults, Series } from '../../framework/chartmodel/types.ts';
import assembleSeries from './assembleSeries.ts';
import type BindingPass from './BindingPass.ts';
import Placement from './Placement.ts';
import TupleOrder from './TupleOrder.ts';

/**
 * Series over a continuous time axis: an item for each row that has a time, in the order of time. A row
 * without a value is kept as an item to be ignored, or else left out, as the options say.
 */
function buildTimeSeries(pass: BindingPass, results: BindingResults, measureFeed?: string): void {
  const { allowEmptyMeasure, breakOnEmptyMeasure } = pass.options;
  const tuples = results.timeAxis?.rowArray ?? [];
  const times = tuples.map(TupleOrder.timeOf);
  const feeds = results.dimensions!.filter((feed) => feed !== 'timeAxis');

  assembleSeries(
    results,
    measureFeed ? [...feeds, measureFeed] : feeds,
    ({ combination, measure, createItem, hasValue }) => {
      const rows = (combination.reference() ?? [...tuples.keys()])
        .filter((row) => (tuples[row]?.[0] ?? null) !== null)
        .sort((a, b) => times[a] - times[b]);
      const series: Series = [];
      let followsGap = false;

      for (const row of rows) {
        const item = createItem(
          (values) => Placement.valueAt(values, [row]),
          (values) => Placement.valueAt(values, [row, measure]),
        );
        const isEmpty = !hasValue(item);

        item.timeAxis = tuples[row];
        if (isEmpty) {
          item.ignore = true;
        } else if (followsGap && breakOnEmptyMeasure) {
          item._break = true;
        }
        if (!isEmpty || allowEmptyMeasure) {
          series.push(item);
        }
        followsGap = isEmpty;
      }
      return series;
    },
  );
}

export default buildTimeSeries;
