/*
 * Names the events around a chart's frame, such as changed filters, full screen or a request for
 * the chart editor. The class adds only these type strings to the general event.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

export class VizFrameEvent<Data = unknown> extends Event<Data> {
  static readonly FILTERS_CHANGED = 'filtersChanged';
  static readonly CONTEXT_MENU_CHANGED = 'contextMenuChanged';
  static readonly ENTER_FULL_SCREEN = 'enterFullScreen';
  static readonly EXIT_FULL_SCREEN = 'exitFullScreen';
  static readonly ADD_COMMENT = 'addComment';
  static readonly ADD_FILTER = 'addFilter';
  /**
   * The string differs from the constant's name, so compare with the constant and not with a
   * guessed text.
   */
  static readonly REQUEST_LEGEND_COLOR = 'chooseLegendColors';
  static readonly POPUP_CHART_EDITOR = 'popupChartEditor';
  static readonly SLICE_DIMENSION_CHANGED = 'sliceDimensionChanged';

  static {
    className(this, 'kaw.viz.controls.frame.VizFrameEvent');
  }
}
export default VizFrameEvent;
