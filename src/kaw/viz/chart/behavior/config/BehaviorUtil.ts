import type ModelDataPoint from '../../../framework/chartmodel/ModelDataPoint.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import DataUtils from '../../../framework/common/util/DataUtils.ts';
import type { LogicalEvent } from '../../../framework/interaction/events.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import type { Point } from '../../components/contracts.ts';
import BasePlot from '../../components/plots/BasePlot.ts';
import DataPointNodes from './DataPointNodes.ts';
import type { ClearRequest, Targets } from './selection/events.ts';
import TimeRange from './selection/TimeRange.ts';

/** From the corner of something. */
export interface LayerPoint {
  left: number;
  top: number;
}

const { CLASS } = Constants.CSS;

/** What selects or scrolls when it is clicked. */
const OWN_CLICK = [
  CLASS.DATAPOINT,
  CLASS.DATALABEL,
  CLASS.AXIS.ITEM,
  'v-timeaxis-item',
  'v-timeaxis-item-upperLevel',
  'v-labelarea',
  'v-nonLeafDimensionLabel',
  CLASS.LEGENDITEM,
  CLASS.MBCLEGENDITEM,
  'v-m-scrollbarThumb',
  'v-m-scrollbarTrack',
];

/** The small questions that all behaviours ask of their chart. */
const BehaviorUtil = {
  turnToArray<T>(value: T | readonly T[] | null | undefined): readonly T[] {
    return Array.isArray(value) ? value : value === null || value === undefined ? [] : [value as T];
  },

  /** Nothing for an extension chart, which draws itself. */
  mainPlot(service: InteractionService): BasePlot | undefined {
    const plot = service.getPlot();
    return plot instanceof BasePlot ? plot : undefined;
  },

  /** In upper case. */
  selectionMode(service: InteractionService): string | undefined {
    return upperCased(service, 'interaction.selectability.mode');
  },

  selectionBehavior(service: InteractionService): string | undefined {
    return upperCased(service, 'interaction.selectability.behavior');
  },

  /** Whether a click on a data point may select it. */
  isPlotSelectable(service: InteractionService): boolean {
    const isOn = service.getProperties().get('interaction.selectability.plotStdSelection');
    return Boolean(isOn) && BehaviorUtil.selectionMode(service) !== 'NONE';
  },

  isRangeActive({ rangeSelection }: ClearRequest): boolean {
    return Boolean(rangeSelection) && rangeSelection !== 'clear';
  },

  /** The element, or its nearest ancestor below the root, that has the class. */
  tryToFindNode(
    className: string,
    element: Element | null | undefined,
    root: Element,
  ): Element | undefined {
    const found = element?.closest(`.${className}`);
    return found && found !== root && root.contains(found) ? found : undefined;
  },

  getLayerCoord(point: Point, box: Point): LayerPoint {
    return { left: point.x - box.x, top: point.y - box.y };
  },

  /** Where in the chart the content of the plot begins, which may be scrolled out of view. */
  getPlotOrigin(service: InteractionService): Point {
    const matrix = service.getOffsetMatrix(service.OffsetType.PLOT_NODE);
    const { x = 0, y = 0 } = BehaviorUtil.mainPlot(service)?.getOffset() ?? {};
    return { x: x + matrix.e, y: y + matrix.f };
  },

  /** The pointer's place in the content of the plot, as its hit test takes it. */
  getPlotPoint(pointer: { pointToChart?: Point }, service: InteractionService): LayerPoint {
    const nowhere = { x: Number.NaN, y: Number.NaN };
    const origin = BehaviorUtil.getPlotOrigin(service);
    return BehaviorUtil.getLayerCoord(pointer.pointToChart ?? nowhere, origin);
  },

  /** The classes on which a click does not empty the selection. */
  getDeselAllExTargets(): string[] {
    return [...OWN_CLICK];
  },

  /** The row by which a click on nothing ends a range of time and the selection, where that is allowed. */
  getDeselectEvent(
    id: string,
    chartIds: readonly string[],
    excludeTargets: readonly string[] = OWN_CLICK,
  ): BehaviorDefinition {
    return {
      id,
      triggerEvent: { name: 'click', supportedChartTypes: chartIds, excludeTargets },
      handler: (event: LogicalEvent<'click'>, service) =>
        TimeRange.clickOnNonSelection(event, service, chartIds),
    };
  },

  /** The time of a point as the axis has it; nothing without a time axis. */
  getTimeOf(point: ModelDataPoint | undefined, service: InteractionService): unknown {
    const field = TimeRange.fieldId(service);
    return field && point?.context()[field + DataUtils.DIMENSION_PARSED_VALUE_SUFFIX];
  },

  /** The nodes of all points at the time of this one; none without a time axis. */
  getDataPointsByTimeField(node: Element, service: InteractionService): Element[] {
    const timeOf = (other: Element) =>
      BehaviorUtil.getTimeOf(DataPointNodes.getDataPoint(other, service), service);
    const time = timeOf(node);

    return time === undefined
      ? []
      : service
          .getNodes(service.NodeType.DATA_POINT, false)
          .filter((other) => timeOf(other) === time);
  },

  /** The nodes on which a click or a hover acts: with "selectByTimeAxisGroup" all of its time. */
  getGroupOf(node: Element, service: InteractionService): Element[] {
    const isByTime = service.getProperties().get('interaction.selectByTimeAxisGroup');
    const group = isByTime ? BehaviorUtil.getDataPointsByTimeField(node, service) : [];
    return group.length > 0 ? group : [node];
  },

  /** A single point may stand for all of its time. */
  getHoveredNodes(targets: Targets, service: InteractionService): Element[] {
    const nodes = DataPointNodes.nodesOf(targets, service);
    return nodes.length === 1 ? BehaviorUtil.getGroupOf(nodes[0], service) : nodes;
  },
};

function upperCased(service: InteractionService, path: string): string | undefined {
  const value = service.getProperties().get(path);
  return typeof value === 'string' ? value.toUpperCase() : undefined;
}

export default BehaviorUtil;
