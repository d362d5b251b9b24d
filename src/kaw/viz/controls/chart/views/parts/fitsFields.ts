import type FlatTableDataset from '../../../../api/data/FlatTableDataset.ts';
import FeedUtils from '../../../common/feeds/FeedUtils.ts';
import type { InfoFeeding } from '../../../common/utils/InfoChartUtil.ts';
import InfoChartUtil from '../../../common/utils/InfoChartUtil.ts';

/** Whether the data has the fields that are fed, and the feeds of an info chart have enough of them. */
function fitsFields(type: string, data: Partial<FlatTableDataset>, feeding: InfoFeeding): boolean {
  const ids = Object.values(feeding).flat();
  const hasField = (id: string) =>
    id === InfoChartUtil.MEASURE_NAMES || !!data.metadata?.(id)?.length;

  return (
    ids.every(hasField) &&
    (FeedUtils.getVizFeeds(type) ?? []).every(
      ({ id, min = 0 }) => (feeding[id]?.length ?? 0) >= min,
    )
  );
}

export default fitsFields;
