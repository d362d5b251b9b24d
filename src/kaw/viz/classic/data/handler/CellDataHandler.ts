import datasetAxisOf from '../datasetAxisOf.ts';
import MultiAxesDataAdapter from '../MultiAxesDataAdapter.ts';
import type { MeasureColumn, SelectionContext } from '../types.ts';

/**
 * Gives each chart of a trellis its share of the data: the values of one member of the first dimension
 * feed, the multiplier. The chart then has the other feeds from the first place on.
 */
export class CellDataHandler {
  private readonly _adapter: MultiAxesDataAdapter;

  constructor(adapter: MultiAxesDataAdapter) {
    this._adapter = adapter;
  }

  /** The context names a member of the multiplier, a measure, or both. */
  getSubDataAdapter({ path }: SelectionContext): MultiAxesDataAdapter {
    const adapter = new MultiAxesDataAdapter(this._adapter.getBindingInfo()?.slice(1));
    const [multiplier, ...others] = this._adapter
      .getAnalysisAxisDataByIdx()
      .toSorted((a, b) => a.index - b.index);
    const datasetAxis = datasetAxisOf(multiplier);
    const isMeant = (mg: number, mi: number) => (path.mg ?? mg) === mg && (path.mi ?? mi) === mi;

    adapter.fakeData(this._adapter.fakeData());
    adapter.emptyDataset(this._adapter.emptyDataset());
    for (const { index, values } of others) {
      adapter.addAnalysisAxis({ index: index - 1, values });
    }
    for (const { index, values } of this._adapter.getMeasureValuesGroupDataByIdx()) {
      const measures = values
        .filter((_, position) => isMeant(index, position))
        .map((measure) => sliceOf(measure, datasetAxis, path.dii));
      if (measures.length > 0) {
        adapter.addMeasureValuesGroup({ index, values: measures });
      }
    }
    return adapter;
  }
}

/** One member of an axis of the dataset: a cell of each row for the first axis, a row for the second. */
function sliceOf({ col, rows }: MeasureColumn, axis?: number, member?: number): MeasureColumn {
  if (axis === undefined || member === undefined) {
    return { col, rows };
  }
  return { col, rows: axis === 0 ? rows.map((row) => [row[member]]) : [rows[member]] };
}

export default CellDataHandler;
