import type { ChartData } from '../../views/ChartData.ts';
import type CategoryAxis from '../axis/CategoryAxis.ts';
import WaterfallCategoryAxis from '../axis/WaterfallCategoryAxis.ts';
import WaterFallPlotFactory from '../plots/WaterFallPlotFactory.ts';
import type { PlotClass } from './Plot.ts';
import XYPlotArea from './XYPlotArea.ts';

/** The plot area of waterfalls over categories. */
export class WaterfallPlotArea extends XYPlotArea {
  declare readonly _categoryAxis: WaterfallCategoryAxis;

  /** The labels of totals stand beyond the bars also where the steps are stacked. */
  override _isStackedChart(): boolean {
    return false;
  }

  override _isAdjustValueScaleForTopLabel(): boolean {
    return true;
  }

  override _getCategoryAxisClass(): typeof CategoryAxis {
    return WaterfallCategoryAxis;
  }

  override _getPlotClazz(renderType: string): PlotClass | undefined {
    return WaterFallPlotFactory.getPlotClazz(renderType);
  }

  /** Falling bars are common; what counts for the axis line is whether a level lies below zero. */
  override _setAxisData({ categoryAxis, waterfallType, valueAxis }: ChartData): void {
    this._categoryAxis.setWaterfallTypes(waterfallType?.rowArray ?? []);
    this._categoryAxis.setData(categoryAxis ?? {}, (valueAxis?.minValue ?? 0) < 0);
  }
}

export default WaterfallPlotArea;
