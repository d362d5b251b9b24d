/*
 * Turns the data points of a plot and their labels into plain records, read from the drawn nodes
 * or, where those are lacking, from the plot's own render info. The data point id leads from a
 * node to its label and, if the node carries no context, to the one in the data model. The series
 * methods place their records by series index and then item index; the others describe the one
 * node they are given.
 */
import type { Box } from '../../../ui/dom/Geometry.ts';
import type {
  BySeries,
  DataLabelRecord,
  DataPointRecord,
} from '../../framework/chartmodel/graphicRecords.ts';
import type { DataContext } from '../../framework/chartmodel/types.ts';
import DataGraphics from '../../framework/common/util/DataGraphics.ts';
import type BasePlot from '../components/plots/BasePlot.ts';
import type TimeLinePlot from '../components/plots/TimeLinePlot.ts';
import type { NodeData } from '../components/plots/types.ts';
import DataPointMarks from '../components/util/DataPointMarks.ts';
import Picture from './Picture.ts';

/** Some plots can tell where their points are without having drawn them. */
type Plot = BasePlot & Partial<Pick<TimeLinePlot, 'getDataPointsRenderInfo'>>;
type Labels = Map<string | null, SVGGraphicsElement>;

const POINTS = '.v-datapoint-group .v-datapoint';
const COMBINATION_SHAPES = [
  ['combination-column', 'rect'],
  ['combination-marker', 'circle'],
] as const;

/** Describes the data points of a plot and their labels. */
export class PointRecords {
  private readonly _picture: Picture;
  private readonly _bound: Box;
  private readonly _plot: Plot | undefined;

  constructor(picture: Picture, bound: Box) {
    this._picture = picture;
    this._bound = bound;
    this._plot = picture.view?.getChild<Plot>('main.plot')?.module;
  }

  /** Among very many points only those of callouts have nodes, so the plot is asked then. */
  fetchDatapointsSeries(): BySeries<DataPointRecord> {
    const nodes = this._picture.findAll(POINTS);
    const plot = this._plot;

    if (plot?.getDataPointsRenderInfo && (nodes.length === 0 || plot.isBigDataMode())) {
      return this._fromPlot(plot);
    }
    // Collected once for the whole series: left to its default, fetchDataPoint would search the
    // drawing for labels again at each node.
    const labels = this._labels();
    return bySeries(nodes, dataOf, (node) => this.fetchDataPoint(node, labels));
  }

  fetchDataPoint(node: SVGGraphicsElement, labels = this._labels()): DataPointRecord {
    const { shape, color } = dataOf(node);
    const kind = COMBINATION_SHAPES.find(([name]) => node.getAttribute(name) === 'true')?.[1];
    // Where a descendant is marked as negative, its first child is the shape to test for a custom
    // renderer, not the node's own.
    const holder = node.querySelector('.negative-datapoint') ?? node;

    return {
      ...Picture.record('dataPoint', this._picture.boxOf(node), this._bound),
      context: this._contextOf(node),
      displayText: Picture.textOf(labels.get(DataPointMarks.getDataPointId(node))),
      shape: typeof shape === 'string' ? shape : kind,
      color,
      hasCustomRenderer: Picture.isCustom(holder.firstChild),
    };
  }

  /** Each label has the place of its data point. */
  fetchDataLabelSeries(): BySeries<DataLabelRecord> {
    const labels = this._labels();
    const labelOf = (node: Element) => labels.get(DataPointMarks.getDataPointId(node));

    // The filter drops points without a label, which is what makes the assertion below hold.
    return bySeries(this._picture.findAll(POINTS).filter(labelOf), dataOf, (node) =>
      this.fetchDataLabel(labelOf(node)!),
    );
  }

  /** The total of a stack has neither id nor context. */
  fetchDataLabel(node: SVGGraphicsElement): DataLabelRecord {
    // A missing id becomes NaN, since Number(null) would be 0 and could pass for a real id.
    return {
      ...Picture.record('dataLabel', this._picture.boxOf(node), this._bound),
      context: this._contextOf(node),
      displayText: Picture.textOf(node),
      dataPointId: Number(DataPointMarks.getDataPointId(node) ?? Number.NaN),
      color: dataOf(node).color,
      hasCustomRenderer: Picture.isCustom(node.lastChild),
    };
  }

  private _fromPlot(plot: Plot): BySeries<DataPointRecord> {
    const offset = plot.getOffset();

    return bySeries(
      plot.getDataPointsRenderInfo?.() ?? [],
      (info) => info,
      ({ data, graphic, context, width, height }) => {
        // The translation marks the centre of the point, the record its top left corner: a bound
        // at 50, an offset of 10, a translation of 100 and a width of 8 give 50 + 10 + 100 - 4 =
        // 156.
        const x = this._bound.x + offset.x + data.translate[0] - width / 2;
        const y = this._bound.y + offset.y + data.translate[1] - height / 2;

        return {
          ...Picture.record('dataPoint', { x, y, width, height }, this._bound),
          context: context && { ...context },
          displayText: '',
          shape: graphic.shape,
          color: data.color,
          hasCustomRenderer: false,
        };
      },
    );
  }

  private _labels(): Labels {
    const labels = this._picture.findAll('.v-datalabel[data-datapoint-id]');
    // If labels share an id, the last one in the drawing stays.
    return new Map(labels.map((label) => [DataPointMarks.getDataPointId(label), label]));
  }

  private _contextOf(node: Element): DataContext | undefined {
    const own = DataGraphics.getContext<DataContext | string | null>(node);
    const model = this._plot?.getData()?.rawData.dataModel;
    // The model is asked only when the node's own context is null or undefined. A context that is
    // a string ends as undefined below.
    const context = own ?? model?.getDataPoint(DataPointMarks.getDataPointId(node))?.context();

    return typeof context === 'object' ? { ...context } : undefined;
  }
}

function dataOf(node: Element): NodeData {
  return DataGraphics.getData<NodeData>(node) ?? {};
}

function bySeries<Source, Described>(
  sources: readonly Source[],
  addressOf: (source: Source) => Pick<NodeData, 'seriesIndex' | 'itemIndex'>,
  describe: (source: Source) => Described,
): BySeries<Described> {
  const series: BySeries<Described> = [];

  for (const source of sources) {
    const { seriesIndex = 0, itemIndex = 0 } = addressOf(source);
    // Indices may leave holes: a lone source at series 1, item 2 gives an empty slot 0 and a row
    // of length 3. At the same address the later record replaces the earlier.
    (series[seriesIndex] ??= [])[itemIndex] = describe(source);
  }
  return series;
}

export default PointRecords;
