import type { EventName, LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import DataPointNodes from '../DataPointNodes.ts';
import Paint, { type Look, type PointState } from '../Paint.ts';
import type { ClearRequest } from '../selection/events.ts';

export type Step<Name extends EventName> = (
  event: LogicalEvent<Name>,
  service: InteractionService,
) => void;

export interface StateHandlers {
  selectDataPoint: Step<'selectDataPoint'>;
  deselectDataPoint: Step<'deselectDataPoint'>;
  hoverOnDataPoint: Step<'hoverOnDataPoint'>;
  unhoverOnDataPoint: Step<'unhoverOnDataPoint'>;
  clearPlot: Step<'clearPlot'>;
}

/** How a point is to look. One record serves all points of an event: a painter leaves it as it is. */
export interface Coat {
  state: PointState;
  look: Look;
  /** Of a border whose look gives none. */
  strokeWidth: number;
  /** The point has the focus. */
  byKeyboard?: boolean;
}

export type Painter = (service: InteractionService, node: Element, coat: Coat) => void;

/** Which state each event gives its data points. A chart family only says how a state is painted. */
const States = {
  /** Each lets the general handler mark the nodes, and paints them then. */
  paintedBy(paint: Painter): StateHandlers {
    const paintAll = (service: InteractionService, nodes: Element[], coat: Coat) => {
      for (const node of nodes) {
        paint(service, node, coat);
      }
    };

    return {
      selectDataPoint(event, service) {
        paintAll(service, handOn(event, service), coatOf(service, 'selected'));
      },

      deselectDataPoint(event, service) {
        const state = event.data.isAnyOtherSelected ? 'deselected' : 'normal';
        paintAll(service, handOn(event, service), coatOf(service, state));
      },

      hoverOnDataPoint(event, service) {
        const coat = { ...coatOf(service, 'hover'), byKeyboard: Boolean(event.data.byKeyboard) };
        paintAll(service, handOn(withTimeGroup(event, service), service), coat);
      },

      unhoverOnDataPoint(event, service) {
        const coats: Partial<Record<PointState, Coat>> = {};

        for (const node of handOn(withTimeGroup(event, service), service)) {
          const state = Paint.restingState(service, node);
          paint(service, node, (coats[state] ??= coatOf(service, state)));
        }
      },

      clearPlot(event, service) {
        service.fireEvent(event, true);
        const nodes = service.getNodes(service.NodeType.DATA_POINT, false);
        paintAll(service, nodes, States.afterClearing(service, event.data));
      },
    };
  },

  /** While a range of time is picked, the points outside it take the dimmed colours but do not fade. */
  afterClearing(service: InteractionService, request: ClearRequest): Coat {
    if (BehaviorUtil.isRangeActive(request)) {
      const coat = coatOf(service, 'deselected');
      return { ...coat, look: { ...coat.look, opacity: 1 } };
    }
    return coatOf(service, request.isGray ? 'deselected' : 'normal');
  },
};

export default States;

type PointsEvent = LogicalEvent<Exclude<keyof StateHandlers, 'clearPlot'>>;
type HoverEvent = LogicalEvent<'hoverOnDataPoint' | 'unhoverOnDataPoint'>;

function coatOf(service: InteractionService, state: PointState): Coat {
  return { state, look: Paint.look(service, state), strokeWidth: state === 'hover' ? 2 : 1 };
}

/** To the general handler. Answers the nodes that the event is about. */
function handOn(event: PointsEvent, service: InteractionService): Element[] {
  service.fireEvent(event, true);
  return DataPointNodes.nodesOf(event.data.targets, service);
}

function withTimeGroup(event: HoverEvent, service: InteractionService): HoverEvent {
  const targets = BehaviorUtil.getHoveredNodes(event.data.targets, service);
  return { ...event, data: { ...event.data, targets } };
}
