/*
 * Draws the value with its scale, followed by the icon, and passes size and state on as style
 * classes. MonitoringContent relies on the opacity set here as the start of its fade.
 */
import renderTextPart from '../../../m/shared/renderTextPart.ts';
import writeTooltip from '../../../m/shared/writeTooltip.ts';
import cutValue from '../../../m/tile/cutValue.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { MonitoringContent } from './MonitoringContent.ts';

const CLASS = 'kawSuiteUiCommonsMC';

const MonitoringContentRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, content: MonitoringContent): void {
    const [size, state] = [content.getSize(), content.getState()];
    rm.openStart('div', content).class(size).class(CLASS);
    // Only content that reacts to a press gets the pointer.
    rm.class(content.hasListeners('press') ? 'kawSuiteUiCommonsPointer' : '');
    // Without animateTextChange no opacity is set, so the content is not left pale when no fade
    // follows.
    rm.style('opacity', content.getAnimateTextChange() ? '0.25' : '').attr('tabindex', 0);
    writeTooltip(rm, content);
    rm.openEnd();

    rm.openStart('div', content.getId('value')).class(`${CLASS}Value`).class(size).class(state);
    // If nothing is left of the value, "0" is shown in its place.
    rm.openEnd().text(cutValue(content.getValue() ?? '') || '0');
    renderTextPart(rm, content.getId('scale'), `${CLASS}Scale`, content.getScale() ?? '');
    rm.close('div');

    rm.openStart('div', content.getId('icon-container')).class(`${CLASS}Icon`).class(size);
    rm.class(state).openEnd().renderControl(content.getIcon()).close('div').close('div');
  },
};

export default MonitoringContentRenderer;
