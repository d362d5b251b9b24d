/*
 * Adds label shadows to radar charts on top of what the axis rows for all charts do. Each row
 * first passes its event on, then draws, presses or releases the shadow if the labels may select.
 * Hover and down clear the earlier hover effect before they draw; up does not.
 */
import Constants from '../../../framework/common/util/Constants.ts';
import type { LogicalEvent } from '../../../framework/interaction/events.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorDefinition, BehaviorTable } from '../../../framework/interaction/types.ts';
import AxisLabels from './axis/AxisLabels.ts';
import LabelShadows from './axis/LabelShadows.ts';

type Name = 'hover' | 'down' | 'up';

const POLAR_AXIS = 'plotArea.polarAxis';

/** The shadows of the names around a radar. */
const AxisBehaviorConfigForRadar: BehaviorTable = [
  row('hover', (label, service, byKeyboard) => {
    // Fired before the new shadow is drawn, because the other way round the cleaning could take
    // away the shadow just made.
    service.fireEvent('cleanAxisHoverEffect');
    LabelShadows.hover(label, POLAR_AXIS, service, byKeyboard);
  }),
  row('down', (label, service) => {
    service.fireEvent('cleanAxisHoverEffect');
    LabelShadows.press(label, POLAR_AXIS, service);
  }),
  row('up', (label, service) => LabelShadows.release(label, POLAR_AXIS, service)),
];

/** The rows for all charts run first: they highlight the name's data points. */
function row(
  name: Name,
  react: (label: Element, service: InteractionService, byKeyboard?: boolean) => void,
): BehaviorDefinition {
  return {
    id: `${name}_on_axis_label_radar`,
    triggerEvent: {
      name,
      targets: Constants.CSS.CLASS.AXIS.ITEM,
      supportedChartTypes: ['info/radar', 'info/trellis_radar'],
    },
    handler(event: LogicalEvent<Name>, service: InteractionService) {
      const { currentTarget, byKeyboard } = event.data;

      // Passed on before the check below, so the general rows get the event even where labels may
      // not select and no shadow is drawn.
      service.fireEvent(event, true);
      if (AxisLabels.maySelect(service)) {
        react(currentTarget!, service, byKeyboard);
      }
    },
  };
}

export default AxisBehaviorConfigForRadar;
