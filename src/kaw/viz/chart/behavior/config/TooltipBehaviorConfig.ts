/*
 * Binds the life cycle of the tooltip, the requests to show or hide it and the extraction of its
 * data to TooltipBehaviorHandler. Three event names lead to showDetail and three to hideDetail, so
 * hovering, clicking in big data and the plain request share one path. Extraction has one entry
 * without chart types, followed by entries that name a method for particular types.
 */
import classDefinition from '../../../framework/interaction/classDefinition.ts';
import type { BehaviorDefinition } from '../../../framework/interaction/types.ts';
import { TooltipBehaviorHandler } from './handler/TooltipBehaviorHandler.ts';

/**
 * Builds one entry that ties extractTooltipData to a method for the given chart types. The type
 * parameter keeps the method's name as a literal type instead of widening it to string.
 */
function extraction<Method extends string>(method: Method, ...types: string[]) {
  // Callers give bare type names, and the prefix is added here: 'pie' and 'donut' become
  // 'info/pie' and 'info/donut'. A name that already had the prefix would get it twice.
  const supportedChartTypes = types.map((type) => `info/${type}`);
  // The const assertion keeps the event's name a literal type too; without it, name would be typed
  // as string.
  return { name: 'extractTooltipData', supportedChartTypes, method } as const;
}

/** The events that ask for a tooltip, and the chart types whose tooltips have rows of their own. */
// biome-ignore format: a table
const TooltipBehaviorConfig: BehaviorDefinition[] = [
  classDefinition({
    id: 'tooltipBehaviorDefinition',
    handler: TooltipBehaviorHandler,
    triggerEvent: [
      { name: 'standAloneInitialized', method: 'standAloneInitialized' },
      { name: 'afterBehaviorLoaded', method: 'initialized' },
      { name: 'afterChartRendered', method: 'chartRendered' },
      { name: 'beforeBehaviorUnloaded', method: 'unload' },

      { name: 'showDetail', method: 'showDetail' },
      { name: 'showTooltipHoverOnPlot', method: 'showDetail' },
      { name: 'showTooltipClickBigData', method: 'showDetail' },
      { name: 'hideDetail', method: 'hideDetail' },
      { name: 'hideTooltipHoverOnPlot', method: 'hideDetail' },
      { name: 'hideTooltipClickBigData', method: 'hideDetail' },

      { name: 'extractTooltipData', method: 'extractTooltipData' },
      extraction('extractTooltipDataPie', 'pie', 'donut'),
      extraction('extractTooltipDataPercentage',
        '100_stacked_column', '100_stacked_bar', '100_dual_stacked_column', '100_dual_stacked_bar',
        '100_area', '100_horizontal_area'),
      extraction('extractTooltipDataPercentageMekko', '100_mekko', '100_horizontal_mekko'),
      extraction('extractTooltipDataTimeStackedColumnPercentage', 'timeseries_100_stacked_column'),
      extraction('extractTooltipDataTimeWaterfall', 'timeseries_waterfall'),
      extraction('extractTooltipDataTimeLine',
        'timeseries_line', 'timeseries_column', 'timeseries_stacked_column', 'timeseries_bullet',
        'timeseries_combination', 'timeseries_stacked_combination', 'dual_timeseries_combination',
        'timeseries_scatter', 'timeseries_bubble'),
      extraction('extractTooltipDataTimeBubble', 'time_bubble'),
      extraction('extractTooltipDataWaterfall',
        'waterfall', 'horizontal_waterfall', 'stacked_waterfall', 'horizontal_stacked_waterfall'),
      extraction('extractTooltipDataCombination',
        'combination', 'horizontal_combination', 'stacked_combination', 'horizontal_stacked_combination',
        'dual_combination', 'dual_horizontal_combination', 'dual_stacked_combination',
        'dual_horizontal_stacked_combination'),
      extraction('extractTooltipDataComboEx', 'combinationEx'),
    ],
  }),
];

export default TooltipBehaviorConfig;
