/*
 * Turns a checked trigger into action definitions that a behaviour can hold, none, one or two of
 * them. When one fires, its handler fetches the render info anew, finds the record of what was hit
 * through `CustomInteractionTargetsUtils`, packs it into a payload and calls `handle` with the
 * trigger's id. Points that have no element of their own are found by their place in the plot
 * instead, which is what the second action is for. The service that comes with each event tells
 * whether the chart is in that mode.
 */
import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import type { EventName, LogicalEvent, PinchData } from '../interaction/events.ts';
import type InteractionService from '../interaction/InteractionService.ts';
import type { FunctionDefinition } from '../interaction/types.ts';
import type {
  BaseCustomInteraction,
  HandlerPayload,
  TargetRecord,
} from './BaseCustomInteraction.ts';
import type { CustomizationContext } from './BaseCustomization.ts';
import CustomInteractionTargetsUtils from './CustomInteractionTargetsUtils.ts';
import Targets from './constants/CustomInteractionTargets.ts';
import type { RenderInfo } from './VizRenderInfo.ts';

/** A trigger that names only what the engine knows. */
export interface CheckedTrigger {
  id?: string;
  event: EventName;
  targets: '*' | string[];
  excludeTargets: string[];
  preventDefault?: boolean;
}

type Input = Partial<PinchData>;

/** Among very many points it draws none as an element that could be hit. */
const NODELESS_CHART = 'info/timeseries_line';

const { getRenderInfo, dataPointAt } = CustomInteractionTargetsUtils;

/** Makes the actions by which the triggers of a custom interaction reach its `handle`. */
const CustomInteractionGenerator = {
  /** They run before the chart's own actions, which then run once, however many triggers have fired. */
  generate(
    trigger: CheckedTrigger,
    interaction: BaseCustomInteraction,
    context: CustomizationContext,
  ): FunctionDefinition[] {
    const { id, event: name, targets, excludeTargets } = trigger;
    // A trigger without an id gets no action here; what it prevents is taken from the behaviour by
    // `CustomInteractionUtils`.
    if (!id || typeof interaction.handle !== 'function') {
      return [];
    }
    const mayLackNodes = context.getVizInstanceInfo().type() === NODELESS_CHART;
    // The string "*" does not count as naming the points, so a trigger for all targets gets the
    // first action only.
    const namesPoints = (list: '*' | string[]) => mayLackNodes && list.includes(Targets.DATAPOINT);
    const tell = (event: LogicalEvent, hit: TargetRecord | undefined, info: RenderInfo) =>
      interaction.handle(id, payloadOf(event, hit), context.getVizModelInfo(), info);

    const onElements: FunctionDefinition = {
      id,
      triggerEvent: { name, targets, excludeTargets, isLeading: true },
      handler(event, service) {
        const info = context.getVizRenderInfo();
        const goesOn = !isExclusiveControlClick(event, service);

        // An excluded point without an element cannot be filtered out by its class, so its place
        // is checked here. The answer true leaves the event to the chart, and `handle` is not
        // called.
        if (namesPoints(excludeTargets) && nodelessPoint(event, service, info)) {
          return true;
        }
        tell(event, hitOf(event.data as Input, targets, info), info);
        return goesOn;
      },
    };
    // Listens on the plot, since that is what the user hits where a point has no element. Points
    // that do have one are excluded, as the first action hears them.
    const onNodelessPoints: FunctionDefinition = {
      id: `${id}_internal_`,
      triggerEvent: {
        name,
        targets: Targets.PLOT,
        excludeTargets: Targets.DATAPOINT,
        isLeading: true,
      },
      handler(event, service) {
        const info = context.getVizRenderInfo();
        const point = nodelessPoint(event, service, info);

        // A hit on the plot beside all points is not told.
        if (point) {
          tell(event, point, info);
        }
      },
    };

    return namesPoints(targets) ? [onElements, onNodelessPoints] : [onElements];
  },
};

/** Such a click is left to the custom interaction alone. */
function isExclusiveControlClick(
  { name, data }: LogicalEvent,
  service: InteractionService,
): boolean {
  return (
    name === 'click' &&
    !!(data as Input).ctrlKey &&
    String(service.getProperties().get('interaction.selectability.mode')).toUpperCase() ===
      'EXCLUSIVE'
  );
}

function nodelessPoint({ data }: LogicalEvent, service: InteractionService, info: RenderInfo) {
  // Asked at each event, because only the chart's type is settled when the actions are made.
  return service.isBigDataMode() ? dataPointAt((data as Input).pointToChart, info) : undefined;
}

/** Of several classes that the element carries, the first in the trigger's list counts. */
function hitOf(data: Input, targets: '*' | string[], info: RenderInfo): TargetRecord | undefined {
  // If the element has none of the listed classes, the hit stays undefined and `handle` is still
  // called.
  const element = data.currentTarget ?? data.target;
  const target =
    targets === '*' ? targets : targets.find((one) => element?.classList.contains(one));

  return getRenderInfo(target, element, info);
}

function payloadOf(event: LogicalEvent, hit: TargetRecord | undefined): HandlerPayload {
  const { pointToChart, ctrlKey, wheelDelta, scale, originalEvent } = event.data as Input;
  const payload = {
    name: event.name,
    preventBrowserDefault: () => originalEvent?.preventDefault(),
  };

  // A scroll hits no element, so the plot's offset takes the place of the record.
  if (event.name === 'plotScroll') {
    const { x, y } = (event as LogicalEvent<'plotScroll'>).data;
    return { ...payload, data: { targets: { x, y } } };
  }
  // A copy, so that a handler that changes the point leaves the event's own data as it was.
  const point = pointToChart && { ...pointToChart };
  // With empty event data the payload has no `data` at all, so a handler must allow for that.
  return isEmptyObject(event.data)
    ? payload
    : { ...payload, data: { point, targets: hit, ctrlKey, wheelDelta, scale } };
}

export default CustomInteractionGenerator;
