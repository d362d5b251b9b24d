/*
 * Declares viz/100_area with the same Area plot settings and standing parts as the plain area
 * chart, so that only the name and the type differ.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** The shares of stacked areas. */
export class Area100 extends BaseChart {
  static {
    declareChart(this, 'Area100', {
      type: 'viz/100_area',
      plotArea: 'Area',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<Area100>) {
    super(...args);
  }
}
export default Area100;
