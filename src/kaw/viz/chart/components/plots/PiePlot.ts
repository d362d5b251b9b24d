import type { DataContext, SeriesItem } from '../../../framework/chartmodel/types.ts';
import Selection from '../../../framework/common/svg/Selection.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import metrics from '../../layout/metrics.ts';
import type { Box } from '../contracts.ts';
import type DataLabels from '../datalabels/DataLabels.ts';
import PieDataLabels from '../datalabels/PieDataLabels.ts';
import PieRenderer from '../renderers/PieRenderer.ts';
import ContextUtil from '../util/ContextUtil.ts';
import BasePlot from './BasePlot.ts';
import type DataPointInfo from './model/DataPointInfo.ts';
import drawCentreLabel, { type Highlight } from './pie/drawCentreLabel.ts';
import type {
  DataPointRenderer,
  NodeData,
  PointContext,
  PointNode,
  RawSeries,
  WrapperConfig,
} from './types.ts';

interface Arc {
  startAngle: number;
  endAngle: number;
  share: number;
}

const { PADDING, LABEL_HEIGHT, LABEL_WIDTH_SHARE, MAX_INNER_RATIO } = metrics.PIE;

/** A pie or a donut: a slice for each series, clockwise from twelve o'clock. */
export class PiePlot extends BasePlot {
  override _dataPointRenderer = PieRenderer;
  _outerRadius = 0;
  _innerRadius = 0;
  /** Between the pie and the edges of the plot. */
  _padding = 0;
  private _arcs = new Map<SeriesItem, Arc>();
  /** Of the present render. */
  private _highlight: Highlight | undefined;

  isDonut(): boolean {
    return this._options.renderType?.includes('donut') ?? false;
  }

  /** Whether the settings give the radius. Otherwise the pie is as large as it can be. */
  isFlexibleLayout(): boolean {
    const properties = this._properties;
    return (
      properties.has('radius', 'value') ||
      properties.get('radius') !== properties.getDefault('radius')
    );
  }

  calculateOuterRadius(width: number, height: number, isUnpadded = false): number {
    const side = Math.min(width, height);

    if (this.isFlexibleLayout()) {
      return side * this._ratio('radius', 0.5);
    }
    if (isUnpadded) {
      return side / 2;
    }
    const beside = this._labelReach(side / 2) === undefined ? 0 : LABEL_WIDTH_SHARE * width;
    return Math.max(Math.min(side / 2 - this._padding, width / 2 - beside), 0);
  }

  override _getDataLabels(name: string, runtime: Runtime): DataLabels | null {
    return new PieDataLabels(runtime, { name, isDonut: this.isDonut() });
  }

  override _getSeries(): RawSeries {
    return Array.from(this._arcs.keys(), (item) => [item]);
  }

  override _applyChanges(): void {
    const { width, height } = this._size;

    this._padding = this._paddingFor(Math.min(width, height));
    this._outerRadius = this.calculateOuterRadius(width, height);
    this._innerRadius = this.isDonut()
      ? this._outerRadius * Math.min(this._ratio('innerRadiusRatio', 1), MAX_INNER_RATIO)
      : 0;
    this._arcs = arcsOf(super._getSeries());
  }

  override _preRender(): void {
    this._highlight = undefined;
  }

  /** All slices lie at the centre; their arcs tell them apart. */
  override _getPosition(): Box {
    return { x: 0, y: 0, width: 0, height: 0 };
  }

  override _buildConfig(
    raw: SeriesItem,
    position: Box,
    context?: PointContext | null,
  ): WrapperConfig {
    const config = super._buildConfig(raw, position, context);
    const { startAngle, endAngle, share } = this._arcs.get(raw)!;
    const { fill = null, ...graphic } = config.graphic;
    const isMatched = this._noteHighlight(context, endAngle - startAngle, fill);

    config.percentage = share;
    config.isMatchedHighlightContext = isMatched;
    config.graphic = {
      ...graphic,
      startAngle,
      endAngle,
      innerRadius: this._innerRadius,
      outerRadius: this._outerRadius,
      color: isMatched === false ? this._properties.get('highlight.unhighlightSliceColor') : fill,
    };
    return config;
  }

  override _buildData({ graphic, percentage }: WrapperConfig): NodeData {
    const { color, startAngle = 0, endAngle = 0, innerRadius, outerRadius: r } = graphic;
    const midAngle = (startAngle + endAngle) / 2;

    return { color, midAngle, startAngle, endAngle, innerRadius, r, shape: 'sector', percentage };
  }

  /** A slice that the highlight leaves out is no data point for labels and selection. */
  override _drawDataPoint(renderer: DataPointRenderer, point: DataPointInfo): PointNode | null {
    const node = super._drawDataPoint(renderer, point);

    if (node && point.getConfig()?.isMatchedHighlightContext === false) {
      new Selection(node).attrs({ 'fill-opacity': 1, class: '' });
    }
    return node;
  }

  override _postRender(node: SVGGElement): void {
    const group = new Selection(node).translate(this._size.width / 2, this._centreY());

    if (this._highlight) {
      drawCentreLabel(this, group, this._highlight);
    }
  }

  /** Beside a legend that runs down from the top, the pie begins at the top too. */
  private _centreY(): number {
    const { width, height } = this._size;
    const hasLyingLegend = this._runtime.statusManager().get('legendGroup.isHorizontal') === true;

    if (this.isFlexibleLayout()) {
      const isCentred = hasLyingLegend && this._properties.get('alignment.vertical') === 'center';
      return (isCentred ? height : Math.min(width, height)) / 2;
    }
    return this._isInTrellis || hasLyingLegend ? height / 2 : this._outerRadius + this._padding;
  }

  /** Small plots have less, and labels outside the pie need more. */
  private _paddingFor(side: number): number {
    const half = side / 2;
    const plain = [PADDING, PADDING / 4, PADDING / 8].find((padding) => padding <= half) ?? 0;
    const reach = this._labelReach(half);

    return reach === undefined ? plain : Math.min(Math.max(plain, reach + LABEL_HEIGHT), half / 2);
  }

  /** How far beyond a pie of at most this radius its labels begin; nothing where they lie on it. */
  private _labelReach(radius: number): number | undefined {
    const distance = String(this._properties.get('dataLabel.distance'));
    const value = Number.parseFloat(distance);

    if (!this._properties.get('dataLabel.visible') || !(value >= 0)) {
      return undefined;
    }
    return distance.includes('px') ? value : (radius * value) / (1 + value);
  }

  /** Whether the slice is highlighted; nothing where no slice is to be. */
  private _noteHighlight(
    context: PointContext | null | undefined,
    angle: number,
    color: string | null,
  ) {
    const wanted = this._properties.get<DataContext[] | null>('highlight.highlightContext')?.[0];
    if (!this.isDonut() || !wanted) {
      return undefined;
    }
    const isMatched = typeof context === 'object' && ContextUtil.equalCtx(wanted, context);

    if (isMatched) {
      (this._highlight ??= { context: wanted, angle: 0, color }).angle += angle;
    }
    return isMatched;
  }

  /** A setting that is no number from 0 to the largest gives way to its default. */
  private _ratio(path: string, largest: number): number {
    const value = this._properties.get(path);
    return typeof value === 'number' && value >= 0 && value <= largest
      ? value
      : this._properties.getDefault(path);
  }
}

/** Negative values have slices only where no value is positive. */
function arcsOf(series: RawSeries): Map<SeriesItem, Arc> {
  const items = series.flatMap((own) =>
    own?.[0] && !NumberUtils.isNoValue(own[0].size) ? [own[0]] : [],
  );
  const hasPositive = items.some(({ size }) => Number(size) > 0);
  const kept = items.filter(({ size }) => !hasPositive || Number(size) >= 0);
  const total = kept.reduce((sum, { size }) => sum + Number(size), 0);
  let angle = 0;

  return new Map(
    kept.map((item) => {
      const share = total === 0 ? 0 : Math.abs(Number(item.size) / total);
      return [item, { share, startAngle: angle, endAngle: (angle += share * 2 * Math.PI) }];
    }),
  );
}

export default PiePlot;
