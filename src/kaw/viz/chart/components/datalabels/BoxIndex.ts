import type { Box } from '../contracts.ts';

const STRIP = 24;
/** Marks beyond a fixed range can lie anywhere; all that is this far out shares the outermost strips. */
const FARTHEST_STRIP = 1e4;

/**
 * Boxes filed in strips across the direction of the categories, so that a search costs what lies near
 * a box and not what lies in the plot.
 */
export class BoxIndex<Item> {
  private readonly _strips = new Map<number, { box: Box; item: Item }[]>();
  private readonly _isHorizontal: boolean;

  /** In a horizontal plot the categories run downwards. */
  constructor(isHorizontal: boolean) {
    this._isHorizontal = isHorizontal;
  }

  add(box: Box, item: Item): void {
    const entry = { box, item };
    const [first, last] = this._stripsOf(box);

    for (let strip = first; strip <= last; strip++) {
      const entries = this._strips.get(strip);
      if (entries) {
        entries.push(entry);
      } else {
        this._strips.set(strip, [entry]);
      }
    }
  }

  /** Whether the box overlaps another. */
  overlaps(box: Box): boolean {
    return this._some(box, (other) => gapBetween(box, other) < 0);
  }

  /** Whether the box overlaps or touches that of an item which passes the test. */
  touches(box: Box, test: (item: Item) => boolean): boolean {
    return this._some(box, (other, item) => gapBetween(box, other) <= 0 && test(item));
  }

  private _some(box: Box, test: (other: Box, item: Item) => boolean): boolean {
    const [first, last] = this._stripsOf(box);

    for (let strip = first; strip <= last; strip++) {
      if (this._strips.get(strip)?.some((entry) => test(entry.box, entry.item))) {
        return true;
      }
    }
    return false;
  }

  private _stripsOf({ x, y, width, height }: Box): number[] {
    return (this._isHorizontal ? [y, y + height] : [x, x + width]).map((end) =>
      Math.min(Math.max(Math.floor(end / STRIP), -FARTHEST_STRIP), FARTHEST_STRIP),
    );
  }
}

/** Negative for boxes that overlap. */
function gapBetween(a: Box, b: Box): number {
  return Math.max(
    a.x - (b.x + b.width),
    b.x - (a.x + a.width),
    a.y - (b.y + b.height),
    b.y - (a.y + a.height),
  );
}

export default BoxIndex;
