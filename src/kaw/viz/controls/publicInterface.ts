/*
 * Maps dotted names to the classes and helpers that the controls offer to code outside the module
 * system. Each key is the import path below this folder with dots for slashes, so
 * './chart/Chart.ts' is found under 'chart.Chart'. The keys are plain strings and the values are
 * typed as unknown, so the compiler notices neither a misspelt key nor a host that still uses a
 * renamed one. Importing this table also loads each listed module, along with whatever those
 * modules run on load.
 */
import AnnotationItem from './annotationcontrol/AnnotationItem.ts';
import VizBuilder from './builder/VizBuilder.ts';
import Chart from './chart/Chart.ts';
import GlobalConfig from './common/config/GlobalConfig.ts';
import AnalysisObject from './common/feeds/AnalysisObject.ts';
import AnalyticalType from './common/feeds/AnalyticalType.ts';
import FeedItem from './common/feeds/FeedItem.ts';
import FeedItemType from './common/feeds/FeedItemType.ts';
import HierarchyLevelObject from './common/feeds/HierarchyLevelObject.ts';
import Serialization from './common/utils/Serialization.ts';
import FeedingPanel from './feeding/FeedingPanel.ts';
import FilterBar from './filterbar/FilterBar.ts';
import FilterItem from './filterbar/FilterItem.ts';
import VizFrame from './frame/VizFrame.ts';
import MapBuilder from './mapbuilder/MapBuilder.ts';
import PopOver from './popover/PopOver.ts';
import PropertyEditor from './propertyeditor/PropertyEditor.ts';
import SwitchBar from './switchbar/SwitchBar.ts';

/** What hosts reach by its global name, which begins with "kaw.viz.controls". */
const publicInterface: Readonly<Record<string, unknown>> = {
  'annotationcontrol.AnnotationItem': AnnotationItem,
  'builder.VizBuilder': VizBuilder,
  'chart.Chart': Chart,
  'common.config.GlobalConfig': GlobalConfig,
  'common.feeds.AnalysisObject': AnalysisObject,
  'common.feeds.AnalyticalType': AnalyticalType,
  'common.feeds.FeedItem': FeedItem,
  'common.feeds.FeedItemType': FeedItemType,
  'common.feeds.HierarchyLevelObject': HierarchyLevelObject,
  'common.utils.Serialization': Serialization,
  'feeding.FeedingPanel': FeedingPanel,
  'filterbar.FilterBar': FilterBar,
  'filterbar.FilterItem': FilterItem,
  'frame.VizFrame': VizFrame,
  'mapbuilder.MapBuilder': MapBuilder,
  'popover.PopOver': PopOver,
  'propertyeditor.PropertyEditor': PropertyEditor,
  'switchbar.SwitchBar': SwitchBar,
};

/**
 * Readonly binds only at compile time; the object is not frozen, and whoever imports it shares
 * this one instance.
 */
export default publicInterface;
