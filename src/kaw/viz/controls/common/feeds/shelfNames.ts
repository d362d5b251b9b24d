/**
 * The text keys of the shelves' captions, by feed. Where it depends on the axes there are several. Feeds
 * of two chart types that have the same entry are the same shelf to the author.
 */
const VALUES = ['VIZ_SHELF_Y_AXIS', 'VIZ_SHELF_X_AXIS', 'VIZ_SHELF_Y_AXIS1', 'VIZ_SHELF_X_AXIS1'];
const SECOND_VALUES = ['VIZ_SHELF_Y_AXIS2', 'VIZ_SHELF_Y_AXIS', 'VIZ_SHELF_X_AXIS2'];
const CATEGORIES = ['VIZ_SHELF_X_AXIS', 'VIZ_SHELF_Y_AXIS'];

const shelfNames: Readonly<Record<string, string | readonly string[]>> = {
  // charts with axes
  primaryValues: VALUES,
  secondaryValues: SECOND_VALUES,
  axisLabels: CATEGORIES,
  regionColor: 'VIZ_SHELF_COLOR',
  regionShape: 'VIZ_SHELF_SHAPE',
  bubbleWidth: 'VIZ_SHELF_BUBBLE_WIDTH',
  bubbleHeight: 'VIZ_SHELF_BUBBLE_HEIGHT',
  targetValues: 'VIZ_SHELF_TARGET',
  referenceValues: 'VIZ_SHELF_REFERENCE',

  // pies
  pieSectorColor: 'VIZ_SHELF_COLOR',
  pieSectorSize: 'VIZ_SHELF_SECTOR_SIZE',
  pieDepthSize: 'VIZ_SHELF_SECTOR_DEPTH',

  // others
  mainLabelAxis: 'VIZ_SHELF_MAIN_LABELS',
  secondaryLabelAxis: 'VIZ_SHELF_SECOND_LABELS',
  rectangleColor: 'VIZ_SHELF_RECTANGLE_COLOR',
  rectangleTitle: 'VIZ_SHELF_RECTANGLE_TITLE',
  rectangleWeight: 'VIZ_SHELF_RECTANGLE_WEIGHT',
  radarAxes: 'VIZ_SHELF_RADAR_AXES',
  radarAxesValues: 'VIZ_SHELF_RADAR_VALUES',
  link: 'VIZ_SHELF_LINK',
  tagName: 'VIZ_SHELF_TAG_NAME',
  tagWeight: 'VIZ_SHELF_TAG_WEIGHT',
  tagFamily: 'VIZ_SHELF_TAG_FAMILY',
  treeNode: 'VIZ_SHELF_TREE_NODE',
  value: 'VIZ_SHELF_VALUE',

  // tables and trellis
  rows: 'VIZ_SHELF_ROWS',
  columns: 'VIZ_SHELF_COLUMNS',
  r_subtotals: 'VIZ_SHELF_ROW_SUBTOTALS',
  c_subtotals: 'VIZ_SHELF_COLUMN_SUBTOTALS',
  'multiplier.rows': 'VIZ_COMMON_TRELLIS_ROWS',
  'multiplier.columns': 'VIZ_COMMON_TRELLIS_COLUMNS',
  geoFeatures: 'VIZ_SHELF_GEOGRAPHY',
};

export default shelfNames;
