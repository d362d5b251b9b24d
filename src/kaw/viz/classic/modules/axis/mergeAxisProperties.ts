import ObjectUtils from '../../../framework/common/util/ObjectUtils.ts';
import axisShare from './axisShare.ts';
import type { AxisProperties } from './contract.ts';

/** Merges what is new into the properties of an axis, and puts right what cannot be used as it is. */
function mergeAxisProperties(present: AxisProperties, changes: AxisProperties): void {
  const { color, gridline, scale, label } = changes;

  ObjectUtils.extendByRepalceArray(true, present, changes);
  if (scale?.fixedRange === true) {
    for (const end of ['minValue', 'maxValue'] as const) {
      if (Number.isNaN(Number(scale[end]))) {
        present.scale![end] = Number.NaN;
      }
    }
  }
  if (color) {
    present.customizedColor = color;
  }
  if (gridline) {
    present.initializeFirstLine ||= 'showFirstLine' in gridline;
    present.initializeLastLine ||= 'showLastLine' in gridline;
  }
  // a chart has a list of formats for each of its measures
  const [format] = [label?.formatString].flat();
  if (Array.isArray(format)) {
    present.label!.formatString = format[0];
  }
  present.maxSizeRatio = axisShare.parse(present.maxSizeRatio);
  present.hideTitleFirst ??= true;
}

export default mergeAxisProperties;
