import type { BaseContent } from '../cards/BaseContent.ts';

/**
 * Tells a paginator when its rows have a new height. Pages follow as the user scrolls, so without it
 * a first page that is too short to scroll would stay the only one.
 */
export class PageFiller {
  private readonly content: BaseContent;
  private readonly observer: ResizeObserver;
  private readonly delegate = { onAfterRendering: () => this.observe() };
  /** Of the last report. A page that brings no rows must not be asked for again and again. */
  private height = 0;

  /** The listener answers whether the height counts. */
  constructor(content: BaseContent, onNewHeight: () => boolean) {
    this.content = content;
    this.observer = new ResizeObserver(([{ contentRect }]) => {
      if (content.isReady() && contentRect.height !== this.height && onNewHeight()) {
        this.height = contentRect.height;
      }
    });
    content.addEventDelegate(this.delegate);
  }

  /** Other rows are on their way, which may well be as high. */
  forget(): void {
    this.height = 0;
  }

  destroy(): void {
    this.observer.disconnect();
    this.content.removeEventDelegate(this.delegate);
  }

  private observe(): void {
    const rows = this.content.getAggregation('_content')?.getDomRef();
    this.observer.disconnect();
    if (rows) {
      this.observer.observe(rows);
    }
  }
}

export default PageFiller;
