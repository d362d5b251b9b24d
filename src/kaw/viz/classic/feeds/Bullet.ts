/*
 * Builds the feeds for bullet charts: axis labels of one unstacked dimension, one or two primary
 * values, an optional target and up to three reference values.
 */
import define from './define.ts';

const { dimension, measure, set } = define;

export default set(
  'bullet',
  dimension('axisLabels', 'IDS_AXISLABELS', {
    min: 1,
    max: 1,
    aaIndex: 1,
    acceptMND: -1,
    maxStackedDims: 1,
  }),
  measure('primaryValues', 'IDS_PRIMARYVALUES', { min: 1, max: 2, mgIndex: 1 }),
  measure('targetValues', 'IDS_TARGETVALUES', { min: 0, max: 1, mgIndex: 2 }),
  measure('referenceValues', 'IDS_REFERENCEVALUES', { min: 0, max: 3, mgIndex: 3 }),
);
