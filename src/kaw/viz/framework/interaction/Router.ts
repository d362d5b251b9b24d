import type Behavior from './Behavior.ts';
import type { EventName, FiredEvent, InputData, LogicalEvent } from './events.ts';
import type InteractionService from './InteractionService.ts';
import inputEventTypes from './inputEventTypes.ts';
import pathOf from './pathOf.ts';
import type { Trigger } from './types.ts';

/** Names one trigger of an action. It is looked up at each event, since it may have left the behaviour. */
interface Route {
  id: string;
  index: number;
}

/** The routes of one event name: a customization's, those of the chart's type, those for every type. */
type Routes = Record<'leading' | 'own' | 'general', Route[]>;

/** An event on its way. */
interface Delivery {
  event: LogicalEvent;
  /** Of an input event: its target and those above it, as they were before any handler has drawn. */
  path?: readonly Element[];
  hasRunGeneral: boolean;
}

/**
 * Takes the events of one chart to the actions of its behaviour. The routes for the chart's own type
 * run in place of the general ones, and their handlers ask for those by firing the event again.
 * Input that none of them takes goes to the general ones. These run at most once for an event.
 * Leading routes hear the event before all of this.
 */
export class Router {
  private readonly _routes = new Map<EventName, Routes>();
  private readonly _behavior: Behavior;
  private readonly _service: InteractionService;
  private readonly _underWay: Delivery[] = [];

  constructor(behavior: Behavior, service: InteractionService) {
    const chartType = service._getChartType();

    this._behavior = behavior;
    this._service = service;
    for (const [id, action] of behavior.getAllActions()) {
      for (const [index, trigger] of action.getTriggers().entries()) {
        const types = trigger.supportedChartTypes;
        if (types === '*' || types?.includes(chartType)) {
          const kind = trigger.isLeading ? 'leading' : types === '*' ? 'general' : 'own';
          this._routesOf(trigger.name)[kind].push({ id, index });
        }
      }
    }
  }

  /** Handlers may fire events themselves; what they throw reaches the caller. */
  route({ useDefault, ...event }: FiredEvent): void {
    const routes = this._routes.get(event.name);
    if (!routes) {
      return;
    }

    const delivery = (useDefault && this._deliveryOf(event)) || this._newDelivery(event);
    this._underWay.push(delivery);
    try {
      if (!useDefault && routes.leading.length > 0 && !this._lead(routes.leading, delivery)) {
        return;
      }
      const isTaken = !useDefault && this._run(routes.own, delivery).length > 0;
      if (!isTaken && !delivery.hasRunGeneral) {
        delivery.hasRunGeneral = true;
        this._run(routes.general, delivery);
      }
    } finally {
      this._underWay.pop();
    }
  }

  private _routesOf(name: EventName): Routes {
    const routes = this._routes.get(name) ?? { leading: [], own: [], general: [] };
    this._routes.set(name, routes);
    return routes;
  }

  /** An event that a handler has aimed at another element is a new one. */
  private _deliveryOf({ name, data }: LogicalEvent): Delivery | undefined {
    const { target } = data as Partial<InputData>;

    return this._underWay.findLast(
      ({ event, path }) =>
        event.name === name && event.data === data && (!path || path[0] === target),
    );
  }

  private _newDelivery(event: LogicalEvent): Delivery {
    const { target, path } = event.data as Partial<InputData>;
    if (!inputEventTypes.isInput(event.name)) {
      return { event, hasRunGeneral: false };
    }
    // a handler may have aimed a press at another element
    const isOfTarget = path !== undefined && path[0] === target;
    return {
      event,
      path: isOfTarget ? path : pathOf(target, this._service._rootNode.node),
      hasRunGeneral: false,
    };
  }

  /** Answers whether the event goes on. They get a copy of its data, so what follows sees no trace. */
  private _lead(routes: readonly Route[], delivery: Delivery): boolean {
    const event = { ...delivery.event, data: { ...delivery.event.data } };
    return !this._run(routes, { ...delivery, event }).includes(false);
  }

  /** The answers of the routes that have run. */
  private _run(routes: readonly Route[], { event, path }: Delivery): unknown[] {
    const answers: unknown[] = [];

    for (const { id, index } of routes) {
      const action = this._behavior.getActionById(id);
      const trigger = action?.getTriggers()[index];

      if (action && trigger && (!path || activates(trigger, path, event.data as InputData))) {
        answers.push(action.run(event, this._service, id, trigger));
      }
    }
    return answers;
  }
}

/** Notes in the data which element the trigger has asked for. */
function activates(
  { targets, excludeTargets }: Trigger,
  path: readonly Element[],
  data: InputData,
): boolean {
  const innermost = (classes: readonly string[] | null) =>
    path.find(({ classList }) => classes?.some((name) => classList.contains(name)));

  if (innermost(excludeTargets)) {
    return false;
  }
  if (targets === '*') {
    return true;
  }
  const match = innermost(targets);
  if (match) {
    data.currentTarget = match;
  }
  return Boolean(match);
}

export default Router;
