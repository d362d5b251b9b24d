/*
 * Builds the feeds for heat maps: one required label axis, a second one that may stay empty, and
 * exactly one measure for the colour.
 */
import define from './define.ts';

const { dimension, measure, set } = define;

export default set(
  'heatMap',
  dimension('mainLabelAxis', 'IDS_MAINLABELAXISNAME', {
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
  }),
  measure('rectangleColor', 'IDS_RECTANGLECOLOR', { min: 1, max: 1, mgIndex: 1 }),
  dimension('secondaryLabelAxis', 'IDS_SECONDARYAXISLABELNAME', {
    min: 0,
    max: 1,
    aaIndex: 2,
    acceptMND: -1,
  }),
);
