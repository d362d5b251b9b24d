/*
 * Specialises the shared column plot for bars side by side, choosing the label class by
 * orientation and the kind of configuration by big-data mode. Outside that mode the base class
 * builds the configuration, using the context of the point's own raw item. In big-data mode a
 * point that comes without a context gets a plain object put together here instead. Colour names
 * for labels are added to the node data only for horizontal bars with visible labels, and draw on
 * the configuration the point then has.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box, Size } from '../contracts.ts';
import BarDataLabels from '../datalabels/BarDataLabels.ts';
import ColumnDataLabels from '../datalabels/ColumnDataLabels.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import type { PlotOptions } from '../plotareas/Plot.ts';
import BaseColumnPlot from './BaseColumnPlot.ts';
import colorNamesOf from './column/colorNamesOf.ts';
import DenseBars from './column/DenseBars.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { ConfigOptions, NodeData, PointContext, WrapperConfig } from './types.ts';

/** Columns or bars, those of one category side by side. */
export class ColumnPlot extends BaseColumnPlot {
  /** Lines are drawn among the columns; they need their contexts even in big-data mode. */
  _isCombination = false;

  constructor(runtime: Runtime, options?: PlotOptions) {
    super(runtime, options);
    this._semanticMgr.setUseSemanticPattern(true);
  }

  override isBigDataMode(): boolean {
    return DenseBars.areIn(this);
  }

  getLabelSize(data: ChartData, value: number, format: unknown, valueAxisIndex: string): Size {
    return BarDataLabels.getLabelSize(data, value, this._properties.origin, format, valueAxisIndex);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new (this.isHorizontal() ? BarDataLabels : ColumnDataLabels)(runtime, { name });
  }

  override _isSupportBarPathGenerator(): boolean {
    return true;
  }

  /** In big-data mode a point that is given no context is spared all rules. */
  override _buildWrapperConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
    options: ConfigOptions = {},
  ): WrapperConfig {
    // The given context only selects the branch; the full path replaces it with the one from the
    // raw item. A point with a context therefore takes the full path in big-data mode too.
    return this._isBigData && !context
      ? this._buildLightConfig(raw, position, options)
      : super._buildWrapperConfig(raw, position, contextOf(raw), options);
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    if (this.isHorizontal() && this._properties.get('dataLabel.visible')) {
      this._attachColorData(
        data,
        point.getRawData(),
        point.getOnlyOneMndIndex(),
        point.getConfig(),
      );
    }
  }

  _attachColorData(data: NodeData, raw: SeriesItem, mndIndex = -1, config?: WrapperConfig | null) {
    data.colorLegendData = colorNamesOf(this._data, raw, mndIndex, config);
  }

  private _buildLightConfig(
    raw: SeriesItem,
    { x, y, width, height }: Box,
    options: ConfigOptions,
  ): WrapperConfig {
    // This colour leaves out the series style, which the fill below prefers: with red in the
    // options and blue in the style, the data holds red while the bar is blue.
    const color = NameColorUtils.convertColor(options.color);

    // A transparency of 0.3 gives an opacity of 0.7, a missing one gives 1. The second value
    // counts for the sign only if the first is null or undefined, so 0 and -5 are not negative;
    // nor is an item without either.
    return {
      graphic: {
        width,
        height,
        drawingEffect:
          this._drawingEffect ?? options.drawingEffect ?? this._properties.get('drawingEffect'),
        fill: NameColorUtils.convertColor(options.seriesStyle?.color ?? options.color),
        opacity: 1 - Number(raw.transparent ?? 0),
      },
      data: { color, width, height, translate: [x, y] },
      effectManager: this._effectManager,
      rawData: raw,
      negative: Number(raw.valueAxis ?? raw.valueAxis2) < 0,
      horizontal: this.isHorizontal(),
      dataId: raw.dp?.id,
      ctx: this._isCombination ? contextOf(raw) : undefined,
    };
  }
}

/**
 * Falls back to the shared null constant when the item has no data point or its context is null or
 * undefined.
 */
function contextOf({ dp }: SeriesItem): PointContext {
  return dp?.context() ?? Constants.NULL_VALUE;
}

export default ColumnPlot;
