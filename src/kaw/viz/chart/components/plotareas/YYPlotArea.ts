/*
 * Puts a scatter or bubble plot between its lower and its left axis and keeps the scales of all
 * three in step. New data are stored first, then scales are derived from them for the rough size
 * and handed to both axes and the plot. The plot's feeds decide which value feed each axis shows,
 * so the plot has to exist before the axes. After drawing, the plot's visible range is turned into
 * a zoom and a scroll offset.
 */
import FiscalUtil from '../../../framework/common/util/FiscalUtil.ts';
import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import TypeUtils from '../../../framework/common/util/TypeUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { PropertyDefinition } from '../../../framework/property/PropertyManager.ts';
import metrics from '../../layout/metrics.ts';
import TimeScaleUtil, { type TimeSpan } from '../../scales/TimeScaleUtil.ts';
import type { ChartData } from '../../views/ChartData.ts';
import TimeAxis from '../axis/TimeAxis.ts';
import TimeValueAxis from '../axis/TimeValueAxis.ts';
import ValueAxis from '../axis/ValueAxis.ts';
import XYContainer from '../container/XYContainer.ts';
import type { Point, RenderOptions } from '../contracts.ts';
import PlotGeometryKeeper from '../plots/PlotGeometryKeeper.ts';
import type ScatterPlot from '../plots/ScatterPlot.ts';
import MarkerLooks from '../plots/scatter/MarkerLooks.ts';
import ScatterFeeds from '../plots/scatter/ScatterFeeds.ts';
import YYPlotFactory from '../plots/YYPlotFactory.ts';
import Scrollbar from '../scrollbar/Scrollbar.ts';
import YYZoomer from '../zoom/YYZoomer.ts';
import createPlot from './createPlot.ts';
import type { ValueOffset } from './plotStatuses.ts';
import type { PlotAreaOptions } from './XYPlotArea.ts';
import ScatterScales, { type Reach } from './yy/ScatterScales.ts';

const VALUE_FEEDS = ['valueAxis', 'valueAxis2'] as const;

/** The middle of a scatter or bubble chart: the plot, an axis of values or times below, one of values beside. */
export class YYPlotArea extends XYContainer<ChartData, PlotAreaOptions> {
  readonly _renderType = this._options.renderType;
  readonly _plot: ScatterPlot;
  readonly _bottomAxis: TimeAxis | ValueAxis;
  readonly _leftAxis: ValueAxis;

  constructor(runtime: Runtime, options: PlotAreaOptions) {
    super(runtime, options);
    const plot = createPlot(
      this._renderType,
      YYPlotFactory.getPlotClazz(this._renderType),
      runtime,
    );
    const isInteractive = !this._properties.get('interaction.noninteractiveMode');

    this._plot = plot;
    // Reads the feeds and the time axis flag from this._plot, so that field must be set by now.
    this._bottomAxis = this._createBottomAxis(isInteractive);
    this._leftAxis = new ValueAxis(runtime, { name: plot._feeds.y });
    this.setChild('plot', plot, { position: 'center' });
    this.setChild(plot._feeds.x, this._bottomAxis, { position: 'bottom' });
    this.setChild(plot._feeds.y, this._leftAxis, { position: 'left' });
    this.setLayoutSequence(['left', 'right', 'bottom', 'top']);

    // The horizontal bar belongs to the lower axis, while the vertical one is a child of its own.
    // In noninteractive mode both fields stay unset here, which is why _configLayout reaches them
    // with optional calls.
    if (isInteractive) {
      this._hScrollbar = this._bottomAxis._scrollbar;
      this._vScrollbar = new Scrollbar(runtime, { name: 'plotArea.scrollbar' });
      this.setChild('scrollbar', this._vScrollbar, { position: 'right' });
    }
    const axisByDirection = { x: [this._bottomAxis], y: [this._leftAxis] };
    this.getZoomer().init({ main: this, plot, axisByDirection });

    plot
      .getDispatch()
      .on('reRenderComplete.plotarea', () => this._eventDispatch.fire('reRenderComplete'));
    runtime.statusManager().add('plot.offsetInValue', this._offsetInValue());
  }

  override setData(data: ChartData): this {
    super.setData(data);
    for (const feed of VALUE_FEEDS) {
      const domain = data[feed]?.scale.getDomain();
      // by these an axis knows which of its labels are there only to make room for markers
      this._runtime
        .statusManager()
        .add(`${feed}ScaleDomain`, { defaultValue: domain && [...domain] });
    }
    // While there is no rough size, updateValueScale returns early, and the plot would be left
    // without these data.
    this._plot.setData(data);
    this.updateValueScale();
    return this;
  }

  /** Gives the axes and the plot scales that suit the rough size. */
  override updateValueScale(): null {
    const source = this._data;
    const { width, height } = this._roughSize;
    if (!source || width <= 0 || height <= 0) {
      return null;
    }
    const { ROUGH_SHARE } = metrics.PLOT;
    const upright = this._plot._feeds.y;
    const [across, along] = this._reachesIn(source);
    // The new scales go into a shallow copy. The next update starts again from the received
    // record, so room for markers does not add up from one update to the next.
    const data = { ...source };

    data[upright] = ScatterScales.ofValues(source, upright, ROUGH_SHARE * height, along);
    this._leftAxis.setData(data[upright]);

    if (this._bottomAxis instanceof TimeAxis) {
      const [level] = TimeUtil.normalizeLevels(this._runtime.statusManager().get('timeLevels'));
      // Without a time axis the entry stays unset, and the axis below receives an empty record.
      data.timeAxis &&= ScatterScales.ofTimes(data.timeAxis, across.values, level);
      this._bottomAxis.setData(data.timeAxis ?? {});
    } else {
      data.valueAxis = this.isTimeBased()
        ? ScatterScales.ofTimeValues(source, ROUGH_SHARE * width, across)
        : ScatterScales.ofValues(source, 'valueAxis', ROUGH_SHARE * width, across);
      this._bottomAxis.setData(data.valueAxis);
    }
    this._plot.setData(data);
    return null;
  }

  /** Whether the values of the lower axis are times. */
  isTimeBased(): boolean {
    return this._renderType === 'time_bubble';
  }

  /** With the margin for the bubbles; null without a time axis. */
  getDisplayedTimeDomain(): TimeSpan | null {
    const plot = this._plot;
    // The plot's data carry the scale that updateValueScale has already widened; this._data still
    // has the one that was received.
    const data = plot.getData();

    return data?.timeAxis
      ? TimeScaleUtil.getTimeAxisDomain(
          plot.getSize(),
          plot.getOffset(),
          plot.getRealSize(),
          data.timeAxis.scale.getDomain(),
          false,
          FiscalUtil.isFiscal(data.rawData.dataModel._rawData),
        )
      : null;
  }

  override destroy(): void {
    // The entries that setData added are removed before the base class tears down. The optional
    // call copes with a status manager that is already gone.
    for (const feed of VALUE_FEEDS) {
      this._runtime.statusManager()?.remove(`${feed}ScaleDomain`);
    }
    super.destroy();
  }

  override _getZoomer(): YYZoomer {
    return new YYZoomer(this._properties.origin);
  }

  /** A direction needs its bar where it can be zoomed, or the window shows a part of it. */
  _scrollbarExistence(): { h: boolean; v: boolean } {
    const zoom = this.getZoomer().direction();
    const range = this._plot.getVisibleRange();
    // A direction without a visible range counts as ratio 1 and needs no bar for it. A ratio of 2
    // means content twice as long as the view, so the bar is needed even where zooming is off.
    const needs = (key: 'x' | 'y') => zoom.includes(key) || (range[key]?.ratio ?? 1) > 1;

    return { h: needs('x'), v: needs('y') };
  }

  override _configLayout(options?: RenderOptions): undefined {
    const { h, v } = this._scrollbarExistence();

    // Decided before the base class configures the layout, so that it finds the bars already
    // switched on or off.
    this._hScrollbar?.isExist(h);
    this._vScrollbar?.isExist(v);
    super._configLayout(options);
  }

  override _postRender(): void {
    this._setValueAxisRange();
  }

  /** Zooms and scrolls to the plot's window. */
  _setValueAxisRange(): void {
    const { x, y } = this._plot.getVisibleRange();
    const { width, height } = this._plot.getSize();

    // With no ratio above 1 the current zoom and offset stay untouched.
    if ([x, y].some((span) => span && span.ratio > 1)) {
      this.zoom({ x: x?.ratio, y: y?.ratio });
      this._plot.update();
      // Zooming comes first because these offsets are pixels of the enlarged plot. With width 400,
      // ratio 2 and delta -0.25, x becomes -200. Upright, values grow against the pixels, so a
      // delta of 0 means the lowest part: height 300 and ratio 2 give -300, and a delta of -0.25
      // gives -(300 - 150) = -150.
      this.scroll({
        x: x && x.delta * width * x.ratio,
        y: y && -(height * (y.ratio - 1) + y.delta * height * y.ratio),
      });
    }
  }

  private _createBottomAxis(hasScrollbar: boolean): TimeAxis | ValueAxis {
    const options = { name: this._plot._feeds.x, hasScrollbar };

    if (this._plot._hasTimeAxis()) {
      return new TimeAxis(this._runtime, { ...options, allowInterval: false });
    }
    // Times on a value axis are a case apart from a real time axis, which was handled above.
    return new (this.isTimeBased() ? TimeValueAxis : ValueAxis)(this._runtime, options);
  }

  /** For the lower axis and for the upright one. */
  private _reachesIn(data: ChartData): Reach[] {
    const ends = this._plot._trendlines.endsIn(data);
    const markerSize = new MarkerLooks(this._plot).size;
    // Without a scale for bubble sizes, each point has the plain marker size, whatever value is
    // passed.
    const widthOf = data.bubbleSizes?.scale() ?? (() => markerSize);
    // Scales work with radii, so a marker 20 wide reaches 10 to each side. Without the property no
    // radius is passed on.
    const radiusOf = this._properties.get('plotArea.adjustScale')
      ? (size: unknown) => widthOf(size) / 2
      : undefined;

    // The order matters: updateValueScale takes the first entry for the lower axis and the second
    // for the upright one.
    return (['x', 'y'] as const).map((key) => ({ values: ends.map((end) => end[key]), radiusOf }));
  }

  /** The values at the upper left corner of the window. */
  private _offsetInValue(): PropertyDefinition<ValueOffset> {
    const plot = this._plot;
    // Looked up at each call, since the constructor registers this property before the plot has
    // data and later updates replace the scales.
    const scaleOf = (key: 'x' | 'y') => ScatterFeeds.scaleOf(plot.getData(), plot._feeds[key]);

    return {
      serializable: false,
      get() {
        const scales = { h: scaleOf('x'), v: scaleOf('y') };
        return PlotGeometryKeeper.offsetInValue(scales, plot.getOffset(), plot.getRealSize());
      },
      set: (offset) => {
        const pixels = plot._toPixels({ x: Number(offset?.x), y: Number(offset?.y) });
        const target: Partial<Point> = {};

        for (const key of ['x', 'y'] as const) {
          // Offsets run against the pixels, so 120 pixels into the plot is an offset of -120.
          // Subtracting from 0 avoids a negative zero. A missing coordinate became NaN above; it
          // is dropped here, and its direction is passed on as undefined.
          target[key] = TypeUtils.isNumeric(offset?.[key]) ? 0 - pixels[key] : undefined;
        }
        this.scroll(target);
        return offset;
      },
    };
  }
}

export default YYPlotArea;
