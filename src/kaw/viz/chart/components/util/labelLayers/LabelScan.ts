import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type { LabelCell, Measure } from './types.ts';

/** Questions to a row of labels that measure as few of them as they can. */

export type Bound = readonly [start: number, end: number];

export interface RotationRule {
  /** The share of labels that may be too long for their band. */
  ratio: number;
  angle: number;
  /** Rotate whether or not the labels fit. */
  isFixed: boolean;
  isEmptyAllowed?: boolean;
}

/** Labels that overlap by less than this only seem to, through rounding. */
const TOLERANCE = 0.001;

const LabelScan = {
  TOLERANCE,

  /** Whether a layer's labels rotate, judged from those that could be shown side by side. */
  layerNeedsRotation(
    cells: readonly LabelCell[],
    bound: Bound,
    measure: Measure,
    { ratio, angle, isFixed, isEmptyAllowed }: RotationRule,
  ): boolean {
    if (angle === 0 || (ratio === 1 && !isFixed)) {
      return false;
    }
    if (isFixed) {
      return true;
    }
    const candidates = LabelScan.excludeCrossBoundCells(cells, bound, measure);
    return candidates.length === 0 ? !isEmptyAllowed : sampleRotates(candidates, measure, ratio);
  },

  /** Whether every label keeps to its band, and no more than the given share is too long for it. */
  canKeepUnrotated(cells: readonly LabelCell[], ratio: number, measure: Measure): boolean {
    let tooLong = 0;

    return (
      ratio === 1 ||
      cells.every((cell) => {
        const size = measure(cell);
        tooLong += size.rotated ? 1 : 0;
        return tooLong <= cells.length * ratio && size.cellWidth <= cell.cellWidth;
      })
    );
  },

  /** How many cells further the first label lies that clears the measured one at `from`. */
  getStep(cells: readonly LabelCell[], from: number, measure: Measure): number | undefined {
    if (cells.length < 2) {
      return 1;
    }
    const limit = cells[from].end! - TOLERANCE;

    for (let index = from + 1; index < cells.length; index++) {
      const cell = cells[index];
      if (cell.cellStart >= limit && measured(cell, measure).start! >= limit) {
        return index - from;
      }
    }
    return undefined;
  },

  /**
   * The cells without those at both ends whose labels cross the bound; the first is measured. When the
   * first label is inside, the end is not examined.
   */
  excludeCrossBoundCells(cells: readonly LabelCell[], bound: Bound, measure: Measure): LabelCell[] {
    const isOut = (cell: LabelCell) => LabelScan.isCellOutOfBound(measured(cell, measure), bound);
    const stride = Math.max(Math.floor(cells.length * 0.1), 1);
    const last = cells.length - 1;
    let outside = -1;
    let inside = 0;

    while (outside < last && isOut(cells[inside])) {
      outside = inside;
      inside = Math.min(inside + stride, last);
    }
    if (outside === last) {
      return [];
    }
    if (outside < 0) {
      return [...cells];
    }

    while (inside - outside > 1) {
      const middle = Math.floor((inside + outside) / 2);
      [outside, inside] = isOut(cells[middle]) ? [middle, inside] : [outside, middle];
    }
    const rest = cells.slice(inside);
    return rest.slice(0, tailCut(rest, rest.length - inside, isOut));
  },

  isCellOutOfBound({ start = 0, end = 0 }: LabelCell, bound: Bound): boolean {
    return start < bound[0] - TOLERANCE || end > bound[1] + TOLERANCE;
  },
};

/** Samples every n-th label, and starts anew with a longer step where two of them overlap. */
function sampleRotates(cells: readonly LabelCell[], measure: Measure, ratio: number): boolean {
  let step = LabelScan.getStep(cells, 0, measure);
  let accepted: number | undefined;
  let sampled = 0;
  let rotated = 0;

  for (let index = 0; index < cells.length; ) {
    if (step === undefined || index < 0) {
      return true;
    }
    sampled++;
    rotated += measure(cells[index]).rotated ? 1 : 0;
    if (ratio === 0 && rotated > 0) {
      return true;
    }

    if (index > 0 && cells[index].start! < cells[accepted!].end! - TOLERANCE) {
      const former = step;
      step = LabelScan.getStep(cells, accepted!, measure);
      index = (step ?? former) - former;
      sampled = rotated = 0;
    } else {
      accepted = index;
      index += step;
    }
  }
  return rotated > 0 && NumberUtils.round(rotated / sampled) > NumberUtils.round(ratio);
}

/** Where the cells outside the far end begin. About as many are expected there as at the start. */
function tailCut(cells: LabelCell[], guess: number, isOut: (cell: LabelCell) => boolean): number {
  if (guess < 0) {
    return cells.length;
  }
  let cut = guess;

  if (isOut(cells[cut])) {
    while (cut > 0 && isOut(cells[cut - 1])) {
      cut--;
    }
  } else {
    do {
      cut++;
    } while (cut < cells.length && !isOut(cells[cut]));
  }
  return cut;
}

function measured(cell: LabelCell, measure: Measure): LabelCell {
  measure(cell);
  return cell;
}

export default LabelScan;
