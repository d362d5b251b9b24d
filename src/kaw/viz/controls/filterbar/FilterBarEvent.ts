/*
 * Names the events a filter bar sends: requests to add, remove, edit or clear filters, which the
 * host carries out, and the height the bar needs, reported after each fitting of its items.
 */
import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

/** What the filter bar asks of its host. */
export class FilterBarEvent<Data = unknown> extends Event<Data> {
  static readonly REQUEST_ADD_FILTER = 'requestAddFilter';
  static readonly REQUEST_REMOVE_FILTER = 'requestRemoveFilter';
  static readonly REQUEST_EDIT_FILTER = 'requestEditFilter';
  static readonly SIZE_CHANGED = 'sizeChanged';
  static readonly CLEAR_FILTERS = 'clearFilters';

  static {
    className(this, 'kaw.viz.controls.filterbar.FilterBarEvent');
  }
}
export default FilterBarEvent;
