import longestDelay from '../../../../../base/util/longestDelay.ts';
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';

/**
 * "Carousel". The package's own turns its pages also when its card is gone, and asks for sixty animation
 * frames a second to do it; this one has a timer.
 */
export class ZT5Carousel extends AdaptiveCards.Carousel {
  private turning: ReturnType<typeof setTimeout> | undefined;

  protected override internalRender(): HTMLElement | undefined {
    const { timer } = this;
    const delay = timer && Math.min(timer, longestDelay);
    this.timer = undefined;
    const element = super.internalRender();
    this.timer = timer;

    if (delay && !this.isDesignMode()) {
      this.turnAfter(delay);
      // a page that the user has turned to stays as long as any other
      this.getPages()?.on('slideChange', () => this.turnAfter(delay));
    }
    return element;
  }

  override releaseDOMResources(): void {
    const pages = this.getPages();

    clearTimeout(this.turning);
    super.releaseDOMResources();
    pages?.destroy();
  }

  private turnAfter(delay: number): void {
    clearTimeout(this.turning);
    this.turning = setTimeout(() => {
      this.turnAfter(delay);
      if (!document.hidden && !this.carouselPageContainer.matches(':hover')) {
        this.turn();
      }
    }, delay);
  }

  private turn(): void {
    const pages = this.getPages();
    if (pages?.isEnd && !this.carouselLoop) {
      pages.slideTo(0);
    } else {
      pages?.slideNext();
    }
  }

  /** What turns the pages of an element is to be had there. */
  private getPages(): Pages | null | undefined {
    const element: (HTMLElement & { swiper?: Pages | null }) | undefined =
      this.carouselPageContainer;
    return element?.swiper;
  }
}

export default ZT5Carousel;

interface Pages {
  isEnd: boolean;
  slideNext(): void;
  slideTo(index: number): void;
  on(event: 'slideChange', listener: () => void): void;
  destroy(): void;
}
