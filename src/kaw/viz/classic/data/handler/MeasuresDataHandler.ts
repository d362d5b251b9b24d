import MultiAxesDataAdapter from '../MultiAxesDataAdapter.ts';

/** Gives each chart of a matrix two of the measures: that of its column as x, that of its row as y. */
export class MeasuresDataHandler {
  private readonly _adapter: MultiAxesDataAdapter;

  constructor(adapter: MultiAxesDataAdapter) {
    this._adapter = adapter;
  }

  getSubDataAdapterByMeasures({ row, col }: { row: number; col: number }): MultiAxesDataAdapter {
    const adapter = new MultiAxesDataAdapter(this._adapter.getBindingInfo());
    const measures = this._adapter.getMeasureValuesGroupDataByIdx(0)?.values ?? [];

    adapter.fakeData(this._adapter.fakeData());
    adapter.emptyDataset(this._adapter.emptyDataset());
    for (const axis of this._adapter.getAnalysisAxisDataByIdx()) {
      adapter.addAnalysisAxis(axis);
    }
    for (const [index, position] of [col, row].entries()) {
      adapter.addMeasureValuesGroup({ index, values: measures.slice(position, position + 1) });
    }
    return adapter;
  }
}

export default MeasuresDataHandler;
