import NumberUtils from '../../../framework/common/util/NumberUtils.ts';

/** What a text takes along the strip. */
export interface Stretch {
  start: number;
  length: number;
}

/** Moves the stretches into the total length, in place, and two of them a gap apart. */
function separateCallouts(stretches: readonly Stretch[], total: number, gap: number): void {
  for (const stretch of stretches) {
    stretch.start = NumberUtils.valueInRange(stretch.start, [
      0,
      Math.max(total - stretch.length, 0),
    ]);
  }
  const [a, b] = [...stretches].sort((one, other) => one.start - other.start);
  if (stretches.length !== 2 || a.start + a.length + gap <= b.start) {
    return;
  }

  const step = a.length + gap;
  if (a.start + step + b.length > total) {
    const before = b.start - step;
    const packed = a.start < total - b.start ? 0 : total - b.length - step;
    a.start = before > 0 ? before : packed;
  }
  b.start = a.start + step;
}

export default separateCallouts;
