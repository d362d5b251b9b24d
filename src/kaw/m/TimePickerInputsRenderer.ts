/*
 * Draws the inputs of a time panel as one left-to-right row with an application role and a
 * translated role description, and leaves the parts themselves to the shared row helper.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import getText from './shared/getText.ts';
import type { TimePickerInputs } from './TimePickerInputs.ts';
import renderPartsRow from './timePicker/renderPartsRow.ts';

const TimePickerInputsRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, panel: TimePickerInputs): void {
    const inputs = panel._getInputs();
    // Without inputs nothing is written, not even the root element.
    if (inputs.length) {
      rm.openStart('div', panel).class('kawMTPInputsContainer').attr('role', 'application');
      rm.attr('aria-roledescription', getText('TIMEPICKER_INPUTS_ROLE_DESCRIPTION'));
      // a time is read from the left in every script
      rm.attr('dir', 'ltr').openEnd();
      renderPartsRow(rm, panel, inputs);
      rm.close('div');
    }
  },
};

export default TimePickerInputsRenderer;
