/** The engine's own texts. An error's text begins with its code; "[50060]" stands for invalid data. */
const englishTexts = {
  // in the picture
  IDS_DEFAULTCHARTTITLE: 'Title of Chart',
  IDS_DEFAULTMND: 'All Measures',
  IDS_ISNOVALUE: 'No value',
  IDS_LEGEND_TITLE: 'Legend',
  IDS_DAY: 'Day',
  IDS_TRENDLINE_LINEAR: 'Linear',
  IDS_END_OF_PERIOD: 'End of Period',
  IDS_SEMANTIC_RANGE: 'Semantic Range {0}',
  IDS_SEMANTIC_OTHERS: 'Others',
  IDS_SEMANTICTOTAL: 'Total',
  IDS_INCREASING: 'Increasing',
  IDS_DECREASING: 'Decreasing',
  IDS_ABOVE_IS_GOOD: 'Above is good',
  IDS_BELOW_IS_BAD: 'Below is bad',

  // the chart types
  IDS_COLUMN_CHART: 'Column Chart',
  IDS_BAR_CHART: 'Bar Chart',
  IDS_STACKED_COLUMN_CHART: 'Stacked Column Chart',
  IDS_STACKED_BAR_CHART: 'Stacked Bar Chart',
  IDS_100_STACKED_COLUMN_CHART: '100% Stacked Column Chart',
  IDS_100_STACKED_BAR_CHART: '100% Stacked Bar Chart',
  IDS_LINE_CHART: 'Line Chart',
  IDS_HORIZONTAL_LINE_CHART: 'Horizontal Line Chart',
  IDS_PIE_CHART: 'Pie Chart',
  IDS_DONUT_CHART: 'Donut Chart',

  // the public interface
  IDS_WARN_PARAMETER_NOT_CORRECT: 'The parameters are not correct.',
  IDS_ERROR_CHART_OPTIONS: '[50012] - A chart needs a type and a container.',
  IDS_WARN_LOCALE_NOT_CORRECT: 'The locale is not correct.',

  // the chart control and its libraries
  IDS_ERROR_ISNODATA: 'No data',
  IDS_ERROR_INVALIDE_DATA: 'Invalid data',
  IDS_ERROR_INVALIDE_DATA_DESCRIPTION: 'Some data does not fit this type of chart.',
  IDS_ERROR_INVALIDE_DATA_MULTIPLEUNITS: 'The values of a measure have different units.',
  VIZ_FRAME_CONTROL_LOAD_ERROR: 'Failed to load the control object {0}.',
  VIZ_FRAME_INVALID: 'Invalid VizFrame instance.',
  VIZ_FRAME_DESTORYED: 'VizFrame instance was destroyed.',
  VIZ_SERVICES_INVALID_PARAMETER: 'Invalid Parameter.',

  // registries and extensions
  IDS_ERROR_NODE_DIV_IN_SVG: '[50030] - A part that is drawn as HTML cannot stand inside SVG.',
  IDS_ERROR_CATEGORY_NAME_NOT_EMPTY: '[50001] - The name of a category must not be empty.',
  IDS_ERROR_EXIST_CATEGORY_NAME: '[50002] - The category "{0}" exists already.',
  IDS_ERROR_CATEGORY_FACTORY_MUST_BE_FUNCTION:
    '[50003] - The factory of a category must be a function.',
  IDS_ERROR_NOT_REGISTER_UNDEFINED_OBJECT: '[50004] - An undefined object cannot be registered.',
  IDS_ERROR_NOT_REGISTER_WITHOUT_VALID_ID:
    '[50006] - An object without a valid id cannot be registered.',
  IDS_ERROR_ALREADY_EXIST_IN_CATEGORY: '[50007] - "{0}" exists already in the category "{1}".',
  IDS_ERROR_CAN_NOT_FIND_CATEGORY: '[50008] - "{0}" cannot be found in the category "{1}".',
  IDS_ERROR_CUSTOMIZATION_ID:
    '[50009] - The customization "{0}" does not support the chart type "{1}".',
  IDS_ERROR_BUNDLE_VERSION_DOES_NOT_MATCH:
    '[50010] - "{0}" was saved with version {1}, but version {2} is installed.',
  IDS_WRONG_EXTENSIONVERSION: '[50011] - The extension does not fit this version of the charts.',

  // data and bindings
  IDS_ERROR_FLATTABLE_INVALID_DATA_PARAM: '[50020] - A flat table needs metadata with fields.',
  IDS_ERROR_DATE_HAVE_INVALID_FORMAT: '[50021] - A value of the time axis is not a valid date.',
  IDS_ERROR_NOT_ACCEPT_2_OR_MORE_AXES: '[50022] - A cross table has at most two analysis axes.',
  IDS_ERROR_AXIS_INDEX_SHOULD_BE_1_OR_2: '[50023] - The index of an analysis axis must be 1 or 2.',
  IDS_ERROR_AXIS_ALREADY_EXIST: '[50024] - The analysis axis {0} exists already.',
  IDS_ERROR_DIMENSION_NOT_ZERO: '[50025] - An analysis axis needs at least one dimension.',
  IDS_ERROR_DIMENSION_WRONG_LABELS_COUNT:
    '[50026] - The dimension "{0}" has the wrong number of labels.',
  IDS_ERROR_DIMENSION_WRONG_COUNT: '[50027] - The dimension "{0}" has the wrong number of infos.',
  IDS_ERROR_WRONG_VALUES_COUNT_IN_AA1: '[50028] - Each row of the measure "{0}" needs {1} values.',
  IDS_ERROR_WRONG_VALUES_COUNT_IN_AA2: '[50029] - The measure "{0}" needs {1} rows.',
  IDS_ERROR_WRONG_FEED_TYPE_IN_DEFINTION:
    '[50030] - The feed "{0}" is defined with an unknown type.',
  IDS_ERROR_WRONG_AXIS_INDEX: '[50032] - The axis index of the feed "{0}" must be 1 or more.',
  IDS_ERROR_WRONG_MEASURE_AXIS_INDEX:
    '[50033] - The group index of the feed "{0}" must be 1 or more.',
  IDS_ERROR_NO_FEED_ID: '[50034] - A feeding needs the id of a feed.',
  IDS_ERROR_INVALID_FEEDING_NUMBER: '[50035] - The chart has no feed "{0}".',
  IDS_ERROR_NO_AXIS: '[50036] - There is no analysis axis {0} for the feed "{1}".',
  IDS_ERROR_NOT_FIND_MEASURE_GROUP: '[50037] - There is no measure group {0} for "{1}".',
  IDS_ERROR_INVALID_FEEDING: '[50038] - The feed "{0}" does not take this number of dimensions.',
  IDS_ERROR_FEED_NOT_ACCEPT_DATA: '[50039] - The feed "{0}" takes no further data.',
  IDS_ERROR_NOT_MEET_NUMBER_OF_FEED: '[50040] - The feed "{0}" has too few or too many items.',
  IDS_ERROR_NOT_ACCEPT: '[50041] - Not accepted:',
  IDS_ERROR_DIMENSION_NOT_FOUND: '[50042] - There is no set of dimensions {0}.',
  IDS_ERROR_WRONG_TYPE: '[50043] - The dataset is of the wrong type.',
  IDS_ALREADY_EXISTS: 'exists already',
  IDS_FEED: 'feed',
  IDS_ERROR_INVALID_BINDING: '[50005] - The data binding is not valid: {0}',
};

/**
 * LangManager copies these entries once into its map for "en", the last place a lookup tries; a
 * key without a text there comes back as the key itself. The code in brackets must stay at the
 * very start of a text, because getLogMessageByID compares beginnings and takes the first match in
 * the order written here: 50012 finds IDS_ERROR_CHART_OPTIONS, whose key is then looked up in the
 * current language. A translation has to keep the numbers of the placeholders, since getLogMessage
 * passes its values by position. Packages registered for another language leave a text from here
 * as it is, while those registered as English replace it.
 */
export default englishTexts;
