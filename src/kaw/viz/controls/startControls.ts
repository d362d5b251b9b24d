import startClassicEngine from '../classic/startEngine.ts';
import publish from '../moduleloader/publish.ts';
import VizBuilderConfig from './builder/VizBuilderConfig.ts';
import ChartUIConfig from './chart/config/ChartUIConfig.ts';
import GlobalConfig, { type ConfigProvider } from './common/config/GlobalConfig.ts';
import FeedingPanelConfig from './feeding/FeedingPanelConfig.ts';
import MapBuilderConfig from './mapbuilder/MapBuilderConfig.ts';
import registerGenerators from './plugins/infochart/registerGenerators.ts';
import publicInterface from './publicInterface.ts';
import SwitchBarConfig from './switchbar/SwitchBarConfig.ts';
import registerGhostTemplate from './TemplateLoader.ts';
import './builder/texts.ts';
import './chart/texts.ts';
import './common/texts.ts';

/** The default configurations, by the keys of the controls that ask for them. */
const CONFIGS: Readonly<Record<string, ConfigProvider>> = {
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_BUILDER]: VizBuilderConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART]: ChartUIConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_FEEDING]: FeedingPanelConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_MAPBUILDER]: MapBuilderConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_SWITCHBAR]: SwitchBarConfig,
};

let isStarted = false;

/** Makes the authoring controls ready for use, with the engines that draw for them. */
function startControls(): void {
  if (isStarted) {
    return;
  }
  isStarted = true;

  startClassicEngine();
  registerGhostTemplate();
  registerGenerators();
  for (const [key, provider] of Object.entries(CONFIGS)) {
    GlobalConfig.registerUIConfig(key, provider);
  }
  for (const [name, value] of Object.entries(publicInterface)) {
    publish(`kaw.viz.controls.${name}`, value);
  }
}

export default startControls;
