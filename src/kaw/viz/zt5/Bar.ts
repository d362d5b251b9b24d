/*
 * Declares viz/bar with the Bar plot settings and the parts of lying charts, once, in the static
 * block that runs with the class definition.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Lying bars. */
export class Bar extends BaseChart {
  static {
    declareChart(this, 'Bar', {
      type: 'viz/bar',
      plotArea: 'Bar',
      parts: chartParts.lying,
    });
  }

  constructor(...args: Arguments<Bar>) {
    super(...args);
  }
}
export default Bar;
