import ChartConstants from '../util/ChartConstants.ts';
import ChartTypeUtils from '../util/ChartTypeUtils.ts';
import ChartComponentNavigator from './ChartComponentNavigator.ts';
import type { NavigatorOptions } from './types.ts';

type NavigatorClass = new (options: NavigatorOptions) => ChartComponentNavigator;

/** Those of data points by the kind of chart, the others by their navigator id. */
const classes = new Map<string | undefined, NavigatorClass>();

const ChartComponentNavigatorFactory = {
  /**
   * Completes the options in place. Null for a chart type that is not built in; where no class is
   * registered, a navigator that answers nothing. The caller runs `init`.
   */
  createNavigator(options: NavigatorOptions, id: string): ChartComponentNavigator | null {
    const { renderType = '' } = options;
    const property = ChartTypeUtils.getChartTypeProperty(renderType);
    if (!property) {
      return null;
    }
    // stacked waterfalls are of no kind, and are walked as the others are
    const kind =
      property.type ?? (renderType.includes('waterfall') ? ChartConstants.WATERFALL : undefined);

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

  register(id: string, kind: string | undefined, Navigator: NavigatorClass): void {
    classes.set(keyOf(id, kind), Navigator);
  },
};

function keyOf(id: string, kind: string | undefined): string | undefined {
  return id === ChartConstants.DATAPOINT_NAVIGATOR ? kind : id;
}

export default ChartComponentNavigatorFactory;
