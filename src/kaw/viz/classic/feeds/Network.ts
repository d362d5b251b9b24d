/*
 * Builds the single feed for networks, whose equal stacking limits demand exactly two dimensions
 * for a link.
 */
import define from './define.ts';

const { dimension, set } = define;

export default set(
  'network',
  dimension('link', 'IDS_NETLINK', {
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
    minStackedDims: 2,
    maxStackedDims: 2,
  }),
);
