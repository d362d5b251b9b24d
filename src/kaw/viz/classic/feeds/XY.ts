/*
 * Builds the feeds for charts with two value axes: axis labels and primary values are required,
 * colour and secondary values optional. The aaIndex values do not follow the order of listing.
 */
import Constants from '../data/feed/Constants.ts';
import define from './define.ts';

const { dimension, measure, set } = define;
const { INF } = Constants.Constraints;

export default set(
  'xy',
  dimension('regionColor', 'IDS_REGIONCOLOR', { min: 0, max: 2, aaIndex: 2, acceptMND: 1 }),
  dimension('axisLabels', 'IDS_AXISLABELS', { min: 1, max: 2, aaIndex: 1, acceptMND: 0 }),
  measure('primaryValues', 'IDS_PRIMARYVALUES', { min: 1, max: INF, mgIndex: 1 }),
  measure('secondaryValues', 'IDS_SECONDARYVALUES', { min: 0, max: INF, mgIndex: 2 }),
);
