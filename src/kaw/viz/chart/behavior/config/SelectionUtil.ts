import Geometry from '../../../../ui/dom/Geometry.ts';
import type { Selector } from '../../../framework/chartmodel/DataSelector.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { NodeKind } from '../../../framework/interaction/selectors.ts';
import type { Point } from '../../components/contracts.ts';
import type BasePlot from '../../components/plots/BasePlot.ts';
import type { WrapperConfig } from '../../components/plots/types.ts';
import HitTestUtils from '../../components/util/HitTestUtils.ts';
import BehaviorUtil from './BehaviorUtil.ts';
import DataPointNodes from './DataPointNodes.ts';
import LegendFeedback from './selection/LegendFeedback.ts';
import PointQueries from './selection/PointQueries.ts';
import TimeRange from './selection/TimeRange.ts';

/** What the behaviours that select share. It keeps no state. */
const SelectionUtil = {
  ...LegendFeedback,
  ...PointQueries,

  /** After the id of the time dimension: the key of a context that holds a range {min, max}. */
  RANGE_SUFFIX: DataUtils.DIMENSION_PARSED_VALUE_SUFFIX,

  cleanRangeSelection: TimeRange.clean,
  endRange: TimeRange.end,

  /** Whether a click on a legend's item may select. */
  isLegendTriggerable(service: InteractionService, kind: NodeKind): boolean {
    const mode = BehaviorUtil.selectionMode(service);

    return (
      Boolean(service.getProperties().get('interaction.selectability.legendSelection')) &&
      mode !== 'NONE' &&
      (mode !== 'SINGLE' || BehaviorUtil.selectionBehavior(service) === 'SERIES') &&
      service.getNodes(kind, false).length > 0
    );
  },

  /** Has the cursor tell what dragging would do to the band of a range of time. */
  processTimeCursor({ data }: { data: { point?: Point } }, service: InteractionService): void {
    const cursor = TimeRange.cursorAt(data.point, service);

    if (service._rootNode.style('cursor') !== cursor) {
      service._rootNode.style('cursor', cursor);
    }
  },

  hasDataPoint(ids: readonly string[] | null | undefined, id: string | number): boolean {
    return ids?.includes(String(id)) ?? false;
  },

  isSelected(target: Element | string | number, service: InteractionService): boolean {
    const selected = service.getStatus('selectedDataPoints');
    return SelectionUtil.hasDataPoint(selected, DataPointNodes.getDataPointId(target));
  },

  /** The node of the newest selected point that is in view. */
  firstVisibleSelected(service: InteractionService): Element | null {
    const ids = service.getStatus('selectedDataPoints') ?? [];
    const drawn = DataPointNodes.getNodes(ids, service);
    const nodes = new Map(drawn.map((node) => [DataPointNodes.getDataPointId(node), node]));

    return (
      ids
        .flatMap((id) => nodes.get(id) ?? [])
        .find((node) => SelectionUtil.isInView(node, service)) ?? null
    );
  },

  /** Whether some of the node lies within the plot. A plot that does not scroll shows all. */
  isInView(node: Element, service: InteractionService): boolean {
    const bound = service.getBBox(service.BoxType.PLOT_BOUND_NODE);
    return !bound?.width || HitTestUtils.intersects(bound, Geometry.boxOf(node));
  },

  getDataPointNodes(context: Selector, service: InteractionService): Element[] {
    return DataPointNodes.getNodes(PointQueries.getDataPointIds(context, service), service);
  },

  /** What the plot has laid out for these points, in the order of drawing. */
  getDpInfos(plot: BasePlot, ids: readonly string[]): WrapperConfig[] {
    const wanted = new Set(ids.map(Number));
    return plot.getDataPointInfos().filter(({ dataId = -1 }) => wanted.has(dataId));
  },

  /** The times of the points, each once. */
  getSelectedPeriods(service: InteractionService, ids: readonly string[]): unknown[] {
    const times = ids.map((id) =>
      BehaviorUtil.getTimeOf(DataPointNodes.getDataPoint(id, service), service),
    );
    return [...new Set(times)].filter((time) => time !== undefined);
  },
};

export default SelectionUtil;
