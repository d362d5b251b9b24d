/*
 * Declares viz/combination with the Combination plot settings and the standing parts alone; the
 * variant with a second value axis takes the same settings and adds yAxis2 to the parts.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Columns and lines over the same categories. */
export class Combination extends BaseChart {
  static {
    declareChart(this, 'Combination', {
      type: 'viz/combination',
      plotArea: 'Combination',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<Combination>) {
    super(...args);
  }
}
export default Combination;
