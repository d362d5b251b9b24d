/*
 * Declares viz/dual_bar as the bar chart with one more part: its values run sideways, so the
 * second value axis is xAxis2 and not yAxis2.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Lying bars with two value axes. */
export class DualBar extends BaseChart {
  static {
    declareChart(this, 'DualBar', {
      type: 'viz/dual_bar',
      plotArea: 'Bar',
      parts: [...chartParts.lying, 'xAxis2'],
    });
  }

  constructor(...args: Arguments<DualBar>) {
    super(...args);
  }
}
export default DualBar;
