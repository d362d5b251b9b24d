/** The builders that add to the options of a feed's scale. */
import matchesChart from './matchesChart.ts';
import type { ChartPattern, OptionBuilder } from './types.ts';

type Arguments = Parameters<OptionBuilder>;

const entries: { chart: ChartPattern; feed?: string | null; build: OptionBuilder }[] = [];

const ScaleOptionFactory = {
  /** Without a pattern the builder serves every chart, without a feed every feed. */
  register(chart: ChartPattern, feed: string | null | undefined, build: OptionBuilder): void {
    entries.unshift({ chart, feed, build });
  },

  /** Runs all that match, the newest first: what several write keeps the value of the oldest. */
  addExtraOption(
    chartType: string,
    feed: string,
    ...args: [Arguments[0], Arguments[1], Arguments[2], Arguments[3], Arguments[4]]
  ): void {
    for (const entry of entries) {
      if ((entry.feed ?? feed) === feed && (!entry.chart || matchesChart(entry.chart, chartType))) {
        entry.build(...args, chartType);
      }
    }
  },
};

export default ScaleOptionFactory;
