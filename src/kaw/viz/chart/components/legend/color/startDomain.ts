/*
 * Builds the domain that measuring and placing fill in later, with an item of its own for each
 * entry, so that a new text or position does not reach the caller's entries.
 */
import type { Entry, Offer } from '../types.ts';
import type { Unmeasured } from './measureItems.ts';

/** A domain of these entries, in which nothing has a size or a place yet. */
function startDomain(entries: readonly Entry[], offer: Offer, wrap: number): Unmeasured {
  const { width, height, maxWidth = width, maxHeight = height } = offer;
  const cell = { line: 1, labelWidth: 0, itemWidth: 0, colIndex: 0, rowIndex: 0 };

  // Each item needs its own textSize and pos objects; the values in cell are plain numbers and can
  // be spread from one object.
  return {
    items: entries.map((entry) => ({
      textSize: { width: 0 },
      pos: { x: 0, y: 0 },
      ...cell,
      ...entry,
    })),
    width,
    height,
    maxWidth,
    maxHeight,
    wrap,
    len: entries.length,
    _intervalIndex: -1,
    _intervalLen: 0,
    columnCount: 0,
    rowCount: 0,
    shownCount: 0,
    overflowAt: null,
    extent: 0,
  };
}

export default startDomain;
