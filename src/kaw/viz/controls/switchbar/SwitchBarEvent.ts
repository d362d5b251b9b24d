import Event from '../common/events/Event.ts';
import className from '../common/utils/className.ts';

/** What the switch bar and its switchers tell. */
export class SwitchBarEvent<Data = unknown> extends Event<Data> {
  static readonly VIZ_TYPE_CHANGED = 'vizTypeChanged';
  /** The user has picked a type in a switcher. */
  static readonly TYPE_CHANGED = 'typeChanged';

  static {
    className(this, 'kaw.viz.controls.switchbar.SwitchBarEvent');
  }
}
export default SwitchBarEvent;
