/*
 * Registers the area chart while the class is being defined: type viz/area, the Area plot settings
 * and the parts of standing charts; the constructor only passes its arguments on.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Areas over categories. */
export class Area extends BaseChart {
  static {
    declareChart(this, 'Area', {
      type: 'viz/area',
      plotArea: 'Area',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<Area>) {
    super(...args);
  }
}
export default Area;
