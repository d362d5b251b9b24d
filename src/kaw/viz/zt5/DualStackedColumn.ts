/*
 * Declares viz/dual_stacked_column with the StackedVerticalBar settings that the stacked columns
 * with one value axis use too, and adds yAxis2 to a copy of the standing parts.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Stacked columns with two value axes. */
export class DualStackedColumn extends BaseChart {
  static {
    declareChart(this, 'DualStackedColumn', {
      type: 'viz/dual_stacked_column',
      plotArea: 'StackedVerticalBar',
      parts: [...chartParts.standing, 'yAxis2'],
    });
  }

  constructor(...args: Arguments<DualStackedColumn>) {
    super(...args);
  }
}
export default DualStackedColumn;
