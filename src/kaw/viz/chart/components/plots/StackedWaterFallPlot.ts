/*
 * Draws waterfall steps as stacks, leaving the running totals and positions to the parent plot.
 * Series are walked from last to first, so a segment is reached after those nearer the base, and
 * all of them share one column per item. Each segment's node data then gets facts about its whole
 * stack, worked out from the raw series rather than from drawn nodes, so they do not depend on the
 * order of the walk.
 */
import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import ColorUtils, { type ColorSetting } from '../../../framework/common/util/ColorUtils.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import WaterFallTypeScale from '../../scales/WaterFallTypeScale.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import StackedWaterfallDataLabels from '../datalabels/StackedWaterfallDataLabels.ts';
import StackedBarRenderer from '../renderers/StackedBarRenderer.ts';
import ItemScaleHandler, { type ItemHandler } from './ItemScaleHandler.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { PointList } from './model/Series.ts';
import SeriesIterator, { type SeriesWalk } from './SeriesIterator.ts';
import type { DataPointRenderer, IndexRange, NodeData, WrapperConfig } from './types.ts';
import WaterFallPlot from './WaterFallPlot.ts';

/** A waterfall whose steps are made of segments in the colours of their series, the last series at the base. */
export class StackedWaterFallPlot extends WaterFallPlot {
  override _dataPointRenderer: DataPointRenderer | null = StackedBarRenderer;

  override createSeriesIterator(count: number): SeriesWalk {
    return SeriesIterator.create(count, 'reverse');
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new StackedWaterfallDataLabels(runtime, { name, horizontal: this.isHorizontal() });
  }

  override _getColumnCount(): number {
    return 1;
  }

  override _getItemScaleHandler(): ItemHandler {
    return ItemScaleHandler.get(false, this._getBarProperties());
  }

  /** Steps are shown whole. */
  override _getDataPointRange(_points: PointList, range: IndexRange): IndexRange {
    // The same indexes go to each series whatever its own points are, so that no stack lacks a
    // segment at the edge of the range.
    return range;
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    const { valueAxis, waterfallType } = point.getRawData();
    // Keeps only values with the sign of this point, since rises and falls stack apart. With 5, -2
    // and 3, the third series sees 5, 0, 3: it is covered, and its stack value is 8. A missing or
    // zero value gives all zeros.
    const alongside = this._getSeries().map((series) => {
      const value = Number(series?.[point.getItemIndex()]?.valueAxis) || 0;
      return value * Number(valueAxis) > 0 ? value : 0;
    });
    data.waterfallKind = WaterFallTypeScale.kindOf(waterfallType?.[0]);
    // Earlier series lie further from the base, so one non-zero value among them is enough.
    data.isCovered = alongside.slice(0, point.getSeriesIndex()).some((value) => value !== 0);
    data.stackValue = NumberUtils.preciseSimple(alongside.reduce((sum, value) => sum + value, 0));
  }

  /** The colour of totals may be a function of the segment's own, such as "darken(20%)". */
  protected override _fillOf(
    raw: SeriesItem,
    { graphic: { fill } }: WrapperConfig,
  ): string | null | undefined {
    const isTotal = WaterFallTypeScale.kindOf(raw.waterfallType?.[0]) === WaterFallTypeScale.TOTAL;
    const total =
      isTotal && this._properties.get<ColorSetting | undefined>('dataPoint.color.total');
    // Without a fill of its own, a total stays without one, even if a total colour is set.
    return total && fill
      ? ColorUtils.getColorFromEffectManager(total, this._effectManager, fill)
      : fill;
  }
}

export default StackedWaterFallPlot;
