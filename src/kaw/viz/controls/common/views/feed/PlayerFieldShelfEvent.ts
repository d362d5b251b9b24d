import Event from '../../events/Event.ts';
import className from '../../utils/className.ts';

/** What the shelf for the field that a chart is played through tells its owner. */
export class PlayerFieldShelfEvent<Data = unknown> extends Event<Data> {
  static readonly CLICK_ADD_PLAYER_FIELD = 'clickAddplayerField';
  static readonly PLAYER_FIELD_CHANGED = 'playerFieldChanged';
  static readonly ACTION_CHANGED = 'playerFieldActionChanged';
  static readonly PLAYER_FIELD_EMPTY_CHANGED = 'playerFieldEmptyChanged';
  static readonly PLAYER_FIELD_DROP_DENY = 'playerFieldDropDeny';

  static {
    className(this, 'kaw.viz.controls.common.views.PlayerFieldShelfEvent');
  }
}
export default PlayerFieldShelfEvent;
