/*
 * Declares viz/donut with the round parts and the Pie plot settings, so it differs from the pie
 * chart in no more than name and type.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Shares of a whole, around a hole. */
export class Donut extends BaseChart {
  static {
    declareChart(this, 'Donut', {
      type: 'viz/donut',
      plotArea: 'Pie',
      parts: chartParts.round,
    });
  }

  constructor(...args: Arguments<Donut>) {
    super(...args);
  }
}
export default Donut;
