/*
 * Declares viz/line with the Line plot settings and the shared standing parts; a change to that
 * shared list reaches this chart and its siblings alike.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Lines over categories. */
export class Line extends BaseChart {
  static {
    declareChart(this, 'Line', {
      type: 'viz/line',
      plotArea: 'Line',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<Line>) {
    super(...args);
  }
}
export default Line;
