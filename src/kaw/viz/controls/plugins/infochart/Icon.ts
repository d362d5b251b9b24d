/*
 * Turns the markup of an icon into shapes that can be moved into a chart. The constructor cleans
 * the markup and takes its box from a map shared by all icons, measuring only markup that is new
 * to it. Rendering moves the shapes out instead of copying them, so a second render gives an empty
 * group, while the box stays readable even after destroying.
 */
import sanitizeSVG from '../../../../base/security/sanitizeSVG.ts';
import SVG, { type Box } from './SVG.ts';

/** The boxes of icons, by their markup. */
const boxes = new Map<string, Box>();
const EMPTY: Box = { x: 0, y: 0, width: 0, height: 0 };

/** A picture from the settings of a chart, which is drawn once. */
export class Icon {
  private readonly _holder = document.createElement('div');
  private _element: SVGGraphicsElement | null;
  private readonly _box: Box;

  constructor(markup: string) {
    // saved charts bring their own icons
    this._holder.innerHTML = sanitizeSVG(markup);
    this._element = this._holder.firstElementChild as SVGGraphicsElement | null;
    this._box = boxes.get(markup) ?? this._measure();
    boxes.set(markup, this._box);
  }

  /** Whether there is something to draw. */
  isVisible(): boolean {
    return !!this._element && this._box.width > 0 && this._box.height > 0;
  }

  render(
    parent: Element,
    scale?: number | readonly [number, number] | null,
    fill?: string | null,
  ): SVGElement {
    const group = SVG.create('g', parent);
    this.clipPath(group);
    if (scale) {
      // A scale of 2 gives scale(2), and [2, 0.5] gives scale(2 0.5).
      group.setAttribute('transform', `scale(${[scale].flat().join(' ')})`);
    }
    if (fill) {
      group.setAttribute('fill', fill);
    }
    return group;
  }

  /** Gives its shapes away. */
  clipPath(target: Element): void {
    target.append(...(this._element?.childNodes ?? []));
  }

  destroy(): void {
    this._holder.remove();
    this._element = null;
  }

  getWidth(): number {
    return this._box.width;
  }

  getHeight(): number {
    return this._box.height;
  }

  getX(): number {
    return this._box.x;
  }

  getY(): number {
    return this._box.y;
  }

  private _measure(): Box {
    // An element has a box only while it is laid out, so the holder joins the page just for the
    // measuring.
    document.body.append(this._holder);
    const { x, y, width, height } = this._element?.getBBox() ?? EMPTY;
    this._holder.remove();
    return { x, y, width, height };
  }
}
export default Icon;
