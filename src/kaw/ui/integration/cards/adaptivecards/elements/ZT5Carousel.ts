import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import { PayloadCard } from '../PayloadCard.ts';

/** "Carousel". The package's own turns its pages without a viewer too, and when its card is gone. */
export class ZT5Carousel extends AdaptiveCards.Carousel {
  protected override internalRender(): HTMLElement | undefined {
    const root = this.getRootElement();
    return root instanceof PayloadCard && !root.isWatched ? undefined : super.internalRender();
  }

  override releaseDOMResources(): void {
    const element: Turning | undefined = this.carouselPageContainer;

    super.releaseDOMResources();
    element?.swiper?.destroy();
  }
}

export default ZT5Carousel;

/** What turns the pages of an element is to be had there. */
type Turning = HTMLElement & { swiper?: { destroy(): void } | null };
