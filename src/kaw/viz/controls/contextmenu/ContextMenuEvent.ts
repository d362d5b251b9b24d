/*
 * Names the events of the context menu and lets each carry data of its own type. ContextMenu also
 * uses the class for click events named after host entries.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

export class ContextMenuEvent<Data = unknown> extends Event<Data> {
  static readonly CONTEXT_MENU_CHANGED = 'contextMenuChanged';
  static readonly REQUEST_LEGEND_COLOR = 'chooseLegendColors';
  static readonly POPUP_CONTEXT_MENU = 'popupContextMenu';
  static readonly POPUP_CHART_EDITOR = 'popupChartEditor';

  static {
    className(this, 'kaw.viz.controls.contextmenu.ContextMenuEvent');
  }
}
export default ContextMenuEvent;
