import BarWidthUtils from '../../chart/components/plots/BarWidthUtils.ts';
import splitMeasureValuesGroups, {
  type SeriesGroups,
} from '../data/handler/splitMeasureValuesGroups.ts';
import type Transition from '../svg/Transition.ts';
import BaseGesture from './BaseGesture.ts';
import axisSeries from './plot/axisSeries.ts';
import type { RenderOptions } from './plot/BasePlot.ts';
import clusters, { type BarPoint } from './plot/clusters.ts';
import drawBars, { type Bar, type BarLook } from './plot/drawBars.ts';
import type { MarkLook } from './plot/markStates.ts';
import type { Timing } from './plot/roundCorners.ts';
import seriesColors from './plot/seriesColors.ts';

/** Between bars and beside them, in multiples of a bar. */
const SPACING = { barSpacing: 1, groupSpacing: 1, innerGroupSpacing: 0.125 };
/** In milliseconds, for each bar of a new drawing. */
const LOADING_DURATION = 250;

/** Clustered bars, lying or standing: a band for each category, and in it a bar for each series. */
export abstract class BaseHorizontalBar extends BaseGesture {
  /** By category. */
  _seriesData: BarPoint[][] = [];
  _shapePalette = ['squareWithRadius'];
  /** In milliseconds, for all bars together. */
  _totalIntervalTime = 1000;
  private _series: SeriesGroups = axisSeries.NONE;
  private _isRound = false;

  abstract get look(): Pick<BarLook, 'groupClass' | 'pointClass'>;

  parseData(): void {
    const series = splitMeasureValuesGroups(this._data!);
    const bars = clusters.arrange(series);
    const [before] = this._seriesData;

    this._dataStructureChange ||=
      bars.length !== this._seriesData.length || bars[0]?.length !== before?.length;
    this._dataValueChange = true;
    this._series = series;
    this._seriesData = bars;
    this._isDualAxis = Boolean(series.MG2 ?? series.color);
    this._valueAxis1.setDataEnds(...clusters.endsOf(bars, 0));
    this._valueAxis2.setDataEnds(...clusters.endsOf(bars, 1));
  }

  countCategories(): number {
    return this._seriesData.length;
  }

  /** For the legend, in its order. */
  colorPalette(): string[] {
    return seriesColors.inLegendOrder(this._colors(), this._series);
  }

  shapePalette(): string[] {
    return this._shapePalette;
  }

  fillOf(fillColor: string): string {
    const { drawingEffect } = this._props;
    const direction = this.direction.isLying ? 'vertical' : 'horizontal';
    return this._effectManager.register({ drawingEffect, fillColor, direction });
  }

  /** Round corners would cut them. */
  override get markLook(): MarkLook {
    return { effects: this._isRound ? null : this._effectManager };
  }

  draw(options: RenderOptions): Transition[] {
    const isNew = this.isNewDrawing();
    const bars = this._placeBars();
    const colors = this._colors();

    for (const [place, color] of colors.entries()) {
      for (const category of this._seriesData) {
        category[place].fillColor = color;
      }
    }
    this._isRound = this._props.isRoundCorner && bars[0]?.[0]?.thickness >= 1;
    const look = {
      ...this.look,
      direction: this.direction,
      fills: colors.map((color) => this.fillOf(color)),
      isRound: this._isRound,
      isNew,
    };
    return drawBars(this, bars, look, this.isAnimated(options) ? this._timing(isNew) : undefined);
  }

  override destroy(): void {
    this._seriesData = [];
    super.destroy();
  }

  /** One for each series, in the order of the bars. */
  private _colors(): string[] {
    return seriesColors.inDrawingOrder(this._series, this._props);
  }

  private _placeBars(): Bar[][] {
    const band = this._categoryScale.rangeBand();
    const count = this._seriesData[0]?.length ?? 0;
    const { barWidth, gap, itemWidth } = BarWidthUtils.getBarInfo(count, SPACING);
    const scales = [this._valueAxis1.scale, this._valueAxis2.scale];

    return this._seriesData.map((points, category) =>
      points.map((point, place) => {
        const scale = scales[point.valueAxis];
        const zero = scale(0);
        const end = scale(point.val ?? 0);
        const start = Math.min(zero, end);

        return {
          point,
          start,
          length: Math.abs(end - zero),
          zero: zero - start,
          side: this._categoryScale(category) + band * (gap + place * itemWidth),
          thickness: band * barWidth,
        };
      }),
    );
  }

  /** New bars come one after another, others move together. */
  private _timing(isNew: boolean): Timing {
    const interval = this._totalIntervalTime / this._seriesData.flat().length;
    return isNew
      ? { delay: (index) => index * interval, duration: LOADING_DURATION }
      : { delay: () => 0, duration: this._totalIntervalTime };
  }
}

export default BaseHorizontalBar;
