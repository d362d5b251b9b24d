/*
 * Gives the names under which a pop-up menu reports that it opened, closed or had an entry chosen,
 * with the chosen item typed as data.
 */
import Event from '../../events/Event.ts';
import className from '../../utils/className.ts';
import type MenuItem from './MenuItem.ts';

/** What a pop-up menu tells its opener. */
export class PopUpMenuEvent extends Event<{ selectedItem: MenuItem }> {
  static readonly OPENED = 'opened';
  static readonly CLOSED = 'closed';
  static readonly ITEM_SELECTED = 'itemSelected';

  static {
    className(this, 'kaw.viz.controls.common.views.PopUpMenuEvent');
  }
}
export default PopUpMenuEvent;
