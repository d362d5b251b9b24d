import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import type { LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { DataShape } from '../../../components/plots/combination/DataShapes.ts';
import type { NodeData } from '../../../components/plots/types.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import Paint, { type Look } from '../Paint.ts';
import type { Target } from '../selection/events.ts';
import LightLine from './LightLine.ts';

type HoverEvent = LogicalEvent<'hoverOnDataPoint' | 'unhoverOnDataPoint'>;

const SHAPES = 'path, rect';
/** What takes the border. */
const BORDERED: Record<DataShape, string> = { bar: 'rect', line: SHAPES };
const HOVER_WIDTH = 2;

/**
 * Paints the states of bars and of the markers on lines, where each data point has its node. A step
 * that takes an event has the general handlers mark the nodes first.
 */
const NormalMode = {
  selectOnBarOnNormalMode(event: LogicalEvent<'selectDataPoint'>, service: InteractionService) {
    const look = Paint.look(service, 'selected');

    for (const node of beginSelection(event, service)) {
      NormalMode.paint(service, node, 'bar', look);
    }
  },

  selectOnLineOnNormalMode(event: LogicalEvent<'selectDataPoint'>, service: InteractionService) {
    const look = Paint.look(service, 'selected');

    for (const node of beginSelection(event, service)) {
      DataPointNodes.highlight(node);
      LightLine.renderLightLine(service, node, true);
      NormalMode.paint(service, node, 'line', look);
    }
  },

  /** The keyboard has a mark of its own around a bar. */
  hoverEffectDuringNormalMode(event: HoverEvent, service: InteractionService): void {
    const look = Paint.look(service, 'hover');

    for (const node of beginHover(event, service)) {
      const shape = NormalMode.shapeOf(service, node);

      if (shape && (shape === 'line' || !event.data.byKeyboard)) {
        Paint.drawStroke(service, node, BORDERED[shape], look.stroke, HOVER_WIDTH);
      }
      if (shape) {
        Paint.drawFill(service, node, SHAPES, look);
      }
    }
  },

  unhoverEffectDuringNormalMode(event: HoverEvent, service: InteractionService): void {
    for (const node of beginHover(event, service)) {
      const [shape, state] = [NormalMode.shapeOf(service, node), Paint.restingState(service, node)];

      if (shape) {
        NormalMode.paint(service, node, shape, Paint.look(service, state));
      }
      if (state !== 'selected') {
        NormalMode.setMakerOpacity(node);
      }
    }
  },

  /** Gives the lines the colour of what is not selected, or their own again. */
  cleanLine({ data }: LogicalEvent<'clearPlot'>, service: InteractionService): void {
    const isGray = data.isGray || BehaviorUtil.isRangeActive(data);
    const { color } = Paint.look(service, isGray ? 'deselected' : 'normal');

    for (const line of service.getNodes(service.NodeType.LINE, false)) {
      Paint.set(line, { stroke: Paint.getColors(service, line, color).customizedColor });
    }
  },

  /** Border, colour and opacity. */
  paint(service: InteractionService, node: Element, shape: DataShape, look: Look): void {
    Paint.drawStroke(service, node, BORDERED[shape], look.stroke);
    Paint.drawFill(service, node, SHAPES, look);
  },

  /** Hides the marker of a line's point again, where the plot has drawn it hidden. */
  setMakerOpacity(node: Element): void {
    if (DataGraphics.getData<NodeData>(node)?.opacity === 0) {
      for (const shape of node.children) {
        Paint.set(shape, { 'fill-opacity': 0, 'stroke-opacity': 0 });
      }
    }
  },

  /** Nothing for what the data model does not know. */
  shapeOf(service: InteractionService, target: Target | number): DataShape | undefined {
    const point = DataPointNodes.getDataPoint(target, service);
    return point && (BehaviorUtil.mainPlot(service)?.getDataPointShape(point) ?? 'bar');
  },
};

function beginSelection(event: LogicalEvent<'selectDataPoint'>, service: InteractionService) {
  service._getDecorationLayer().clear();
  service.fireEvent(event, true);
  return DataPointNodes.nodesOf(event.data.targets, service);
}

function beginHover(event: HoverEvent, service: InteractionService): Element[] {
  const targets = BehaviorUtil.getHoveredNodes(event.data.targets, service);

  service.fireEvent({ ...event, data: { ...event.data, targets } }, true);
  return targets;
}

export default NormalMode;
