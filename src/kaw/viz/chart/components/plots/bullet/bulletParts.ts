import type { SeriesItem } from '../../../../framework/chartmodel/types.ts';
import NumberUtils from '../../../../framework/common/util/NumberUtils.ts';
import type { BulletKind } from '../../../scales/BulletColorScale.ts';

/** One mark of a bullet, between two values. The target's two are the same. */
export interface BulletPart {
  kind: BulletKind | 'positiveGap' | 'negativeGap';
  from: number;
  to: number;
}

/**
 * The marks of a bullet in the order of drawing. The additional value continues the actual one, and a gap
 * lies between the end of both and the target. The gap type is "both", "positive" or "negative".
 */
function bulletParts(item: SeriesItem, gapType?: string): BulletPart[] {
  const [actual, additional, forecast, target] = [
    item.actualValues,
    item.additionalValues,
    item.forecastValues,
    item.targetValues,
  ].map((value) => (NumberUtils.isNoValue(value) ? undefined : Number(value)));
  const reached = (actual ?? 0) + (additional ?? 0);
  const parts: BulletPart[] = [];

  if (forecast !== undefined) {
    parts.push({ kind: 'forecastValues', from: 0, to: forecast });
  }
  if (actual !== undefined) {
    parts.push({ kind: 'actualValues', from: 0, to: actual });
  }
  if (additional !== undefined) {
    parts.push({ kind: 'additionalValues', from: actual ?? 0, to: reached });
  }
  if (target !== undefined) {
    const sign = reached > target ? 'positive' : 'negative';
    if (
      (actual ?? additional) !== undefined &&
      reached !== target &&
      (gapType === 'both' || gapType === sign)
    ) {
      parts.push({ kind: `${sign}Gap`, from: target, to: reached });
    }
    parts.push({ kind: 'targetValues', from: target, to: target });
  }
  return parts;
}

export default bulletParts;
