import type { FeedTable } from './types.ts';

/** The feeds that one chart type has of its family's table: a frame or a trellis, bubbles or none. */
function narrowFeedTable(table: FeedTable, chartId: string): FeedTable {
  const isTrellis = /trellis/i.test(chartId);
  const isScatter = /scatter/i.test(chartId);

  return table
    .filter(({ id }) => (isTrellis ? id !== 'dataFrame' : !id.includes('trellis')))
    .filter(({ id }) => !(isScatter && id.includes('bubble')));
}

export default narrowFeedTable;
