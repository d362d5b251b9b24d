/*
 * Turns a drag distance on an axis into the share of the plot that the axis may take up, or into
 * undefined when the axis name, chart, zone or plot gives nothing to measure.
 */
import type { Zone } from './PropertyZone.ts';

const xAxisCandidates = ['xAxis', 'xAxis2'];
const yAxisCandidates = ['yAxis', 'yAxis2'];

interface MeasuredChart {
  feedingZone(): readonly Zone[];
}

/** The property that makes an axis so many pixels thicker: its greatest share of the plot. */
function AxisSizeAdjustHelper(
  chart: MeasuredChart | null | undefined,
  axis: string,
  offset: unknown,
  container: ParentNode,
): Record<string, { maxSizeRatio: number }> | undefined {
  const isX = xAxisCandidates.includes(axis);
  if (!chart || !(isX || yAxisCandidates.includes(axis))) {
    return undefined;
  }
  const area = chart.feedingZone().findLast(({ name }) => name === axis)?.bound[0];
  const plot = container.querySelector('.v-m-main')?.querySelector('.v-bound');
  if (!area || !plot) {
    return undefined;
  }
  const { width, height } = plot.getBoundingClientRect();
  const room = isX ? height : width;
  const place = isX ? 1 : 0;
  // Points 0 and 2 are opposite corners. An x axis from y 260 to y 300, dragged by 20 in a plot
  // 300 high, gives (40 + 20) / 300 = 0.2.
  const thickness = Math.abs(area[0][place] - area[2][place]);
  const added = Number.parseFloat(String(offset)) || 0;

  return room > 0
    ? { [axis]: { maxSizeRatio: Math.max(0, (thickness + added) / room) } }
    : undefined;
}

export default AxisSizeAdjustHelper;
