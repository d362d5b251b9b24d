/*
 * Writes the container as a root with a scroll area followed by the two arrows. The ids given here
 * matter to the control: it measures the scroll area's padding to decide on the next arrow, and
 * uses the empty element at the end of the area for its Tab handling.
 */
import type { Control } from '../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../ui/core/rendering/RendererInterface.ts';
import type { HeaderContainer } from './HeaderContainer.ts';

const CLASS = 'kawSuiteHdrCntr';

const HeaderContainerRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, container: HeaderContainer): void {
    const view = container.getView();
    const tooltip = container.getTooltip_AsString();
    rm.openStart('div', container).class(CLASS).class(view);
    if (tooltip) {
      rm.attr('title', tooltip);
    }
    if (container.getShowDividers()) {
      rm.class('kawSuiteHrdrCntrDvdrs');
    }
    if (view === 'Vertical') {
      rm.style('height', '100%');
    }
    // The container is labelled by its items: their ids in order, each followed by a space as
    // separator.
    rm.attr(
      'aria-labelledby',
      container
        .getItems()
        .map((item) => `${item.getId()} `)
        .join(''),
    );
    rm.openEnd();

    rm.openStart('div', container.getId('scroll-area')).class(`${CLASS}Cntr`).class(view);
    rm.class(`${CLASS}BG${container.getBackgroundDesign()}`).openEnd();
    rm.renderControl(container.getAggregation('scrollContainer'));
    // An empty but focusable end marker. It must come after the scroll container, as the control
    // moves focus here to leave the strip and catches focus here when it comes back from behind.
    rm.openStart('div', container.getId('after')).attr('tabindex', '0').openEnd().close('div');
    rm.close('div');

    writeArrow(rm, container.getAggregation('buttonPrev'), 'Left', view);
    writeArrow(rm, container.getAggregation('buttonNext'), 'Right', view);
    rm.close('div');
  },
};

export default HeaderContainerRenderer;

function writeArrow(
  rm: RendererInterface,
  button: Control | null,
  side: string,
  view: string,
): void {
  // Without arrows, as on devices other than a desktop, no wrapper is written either.
  if (button) {
    // The Left or Right class is used in the vertical view too; the view class beside it tells the
    // two cases apart.
    rm.openStart('div')
      .class(`${CLASS}BtnCntr`)
      .class(CLASS + side)
      .class(view)
      .openEnd();
    rm.renderControl(button).close('div');
  }
}
