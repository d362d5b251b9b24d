/*
 * Holds the English texts of the chart control under their keys and registers them with the
 * language manager of the engine as soon as the module is loaded. Importing the module is
 * therefore enough to make them known there. Some texts are openings or patterns: those that end
 * in a colon and a space leave room for a detail, and {0} and {1} mark places for values. The same
 * object is exported for reading by key.
 */
import EngineTexts from '../../framework/common/lang/LangManager.ts';

/** The English texts of the chart control. */
const texts = {
  VIZ_CHART_VIZINSTANCE_NOT_CREATED: 'the chart has not been created yet.',
  VIZ_CHART_CREATE_CHART_FAILED: 'The chart could not be drawn: ',
  VIZ_CHART_UPDATE_CHART_FAILED: 'The chart could not be updated: ',
  VIZ_CHART_UPDATE_DATA_FAILED: 'The data could not be changed: ',
  VIZ_CHART_UPDATE_CSS_FAILED: 'The styles could not be changed: ',
  VIZ_CHART_UPDATE_PROPERTIES_FAILED: 'The properties could not be changed: ',
  VIZ_CHART_UPDATE_FEEDING_FAILED: 'The feeds could not be changed: ',
  VIZ_CHART_TRIGGER_ACTION_FAILED: 'The action could not be carried out: ',
  VIZ_CHART_FEEDINGZONE_FAILED: 'The areas of the feeds could not be read: ',
  VIZ_CHART_ADD_EVENT_FAILED: 'The listener could not be added: ',
  VIZ_CHART_REMOVE_EVENT_FAILED: 'The listener could not be removed: ',
  VIZ_CHART_SELECTION_FAILED: 'The selection could not be changed: ',
  VIZ_CHART_DESCRIPTION_FAILED: 'The description could not be changed: ',
  VIZ_CHART_SERIALIZE_FAILED: 'The chart could not be saved: ',

  VIZ_CHART_INCOMPLETE_DESCRIPTION: 'Add measures and dimensions to see the chart',
  VIZ_CHART_MEASURE_INCOMPLETE_DESCRIPTION: 'Add a measure to see the chart',
  VIZ_CHART_DIMENSION_INCOMPLETE_DESCRIPTION: 'Add a dimension to see the chart',
  VIZ_CHART_GEO_INCOMPLETE_DESCRIPTION: 'Add a dimension with places to see the map',
  VIZ_CHART_NO_DATA_MATCHES_YOUR_FILTER: 'No data matches your filters',
  VIZ_CHART_TRELLIS_DISABLED_WARN: 'Charts that repeat for each member are not offered here',
  VIZ_CHART_NEGATIVE_VALUES_WARN: 'Negative Values',
  VIZ_CHART_NEGATIVE_VALUES_INFO:
    'The data holds negative values, which this chart may not be able to show.',
  VIZ_CHART_INVALID_VIZ_TYPE: 'Charts of the type "{0}" cannot be drawn here',
  VIZ_CHART_ESRI_MAP_LOG_ON: 'Signing in to the map service …',
  VIZ_CHART_ESRI_MAP_LOADING: 'Loading the map …',
  VIZ_CHART_ESRI_MAP_AUTHENTICATION_FAIL: 'The map service has refused to sign you in',
  VIZ_CHART_ESRI_SERVICES_UNACCESSIBLE: 'The map service cannot be reached',
  VIZ_CHART_IMPORT_ESRI_CUSTOM_SERVICE: 'Add a Service of Your Own',
  VIZ_CHART_NO_ESRI_SERVICE: 'You have no services that can be shown on a map.',
  VIZ_COMMON_OK: 'OK',
  VIZ_COMMON_CANCEL: 'Cancel',
  VIZ_COMMON_CLOSE: 'Close',
  VIZ_CHART_AUTO_RANGE: 'Automatic range',
  VIZ_CHART_FIXED_RANGE: 'Fixed range',
  VIZ_CHART_XAXIS_RANGE: 'Range of the X Axis',
  VIZ_CHART_YAXIS_RANGE: 'Range of the Y Axis',
  VIZ_CHART_XAXIS1_RANGE: 'Range of the X Axis 1',
  VIZ_CHART_XAXIS2_RANGE: 'Range of the X Axis 2',
  VIZ_CHART_YAXIS1_RANGE: 'Range of the Y Axis 1',
  VIZ_CHART_YAXIS2_RANGE: 'Range of the Y Axis 2',

  VIZ_CHART_TITLE_TEXT_JOIN_BY: '{0} by {1}',
  VIZ_CHART_TITLE_TEXT_JOIN_AND: 'and',
};

// Runs once, when the module is first evaluated, so the import has to come before a text is looked
// up through the engine. Keys ending in _FAILED have texts that close with a colon and a space,
// which a new one should keep. The text for a chart not yet created starts with a small letter and
// fits behind them: "The data could not be changed: the chart has not been created yet."
EngineTexts.registerEnglish(texts);

export default texts;
