/*
 * Supplies the default settings of the chart frame as a provider whose function builds the record
 * on request. The switches say which parts the frame offers, with annotations off by default, and
 * the nested record gathers the default settings of those parts.
 */
import GlobalConfig, { type ConfigProvider } from '../common/config/GlobalConfig.ts';

const VizFrameConfig: ConfigProvider = {
  // Being a function, it hands each caller a new record with its own nested one. The settings
  // under controls are asked for even where the switch of that part is false.
  instance: () => ({
    enableAnnotation: false,
    enableAnnotationControl: false,
    enableContextMenu: true,
    enableFilterMenu: true,
    enableFilterBar: true,
    enableTitleEditor: true,
    enableSettingButton: true,
    enableFullScreenButton: true,
    enablePlayControl: true,
    useInfoChart: false,
    controls: {
      chart: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART),
      filterBar: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_FILTERBAR0),
      contextMenu: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CONTEXTMENU),
      annotation: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_ANNOTATION),
      annotationControl: GlobalConfig.defaultUIConfig(
        GlobalConfig.DEFAULT_UICONFIG_TYPE_ANNOTATIONCONTROL,
      ),
      settingButton: GlobalConfig.defaultUIConfig(GlobalConfig.DEFAULT_UICONFIG_TYPE_CUSTOMBUTTON),
      fullScreenButton: GlobalConfig.defaultUIConfig(
        GlobalConfig.DEFAULT_UICONFIG_TYPE_CUSTOMBUTTON,
      ),
    },
  }),
};

export default VizFrameConfig;
