/** The events that the frame shares with its context menu and filter bars. */
const EventTypeConst = {
  VC_CHANGE_VIZ_TYPE: 'vc-changeVizType',
  PRESS_FILTER_BUTTON: 'vc-filter',
  PRESS_EXCLUDE_BUTTON: 'vc-exclude',
  PRESS_DRILLDOWN_BUTTON: 'vc-drillDown',
  SELECT_SHOW_LEGEND: 'vc-showLegend',
  SELECT_SHOW_DATALABELS: 'vc-showDataLabels',
  SELECT_CHANGE_DIRECTION: 'vc-changeDirection',
  SELECT_CHANGE_STACKING: 'vc-changeStacking',
  SELECT_INSERT_COMMENT: 'vc-insertComment',
  SELECT_CHART_EDITOR: 'vc-chartEditor',
  SHOW_MESSAGE: 'vc-showMessage',
  CLEAR_MESSAGE: 'vc-clearMessage',
  VIZ_DEFINITION_CHANGED: 'vizDefinitionChanged',
  REQUEST_FILTER_VALUES: 'requestFilterValues',
} as const;

/**
 * EventDispatcher files listeners under the exact string, so whoever raises an event and whoever
 * listens must use the same entry. The last two values have no `vc-` in front, so that cannot
 * serve to recognise them all.
 */
export default EventTypeConst;
