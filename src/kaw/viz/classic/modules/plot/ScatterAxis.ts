import type { Interval, TimeScale } from '../../svg/continuousScale.ts';
import scale from '../../svg/scale.ts';
import Scaler from '../../util/Scaler.ts';
import ValueAxis, { type DataRange } from './ValueAxis.ts';

interface TimeRange extends DataRange {
  /** Those that the user has chosen for an axis of times. */
  ticks?: readonly unknown[];
}

/** An axis on which marks lie by a measure of their own: it reaches somewhat farther than its values. */
export class ScatterAxis extends ValueAxis {
  kind: 'linear' | 'log' | 'time' = 'linear';
  /** How much farther, as a share. */
  margin = 0;
  /** Ends that stand in for those of the data. */
  wanted: Interval | null = null;
  private _ticks: TimeRange['ticks'];

  override setRange(range: TimeRange | null): boolean {
    const hasChanged = super.setRange(range);

    if (hasChanged) {
      this._ticks = range?.ticks;
    }
    return hasChanged;
  }

  /** A new scale over the range. Ends that nobody has fixed become ticks. */
  rescale(range: Interval): void {
    const isFixed = this.isFixed();
    const ends = isFixed ? this.ends() : this.automaticEnds(this.ends());
    const isEmpty = ends.every((end) => end === 0);

    this.scale = scale[this.kind]()
      .domain(isEmpty ? [0, 1] : ends)
      .range(range);
    if (this.kind === 'time') {
      Object.assign(this.scale, { userTicks: isFixed ? this._ticks : undefined });
      Scaler.perfectTime(this.scale as TimeScale);
    } else if (isFixed) {
      Scaler.getRoughTickNum(this.scale);
    } else {
      Scaler.perfect(this.scale);
    }
  }

  protected override automaticEnds(ends = super.automaticEnds()): Interval {
    const [lowest, highest] = this.wanted ?? ends;

    if (this.kind === 'time') {
      const more = lowest === highest ? 1 : Math.trunc((highest - lowest) * this.margin);
      return [lowest - more, highest + more];
    }
    const factor = 1 + this.margin;
    return [
      lowest > 0 ? lowest / factor : lowest * factor,
      highest > 0 ? highest * factor : highest / factor,
    ];
  }
}

export default ScatterAxis;
