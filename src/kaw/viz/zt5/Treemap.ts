import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import declareChart from './core/declareChart.ts';

/** Rectangles with the sizes of their values. */
export class Treemap extends BaseChart {
  static {
    declareChart(this, 'Treemap', {
      type: 'viz/treemap',
      plotArea: 'Treemap',
      parts: [
        'general',
        'title',
        'legendGroup',
        'legend',
        'xyContainer',
        'dataLabel',
        'plotArea',
        'toolTip',
        'interaction',
      ],
    });
  }

  constructor(...args: Arguments<Treemap>) {
    super(...args);
  }
}
export default Treemap;
