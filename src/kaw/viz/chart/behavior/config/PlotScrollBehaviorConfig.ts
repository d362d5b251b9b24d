import type { LogicalEvent, NoData } from '../../../framework/interaction/events.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { BehaviorTable } from '../../../framework/interaction/types.ts';
import ScrollbarUtil from '../../components/util/ScrollbarUtil.ts';

/** The wheel over a plot, and what follows from any scrolling of it. */

declare module '../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    /** The user has moved one of the plot's scroll bars to where it shall stay. */
    scrollbarReleased: NoData;
  }
}

// biome-ignore format: a list of names
const WHEEL_TYPES = [
  'bar', 'column', 'dual_bar', 'dual_column', 'stacked_bar', 'stacked_column',
  'dual_stacked_bar', 'dual_stacked_column', '100_stacked_bar', '100_stacked_column',
  '100_dual_stacked_bar', '100_dual_stacked_column',
  'line', 'horizontal_line', 'dual_line', 'dual_horizontal_line',
  'combination', 'combinationEx', 'horizontal_combination', 'bullet', 'vertical_bullet',
  'stacked_combination', 'horizontal_stacked_combination',
  'dual_stacked_combination', 'dual_horizontal_stacked_combination',
  'mekko', '100_mekko', 'horizontal_mekko', '100_horizontal_mekko',
  'area', 'horizontal_area', '100_area', '100_horizontal_area',
  'dual_combination', 'dual_horizontal_combination',
  'timeseries_scatter', 'timeseries_bubble', 'bubble', 'scatter',
  'waterfall', 'horizontal_waterfall',
].map((type) => `info/${type}`);

const PlotScrollBehaviorConfig: BehaviorTable = [
  {
    id: 'wheel_move_on_eventLayer_single',
    triggerEvent: {
      name: 'wheelmove',
      targets: ['v-m-plot', 'v-m-action-layerrange', 'v-m-datapoints'],
      supportedChartTypes: WHEEL_TYPES,
    },
    handler: scrollByWheel,
  },
  {
    id: 'on_plot_scroll',
    triggerEvent: { name: 'plotScroll' },
    handler: (_event, service) => service.fireEvent('hideDetail', { mode: 'actionMode' }),
  },
  {
    id: 'save_scroll_position_on_scrollbar_release',
    triggerEvent: { name: 'scrollbarReleased' },
    handler: (_event, service) => service.fireEvent('saveZoom', { scroll: true }),
  },
];

/** With the control key the wheel zooms the page; paged data has a scroll bar of its own. */
function scrollByWheel(event: LogicalEvent<'wheelmove'>, service: InteractionService): void {
  const bar = service.getModule('main')?.getVScrollbar();

  if (!event.data.ctrlKey && bar?.isExist() && !service.getDataModel()?.getPaginationOptions()) {
    ScrollbarUtil.onScrollKeyboardHandler(event, service);
    service.fireEvent('saveZoom', { scroll: true });
  }
}

export default PlotScrollBehaviorConfig;
