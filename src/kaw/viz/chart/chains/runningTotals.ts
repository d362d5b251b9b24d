import type { MeasureResult, SeriesItem, Tuple } from '../../framework/chartmodel/types.ts';
import WaterFallTypeScale from '../scales/WaterFallTypeScale.ts';

/** One bar of a waterfall. */
export interface Step {
  type?: Tuple;
  /** Its segments, from its base on. */
  items: SeriesItem[];
}

const { CHANGE, TOTAL, SUBTOTAL } = WaterFallTypeScale;

/**
 * Gives each item the levels `base` and `total` between which it is drawn, and the feed the range of
 * them all. A change runs on from the running total; a total stands on zero; a subtotal spans the bars
 * before it. Neither moves the running total, but a total before any change is the opening balance.
 */
function runningTotals(steps: readonly Step[], feed: MeasureResult | undefined): void {
  const levelsBefore: number[] = [];
  let running = 0;
  let hasChanged = false;
  let [minValue, maxValue] = [0, 0];

  for (const [index, { type, items }] of steps.entries()) {
    const kind = WaterFallTypeScale.kindOf(type?.[0]);
    levelsBefore.push(running);
    let level =
      kind === TOTAL
        ? 0
        : levelsBefore[Math.max(index - WaterFallTypeScale.childrenOf(type?.[0]), 0)];

    for (const item of items) {
      const base = level;
      level =
        kind === SUBTOTAL && items.length === 1 ? running : level + (Number(item.valueAxis) || 0);
      Object.assign(
        item,
        { base, total: level, isCumulative: kind === TOTAL },
        type && { waterfallType: type },
      );
      minValue = Math.min(minValue, level);
      maxValue = Math.max(maxValue, level);
    }

    if (items.length > 0 && (kind === CHANGE || (kind === TOTAL && !hasChanged))) {
      running = level;
      hasChanged ||= kind === CHANGE;
    }
  }

  Object.assign(feed ?? {}, { minValue, maxValue });
}

export default runningTotals;
