import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

/** What the views of a chart tell the chart control, and that its hosts. */
export class ChartEvent<Data = unknown> extends Event<Data> {
  static readonly CHANGED_SELECTED_DATA = 'changeSelectedData';
  /** An event of the engine's chart. */
  static readonly TRIGGER_ZARN_EVENT = 'triggerZARNEvent';
  static readonly CHART_CHANGING = 'ChartChanging';
  static readonly CHART_CHANGED = 'ChartChanged';
  static readonly ZARN_INITIALIZED = 'ZARNChartInitialized';
  static readonly CLICK_FILTER_BUTTON = 'clickFilterButton';
  static readonly CLICK_EXCLUDE_BUTTON = 'clickExcludeButton';
  static readonly CLICK_DRILLDOWN_BUTTON = 'clickDrillDownButton';
  static readonly CHANGE_FEEDING = 'changeFeeding';
  static readonly ANALYSIS_DROPPED = 'analysisDropped';
  static readonly TITLE_CHANGED = 'TitleChanged';
  static readonly VIZTYPE_CHANGED = 'vizTypeChanged';
  static readonly VIZ_VIEW_CHANGED = 'vizViewChanged';
  static readonly SELECT_PROPERTY_ZONE = 'selectPropertyZone';
  static readonly PROPERTY_ZONES_CHANGED = 'propertyZonesChanged';
  static readonly ESRI_CUSTOMIZED_SERVICE_CHANGED = 'esriCustomizedServiceChanged';
  /** Its data is an event that the chart control raises as its own. */
  static readonly DISPATCH_PROPERTY_EVENT = 'dispatchPropertyEvent';

  static {
    className(this, 'kaw.viz.controls.chart.views.ChartEvent');
  }
}
export default ChartEvent;
