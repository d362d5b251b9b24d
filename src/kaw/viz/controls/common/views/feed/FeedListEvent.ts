/*
 * Gives a list of analysis objects three event names, for opening, closing and choosing, under one
 * payload type that carries the selected analysis object.
 */
import Event from '../../events/Event.ts';
import type AnalysisObject from '../../feeds/AnalysisObject.ts';
import className from '../../utils/className.ts';

/** What a list of analysis objects tells its opener. */
export class FeedListEvent extends Event<{ selectedItem: AnalysisObject }> {
  static readonly DROP_DOWN_OPENED = 'dropDownOpened';
  static readonly DROP_DOWN_CLOSED = 'dropDownClosed';
  static readonly ITEM_SELECTED = 'itemSelected';

  static {
    className(this, 'kaw.viz.controls.common.views.FeedListEvent');
  }
}
export default FeedListEvent;
