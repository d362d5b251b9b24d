import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import { Control } from '../ui/core/Control.ts';
import { ScrollEnablement } from '../ui/core/delegate/ScrollEnablement.ts';
import ScrollContainerRenderer from './ScrollContainerRenderer.ts';
import './library.ts';

/** Shows as much of its content as fits, and lets the user scroll to the rest. */
export class ScrollContainer extends Control {
  static {
    declareClass(this, 'kaw.m.ScrollContainer', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          height: { type: 'kaw.ui.core.CSSSize', defaultValue: 'auto' },
          horizontal: { type: 'boolean', defaultValue: true },
          vertical: { type: 'boolean', defaultValue: false },
          /** For content that has nothing to take the focus, so that keys can scroll it. */
          focusable: { type: 'boolean', defaultValue: false },
        },
        defaultAggregation: 'content',
        aggregations: {
          content: { type: 'kaw.ui.core.Control', multiple: true, singularName: 'content' },
        },
      },
      renderer: ScrollContainerRenderer,
    });
  }

  constructor(...args: Arguments<ScrollContainer>) {
    super(...args);
  }

  /** An owner may put its own here before the container renders. */
  declare _oScroller: ScrollEnablement;

  override init(): void {
    this._oScroller = new ScrollEnablement(this, this.getId('scroll'), {
      horizontal: true,
      vertical: false,
    });
  }

  override onBeforeRendering(): void {
    this._oScroller.setHorizontal(this.getHorizontal());
    this._oScroller.setVertical(this.getVertical());
  }

  override exit(): void {
    this._oScroller.destroy();
  }

  getScrollDelegate(): ScrollEnablement {
    return this._oScroller;
  }

  /** Goes there at once: the document has no frames in which to move. */
  scrollTo(x: number, y: number): this {
    this._oScroller.scrollTo(x, y);
    return this;
  }
}

export default ScrollContainer;
