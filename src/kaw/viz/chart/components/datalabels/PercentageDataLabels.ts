import PercentageDataLabelUtil from '../util/PercentageDataLabelUtil.ts';
import type DrawnPoint from './DrawnPoint.ts';
import StackedDataLabels from './StackedDataLabels.ts';
import type { LabelInfo } from './types.ts';

/** The labels of 100% columns and bars. */
export class PercentageDataLabels extends StackedDataLabels {
  override readonly _wording = PercentageDataLabelUtil;

  override _getDataLabelInfo(point: DrawnPoint): LabelInfo {
    return PercentageDataLabelUtil.getDataLabelInfo(point, super._getDataLabelInfo(point));
  }

  /** The stacks fill the plot, so there is no room beyond them. */
  override _showsTotals(): boolean {
    return false;
  }
}

export default PercentageDataLabels;
