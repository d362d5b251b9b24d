import type Selection from '../../../framework/common/svg/Selection.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData, ValueItem } from '../../views/ChartData.ts';
import type BaseComponent from '../BaseComponent.ts';
import type { ComponentOptions } from '../BaseComponent.ts';
import type { Point, Size } from '../contracts.ts';

/** What a plot area expects of the plot in its centre. */

export interface PlotOptions extends ComponentOptions {
  renderType?: string;
  isHorizontal?: boolean;
  isDualValueAxis?: boolean;
  valueAxisIndex?: string;
  /** The plot is one cell of a trellis, which moves and labels it. */
  inTrellis?: boolean;
  disableClipPath?: boolean;
  /** The settings may put the series into several stacks. */
  isSupportFlexibleStack?: boolean;
}

/**
 * In each render a plot gets `setSize` and `setRealSize` with the same size, is asked for
 * `getPreferredSize()` and is rendered. `setData` comes before that, and again whenever the chart's
 * size has changed its value scales. The value scales of its data have the range [0, 1], or [1, 0]
 * for values that grow downwards. A plot without a plot area, a pie, is not asked for its
 * preferred size.
 */
export interface Plot extends BaseComponent<ChartData> {
  isHorizontal(): boolean;
  /** Settles the real size, the offset and the width of bars for the visible size; answers the first. */
  getPreferredSize(): Size;
  getOffset(): Point;
  /** Scrolls, also before the first render. A direction that is not given keeps its offset. */
  setOffset(offset: Partial<Point>): unknown;
  /** Tells of a zoom whose real size is set already. `update` follows. */
  zoom?(ratio: Partial<Point>): unknown;
  /** Draws anew in place. */
  update(offset?: Partial<Point>): void;
  getRemainingPlotOffset(offset: Partial<Point> | null | undefined, ratio: number): Partial<Point>;
  _getDpPlotNode(): Selection | null;

  /** The real size at which each data point is this wide. */
  getRealSizeByFixedDPSize?(size: number): Size;
  /** The box of the label of the bar with this value. Asked before the plot has its data. */
  getLabelSize?(data: ChartData, value: number, format: unknown, valueAxisIndex: string): Size;
  /** New scales for the value feeds whose trend lines leave their domain. */
  getTrendlineScales?(
    ranges: Record<string, number[]>,
    data: ChartData,
  ): Record<string, ValueItem> | null;
  /** Extends the category domain, in place, by the forecasts of the trend lines. */
  _expandTrendlineXRange?(domain: unknown[]): void;
}

export type PlotClass<Kind extends Plot = Plot> = new (
  runtime: Runtime,
  options: PlotOptions,
) => Kind;
