import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type ValueScale from '../../../scales/ValueScale.ts';
import type { BarOptions } from '../BarWidthUtils.ts';
import ItemScaleHandler, { type Slot } from '../ItemScaleHandler.ts';
import type { Stretch } from '../types.ts';
import AxisHandler, { type ScaleRequest } from './AxisHandler.ts';
import type { CategoryOptions } from './CategoryHandler.ts';

/** Without an item handler, the period of a time is divided as the bar options say. */
export interface TimeOptions extends BarOptions, CategoryOptions {
  /** The series of one time share a bar. */
  forSingleBar?: boolean;
  /** The finest level of the data. */
  minTimeLevel?: string;
  /** How many units of that level each bar has for itself. */
  step?: number;
}

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const WHOLE: Slot = [0, 1];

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
  ['fiscal_year', 12],
]);

/** Centres the bars of one time on it, within a band that never reaches into the next period. */
export class TimeHandler extends AxisHandler<ValueScale, TimeOptions> {
  /** Points of this shape sit on their time. */
  static readonly POINT_SHAPE = 'line';

  private readonly _items =
    this.options.itemScaleHandler ??
    ItemScaleHandler.get(!this.options.forSingleBar, { ...this.options, forBar: true });
  /** As a share of the range. */
  private _band = 0;

  override init(scale: ValueScale | null, count: number, range: number): void {
    super.init(scale, count, range);
    if (scale) {
      const [start, end] = scale.getDomain();
      const { minTimeLevel, step = 1 } = this.options;
      const period = (SHORTEST_PERIODS.get(minTimeLevel) ?? 1) * step;

      this._band = end > start ? period / (end - start) : 0;
      this._items.init(count);
    }
  }

  /** The value is a time, or the tuple of a time feed. */
  scale(
    value: unknown,
    { index, seriesIndex, shape, dataHandler, rawData }: ScaleRequest,
  ): Stretch {
    const time = Number(Array.isArray(value) ? DataUtils.getDimensionParsedValue(value[0]) : value);
    const middle = this._scale?.scale(dataHandler?.add(index, time) ?? time) ?? Number.NaN;
    if (this.options.alignment === 'center') {
      return [middle * this._range, 0];
    }
    const [from, to] = this._items.get(seriesIndex, rawData) ?? WHOLE;
    const shift = shape === TimeHandler.POINT_SHAPE ? 0 : from - 0.5;

    return [(middle + shift * this._band) * this._range, (to - from) * this._band * this._range];
  }
}

export default TimeHandler;
