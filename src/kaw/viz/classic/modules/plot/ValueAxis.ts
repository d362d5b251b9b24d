import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type { ContinuousScale, Interval } from '../../svg/continuousScale.ts';
import scale from '../../svg/scale.ts';
import Scaler from '../../util/Scaler.ts';

/** An end that is no number is left to the data. */
export interface DataRange {
  min?: unknown;
  max?: unknown;
  /** "axis" when the user has fixed the range there. */
  from?: string;
}

/**
 * What a plot knows of one of its value axes: the scale, and how far it reaches. The data says that, until
 * somebody gives a range. One that was fixed on the axis stays when new data comes.
 */
export class ValueAxis {
  /** The headroom of plots with markers. */
  static readonly FOR_MARKERS = 5;

  scale: ContinuousScale = scale.linear();
  /** Pixels beyond the values that stay free for what is larger than its value. */
  headroom = 0;
  /** Both are 0 when there are no values but zeros. */
  private _values: Interval = [0, 0];
  private _given: Partial<Interval> | null = null;
  private _isManual = false;

  setDataEnds(lowest: number, highest: number): void {
    this._values = [lowest, highest];
    if (!this._isManual) {
      this._given = null;
    }
  }

  /** Null gives back what was fixed on the axis. Answers whether anything has changed. */
  setRange(range: DataRange | null): boolean {
    if (range === null) {
      const wasManual = this._isManual;
      this._given = wasManual ? null : this._given;
      this._isManual = false;
      return wasManual;
    }
    const given = [range.min, range.max].map((end) =>
      TypeUtils.isNumeric(end) ? Number(end) : undefined,
    ) as Partial<Interval>;

    if (!this._complete(given)) {
      return false;
    }
    this._given = given;
    this._isManual ||= range.from === 'axis';
    return true;
  }

  /** A given range of which the present data leaves nothing does not count. */
  ends(): Interval {
    return this._fixedEnds() ?? this._endsOfData();
  }

  /** Whether the ends stay as they are, and are not rounded to ticks. */
  isFixed(): boolean {
    return this._isManual && this._fixedEnds() !== undefined;
  }

  hasExtent(): boolean {
    const [lowest, highest] = this.ends();
    return lowest !== 0 || highest !== 0;
  }

  /** Those that the axis has by itself, before they are rounded. */
  protected automaticEnds(): Interval {
    return this._endsOfData();
  }

  /** Zero stays where it is, so that marks stand on the edge of the plot. */
  private _endsOfData(): Interval {
    const [lowest, highest] = this._values;
    const [first, last] = this.scale.range();
    const length = Math.abs(last - first);
    const more = length > 0 ? ((highest - lowest) * this.headroom) / length : 0;

    return [lowest < 0 ? lowest - more : lowest, highest > 0 ? highest + more : highest];
  }

  private _fixedEnds(): Interval | undefined {
    return this._given ? this._complete(this._given) : undefined;
  }

  /** Open ends are those that the axis would have by itself. */
  private _complete([min, max]: Partial<Interval>): Interval | undefined {
    const [lowest, highest] = this.automaticEnds();
    const isClosed = min !== undefined && max !== undefined;
    const [first, last] = isClosed
      ? [min, max]
      : Scaler.perfect(
          scale
            .linear()
            .domain(lowest === highest ? [0, 1] : [lowest, highest])
            .range(this.scale.range()),
        ).domain();
    const ends: Interval = [min ?? first, max ?? last];

    return ends[1] > ends[0] ? ends : undefined;
  }
}

export default ValueAxis;
