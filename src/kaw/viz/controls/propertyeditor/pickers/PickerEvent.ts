import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

export class PickerEvent<Data = any> extends Event<Data> {
  static readonly PICKED_ITEM_CHANGED = 'pickedItemChanged';
  /** What depends on the picker may have to show or hide. */
  static readonly STATUS_CHANGED = 'statusChanged';

  static {
    className(this, 'kaw.viz.controls.chart.views.PickerEvent');
  }
}
export default PickerEvent;
