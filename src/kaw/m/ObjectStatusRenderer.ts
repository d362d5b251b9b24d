/*
 * Writes the status as a div with title, value and state text, or as a hidden div when there is
 * nothing to show. The value is either the icon with the text or the indicator for a missing
 * value, never both. Roles and focus are added only for a status that can be pressed.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { ObjectStatus } from './ObjectStatus.ts';
import getText from './shared/getText.ts';
import nameBesideLabels from './shared/nameBesideLabels.ts';
import renderEmptyIndicator from './shared/renderEmptyIndicator.ts';
import renderTextPart from './shared/renderTextPart.ts';
import writeDirection from './shared/writeDirection.ts';
import writeTooltip from './shared/writeTooltip.ts';

const ObjectStatusRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, status: ObjectStatus): void {
    rm.openStart('div', status);
    if (status._isEmpty()) {
      // The element is still written, with its id, so the control keeps its place in the page
      // until it has something to show.
      rm.style('display', 'none').openEnd().close('div');
      return;
    }

    rm.class('kawMObjStatus').class(`kawMObjStatus${status.getState()}`);
    writeDirection(rm, status.getTextDirection());
    writeTooltip(rm, status);
    const labelledby = nameBesideLabels(status);
    if (status._isActive()) {
      rm.class('kawMObjStatusActive').attr('tabindex', 0);
      rm.accessibilityState(status, {
        role: 'button',
        roledescription: getText('OBJECT_STATUS_ACTIVE'),
        labelledby,
      });
    } else {
      rm.accessibilityState(status, { labelledby });
    }
    rm.openEnd();

    renderTextPart(
      rm,
      status.getId('title'),
      'kawMObjStatusTitle',
      status.getTitle() && `${status.getTitle()}:`,
    );
    if (status._shouldRenderEmptyIndicator()) {
      renderEmptyIndicator(rm, status);
    } else {
      renderValue(rm, status);
    }
    renderTextPart(rm, status.getId('state'), 'kawUiPseudoInvisibleText', status._getStateText());
    rm.close('div');
  },
};

function renderValue(rm: RendererInterface, status: ObjectStatus): void {
  // The image control is asked for only when there is an icon, so a status without one never
  // creates it here.
  if (status.getIcon()) {
    rm.openStart('span', status.getId('statusIcon')).class('kawMObjStatusIcon').openEnd();
    rm.renderControl(status._getImageControl()).close('span');
  }
  renderTextPart(rm, status.getId('text'), 'kawMObjStatusText', status.getText());
}

export default ObjectStatusRenderer;
