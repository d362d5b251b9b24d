/*
 * Turns mouse, wheel and key events into calls of the bar's `scrollTo`, and keeps no scroll
 * position of its own. `attach` has to come first, as it binds the listeners and remembers the
 * content elements that `detach` later clears. A drag lives between mousedown on the thumb and
 * mouseup anywhere in the window, with the last pointer place as its only state. Wheel and keys
 * pass a move type, from which the bar works out the step, while drags and clicks pass pixels.
 */
import Geometry from '../../../ui/dom/Geometry.ts';
import type NodeSelection from '../svg/NodeSelection.ts';
import type ScrollBar from './ScrollBar.ts';

/**
 * Suffix of the event names; `detach` must use the same one to take off what `attach` has bound.
 */
const NAME = 'scrollbar';
const KEYS = new Map([
  ['ArrowUp', { moveType: 'uparrow', vertical: true }],
  ['ArrowDown', { moveType: 'downarrow', vertical: true }],
  ['ArrowLeft', { moveType: 'leftarrow', vertical: false }],
  ['ArrowRight', { moveType: 'rightarrow', vertical: false }],
]);

/** Mouse, wheel and keys on a scroll bar and on the content beside it. */
export class ScrollBarInput {
  /** The pointer's place along the bar, while it drags the thumb. */
  private _startPos: number | undefined;
  private readonly _bar: ScrollBar;
  private _content: readonly NodeSelection[] = [];

  constructor(bar: ScrollBar) {
    this._bar = bar;
  }

  attach(slot: NodeSelection, thumb: NodeSelection, content: readonly NodeSelection[]): void {
    // Reads the style when the event comes, so a colour set later through `setProperties` counts
    // too.
    const fillThumb = (name: 'fill' | 'hoverFill') =>
      thumb.select('rect').attr('fill', this._bar.getProperties().style[name]);

    slot.on<MouseEvent>(`click.${NAME}`, (event) => this._page(event, thumb));
    thumb
      .on(`mouseover.${NAME}`, () => fillThumb('hoverFill'))
      .on(`mouseout.${NAME}`, () => fillThumb('fill'))
      .on<MouseEvent>(`mousedown.${NAME}`, (event) => this._startDrag(event));

    this._content = content;
    for (const one of content) {
      one
        .attr('tabindex', 0)
        .on<WheelEvent>(`wheel.${NAME}`, (event) => this._turn(event))
        .on<KeyboardEvent>(`keydown.${NAME}`, (event) => this._press(event));
    }
  }

  detach(): void {
    this.endDrag();
    for (const one of this._content) {
      one.attr('tabindex', null).on(`wheel.${NAME}`, null).on(`keydown.${NAME}`, null);
    }
    this._content = [];
  }

  /**
   * `_drag` and `_release` are fields, not methods, because removing a window listener needs the
   * very function that was added.
   */
  readonly endDrag = (): void => {
    this._startPos = undefined;
    window.removeEventListener('mousemove', this._drag);
    window.removeEventListener('mouseup', this._release);
  };

  private readonly _drag = (event: MouseEvent): void => {
    const place = this._along(event);
    const delta = place - this._startPos!;

    // Each move counts from the previous one: places 100, 104, 110 give deltas 4 and 6.
    this._startPos = place;
    this._bar.scrollTo(delta);
    this._bar.setVisibility('visible');
  };

  private readonly _release = (event: MouseEvent): void => {
    this.endDrag();
    event.preventDefault();
    event.stopPropagation();
  };

  private _startDrag(event: MouseEvent): void {
    event.preventDefault();
    this._startPos = this._along(event);
    window.addEventListener('mousemove', this._drag);
    window.addEventListener('mouseup', this._release);
  }

  private _page(event: MouseEvent, thumb: NodeSelection): void {
    const { x, y } = Geometry.boxOf(thumb.node()!);
    // A click before the thumb's start goes back by one thumb length, any other goes forward.
    const isBefore = this._along(event) < (this._bar.getProperties().vertical ? y : x);

    this._bar.scrollTo(isBefore ? -this._bar._moveStep : this._bar._moveStep);
  }

  /** At an end the page around the chart scrolls on. */
  private _turn(event: WheelEvent): void {
    // Only the sign matters later: with a thumb of 50 each turn moves it by 5, whatever the delta.
    const delta = event.deltaY || event.deltaX;

    if (this._canMove(delta)) {
      event.preventDefault();
      this._bar.scrollTo(delta, { moveType: 'wheelmove' });
    }
  }

  private _press(event: KeyboardEvent): void {
    const key = KEYS.get(event.key);

    // An unknown key gives undefined, which equals neither true nor false, so it keeps its default
    // action, as do arrows across the bar.
    if (key?.vertical === this._bar.getProperties().vertical) {
      event.preventDefault();
      this._bar.scrollTo(0, key);
    }
  }

  private _canMove(delta: number): boolean {
    const { _scrollPosition: position, _maxScrollPosition: last } = this._bar;
    // If all the content fits, both values are 0 and neither direction can move.
    return delta < 0 ? position > 0 : position < last;
  }

  private _along({ clientX, clientY }: MouseEvent): number {
    return this._bar.getProperties().vertical ? clientY : clientX;
  }
}

export default ScrollBarInput;
