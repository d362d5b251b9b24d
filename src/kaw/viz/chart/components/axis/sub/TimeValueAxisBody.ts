import type ValueScale from '../../../scales/ValueScale.ts';
import TimeValueLabels from './TimeValueLabels.ts';
import ValueAxisBody from './ValueAxisBody.ts';

/** The body of a value axis with ticks at whole hours, days, months or years. */
export class TimeValueAxisBody extends ValueAxisBody {
  protected override readonly _labels: TimeValueLabels = new TimeValueLabels(this);
  protected override readonly _keepsCloseTicks = true;

  override _getTicks(scale: ValueScale): number[] {
    const [start, end] = scale.getDomain();
    return [...this._labels.textsOf(scale).keys()].filter((time) => time >= start && time <= end);
  }
}

export default TimeValueAxisBody;
