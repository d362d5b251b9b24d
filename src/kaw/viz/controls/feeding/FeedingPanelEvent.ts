import FeedEvent from '../common/events/FeedEvent.ts';

/** What the feeding panel tells, besides the changes of the feeds. */
export class FeedingPanelEvent<Data = unknown> extends FeedEvent<Data> {
  /** The user has chosen an action in the menu of an analysis object. */
  static readonly ACTION_CHANGED = 'actionChanged';
}
export default FeedingPanelEvent;
