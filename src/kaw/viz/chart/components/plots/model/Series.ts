import type { DataContext } from '../../../../framework/chartmodel/types.ts';
import type DataPointInfo from './DataPointInfo.ts';

/** By item index, with gaps. */
export type PointList = (DataPointInfo | null | undefined)[];

/** The data points that a plot keeps of one series. */
export class Series {
  private readonly _datapoints: PointList = [];
  private _context: DataContext | null = null;

  getDataPoint(itemIndex: number): PointList[number] {
    return this._datapoints[itemIndex];
  }

  setDataPoint(itemIndex: number, point: DataPointInfo | null): this {
    this._datapoints[itemIndex] = point;
    return this;
  }

  /** The list itself, not a copy. */
  getDataPoints(): PointList {
    return this._datapoints;
  }

  setLength(length: number): this {
    this._datapoints.length = length;
    return this;
  }

  getContext(): DataContext | null {
    return this._context;
  }

  setContext(context: DataContext | null): this {
    this._context = context;
    return this;
  }
}

export default Series;
