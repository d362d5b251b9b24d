/*
 * Declares viz/100_stacked_column with the plot settings and parts of StackedColumn; the type has
 * the 100 in front, so it cannot be built from the class name.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** The shares of stacked columns. */
export class StackedColumn100 extends BaseChart {
  static {
    declareChart(this, 'StackedColumn100', {
      type: 'viz/100_stacked_column',
      plotArea: 'StackedVerticalBar',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<StackedColumn100>) {
    super(...args);
  }
}
export default StackedColumn100;
