/** Which rows of a list are to be read so that scrolling finds the next ones already there. */

import type { ModelData } from '../Model.ts';

export interface ReadRange {
  start: number;
  length: number;
}

/** From `start` up to, but without, `end`. */
export interface ReadInterval {
  start: number;
  end: number;
}

type Rows = ArrayLike<unknown>;

const readRange = {
  /**
   * The range, widened on each side where a row is missing within half the prefetch length. So a
   * list is read in large steps, and not again for each row that comes into sight.
   */
  widen(
    rows: Rows,
    start: number,
    length: number,
    prefetchLength: number,
    isPlaceholder?: (row: ModelData) => boolean,
  ): ReadRange {
    const half = Math.ceil(prefetchLength / 2);
    const isMissing = (index: number) =>
      rows[index] === undefined || !!isPlaceholder?.(rows[index]);
    const end = start + length;
    let first = start;
    let last = end;

    for (let index = end; index < end + half; index++) {
      if (isMissing(index)) {
        last = index + prefetchLength;
        break;
      }
    }
    for (let index = start - 1; index >= Math.max(0, start - half); index--) {
      if (isMissing(index)) {
        first = Math.max(0, index + 1 - prefetchLength);
        break;
      }
    }
    return { start: first, length: last - first };
  },

  /**
   * The runs of missing rows in the range and in at most the prefetch length on each of its sides.
   * No row stands at the limit or behind it.
   */
  findGaps(
    rows: Rows,
    start: number,
    length: number,
    prefetchLength: number,
    limit = Infinity,
  ): ReadInterval[] {
    const wide = readRange.widen(rows, start, length, prefetchLength);
    const first = Math.max(wide.start, start - prefetchLength, 0);
    const last = Math.min(wide.start + wide.length, start + length + prefetchLength, limit);
    const gaps: ReadInterval[] = [];
    let gapStart: number | undefined;

    for (let index = first; index < Math.min(last, rows.length); index++) {
      if (rows[index] === undefined) {
        gapStart ??= index;
      } else if (gapStart !== undefined) {
        gaps.push({ start: gapStart, end: index });
        gapStart = undefined;
      }
    }
    gapStart ??= Math.max(first, rows.length);
    return gapStart < last ? [...gaps, { start: gapStart, end: last }] : gaps;
  },

  /** From the first gap to the end of the last. */
  merge(gaps: ReadInterval[]): ReadInterval | undefined {
    return gaps.length ? { start: gaps[0].start, end: gaps.at(-1)!.end } : undefined;
  },
};
export default readRange;
