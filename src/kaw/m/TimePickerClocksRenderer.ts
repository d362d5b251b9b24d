/*
 * Renders the buttons in a row above the clocks, or an empty container while there are no parts.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import getText from './shared/getText.ts';
import type { TimePickerClocks } from './TimePickerClocks.ts';
import renderPartsRow from './timePicker/renderPartsRow.ts';

const TimePickerClocksRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, panel: TimePickerClocks): void {
    const clocks = panel._getClocks();
    rm.openStart('div', panel).class('kawMTPClocksContainer').openEnd();
    if (clocks.length) {
      // Hours stay to the left of minutes in right-to-left languages too.
      rm.openStart('div').class('kawMTPCButtons').attr('dir', 'ltr').openEnd();
      renderPartsRow(rm, panel, panel._getButtons());
      rm.close('div');

      // The faces hide themselves from screen readers, so this one label stands for them all.
      rm.openStart('div').class('kawMTPCClocks').attr('role', 'img');
      rm.attr('aria-label', getText('TIMEPICKER_CLOCK_DIAL_LABEL')).openEnd();
      // Inactive faces are rendered as well; their classes tell them from the active one.
      for (const clock of clocks) {
        rm.renderControl(clock);
      }
      rm.close('div');
    }
    rm.close('div');
  },
};

export default TimePickerClocksRenderer;
