/** The parsers that prepare the data model before a feed's scale is built. */
import matchesChart from './matchesChart.ts';
import type { ChartPattern, DataParser } from './types.ts';

const entries: { chart: ChartPattern; feed: string; parse: DataParser }[] = [];

const ScaleDataParseFactory = {
  register(chart: ChartPattern, feed: string, parse: DataParser): void {
    entries.push({ chart, feed, parse });
  },

  /** The newest parser for that chart, else the newest for all charts. */
  getParseFunc(chartType: string, feed: string): DataParser | null {
    const ofFeed = entries.filter((entry) => entry.feed === feed);
    const found =
      ofFeed.findLast(({ chart }) => matchesChart(chart, chartType)) ??
      ofFeed.findLast(({ chart }) => !chart);
    return found?.parse ?? null;
  },
};

export default ScaleDataParseFactory;
