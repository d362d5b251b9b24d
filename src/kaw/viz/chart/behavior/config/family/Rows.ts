import type { EventName, LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition } from '../../../../framework/interaction/types.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import BigDataClick from '../dataPoint/BigDataClick.ts';
import BigDataHover from '../dataPoint/BigDataHover.ts';
import BigDataSelection from '../dataPoint/BigDataSelection.ts';
import chartIds, { type Family } from './chartIds.ts';
import type { StateHandlers, Step } from './States.ts';

const PLOT = 'v-m-plot';

const STATE_EVENTS = [
  'selectDataPoint',
  'deselectDataPoint',
  'hoverOnDataPoint',
  'unhoverOnDataPoint',
  'clearPlot',
] as const;

/** The kinds of rows from which the table of a chart family is made. */
const Rows = {
  /** One for each event that changes the state of data points. */
  ofStates(family: Family, handlers: StateHandlers): BehaviorDefinition[] {
    return STATE_EVENTS.map((name) => ({
      id: `${name}_${family}`,
      triggerEvent: { name, supportedChartTypes: chartIds.of(family) },
      handler: handlers[name],
    }));
  },

  /**
   * Of a family whose points over time may be too many to have nodes; the handlers are for those that
   * have. A pointer on no node that selects may be on such a point, or on the band of a range.
   */
  ofBarsAndLines(family: Family, handlers: StateHandlers): BehaviorDefinition[] {
    return [
      ...Rows.ofStates(family, {
        selectDataPoint: either(handlers.selectDataPoint, BigDataSelection.selectDuringBigData),
        deselectDataPoint: either(handlers.deselectDataPoint),
        hoverOnDataPoint: either(handlers.hoverOnDataPoint, BigDataHover.highlight),
        unhoverOnDataPoint: either(handlers.unhoverOnDataPoint, BigDataHover.unhighlight),
        clearPlot: handlers.clearPlot,
      }),
      {
        id: `click_on_non_selection_${family}`,
        triggerEvent: {
          name: 'click',
          supportedChartTypes: chartIds.overTime(family),
          excludeTargets: BehaviorUtil.getDeselAllExTargets(),
        },
        handler: BigDataClick.clickDuringBigData,
      },
      {
        id: `hover_on_plot_${family}`,
        triggerEvent: { name: 'hover', supportedChartTypes: chartIds.overTime(family) },
        handler: hoverOnPlot,
      },
    ];
  },
};

export default Rows;

function either<Name extends EventName>(withNodes: Step<Name>, without?: Step<Name>): Step<Name> {
  return (event, service) => (service.isBigDataMode() ? without : withNodes)?.(event, service);
}

function hoverOnPlot(event: LogicalEvent<'hover'>, service: InteractionService): void {
  service.fireEvent(event, true);
  if (!service.isBigDataMode()) {
    return;
  }
  if (BehaviorUtil.tryToFindNode(PLOT, event.data.target, service._rootNode.node)) {
    BigDataHover.hoverDuringBigData(event, service);
  } else {
    BigDataHover.clear(service);
  }
}
