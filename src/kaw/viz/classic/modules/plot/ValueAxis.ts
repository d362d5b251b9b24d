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
 * What a plot knows of one of its value axes: the scale, and how far it reaches. The data says that, unless
 * somebody gives a range. One that the user has fixed on the axis goes before all, and stays when new data
 * comes; any other holds until the data changes, or what is fixed.
 */
export class ValueAxis {
  /** The headroom of plots with markers. */
  static readonly FOR_MARKERS = 5;

  scale: ContinuousScale = scale.linear();
  /** Pixels beyond the values that stay free for what is larger than its value. */
  headroom = 0;
  /** The axis reaches at least so far, whatever the data. */
  reach: Interval | null = null;
  /** Both are 0 when there are no values but zeros. */
  private _values: Interval = [0, 0];
  private _fixed: Partial<Interval> | null = null;
  private _given: Partial<Interval> | null = null;

  setDataEnds(lowest: number, highest: number): void {
    this._values = [lowest, highest];
    this._given = null;
  }

  /** Null gives back what was fixed on the axis. Answers whether anything has changed. */
  setRange(range: DataRange | null): boolean {
    const isFixed = range?.from === 'axis';
    const ends = range && endsOf(range);

    if (!ends) {
      const wasFixed = this._fixed !== null;
      this._given = wasFixed ? null : this._given;
      this._fixed = null;
      return wasFixed;
    }
    if (isFixed && String(ends) !== String(this._fixed)) {
      this._given = null;
    }
    if (!this._complete(ends)) {
      return false;
    }
    this[isFixed ? '_fixed' : '_given'] = ends;
    return true;
  }

  /** A range of which the present data leaves nothing does not count. */
  ends(): Interval {
    return this._complete(this._fixed) ?? this._complete(this._given) ?? this._endsOfData();
  }

  /** Whether the ends stay as they are, and are not rounded to ticks. */
  isFixed(): boolean {
    return this._complete(this._fixed) !== undefined;
  }

  /** Whether the scale has no place for one of the values; for any of the data without an argument. */
  leavesOut(values: readonly number[] = this._values): boolean {
    const [lowest, highest] = this.scale.domain();
    return values.some((value) => value < lowest || value > highest);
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
    const [least, most] = this.reach ?? this._values;
    const lowest = Math.min(this._values[0], least);
    const highest = Math.max(this._values[1], most);
    const [first, last] = this.scale.range();
    const length = Math.abs(last - first);
    const more = length > 0 ? ((highest - lowest) * this.headroom) / length : 0;

    return [lowest < 0 ? lowest - more : lowest, highest > 0 ? highest + more : highest];
  }

  /** Open ends are those that somebody has given, or that the axis would have by itself. */
  private _complete(range: Partial<Interval> | null): Interval | undefined {
    if (!range) {
      return undefined;
    }
    const [min = this._given?.[0], max = this._given?.[1]] = range;
    const isClosed = min !== undefined && max !== undefined;
    const [first, last] = isClosed ? [min, max] : this._automaticTicks();
    const ends: Interval = [min ?? first, max ?? last];

    return ends[1] > ends[0] ? ends : undefined;
  }

  private _automaticTicks(): Interval {
    const [lowest, highest] = this.automaticEnds();
    const own = scale
      .linear()
      .domain(lowest === highest ? [0, 1] : [lowest, highest])
      .range(this.scale.range());
    return Scaler.perfect(own).domain() as Interval;
  }
}

/** An end that is no number is open. */
function endsOf({ min, max }: DataRange): Partial<Interval> {
  return [min, max].map((end) =>
    TypeUtils.isNumeric(end) ? Number(end) : undefined,
  ) as Partial<Interval>;
}

export default ValueAxis;
