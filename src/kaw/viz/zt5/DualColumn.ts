/*
 * Declares viz/dual_column with the VerticalBar settings of the column chart; the standing parts
 * are copied into a new list before yAxis2 joins them, which leaves the shared list unchanged.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Columns with two value axes. */
export class DualColumn extends BaseChart {
  static {
    declareChart(this, 'DualColumn', {
      type: 'viz/dual_column',
      plotArea: 'VerticalBar',
      parts: [...chartParts.standing, 'yAxis2'],
    });
  }

  constructor(...args: Arguments<DualColumn>) {
    super(...args);
  }
}
export default DualColumn;
