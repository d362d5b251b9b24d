import DataSelector, { type SelectableData } from './DataSelector.ts';
import type ModelDataPoint from './ModelDataPoint.ts';

/** Walks the data points that a selector finds. */
export class DataPointIterator {
  private readonly _selector: DataSelector;
  private readonly _data: SelectableData;

  constructor(dataContext: unknown, data: SelectableData) {
    this._selector = new DataSelector(dataContext);
    this._data = data;
  }

  /** Visits them by ascending id, until the callback answers false. */
  iterateDataPoints(visit: (point: ModelDataPoint) => unknown): void {
    this._selector.getDataPoints(this._data).every((point) => visit(point) !== false);
  }
}

export default DataPointIterator;
