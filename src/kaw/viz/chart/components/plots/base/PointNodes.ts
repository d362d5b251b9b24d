import Selection from '../../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import DataPointMarks from '../../util/DataPointMarks.ts';
import type BasePlot from '../BasePlot.ts';
import type DataPointInfo from '../model/DataPointInfo.ts';
import type {
  CustomRenderer,
  DataPointRenderer,
  Graphic,
  NodeData,
  PointNode,
  WrapperConfig,
} from '../types.ts';

/** Makes the nodes of a plot's data points: a group that is placed and described, with a shape in it. */
export class PointNodes {
  private readonly _plot: BasePlot;
  private _custom: CustomRenderer | undefined;
  private _index: { infos: unknown; byId: Map<unknown, WrapperConfig> } | undefined;

  constructor(plot: BasePlot) {
    this._plot = plot;
  }

  /** Reads the settings for one pass over the points. */
  refresh(): void {
    const custom = this._plot._properties.get<CustomRenderer | null>('markerRenderer');
    this._custom = typeof custom === 'function' ? custom : undefined;
  }

  /** The point must have its configuration and its data. */
  create(renderer: DataPointRenderer, point: DataPointInfo): PointNode {
    const { node } = Selection.create('g', { class: this._plot._dataPointClasses.join(' ') });

    DataPointMarks.setDataId(node, point.getDataId());
    DataPointMarks.setDataPointId(node, point.getDataPointId());
    this.describe(node, point);
    this.drawShapes(node, renderer, point);
    return node;
  }

  /** Gives the node the point's place, contexts and data. */
  describe(node: PointNode, point: DataPointInfo): void {
    const data = point.getData()!;
    const box = point.getPosition();

    data.seriesIndex = point.getSeriesIndex();
    data.itemIndex = point.getItemIndex();
    if (box) {
      const { round } = NumberUtils;
      node.setAttribute('transform', `translate(${round(box.x)}, ${round(box.y)})`);
      data.box = this._plot._getMarkBox(box);
    }
    this._plot._additionalExtraData(data, point);
    DataGraphics.setDatum(node, point.getContext());
    DataGraphics.setData(node, data);
    DataGraphics.setAdditionCtx(node, point.getAdditionCtx());
  }

  drawShapes(node: PointNode, renderer: DataPointRenderer, point: DataPointInfo): void {
    const [config, data] = [point.getConfig()!, point.getData()!];
    const shape =
      this._custom?.(this._plot._describeToRenderer(config), renderer.expose) ||
      (renderer(config) ?? this._plot._dataPointRenderer?.(config));
    const twin = this._twinOf(config.graphic, renderer);

    if (shape) {
      node.appendChild(shape);
      notePattern(shape, config.graphic, data);
    }
    if (twin) {
      node.appendChild(twin);
    }
    noteStrokeWidth(twin ?? shape, data);
  }

  /** Updates the only shape under the holder in place; false where it has to be drawn anew. */
  updateShape(holder: Element, renderer: DataPointRenderer, point: DataPointInfo): boolean {
    const [config, data] = [point.getConfig()!, point.getData()!];
    const shape = holder.firstChild as SVGElement | null;
    const isPlain =
      shape !== null &&
      !shape.nextSibling &&
      !this._custom &&
      config.graphic.pattern !== 'noFill' &&
      DataGraphics.getCustomizationInfo(shape)?.defaultRenderer;

    if (!isPlain || !renderer.update?.(shape, config)) {
      return false;
    }
    notePattern(shape, config.graphic, data);
    noteStrokeWidth(shape, data);
    return true;
  }

  /** What was laid out for a shown point. The index is made when it is first needed after a pass. */
  infoOf(id: number): WrapperConfig | undefined {
    const infos = this._plot.getDataPointInfos();

    if (this._index?.infos !== infos) {
      this._index = { infos, byId: new Map(infos.map((info) => [info.dataId, info])) };
    }
    return this._index.byId.get(id);
  }

  /** An outline gets a transparent twin over it, which takes the pointer and the border. */
  private _twinOf(graphic: Graphic, renderer: DataPointRenderer): SVGElement | null {
    if (graphic.pattern !== 'noFill' || !this._plot._isSupportNoFill()) {
      return null;
    }
    const { bgColor, drawingEffect, pattern, ...plain } = graphic;
    return renderer({ graphic: { ...plain, fill: 'transparent' } });
  }
}

function notePattern(shape: SVGElement, { pattern }: Graphic, data: NodeData): void {
  if (pattern === 'noFill') {
    data.pattern = pattern;
  } else if (pattern) {
    data.patternFill = shape.getAttribute('fill');
  }
}

function noteStrokeWidth(shape: SVGElement | null | undefined, data: NodeData): void {
  const width = shape?.getAttribute('stroke-width');
  if (width) {
    data.strokeWidth = Number.parseInt(width, 10);
  }
}

export default PointNodes;
