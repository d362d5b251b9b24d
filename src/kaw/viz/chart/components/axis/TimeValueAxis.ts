import type Runtime from '../../../framework/core/Runtime.ts';
import type { Size } from '../contracts.ts';
import type { AxisOptions } from './sub/AxisComponent.ts';
import TimeValueAxisBody from './sub/TimeValueAxisBody.ts';
import ValueAxis from './ValueAxis.ts';

/** A value axis whose values are times. Its scale brings the plan of its ticks: their unit, gap and number. */
export class TimeValueAxis extends ValueAxis {
  constructor(runtime: Runtime, options: AxisOptions) {
    super(runtime, options, new TimeValueAxisBody(runtime, options));
  }

  override _updateData(size: Size): void {
    super._updateData(size);

    const [given, inPixels] = [this._data?.scale, this._body.getData()];
    if (given && inPixels) {
      const { tickNum, timeUnit, timeUnitGap } = given;
      Object.assign(inPixels, { tickNum, timeUnit, timeUnitGap });
    }
  }
}

export default TimeValueAxis;
