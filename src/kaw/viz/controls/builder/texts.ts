/*
 * Maps text keys to the English words shown by the builder, the feeding controls, the switch bar
 * and the map builder, and registers them while the module is being evaluated. Importing it is
 * therefore enough, and no call is needed. The keys are the contract with the code that looks
 * texts up, so a key must not be renamed here alone. Several keys share one wording, such as the
 * "Measures" of the feeding panel and of the feed list; they stay separate so that one can change
 * without the other.
 */
import EngineTexts from '../../framework/common/lang/LangManager.ts';

/** The English texts of the builder and its controls. */
const texts = {
  VIZ_CONTROLS_API_PARAMETER_ERROR: 'This value cannot be used here.',

  VIZ_FEEDING_MEASURES: 'Measures',
  VIZ_FEEDING_DIMENSIONS: 'Dimensions',
  VIZ_FEEDING_SUBTOTALS: 'Subtotals',
  VIZ_FEEDING_TRELLIS: 'Trellis',
  VIZ_COMMON_ANIMATION: 'Animation',
  VIZ_FEEDLIST_MEASURES: 'Measures',
  VIZ_FEEDLIST_DIMENSIONS: 'Dimensions',
  VIZ_FEEDLIST_SUBTOTALS: 'Subtotals',
  VIZ_FEEDLIST_GEOGRAPHIES: 'Geographies',
  VIZ_COMMON_TOTAL_OF: 'Total of',
  VIZ_COMMON_SUM_OF: 'Sum of',
  VIZ_COMMON_MIN_OF: 'Minimum of',
  VIZ_COMMON_MAX_OF: 'Maximum of',
  VIZ_COMMON_COUNT_OF: 'Count of',
  VIZ_COMMON_AVERAGE_OF: 'Average of',

  VIZ_SWITCHBAR_BAR_COLUMN_CHARTS: 'Bar and Column Charts',
  VIZ_SWITCHBAR_LINE_CHARTS: 'Line Charts',
  VIZ_SWITCHBAR_PIE_CHARTS: 'Pie Charts',
  VIZ_SWITCHBAR_GEO_CHARTS: 'Geographic Charts',
  VIZ_SWITCHBAR_SCATTER_CHARTS: 'Scatter Charts',
  VIZ_SWITCHBAR_MAP_CHARTS: 'Map Charts',
  VIZ_SWITCHBAR_TABLES: 'Tables',
  VIZ_SWITCHBAR_NUMBER_CHARTS: 'Number Charts',
  VIZ_SWITCHBAR_OTHER_CHARTS: 'Other Charts',

  VIZ_MAPBUILDER_ADD_NEW_LAYER: 'Add Layer',
  VIZ_MAPBUILDER_IMPORT_ESRI_CUSTOM_SERVICE: 'Choose a Map Service',
  VIZ_MAPBUILDER_ESRI_CUSTOM_SERVICE: 'Map Service',
  VIZ_MAPBUILDER_BASE_MAP_NAME: 'Base Map',
  VIZ_MAPBUILDER_NOT_SUPPORT_ERROR: 'A layer of this kind is not supported.',
  VIZ_MAPBUILDER_DATA_POINTS: 'Data Points',
  VIZ_MAPBUILDER_CHOROPLETH: 'Choropleth',
  VIZ_MAPBUILDER_BUBBLE: 'Bubble',
  VIZ_MAPBUILDER_MARKER: 'Marker',
  VIZ_MAPBUILDER_COLOR: 'Color',
  VIZ_MAPBUILDER_SIZE: 'Size',
  VIZ_MAPBUILDER_LOCATION: 'Location',
  VIZ_MAPBUILDER_SHOW_LEGEND: 'Show Legend',
  VIZ_MAPBUILDER_MARKER_CLUSTER: 'Cluster Markers',
  VIZ_MAPBUILDER_BUBBLE_CLUSTER: 'Cluster Bubbles',
  VIZ_MAPBUILDER_MAP: 'Map',
  VIZ_MAPBUILDER_PROVIDERS: 'Provider',
  VIZ_MAPBUILDER_ESRI_MAP_STYLE_MAP: 'Map',
  VIZ_MAPBUILDER_ESRI_MAP_STYLE_SATELLITE: 'Satellite',
  VIZ_MAPBUILDER_ESRI_MAP_STYLE_TERRAIN: 'Terrain',
  VIZ_MAPBUILDER_ESRI_MAP_STYLE_STREETS: 'Streets',
  VIZ_MAPBUILDER_MOVEUP: 'Move Up',
  VIZ_MAPBUILDER_MOVEDOWN: 'Move Down',
  VIZ_MAPBUILDER_DELETE: 'Delete',
  VIZ_MAPBUILDER_DELETE_GEO_LAYER: 'Delete this layer',
};

// Passes on the whole table at once, so a new entry above needs no further step. None of the texts
// holds a placeholder; "Sum of" and its like are plain beginnings of a phrase.
EngineTexts.registerEnglish(texts);

export default texts;
