import type { LabelBox } from './CategoryLevel.ts';

export interface HidingRules {
  isVertical: boolean;
  /** Takes as many labels as fit, from the last back, in place of every so many. */
  isGreedy: boolean;
  /** The bands differ in width: the wide ones are labelled first. */
  isUneven: boolean;
  /** Labels of different levels must not run into each other. */
  hasLevels: boolean;
  /** Shows the first and the last label in any case. */
  forcedEnds: readonly [first: LabelBox, last: LabelBox] | null;
  /** Where the first band begins and the last one ends. */
  range: readonly [start: number, end: number];
  /** How far a label beside a narrow band may reach beyond them, where bands differ. */
  overhang: number;
  /** No label may be longer. */
  room: number;
}

/**
 * The labels of a level that are shown, so that none overlap. All that have been tried are marked for
 * it, since the axis keeps its thickness for them.
 */
function hideLabels(boxes: readonly LabelBox[], rules: HidingRules): LabelBox[] {
  const [first, last] = rules.range;
  const within = (overhang: number) =>
    boxes.filter(({ start, end }) => start >= first - overhang && end <= last + overhang);
  const inside = within(0);

  if (rules.isGreedy) {
    return greedily(inside, rules.hasLevels);
  }
  if (rules.isUneven) {
    return wideBandsFirst(within(rules.overhang));
  }
  // an upright axis is sure to show its last label, a lying one its first
  const kept = rules.isVertical
    ? inEqualSteps(inside.toReversed(), rules.room).reverse()
    : inEqualSteps(inside, rules.room);
  return rules.forcedEnds ? withEnds(kept, rules.forcedEnds) : kept;
}

/** What fits into its band is not in the way of others; the rest take what is left. */
function wideBandsFirst(boxes: readonly LabelBox[]): LabelBox[] {
  const fits = ({ start, end, band }: LabelBox) => end - start <= band[1] - band[0];
  const kept: LabelBox[] = [];

  for (const box of [...boxes.filter(fits), ...boxes.filter((other) => !fits(other))]) {
    if (!kept.some((other) => overlap(other, box))) {
      kept.push(show(box));
    }
  }
  return kept.sort((a, b) => a.originalIndex - b.originalIndex);
}

function inEqualSteps(boxes: readonly LabelBox[], room: number): LabelBox[] {
  for (let step = 1; step <= boxes.length; step++) {
    const kept = takeEvery(step, boxes, room);
    if (kept) {
      return kept;
    }
  }
  return [];
}

/** Nothing where two of them overlap. */
function takeEvery(step: number, boxes: readonly LabelBox[], room: number): LabelBox[] | undefined {
  const kept: LabelBox[] = [];

  for (let index = 0; index < boxes.length; index += step) {
    const box = boxes[index];

    if (kept.length > 0 && overlap(kept.at(-1)!, box)) {
      return undefined;
    }
    if (box.end - box.start > room) {
      break;
    }
    box.item.drawLabel = true;
    kept.push(box);
  }
  return kept;
}

function greedily(boxes: readonly LabelBox[], hasLevels: boolean): LabelBox[] {
  const kept: LabelBox[] = [];

  for (const box of boxes.toReversed()) {
    const [bandStart, bandEnd] = box.band;
    const isWithinBand = !hasLevels || (box.start > bandStart && box.end < bandEnd);
    const isFree = kept.length === 0 || (bandStart !== bandEnd && box.end <= kept[0].start);

    if (isWithinBand && isFree) {
      box.item.drawLabel = true;
      kept.unshift(box);
    }
  }
  return kept;
}

/** Puts the first and the last label in, and takes out what is in their way. */
function withEnds(kept: LabelBox[], [first, last]: readonly [LabelBox, LabelBox]): LabelBox[] {
  if (kept.length === 0) {
    return first.end < last.start ? [first, last].map(show) : [];
  }

  const labels = [...kept];
  if (labels[0].originalIndex !== first.originalIndex) {
    if (overlap(first, labels[0])) {
      hide(labels.shift()!);
    }
    labels.unshift(show(first));
  }
  if (labels.at(-1)!.originalIndex !== last.originalIndex) {
    if (overlap(labels.at(-1)!, last)) {
      hide(labels.pop()!);
    }
    labels.push(show(last));
  }
  return labels;
}

function show(box: LabelBox): LabelBox {
  box.item.drawLabel = true;
  return box;
}

function hide(box: LabelBox): void {
  box.item.drawLabel = false;
}

/** Labels that touch do too. */
function overlap(a: LabelBox, b: LabelBox): boolean {
  return a.start <= b.end && b.start <= a.end;
}

export default hideLabels;
