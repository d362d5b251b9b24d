import type Selection from '../../../framework/common/svg/Selection.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import ChartTypeOptions from '../../metadata/ChartTypeOptions.ts';
import CategoryScale from '../../scales/CategoryScale.ts';
import calcScale, { type ScaleResult } from '../../scales/calcScale.ts';
import ValueScale from '../../scales/ValueScale.ts';
import ValueScaleUtil from '../../scales/ValueScaleUtil.ts';
import type { ChartData, ValueFeed, ValueItem } from '../../views/ChartData.ts';
import type { AxisContainer, AxisData } from '../axis/AxisContainer.ts';
import CategoryAxis from '../axis/CategoryAxis.ts';
import ValueAxis from '../axis/ValueAxis.ts';
import type { ComponentOptions } from '../BaseComponent.ts';
import CalloutContainer from '../callout/CalloutContainer.ts';
import XYContainer from '../container/XYContainer.ts';
import type { Box, Callouts, Edge, Point, RenderOptions } from '../contracts.ts';
import XYPlotFactory from '../plots/XYPlotFactory.ts';
import Scrollbar from '../scrollbar/Scrollbar.ts';
import type { LabelCell } from '../util/labelLayers/types.ts';
import createPlot from './createPlot.ts';
import domainWithLabelRoom from './domainWithLabelRoom.ts';
import type { Plot, PlotClass, PlotOptions } from './Plot.ts';
import plotStatuses from './plotStatuses.ts';
import updateByTrendline from './UpdateByTrendlineUtil.ts';

export interface PlotAreaOptions extends ComponentOptions {
  renderType: string;
  valueAxisIndex?: ValueFeed;
}

/** The axis on which the marks stand: one of categories, or one of time. */
export interface BaseAxis extends AxisContainer {
  setData(data: AxisData, hasNegativeValue?: boolean): this;
  getShownCells?(): LabelCell[];
}

/** A value axis of a plot area: the feed that it shows, and where it stands. */
export interface ValueAxisPlace {
  name: string;
  feed: ValueFeed;
  position: Edge;
  hasScrollbar: boolean;
}

/**
 * The middle of a chart with categories and values: the plot, its axes and its scroll bars. It fits the
 * value scales to the chart's size before the layout runs, and gives axes and plot the same ones.
 *
 * The constructor calls the hooks that choose classes and places, so those must not read a subclass's
 * fields.
 */
export class XYPlotArea extends XYContainer<ChartData, PlotAreaOptions> {
  readonly _renderType = this._options.renderType;
  readonly _valueAxisIndex = this._options.valueAxisIndex ?? 'valueAxis';
  readonly _plot: Plot;
  readonly _categoryAxis: BaseAxis;
  /** By the feeds that they show. */
  readonly _valueAxes = new Map<ValueFeed, ValueAxis>();
  readonly _callouts: Callouts[] = [];
  /** Where the plot stood before the layout. */
  private _keptOffset: Point = { x: 0, y: 0 };

  constructor(runtime: Runtime, options: PlotAreaOptions) {
    super(runtime, options);

    const isHorizontal = this._isHorizontal();
    const plotOptions = {
      isHorizontal,
      valueAxisIndex: this._valueAxisIndex,
      ...this._getPlotOptions(),
    };
    this._plot = createPlot(
      this._renderType,
      this._getPlotClazz(this._renderType),
      runtime,
      plotOptions,
    );
    this._categoryAxis = this._createCategoryAxis();
    this._init();
    runtime.statusManager().add('plot', plotStatuses(this));
  }

  override setData(data: ChartData): this {
    super.setData(data);

    const updated = this.updateValueScale()!;
    this._setAxisData(updated);
    this._setPlotData(updated);
    for (const callouts of this._callouts) {
      callouts.setData(data);
    }
    return this;
  }

  /** A copy of the data with scales for the rough size; the data itself while there is no such size. */
  override updateValueScale(): ChartData | null {
    const { width, height } = this._roughSize;
    if (!this._data || width <= 0 || height <= 0) {
      return this._data;
    }
    const range = [0, metrics.PLOT.ROUGH_SHARE * (this._isHorizontal() ? width : height)];
    const data = this._cloneData();

    for (const feed of this._valueAxes.keys()) {
      data[feed] &&= { ...data[feed], ...this._scaleFor(feed, range) };
    }
    if (data.valueAxis && data.valueAxis2 && !this._isPercentageChart()) {
      this._syncValueItems(data.valueAxis, data.valueAxis2);
    }
    this._setValueAxisData(data);
    return updateByTrendline(this, data, range);
  }

  /** Where the plot lies in the plot area. */
  getPlotPosition(): Box | undefined {
    return this._layoutResult?.plot;
  }

  override zoom(ratio: Partial<Point>): void {
    super.zoom(ratio);
    for (const callouts of this._callouts) {
      callouts.update();
    }
  }

  override _scroll(offset: Partial<Point>): void {
    super._scroll(offset);
    for (const callouts of this._callouts) {
      callouts.update();
    }
  }

  // What variants choose

  _isHorizontal(): boolean {
    return ChartTypeOptions.getOptions(this._renderType)?.isHorizontal ?? false;
  }

  _isPercentageChart(): boolean {
    return this._renderType.includes('100_');
  }

  _isStackedChart(): boolean {
    return this._renderType.includes('stacked');
  }

  _isBarChart(): boolean {
    return /bar|column/.test(this._renderType);
  }

  _isLineChart(): boolean {
    return this._renderType.includes('line');
  }

  _isCombinationChart(): boolean {
    return this._renderType.includes('combination');
  }

  /** The labels of areas lie within their bands. */
  _isAdjustValueScaleForTopLabel(): boolean {
    return !this._isTopDown() && !this._renderType.includes('area');
  }

  _getPlotClazz(renderType: string): PlotClass | undefined {
    return XYPlotFactory.getPlotClazz(renderType);
  }

  _getPlotOptions(): PlotOptions {
    return { isSupportFlexibleStack: this._renderType === 'stacked_column' };
  }

  _getCategoryAxisClass(): typeof CategoryAxis {
    return CategoryAxis;
  }

  _createCategoryAxis(): BaseAxis {
    return new (this._getCategoryAxisClass())(this._runtime, {
      name: 'categoryAxis',
      hasScrollbar: !this._isHorizontal() && this._isInteractive(),
    });
  }

  _getValueAxisPlaces(): ValueAxisPlace[] {
    const isHorizontal = this._isHorizontal();
    const hasScrollbar = isHorizontal && this._isInteractive();
    const position = isHorizontal ? 'bottom' : 'left';
    return [{ name: 'valueAxis', feed: this._valueAxisIndex, position, hasScrollbar }];
  }

  _setAxisData(data: ChartData): void {
    this._categoryAxis.setData(data.categoryAxis ?? {}, DataUtils.hasNegativeValue(data));
  }

  _setPlotData(data: ChartData): void {
    this._plot.setData(data);
  }

  _calcValueAxisScale(feed: ValueFeed, range: number[], domain?: number[]): ScaleResult {
    return calcScale(this._sourceScale(feed), range, { isLineChart: this._isLineChart(), domain });
  }

  _calcPercentageValueAxisScale([, length]: number[]): ScaleResult {
    const { count } = metrics.PLOT.PERCENTAGE_TICKS.find((ticks) => length >= ticks.length)!;
    return { scale: new ValueScale([0, 1], [0, 1]), tickHint: count };
  }

  /** Gives the categories room for the forecasts of trend lines. */
  _updateTrendLineAxis(data: ChartData): void {
    if (data.categoryAxis?.scale && this._plot._expandTrendlineXRange) {
      const domain = [...data.categoryAxis.scale.getDomain()];
      this._plot._expandTrendlineXRange(domain);
      if (domain.length > data.categoryAxis.scale.getDomain().length) {
        data.categoryAxis = { ...data.categoryAxis, scale: new CategoryScale(domain, [0, 1]) };
      }
    }
  }

  // Value scales

  /** Every update starts from the scale as it was received, so nothing widens twice. */
  _sourceScale(feed: ValueFeed): ValueScale {
    return this._data![feed]!.scale;
  }

  /** A new record of the data; its items are shared. */
  _cloneData(overrides?: Partial<ChartData>): ChartData {
    return { ...this._data!, ...overrides };
  }

  /** Makes the zero lines and the gridlines of two value axes meet. */
  _syncValueItems(first: ValueItem, second: ValueItem): void {
    ValueScaleUtil.syncTicks(first.scale, second.scale);
    for (const item of [first, second]) {
      item.tickHint = item.scale.getTickHint() ?? item.tickHint;
    }
  }

  _setValueAxisData(data: ChartData): void {
    for (const [feed, axis] of this._valueAxes) {
      const item = data[feed];
      if (item) {
        const shown = this._isPercentageChart()
          ? { ...item, scale: new ValueScale([0, 1], [0, 1]) }
          : item;
        const [autoMinValue, autoMaxValue] = automaticDomain(shown.scale);
        const path = `plotArea.${feed === 'valueAxis2' ? 'secondary' : 'primary'}Scale`;

        axis.setData(shown);
        this._properties.origin.proxy(path).setDefault({ autoMinValue, autoMaxValue }, true);
      }
    }
  }

  override _valueScalesUpdated(data: ChartData): void {
    super._valueScalesUpdated(data);
    this._setAxisData(data);
    this._setPlotData(data);
  }

  // Layout and drawing

  override _configLayout(options?: RenderOptions): undefined {
    const zoom = this.getZoomer().direction();
    const scrolls = this._hasScrollbar();

    this._hScrollbar?.isExist(zoom.includes('x') || (scrolls && !this._isHorizontal()));
    this._vScrollbar?.isExist(zoom.includes('y') || (scrolls && this._isHorizontal()));
    if (scrolls) {
      // the category axis is measured before the plot has its size
      const { ROUGH_SHARE } = metrics.PLOT;
      const rough = {
        width: this._size.width * ROUGH_SHARE,
        height: this._size.height * ROUGH_SHARE,
      };
      const status = this._runtime.statusManager();

      this._keptOffset = { ...this._plot.getOffset() };
      status.add('plotRealSize', { serializable: false });
      status.set('plotRealSize', this._plot.setSize(rough).setRealSize(rough).getPreferredSize());
    }
    super._configLayout(options);
  }

  /** Lines put their points into a group above the category axis, which would else cover those at zero. */
  override _initRenderBase(selection: Selection): void {
    const isFirst = this._selections.size === 0;

    super._initRenderBase(selection);
    if (isFirst && (this._isLineChart() || this._isCombinationChart())) {
      const next = this._selections.get(this._categoryAxis.alias)?.node.nextSibling;
      selection.insert('g', next, { class: Constants.CSS.CLASS.DATAPOINTS_MODULE });
    }
  }

  /** A scrolled plot keeps its place; otherwise it starts where its window says. */
  override _preRender(): void {
    const realSize = this._plot.getPreferredSize();

    if (!this._hasScrollbar()) {
      super._preRender();
      return;
    }
    this._categoryAxis.setRealSize(realSize);
    super._preRender();

    const offset = [this._keptOffset, this._plot.getOffset()].find(({ x, y }) => x || y);
    if (offset) {
      this.scroll(offset);
    }
  }

  override _postRender(): void {
    for (const callouts of this._callouts) {
      callouts.postRender(this._plot.getParent(), this._plot.getSize());
    }
  }

  _isInteractive(): boolean {
    return !this._properties.origin.get('interaction.noninteractiveMode');
  }

  private _init(): void {
    const isHorizontal = this._isHorizontal();
    const places = this._getValueAxisPlaces();

    this.setChild('plot', this._plot, { position: 'center' });
    this.setChild(this._categoryAxis.getName(), this._categoryAxis, {
      position: isHorizontal ? 'left' : 'bottom',
    });
    this._hScrollbar = this._categoryAxis._scrollbar;

    for (const { name, feed, position, hasScrollbar } of places) {
      const axis = new ValueAxis(this._runtime, { name, hasScrollbar, valueAxes: places });
      this._valueAxes.set(feed, axis.setPercentageMode(this._isPercentageChart()));
      this.setChild(name, axis, { position });
      this[isHorizontal ? '_hScrollbar' : '_vScrollbar'] ??= axis._scrollbar;
    }
    if (!this._vScrollbar && this._isInteractive()) {
      this._vScrollbar = new Scrollbar(this._runtime, { name: 'plotArea.scrollbar' });
      this.setChild(Constants.SCROLLBAR.ALIAS, this._vScrollbar, { position: 'right' });
    }

    this._addCallouts();

    // value axes are measured first: their thickness hardly depends on their length
    this.setLayoutSequence(
      isHorizontal ? ['bottom', 'top', 'right', 'left'] : ['left', 'right', 'top', 'bottom'],
    );

    const [categories, values] = [[this._categoryAxis], [...this._valueAxes.values()]];
    const axisByDirection = isHorizontal
      ? { x: values, y: categories }
      : { x: categories, y: values };
    this.getZoomer().init({ main: this, plot: this._plot, axisByDirection, isHorizontal });

    if (this._plot.getDispatch().has('reRenderComplete')) {
      this._plot
        .getDispatch()
        .on('reRenderComplete.plotarea', () => this._eventDispatch.fire('reRenderComplete'));
    }
  }

  /** They stand beyond the axes, which stay at the plot. */
  private _addCallouts(): void {
    const name = 'plotArea.callout';
    const direction = this._isHorizontal() ? 'horizontal' : 'vertical';
    const barDirection = this._isBarChart() ? direction : undefined;

    for (const position of ['left', 'top'] as const) {
      if (this._properties.origin.get(`${name}.${position}`)) {
        const callouts = new CalloutContainer(this._runtime, { name, position, barDirection });
        this._callouts.push(callouts);
        this.setChild(`${position}Callouts`, callouts, { position });
      }
    }
  }

  /** A 100% plot keeps its own scale, which measures shares, and takes only the number of steps. */
  _scaleFor(feed: ValueFeed, range: number[]): Partial<ScaleResult> {
    if (this._isPercentageChart()) {
      return { tickHint: this._calcPercentageValueAxisScale(range).tickHint };
    }
    if (this._isAdjustValueScaleForTopLabel()) {
      return this._calcValueAxisScale(
        feed,
        range,
        domainWithLabelRoom(this, this._data!, feed, range),
      );
    }
    const result = this._calcValueAxisScale(feed, range);
    result.scale.setRange(this._isTopDown() ? [1, 0] : [0, 1]);
    return result;
  }

  private _isTopDown(): boolean {
    return this._properties.origin.get('valueAxis.layout.direction') === 'topDown';
  }
}

export default XYPlotArea;

/** What the axis would show if the user had fixed no end. */
function automaticDomain(scale: ValueScale): readonly number[] {
  if (!scale.isFixed()) {
    return scale.getDomain();
  }
  const options = { domain: scale.getAutoDomain(), keepAutoScale: true };
  return calcScale(scale, scale.getRange(), options).autoScale!.getDomain();
}
