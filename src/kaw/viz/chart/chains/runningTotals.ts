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
 * them all. Within a step, what adds stands on the level before it, and what takes away hangs below that:
 * none hides another. A change runs on from the running total; a total stands on zero; a subtotal spans the bars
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
    const start =
      kind === TOTAL
        ? 0
        : levelsBefore[Math.max(index - WaterFallTypeScale.childrenOf(type?.[0]), 0)];
    let [level, top, bottom] = [start, start, start];

    for (const item of items) {
      const value =
        kind === SUBTOTAL && items.length === 1 ? running - start : Number(item.valueAxis) || 0;
      const base = value < 0 ? bottom : top;
      const total = base + value;
      [top, bottom] = value < 0 ? [top, total] : [total, bottom];
      level += value;
      Object.assign(
        item,
        { base, total, isCumulative: kind === TOTAL },
        type && { waterfallType: type },
      );
      minValue = Math.min(minValue, total);
      maxValue = Math.max(maxValue, total);
    }

    if (items.length > 0 && (kind === CHANGE || (kind === TOTAL && !hasChanged))) {
      running = level;
      hasChanged ||= kind === CHANGE;
    }
  }

  Object.assign(feed ?? {}, { minValue, maxValue });
}

export default runningTotals;
