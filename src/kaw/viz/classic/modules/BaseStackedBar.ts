import type { PlotPoint, Series, SeriesGroups } from '../data/handler/splitMeasureValuesGroups.ts';
import type { Interval } from '../svg/continuousScale.ts';
import Scaler from '../util/Scaler.ts';
import BaseHorizontalBar from './BaseHorizontalBar.ts';
import axisSeries from './plot/axisSeries.ts';
import type { Bar, BarMotion } from './plot/drawBars.ts';
import stackValues, { type Segment } from './plot/stackValues.ts';
import toShares from './plot/toShares.ts';

interface StackedSegment extends Segment<PlotPoint> {
  valueAxis: 0 | 1;
  /** Its place among the series of both axes. */
  series: number;
}

/** Stacked bars, lying or standing: in the band of each category a stack for each value axis. */
export abstract class BaseStackedBar extends BaseHorizontalBar {
  readonly look = { groupClass: 'v-stackedbar', pointClass: () => 'v-datapoint' };
  /** The last series begins at zero, and the first is at the outer end. */
  readonly isReversed: boolean = true;
  /** By category, first the stack of the first value axis. */
  private _stacks: StackedSegment[][] = [];

  override arrange(groups: SeriesGroups): [Interval, Interval] {
    const [first, second] = axisSeries.of(groups);

    this._stacks = Array.from({ length: this.countCategories() }, (_, category) => [
      ...this._stackOf(first, category, 0, 0),
      ...this._stackOf(second, category, 1, first.length),
    ]);
    return [this._endsOf(0), this._endsOf(1)];
  }

  /** Shares always reach from nothing to the whole, whatever the axis asks for. */
  override makeScales(): void {
    super.makeScales();
    if (this.isPercentage()) {
      for (const { scale } of [this._valueAxis1, this._valueAxis2]) {
        Scaler.perfect(scale.domain([0, 1]));
      }
    }
  }

  override barColors(): string[] {
    return (this._stacks[0] ?? []).map(({ series }) => this.colorOf(series));
  }

  override placeBars(): Bar[][] {
    const lanes = this._isDualAxis ? 2 : 1;

    return this._stacks.map((segments, category) =>
      segments.map((segment) => ({
        point: this.datumOf(segment.point, category, segment.series),
        isCovered: segment.isCovered,
        ...this.spanOf(segment, segment.from, segment.to),
        ...this.laneOf(category, segment.valueAxis, lanes),
      })),
    );
  }

  /** What the mark of a segment is bound to. */
  datumOf(point: PlotPoint, _category: number, _series: number): Bar['point'] {
    return point;
  }

  /** New segments grow side by side, and then become a stack. */
  override motion(): BarMotion {
    return {
      growthOf: (bar, category, place) => {
        const grown = { ...bar, ...this.laneOf(category, place, this._stacks[category].length) };
        return [{ ...grown, start: bar.start + bar.foot, length: 0 }, grown];
      },
      delayOf: () => 0,
      duration: this._totalIntervalTime / 2,
    };
  }

  override destroy(): void {
    this._stacks = [];
    super.destroy();
  }

  private _stackOf(
    series: readonly Series[],
    category: number,
    valueAxis: 0 | 1,
    before: number,
  ): StackedSegment[] {
    const points = series.map((ofSeries) => ofSeries[category]);
    const places = this.isReversed ? [...points.keys()].reverse() : [...points.keys()];

    if (this.isPercentage()) {
      toShares(points);
    }
    return stackValues(places.map((place) => points[place])).map((segment, index) => ({
      ...segment,
      valueAxis,
      series: before + places[index],
    }));
  }

  private _endsOf(valueAxis: 0 | 1): Interval {
    const tips = this._stacks
      .flat()
      .filter((segment) => segment.valueAxis === valueAxis)
      .map(({ to }) => ({ val: to }));
    return axisSeries.endsOf(tips);
  }
}

export default BaseStackedBar;
