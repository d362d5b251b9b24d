import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type { LabelInfo } from './types.ts';

/** The labels of scattered points and bubbles, which show the measure of the upright axis. */
export class ScatterDataLabels extends DataLabels {
  _hasTimeAxis(): boolean {
    return Boolean(this._data?.timeAxis);
  }

  override _getDataLabelInfo({ context }: DrawnPoint): LabelInfo {
    const key = this._data?.[this._hasTimeAxis() ? 'valueAxis' : 'valueAxis2']?.metaData[0]?.id;
    return this._infoOf(key, context[key ?? '']);
  }
}

export default ScatterDataLabels;
