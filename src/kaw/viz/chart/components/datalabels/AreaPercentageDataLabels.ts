/*
 * Labels 100% areas with the placement of AreaDataLabels but the wording of
 * PercentageDataLabelUtil, which receives the inherited label info together with the point and
 * returns the final one.
 */
import PercentageDataLabelUtil from '../util/PercentageDataLabelUtil.ts';
import AreaDataLabels from './AreaDataLabels.ts';
import type DrawnPoint from './DrawnPoint.ts';
import type { LabelInfo } from './types.ts';

/** The labels of 100% areas. */
export class AreaPercentageDataLabels extends AreaDataLabels {
  override readonly _wording = PercentageDataLabelUtil;

  override _getDataLabelInfo(point: DrawnPoint): LabelInfo {
    return PercentageDataLabelUtil.getDataLabelInfo(point, super._getDataLabelInfo(point));
  }
}

export default AreaPercentageDataLabels;
