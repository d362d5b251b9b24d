import CrosstableDataset from '../../api/data/CrosstableDataset.ts';
import type { FeedItem as AuthoringItem } from '../../controls/common/feeds/FeedItem.ts';
import ChartTypeUtil from '../../controls/common/utils/ChartTypeUtil.ts';
import InfoChartIds from '../../controls/common/utils/InfoChartIds.ts';
import type { GroupConfig } from '../../controls/switchbar/parseGroups.ts';
import SwitchBarConfig from '../../controls/switchbar/SwitchBarConfig.ts';
import FeedHelper from '../controls/common/feeds/FeedHelper.ts';
import { FeedItem } from '../controls/common/feeds/FeedItem.ts';
import type { Dataset } from '../data/Dataset.ts';
import { FlattenedDataset } from '../data/FlattenedDataset.ts';
import fedTable from './fedTable.ts';

/** What the container of the authoring library makes of its own settings. */
const containerUtil = {
  getFeedInstances: (feeds: readonly FeedItem[]): AuthoringItem[] =>
    FeedItem.toVizControlsFmt(feeds).filter((feed) => !!feed),

  /** Null has placeholders drawn, until the chart type has all that it needs. */
  // biome-ignore lint/suspicious/noExplicitAny: a dataset of either engine
  getFakedDataInstance(type: string, data: unknown, feeds: readonly FeedItem[]): any {
    const isReady = !isDataset(data) || data.isReady();
    if (!data || !isReady || !isComplete(type, feeds)) {
      return null;
    }
    if (!isDataset(data)) {
      return data;
    }
    const [isInfo, isGeo] = [InfoChartIds.isInfoChart(type), ChartTypeUtil.isGeo(type)];
    if (data instanceof FlattenedDataset && !data.hasRows() && !isInfo) {
      // a chart whose empty table is a cross table says that no data matches
      return isGeo ? null : new CrosstableDataset();
    }
    if (data instanceof FlattenedDataset && !isGeo) {
      return fedTable(isInfo ? 'flat' : 'cross', { type, data, feeds });
    }
    return isInfo || isGeo
      ? data.getVIZFlatDataset?.()
      : (data.getVIZCrossDataset?.() ?? data.getRawDataset?.());
  },

  getSwitchBarGroups: (): GroupConfig[] => SwitchBarConfig.instance().groups,
};

export default containerUtil;

function isDataset(data: unknown): data is Dataset {
  return typeof (data as Dataset | null)?.isReady === 'function';
}

/** Both engines' charts are fed alike. */
function isComplete(type: string, feeds: readonly FeedItem[]): boolean {
  const classicType = InfoChartIds.getVizType(type) ?? type;
  const definitions = [...(FeedHelper.getFeedDefsMap(classicType)?.values() ?? [])] as {
    id: string;
    min?: number;
  }[];
  const countOf = (id: string) =>
    feeds.find((feed) => feed.getUid() === id)?.getValues()?.length ?? 0;
  return feeds.length > 0 && definitions.every(({ id, min = 0 }) => countOf(id) >= min);
}
