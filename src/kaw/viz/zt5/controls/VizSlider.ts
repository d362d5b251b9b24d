import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import { VizFrame } from './VizFrame.ts';
import { type ParentFrame, VizRangeSlider } from './VizRangeSlider.ts';
import VizSliderRenderer from './VizSliderRenderer.ts';
import ChartRanges, { type Category, type Ends, type Time } from './vizSlider/ChartRanges.ts';

/** What a chart has between two percentages of its axis: times under their field's id, or categories. */
interface ChartDataRange extends Ends<Record<string, number>> {
  data?: Category[];
  displayValues?: Ends<unknown>;
}

/** The chart is a backdrop that shows all its data. */
const FIXED_PROPERTIES = {
  interaction: { noninteractiveMode: true },
  title: { visible: false },
  legend: { visible: false },
  plotArea: {
    isFixedDataPointSize: false,
    window: { start: 'firstDataPoint', end: 'lastDataPoint' },
  },
};

/** A chart under a range slider, with which the user picks a span of time or a run of categories. */
export class VizSlider extends Control implements ParentFrame {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.VizSlider', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          vizType: { type: 'string', defaultValue: 'timeseries_line' },
          uiConfig: { type: 'object' },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '800px' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: '200px' },
          valueAxisVisible: { type: 'boolean', defaultValue: true },
          showStartEndLabel: { type: 'boolean', defaultValue: true },
          showPercentageLabel: { type: 'boolean', defaultValue: true },
          /** `start` and `end`: times here, categories below. What the user has picked goes first. */
          range: { type: 'object' },
          _categoryRange: { type: 'object' },
        },
        aggregations: {
          /** These two move into the inner chart when the control renders. */
          dataset: { type: 'kaw.viz.zt5.data.Dataset', multiple: false },
          feeds: { type: 'kaw.viz.zt5.controls.common.feeds.FeedItem', multiple: true },
          _vizFrame: {
            type: 'kaw.viz.zt5.controls.VizFrame',
            multiple: false,
            visibility: 'hidden',
          },
          _rangeSlider: {
            type: 'kaw.viz.zt5.controls.VizRangeSlider',
            multiple: false,
            visibility: 'hidden',
          },
        },
        events: {
          /** `data` has `start` and `end` on a time axis, and the categories as `data` on another. */
          rangeChanged: { parameters: { data: 'object' } },
        },
      },
      renderer: VizSliderRenderer,
    });
  }

  declare _chart: VizFrame;
  declare _slider: VizRangeSlider;
  declare _pickedTimes: Ends<Time> | undefined;
  declare _pickedCategories: Ends<Category> | undefined;
  /** The percentages last reported for the present drawing. */
  declare _reported: string | undefined;

  constructor(...args: Arguments<VizSlider>) {
    super(...args);
  }

  override init(): void {
    this._chart = new VizFrame({ renderComplete: () => this._placeSlider() });
    this._slider = new VizRangeSlider({
      visible: false,
      showAdvancedTooltip: false,
      showHandleTooltip: false,
      change: () => this._report(this._slider.getRange()),
    }).setParentFrame(this);
    this.setAggregation('_vizFrame', this._chart).setAggregation('_rangeSlider', this._slider);
  }

  override onBeforeRendering(): void {
    const { _chart: chart, _slider: slider } = this;
    const dataset = this.getDataset();
    const feeds = this.getFeeds();

    chart.setUiConfig(this.getUiConfig()).setWidth(this.getWidth()).setHeight(this.getHeight());
    if (dataset) {
      chart.setDataset(dataset);
    }
    if (feeds.length > 0) {
      chart.removeAllFeeds();
      chart.applySettings({ feeds });
    }
    chart.setVizType(this.getVizType());
    chart.setVizProperties({
      valueAxis: { visible: this.getValueAxisVisible() },
      ...FIXED_PROPERTIES,
    });
    slider.setShowStartEndLabel(this.getShowStartEndLabel());
    slider.setShowPercentageLabel(this.getShowPercentageLabel());
  }

  /** A new range alone does not make the chart draw. */
  override onAfterRendering(): void {
    this._showRange();
  }

  _getTooltipContent(low: number, high: number, side: 'start' | 'end'): string {
    return String(this._getPicked(low, high).displayValues?.[side] ?? '');
  }

  _placeSlider(): void {
    const { _chart: chart, _slider: slider } = this;
    const { x = 0, y = 0, width = 0, height = 0 } = chart._states()?.plot.sizeInfo ?? {};

    this._reported = undefined;
    slider.setVisible(width > 0 && height > 0);
    if (slider.getVisible()) {
      slider.setWidth(`${width}px`).setHeight(`${height}px`).setLeft(`${x}px`).setTop(`${y}px`);
      slider.invalidate();
      this._showRange();
    }
    chart._setTitleAria(`A noninteractive ${chart._getMetadata()?.getName()} with Range Slider `);
  }

  _showRange(): void {
    const all = this._getDataRange(0, 100);
    const axis = timesOf(all);

    if (axis) {
      const given = this.getRange() ?? {};
      this._slider.setRange(ChartRanges.ofTimes(this._pickedTimes ?? given, given, axis));
    } else if (all.data) {
      const range = this._pickedCategories ?? this.getProperty('_categoryRange') ?? {};
      this._slider.setRange(ChartRanges.ofCategories(range, all.data));
    }
  }

  _report(range: readonly number[]): void {
    if (String(range) === this._reported) {
      return;
    }
    const { displayValues: _, ...data } = this._getPicked(Math.min(...range), Math.max(...range));

    if (data.data) {
      this._pickedCategories = { start: data.data[0], end: data.data.at(-1) };
    } else {
      this._pickedTimes = timesOf(data);
    }
    this._reported = String(range);
    this.fireRangeChanged({ data });
  }

  /** A handle on the border of two categories, as near as whole percents get, leaves the next one out. */
  _getPicked(low: number, high: number): ChartDataRange {
    const range = this._getDataRange(low, high);
    return range.data && high - low > 1 ? this._getDataRange(low, high - 1) : range;
  }

  _getDataRange(low: number, high: number): ChartDataRange {
    return this._chart._getDataRange(low, high) ?? {};
  }
}

export default VizSlider;

function timesOf({ start = {}, end = {} }: ChartDataRange): Required<Ends<number>> | undefined {
  const [[from], [to]] = [Object.values(start), Object.values(end)];
  return from === undefined ? undefined : { start: from, end: to };
}
