import refuse from '../../../framework/common/util/refuse.ts';
import datasetAxisOf from '../datasetAxisOf.ts';
import MultiAxesDataAdapter from '../MultiAxesDataAdapter.ts';
import type { MeasureColumn } from '../types.ts';

/**
 * Hands a chart's data to its plot, which reads values as its feeds have them: a cell for each member of
 * the first dimension feed, a row for each member of the second. The dataset has a cell for each member
 * of its first axis and a row for each of its second, whatever the feeds to which these are bound.
 */
export class SingleChartDataHandler {
  private readonly _adapter: MultiAxesDataAdapter;

  constructor(adapter: MultiAxesDataAdapter) {
    this._adapter = adapter;
  }

  /** An adapter without binding info has been made for a module, and is taken as it is. */
  getDataAdapter(): MultiAxesDataAdapter {
    return this._adapter.getBindingInfo?.() ? this.getChartDataAdapter() : this._adapter;
  }

  getChartDataAdapter(): MultiAxesDataAdapter {
    const bindingInfo = this._adapter.getBindingInfo() ?? [];
    const axes = axesOf(bindingInfo);
    const adapter = new MultiAxesDataAdapter(bindingInfo);

    const firstAxis = this._adapter.getAnalysisAxisDataByIdx(bindingInfo.indexOf(true));
    const isCrossed = datasetAxisOf(firstAxis) === 1;
    const isTransposed = isCrossed !== (axes[0] === 2);

    for (const { index, values } of this._adapter.getAnalysisAxisDataByIdx()) {
      adapter.addAnalysisAxis({ index, values });
    }
    for (const { index, values } of this._adapter.getMeasureValuesGroupDataByIdx()) {
      adapter.addMeasureValuesGroup({
        index,
        values: isTransposed ? values.map(transpose) : values,
      });
    }
    return adapter;
  }
}

/** The plot's axes that have a dataset axis: 1 for its cells, 2 for its rows. */
function axesOf(bindingInfo: readonly boolean[]): number[] {
  const [first, second, third, fourth] = bindingInfo.map((isBound) => isBound === true);
  const bound = [first, second, third].filter(Boolean).length;

  if (bound > 1) {
    return [1, 2];
  }
  if (bound === 0) {
    return bindingInfo.includes(true, 3) ? refuse('IDS_ERROR_NOT_DETERMINE_AXIS_INDEX') : [1];
  }
  if (fourth) {
    return refuse('IDS_ERROR_NOT_SUPPORTED');
  }
  return second && bindingInfo.length === 2 ? [2] : [1];
}

function transpose({ rows, ...column }: MeasureColumn): MeasureColumn {
  return {
    ...column,
    rows: Array.from(rows[0] ?? [], (_cell, position) => rows.map((row) => row[position])),
  };
}

export default SingleChartDataHandler;
