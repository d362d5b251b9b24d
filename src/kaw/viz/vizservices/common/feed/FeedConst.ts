/** The feeds that have rules of their own, and the kinds of fields. */
const FeedConst = {
  ID_TRELLIS_ROW: 'trellisRow',
  ID_TRELLIS_COLUMN: 'trellisColumn',
  ID_DATAFRAME: 'dataFrame',
  ID_TIME_AXIS: 'timeAxis',
  ID_WATERFALL_TYPE: 'waterfallType',
  ID_MND: 'MND',
  TYPE_DIMENSION: 'Dimension',
  TYPE_MEASURE: 'Measure',
  TYPE_MND: 'MND',
  DATA_TYPE_STRING: 'String',
  DATA_TYPE_NUMBER: 'Number',
  DATA_TYPE_DATE: 'Date',
} as const;

export default FeedConst;
