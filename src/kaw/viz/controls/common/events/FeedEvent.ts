import Event from './Event.ts';

/** What is told of the feeds of a chart. */
export class FeedEvent<Data = unknown> extends Event<Data> {
  static readonly FEED_READY = 'feedReady';
  static readonly REQUEST_FEED = 'requestFeed';
  static readonly FEEDS_CHANGED = 'feedsChanged';
}
export default FeedEvent;
