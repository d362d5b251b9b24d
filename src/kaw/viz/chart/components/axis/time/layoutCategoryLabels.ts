import TimeLabels from './TimeLabels.ts';
import type { Tick, TicksAndLabels, TimeLabel } from './types.ts';

type Interval = [start: number, end: number];

/**
 * Centres each label between the two ticks that enclose its value. A label at an end stays only where
 * enough of its interval lies on the axis. With fewer than two ticks nothing changes.
 */
function layoutCategoryLabels(result: TicksAndLabels): void {
  const { labels, ticks, context } = result;
  if (ticks.length < 2) {
    return;
  }
  let [first, last] = [0, labels.length - 1];

  labels.forEach((label, index) => {
    const interval = findTickInterval(label.value, ticks);
    const [start, end] = interval ?? [0, 0];
    const isPushed = interval !== undefined && place(label, interval, context.width);

    if (!interval || (start < 0 && label.layers[0].width > end)) {
      first = index + 1;
    } else if (isPushed) {
      first = index;
    }
    if (label.layers.some(({ width }) => width <= context.width && start + width > context.width)) {
      last = Math.min(last, index - 1);
    }
  });

  result.labels = TimeLabels.cut(labels, first, last, context.width);
  result.ticks = ticks.map((tick) => ({ ...tick, major: false }));
  result.displayMode = 'CATEGORY';
}

/** From the last tick that is not after the value; the last interval is as wide as the one before it. */
function findTickInterval(value: number, ticks: readonly Tick[]): Interval | undefined {
  let [low, high] = [0, ticks.length];

  while (low < high) {
    const middle = (low + high) >> 1;
    [low, high] = ticks[middle].value <= value ? [middle + 1, high] : [low, middle];
  }
  if (low === 0) {
    return undefined;
  }
  const { position } = ticks[low - 1];
  return [position, ticks[low]?.position ?? 2 * position - ticks[low - 2].position];
}

/** Answers whether a text had to be pushed in from the left end. */
function place(label: TimeLabel, [start, end]: Interval, axisWidth: number): boolean {
  label.center = (start + end) / 2;

  for (const layer of label.layers) {
    layer.left = Math.max(0, Math.min(label.center - layer.width / 2, axisWidth - layer.width));
  }
  return label.layers.some(({ width }) => label.center < width / 2);
}

export default layoutCategoryLabels;
