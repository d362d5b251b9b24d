/*
 * Picks the navigator class for one component of a chart and builds it with completed options. A
 * single map serves two sorts of key: the data point navigator is looked up by the kind of chart,
 * which comes from the render type, and other components by their own id. `createNavigator` works
 * out the kind, writes it with flags read from the render type into the caller's options, and
 * constructs the class found. `register` and `get` share its key rule, so a registered class is
 * found by later calls.
 */
import ChartConstants from '../util/ChartConstants.ts';
import ChartTypeUtils from '../util/ChartTypeUtils.ts';
import AreaDataPointNavigator from './AreaDataPointNavigator.ts';
import AxisNavigator from './AxisNavigator.ts';
import ChartComponentNavigator from './ChartComponentNavigator.ts';
import ColorLegendNavigator from './ColorLegendNavigator.ts';
import DataPointNavigator from './DataPointNavigator.ts';
import HeatMapDataPointNavigator from './HeatMapDataPointNavigator.ts';
import LineDataPointNavigator from './LineDataPointNavigator.ts';
import MBCLegendNavigator from './MBCLegendNavigator.ts';
import PieDataPointNavigator from './PieDataPointNavigator.ts';
import ScatterDataPointNavigator from './ScatterDataPointNavigator.ts';
import StackedColumnDataPointNavigator from './StackedColumnDataPointNavigator.ts';
import StackedCombinationDataPointNavigator from './StackedCombinationDataPointNavigator.ts';
import type { NavigatorOptions } from './types.ts';

/**
 * The options are the only argument, so whatever a navigator needs from the chart type has to be
 * in them before it is constructed.
 */
type NavigatorClass = new (options: NavigatorOptions) => ChartComponentNavigator;

/** Those of data points by the kind of chart, the others by their navigator id. */
const classes = new Map<string | undefined, NavigatorClass>([
  [ChartConstants.COLUMN, DataPointNavigator],
  [ChartConstants.BULLET, DataPointNavigator],
  [ChartConstants.WATERFALL, StackedColumnDataPointNavigator],
  [ChartConstants.STACKED_COLUMN, StackedColumnDataPointNavigator],
  [ChartConstants.AREA, AreaDataPointNavigator],
  [ChartConstants.LINE, LineDataPointNavigator],
  [ChartConstants.RADAR, LineDataPointNavigator],
  [ChartConstants.SCATTER, ScatterDataPointNavigator],
  [ChartConstants.TIMESCATTER, ScatterDataPointNavigator],
  [ChartConstants.PIE, PieDataPointNavigator],
  [ChartConstants.HEATMAP, HeatMapDataPointNavigator],
  [ChartConstants.TREEMAP, HeatMapDataPointNavigator],
  [ChartConstants.COLUMN_COMBINATION, StackedCombinationDataPointNavigator],
  [ChartConstants.STACKED_COMBINATION, StackedCombinationDataPointNavigator],

  [ChartConstants.CATEGORYAXIS_NAVIGATOR, AxisNavigator],
  [ChartConstants.CATEGORYAXIS2_NAVIGATOR, AxisNavigator],
  [ChartConstants.TIMEAXIS_NAVIGATOR, AxisNavigator],
  [ChartConstants.LEGEND_NAVIGATOR, ColorLegendNavigator],
  [ChartConstants.COLORLEGEND_NAVIGATOR, ColorLegendNavigator],
  [ChartConstants.MBCLEGEND_NAVIGATOR, MBCLegendNavigator],
]);

const ChartComponentNavigatorFactory = {
  /**
   * Completes the options in place. Null for a chart type that is not built in; for a part that has no
   * navigator, one that answers nothing. The caller runs `init`.
   */
  createNavigator(options: NavigatorOptions, id: string): ChartComponentNavigator | null {
    // On entry `renderType` names the chart type, but on return the options hold the kind there,
    // so each call needs options that still carry the chart type.
    const { renderType = '' } = options;
    const property = ChartTypeUtils.getChartTypeProperty(renderType);
    if (!property) {
      return null;
    }
    // stacked waterfalls are of no kind, and are walked as the others are
    const kind =
      property.type ?? (renderType.includes('waterfall') ? ChartConstants.WATERFALL : undefined);

    // This has to come before the constructor call, since navigators keep this same object and
    // some build their grids from it in field initialisers. The flags are substring tests on the
    // full chart type: one containing both "dual" and "100" sets `isDual` and `isPercentage`. The
    // caller's `isVerticalRender` stands only where the chart type defines none.
    Object.assign(options, {
      renderType: kind,
      isVerticalRender: property.isVerticalRender ?? options.isVerticalRender,
      isDual: renderType.includes('dual'),
      isPercentage: renderType.includes('100'),
      isTimeColumn: renderType.includes('timeseries_column'),
      isTimeWaterfall: renderType.includes('timeseries_waterfall'),
      isTimeBullet: renderType.includes('timeseries_bullet'),
      navigatorType: id,
    } satisfies NavigatorOptions);
    return new (ChartComponentNavigatorFactory.get(id, kind) ?? ChartComponentNavigator)(options);
  },

  get(id: string, kind?: string): NavigatorClass | undefined {
    return classes.get(keyOf(id, kind));
  },

  /** The class takes the place of the one that is there. */
  register(id: string, kind: string | undefined, Navigator: NavigatorClass): void {
    // Navigators already made keep their class. With the data point id and no kind, the entry
    // serves chart types that have no kind.
    classes.set(keyOf(id, kind), Navigator);
  },
};

function keyOf(id: string, kind: string | undefined): string | undefined {
  // For ids other than the data point one the kind is ignored, so a category axis gets the same
  // navigator in a column chart as in a heat map.
  return id === ChartConstants.DATAPOINT_NAVIGATOR ? kind : id;
}

export default ChartComponentNavigatorFactory;
