import type { DimensionValue } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';
import TimeUtil from '../../framework/common/util/TimeUtil.ts';
import { ValueScale } from './ValueScale.ts';

/** Maps times linearly: milliseconds since 1970, or the quantities of fiscal time. */
export class TimeScale extends ValueScale {
  /** Takes a time, a member of a time feed or its tuple. Beside a domain of one time all is infinitely far. */
  override scale(value: unknown): number {
    const member: DimensionValue = Array.isArray(value) ? value[0] : value;
    const time = Number(
      member instanceof Date ? member : DataUtils.getDimensionParsedValue(member),
    );
    const [start, end] = this._domain;

    return start === end && time !== start
      ? (time - start) * Number.POSITIVE_INFINITY
      : super.scale(time);
  }

  override normalizeValue(value: unknown): number {
    return TimeUtil.toTime(value);
  }

  /** A scale with the same fixed ends and the same data bound. */
  copyWith(domain: readonly number[], range: readonly number[] = this._range): TimeScale {
    return new TimeScale(domain, range, this.getDomainFixed(), { dataBound: this.getDataBound() });
  }
}

export default TimeScale;
