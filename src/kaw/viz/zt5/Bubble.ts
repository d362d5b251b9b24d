/*
 * Declares viz/bubble with the Bubble plot settings and the shared list of bubble parts, which the
 * bubble chart over time takes as well; instances add nothing.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Bubbles that lie by two measures. */
export class Bubble extends BaseChart {
  static {
    declareChart(this, 'Bubble', {
      type: 'viz/bubble',
      plotArea: 'Bubble',
      parts: chartParts.bubbles,
    });
  }

  constructor(...args: Arguments<Bubble>) {
    super(...args);
  }
}
export default Bubble;
