import Constants from '../../framework/common/util/Constants.ts';
import NumberUtils from '../../framework/common/util/NumberUtils.ts';
import { BaseScale } from './BaseScale.ts';

/** The empty pair is the range of what has no number; it comes last. */
export type ValueInterval = [start: number, end: number] | [];

export interface IntervalInfo {
  isLeftOpen?: boolean;
  isRightOpen?: boolean;
  /** Of the data points that fall into the range. */
  dpPaths?: unknown[];
}

/** Ranges of values with a colour each. The lists match by position. */
export interface QuantizeColorSet {
  domain?: ValueInterval[];
  domainInfo?: IntervalInfo[];
  range?: string[];
  nullColor?: string | null;
  /** The ranges as a legend shows them: an open outer end is the largest number there is. */
  legendValues?: [lower: number, upper: number][];
}

/** Colours a value by the range that it falls into. */
export class QuantizeScale extends BaseScale<ValueInterval, string> {
  private _set: QuantizeColorSet;

  constructor(set: QuantizeColorSet) {
    super(set.domain ?? [], set.range ?? []);
    this._type = 'quantize';
    this._set = set;
  }

  /** A number outside all ranges takes the colour of the last. */
  scale(value: unknown): string {
    const { nullColor, domainInfo } = this._set;
    if (nullColor && NumberUtils.isNoValue(value)) {
      return nullColor;
    }
    const number = Number(value);
    const colors = this._range.length > 0 ? this._range : Constants.COLOR.KAWColorSingleAxis;
    const position = this._domain.findIndex(
      ([start = Number.NaN, end = Number.NaN], index) =>
        !this._domain[index + 1]?.length ||
        (number >= start && number < end) ||
        (number === start && !domainInfo?.[index]?.isLeftOpen) ||
        (number === end && !domainInfo?.[index]?.isRightOpen),
    );
    return colors[Math.max(position, 0) % colors.length];
  }

  getLegendValues(): [lower: number, upper: number][] {
    return this._set.legendValues ?? [];
  }

  override destroy(): void {
    super.destroy();
    this._set = {};
  }
}

export default QuantizeScale;
