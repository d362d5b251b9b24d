/*
 * Writes the root with the fixed control first and then two nested containers around the flexible
 * children. The style classes are put on the fixed control before it is rendered, so that its own
 * output already has them.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { SimpleFixFlex } from './SimpleFixFlex.ts';

const SimpleFixFlexRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, control: SimpleFixFlex): void {
    const fixed = control.getFixContent();
    // Toggled and not just added, so that the class goes away when fitParent is turned off between
    // two renderings.
    fixed?.toggleStyleClass('kawUiSimpleFixFlexFixedWrap', control.getFitParent());
    fixed?.addStyleClass('kawUiSimpleFixFlexFixed');

    rm.openStart('div', control).class('kawUiSimpleFixFlex').openEnd().renderControl(fixed);
    this.renderFlexContentContainer(rm, control);
    rm.close('div');
  },

  renderFlexContentContainer(rm: RendererInterface, control: SimpleFixFlex): void {
    rm.openStart('div', control.getId('flexContentContainer'));
    rm.class('kawUiSimpleFixFlexFlexContentContainer').openEnd();
    rm.openStart('div').class('kawUiSimpleFixFlexFlexContent').openEnd();
    for (const child of control.getFlexContent()) {
      rm.renderControl(child);
    }
    rm.close('div').close('div');
  },
};

export default SimpleFixFlexRenderer;
