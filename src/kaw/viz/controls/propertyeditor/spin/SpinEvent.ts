/*
 * Lets listeners receive a text value under one shared event name.
 */
import Event from '../../common/events/Event.ts';

export class SpinEvent extends Event<{ value: string }> {
  static readonly CHANGED = 'spinChanged';
}
export default SpinEvent;
