import type { ChartPattern } from './types.ts';

/** Whether there is a pattern, and it occurs in the chart's id. */
function matchesChart(pattern: ChartPattern, chartType: string): boolean {
  return pattern ? chartType.search(pattern) >= 0 : false;
}

export default matchesChart;
