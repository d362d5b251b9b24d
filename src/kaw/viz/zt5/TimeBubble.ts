/*
 * Declares viz/time_bubble with the Bubble plot settings and the bubble parts; to the declaration
 * it is the plain bubble chart under another name and type.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Bubbles over time. */
export class TimeBubble extends BaseChart {
  static {
    declareChart(this, 'TimeBubble', {
      type: 'viz/time_bubble',
      plotArea: 'Bubble',
      parts: chartParts.bubbles,
    });
  }

  constructor(...args: Arguments<TimeBubble>) {
    super(...args);
  }
}
export default TimeBubble;
