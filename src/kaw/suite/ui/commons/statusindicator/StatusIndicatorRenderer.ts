/*
 * Writes the HTML of a status indicator: an outer div with the role, value and size, and in it an
 * svg holding the control of each group, followed by the label if it is shown. It keeps no state
 * of its own and reads what it needs from the indicator's getters.
 */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import type { StatusIndicator } from './StatusIndicator.ts';

const CLASS = 'kawSuiteUiCommonsStatusIndicator';

const StatusIndicatorRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, indicator: StatusIndicator): void {
    const value = indicator.getValue();
    const position = indicator.getLabelPosition();
    rm.openStart('div', indicator).class(CLASS).class(`${CLASS}${indicator.getSize()}`);
    rm.class(`${CLASS}Label${position}`).attr('tabindex', '0');
    rm.accessibilityState(indicator, {
      role: 'progressbar',
      valuemin: 0,
      valuemax: 100,
      valuenow: value,
      valuetext: indicator._createValueTextMessage(value),
    });
    rm.style('width', indicator.getWidth()).style('height', indicator.getHeight()).openEnd();

    rm.openStart('svg', indicator.getId('svg')).class(`${CLASS}Shapes`);
    // Left out when there is none, and written before openEnd, while the start tag still takes
    // attributes.
    if (indicator.getViewBox()) {
      rm.attr('viewBox', indicator.getViewBox());
    }
    rm.attr('preserveAspectRatio', 'xMidYMid meet').openEnd();
    for (const group of indicator.getGroups()) {
      rm.renderControl(group);
    }
    rm.close('svg');
    if (indicator.getShowLabel()) {
      rm.renderControl(indicator.getLabel());
    }
    rm.close('div');
  },
};

export default StatusIndicatorRenderer;
