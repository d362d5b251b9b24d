/*
 * Builds the single feed for trees. Its two stacked dimensions are both required, and their order
 * matters: parent first, then child.
 */
import define from './define.ts';

const { dimension, set } = define;

export default set(
  'tree',
  dimension('treeNode', 'IDS_TREENODE', {
    description:
      'The first dimension is for parent node and the second dimension is for child node. ' +
      'If there is undefined or null, it will ignore this pair of values.',
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
    minStackedDims: 2,
    maxStackedDims: 2,
  }),
);
