/*
 * Names the two clicks the filter menu reports; the type alone tells them apart, without data.
 */
import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

export class FilterMenuEvent extends Event {
  static readonly FILTER_CLICKED = 'filterClicked';
  static readonly EXCLUDE_CLICKED = 'excludeClicked';

  static {
    className(this, 'kaw.viz.controls.frame.views.FilterMenuEvent');
  }
}
export default FilterMenuEvent;
