/*
 * Declares viz/treemap with the basic parts, the plot area, the tooltip and the interaction;
 * unlike the heatmap it adds no axes to the basic parts.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Rectangles with the sizes of their values. */
export class Treemap extends BaseChart {
  static {
    declareChart(this, 'Treemap', {
      type: 'viz/treemap',
      plotArea: 'Treemap',
      parts: [...chartParts.basic, 'plotArea', 'toolTip', 'interaction'],
    });
  }

  constructor(...args: Arguments<Treemap>) {
    super(...args);
  }
}
export default Treemap;
