/*
 * Keeps a corner and a fixed size, and derives the right and bottom edges and the centres from
 * them, so these agree after each move. An edge is read without an argument; with one, the
 * rectangle itself moves and is returned for chaining. Comparisons use the edges as they are at
 * that moment.
 */
import PageGeometry from '../../../../ui/dom/PageGeometry.ts';
/** A rectangle on the page, in pixels. It can be moved, and keeps its size. */
export class Rectangle {
  private _left: number;
  private _top: number;
  private readonly _width: number;
  private readonly _height: number;

  constructor(left: number, top: number, width: number, height: number) {
    this._left = left;
    this._top = top;
    this._width = width;
    this._height = height;
  }

  /** That of an element, with its border. */
  static parseDOM(element$: JQuery<HTMLElement>): Rectangle {
    const { x, y, width, height } = PageGeometry.placeOf(element$[0]);
    return new Rectangle(x, y, width, height);
  }

  /**
   * Being static, it isn't called by JSON.stringify on a rectangle; the caller has to pass the
   * rectangle in.
   */
  static toJSON(rectangle: Rectangle) {
    const { _left: left, _top: top, _width: width, _height: height } = rectangle;
    return { left, top, width, height };
  }

  left(): number;
  left(left: number): this;
  left(...given: [] | [number]) {
    // The count of arguments decides, not the value, so left(0) moves to 0 instead of reading.
    if (given.length === 0) {
      return this._left;
    }
    [this._left] = given;
    return this;
  }

  top(): number;
  top(top: number): this;
  top(...given: [] | [number]) {
    if (given.length === 0) {
      return this._top;
    }
    [this._top] = given;
    return this;
  }

  right(): number;
  right(right: number): this;
  right(...given: [] | [number]) {
    // Moves the left edge, as the width is fixed: with a width of 50, right(100) sets left to 50.
    return given.length === 0 ? this._left + this._width : this.left(given[0] - this._width);
  }

  bottom(): number;
  bottom(bottom: number): this;
  bottom(...given: [] | [number]) {
    return given.length === 0 ? this._top + this._height : this.top(given[0] - this._height);
  }

  width(): number {
    return this._width;
  }

  height(): number {
    return this._height;
  }

  hCenter(): number {
    return this._left + this._width / 2;
  }

  vCenter(): number {
    return this._top + this._height / 2;
  }

  hContains(other: Rectangle): boolean {
    // Equal edges count as inside, so a rectangle contains itself.
    return this._left <= other.left() && this.right() >= other.right();
  }

  vContains(other: Rectangle): boolean {
    return this._top <= other.top() && this.bottom() >= other.bottom();
  }

  contains(other: Rectangle): boolean {
    return this.hContains(other) && this.vContains(other);
  }
}
export default Rectangle;
