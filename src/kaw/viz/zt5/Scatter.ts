/*
 * Declares viz/scatter with the basic parts and a list of its own: both axes, background, plot
 * area, tooltip and interaction, and also dataTransform, which no other chart here names itself.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Markers that lie by two measures. */
export class Scatter extends BaseChart {
  static {
    declareChart(this, 'Scatter', {
      type: 'viz/scatter',
      plotArea: 'Scatter',
      parts: [
        ...chartParts.basic,
        'xAxis',
        'yAxis',
        'background',
        'plotArea',
        'toolTip',
        'interaction',
        'dataTransform',
      ],
    });
  }

  constructor(...args: Arguments<Scatter>) {
    super(...args);
  }
}
export default Scatter;
