import Geometry from '../../../../ui/dom/Geometry.ts';
import type Selection from '../../../framework/common/svg/Selection.ts';
import type Runtime from '../../../framework/core/Runtime.ts';
import scaleOf from '../../../framework/interaction/scaleOf.ts';
import type { Point } from '../contracts.ts';
import type Scrollbar from './Scrollbar.ts';

/** The thumb that the mouse holds in a chart. New data brings another plot, whose bar goes on with it. */
interface Held {
  bar: string;
  /** The pointer's place less the thumb's. */
  grip: number;
  /** By how much CSS enlarged the chart at the press. */
  scale: Point;
}

const heldThumbs = new WeakMap<Runtime, Held>();

/** The mouse on a scroll bar: it drags the thumb, and pages where it presses the track. */
export class ScrollbarPointer {
  isOverThumb = false;
  private readonly _bar: Scrollbar;
  /** While dragging: the pointer's place less the thumb's. */
  private _grip = 0;
  /** By how much CSS enlarged the chart at the last press. */
  private _scale: Point = { x: 1, y: 1 };

  constructor(bar: Scrollbar) {
    this._bar = bar;
  }

  attach(track: Selection, thumb: Selection): void {
    thumb
      .on('mouseover', () => this._hover(true))
      .on('mouseout', () => this._hover(false))
      .on<MouseEvent>('mousedown', (event) => this._startDrag(event, thumb));
    track.on<MouseEvent>('mousedown', (event) => this._page(event, track));

    const held = heldThumbs.get(this._bar.runtime());
    if (held?.bar === this._key()) {
      this._follow(held);
    }
  }

  readonly endDrag = (): void => {
    document.removeEventListener('mousemove', this._drag);
    document.removeEventListener('mouseup', this.endDrag);
  };

  private readonly _drag = (event: MouseEvent): void => {
    this._bar._scroll(this._along(pointOf(event)) - this._grip - this._bar._thumbPosition);
    this._bar._keepPlace();
  };

  private _startDrag(event: MouseEvent, thumb: Selection): void {
    event.preventDefault();
    this._measureScale(thumb);
    const grip = this._along(pointOf(event)) - this._bar._thumbPosition;
    const held: Held = { bar: this._key(), grip, scale: this._scale };
    const runtime = this._bar.runtime();

    heldThumbs.set(runtime, held);
    // there may be no bar when the mouse lets go
    document.addEventListener('mouseup', () => heldThumbs.delete(runtime), { once: true });
    this._follow(held);
  }

  private _follow({ grip, scale }: Held): void {
    [this._grip, this._scale] = [grip, scale];
    document.addEventListener('mousemove', this._drag);
    document.addEventListener('mouseup', this.endDrag);
  }

  private _page(event: MouseEvent, track: Selection): void {
    const bar = this._bar;

    this._measureScale(track);
    const pressed = this._along(pointOf(event)) - this._along(Geometry.boxOf(track.node));
    bar._scroll(pressed < bar._thumbPosition ? -bar.getThumbSize() : bar.getThumbSize());
    bar._keepPlace();
  }

  private _hover(isOver: boolean): void {
    this.isOverThumb = isOver;
    this._bar._fillThumb();
  }

  private _key(): string {
    return `${this._bar.getName()} ${this._bar._position}`;
  }

  private _measureScale({ node }: Selection): void {
    this._scale = scaleOf(node.closest('svg') ?? node);
  }

  /** A place of the window along the bar, in the pixels in which that is drawn. */
  private _along(place: Point): number {
    const key = this._bar._isVertical() ? 'y' : 'x';
    return place[key] / this._scale[key];
  }
}

function pointOf({ clientX, clientY }: MouseEvent): Point {
  return { x: clientX, y: clientY };
}

export default ScrollbarPointer;
