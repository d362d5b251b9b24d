import type Selection from '../../../../framework/common/svg/Selection.ts';
import Constants from '../../../../framework/common/util/Constants.ts';
import FiscalUtil from '../../../../framework/common/util/FiscalUtil.ts';
import TimeUtil, { type TimeValue } from '../../../../framework/common/util/TimeUtil.ts';
import metrics from '../../../layout/metrics.ts';
import type TimeScale from '../../../scales/TimeScale.ts';
import type { Point, Size } from '../../contracts.ts';
import BoundUtil from '../../util/BoundUtil.ts';
import ClippathUtil from '../../util/ClippathUtil.ts';
import type { AxisSettings } from '../AxisSettings.ts';
import TimeBodyRenderer from '../renderer/TimeBodyRenderer.ts';
import ValueBodyRenderer from '../renderer/ValueBodyRenderer.ts';
import drawColoredPeriods, { type ColorRange } from '../time/drawColoredPeriods.ts';
import LevelTexts from '../time/LevelTexts.ts';
import readTimeAxisInput from '../time/readTimeAxisInput.ts';
import type { TicksAndLabels, TimeAxisContext, TimeAxisInput, TimeLabel } from '../time/types.ts';
import AxisComponent, { type AxisOptions, type AxisPreferredSize } from './AxisComponent.ts';
import TimeAxisBodyHelper from './TimeAxisBodyHelper.ts';
import TimeAxisCommon from './TimeAxisCommon.ts';

export interface TimeAxisOptions extends AxisOptions {
  /** Its marks are centred on their times and about a period wide. */
  isColumnLike?: boolean;
  isLineChart?: boolean;
  /** Several columns stand at each time. */
  isMultiplySeriesColumn?: boolean;
  /** Columns that each have a label get ticks all the same. */
  isKeepMinimalLevelContinuousTicks?: boolean;
  /** False where the settings may not fix the interval of the labels. */
  allowInterval?: boolean;
}

const { LINE_GROUP, TICK_GROUP, LABEL_GROUP } = Constants.CSS.CLASS.AXIS;
const { LABEL_DEPTH, ROWS } = metrics.TIME_AXIS;
const PADDING_UNITS = ['year', 'month', 'day', 'hour', 'minute', 'second'];

/**
 * The line, the ticks and the rows of labels of a time axis. Its data is the scale, with a range in
 * pixels. Each render chooses the levels for the real width; a scroll keeps them.
 */
export class TimeAxisBody extends AxisComponent<TimeScale> {
  declare readonly _options: TimeAxisOptions;
  private _ticksAndLabels: TicksAndLabels | null = null;
  private _scrollOffset = 0;
  private _hasNegativeValue = false;
  private _colorRanges: readonly ColorRange[] = [];
  private readonly _findLevelMemory = new Map<string, number>();

  getScale(): TimeScale | null {
    return this._data;
  }

  getAvailableLayersNumber(): number {
    return 1;
  }

  setHasNegativeValue(hasNegativeValue: boolean): void {
    this._hasNegativeValue = hasNegativeValue;
  }

  /** Colours periods under the axis line, from now on. */
  setColorRanges(ranges: readonly ColorRange[]): void {
    const isChanged = ranges.length + this._colorRanges.length > 0;

    this._colorRanges = ranges;
    if (isChanged) {
      this._renderAxisLine();
    }
  }

  /** The labels that are drawn. */
  getActiveLabels(): TimeLabel[] {
    const labels = this._ticksAndLabels?.labels ?? [];
    return labels.filter(({ layers }) => layers.some(({ isEmpty }) => !isEmpty));
  }

  /** Where the period of a drawn text lies in the content. */
  getCellPosition(id: string): { x: number; width: number } | undefined {
    const { labels = [], context } = this._ticksAndLabels ?? {};

    for (const label of labels) {
      const layer = label.layers.find((one) => TimeBodyRenderer.idOf(label, one) === id);
      if (layer && context) {
        const { min, max } = TimeAxisCommon.periodOf(label.value, layer.levelName, context);
        const x = context.scale.scale(min);
        return { x, width: context.scale.scale(max) - x };
      }
    }
    return undefined;
  }

  /** The texts of a time for a tooltip; none for what is no time. */
  getTimeValueFormat(value: TimeValue): [date: string, time: string] | [] {
    const context = this._ticksAndLabels?.context ?? this._createContext(this._realSize.width);
    const isFiscal = FiscalUtil.hasFiscalLevel(this._properties.origin);
    const time = TimeUtil.timeGiven(value, context?.utc, isFiscal);

    return context && !Number.isNaN(time)
      ? LevelTexts.formatTooltipValue(time, context, this._ticksAndLabels?.labelLevel.name)
      : [];
  }

  /** Rounds a span of time up to whole units of the coarsest level that it holds. */
  normalizePadding(span: number): number {
    const unit = PADDING_UNITS.map(TimeUtil.getPeriod).find((period) => period <= span);
    return unit ? Math.ceil(span / unit) * unit : span;
  }

  /** The real width that it needs where this one is offered. */
  getContentWidth(offered: number, visible: number): number {
    const context = this.visible() ? this._createContext(offered, visible) : null;
    return context ? TimeAxisBodyHelper.getContentWidth(context) : offered;
  }

  /** All rows are kept free, so that the plot does not jump when a zoom changes the levels. */
  override getPreferredSize(available?: Size): AxisPreferredSize {
    if (!this._data || !this._isHorizontal() || !this.visible()) {
      return this._preferredSize();
    }
    const width = available?.width || this._size.width;
    const hasLabels =
      this._properties.get('label.visible') &&
      TimeAxisCommon.normalizeDomain(this._data.getDomain());
    const row = hasLabels
      ? this._measureTextSize('1', this._properties.get('label.style')).height
      : 0;
    const height = LABEL_DEPTH + ROWS * row;

    return this._preferredSize(
      [width, width],
      [height, height],
      [{ interval: height, type: 'step' }],
    );
  }

  override clearSize(): this {
    this._scrollOffset = 0;
    return super.clearSize();
  }

  override render(selection: Selection): void {
    const { width, height } = this._size;

    super.render(selection.empty());
    BoundUtil.drawBound(selection, width, height, null, true);
    this._ticksAndLabels = null;
    if (!this._data || !this.visible() || width <= 0 || height <= 0) {
      return;
    }
    const clip = ClippathUtil.drawClippath(
      selection.parent() ?? selection,
      width + 2,
      height + 2,
      -1,
      -1,
    );
    const result = this._fitInto(Math.max(this._realSize.width, width));
    const groups = { label: LABEL_GROUP, axisLine: LINE_GROUP, axisTick: TICK_GROUP };

    selection.attr('clip-path', `url(#${clip})`);
    for (const [part, name] of Object.entries(groups)) {
      if (this._properties.get(`${part}.visible`)) {
        selection.append('g', { class: name });
      }
    }

    this._show(result);
    selection.datum(this._data && { level: result?.labelLevel.name });
  }

  override setOffset({ x = 0 }: Partial<Point>): void {
    const result = this._ticksAndLabels;

    this._scrollOffset = 0 - x;
    if (result) {
      const window = this._window(result.context.width, this._size.width);
      this._show(TimeAxisBodyHelper.updateTicksAndLabels(result, window));
    }
  }

  override destroy(): void {
    super.destroy();
    this._ticksAndLabels = null;
  }

  /** Since the plot is not wider than that, labels at a fixed interval that need more give way. */
  private _fitInto(width: number): TicksAndLabels | null {
    const resultOf = (context: TimeAxisContext | null) =>
      context && TimeAxisBodyHelper.getTicksAndLabels(context);
    const result = resultOf(this._createContext(width));

    return result && result.context.width > width + 1
      ? resultOf(this._createContext(width, this._size.width, { interval: undefined }))
      : result;
  }

  private _createContext(
    width: number,
    visible = this._size.width,
    other: Pick<Partial<TimeAxisInput>, 'interval'> = {},
  ): TimeAxisContext | null {
    return (
      this._data &&
      TimeAxisCommon.createContext({
        ...readTimeAxisInput(this, this._data),
        ...other,
        width,
        window: this._window(width, visible),
        findLevelMemory: this._findLevelMemory,
      })
    );
  }

  /** It stays within the content. */
  private _window(content: number, visible: number): [from: number, to: number] {
    const from = Math.max(0, Math.min(this._scrollOffset, content - visible));
    return [from, from + visible];
  }

  private _show(result: TicksAndLabels | null): void {
    const [ticks, labels] = [TICK_GROUP, LABEL_GROUP].map((name) => this._parent?.child(name));
    const canvas = this._canvas();
    const offset = result?.context.window[0] ?? 0;

    this._ticksAndLabels = result;
    this._renderAxisLine();
    if (result && ticks) {
      TimeBodyRenderer.drawTicks(ticks, result.ticks, offset, canvas);
    }
    if (result && labels) {
      TimeBodyRenderer.drawLabels(labels, result.labels, offset, canvas);
      if (!this._properties.origin.get('interaction.noninteractiveMode')) {
        TimeBodyRenderer.drawItems(labels, result, offset, canvas);
      }
    }
  }

  private _renderAxisLine(): void {
    const group = this._parent?.child(LINE_GROUP);

    if (group) {
      const canvas = this._canvas(this._lineSettings());

      ValueBodyRenderer.drawLines(group, [0, canvas.length], canvas);
      if (this._ticksAndLabels) {
        drawColoredPeriods(group, this._colorRanges, this._ticksAndLabels.context, canvas);
      }
    }
  }

  /** Where the zero line runs through the plot, the axis line may step back behind it. */
  private _lineSettings(): AxisSettings {
    const settings = this.properties<AxisSettings>();
    const gridline = this._properties.origin.proxy('plotArea.gridline');

    return this._hasNegativeValue && gridline.get('zeroLine.unhighlightAxis')
      ? { ...settings, color: gridline.get<string>('color') }
      : settings;
  }
}

export default TimeAxisBody;
