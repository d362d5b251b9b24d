/*
 * Declares viz/bullet with a list of parts written out in full instead of one from chartParts, so
 * a change to the shared lists does not reach this chart; it names both second axes.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import declareChart from './core/declareChart.ts';

/** Bars with their targets. */
export class Bullet extends BaseChart {
  static {
    declareChart(this, 'Bullet', {
      type: 'viz/bullet',
      plotArea: 'Bullet',
      parts: [
        'general',
        'interaction',
        'title',
        'toolTip',
        'xyContainer',
        'yAxis',
        'background',
        'plotArea',
        'xAxis2',
        'yAxis2',
      ],
    });
  }

  constructor(...args: Arguments<Bullet>) {
    super(...args);
  }
}
export default Bullet;
