/*
 * Builds the feeds for tree maps: titles stack up to six dimensions, the weight is required and
 * the colour optional, though listed first.
 */
import define from './define.ts';

const { dimension, measure, set } = define;

export default set(
  'treeMap',
  dimension('rectangleTitle', 'IDS_RECTANGLETITLE', {
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
    maxStackedDims: 6,
  }),
  measure('rectangleColor', 'IDS_RECTANGLECOLOR', { min: 0, max: 1, mgIndex: 2 }),
  measure('rectangleWeight', 'IDS_RECTANGLEWEIGHT', { min: 1, max: 1, mgIndex: 1 }),
);
