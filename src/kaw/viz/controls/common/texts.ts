/*
 * Holds English texts by key and registers them with EngineTexts as soon as the module is loaded,
 * so an import is enough to make them known. The keys are what sets the entries apart, since
 * different keys may share a text: VIZ_SHELF_X_AXIS and VIZ_SHELF_MAIN_LABELS both read "X-Axis".
 */
import EngineTexts from '../../framework/common/lang/LangManager.ts';

/** The English texts that the authoring controls share. Each family brings those of its own. */
const texts = {
  VIZ_COMMON_TABLE_TEXT: 'Table',
  VIZ_COMMON_CROSSTAB_TEXT: 'Cross Table',
  VIZ_COMMON_MEASURE_NAMES: 'Measures',
  VIZ_COMMON_TRELLIS_ROWS: 'Trellis Rows',
  VIZ_COMMON_TRELLIS_COLUMNS: 'Trellis Columns',
  VIZ_COMMON_BETWEEN: 'between',
  VIZ_COMMON_SERIALIZATION_FAILED: 'The package cannot be changed: ',
  VIZ_COMMON_INVALID_SERIALIZATION_PACKAGE: 'its data is of an unknown kind.',

  // shelves
  VIZ_SHELF_ADD: 'Add',
  VIZ_SHELF_REMOVE: 'Remove',
  VIZ_SHELF_OPTIONS: 'Options',
  VIZ_SHELF_X_AXIS: 'X-Axis',
  VIZ_SHELF_Y_AXIS: 'Y-Axis',
  VIZ_SHELF_X_AXIS1: 'X-Axis 1',
  VIZ_SHELF_X_AXIS2: 'X-Axis 2',
  VIZ_SHELF_Y_AXIS1: 'Y-Axis 1',
  VIZ_SHELF_Y_AXIS2: 'Y-Axis 2',
  VIZ_SHELF_COLOR: 'Color',
  VIZ_SHELF_SHAPE: 'Shape',
  VIZ_SHELF_BUBBLE_WIDTH: 'Bubble Width',
  VIZ_SHELF_BUBBLE_HEIGHT: 'Bubble Height',
  VIZ_SHELF_TARGET: 'Target Values',
  VIZ_SHELF_REFERENCE: 'Reference Values',
  VIZ_SHELF_SECTOR_SIZE: 'Size',
  VIZ_SHELF_SECTOR_DEPTH: 'Depth',
  VIZ_SHELF_MAIN_LABELS: 'X-Axis',
  VIZ_SHELF_SECOND_LABELS: 'Y-Axis',
  VIZ_SHELF_RECTANGLE_COLOR: 'Rectangle Color',
  VIZ_SHELF_RECTANGLE_TITLE: 'Rectangle Title',
  VIZ_SHELF_RECTANGLE_WEIGHT: 'Rectangle Size',
  VIZ_SHELF_RADAR_AXES: 'Radar Axes',
  VIZ_SHELF_RADAR_VALUES: 'Values',
  VIZ_SHELF_LINK: 'Nodes',
  VIZ_SHELF_TAG_NAME: 'Words',
  VIZ_SHELF_TAG_WEIGHT: 'Word Size',
  VIZ_SHELF_TAG_FAMILY: 'Word Color',
  VIZ_SHELF_TREE_NODE: 'Nodes',
  VIZ_SHELF_VALUE: 'Value',
  VIZ_SHELF_ROWS: 'Rows',
  VIZ_SHELF_COLUMNS: 'Columns',
  VIZ_SHELF_ROW_SUBTOTALS: 'Row Subtotals',
  VIZ_SHELF_COLUMN_SUBTOTALS: 'Column Subtotals',
  VIZ_SHELF_GEOGRAPHY: 'Geography',
};

// Runs once, on first import. A module that relies on these keys being registered has to be loaded
// after this one.
EngineTexts.registerEnglish(texts);

/**
 * The same object that was registered. Reading a text from it gives the English one directly,
 * without going through EngineTexts.
 */
export default texts;
