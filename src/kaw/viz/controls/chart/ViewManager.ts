/*
 * Picks the view class that draws a chart type: an exact match in the map comes first, then the
 * info chart check, and the plain chart view takes the rest. The map belongs to the module, so a
 * registration affects lookups by all callers from then on.
 */
import ChartConst from '../common/constants/ChartConst.ts';
import InfoChartUtil from '../common/utils/InfoChartUtil.ts';
import ChartView from './views/ChartView.ts';
import InfoChartView from './views/InfoChartView.ts';
import MapView from './views/MapView.ts';
import TableView from './views/TableView.ts';
import type { View } from './views/View.ts';

export type ViewClass = new (...given: ConstructorParameters<typeof View>) => View;

const viewClasses = new Map<string, ViewClass>([
  [ChartConst.TYPE_GEO_MAP, MapView],
  [ChartConst.TYPE_TABLE, TableView],
  [ChartConst.TYPE_CROSSTAB, TableView],
]);

/** Knows which view draws a chart type. */
const ViewManager = {
  getViewClass: (type: string | null | undefined): ViewClass => ViewManager._getViewClass(type),

  _getViewClass: (type: string | null | undefined): ViewClass =>
    viewClasses.get(type ?? '') ?? (InfoChartUtil.isInfoChart(type) ? InfoChartView : ChartView),

  _register(type: string | null | undefined, viewClass: ViewClass | null | undefined): void {
    // An empty type or a missing class is ignored without an error, while a type already mapped
    // has its class replaced.
    if (type && viewClass) {
      viewClasses.set(type, viewClass);
    }
  },
};

export default ViewManager;
