/*
 * Builds the feeds for radar charts. The axes and their values are required, colour and shape are
 * optional; radarAxes has aaIndex 1 although it is listed after the other dimensions.
 */
import Constants from '../data/feed/Constants.ts';
import define from './define.ts';

const { dimension, measure, set } = define;
const { INF } = Constants.Constraints;

export default set(
  'radar',
  dimension('regionColor', 'IDS_REGIONCOLOR', { min: 0, max: 2, aaIndex: 2, acceptMND: 2 }),
  dimension('regionShape', 'IDS_REGIONSHAPE', { min: 0, max: 2, aaIndex: 3, acceptMND: 0 }),
  dimension('radarAxes', 'IDS_RADARAXES', { min: 1, max: 1, aaIndex: 1, acceptMND: 1 }),
  measure('radarAxesValues', 'IDS_RADARAXESVALUE', { min: 1, max: INF, mgIndex: 1 }),
);
