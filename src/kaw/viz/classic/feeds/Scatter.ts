/*
 * Builds the feeds for scatter and bubble charts: the primary and the secondary values need one
 * measure each, while colour, shape and both bubble sizes may stay empty.
 */
import define from './define.ts';

const { dimension, measure, set } = define;

export default set(
  'scatter',
  dimension('regionColor', 'IDS_REGIONCOLOR', { min: 0, max: 1, aaIndex: 1, acceptMND: -1 }),
  dimension('regionShape', 'IDS_REGIONSHAPE', { min: 0, max: 1, aaIndex: 2, acceptMND: -1 }),
  measure('primaryValues', 'IDS_PRIMARYVALUES', { min: 1, max: 1, mgIndex: 1 }),
  measure('secondaryValues', 'IDS_SECONDARYVALUES', { min: 1, max: 1, mgIndex: 2 }),
  measure('bubbleWidth', 'IDS_BUBBLEWIDTH', { min: 0, max: 1, mgIndex: 3 }),
  measure('bubbleHeight', 'IDS_BUBBLEHEIGHT', { min: 0, max: 1, mgIndex: 4 }),
);
