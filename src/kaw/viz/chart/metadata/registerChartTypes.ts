import registerBundle from '../../../bi/framework/registerBundle.ts';
import type { ChartTypeService, ViewClass } from '../../framework/core/seams.ts';
import PieChartView from '../views/PieChartView.ts';
import TimeYChartView from '../views/TimeYChartView.ts';
import TimeYYChartView from '../views/TimeYYChartView.ts';
import XYChartView from '../views/XYChartView.ts';
import XYYChartView from '../views/XYYChartView.ts';
import ChartTypeOptions from './ChartTypeOptions.ts';
import chartTypes, { type ChartType } from './chartTypes.ts';

const views: Record<ChartType['view'], ViewClass> = {
  xy: XYChartView,
  xyy: XYYChartView,
  ty: TimeYChartView,
  tyy: TimeYYChartView,
  pie: PieChartView,
};

/** Offers each built-in chart type to the kernel, where the view registry finds it. */
function registerChartTypes(): void {
  registerBundle({
    id: 'kaw.viz.charts',
    components: [...chartTypes].map(([renderType, { name, family, view, bindings }]) => ({
      id: ChartTypeOptions.idOf(renderType),
      provide: 'kaw.viz.impls',
      instance: {
        view: views[view],
        bindings,
        renderType,
        family,
        name,
        vender: 'kaw.viz',
      } satisfies ChartTypeService,
    })),
  });
}

export default registerChartTypes;
