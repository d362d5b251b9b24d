import type Selection from '../../../framework/common/svg/Selection.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import StackedCombinationDataLabels from '../datalabels/StackedCombinationDataLabels.ts';
import StackedBarRenderer from '../renderers/StackedBarRenderer.ts';
import CombinationPlot from './CombinationPlot.ts';
import ComboExDataHandler from './ComboExDataHandler.ts';
import BarShapes from './column/BarShapes.ts';
import measureValueOf from './measureValueOf.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { PointList } from './model/Series.ts';
import SeriesIterator, { type SeriesWalk } from './SeriesIterator.ts';
import StackNodes from './stacked/StackNodes.ts';
import type { DataPointRenderer, Graphic, IndexRange, PointNode, WrapperConfig } from './types.ts';

/**
 * A combination whose bars are stacked, with the first series on top: one stack to a category, or one for
 * each value axis where both have bars. The lines are not stacked.
 */
export class StackedCombinationPlot extends CombinationPlot {
  private readonly _stacks = new StackNodes();

  override setData(data: ChartData): this {
    super.setData(data);
    const series = [...this._seriesType.keys()].filter((index) => !this._isLine(index));
    this._dataHandler = Object.fromEntries(
      this._getValueAxisIds().map((axis) => [
        axis,
        new ComboExDataHandler([{ type: 'bar', series }]),
      ]),
    );
    return this;
  }

  /** Also right for a stack that has not been drawn. */
  override getDataPointPosition(seriesIndex: number, itemIndex: number): Box | null {
    for (let beneath = this._seriesType.length - 1; beneath > seriesIndex; beneath--) {
      super.getDataPointPosition(beneath, itemIndex);
    }
    return super.getDataPointPosition(seriesIndex, itemIndex);
  }

  override createSeriesIterator(count: number): SeriesWalk {
    return SeriesIterator.create(count, 'reverse');
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new StackedCombinationDataLabels(runtime, { name, horizontal: this.isHorizontal() });
  }

  override _getDataPointRenderer(seriesIndex: number): DataPointRenderer {
    return this._isLine(seriesIndex)
      ? super._getDataPointRenderer(seriesIndex)
      : StackedBarRenderer;
  }

  /** Stacks are shown whole, so all series share the widest range that any of them needs. */
  override _getVisibleRange(): IndexRange {
    return this._points.widestRange(super._getVisibleRange());
  }

  override _getDataPointRange(_points: PointList, range: IndexRange): IndexRange {
    return range;
  }

  override _showDataPoints(group: SVGGElement): PointNode[] {
    const nodes = super._showDataPoints(group);
    this._stacks.arrange(group);
    return nodes;
  }

  override _completeConfig(config: WrapperConfig, point: DataPointInfo): void {
    super._completeConfig(config, point);
    if (!this._isLine(point.getSeriesIndex())) {
      this._stacks.count(point, config);
    }
  }

  override _fileDataPoint(point: DataPointInfo, slot: number, group: SVGGElement): void {
    const node = point.getNode();
    if (node && !this._isLine(point.getSeriesIndex())) {
      this._stacks.file(point, node);
    } else {
      super._fileDataPoint(point, slot, group);
    }
  }

  override _adjustPosition(position: Box): void {
    BarShapes.normalizeSegment(position, this.isHorizontal());
  }

  override _generatePath(_graphic: Graphic, config: WrapperConfig): string {
    return BarShapes.segmentOutline(config, this.isHorizontal(), measureValueOf(config.ctx) < 0);
  }

  /** The outline of a segment is open towards the zero line as it is. */
  override _updateNegativeDatapoint(config: WrapperConfig, group: Selection): void {
    if (!config.path) {
      super._updateNegativeDatapoint(config, group);
    }
  }

  protected override _resetStacks(): void {
    super._resetStacks();
    this._stacks.clear();
  }

  /** The bars of one value axis share a column. */
  protected override _numberColumns(): number[] {
    const axes = super._numberColumns().map((_, index) => this._data?.series?.[index].spec?.mndKey);
    const used = [...new Set(Object.values(axes))];
    return axes.map((axis) => used.indexOf(axis));
  }
}

export default StackedCombinationPlot;
