/** Whether the colour and shape groups of scatter and bubble charts have anything to draw. */
import type { MeasureResult, Series } from '../chartmodel/types.ts';
import TypeUtils from '../common/util/TypeUtils.ts';

const MarkValues = {
  /** Whether both are numbers or, being lists, hold numbers at some common position. */
  hasNoNullValue(a: unknown, b: unknown): boolean {
    if (Array.isArray(a) && Array.isArray(b)) {
      return a.some((entry, index) => MarkValues.hasNoNullValue(entry, b[index]));
    }
    return typeof a === 'number' && typeof b === 'number';
  },

  /** Whether two value feeds have a pair of numbers in the group at that path. */
  at(x: MeasureResult | undefined, y: MeasureResult | undefined, path: readonly number[]): boolean {
    const groupOf = (feed?: MeasureResult) =>
      path.reduce<unknown>(
        (list, index) => (Array.isArray(list) ? list[index] : null),
        feed?.values,
      );
    return MarkValues.hasNoNullValue(groupOf(x), groupOf(y));
  },

  /** On a time axis one value makes a mark. */
  inSeries(series: Series | undefined): boolean {
    return series?.some((item) => TypeUtils.isExist(item?.valueAxis)) ?? false;
  },
};

export default MarkValues;
