/*
 * Supplies the builder's defaults: a column chart, a visible header and the settings of its three
 * controls. Those are looked up when instance() is called, not when the module loads.
 */
import GlobalConfig, { type ConfigProvider } from '../common/config/GlobalConfig.ts';
import ChartConst from '../common/constants/ChartConst.ts';

const VizBuilderConfig: ConfigProvider = {
  instance: () => ({
    defaultVizType: ChartConst.TYPE_COLUMN,
    header: { visible: true },
    controls: {
      switchBar: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_SWITCHBAR),
      feedingPanel: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FEEDING),
      mapBuilder: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_MAPBUILDER),
    },
  }),
};

export default VizBuilderConfig;
