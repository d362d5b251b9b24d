import type Runtime from '../../../framework/core/Runtime.ts';
import type { ChartData } from '../../views/ChartData.ts';
import CategoryAxis from '../axis/CategoryAxis.ts';
import ReversedCategoryAxis from '../axis/ReversedCategoryAxis.ts';
import XYContainer from '../container/XYContainer.ts';
import HeatMapPlot from '../plots/HeatMapPlot.ts';
import createPlot from './createPlot.ts';

/** A heat map with its two category axes. With one category the cells are named, not the axis. */
export class XXPlotArea extends XYContainer<ChartData> {
  readonly _plot = createPlot('heatmap', HeatMapPlot, this._runtime);
  readonly _categoryAxis = new CategoryAxis(this._runtime, { name: 'categoryAxis' });
  /** Its first category lies at the bottom, as the first row of cells does. */
  readonly _categoryAxis2 = new ReversedCategoryAxis(this._runtime, { name: 'categoryAxis2' });

  constructor(runtime: Runtime) {
    super(runtime);
    this.setChild('categoryAxis', this._categoryAxis, { position: 'bottom' });
    this.setChild('categoryAxis2', this._categoryAxis2, { position: 'left' });
    this.setChild('plot', this._plot, { position: 'center' });
    this.setLayoutSequence(['left', 'right', 'bottom', 'top']);
  }

  override setData(data: ChartData): this {
    const second = data.categoryAxis2?.scale && data.categoryAxis2;

    if (second) {
      this._categoryAxis2.setData(second);
    }
    this._categoryAxis.setData(data.categoryAxis ?? {}).isAxisBodyOptional(!second);
    this._plot.setData(data);
    return super.setData(data);
  }
}

export default XXPlotArea;
