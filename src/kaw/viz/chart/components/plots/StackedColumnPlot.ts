import type { SeriesItem } from '../../../framework/chartmodel/types.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData } from '../../views/ChartData.ts';
import type { Box } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import StackedDataLabels from '../datalabels/StackedDataLabels.ts';
import StackedBarRenderer from '../renderers/StackedBarRenderer.ts';
import type { BarOptions } from './BarWidthUtils.ts';
import ColumnPlot from './ColumnPlot.ts';
import ComboExDataHandler from './ComboExDataHandler.ts';
import BarShapes from './column/BarShapes.ts';
import DataHandler, { type StackHandler } from './DataHandler.ts';
import ItemScaleHandler, { type ItemHandler } from './ItemScaleHandler.ts';
import measureValueOf from './measureValueOf.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import type { PointList } from './model/Series.ts';
import SeriesIterator, { type SeriesWalk } from './SeriesIterator.ts';
import SeriesGroups from './stacked/SeriesGroups.ts';
import StackNodes from './stacked/StackNodes.ts';
import type {
  DataPointRenderer,
  Graphic,
  IndexRange,
  NodeData,
  PointNode,
  Stretch,
  WrapperConfig,
} from './types.ts';

/**
 * Stacked columns or bars. A category has one stack for each value axis, with the first series on top,
 * as in the legend. In the flexible mode it has one for each group of series instead, with the first at
 * the bottom. Series indexes are always those of the data.
 */
export class StackedColumnPlot extends ColumnPlot {
  override _dataPointRenderer: DataPointRenderer | null = StackedBarRenderer;
  /** Negative values grow in the same direction as the others. */
  _isPercent = false;
  /** Only in the flexible mode. */
  _seriesGroups: SeriesGroups | null = null;
  private readonly _stacks = new StackNodes();

  /** Whether the settings put the series into stacks, which single upright charts allow. */
  get _isFlexibleStack(): boolean {
    const { isSupportFlexibleStack, inTrellis, isDualValueAxis, isHorizontal } = this._options;
    return Boolean(
      isSupportFlexibleStack &&
        !(inTrellis || isDualValueAxis || isHorizontal) &&
        this._properties.origin.get('plotArea.series'),
    );
  }

  override setData(data: ChartData): this {
    super.setData(data);
    if (this._isFlexibleStack) {
      this._configSeries(new SeriesGroups(data.series ?? []));
    }
    return this;
  }

  /** Also right for a stack that has not been drawn. */
  override getDataPointPosition(seriesIndex: number, itemIndex: number, reset = false): Box | null {
    for (const walk = this.createSeriesIterator(this._getSeries().length); walk.hasNext(); ) {
      super.getDataPointPosition(walk.next(), itemIndex);
    }
    const position = super.getDataPointPosition(seriesIndex, itemIndex);

    if (reset && this._seriesGroups) {
      this._resetDataPoints();
    }
    return position;
  }

  override createSeriesIterator(count: number): SeriesWalk {
    return SeriesIterator.create(count, this._seriesGroups ? undefined : 'reverse');
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    const isFlexibleStack = this._isFlexibleStack;
    return new StackedDataLabels(runtime, {
      name,
      horizontal: this.isHorizontal(),
      isFlexibleStack,
    });
  }

  override _getDataHandler(): Record<string, StackHandler> {
    return this._byValueAxis(() => DataHandler.getStackHandler(true));
  }

  // The slots of the stacks

  override _getColumnCount(): number {
    return this._seriesGroups?.barCount ?? this._getStackedAxes().length;
  }

  override _getBarProperties(): BarOptions {
    const options = super._getBarProperties();
    const isHalfEmpty = this._getStackedAxes().length < this._getValueAxisIds().length;
    return isHalfEmpty ? { ...options, barSpacing: 1 } : options;
  }

  override _getItemScaleHandler(): ItemHandler {
    const valueAxis = this._options.isDualValueAxis ? this._getStackedAxes() : undefined;
    return ItemScaleHandler.get(this._seriesGroups !== null, {
      ...this._getBarProperties(),
      valueAxis,
    });
  }

  override _getXPosition(seriesIndex: number, itemIndex: number, raw: SeriesItem): Stretch {
    const column = this._seriesGroups?.barGroupIndices[seriesIndex] ?? seriesIndex;
    return super._getXPosition(column, itemIndex, raw);
  }

  // The pass over the stacks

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
    if (this._isSegment(point)) {
      this._stacks.count(point, config);
    }
  }

  override _fileDataPoint(point: DataPointInfo, slot: number, group: SVGGElement): void {
    const node = point.getNode();

    if (node && this._isSegment(point)) {
      this._stacks.file(point, node);
    } else {
      super._fileDataPoint(point, slot, group);
    }
  }

  override _additionalExtraData(data: NodeData, point: DataPointInfo): void {
    const column = this._seriesGroups?.barGroupIndices[point.getSeriesIndex()];

    super._additionalExtraData(data, point);
    if (column !== undefined) {
      data.flexibleStackId = `${point.getItemIndex()}-${column}`;
    }
  }

  // One segment

  override _adjustPosition(position: Box): void {
    BarShapes.normalizeSegment(position, this.isHorizontal());
  }

  override _generatePath(graphic: Graphic, config: WrapperConfig): string {
    const isNegative = !this._isPercent && measureValueOf(config.ctx) < 0;
    return this._seriesGroups
      ? super._generatePath(graphic, config)
      : BarShapes.segmentOutline(config, this.isHorizontal(), isNegative);
  }

  /** The outline of a segment is open towards the zero line as it is. */
  override _updateNegativeDatapoint(config: WrapperConfig, group: Selection): void {
    if (!config.path || this._seriesGroups) {
      super._updateNegativeDatapoint(config, group);
    }
  }

  /** Whether the point goes into the node of a stack. */
  protected _isSegment(_point: DataPointInfo): boolean {
    return !this._seriesGroups;
  }

  protected override _resetStacks(): void {
    super._resetStacks();
    this._stacks.clear();
  }

  protected _byValueAxis(create: (axis: string) => StackHandler): Record<string, StackHandler> {
    return Object.fromEntries(this._getValueAxisIds().map((axis) => [axis, create(axis)]));
  }

  /** The value axes that get a slot: of two, one without series does not. */
  private _getStackedAxes(): string[] {
    const axes = this._getValueAxisIds();
    if (axes.length === 1) {
      return axes;
    }
    const [hasFirst, hasSecond] = [this._data?.color, this._data?.color2].map((feed) =>
      Boolean(feed?.scale?.getDomain().length),
    );
    return hasFirst && hasSecond ? axes : [hasSecond ? 'valueAxis2' : 'valueAxis'];
  }

  private _configSeries(seriesGroups: SeriesGroups): void {
    const { groups, types } = seriesGroups;
    const marks = this._runtime.markManager();
    const shapes = new Map([
      ['line', this._getMarkerShape()],
      ['area', 'circle'],
    ]);
    const markers = seriesGroups.markers(
      (type) => shapes.get(type) ?? this._getLegendMarkerShape(),
      this._isInTrellis ? (marks.getMarkers() ?? []) : undefined,
    );

    this._seriesGroups = seriesGroups;
    this._seriesType = types;
    this._dataHandler = this._byValueAxis(
      (axis) => new ComboExDataHandler(groups.filter(({ mndKey }) => mndKey === axis)),
    );

    marks.lock();
    marks.setMode('series');
    marks.setMarkers(markers);
  }
}

export default StackedColumnPlot;
