/*
 * Start-up of the authoring controls: one call to the default export starts the classic engine,
 * registers templates and generators, files a default configuration provider for each control key
 * and publishes the public interface. The text modules are imported for their side effects alone,
 * so they run when this module loads, before any call.
 */
import startClassicEngine from '../classic/startEngine.ts';
import publish from '../moduleloader/publish.ts';
import AnnotationConfig from './annotation/AnnotationConfig.ts';
import AnnotationControlConfig from './annotationcontrol/AnnotationControlConfig.ts';
import VizBuilderConfig from './builder/VizBuilderConfig.ts';
import ChartUIConfig from './chart/config/ChartUIConfig.ts';
import GlobalConfig, { type ConfigProvider } from './common/config/GlobalConfig.ts';
import ContextMenuConfig from './contextmenu/ContextMenuConfig.ts';
import CustomButtonConfig from './custombutton/CustomButtonConfig.ts';
import FeedingPanelConfig from './feeding/FeedingPanelConfig.ts';
import FilterBarConfig from './filterbar/FilterBarConfig.ts';
import CompactFilterBarConfig from './filterbar0/FilterBarConfig.ts';
import VizFrameConfig from './frame/VizFrameConfig.ts';
import MapBuilderConfig from './mapbuilder/MapBuilderConfig.ts';
import registerGenerators from './plugins/infochart/registerGenerators.ts';
import PropertyEditorConfig from './propertyeditor/PropertyEditorConfig.ts';
import publicInterface from './publicInterface.ts';
import SwitchBarConfig from './switchbar/SwitchBarConfig.ts';
import registerTemplates from './TemplateLoader.ts';
import './builder/texts.ts';
import './chart/texts.ts';
import './common/texts.ts';
import './frame/texts.ts';
import './propertyeditor/texts.ts';

/** The default configurations, by the keys of the controls that ask for them. */
const CONFIGS: Readonly<Record<string, ConfigProvider>> = {
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_ANNOTATION]: AnnotationConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_ANNOTATIONCONTROL]: AnnotationControlConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_BUILDER]: VizBuilderConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_CHART]: ChartUIConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_CONTEXTMENU]: ContextMenuConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_CUSTOMBUTTON]: CustomButtonConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_FEEDING]: FeedingPanelConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_FILTERBAR]: FilterBarConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_FILTERBAR0]: CompactFilterBarConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_FRAME]: VizFrameConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_MAPBUILDER]: MapBuilderConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_PROPERTYEDITOR]: PropertyEditorConfig,
  [GlobalConfig.DEFAULT_UICONFIG_TYPE_SWITCHBAR]: SwitchBarConfig,
};

/**
 * Shared by all callers of this module, so the steps run for the first of them only.
 */
let isStarted = false;

/** Makes the authoring controls ready for use, with the engines that draw for them. */
function startControls(): void {
  if (isStarted) {
    return;
  }
  // Set before the work starts, so a call that comes from within one of the steps returns at once.
  // It also stays set when a step throws; a later call does not retry.
  isStarted = true;

  startClassicEngine();
  registerTemplates();
  registerGenerators();
  // The provider is registered, not a finished configuration. SwitchBarConfig, for one, looks up
  // its captions when instance() is called, not here.
  for (const [key, provider] of Object.entries(CONFIGS)) {
    GlobalConfig.registerUIConfig(key, provider);
  }
  // An entry with the key SwitchBar would be published as kaw.viz.controls.SwitchBar, so renaming
  // a key changes the public name.
  for (const [name, value] of Object.entries(publicInterface)) {
    publish(`kaw.viz.controls.${name}`, value);
  }
}

export default startControls;
