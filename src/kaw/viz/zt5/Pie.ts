/*
 * Declares viz/pie with the Pie plot settings and the round parts, both of which the donut chart
 * takes over without a change.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Shares of a whole. */
export class Pie extends BaseChart {
  static {
    declareChart(this, 'Pie', {
      type: 'viz/pie',
      plotArea: 'Pie',
      parts: chartParts.round,
    });
  }

  constructor(...args: Arguments<Pie>) {
    super(...args);
  }
}
export default Pie;
