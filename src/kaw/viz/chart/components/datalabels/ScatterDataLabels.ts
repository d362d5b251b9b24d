import type { Point } from '../contracts.ts';
import DataLabels from './DataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type Label from './Label.ts';
import Placement from './Placement.ts';
import type { LabelInfo } from './types.ts';

/** The labels of scattered points and bubbles, which show the measure of the upright axis. */
export class ScatterDataLabels extends DataLabels {
  override readonly _isScattered = true;

  _hasTimeAxis(): boolean {
    return Boolean(this._data?.timeAxis);
  }

  override _getDataLabelInfo({ context }: DrawnPoint): LabelInfo {
    const key = this._data?.[this._hasTimeAxis() ? 'valueAxis' : 'valueAxis2']?.metaData[0]?.id;
    return this._infoOf(key, context[key ?? '']);
  }

  /** Above the marker, or beneath one at the top of the plot, which the label would else cover. */
  override _computeDataLabelPosition({ dataPoint, box }: Label): Point {
    return Placement.at(dataPoint.box.y < box.height ? 'down' : 'up', dataPoint.box, box);
  }

  override _isMarker(): boolean {
    return true;
  }
}

export default ScatterDataLabels;
