/*
 * Writes the arrow back, the row with each control in a list item, and the arrow onwards, all
 * inside the carousel's element.
 */
import type { RendererInterface } from '../core/rendering/RendererInterface.ts';
import type { Carousel } from './Carousel.ts';

const CarouselRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, carousel: Carousel): void {
    rm.openStart('div', carousel).class('kawUiCarousel').openEnd();
    rm.renderControl(carousel.getAggregation('_previous'));
    // The carousel finds the row by this id to scroll and measure it.
    rm.openStart('div', carousel.getId('row')).class('kawUiCarouselRow');
    rm.attr('role', 'list').openEnd();
    for (const control of carousel.getContent()) {
      rm.openStart('div').class('kawUiCarouselItem').attr('role', 'listitem').openEnd();
      rm.renderControl(control).close('div');
    }
    rm.close('div').renderControl(carousel.getAggregation('_next')).close('div');
  },
};

export default CarouselRenderer;
