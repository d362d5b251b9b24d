import BarWidthUtils from '../../chart/components/plots/BarWidthUtils.ts';
import type { SeriesGroups } from '../data/handler/splitMeasureValuesGroups.ts';
import type { Interval } from '../svg/continuousScale.ts';
import type Transition from '../svg/Transition.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import clusters, { type BarPoint } from './plot/clusters.ts';
import type { Extent } from './plot/directions.ts';
import drawBars, { type Bar, type BarLook, type BarMotion } from './plot/drawBars.ts';
import type { MarkLook } from './plot/markStates.ts';
import SeriesPlot from './plot/SeriesPlot.ts';

/** Between bars and beside them, in multiples of a bar. */
const SPACING = { barSpacing: 1, groupSpacing: 1, innerGroupSpacing: 0.125 };
/** In milliseconds, for each bar of a new drawing. */
const LOADING_DURATION = 250;

/** Clustered bars, lying or standing: a band for each category, and in it a bar for each series. */
export abstract class BaseHorizontalBar extends SeriesPlot {
  /** By category. */
  _seriesData: BarPoint[][] = [];
  _shapePalette = ['squareWithRadius'];
  /** In milliseconds, for all bars together. */
  _totalIntervalTime = 1000;
  private _isRound = false;

  abstract get look(): Pick<BarLook, 'groupClass' | 'pointClass'>;

  arrange(groups: SeriesGroups): [Interval, Interval] {
    this._seriesData = clusters.arrange(groups);
    return [clusters.endsOf(this._seriesData, 0), clusters.endsOf(this._seriesData, 1)];
  }

  shapePalette(): string[] {
    return this._shapePalette;
  }

  fillOf(fillColor: string): string {
    const { drawingEffect } = this._props;
    const direction = this.direction.isLying ? 'vertical' : 'horizontal';
    return this._effectManager.register({ drawingEffect, fillColor, direction });
  }

  /** Round corners would cut a border. */
  override get markLook(): MarkLook {
    return { effects: this._isRound ? null : this._effectManager };
  }

  draw(options: RenderOptions): Transition[] {
    const bars = this.placeBars();
    const colors = this.barColors();

    for (const category of bars) {
      for (const [place, { point }] of category.entries()) {
        point.fillColor = colors[place];
      }
    }
    this._isRound = this._props.isRoundCorner && bars[0]?.[0]?.thickness >= 1;
    const look = {
      ...this.look,
      direction: this.direction,
      fills: colors.map((color) => this.fillOf(color)),
      isRound: this._isRound,
    };
    return drawBars(this, bars, look, this.isAnimated(options) ? this.motion() : undefined);
  }

  override destroy(): void {
    this._seriesData = [];
    super.destroy();
  }

  /** By the place of a bar in its category. */
  barColors(): string[] {
    return this.colors();
  }

  placeBars(): Bar[][] {
    return this._seriesData.map((points, category) =>
      points.map((point, place) => ({
        point,
        ...this.spanOf(point, 0, point.val ?? 0),
        ...this.laneOf(category, place, points.length),
      })),
    );
  }

  /** What lies between two values of its axis. */
  spanOf(
    part: { valueAxis: 0 | 1 },
    from: number,
    to: number,
  ): Pick<Bar, 'start' | 'length' | 'foot'> {
    const { scale } = this.axisOf(part);
    const [foot, tip] = [scale(from), scale(to)];
    const start = Math.min(foot, tip);

    return { start, length: Math.abs(tip - foot), foot: foot - start };
  }

  /** The part of its band that one of several bars has, side by side. */
  laneOf(category: number, place: number, count: number): Pick<Extent, 'side' | 'thickness'> {
    const band = this.bandOf(category);
    const { barWidth, gap, itemWidth } = BarWidthUtils.getBarInfo(count, SPACING);

    return {
      side: band.side + band.thickness * (gap + place * itemWidth),
      thickness: band.thickness * barWidth,
    };
  }

  /** What a category has of its axis. */
  bandOf(category: number): Pick<Extent, 'side' | 'thickness'> {
    return { side: this._categoryScale(category), thickness: this._categoryScale.rangeBand() };
  }

  /** New bars grow out of the zero line, one after another; others move together. */
  motion(): BarMotion {
    const isNew = this.isNewDrawing();
    const interval = isNew ? this._totalIntervalTime / this._seriesData.flat().length : 0;

    return {
      growthOf: (bar) => [{ ...bar, start: bar.start + bar.foot, length: 0 }],
      delayOf: (position) => position * interval,
      duration: isNew ? LOADING_DURATION : this._totalIntervalTime,
    };
  }
}

export default BaseHorizontalBar;
