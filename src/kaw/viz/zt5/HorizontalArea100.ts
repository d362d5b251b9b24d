/*
 * Declares viz/100_horizontal_area with the Area plot settings and the lying parts, just as
 * HorizontalArea does, so that the type alone tells the chart to draw shares.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** The shares of stacked areas, from the side. */
export class HorizontalArea100 extends BaseChart {
  static {
    declareChart(this, 'HorizontalArea100', {
      type: 'viz/100_horizontal_area',
      plotArea: 'Area',
      parts: chartParts.lying,
    });
  }

  constructor(...args: Arguments<HorizontalArea100>) {
    super(...args);
  }
}
export default HorizontalArea100;
