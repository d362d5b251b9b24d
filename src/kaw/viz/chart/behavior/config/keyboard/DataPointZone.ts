/*
 * Ties the ids of data points to their drawn nodes, to the order in which the arrow keys visit
 * them and to the scrolling that shows them. The navigator works on the series of the plot, so it
 * may name a point that has no node yet. The map of nodes is kept between calls, and
 * forgetElements has to drop it when the plot draws anew, or find returns nodes that are gone.
 * Along with the id, remember stores the members of the point, which focusedId needs once the data
 * has changed.
 */
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import DataUtils from '../../../../framework/common/util/DataUtils.ts';
import type {
  Direction,
  ElementId,
  NavigatorOptions,
} from '../../../components/accessibility/types.ts';
import type { Box } from '../../../components/contracts.ts';
import BaseColumnPlot from '../../../components/plots/BaseColumnPlot.ts';
import type BasePlot from '../../../components/plots/BasePlot.ts';
import directionsOf from '../../../components/plots/directionsOf.ts';
import HeatMapPlot from '../../../components/plots/HeatMapPlot.ts';
import measureValueOf from '../../../components/plots/measureValueOf.ts';
import ScatterPlot from '../../../components/plots/ScatterPlot.ts';
import type { TreeItem } from '../../../components/plots/treemap/DataHandler.ts';
import TreeMapPlot from '../../../components/plots/treemap/TreeMapPlot.ts';
import ChartConstants from '../../../components/util/ChartConstants.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import PointQueries from '../selection/PointQueries.ts';
import FocusZone, { type FoundId } from './FocusZone.ts';
import PlotScroll from './PlotScroll.ts';
import Zones from './Zones.ts';

/** The data points of the plot, and the named groups of a tree map. */
export class DataPointZone extends FocusZone {
  readonly number = Zones.DATA_POINTS;
  /**
   * The base constructor has run before this initializer, so _service is already set.
   */
  private readonly _plot = BehaviorUtil.mainPlot(this._service);
  /** By id. Made at first need: a search may ask for thousands of points that are not drawn. */
  private _elements?: Map<string, Element>;

  hasElements(): boolean {
    return Boolean(this._plot) && this._getElements().size > 0;
  }

  find(id: ElementId): Element | undefined {
    return this._getElements().get(String(id));
  }

  override forgetElements(): void {
    this._elements = undefined;
  }

  /** New data brings new points: the focus goes on with the one that stands for the same. */
  focusedId(): FoundId {
    const id = this._service.getStatus('hoveredDataPointId');
    const focused = this._service.getStatus('keyboardFocusedPoint');
    // The stored members count only while they belong to the current id, and only once the data no
    // longer knows that id.
    const isOutdated = id && focused?.id === id && !this._service.getDataModel()?.getDataPoint(id);

    return isOutdated
      ? (PointQueries.getDataPointIds(focused.members, this._service)[0] ?? id)
      : id;
  }

  remember(element: Element, id: ElementId): void {
    this._service.setStatus('keyArrowHoveredDataPoint', element);
    this._service.setStatus('hoveredDataPointId', String(id));
    this._service.setStatus('keyboardFocusedPoint', {
      id: String(id),
      members: PointQueries.membersOf(id, this._service),
    });
  }

  override reveal(id: ElementId, direction?: Direction): void {
    const [service, plot] = [this._service, this._plot];
    if (!plot || !PlotScroll.isScrollable(service)) {
      return;
    }
    // A scatter plot has no category direction, so nothing limits the scrolling to one axis.
    const along =
      plot instanceof ScatterPlot ? undefined : directionsOf(plot.isHorizontal()).category.key;
    // no scrolling gives a point of big data a node
    const slot = this.find(id) || plot.isBigDataMode() ? undefined : this._slotOf(plot, id);

    // First step, for a point without a node: scroll to where it should lie, so that the plot can
    // draw it.
    if (slot) {
      PlotScroll.toFocus(service, slot, { direction, along });
    }
    // Second step: search again, as the scroll may have drawn the node. The search above has
    // filled the map, so a new node is found only if forgetElements was called in between. The box
    // is measured here because the scroll has moved the content.
    const element = this.find(id);
    if (element) {
      const isNegative = !along || measureValueOf(DataGraphics.getContext(element) ?? {}) < 0;
      const box = PlotScroll.boxInPlot(service, element);
      PlotScroll.toFocus(service, box, { direction, along, needAdjust: true, isNegative });
    }
  }

  protected _describeNavigator(): [string, NavigatorOptions] {
    const plot = this._plot;

    return [
      ChartConstants.DATAPOINT_NAVIGATOR,
      {
        series: plot && this._seriesOf(plot),
        seriesTypes: plot instanceof BaseColumnPlot ? plot._seriesType : undefined,
        propertyManager: this._service.getProperties(),
        isTimeseries: Boolean(plot?.getData()?.timeAxis),
      },
    ];
  }

  private _getElements(): Map<string, Element> {
    this._elements ??= new Map(
      this._service._rootNode.selectAll('g.v-datapoint, .v-labelarea').map(({ node }) => {
        // The id may sit on the node itself or on an ancestor, as closest begins with the node.
        // The map holds the node, not the holder of the id; if two nodes share an id, the later
        // one wins.
        const holder = node.closest('[data-datapoint-id]') ?? node;
        return [DataPointNodes.getDataPointId(holder), node];
      }),
    );
    return this._elements;
  }

  private _seriesOf(plot: BasePlot): NavigatorOptions['series'] {
    if (plot instanceof TreeMapPlot) {
      const rectangles = rectanglesOf(this._service.getStatusManager().get('treeRect'));
      // A tree map becomes a single series, with left and top passed on as the x and y of each
      // point.
      return [rectangles.map(({ left: x, top: y, rawdata: { dp } }) => ({ x, y, dp }))];
    }
    const all = plot._getSeries();

    // The items of a heat map get their position added in a copy. Gaps stay in the array, so each
    // item keeps its index.
    return plot instanceof HeatMapPlot
      ? all.map((items) =>
          items?.map((item, index) => item && { ...item, ...plot._getPosition(0, index) }),
        )
      : all;
  }

  /** Where a point that is not drawn yet lies along the category or time axis. */
  private _slotOf(plot: BasePlot, id: ElementId): Box | undefined {
    // The address gives the index first and the series second. An unknown id leaves both
    // undefined, and so ends at the check for the item.
    const [index, series] = this._service.getDataModel()?.getDataPoint(id)?.address() ?? [];
    const item = plot._getSeries()[series]?.[index];
    const { timeAxis, categoryAxis } = plot.getData() ?? {};
    const { key, side } = directionsOf(plot.isHorizontal()).category;
    if (!item) {
      return undefined;
    }

    // The share of the axis at which the point lies. The half aims at the middle of a category:
    // index 3 of 10 gives 0.35, which is 700 in a plot 2000 long. The 1 avoids a division by zero
    // when there are no categories.
    const share = timeAxis
      ? timeAxis.scale.scale(Number(DataUtils.getDimensionParsedValue(item.timeAxis?.[0] ?? null)))
      : (index + 0.5) / (categoryAxis?.scale.getDomain().length || 1);
    return { x: 0, y: 0, width: 0, height: 0, [key]: share * plot.getRealSize()[side] };
  }
}

/** A group without a name has no room of its own for the focus. */
function rectanglesOf(items: readonly TreeItem[]): TreeItem[] {
  // An item without extent drops out together with all it contains, and a group comes before its
  // children. A group without a label that holds leaves of widths 10 and 0 yields just the first
  // leaf.
  return items
    .filter(({ width, height }) => width > 0 && height > 0)
    .flatMap((item) => [
      ...(item.showLabel || item.children.length === 0 ? [item] : []),
      ...rectanglesOf(item.children),
    ]);
}

export default DataPointZone;
