import Geometry from '../../../../ui/dom/Geometry.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type Scrollbar from './Scrollbar.ts';

/** The mouse on a scroll bar: it drags the thumb, and pages where it presses the track. */
export class ScrollbarPointer {
  isOverThumb = false;
  private readonly _bar: Scrollbar;
  /** While dragging: the pointer's place less the thumb's. */
  private _grip = 0;

  constructor(bar: Scrollbar) {
    this._bar = bar;
  }

  attach(track: Selection, thumb: Selection): void {
    thumb
      .on('mouseover', () => this._hover(true))
      .on('mouseout', () => this._hover(false))
      .on<MouseEvent>('mousedown', (event) => this._startDrag(event));
    track.on<MouseEvent>('mousedown', (event) => this._page(event, track));
  }

  readonly endDrag = (): void => {
    document.removeEventListener('mousemove', this._drag);
    document.removeEventListener('mouseup', this._release);
  };

  private readonly _release = (): void => {
    this.endDrag();
    this._bar._released();
  };

  private readonly _drag = (event: MouseEvent): void => {
    this._bar._scroll(this._along(event) - this._grip - this._bar._thumbPosition);
  };

  private _startDrag(event: MouseEvent): void {
    event.preventDefault();
    this._grip = this._along(event) - this._bar._thumbPosition;
    document.addEventListener('mousemove', this._drag);
    document.addEventListener('mouseup', this._release);
  }

  private _page(event: MouseEvent, track: Selection): void {
    const bar = this._bar;
    const pressed = this._along(event) - Geometry.boxOf(track.node)[bar._isVertical() ? 'y' : 'x'];
    bar._scroll(pressed < bar._thumbPosition ? -bar.getThumbSize() : bar.getThumbSize());
    bar._released();
  }

  private _hover(isOver: boolean): void {
    this.isOverThumb = isOver;
    this._bar._fillThumb();
  }

  private _along(event: MouseEvent): number {
    return this._bar._isVertical() ? event.clientY : event.clientX;
  }
}

export default ScrollbarPointer;
