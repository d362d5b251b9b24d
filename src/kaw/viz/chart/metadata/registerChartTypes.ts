/*
 * Turns the table of chart types into one bundle with a component for each render type, all
 * provided under the same id. A row names its view by a short key, which `views` exchanges for a
 * module path, so this code imports no view itself. The record is keyed by the union of view keys,
 * so a new key without a path fails to compile. A row's properties and scales are not part of the
 * service.
 */
import registerBundle from '../../../bi/framework/registerBundle.ts';
import type { ChartTypeService } from '../../framework/core/seams.ts';
import ChartTypeOptions from './ChartTypeOptions.ts';
import chartTypes, { type ChartType } from './chartTypes.ts';

/** A view runs with the first chart that it draws. */
const views: Record<ChartType['view'], keyof KawModules> = {
  xy: 'kaw/viz/chart/views/XYChartView',
  xyy: 'kaw/viz/chart/views/XYYChartView',
  waterfall: 'kaw/viz/chart/views/WaterFallChartView',
  bullet: 'kaw/viz/chart/views/BulletChartView',
  ty: 'kaw/viz/chart/views/TimeYChartView',
  tyy: 'kaw/viz/chart/views/TimeYYChartView',
  tWaterfall: 'kaw/viz/chart/views/TimeWaterFallChartView',
  tBullet: 'kaw/viz/chart/views/TimeBulletChartView',
  pie: 'kaw/viz/chart/views/PieChartView',
  yy: 'kaw/viz/chart/views/YYChartView',
  radar: 'kaw/viz/chart/views/RadarChartView',
  tree: 'kaw/viz/chart/views/TreeChartView',
  xx: 'kaw/viz/chart/views/XXChartView',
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
