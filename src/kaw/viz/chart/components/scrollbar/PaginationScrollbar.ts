import type Runtime from '../../../framework/core/Runtime.ts';
import Scrollbar, { type ScrollbarOptions } from './Scrollbar.ts';

/** The scroll bar over all pages of paged data. It tells the chart's listeners where its thumb is. */
export class PaginationScrollbar extends Scrollbar {
  /** The thumb's place, from 0 to 1. */
  _thumbRatio = 0;

  constructor(runtime: Runtime, options?: ScrollbarOptions) {
    super(runtime, { ...options, name: 'plotArea.scrollbar' });
  }

  override _scroll(delta: number, force?: boolean, silent?: boolean): void {
    super._scroll(delta, force, silent);
    this._thumbRatio = this._thumbPosition / this._maxThumbPosition || 0;
    this._runtime.eventDispatcher().fire('scroll', { position: this._thumbRatio });
  }
}

export default PaginationScrollbar;
