import type { DataContext, SeriesItem } from '../../../framework/chartmodel/types.ts';
import type { SizeFunction } from '../../scales/SizeScaleUtil.ts';
import type { Box } from '../contracts.ts';
import type { HitArea } from '../util/HitTestUtils.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import ScatterPlot from './ScatterPlot.ts';
import HitTests from './scatter/HitTests.ts';
import type { ConfigOptions, PointContext, WrapperConfig } from './types.ts';

/** A scatter plot whose markers have the size of a third measure. A negative one is drawn as a ring. */
export class BubblePlot extends ScatterPlot {
  /** The indexes of the series that were brought to the front, the latest last. */
  _seletedSeries: number[] = [];
  private _widthScale: SizeFunction | undefined;
  private _showsNegatives = true;

  override hitTest(query: HitArea): WrapperConfig[] {
    return HitTests.bubbles(this, query);
  }

  /** Has an effect among very many bubbles only; otherwise their sizes decide. */
  override setLastSeries(context: DataContext, refresh = false): void {
    const index = this._indexOfSeries(context);

    if (index >= 0) {
      this._seletedSeries = [...this._seletedSeries.filter((other) => other !== index), index];
      if (refresh && this._series.length > 1) {
        this.refresh();
      }
    }
  }

  /** Small bubbles lie over large ones; among very many, a series' earlier points over its later. */
  override _pointsFromBottom(): DataPointInfo[] {
    const points = super._pointsFromBottom();
    const rankOf = (point: DataPointInfo) => this._seletedSeries.indexOf(point.getSeriesIndex());

    return this.isBigDataMode()
      ? points.sort(
          (a, b) =>
            rankOf(a) - rankOf(b) ||
            a.getSeriesIndex() - b.getSeriesIndex() ||
            b.getItemIndex() - a.getItemIndex(),
        )
      : points.sort((a, b) => b.getPosition()!.width - a.getPosition()!.width);
  }

  /** A negative bubble that is not to be shown has no place, so it is neither drawn nor hit. */
  override _getPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Box | null {
    return isNegative(raw) && !this._showsNegatives
      ? null
      : super._getPosition(seriesIndex, itemIndex, raw);
  }

  override _getMarkerSize(raw: SeriesItem): number {
    return this._widthScale?.(raw.bubbleWidth) ?? super._getMarkerSize(raw);
  }

  override _buildLightConfig(raw: SeriesItem, position: Box): WrapperConfig {
    const config = super._buildLightConfig(raw, position);

    config.graphic.negativeValue = isNegative(raw);
    return config;
  }

  override _getFillColorConfig(
    config: WrapperConfig,
    context: PointContext | null | undefined,
    options: ConfigOptions,
    raw?: SeriesItem,
  ): WrapperConfig {
    const { graphic } = super._getFillColorConfig(config, context, options, raw);

    if (graphic.negativeValue) {
      const ring = { fillOpacity: 0, opacity: 1, borderColor: graphic.fill, pattern: undefined };
      Object.assign(graphic, ring);
    }
    return config;
  }

  /** The axes make room by the rough size, which falls short where title and legends take much. */
  protected override _widestMarker(): number {
    return this._data?.bubbleSizes?.widest() ?? super._widestMarker();
  }

  protected override _prepare(): void {
    this._widthScale = this._data?.bubbleSizes?.scale();
    this._showsNegatives = this._properties.get('showNegativeValues') !== false;
    super._prepare();
  }
}

function isNegative({ bubbleWidth }: SeriesItem): boolean {
  return Number(bubbleWidth) < 0;
}

export default BubblePlot;
