import metrics from '../../layout/metrics.ts';
import type { Box, Size } from '../contracts.ts';

export interface LabelRoom {
  isHorizontal: boolean;
  plot: Size;
  /** The place on the other side of the line, where that has room. */
  candidateRect?: Box;
}

/**
 * Knows where the labels of one plot's reference lines lie, and keeps the next one clear of them and of the
 * numbers at the marks. All boxes are those in the plot's window.
 */
export class BaseReferenceLines {
  private _labels: Box[] = [];
  private _numbers: readonly Box[] = [];

  addReferenceLineItem(labelRect: Box): void {
    this._labels.push({ ...labelRect });
  }

  /** Begins anew, among these numbers. */
  cleanReferenceLineItems(numbers: readonly Box[] = []): void {
    this._labels = [];
    this._numbers = numbers;
  }

  /** Whether a label hides a part of the box. */
  covers(box: Box): boolean {
    return this._labels.some((label) => sharedArea(box, label) > 0);
  }

  /** The first of the best places: at the end of a flat line or near it, or anywhere down an upright one. */
  smartLayoutReferenceLineLabel(rect: Box, room: LabelRoom): Box {
    let best = rect;
    let least = Infinity;

    for (const place of placesAlong(rect, room)) {
      const hidden = this._hiddenBy(place);
      if (hidden < least) {
        [best, least] = [place, hidden];
      }
      if (least === 0) {
        break;
      }
    }
    return best;
  }

  destroy(): void {
    this.cleanReferenceLineItems();
  }

  /** The area of other labels beneath a label there, and of the numbers, which are hidden as a whole. */
  private _hiddenBy(place: Box): number {
    const { LABEL_PADDING } = metrics.REFERENCE_LINE;
    const areas = [
      ...this._labels.map((label) => sharedArea(place, label, LABEL_PADDING)),
      ...this._numbers
        .filter((number) => sharedArea(place, number) > 0)
        .map(({ width, height }) => width * height),
    ];
    return areas.reduce((sum, area) => sum + area, 0);
  }
}

/** On both sides of a flat line from its end inwards; down one side of an upright line, then the other. */
function* placesAlong(rect: Box, { isHorizontal, plot, candidateRect }: LabelRoom) {
  const sides = candidateRect ? [rect, candidateRect] : [rect];

  if (isHorizontal) {
    const inwards = rect.x > 0 ? -1 : 1;
    for (let step = 0; step <= plot.width - rect.width; step++) {
      yield* sides.map((side) => ({ ...side, x: side.x + inwards * step }));
    }
    return;
  }
  for (const side of sides) {
    for (let y = side.y; y <= plot.height - side.height; y++) {
      yield { ...side, y };
    }
  }
}

/** With a padding around each. */
function sharedArea(one: Box, other: Box, padding = 0): number {
  const shared = (start: 'x' | 'y', side: 'width' | 'height') => {
    const end = Math.min(one[start] + one[side], other[start] + other[side]);
    return Math.max(end + 2 * padding - Math.max(one[start], other[start]), 0);
  };
  return shared('x', 'width') * shared('y', 'height');
}

export default BaseReferenceLines;
