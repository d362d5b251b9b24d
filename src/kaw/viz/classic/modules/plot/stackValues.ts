import type { PlotPoint } from '../../data/handler/splitMeasureValuesGroups.ts';

/** What a value covers in its stack. */
export interface Segment<P> {
  point: P;
  /** Where it begins, seen from zero, and where it ends. */
  from: number;
  to: number;
  /** Others lie beyond it. */
  isCovered: boolean;
}

/**
 * Lays values end to end from zero on, the negative ones on their own side. A missing value has no length,
 * and covers nothing.
 */
function stackValues<P extends Pick<PlotPoint, 'val'>>(points: readonly P[]): Segment<P>[] {
  const tips = { positive: 0, negative: 0 };
  const segments = points.map((point): Segment<P> => {
    const value = point.val ?? 0;
    const side = value < 0 ? 'negative' : 'positive';
    const from = tips[side];

    tips[side] += value;
    return { point, from, to: tips[side], isCovered: true };
  });

  for (const isTip of [
    ({ from, to }: Segment<P>) => to > from,
    ({ from, to }: Segment<P>) => to < from,
  ]) {
    const tip = segments.findLast(isTip);
    if (tip) {
      tip.isCovered = false;
    }
  }
  return segments;
}

export default stackValues;
