import type { Control } from '../../ui/core/Control.ts';
import type { RendererInterface } from '../../ui/core/rendering/RendererInterface.ts';
import type { TimePickerInternals } from '../TimePickerInternals.ts';

/** The controls of the parts with colons between them, the halves of the day, and the button for now. */
function renderPartsRow(
  rm: RendererInterface,
  panel: TimePickerInternals,
  controls: Control[],
): void {
  controls.forEach((control, index) => {
    if (index > 0) {
      rm.openStart('span').attr('aria-hidden', true).openEnd().text(':').close('span');
    }
    rm.renderControl(control);
  });
  const dayHalves = panel._getFormatButton();
  if (dayHalves) {
    rm.openStart('span').openEnd().text(' ').close('span').renderControl(dayHalves);
  }
  rm.renderControl(panel.getAggregation('_nowButton'));
}

export default renderPartsRow;
