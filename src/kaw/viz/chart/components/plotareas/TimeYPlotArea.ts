import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import FiscalUtil from '../../../framework/common/util/FiscalUtil.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import TimeScale from '../../scales/TimeScale.ts';
import TimeScaleUtil, { type TimeSpan } from '../../scales/TimeScaleUtil.ts';
import type ValueScale from '../../scales/ValueScale.ts';
import type { ChartData, RawData, ValueFeed } from '../../views/ChartData.ts';
import TimeAxis from '../axis/TimeAxis.ts';
import type { LayoutResult, Point, RenderOptions } from '../contracts.ts';
import BaseColumnPlot from '../plots/BaseColumnPlot.ts';
import TYPlotFactory from '../plots/TYPlotFactory.ts';
import type { PlotClass } from './Plot.ts';
import applyTimeWindow from './time/applyTimeWindow.ts';
import TimeDomains from './time/TimeDomains.ts';
import ValueAxisSync from './time/ValueAxisSync.ts';
import XYPlotArea, { type PlotAreaOptions } from './XYPlotArea.ts';

export interface TimePlotAreaOptions extends PlotAreaOptions {
  rawData?: RawData | null;
}

export interface TimeDataRange {
  /** The time under the id of its field. */
  start: Record<string, number>;
  end: Record<string, number>;
  /** The texts of both; without a time axis, the percentages. */
  displayValues: Record<'start' | 'end', unknown>;
}

/**
 * A plot area whose marks stand on a continuous axis of time. It widens that axis until the outermost
 * marks fit, and turns a window of times into a zoom and an offset.
 */
export class TimeYPlotArea extends XYPlotArea {
  declare readonly _options: TimePlotAreaOptions;
  declare readonly _categoryAxis: TimeAxis;
  /** The last window was widened to whole periods. */
  isTruncatedWindowInput = false;
  /** The times of the data and of the forecasts, before any room for marks. */
  private _timeOriginalDomain: readonly number[] = [];
  private readonly _sync = new ValueAxisSync(this);

  override updateValueScale(): ChartData | null {
    const data = super.updateValueScale();

    if (data?.timeAxis && data !== this._data) {
      const { scale } = data.timeAxis;

      this._timeOriginalDomain = scale.getDomain();
      if (this.isColumnLike()) {
        const domain = TimeDomains.forColumns(this, scale.getDomain());
        data.timeAxis = { ...data.timeAxis, scale: scale.copyWith(domain) };
      }
    }
    return data;
  }

  /** The room for the markers of a line is so many pixels, and so less time the wider the plot is. */
  override zoom(ratio: Partial<Point>): void {
    const data = this._plot.getData();

    if (data?.timeAxis && this._isLineChart()) {
      const width = ratio.x ? ratio.x * this._plot.getSize().width : this._plot.getRealSize().width;
      const domain = TimeDomains.forLines(this, this._timeOriginalDomain, width);
      const timeAxis = { ...data.timeAxis, scale: data.timeAxis.scale.copyWith(domain) };

      this._categoryAxis.setData(timeAxis);
      this._setPlotData({ ...data, timeAxis });
    }
    super.zoom(ratio);
  }

  /** Of the data's own times, without the room for marks. */
  getDisplayedTimeDomain(): TimeSpan | null {
    const scale = this._data?.rawData.scales?.timeAxis;
    return scale instanceof TimeScale ? this._timesAt(this.getOffset(), scale) : null;
  }

  isColumnLike(): boolean {
    return !this._isLineChart();
  }

  /** The times between two percentages of the axis. Its room for marks reads as the first or the last time. */
  _getDataRange(startPercent: number, endPercent: number): TimeDataRange {
    const item = this._plot.getData()?.timeAxis;
    if (!item) {
      return { start: {}, end: {}, displayValues: { start: startPercent, end: endPercent } };
    }
    const start = Math.floor(item.scale.invert(startPercent / 100));
    const end = Math.ceil(item.scale.invert(endPercent / 100));
    const textOf = (time: number) => {
      const shown = NumberUtils.valueInRange(time, this._timeOriginalDomain);
      return this._categoryAxis._body.getTimeValueFormat(shown).join(' ').trim();
    };
    const { id } = item.metaData[0];

    return {
      start: { [id]: start },
      end: { [id]: end },
      displayValues: { start: textOf(start), end: textOf(end) },
    };
  }

  /** The finest level of the data. */
  _getMinTimeLevel(): string {
    return TimeUtil.normalizeLevels(this._runtime.statusManager().get('timeLevels'))[0];
  }

  /** The part of a scale's domain that the plot shows at this offset. */
  _timesAt(offset: Partial<Point>, scale: TimeScale): TimeSpan {
    const [size, realSize] = [this._plot.getSize(), this._plot.getRealSize()];
    const isFiscal = FiscalUtil.hasFiscalLevel(this._properties.origin);

    return TimeScaleUtil.getTimeAxisDomain(
      size,
      offset,
      realSize,
      scale.getDomain(),
      false,
      isFiscal,
    );
  }

  /** The values to which the mark of an item reaches on its own. */
  _getItemValues(item: SeriesItem, feed: ValueFeed): unknown[] {
    return 'total' in item ? [item.base, item.total] : [item[feed]];
  }

  // What this variant chooses

  override _getPlotClazz(renderType: string): PlotClass | undefined {
    return TYPlotFactory.getPlotClazz(renderType);
  }

  override _createCategoryAxis(): TimeAxis {
    const isColumnLike = this.isColumnLike();
    const count = this._options.rawData?.dataModel.series().length ?? 0;
    const allowInterval = this._getValueAxisPlaces().length === 1;
    const hasInterval = this._hasInterval();

    return new TimeAxis(this._runtime, {
      name: 'timeAxis',
      hasScrollbar: this._isInteractive() || (!isColumnLike && hasInterval),
      allowInterval,
      isColumnLike,
      isLineChart: this._isLineChart(),
      isMultiplySeriesColumn:
        isColumnLike && count > 1 && !/stacked_column|combination/.test(this._renderType),
      isKeepMinimalLevelContinuousTicks:
        !isColumnLike || (this._renderType === 'timeseries_waterfall' && count === 1),
    });
  }

  override _setAxisData(data: ChartData): void {
    this._categoryAxis.setData(data.timeAxis ?? {}, DataUtils.hasNegativeValue(data));
  }

  override _updateTrendLineAxis(data: ChartData): void {
    if (data.timeAxis) {
      const { scale } = data.timeAxis;
      const domain = [...scale.getDomain()];

      this._plot._expandTrendlineXRange?.(domain);
      if (domain[1] > scale.getDomain()[1]) {
        data.timeAxis = { ...data.timeAxis, scale: scale.copyWith(domain) };
      }
    }
  }

  override _sourceScale(feed: ValueFeed): ValueScale {
    return this._sync.scaleOf(feed) ?? super._sourceScale(feed);
  }

  override _hasScrollbar(): boolean {
    return super._hasScrollbar() || (this._hScrollbar !== null && this._hasInterval());
  }

  // Layout and drawing

  override layout(options?: RenderOptions): LayoutResult {
    this._sync.withdrawGlobalDomains();
    return super.layout(options);
  }

  override _postLayout(result: LayoutResult): void {
    super._postLayout(result);
    if (this._plot instanceof BaseColumnPlot) {
      this._plot.setCalloutInfo(this._callouts.flatMap(({ _callouts }) => _callouts));
    }
  }

  /** The plot is as wide as its columns and the labels of a fixed interval need; then the window applies. */
  override _preRender(): void {
    const needed = this._plot.getPreferredSize().width;
    const width = this._categoryAxis._body.getContentWidth(needed, this._plot.getSize().width);

    this._plot.setRealSize({ width });
    this._categoryAxis.setRealSize({ width });
    this._connectScrollbars();
    this._sync.publishGlobalDomains();
    applyTimeWindow(
      this,
      this._isLineChart()
        ? this._timeOriginalDomain
        : this._plot.getData()?.timeAxis?.scale.getDomain(),
    );
  }

  override _postRender(): void {
    super._postRender();
    this._colorPeriods();
  }

  override _scroll(offset: Partial<Point>): void {
    this._sync.follow({ ...this.getOffset(), ...offset });
    this._plot.update(offset);
    super._scroll(offset);
    this._colorPeriods();
  }

  private _hasInterval(): boolean {
    const unit = this._properties.origin.get('timeAxis.interval.unit');
    return Boolean(unit) && unit !== 'auto';
  }

  /** Hands the axis the colours that the shown marks have for their times. */
  private _colorPeriods(): void {
    const configs = this._plot instanceof BaseColumnPlot ? this._plot._dataPointContext : [];

    this._categoryAxis._body.setColorRanges(
      configs.flatMap(({ vbcContext, rawData }) => {
        const time = TimeScaleUtil.timeOf(rawData);
        return vbcContext?.color ? { start: time, end: time, color: vbcContext.color } : [];
      }),
    );
  }
}

export default TimeYPlotArea;
