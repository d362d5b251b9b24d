/*
 * Declares a control that refers to its tooltips by association, so it keeps their ids and not the
 * controls. When it is rendered, its renderer asks for the ids to be resolved and writes the
 * controls found.
 */
import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import SliderTooltipContainerRenderer from './SliderTooltipContainerRenderer.ts';

/** Shows the tooltips of a slider side by side, without owning them. */
export class SliderTooltipContainer extends Control {
  static {
    declareClass(this, 'kaw.m.SliderTooltipContainer', {
      metadata: {
        library: 'kaw.m',
        properties: {
          enabled: { type: 'boolean', defaultValue: true },
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: '' },
        },
        associations: {
          associatedTooltips: {
            type: 'kaw.m.SliderTooltipBase',
            multiple: true,
            singularName: 'associatedTooltip',
          },
        },
      },
      renderer: SliderTooltipContainerRenderer,
    });
  }

  constructor(...args: Arguments<SliderTooltipContainer>) {
    super(...args);
  }

  /**
   * An id under which no element is found gives an empty array, which flatMap drops. The result
   * keeps the order of the association, has no gaps, and may be shorter than it.
   */
  getAssociatedTooltipsAsControls(): Control[] {
    return this.getAssociatedTooltips().flatMap((id) => Element.getElementById<Control>(id) ?? []);
  }
}
export default SliderTooltipContainer;
