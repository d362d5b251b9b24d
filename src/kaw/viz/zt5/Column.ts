/*
 * Declares viz/column, whose plot settings go by the name VerticalBar and not by that of the
 * class, with the parts of standing charts.
 */
import type { Arguments } from '../../ui/base/declared.ts';
import { BaseChart } from './core/BaseChart.ts';
import chartParts from './core/chartParts.ts';
import declareChart from './core/declareChart.ts';

/** Standing bars. */
export class Column extends BaseChart {
  static {
    declareChart(this, 'Column', {
      type: 'viz/column',
      plotArea: 'VerticalBar',
      parts: chartParts.standing,
    });
  }

  constructor(...args: Arguments<Column>) {
    super(...args);
  }
}
export default Column;
