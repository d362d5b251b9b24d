import Constants from '../../../framework/common/util/Constants.ts';
import TimeUtil, { type TimeValue } from '../../../framework/common/util/TimeUtil.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type TimeScale from '../../scales/TimeScale.ts';
import type { Size } from '../contracts.ts';
import AxisContainer, { type AxisData } from './AxisContainer.ts';
import TimeAxisBody, { type TimeAxisOptions } from './sub/TimeAxisBody.ts';

export interface TimeAxisData extends AxisData {
  /** With the range [0, 1]. */
  scale?: TimeScale;
}

/** A continuous axis of time below a plot. */
export class TimeAxis extends AxisContainer<TimeAxisData, TimeAxisBody> {
  constructor(runtime: Runtime, options: TimeAxisOptions) {
    super(runtime, options, new TimeAxisBody(runtime, options));
    // its labels cannot be cut, and tell more than its title
    this._children.get(Constants.AXIS.TITLE_NAME)!.option.priority = 3;
  }

  override setData(data: TimeAxisData, hasNegativeValue?: boolean): this {
    if (hasNegativeValue !== undefined) {
      this.setHasNegativeValue(hasNegativeValue);
    }
    super.setData(data);
    this._updateData(this._getSizeInfo());
    return this;
  }

  setHasNegativeValue(hasNegativeValue: boolean): void {
    this._body.setHasNegativeValue(hasNegativeValue);
  }

  /** The date and the time of day as the axis writes them. */
  getFormatTimeValue(value: TimeValue): { day: string; time: string | null } {
    const [day = '', time] = this._body.getTimeValueFormat(value);
    return { day, time: time || null };
  }

  /** Until one period of the data's finest level fills the plot. */
  getMaxZoomRatio(): number {
    const [start = 0, end = 0] = this._data?.scale?.getDomain() ?? [];
    const [finest] = TimeUtil.normalizeLevels(this._runtime.statusManager().get('timeLevels'));

    return Math.max(1, (end - start) / TimeUtil.getPeriod(finest));
  }

  override _updateData(size: Size): void {
    const scale = this._data?.scale;

    super._updateData(size);
    if (scale) {
      this._body.setData(scale.copyWith(scale.getDomain(), [0, size.width]));
    }
  }
}

export default TimeAxis;
