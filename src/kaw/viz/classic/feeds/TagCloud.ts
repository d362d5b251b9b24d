/*
 * Builds the feeds for tag clouds: one unstacked dimension names the tags, one measure weighs
 * them, and the measure for the family is optional.
 */
import define from './define.ts';

const { dimension, measure, set } = define;

export default set(
  'tagCloud',
  dimension('tagName', 'IDS_TAGNAME', {
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
    maxStackedDims: 1,
  }),
  measure('tagWeight', 'IDS_TAGWEIGHT', { min: 1, max: 1, mgIndex: 1 }),
  measure('tagFamily', 'IDS_TAGFAMILY', { min: 0, max: 1, mgIndex: 2 }),
);
