/*
 * Declares viz/dual_line with the Line plot settings of the simple line chart, and spreads the
 * standing parts into a new list that ends with yAxis2.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Lines with two value axes. */
export class DualLine extends BaseChart {
  static {
    declareChart(this, 'DualLine', {
      type: 'viz/dual_line',
      plotArea: 'Line',
      parts: [...chartParts.standing, 'yAxis2'],
    });
  }

  constructor(...args: Arguments<DualLine>) {
    super(...args);
  }
}
export default DualLine;
