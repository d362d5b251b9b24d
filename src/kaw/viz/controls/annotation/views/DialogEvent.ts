/*
 * Tells how a comment dialog was left, by OK or Cancel, and carries the comment's text along.
 */
import Event from '../../common/events/Event.ts';
import className from '../../common/utils/className.ts';

export class DialogEvent extends Event<{ comment: string }> {
  static readonly OK = 'OK';
  static readonly Cancel = 'Cancel';

  static {
    className(this, 'kaw.viz.controls.annotation.views.DialogEvent');
  }
}
export default DialogEvent;
