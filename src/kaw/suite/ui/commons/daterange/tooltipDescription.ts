/** The tooltip of a control as a hidden text, which assistive technology reads with what it describes. */
import type { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';

interface Described extends Control {
  getAriaDescribedBy(): string[];
}

const tooltipDescription = {
  write(rm: RendererInterface, control: Described): void {
    const tooltip = control.getTooltip_AsString();
    if (tooltip) {
      rm.openStart('span', control.getId('Descr'));
      rm.style('visibility', 'hidden').style('display', 'none').openEnd();
      rm.text(tooltip).close('span');
    }
  },

  /** That of the tooltip goes first. Without one there is nothing to add to what the control says anyway. */
  idsOf(control: Described): string | undefined {
    return control.getTooltip_AsString()
      ? [control.getId('Descr'), ...control.getAriaDescribedBy()].join(' ')
      : undefined;
  },
};

export default tooltipDescription;
