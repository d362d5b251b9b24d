import AnalysisAxis from '../../framework/chartmodel/description/AnalysisAxis.ts';
import type Feed from '../../framework/chartmodel/feed/Feed.ts';
import type { CrosstableFeedDefinition } from '../../framework/chartmodel/feed/Feed.ts';
import feeder, { type FeedingEntry } from '../../framework/chartmodel/feed/feeder.ts';
import refuse from '../../framework/common/util/refuse.ts';
import type CrosstableDataset from './CrosstableDataset.ts';
import BaseDataHandler from './handler/BaseDataHandler.ts';
import MultiAxesDataAdapter from './MultiAxesDataAdapter.ts';
import type { LabelColumn, MeasureColumn } from './types.ts';

/**
 * The data of a whole chart: a cross table, fed as the entries say or by the indexes of the feeds. A
 * feeding that the feeds do not take is refused.
 */
function createDataAdapter(
  feeds: readonly CrosstableFeedDefinition[],
  dataset: CrosstableDataset,
  feeding?: readonly FeedingEntry[] | null,
  maximum?: number,
): MultiAxesDataAdapter {
  const fed = feeder(feeds, dataset, feeding);
  fed.getFeeds().forEach(refuseTwoAxes);
  const handler = new BaseDataHandler(fed, dataset, maximum);
  const adapter = new MultiAxesDataAdapter(fed.getBindingInfo());

  adapter.fakeData(dataset.hasFakeData());
  adapter.emptyDataset(dataset.isEmptyDataset());
  adapter.dataPointCount(dataset.getDataPointCount());

  for (const feed of fed.getFeeds()) {
    const index = feed.getIndex()! - 1;
    const values = handler.getFeedValues(feed.feedId());

    if (values && feed.type() === 'Dimension') {
      adapter.addAnalysisAxis({ index, values: values as LabelColumn[] });
    } else if (values) {
      adapter.addMeasureValuesGroup({ index, values: values as MeasureColumn[] });
    }
  }
  return adapter;
}

/** The members of a feed are those of a single axis, whatever else it may have. */
function refuseTwoAxes(feed: Feed): void {
  const axes = new Set(feed.data().filter((item) => item instanceof AnalysisAxis));
  if (axes.size > 1) {
    refuse('IDS_ERROR_NOT_MEET_NUMBER_OF_FEED', feed.feedId());
  }
}

export default createDataAdapter;
