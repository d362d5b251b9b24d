/*
 * Builds the feeds for scatter matrices: at least two measures share one feed without a fixed
 * upper limit, and colour and shape are optional.
 */
import Constants from '../data/feed/Constants.ts';
import define from './define.ts';

const { dimension, measure, set } = define;
const { INF } = Constants.Constraints;

export default set(
  'scattermatrix',
  dimension('regionColor', 'IDS_REGIONCOLOR', { min: 0, max: 1, aaIndex: 1, acceptMND: -1 }),
  dimension('regionShape', 'IDS_REGIONSHAPE', { min: 0, max: 1, aaIndex: 2, acceptMND: -1 }),
  measure('primaryValues', 'IDS_PRIMARYVALUES', { min: 2, max: INF, mgIndex: 1 }),
);
