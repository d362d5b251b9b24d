import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import BarWidthUtils, { type BarInfo, type BarOptions } from '../BarWidthUtils.ts';
import type { Stretch } from '../types.ts';
import AxisHandler, { type ScaleRequest } from './AxisHandler.ts';

export interface TimeOptions extends BarOptions {
  /** The series of one time share a bar. */
  forSingleBar?: boolean;
  /** The finest level of the data. */
  minTimeLevel?: string;
  showAsUTC?: boolean;
}

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** The shortest that a period of each level can be. Fiscal periods are counted, so theirs is 1. */
const SHORTEST_PERIODS = new Map<string | undefined, number>([
  ['second', 1000],
  ['minute', 60_000],
  ['hour', HOUR],
  ['day', DAY],
  ['week', 7 * DAY],
  ['month', 28 * DAY],
  ['quarter', 90 * DAY],
  ['halfyear', 181 * DAY],
  ['year', 365 * DAY],
]);

/** Centres the bars of one time on it, within a slot that never reaches into the next period. */
export class TimeHandler extends AxisHandler<ValueScale, TimeOptions> {
  /** Points of this shape sit on their time. */
  static readonly POINT_SHAPE = 'line';

  private _slot = 0;
  private _bars: BarInfo = { barWidth: 0, gap: 0, itemWidth: 0 };

  override init(scale: ValueScale | null, count: number, range: number): void {
    super.init(scale, count, range);
    if (scale) {
      const [first] = scale.getDomain();
      const period = SHORTEST_PERIODS.get(this.options.minTimeLevel) ?? 1;
      this._slot = Math.abs(scale.scale(first + period) - scale.scale(first));
      this._bars = BarWidthUtils.getBarInfo(this.options.forSingleBar ? 1 : count, this.options);
    }
  }

  /** The value is a time, or the tuple of a time feed. */
  scale(value: unknown, { index, seriesIndex, shape, dataHandler }: ScaleRequest): Stretch {
    const time = Number(Array.isArray(value) ? DataUtils.getDimensionParsedValue(value[0]) : value);
    const middle = this._scale?.scale(dataHandler?.add(index, time) ?? time) ?? Number.NaN;
    const { barWidth, gap, itemWidth } = this._bars;
    const column = this.options.forSingleBar ? 0 : seriesIndex;
    const shift = shape === TimeHandler.POINT_SHAPE ? 0 : gap + column * itemWidth - 0.5;

    return [(middle + shift * this._slot) * this._range, barWidth * this._slot * this._range];
  }
}

export default TimeHandler;
