import registerBundle from '../../../bi/framework/registerBundle.ts';
import type { ChartTypeService, ViewClass } from '../../framework/core/seams.ts';
import BulletChartView from '../views/BulletChartView.ts';
import PieChartView from '../views/PieChartView.ts';
import RadarChartView from '../views/RadarChartView.ts';
import TimeBulletChartView from '../views/TimeBulletChartView.ts';
import TimeWaterFallChartView from '../views/TimeWaterFallChartView.ts';
import TimeYChartView from '../views/TimeYChartView.ts';
import TimeYYChartView from '../views/TimeYYChartView.ts';
import TreeChartView from '../views/TreeChartView.ts';
import WaterFallChartView from '../views/WaterFallChartView.ts';
import XXChartView from '../views/XXChartView.ts';
import XYChartView from '../views/XYChartView.ts';
import XYYChartView from '../views/XYYChartView.ts';
import YYChartView from '../views/YYChartView.ts';
import ChartTypeOptions from './ChartTypeOptions.ts';
import chartTypes, { type ChartType } from './chartTypes.ts';

const views: Record<ChartType['view'], ViewClass> = {
  xy: XYChartView,
  xyy: XYYChartView,
  waterfall: WaterFallChartView,
  bullet: BulletChartView,
  ty: TimeYChartView,
  tyy: TimeYYChartView,
  tWaterfall: TimeWaterFallChartView,
  tBullet: TimeBulletChartView,
  pie: PieChartView,
  yy: YYChartView,
  radar: RadarChartView,
  tree: TreeChartView,
  xx: XXChartView,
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
