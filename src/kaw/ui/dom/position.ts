/**
 * Places an element next to another one: its anchor `my` comes to lie on the anchor `at` of the other.
 * Anchors are a horizontal and a vertical word with optional offsets, such as "left+10 bottom".
 */
import PageGeometry, { type PointerPlace } from './PageGeometry.ts';

export interface Placement {
  my: string;
  at: string;
  /** An event stands for the place of the pointer. */
  of: Element | Document | Window | PointerPlace;
  /** What to do where the element would leave the area: "flip", "fit", "flipfit" or "none"; or one for each axis. */
  collision?: string | undefined;
  /** The area that bounds the element; the window by default. */
  within?: Element | Window | undefined;
}

/** On one of the two axes, from the corner of the page. */
interface Span {
  start: number;
  size: number;
}

interface Anchor {
  /** The part of the size that lies before it. */
  share: number;
  offset: number;
}

const SHARES: Record<string, number> = { left: 0, top: 0, center: 0.5, right: 1, bottom: 1 };

const AXES = [
  { start: 'x', size: 'width', side: 'left' },
  { start: 'y', size: 'height', side: 'top' },
] as const;

function position(element: HTMLElement, placement: Placement): void {
  const [my, at] = [parse(placement.my), parse(placement.at)];
  const [forX, forY = forX] = (placement.collision ?? 'flip').split(' ');
  const own = PageGeometry.placeOf(element);
  const target = boxOf(placement.of);
  const area = boxOf(placement.within ?? window);
  const style = getComputedStyle(element);

  for (const [index, { start, size, side }] of AXES.entries()) {
    const spanOf = (box: typeof own): Span => ({ start: box[start], size: box[size] });
    const wanted = place(
      { ...spanOf(own), my: my[index], at: at[index], target: spanOf(target) },
      spanOf(area),
      index === 0 ? forX : forY,
    );
    // it counts from wherever the element is placed against
    const present = Number.parseFloat(style[side]) || 0;
    element.style[side] = `${present + wanted - own[start]}px`;
  }
}

interface Placed extends Span {
  my: Anchor;
  at: Anchor;
  target: Span;
}

function place(placed: Placed, area: Span, collision: string): number {
  const start = startOf(placed);
  if (!area.size || collision === 'none') {
    return start;
  }
  const flipped = collision.startsWith('flip') ? flip(placed, start, area) : start;
  return collision.endsWith('fit') ? keepInside(flipped, placed.size, area) : flipped;
}

function startOf({ my, at, target, size }: Placed): number {
  return target.start + at.share * target.size + at.offset - my.share * size + my.offset;
}

/** To the other side of the target, unless even more of the element would be out of the area there. */
function flip(placed: Placed, start: number, area: Span): number {
  const mirrored = startOf({ ...placed, my: mirror(placed.my), at: mirror(placed.at) });
  return overhang(mirrored, placed.size, area) < overhang(start, placed.size, area)
    ? mirrored
    : start;
}

/** An element that is too large begins where the area does. */
function keepInside(start: number, size: number, area: Span): number {
  return Math.max(area.start, Math.min(start, area.start + area.size - size));
}

function mirror({ share, offset }: Anchor): Anchor {
  return { share: 1 - share, offset: -offset };
}

function overhang(start: number, size: number, area: Span): number {
  return Math.max(0, area.start - start) + Math.max(0, start + size - area.start - area.size);
}

/** A single word leaves the other axis in the middle. */
function parse(anchor: string): [Anchor, Anchor] {
  const words = anchor.trim().split(/\s+/);
  const isVertical = words.length === 1 && /^(top|bottom)/.test(words[0]);
  const [across, down] = isVertical ? ['center', words[0]] : words;
  return [toAnchor(across), toAnchor(down)];
}

function toAnchor(word = 'center'): Anchor {
  const name = word.match(/^[a-z]+/)?.[0] ?? 'center';
  return { share: SHARES[name] ?? 0.5, offset: Number.parseFloat(word.slice(name.length)) || 0 };
}

/** On the page. Of the window and the document it is the part in sight. */
function boxOf(reference: Placement['of']) {
  if ('getBoundingClientRect' in reference) {
    return PageGeometry.placeOf(reference);
  }
  if ('pageX' in reference) {
    return { ...PageGeometry.placeOfPointer(reference), width: 0, height: 0 };
  }
  return { ...PageGeometry.scrolled(), ...PageGeometry.windowSize() };
}

export default position;
