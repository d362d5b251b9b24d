/** Panels that slide open and closed, as the style sheet says. What is closed takes no focus. */
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';

const CLASS = 'kawSuiteUiCommonsNoteTakerPanel';

const slidingPanel = {
  /** Adds to the element that is being started. */
  write(rm: RendererInterface, isOpen: boolean): RendererInterface {
    return rm.class(CLASS).class(isOpen ? `${CLASS}Open` : '');
  },

  slide(element: Element | null, isOpen: boolean): void {
    element?.classList.toggle(`${CLASS}Open`, isOpen);
  },
};

export default slidingPanel;
