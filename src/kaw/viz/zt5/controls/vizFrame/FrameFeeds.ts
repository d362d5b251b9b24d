import serialization from '../../../api/serialization.ts';
import type { ChartBinding } from '../../../framework/binding/types.ts';
import FeedConst from '../../../vizservices/common/feed/FeedConst.ts';
import type { Feeds, LightWeightFeedItem } from '../../../vizservices/common/feed/types.ts';
import BindingService from '../../../vizservices/service/binding/BindingService.ts';
import BVRService from '../../../vizservices/service/bvr/BVRService.ts';
import { FeedItem } from '../common/feeds/FeedItem.ts';
import type { VizFrame } from '../VizFrame.ts';

/** The feeds of a chart control, as bindings for the engine and across changes of the chart type. */
export class FrameFeeds {
  private readonly _control: VizFrame;
  /** The items of the last rendering or switch. */
  private _known: FeedItem[] = [];
  /** What the user gave, while other feeds stand in for another type. */
  private _userFeeds: { feeds: FeedItem[]; vizType: string } | undefined;

  constructor(control: VizFrame) {
    this._control = control;
  }

  /** Whether the user has given others since then. They are meant for the type that comes. */
  areNew(): boolean {
    const items = this._control.getFeeds();
    return items.length !== this._known.length || items.some((item) => !this._known.includes(item));
  }

  markKnown(): void {
    this._known = this._control.getFeeds();
  }

  /** With the ids that the engine has for them today. */
  read(type: string): LightWeightFeedItem[] {
    const items = this._control.getFeeds();

    for (const item of items) {
      const id = serialization.feedsIdToBindingId(type, item.getUid());
      if (id) {
        item.setProperty('uid', id, true);
      }
    }
    const feeds = FeedItem.toLightWeightFmt(items).filter((feed) => !!feed);
    return type.endsWith('bullet') ? toBulletFeeds(feeds) : feeds;
  }

  /** The names of the measures go where the chart type wants them. */
  toBindings(type: string, feeds: Feeds, datasetType: string): ChartBinding[] {
    const names = { id: FeedConst.ID_MND, type: FeedConst.TYPE_MND };
    const { feedItems } = BVRService.suggestFeeds(type, feeds, [names]);
    return BindingService.generateBindings(type, feedItems, datasetType);
  }

  /** Carries the fields over to the new type. Going back to the user's type gives the user's feeds. */
  follow(from: string, to: string): void {
    const control = this._control;
    const saved = this._userFeeds ?? { feeds: control.getFeeds(), vizType: from };
    const isBack = saved.vizType === to;
    const feeds = isBack
      ? saved.feeds
      : FeedItem.fromLightWeightFmt(BVRService.switchFeeds(from, this.read(from), to).feedItems);

    for (const feed of saved.feeds) {
      control.removeAggregation('feeds', feed, true);
    }
    control.destroyFeeds();
    for (const feed of feeds) {
      control.addFeed(feed);
    }
    this._userFeeds = isBack ? undefined : saved;
    this.markKnown();
  }

  /** The present feeds are the user's from now on. */
  forgetSaved(): void {
    for (const feed of this._userFeeds?.feeds ?? []) {
      if (!feed.getParent()) {
        feed.destroy();
      }
    }
    this._userFeeds = undefined;
  }
}

export default FrameFeeds;

/** A bullet chart that is fed like a bar chart shows the first measure with the second added. */
function toBulletFeeds(feeds: LightWeightFeedItem[]): LightWeightFeedItem[] {
  if (feeds.some(({ id }) => id === 'actualValues')) {
    return feeds;
  }
  return feeds.flatMap((feed) =>
    feed.id === 'valueAxis'
      ? ['actualValues', 'additionalValues'].map((id, index) => ({
          ...feed,
          id,
          values: feed.values.slice(index, index + 1),
        }))
      : feed,
  );
}
