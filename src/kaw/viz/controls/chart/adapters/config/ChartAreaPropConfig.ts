/*
 * Maps the one field fill to the chart's general background colour.
 */
import type { PropConfig } from './propFields.ts';

/** Of the whole chart. */
const ChartAreaPropConfig = {
  instance: (): PropConfig => ({ fill: { vizPath: 'general.background.color' } }),
};

export default ChartAreaPropConfig;
