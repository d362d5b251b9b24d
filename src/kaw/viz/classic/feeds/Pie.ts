/*
 * Builds the feeds for pies: one dimension colours the sectors, and two separate measures, both
 * required, give size and depth.
 */
import define from './define.ts';

const { dimension, measure, set } = define;

export default set(
  'pie',
  dimension('pieSectorColor', 'IDS_PIESECTORCOLORNAME', {
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
  }),
  measure('pieSectorSize', 'IDS_PIESECTORSIZE', { min: 1, max: 1, mgIndex: 1 }),
  measure('pieDepthSize', 'IDS_PIEDEPTHSIZE', { min: 1, max: 1, mgIndex: 2 }),
);
