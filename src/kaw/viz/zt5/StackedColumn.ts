/*
 * Declares viz/stacked_column with the StackedVerticalBar plot settings, where the plain column
 * chart has VerticalBar; the parts are the same standing ones for both of them.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Columns of values that lie on each other. */
export class StackedColumn extends BaseChart {
  static {
    declareChart(this, 'StackedColumn', {
      type: 'viz/stacked_column',
      plotArea: 'StackedVerticalBar',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<StackedColumn>) {
    super(...args);
  }
}
export default StackedColumn;
