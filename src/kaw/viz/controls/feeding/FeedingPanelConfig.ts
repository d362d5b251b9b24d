import type { ConfigProvider } from '../common/config/GlobalConfig.ts';
import ChartConst from '../common/constants/ChartConst.ts';

const FeedingPanelConfig: ConfigProvider = {
  instance: () => ({
    /** Otherwise the host offers the objects that can be added. */
    useBuildInFeedList: true,
    defaultVizType: ChartConst.TYPE_COLUMN,
    enableTrellis: true,
  }),
};

export default FeedingPanelConfig;
