/** The functions that see all scales of a chart once they are built. */
import matchesChart from './matchesChart.ts';
import type { ChartPattern, PostProcessor } from './types.ts';

const entries: { chart: ChartPattern; process: PostProcessor }[] = [];

const ScalePostFactory = {
  register(chart: ChartPattern, process: PostProcessor): void {
    entries.push({ chart, process });
  },

  /** The newest whose pattern matches. */
  getPostFunc(chartType: string): PostProcessor | null {
    return entries.findLast(({ chart }) => matchesChart(chart, chartType))?.process ?? null;
  },
};

export default ScalePostFactory;
