import type { LabelKind } from '../datalabels/buildDataLabelText.ts';
import type DrawnPoint from '../datalabels/DrawnPoint.ts';
import type { LabelInfo } from '../datalabels/types.ts';

/** What the labels of 100% charts say: the value, its share of the category, or both. */
const PercentageDataLabelUtil = {
  getTypes(type: string | null | undefined): LabelKind[] {
    if (type === 'valueAndPercentage' || type === 'valueAxisAndPercentage') {
      return ['value', 'percentage'];
    }
    return [type === 'percentage' ? 'percentage' : 'value'];
  },

  mergeDataLabels([first = '', share]: (string | undefined)[]): string {
    return share ? `${first} (${share})` : first;
  },

  /** The node's share goes first, since the data may have a field of its own named "percentage". */
  getDataLabelInfo({ data, context }: DrawnPoint, plain: LabelInfo): LabelInfo {
    const share = data.percentageValue ?? context.percentage;
    return { ...plain, percentage: typeof share === 'number' ? Math.abs(share) : null };
  },
};

export default PercentageDataLabelUtil;
