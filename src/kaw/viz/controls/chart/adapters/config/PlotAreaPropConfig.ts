import type { PropConfig } from './propFields.ts';

/** Of the area behind the bars or lines. */
const PlotAreaPropConfig = {
  instance: (): PropConfig => ({ fill: { vizPath: 'plotArea.background.color' } }),
};

export default PlotAreaPropConfig;
