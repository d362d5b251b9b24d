/*
 * Events that a list of chart types sends when it opens, closes or has an item picked; one payload
 * type, with a selected type object, serves all three.
 */
import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';
import type { SwitchType } from '../SwitchType.ts';

/** What a list of chart types tells its opener. */
export class DropDownListEvent extends Event<{ selectedTypeObject: SwitchType }> {
  static readonly DROP_DOWN_OPENED = 'dropDownOpened';
  static readonly DROP_DOWN_CLOSED = 'dropDownClosed';
  static readonly ITEM_SELECTED = 'itemSelected';

  static {
    className(this, 'kaw.viz.controls.switchbar.views.DropDownListEvent');
  }
}
export default DropDownListEvent;
