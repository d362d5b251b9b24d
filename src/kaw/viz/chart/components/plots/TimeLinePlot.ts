import type { DataContext, SeriesItem } from '../../../framework/chartmodel/types.ts';
import type { Box } from '../contracts.ts';
import LinePlot from './LinePlot.ts';
import TimePlotHelper from './TimePlotHelper.ts';
import type { ConfigOptions, PointContext, WrapperConfig } from './types.ts';

/** Where and how one point is drawn, for those who cannot ask its node. */
export interface RenderInfo
  extends Pick<WrapperConfig, 'dataId' | 'seriesIndex' | 'graphic' | 'data'> {
  itemIndex: number;
  context: DataContext | undefined;
  width: number;
  height: number;
}

/**
 * Lines over a time axis. Where the points lie too close for markers, these are hidden; or with
 * "marker.hoverOnlyMode" not made at all, but for the points of callouts.
 */
export class TimeLinePlot extends LinePlot {
  override isBigDataMode(): boolean {
    return Boolean(this._properties.get('marker.hoverOnlyMode')) && this._isDense();
  }

  /** One record for each point that is shown. */
  getDataPointsRenderInfo(): RenderInfo[] {
    const shown = new Set(this._dataPointContext);

    return this._series
      .flatMap((series) => series?.getDataPoints() ?? [])
      .flatMap((point) => {
        const config = point?.getConfig();
        if (!point || !config || !shown.has(config)) {
          return [];
        }
        const { dataId, seriesIndex, graphic, data, rawData } = config;
        const { size = 0 } = graphic;
        const [itemIndex, context] = [point.getItemIndex(), rawData?.dp?.context()];

        return {
          dataId,
          seriesIndex,
          itemIndex,
          graphic,
          data,
          context,
          width: size,
          height: size,
        };
      });
  }

  override _calMarkProps(): void {
    super._calMarkProps();
    this._isMarkerVisible =
      Boolean(this._properties.get('marker.visible')) && (this._isBigData || !this._isDense());
  }

  /** The points of big data are spared all rules but those of their series. */
  override _buildWrapperConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
    options: ConfigOptions = {},
  ): WrapperConfig {
    const config = this._isBigData
      ? this._buildLightConfig(raw, position, context, options)
      : super._buildWrapperConfig(raw, position, context, options);

    config.graphic.size = this._getMarkerSize();
    return config;
  }

  private _buildLightConfig(
    raw: SeriesItem,
    position: Box,
    context: PointContext | null | undefined,
    { seriesStyle }: ConfigOptions,
  ): WrapperConfig {
    const config = {
      ...this._buildConfig(raw, position, context),
      rawData: raw,
      dataId: raw.dp?.id,
    };

    config.graphic.fill = seriesStyle?.color ?? config.graphic.fill;
    this._styles.mapColors(config);
    return config;
  }

  private _isDense(): boolean {
    const count = TimePlotHelper.getMaxSeriesLength(this._getSeries());
    return TimePlotHelper.isBigDensityMode(this._realSize.width, count);
  }
}

export default TimeLinePlot;
