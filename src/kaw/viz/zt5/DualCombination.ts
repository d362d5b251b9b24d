/*
 * Declares viz/dual_combination with the Combination plot settings and a list of its own, made of
 * the standing parts and yAxis2, the part for the second value axis.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Columns and lines with a value axis each. */
export class DualCombination extends BaseChart {
  static {
    declareChart(this, 'DualCombination', {
      type: 'viz/dual_combination',
      plotArea: 'Combination',
      parts: [...chartParts.standing, 'yAxis2'],
    });
  }

  constructor(...args: Arguments<DualCombination>) {
    super(...args);
  }
}
export default DualCombination;
