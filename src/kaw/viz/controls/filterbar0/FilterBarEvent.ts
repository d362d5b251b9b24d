/*
 * Gives events raised by a filter bar their two type names, and registers the class under its full
 * name.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

export class FilterBarEvent<Data = unknown> extends Event<Data> {
  static readonly DELETE_FILTER = 'deleteFilter';
  static readonly HEIGHT_CHANGED = 'heightExtend';

  static {
    className(this, 'kaw.viz.controls.filterbar0.FilterBarEvent');
  }
}
export default FilterBarEvent;
