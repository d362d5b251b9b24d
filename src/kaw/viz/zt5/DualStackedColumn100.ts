/*
 * Declares viz/100_dual_stacked_column; in the type the 100 stands in front, while the class name
 * has it at the end. Plot settings and parts equal those of DualStackedColumn.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** The shares of stacked columns, with two value axes. */
export class DualStackedColumn100 extends BaseChart {
  static {
    declareChart(this, 'DualStackedColumn100', {
      type: 'viz/100_dual_stacked_column',
      plotArea: 'StackedVerticalBar',
      parts: [...chartParts.standing, 'yAxis2'],
    });
  }

  constructor(...args: Arguments<DualStackedColumn100>) {
    super(...args);
  }
}
export default DualStackedColumn100;
