/*
 * Declares viz/horizontal_area with the same Area plot settings as the standing area chart; the
 * list of lying parts is what sets the two declarations apart, besides name and type.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Areas beside categories that stand below each other. */
export class HorizontalArea extends BaseChart {
  static {
    declareChart(this, 'HorizontalArea', {
      type: 'viz/horizontal_area',
      plotArea: 'Area',
      parts: chartParts.lying,
    });
  }

  constructor(...args: Arguments<HorizontalArea>) {
    super(...args);
  }
}
export default HorizontalArea;
