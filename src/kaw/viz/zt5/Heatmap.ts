/*
 * Declares viz/heatmap with the basic parts and five more that it names itself: both axes, the
 * plot area, the tooltip and the interaction, but no second axis.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Cells of two dimensions, with the colours of their values. */
export class Heatmap extends BaseChart {
  static {
    declareChart(this, 'Heatmap', {
      type: 'viz/heatmap',
      plotArea: 'Heatmap',
      parts: [...chartParts.basic, 'xAxis', 'yAxis', 'plotArea', 'toolTip', 'interaction'],
    });
  }

  constructor(...args: Arguments<Heatmap>) {
    super(...args);
  }
}
export default Heatmap;
