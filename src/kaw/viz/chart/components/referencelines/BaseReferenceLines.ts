import metrics from '../../layout/metrics.ts';
import type { Box } from '../contracts.ts';

export interface LabelRoom {
  isHorizontal: boolean;
  /** Of the plot. */
  height: number;
  /** The other place that the label of a horizontal line can take. */
  candidateRect?: Box;
}

/** Knows where the labels of one plot's reference lines lie, and keeps the next one clear of them. */
export class BaseReferenceLines {
  private _labels: Box[] = [];

  addReferenceLineItem(labelRect: Box): void {
    this._labels.push({ ...labelRect });
  }

  cleanReferenceLineItems(): void {
    this._labels = [];
  }

  /** The first place of least overlap: anywhere down an upright line, or one of two at a flat one. */
  smartLayoutReferenceLineLabel(
    rect: Box,
    { isHorizontal, height, candidateRect }: LabelRoom,
  ): Box {
    let best = rect;
    let least = this._overlapOf(rect);
    const consider = (place: Box) => {
      const overlap = this._overlapOf(place);
      if (overlap < least) {
        [best, least] = [place, overlap];
      }
    };

    if (isHorizontal) {
      consider(candidateRect ?? rect);
    } else {
      for (let y = rect.y + 1; least > 0 && y <= height - rect.height; y++) {
        consider({ ...rect, y });
      }
    }
    return best;
  }

  destroy(): void {
    this.cleanReferenceLineItems();
  }

  /** The area that it shares with the labels, each with its padding. */
  private _overlapOf(rect: Box): number {
    const padding = 2 * metrics.REFERENCE_LINE.LABEL_PADDING;
    const shared = (other: Box, start: 'x' | 'y', side: 'width' | 'height') => {
      const end = Math.min(rect[start] + rect[side], other[start] + other[side]);
      return Math.max(end + padding - Math.max(rect[start], other[start]), 0);
    };
    return this._labels.reduce(
      (area, other) => area + shared(other, 'x', 'width') * shared(other, 'y', 'height'),
      0,
    );
  }
}

export default BaseReferenceLines;
