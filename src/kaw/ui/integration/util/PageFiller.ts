import type { BaseContent } from '../cards/BaseContent.ts';

/**
 * Tells a paginator when the user scrolls, and when its rows or their view have a new height: else a page that is
 * too short to scroll would stay the last one, the first or any on a phone that is turned.
 */
export class PageFiller {
  private readonly content: BaseContent;
  private readonly onChange: () => boolean;
  private readonly observer: ResizeObserver;
  private readonly delegate = { onAfterRendering: () => this.observe() };
  /** Those of the last report. A page that brings no rows must not be asked for again and again. */
  private heights = '';
  /** Where it listens. The card may have ended before it does. */
  private view: HTMLElement | null | undefined;

  /** The listener answers whether the heights count. */
  constructor(content: BaseContent, onChange: () => boolean) {
    this.content = content;
    this.onChange = onChange;
    this.observer = new ResizeObserver(() => {
      const heights = this.getParts().map((part) => part.clientHeight);
      if (content.isReady() && String(heights) !== this.heights && onChange()) {
        this.heights = String(heights);
      }
    });
    content.addEventDelegate(this.delegate);
  }

  /** Other rows are on their way, which may well be as high. */
  forget(): void {
    this.heights = '';
  }

  destroy(): void {
    this.observer.disconnect();
    this.view?.removeEventListener('scroll', this.onChange);
    this.content.removeEventDelegate(this.delegate);
  }

  private observe(): void {
    this.observer.disconnect();
    for (const part of this.getParts()) {
      this.observer.observe(part);
    }
    this.view = this.getView();
    this.view?.addEventListener('scroll', this.onChange);
  }

  /** What scrolls. */
  getView(): HTMLElement | null | undefined {
    return this.content.getCardInstance()?.getDomRef('contentSection');
  }

  private getParts(): Element[] {
    return [this.content.getAggregation('_content')?.getDomRef(), this.getView()].filter(
      (part) => !!part,
    );
  }
}

export default PageFiller;
