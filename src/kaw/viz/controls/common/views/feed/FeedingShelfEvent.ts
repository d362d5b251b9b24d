import Event from '../../events/Event.ts';
import className from '../../utils/className.ts';

/** What a shelf tells its owner. */
/** The entry that the user has chosen in the menu of an analysis object. */
export interface ShelfAction {
  feedItemID: string | null;
  analysisObjectID: string;
  actionID: string;
}

export class FeedingShelfEvent<Data = unknown> extends Event<Data> {
  static readonly CLICK_ADD_FEEDING = 'clickAddFeeding';
  static readonly ACTION_CHANGED = 'actionChanged';
  static readonly FEEDING_CHANGED = 'feedingChanged';
  /** One of the shelf's cards is being dragged off it. */
  static readonly FEEDING_EMPTY_CHANGED = 'feedingEmptyChanged';
  /** It stays where it was. */
  static readonly FEEDING_DROP_DENY = 'feedingDropDeny';

  static {
    className(this, 'kaw.viz.controls.common.views.FeedingShelfEvent');
  }
}
export default FeedingShelfEvent;
