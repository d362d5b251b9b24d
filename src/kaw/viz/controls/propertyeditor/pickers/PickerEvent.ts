import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

/** What the user has picked. */
export interface Picked<Item> {
  pickedItem: Item;
  /** Of a record just the members that are new. */
  changedItem?: Partial<Item>;
}

export class PickerEvent<Item = unknown> extends Event<Picked<Item>> {
  static readonly PICKED_ITEM_CHANGED = 'pickedItemChanged';
  /** What depends on the picker may have to show or hide. */
  static readonly STATUS_CHANGED = 'statusChanged';

  static {
    className(this, 'kaw.viz.controls.chart.views.PickerEvent');
  }
}
export default PickerEvent;
